// One song is lit, and if one sounds it is that one, wherever the player taps, listens and leaves.

#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "home/home_run.h"
#include "liveops/weekly/weekly_challenge_entry.h"
#include "navigation/view_stack/sv_root.h"
#include "rewards/song_pack_reward.h"
#include "session/song_of_the_day.h"
#include "shop/shop_popup.h"
#include "shop/songs_page.h"

namespace {

struct Listening : HomeRun {
  Listening() : HomeRun(5) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    SongOfTheDay::Instance()->songOfTheDayID.reset();
    CloseAll();
    AudioEffectManager::Instance()->PlayBGwithCache(Song(3));
    app.run(4);
  }
  void CloseAll() {
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), app.run(0.5);
  }
  // The song's number in the table, "-" for none. Says so where the light and the sound are apart.
  std::string Heard(double wait = 3) {
    app.run(wait);
    std::string heard;
    for (const AudioSource* source : AudioEffectManager::Instance()->object().GetAllInChildren<AudioSource>())
      if (source->loop() && source->IsPlaying() && source->volume() > 0) heard += source->clip()->name;
    const SongRow& lit = PlaySongPreviewManager::CurrentHighlightSong();
    if (!heard.empty() && heard != lit->songName) return heard + " under the light of " + lit->songName;
    for (const SongCardUGUI* card : FindAllOfType<SongCardUGUI>()) {
      if (!card->Model() || !card->object().IsActiveInHierarchy()) continue;
      const bool isLit = card->Model()->Equals(*lit);
      if ((card->CardVS->state() == 1) != isLit || (card->PreviewCtrl->state() > 0) != (isLit && !heard.empty()))
        return "the card of " + card->Model()->songName + " is wrong";
    }
    return heard.empty() ? "-" : std::to_string(lit->GetIndexSong());
  }
  SongCardUGUI& Card(size_t place) {
    const SceneObject& from = SV_Root::Instance()->HavePopup() ? SV_Root::Instance()->top()->object() : Home().object();
    return *from.GetAllInChildren<SongCardUGUI>().at(place);
  }
};

}  // namespace

TEST(LightAndSound, EndWithThePopupInWhichTheyBegan) {
  for (const bool isMusicOn : {true, false}) {
    Listening run;
    AudioEffectManager::Instance()->SetMusicOn(isMusicOn);
    const std::string before = run.Heard();
    EXPECT_EQ(before == "-", !isMusicOn);
    for (const int taps : {1, 2}) {
      SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{.from = "home"});
      run.app.run(1);
      for (int tap = 0; tap < taps; ++tap) {
        run.Card(0).OnSongCardClick();
        EXPECT_EQ(run.Heard() == "-", tap == 1);
      }
      run.CloseAll();
      EXPECT_EQ(run.Heard(), before);

      Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, ShopItemType::Diamond);
      run.app.run(1);
      run.app.tap(*ShopPopup::Instance()->object().FindBelow("SongsTab"));
      run.app.run(1);
      for (int tap = 0; tap < taps; ++tap) {
        FindOfType<SongItemShop>()->PlayPreview();
        EXPECT_EQ(run.Heard() == "-", tap == 1);
      }
      run.CloseAll();
      EXPECT_EQ(run.Heard(), before);
    }
    ASSERT_TRUE(run.app.tap("Battle"));
    run.app.run(1);
    run.CloseAll();
    EXPECT_EQ(run.Heard() == "-", !isMusicOn) << "the week's song, by itself";
    ASSERT_TRUE(run.app.tap("Songs"));
    EXPECT_EQ(run.Heard(), before);
  }
}

TEST(LightAndSound, FollowEachTapAndTheSwitch) {
  Listening run;
  SongCardUGUI &one = run.Card(0), &other = run.Card(1);
  one.OnSongCardClick(), one.OnSongCardClick();
  EXPECT_EQ(run.Heard(), "-");
  one.OnSongCardClick(), other.OnSongCardClick();
  EXPECT_EQ(run.Heard(), std::to_string(other.Model()->GetIndexSong()));
  AudioEffectManager::Instance()->SetMusicOn(false);
  EXPECT_EQ(run.Heard(), "-");
  other.OnSongCardClick();
  EXPECT_EQ(run.Heard(), std::to_string(other.Model()->GetIndexSong()));
}

TEST(LightAndSound, ReturnToEachPlaceInWhateverOrderTheOthersGo) {
  Listening run;
  const std::string home = run.Heard();
  const auto openPack = [&] {
    SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{.from = "home"});
    run.app.run(1);
    run.Card(0).OnSongCardClick();
    return run.Heard();
  };
  const std::string inPack = openPack();
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, ShopItemType::Diamond);
  run.app.run(1);
  run.app.tap(*ShopPopup::Instance()->object().FindBelow("SongsTab"));
  run.app.run(1);
  FindOfType<SongItemShop>()->PlayPreview();
  EXPECT_NE(run.Heard(), inPack);
  SV_Root::Instance()->Close();
  EXPECT_EQ(run.Heard(), inPack);

  PlaySongPreviewManager::Instance()->BeginVideo();
  SV_Root::Instance()->Close();
  EXPECT_EQ(run.Heard(), "-") << "below a video";
  PlaySongPreviewManager::Instance()->EndVideo();
  EXPECT_EQ(run.Heard(), home);

  ASSERT_TRUE(run.app.tap("Battle"));
  run.app.run(1);
  run.CloseAll();
  run.Heard();
  const std::string overWeek = openPack();
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
  EXPECT_EQ(run.Heard(), overWeek);
  run.CloseAll();
  EXPECT_EQ(run.Heard(), home);

  run.Card(0).OnSongCardClick();
  run.Heard();
  SV_Root::Instance()->LoadPopup("MessagePopup");
  run.app.run(1);
  AudioEffectManager::Instance()->SetMusicOn(false);
  run.CloseAll();
  EXPECT_EQ(run.Heard(), "-") << "switched off in a popup";
}
