/*
 * Listens to the menu: each song is a tone of its own pitch, so the recorded output tells which
 * song is heard and how loud. AudioEffectManager plays the music behind the menu at half volume
 * and PlaySongPreviewManager plays previews at full volume, and the tests check how the two give
 * way to each other. The fixture answers the questions both ask about the open screen, popups and
 * pages, so a test moves through the game by changing its fields. Songs come from the device or
 * from a local HTTP peer whose answers can be slow, missing or no sound at all.
 */
#include <gmock/gmock.h>

#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "catalogue/small_songs.h"
#include "charts/play_questions.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "kit/sound_file.h"

using testing::ElementsAre, testing::IsEmpty;

namespace {

// Neither source plays by itself, so whatever is heard was started by the managers.
constexpr const char* kScene = R"(
<Scene><Object name="Sounds">
  <AudioEffectManager bgAu="Music" previewAu="Preview"/>
  <Object name="Music"><AudioSource playOnAwake="false"/></Object>
  <Object name="Preview"><AudioSource playOnAwake="false"/></Object>
</Object></Scene>)";

// Each song is a tone, so that one hears which it is.
constexpr int kHouse = 0;
double HertzOf(int song) {
  return 200 + 100 * song;
}

class MenuMusicTest : public testing::Test {
 protected:
  using SongRow = AudioEffectManager::SongRow;

  MenuMusicTest() { OpenMenu(); }
  ~MenuMusicTest() override { DeleteFolder(folder_); }

  // Needed again after each restart. The questions are answered and the bus is ready before the
  // scene loads, since its components may use both as they wake; the two managers are fetched anew
  // afterwards.
  void OpenMenu() {
    Norq::GameConfig::GameConfigManager::Shared().GameInfo->IdleBGM =
        &MakeClip("house", Tone(HertzOf(kHouse), 1, 8000, 1));
    AskedByAudio().openScreen.Anew() = [this] { return screen_; };
    // A result that covers the field makes it count as not open, though the screen is still the
    // play.
    AskedByAudio().isFieldOpen.Anew() = [this] { return screen_ == "GamePlay" && !isFieldCovered_; };
    AskedByAudio().openPopups.Anew() = [this] { return popups_; };
    AskedByAudio().openPages.Anew() = [this] { return pages_; };
    AskedByPlay().song.Anew() = [this] { return chosen_; };
    MessageBus::Instance()->Initialize();
    LoadScene("Menu");
    app_.step();
    sounds_ = AudioEffectManager::Instance();
    previews_ = PlaySongPreviewManager::Instance();
  }

  static std::string File(int song) {
    std::vector<float> samples(8000);
    Tone(HertzOf(song), 1, 8000, 1)->Read(0, samples);
    return EncodeSound(samples, 1, 8000, SoundFormat::Flac);
  }
  // A song on the device has its file written where the game looks for it; the others are served
  // by the peer at the same address.
  SongRow Song(int id, bool isOnDevice = true) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    song->songName = "Song " + std::to_string(id);
    song->urlAudioFile = peer_.Url("/" + std::to_string(id) + ".flac");
    if (isOnDevice) {
      WriteFile(song->GetLocalAudioFilePath(), File(id));
    } else {
      peer_.Answers("/" + std::to_string(id) + ".flac", {.body = File(id)});
    }
    return song;
  }

  // "2 at 0.5" of the next moment; "" for silence.
  std::string Heard(double seconds = 0.1) {
    RecordedSound().clear();
    app_.run(seconds);
    const std::vector<float>& sound = RecordedSound();
    // The volume is taken relative to a peak of 0.5 and rounded to twentieths: a peak of 0.25
    // gives 10 / 20, so 0.5. A peak below 0.0125 rounds to 0 and counts as silence.
    const float volume = std::round(Peak(sound) / 0.5f * 20) / 20;
    if (volume == 0) return "";
    // The reverse of HertzOf: 400 Hz gives song 2. Rounding absorbs small errors of the
    // measurement.
    return std::to_string(std::lround((MeasureHertz(sound) - 200) / 100)) + " at " + ToText(volume);
  }
  // The music of the new screen begins after 3 seconds; until then the old one goes on, if there
  // is any.
  void Open(const std::string& screen) {
    screen_ = screen;
    sounds_->PlayBGwithCache(nullptr, 3);
  }
  void OpenPlay() {
    sounds_->StopBG(true, false);
    screen_ = "GamePlay";
  }

  // Stands before the app because members are made in order and the app is given this folder,
  // which must already contain the scene. The process id keeps runs at the same time apart.
  const std::string folder_ = [] {
    const std::string folder = testing::TempDir() + "brasswick-music-" + std::to_string(getpid());
    WriteFile(folder + "/scenes/Menu.xml", kScene);
    return folder;
  }();
  TestApp app_{{.contentFolder = folder_}};
  HttpPeer peer_;
  std::string screen_ = "MergeSceneUI_3";
  bool isFieldCovered_ = false;
  std::vector<uint64_t> popups_;
  int pages_ = 0;
  SongRow chosen_;
  Ref<AudioEffectManager> sounds_;
  Ref<PlaySongPreviewManager> previews_;
};

TEST_F(MenuMusicTest, TheChosenSongTakesOverAndThePlaySilencesIt) {
  chosen_ = Song(1);
  EXPECT_EQ(Heard(), "0 at 0.5");
  Open("MergeSceneUI_3");
  // Still the house music just before the 3 seconds are over; 0.3 seconds later the chosen song
  // has taken its place.
  EXPECT_EQ(Heard(2.8), "0 at 0.5");
  app_.run(0.3);
  EXPECT_EQ(Heard(), "1 at 0.5");

  OpenPlay();
  app_.step();
  EXPECT_EQ(Heard(), "");
  Open("ResultUI");
  app_.run(2.5);
  // The result's music was due after 3 seconds and the play opens after 2.5. The stop has to
  // cancel that start, or it would sound in the middle of the play.
  OpenPlay();  // before it came back
  EXPECT_EQ(Heard(4), "");
  screen_ = "ResultUI";
  sounds_->PlayBGwithCache();
  app_.step(3);
  EXPECT_EQ(Heard(), "1 at 0.5");
}

TEST_F(MenuMusicTest, WhoSwitchedItOffHearsNothing) {
  // Written before the restart, so that the managers start with the music already switched off.
  preferences().SetInt("soundbackground", 0);
  app_.restart();
  chosen_ = Song(1);
  OpenMenu();
  Open("MergeSceneUI_3");
  EXPECT_EQ(Heard(4), "");

  preferences().SetInt("soundbackground", 1);
  sounds_->MuteBGSound(false);
  app_.step(3);
  EXPECT_EQ(Heard(), "1 at 0.5");
  sounds_->MuteBGSound(true);
  // Muting fades for about a second: there is still sound after 0.7 and none after 1.1.
  app_.run(0.7);
  EXPECT_NE(Heard(), "");
  app_.run(0.3);
  EXPECT_EQ(Heard(), "");

  // The fade ends early: that must not keep the music from coming back.
  sounds_->MuteBGSound(false);
  app_.step(3);
  sounds_->MuteBGSound(true);
  app_.run(0.3);
  // Setting the volume directly breaks off the fade of the mute.
  sounds_->SetVolumBGmusic(0.2f, false);
  sounds_->MuteBGSound(false);
  app_.step(3);
  EXPECT_EQ(Heard(), "1 at 0.5");
}

TEST_F(MenuMusicTest, APreviewPlaysOverSilentMusic) {
  chosen_ = Song(1);
  const SongRow song = Song(2);
  Open("MergeSceneUI_3");
  // The menu's song is due after 3 seconds, a moment from now; the preview must keep it from
  // starting.
  app_.run(2.9);
  previews_->PlayPreview(song);  // the menu's song was about to begin
  app_.step(3);
  // The clip lasts one second, so 5 seconds of sound need the loop.
  EXPECT_EQ(Heard(5), "2 at 1");  // looped
  EXPECT_TRUE(previews_->IsSongPlaying(2, ""));

  // The second field is how long it stays quiet before the music returns. The last case stops the
  // music altogether, so it must start anew and takes 2.75 seconds instead of 2.
  const struct {
    std::function<void()> stop;
    double silence;
  } cases[] = {{[this] { previews_->StopPreview(); }, 2},
               {[this] { previews_->Reset(); }, 2},
               {[this] {  // the music has to start anew
                  sounds_->StopBG(true, false);
                  sounds_->PlayPreviewSong(&MakeClip("third", Tone(HertzOf(3), 1, 8000, 1)));
                  previews_->Reset();
                },
                2.75}};
  for (const auto& c : cases) {
    c.stop();
    app_.step();
    // Quiet until a tenth of a second before the end; the run below goes 0.05 seconds past it.
    EXPECT_EQ(Heard(c.silence - 0.1), "") << &c - cases;
    app_.run(0.15);
    EXPECT_EQ(Heard(), "1 at 0.5") << &c - cases;
    previews_->PlayPreview(song);
    app_.step(3);
    EXPECT_EQ(Heard(), "2 at 1");
  }
}

TEST_F(MenuMusicTest, AResultOverTheFieldHasMusicUntilItHides) {
  chosen_ = Song(1);
  OpenPlay();
  // Done twice, so that what the first round leaves behind can't keep the second from working.
  for (int time = 0; time < 2; ++time) {
    isFieldCovered_ = true;
    sounds_->PlayBGwithCache(nullptr, 3);
    EXPECT_EQ(Heard(2.9), "");
    app_.run(0.2);
    EXPECT_EQ(Heard(), "1 at 0.5");
    isFieldCovered_ = false;
    // Nobody calls the manager here: it has to notice by itself that the field is open again and
    // fade out.
    app_.run(1.1);
    EXPECT_EQ(Heard(4), "");
  }
}

TEST_F(MenuMusicTest, WhatWasTappedOnAResultGoesOnAtHomeUnlessMusicIsOff) {
  const SongRow song = Song(2);
  for (const bool isOn : {true, false}) {
    sounds_->SetMusicOn(isOn);
    screen_ = "ResultUI";
    previews_->PlayPreview(song);
    app_.step(3);
    EXPECT_EQ(Heard(), "2 at 1");
    screen_ = "MergeSceneUI_3";
    // The preview becomes the music of the menu: the same song goes on at half volume. With music
    // off there is nothing for it to become, so it fades away.
    previews_->SinkPreview();
    app_.run(1.1);
    EXPECT_EQ(Heard(), isOn ? "2 at 0.5" : "");
    previews_->StopPreview();
  }
}

TEST_F(MenuMusicTest, WhatAVideoInterruptsGoesOnAfterIt) {
  // The sound gets a little over a second to fade before silence is expected, and is back a few
  // frames after the video.
  const auto watch = [this] {
    previews_->BeginVideo();
    app_.run(1.1);
    EXPECT_EQ(Heard(), "");
    previews_->EndVideo();
    app_.step(3);
    return Heard();
  };
  chosen_ = Song(1);
  Open("MergeSceneUI_3");
  app_.run(3.1);
  EXPECT_EQ(watch(), "1 at 0.5");
  screen_ = "ResultUI";
  previews_->PlayPreview(Song(2));
  app_.step(3);
  EXPECT_EQ(watch(), "2 at 1");
  EXPECT_TRUE(previews_->IsSongPlaying(2, ""));
}

// A number taps a song, "!" the one that is lit, "?" one that can't be fetched. A letter opens what lies over
// the songs, the small one closes it: the popups A and B, a page P, the tab T, a video V. "O" has a sound of
// its own, "X" switches the music off.
TEST_F(MenuMusicTest, WhatWasHeardComesBackInWhateverOrderTheOthersGo) {
  // In `heard`, "1 at 0.5" is the menu's own song back as music, a number "at 1" is a preview and
  // an empty text is silence.
  struct Order {
    const char *steps, *heard;
  };
  // In "A2B3b" popup A opens, 2 is tapped in it, B opens over it, 3 is tapped there and B closes:
  // 2 comes back. In "A2B3ab" A goes first, which 3 survives, and when B goes too, no place with a
  // preview is left and the menu's song returns. A song stopped by "!" stays stopped: "2!A3a" ends
  // in silence.
  constexpr Order kOrders[] = {
      {"A2", "2 at 1"},
      {"A2a", "1 at 0.5"},
      {"2A3a", "2 at 1"},
      {"A2!", ""},
      {"A2!a", "1 at 0.5"},
      {"2!A3a", ""},
      {"2Aa", "2 at 1"},
      {"A2a2A", "2 at 1"},
      {"!", ""},
      {"!1", "1 at 1"},
      {"A!1a", "1 at 0.5"},
      // one over another
      {"A2B3b", "2 at 1"},
      {"A2B3a", "3 at 1"},
      {"A2B3ab", "1 at 0.5"},
      {"A2B3ba", "1 at 0.5"},
      {"AB3ab", "1 at 0.5"},
      {"A2Bb", "2 at 1"},
      {"P2A3a", "2 at 1"},
      {"P2A3p", "3 at 1"},
      {"P2A3pa", "1 at 0.5"},
      {"T2P3p", "2 at 1"},
      {"T2t", "1 at 0.5"},
      {"2T3t", "2 at 1"},
      {"2T", "2 at 1"},
      {"T2A3taT", "1 at 0.5"},
      // one that has a sound of its own
      {"V", ""},
      {"Vv", "1 at 0.5"},
      {"A2Vv", "2 at 1"},
      {"A2Vav", "1 at 0.5"},
      {"2!Vv", ""},
      {"VAva", "1 at 0.5"},
      {"AO", ""},
      {"AOa", "1 at 0.5"},
      {"2AOB3b", ""},
      {"2AOB3ba", "2 at 1"},
      {"2AOB3ab", "2 at 1"},
      // the switch
      {"X", ""},
      {"Xx", "1 at 0.5"},
      {"X2", "2 at 1"},
      {"X2A3a", ""},
      {"2XA3a", ""},
      {"A2Xa", ""},
      {"A2Xax", "1 at 0.5"},
      {"2!Xx", "1 at 0.5"},
      // what can't be fetched
      {"?", "1 at 0.5"},
      {"2?", "2 at 1"},
      {"A?", "1 at 0.5"},
      {"A2?a", "1 at 0.5"},
      {"2!?", ""},
      {"2A?3a", "2 at 1"},
  };
  Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongCardEffect.Read(
      Json::Parse(R"({"_defaultIsEnabledValue": true})").value);
  // Index 0 is the song that can't be fetched, and the others stand at their own numbers, so a
  // digit is also an index.
  const std::vector<SongRow> songs{Song(9, false), Song(1), Song(2), Song(3)};
  // Must come after Song(9, false), which gave the same address a good answer.
  peer_.Answers("/9.flac", {.status = 404});
  chosen_ = songs[1];
  const auto lit = [] { return PlaySongPreviewManager::CurrentHighlightSong(); };
  const auto take = [&](char step) {
    const bool opens = step < 'a';
    // A small letter is turned into its capital, so both meet in one case and `opens` tells them
    // apart. Digits, "!" and "?" lie below 'a' and pass unchanged.
    switch (opens ? step : step - 'a' + 'A') {
      case 'A':
      case 'B':
        if (opens) return popups_.push_back(uint64_t(step));
        // Erased by its letter, not from the end, so that A can close while B is still open.
        return void(std::erase(popups_, uint64_t(step - 'a' + 'A')));
      case 'P': return void(pages_ = opens);
      case 'T':
        return ConfigManager::Instance()->SetCurrentSceneType(opens ? MergeSceneType::DISCOVERY
                                                                    : MergeSceneType::HOME);
      case 'V': return opens ? previews_->BeginVideo() : previews_->EndVideo();
      case 'O': return previews_->BeSilent();
      case 'X': return sounds_->SetMusicOn(!opens);
      case '!': return previews_->StopPreview();
      default: return previews_->PlayPreview(songs[step == '?' ? 0 : size_t(step - '0')]);
    }
  };
  // Puts both managers back to the same start, with the chosen song as music. Each order relies on
  // this, so the loop asserts it before the first step.
  const auto begin = [&] {
    previews_->Reset();
    sounds_->StopBG(true, false);
    sounds_->PlayBGwithCache();
    app_.run(0.2);
    return Heard();
  };
  for (const auto& [steps, expected] : kOrders) {
    ASSERT_EQ(begin(), "1 at 0.5") << "before " << steps;
    for (const char step : std::string_view(steps)) take(step), app_.run(0.3);
    app_.run(1);  // the music fades
    const std::string heard = Heard();
    EXPECT_EQ(heard, expected) << steps;
    // The song that is lit must be the one that sounds; the first character heard is its number.
    if (!heard.empty()) EXPECT_EQ(lit(), songs[size_t(heard[0] - '0')]) << steps;
    // In silence a song must still be lit, but it doesn't count as playing.
    EXPECT_EQ(previews_->IsSongPlaying(lit()->id, ""), !heard.empty()) << steps;
    // Some orders leave things open. Popups and the page are emptied here, and the small letters
    // end the video, go back to the home tab and switch the music on; they do no harm where
    // nothing was open.
    popups_.clear(), pages_ = 0;
    for (const char step : std::string_view("vtx")) take(step), app_.step(2);
  }

  ASSERT_EQ(begin(), "1 at 0.5");
  previews_->PlayPreview(songs[2]);
  // The preview was asked for in this very frame; it must not arrive after the reset.
  previews_->Reset();  // before it was there
  EXPECT_EQ(Heard(1), "1 at 0.5");
  EXPECT_EQ(lit(), songs[1]);
}

TEST_F(MenuMusicTest, ASongWithoutAnAddressIsHeardFromTheContentService) {
  std::string asked;
  // This service answers within the call itself, with a sound or, for "gone", with a failure.
  AskedByAudio().fetchContentSound.Anew() = [&](const std::string& id, bool isPreview, auto fetched,
                                                auto failed) {
    asked += id + (isPreview ? " a piece|" : " all|");
    id == "gone" ? failed("no such song") : fetched(&MakeClip("", Tone(HertzOf(4), 1, 8000, 1)));
  };
  const SongRow song = std::make_shared<ConfigSongDataItem>(), gone = std::make_shared<ConfigSongDataItem>();
  song->qrdID = "found";
  gone->qrdID = "gone";
  previews_->PlayPreview(song);
  app_.step(3);
  EXPECT_EQ(Heard(), "4 at 1");
  bool hasFailed = false;
  previews_->PlayPreview(gone, {}, [&](const SongRow&) { hasFailed = true; });
  // Although the service fails at once, the card is told in a later frame, not from inside its own
  // call.
  EXPECT_FALSE(hasFailed);
  app_.step(2);
  EXPECT_TRUE(hasFailed);
  EXPECT_EQ(asked, "found a piece|gone a piece|");
}

// What cards learn from the bus.
struct PreviewNews : Component {
  std::vector<std::string> told;
  void OnEnabled() override {
    MessageBus::Subscribe(MessageBusType::OnPlayPreview, this, &PreviewNews::OnPlay);
    MessageBus::Subscribe(MessageBusType::FailToLoadPreview, this, &PreviewNews::OnFail);
  }
  void OnPlay(Message&) { told.push_back("play"); }
  // The message carries the id of the song that failed, as in "fail 12"; without a number it would
  // read 0.
  void OnFail(Message& message) { told.push_back("fail " + std::to_string(message.data.Or(0))); }
};

TEST_F(MenuMusicTest, OnlyTheLastPreviewPlays) {
  const Ref<PreviewNews> news = SceneObject::Make("News").Add<PreviewNews>();
  const SongRow slow = Song(1, false), fast = Song(2, false);
  // Replaces the quick answer that Song has set up, so that song 1 arrives after song 2 is already
  // playing.
  peer_.Answers("/1.flac", {.body = File(1), .delay = 2});
  previews_->PlayPreview(slow);
  app_.run(0.5);
  previews_->PlayPreview(fast);
  app_.run(1);
  EXPECT_EQ(Heard(), "2 at 1");
  // The slow answer came 2 seconds after it was asked for and has to be ignored. Its card hears of
  // a failure, since its preview never played.
  app_.run(2);
  EXPECT_EQ(Heard(), "2 at 1");
  EXPECT_THAT(std::exchange(news->told, {}), ElementsAre("play", "fail 1"));

  // What was fetched is there from now on; what is no sound isn't kept.
  EXPECT_TRUE(FileExists(fast->GetLocalAudioFilePath()));
  const SongRow page = Song(3, false);
  // The answer succeeds but is a page, as some networks send before one signs in. It must not be
  // kept as the song, or it would be found there the next time.
  peer_.Answers("/3.flac", {.body = "<html>Please sign in</html>"});
  previews_->PlayPreview(page);
  app_.run(1);
  EXPECT_THAT(std::exchange(news->told, {}), ElementsAre("fail 3"));
  EXPECT_FALSE(FileExists(page->GetLocalAudioFilePath()));
  // The same page already on the device: it is found to be no sound and removed, so that the next
  // try can fetch the song.
  WriteFile(page->GetLocalAudioFilePath(), "<html>Please sign in</html>");
  previews_->PlayPreview(page);
  app_.run(1);
  EXPECT_FALSE(FileExists(page->GetLocalAudioFilePath()));
}

TEST_F(MenuMusicTest, ElevenPreviewsAreFetchedAtOnce) {
  // Twelve cards throw, one more than there are places. If a throw kept its place taken, the
  // fetches below would be refused too early.
  for (int id = 21; id <= 32; ++id) {  // a card that fails leaves its place to others
    previews_->PlayPreview(Song(id), [](auto&&...) { throw std::runtime_error("of a card"); });
    app_.step(3);
  }
  const Ref<PreviewNews> news = SceneObject::Make("News").Add<PreviewNews>();
  for (int id = 1; id <= 12; ++id) {
    const SongRow song = Song(id, false);
    peer_.Answers("/" + std::to_string(id) + ".flac", {.body = File(id), .delay = id == 1 ? 1.0 : 3.0});
    previews_->PlayPreview(song);
  }
  app_.run(0.5);
  EXPECT_THAT(std::exchange(news->told, {}), ElementsAre("fail 12"));
  // Eleven requests went out; the twelfth was refused without asking the peer.
  EXPECT_EQ(peer_.asked().size(), 11u);
  OpenPlay();
  app_.step();
  // Song 1 arrives during this second, while the play is open, and must stay silent.
  EXPECT_EQ(Heard(1), "");
  screen_ = "MergeSceneUI_3";
  // Ten fetches are still under way, but a song on the device needs none of their places.
  previews_->PlayPreview(Song(13));
  app_.run(0.2);
  EXPECT_EQ(Heard(), "13 at 1");
  EXPECT_THAT(news->told, ElementsAre("play"));
}

TEST_F(MenuMusicTest, TenPreviewsTakeNoMoreRoomThanOne) {
  // Weak pointers watch the sounds without keeping them alive. After ten previews one is left, the
  // one that still plays.
  std::vector<std::weak_ptr<const SoundData>> sounds;
  for (int id = 1; id <= 10; ++id) {
    previews_->PlayPreview(Song(id));
    app_.step(3);
    ASSERT_EQ(Heard(), std::to_string(id) + " at 1");
    sounds.push_back(sounds_->previewAu->clip()->sound());
  }
  app_.run(0.5);
  EXPECT_EQ(std::ranges::count_if(sounds, [](const auto& sound) { return !sound.expired(); }), 1);
}

TEST_F(MenuMusicTest, AnIntroThatNeverComesSilencesNobody) {
  // Neither callback is ever called, as with a service that hangs.
  AskedByAudio().fetchContentSound.Anew() = [](auto&&...) {};
  sounds_->PreloadIntroSong();
  sounds_->StopBG(true, false);
  sounds_->PlayBGwithCache(Song(2));
  // A preload that hangs must not hold up other music.
  app_.run(0.2);
  EXPECT_EQ(Heard(), "2 at 0.5");
  sounds_->StopBG(true, false);
  sounds_->PlaySoundIntro();
  // The intro gives up waiting, the house music comes instead and InIntro is cleared.
  app_.run(4);
  EXPECT_EQ(Heard(), "0 at 0.5");
  EXPECT_FALSE(sounds_->InIntro);
}

TEST_F(MenuMusicTest, TheIntroAlwaysComes) {
  constexpr const char* kIntro = "9bc83367-7f25-45b2-9602-a186ea17f7b9";
  const SongRow intro = Song(4);
  // The intro is found by its id in the last column of the table. Without a song of that id the
  // house music plays. Both must hold without a preload, after one, and after one tried offline.
  for (const bool isShipped : {true, false}) {
    for (const auto& preload :
         std::vector<std::function<void()>>{[] {}, [] { AudioEffectManager::Instance()->PreloadIntroSong(); },
                                            [] {
                                              SetReachability(Reachability::None);
                                              AudioEffectManager::Instance()->PreloadIntroSong();
                                            }}) {
      app_.restart();
      OpenMenu();
      // The offline case of the turn before leaves the network off, so it is switched on again
      // here.
      SetReachability(Reachability::LocalNetwork);
      auto table =
          Songs({{{0, "4"}, {1, "Intro"}, {11, intro->urlAudioFile}, {40, isShipped ? kIntro : "other"}}});
      ConfigManager::Instance()->SetConfigSongData(table);
      preload();
      app_.run(0.1);
      sounds_->PlaySoundIntro();
      EXPECT_TRUE(sounds_->InIntro);
      app_.run(0.9);
      EXPECT_FALSE(sounds_->InIntro);
      EXPECT_EQ(Heard(), isShipped ? "4 at 0.5" : "0 at 0.5");
    }
  }

  // Who has never chosen a song has it back after a preview, too.
  previews_->PlayPreview(Song(1));
  app_.run(0.2);
  previews_->StopPreview();
  // No song was chosen in this test, so after the 2 quiet seconds the music to return to is the
  // house's.
  app_.run(2.1);
  EXPECT_EQ(Heard(), "0 at 0.5");
}

}  // namespace
