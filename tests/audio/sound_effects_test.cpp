/*
 * Plays the game's sound effects through an AudioEffectManager made from its template, and checks
 * which clips sound, how loudly and at what pitch. Results are read from the AudioSource children
 * of the manager's object, not from the manager itself. A sound stays in those results until it
 * ends or is stopped, so tests advance the app's time or call Silence() between checks. Some
 * settings live in shared objects, and changing one affects the calls made after it.
 */
#include <gtest/gtest.h>

#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "charts/midi_generator_new.h"
#include "config/framework/game_config_manager.h"
#include "engine/app/test_app.h"
#include "engine/data/json.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "game_content.h"

using Effects = AudioEffectManager;

namespace {

// The game's own sounds, and who plays them.
struct SoundEffectsTest : testing::Test {
  SoundEffectsTest() {
    MakeGameContent();
    app = std::make_unique<TestApp>();
    preferences().SetInt("soundbackground", 0);
    effects = Instantiate(*LoadResource<Template>("templates/AudioEffectManager")).Get<Effects>();
    app->step();
  }

  // Keeps the order GetAllInChildren gives, which need not be the order in which the sounds
  // started. Idle sources stay under the object and are only filtered out here.
  std::vector<AudioSource*> Playing() const {
    std::vector<AudioSource*> all = effects->object().GetAllInChildren<AudioSource>();
    std::erase_if(all, [](AudioSource* source) { return !source->IsPlaying(); });
    return all;
  }
  // "missNote 0.4", of each that plays.
  std::string Heard() const {
    // Stays empty when nothing plays, which the table below uses to expect silence. %g drops
    // trailing zeros, so a volume of 1 reads "1".
    std::string heard;
    for (const AudioSource* source : Playing()) {
      char row[80];
      std::snprintf(row, sizeof row, "%s%s %g%s", heard.empty() ? "" : ", ", source->clip()->name.c_str(),
                    source->volume(), source->loop() ? " looped" : "");
      heard += row;
    }
    return heard;
  }
  void Silence() {
    for (AudioSource* source : Playing()) source->Stop();
  }

  std::unique_ptr<TestApp> app;
  Ref<Effects> effects;
};

}  // namespace

TEST_F(SoundEffectsTest, EachHasItsClipAndVolume) {
  using Norq::GameConfig::GameConfigManager;
  // Rows run in order against one manager, so a row that only changes settings decides what later
  // rows hear: SongFinish is silent before its flag is switched on and sounds after. Indexes are
  // tried past both ends as well: star sound 5 plays, 6 and -1 do not.
  const struct {
    std::function<void(Effects&)> play;
    const char* heard;
  } cases[] = {
      {&Effects::PlayMissNote, "missNote 0.4"},
      {&Effects::PlayBreakNote, "breakNote 0.4"},
      {&Effects::PlayNewBestScore, "newBestScore 1"},
      {&Effects::PlayLevelPopup, "levelPopUp 1"},
      {&Effects::PlayEndLess, "effectEndless 1"},
      {&Effects::PlayOnlineWin, "onlineWin 1"},
      {&Effects::PlayOnlineWinResult, "onlineWinResult 0.5"},
      {&Effects::PlayOnlineDeath, "onlineDeath 1"},
      {&Effects::PlayEffectAddAvatar, "effectAddFriend 1"},
      {[](Effects& e) { e.PlayStarAndCrowSound(5); }, "starAndCrowEffect5 1"},
      {[](Effects& e) { e.PlayStarAndCrowSound(6); }, ""},
      {[](Effects& e) { e.PlayStarAndCrowSound(-1); }, ""},
      {&Effects::PlayBadgeSound, "badge 1"},
      {&Effects::PlayNewRecordSound, "newRecord 1"},
      {&Effects::PlayScoreCountSound, "scoreCount 1"},
      {&Effects::PlayActionPhaseBackgroundIdle, "actionPhaseBackgroundIdle 0.7 looped"},
      {&Effects::PlayActionPhaseHandHint, "actionPhaseHandHint 0.9"},
      {&Effects::PlayActionPhaseScoreCounter, "actionPhaseScoreCounter 1"},
      {&Effects::PlayActionPhaseSongDiscReveal, "actionPhaseSongDiscReveal 0.88"},
      {&Effects::PlayActionPhaseExplosionBuildup, "actionPhaseExplosionBuildup 1"},
      {&Effects::PlayActionPhaseExplosionExplode, "actionPhaseExplosionExplode 1"},
      {[](Effects& e) { e.PlayActionPhaseStarsCrowns(0); }, "actionPhaseStarsCrowns0 1"},
      {&Effects::PlayGoToGame, "playGame 1"},
      {&Effects::PlayRubyEffect, "rubyEffect 1"},
      {&Effects::PlayOpenBoxEffect, "openBox 1"},
      {&Effects::PlayOpenChestEffect, "onlineWinResult 1"},
      {&Effects::PlayOpenChestTap, "chestTapEffect 1"},
      {[](Effects& e) { e.PlayOpenChestSongPackReward(7); }, "listChestOpenSongPackReward2 1"},
      {&Effects::PlayStarCrownShow, "starCrownShow 1"},
      {&Effects::PlayTutorialTile, "tutorialTile 1"},
      {&Effects::PlayDemographicClicked, "demographicClick 0.35"},
      {&Effects::PlayDemographicUnClicked, "demographicUnClick 0.25"},
      {&Effects::PlayFSProgressionSound, "fsProgressionIncreaseSound 0.8"},
      {[](Effects& e) { e.PlayChestSoundEffect(3); }, "chestSoundEffect3 1"},
      // Of the sound set, two are off as the game ships.
      {&Effects::PlayStartBtnSound, "StartBtnSound 0.8"},
      {&Effects::PlayTabChange, "BottomTapSound 1"},
      {&Effects::PlaySongFinishSound, ""},
      {[](Effects&) {
         Json on = Json::Object(), config = Json::Object();
         for (const char* flag : {"StartBtn", "MoodChange", "SongFinish", "ReviveCountDown",
                                  "EndlessCountDown", "BottomTap", "ScreenTap"})
           config.Set("EnableSfx" + std::string(flag), true);
         on.Set("_defaultIsEnabledValue", true);
         on.Set("_defaultConfigValue", config);
         GameConfigManager::Shared().FeatureConfig->ActionPhaseSound.Read(on);
       },
       ""},
      {&Effects::PlayStartBtnSound, "StartBtnSound 0.8"},
      {&Effects::PlayEndlessCountDownSound, "EndlessCountDownSound 1"},
      {&Effects::PlayReviveCountDownSound, "ReviveCountDownSound 1"},
      {&Effects::PlaySongFinishSound, "SongFinishSound 1"},
      {&Effects::PlayTabChange, "BottomTapSound 1"},
      {&Effects::PlayButtonClickSound, "ScreenTapSound 1"},
      {[](Effects&) { MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::MoodChange, 0)); }, ""},
      {[](Effects&) { MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::MoodChange, 2)); },
       "MoodChangeOccurSound 1"},
      {[](Effects& e) {
         // With the set emptied, a tab change falls back to the changeTab clip, while a button
         // click has no fallback and is silent.
         GameConfigManager::Shared().ActionPhraseSoundSO->SFXSound = {};
         e.PlayTabChange();
       },
       "changeTab 1"},
      {&Effects::PlayButtonClickSound, ""},
      {&Effects::PlayStartBtnSound, "StartBtnSound 0.8"},  // kept since its first time
  };
  for (const auto& c : cases) {
    c.play(*effects);
    EXPECT_EQ(Heard(), c.heard) << "row " << &c - cases;
    // Without this, a sound still ringing would turn up in the next row's text.
    Silence();
  }
  // front() is evaluated only when the check fails, so it is not called on an empty list.
  EXPECT_TRUE(app->problems().empty()) << app->problems().front();
}

TEST_F(SoundEffectsTest, SourcesAreSharedAndNeverRunOut) {
  const auto sources = [this] { return effects->object().GetAllInChildren<AudioSource>().size(); };
  constexpr int kMany = 12;
  const auto playMany = [this] {
    for (int i = 0; i < kMany; ++i) effects->PlayStarCrownShow();
  };
  playMany();
  EXPECT_EQ(Playing().size(), size_t(kMany));
  const size_t most = sources();
  app->run(4);
  EXPECT_EQ(Heard(), "");
  playMany();
  // The count includes idle sources, so an unchanged number means the second burst reused those of
  // the first.
  EXPECT_EQ(sources(), most);
  Silence();

  // What is done to a loop leaves the others alone.
  effects->PlayActionPhaseBackgroundIdle();
  effects->PlayGoToGame();
  effects->FadeActionPhaseBackgroundIdle(0.25f);
  app->run(0.25);
  // The loop started first but is listed second, as the text follows the order of the children.
  // Its volume has gone from 0.7 to 0.25, while playGame keeps 1.
  EXPECT_EQ(Heard(), "playGame 1, actionPhaseBackgroundIdle 0.25 looped");
  effects->StopActionPhaseBackgroundIdle();
  EXPECT_EQ(Heard(), "playGame 1");
  Silence();

  effects->SetVolumeEffect(0.1f, true);
  effects->PlayBadgeSound();
  effects->PlayOnlineWinResult();
  EXPECT_EQ(Playing().size(), 2u);
  EXPECT_NE(Heard().find("badge 0.1"), std::string::npos);
  EXPECT_NE(Heard().find("onlineWinResult 0.5"), std::string::npos);
}

// A gift that changes four counters is one bell.
TEST_F(SoundEffectsTest, NothingSoundsTwiceAtOnce) {
  for (int i = 0; i < 4; ++i) effects->PlayRubyEffect();
  EXPECT_EQ(Heard(), "rubyEffect 1");
  // A gap of 0.06 s is enough for the clip to be accepted again, and the first bell still rings,
  // hence two entries.
  app->run(0.06);
  effects->PlayRubyEffect();
  EXPECT_EQ(Heard(), "rubyEffect 1, rubyEffect 1");
  Silence();

  // The way into a song calls it again, later on a slow phone.
  effects->PlayGoToGame();
  // playGame is held back for longer: even 0.3 s after the first call, the second adds nothing.
  app->run(0.3);
  effects->PlayGoToGame();
  EXPECT_EQ(Heard(), "playGame 1");
}

TEST_F(SoundEffectsTest, WhatRingsOverASongTakesItsKey) {
  AskedByAudio().isFieldOpen.Anew() = [] { return true; };
  // steps is the expected shift in semitones from C to the key's tonic, by the shorter way. D is 2
  // up, but G would be 7 up and so goes 5 down (7 - 12 = -5). Four sharps in minor mean C sharp, 1
  // up; five flats, written as -5, mean D flat, also 1 up.
  const struct {
    const char* key;  // the sharps and whether it is minor
    int sharps;
    bool minor;
    float steps;
  } cases[] = {{"D", 2, false, 2},
               {"C sharp minor", 4, true, 1},
               {"D flat", -5, false, 1},
               {"G", 1, false, -5},
               {"none", 99, false, 0}};
  for (const auto& c : cases) {
    MidiFile file;
    MidiEvent key;
    key.kind = MidiEvent::Kind::KeySignature;
    key.sharps = c.sharps, key.minor = c.minor;
    file.tracks = {{"", {MidiEvent::TempoAt(0, 500000)}},
                   {"main", {MidiEvent::On(10, 96, 80), MidiEvent::Off(100, 96)}}};
    // 99 marks the case without a key event, which must leave the pitch unchanged.
    if (c.sharps < 99) file.tracks[0].events.push_back(key);
    ConfigSongDataItem song;
    MidiGeneratorNew::Apply(MidiGeneratorNew::Parse(file.Write(), MidiGeneratorNew::TaskOf(song)), song);
    // The song is not passed to the manager, so the key reaches it through state left by the
    // parsing and applying above.
    effects->PlayStarCrownShow();
    // Pitch is a ratio, and log2 times 12 turns it into semitones: about 1.122 gives 2, about
    // 0.749 gives -5.
    EXPECT_NEAR(std::log2(Playing().at(0)->pitch()) * 12, c.steps, 0.01) << c.key;
    Silence();
  }
  AskedByAudio().isFieldOpen.Anew() = [] { return false; };
  effects->PlayStarCrownShow();
  EXPECT_EQ(Playing().at(0)->pitch(), 1);
}

TEST_F(SoundEffectsTest, AFadeBelongsToItsShot) {
  const Ref<AudioClip> clip = MakeClip("Bell", 96000, 1, 48000);  // 2 s
  effects->PlaySoundOneShot(clip, 1, 1, FadeAudioData{.FadeStartTime = 1, .FadeFinalValue = 0});
  AudioSource& source = *Playing().at(0);
  app->run(0.9);
  EXPECT_EQ(source.volume(), 1);
  // At 1.8 s, a straight fade from 1 at 1 s to 0 at 2 s would have reached 0.2.
  app->run(0.9);
  EXPECT_LT(source.volume(), 0.3f);
  // Stopped in mid-fade, so that a fade still tied to the source rather than the shot would pull
  // the next sound below its 0.4.
  source.Stop();
  effects->PlayMissNote();
  EXPECT_EQ(Playing().at(0), &source);
  app->run(0.3);
  EXPECT_FLOAT_EQ(source.volume(), 0.4f);
  Silence();

  // A deeper one rings longer.
  effects->PlaySoundOneShot(clip, 1, 0.5f, FadeAudioData{.FadeStartTime = 1, .FadeFinalValue = 0});
  // Half pitch stretches the 2 s clip to 4 s, so it must still be playing at 3.8 s; at(0) would
  // throw if it had ended.
  app->run(3.8);
  EXPECT_LT(Playing().at(0)->volume(), 0.2f);
}
