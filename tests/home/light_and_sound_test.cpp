// One song is lit, and if one sounds it is that one, wherever the player taps, listens and leaves.

#include "home/heard_and_lit.h"
#include "home/home_run.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "navigation/view_stack/sv_root.h"
#include "rewards/song_pack_reward.h"
#include "session/song_of_the_day.h"
#include "shop/shop_popup.h"
#include "shop/songs_page.h"

namespace {

// Each test starts from the same state: tutorial done, no song of the day, no popup open, and song
// 3 put on as the background. The app then runs for 4 seconds, so the first answer from Heard is
// about a home that has settled.
struct Listening : HomeRun {
  Listening() : HomeRun(5) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    SongOfTheDay::Instance()->songOfTheDayID.reset();
    CloseAll();
    AudioEffectManager::Instance()->PlayBGwithCache(Song(3));
    app.run(4);
  }
  // Popups close from the top down, and one Close may bring another into view, so the question is
  // asked again after each half second until none is left.
  void CloseAll() {
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), app.run(0.5);
  }
  // Time passes before the question, so each call also moves the app on, 2 seconds unless told
  // otherwise. An answer of "-" stands for silence in all the tests below.
  std::string Heard(double wait = 2) {
    app.run(wait);
    return HeardAndLit();
  }
  // The same place means another card once a popup is open, because the search then starts at the
  // top popup and not at home. A place beyond the last card throws.
  SongCardUGUI& Card(size_t place) {
    const SceneObject& from =
        SV_Root::Instance()->HavePopup() ? SV_Root::Instance()->top()->object() : Home().object();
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
    // With one tap the popup closes while its preview still sounds; with two, the second tap has
    // already stopped it. Both ways must lead back to what was heard before.
    for (const int taps : {1, 2}) {
      SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{.from = "home"});
      run.app.run(1);
      for (int tap = 0; tap < taps; ++tap) {
        run.Card(0).OnSongCardClick();
        // The switch plays no part here: a tapped preview is expected to sound with the music off
        // too, and only the second tap (tap == 1) brings silence.
        EXPECT_EQ(run.Heard() == "-", tap == 1);
      }
      run.CloseAll();
      EXPECT_EQ(run.Heard(), before);

      Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, ShopItemType::Diamond);
      run.app.run(1);
      // The shop was opened for diamonds, so its songs tab is tapped and given a second before a
      // song item is looked up.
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
  // Two taps on one card without a frame between them cancel each other out. In the next pair the
  // taps fall on two cards, and the later one wins.
  one.OnSongCardClick(), one.OnSongCardClick();
  EXPECT_EQ(run.Heard(), "-");
  one.OnSongCardClick(), other.OnSongCardClick();
  // Only one frame, because the check after it wants the light still on its way, and Heard would
  // run 2 seconds past that.
  run.app.step();
  EXPECT_TRUE(other.CardVS->isTweening()) << "the light comes softly";
  EXPECT_EQ(run.Heard(), std::to_string(other.Model()->GetIndexSong()));
  // Switching the music off silences even a song the player tapped, but it doesn't forbid the next
  // tap from being heard.
  AudioEffectManager::Instance()->SetMusicOn(false);
  EXPECT_EQ(run.Heard(), "-");
  other.OnSongCardClick();
  EXPECT_EQ(run.Heard(), std::to_string(other.Model()->GetIndexSong()));

  AudioEffectManager::Instance()->SetMusicOn(false);
  GlobalService::Instance()->SetCurrentSongPlay(one.Model());
  MessageBus::Announce(Message(MessageBusType::ForceBGFromTut));
  EXPECT_EQ(run.Heard(), "-") << "back from the first lesson, with the music off";
  // By a result that was left before it played it.
  PlaySongPreviewManager::Instance()->LightCard(run.Song(1));
  AudioEffectManager::Instance()->SetMusicOn(true);
  EXPECT_NE(run.Heard(), "-");
}

TEST(LightAndSound, ReturnToEachPlaceInWhateverOrderTheOthersGo) {
  Listening run;
  const std::string home = run.Heard();
  // The pack is the top popup by the time Card is asked, so the tapped card is the pack's first
  // and not home's.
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

  // The pack closes beneath the video. Nothing may sound until the video ends, and then it has to
  // be home's song, not the pack's that sounded when the video began.
  PlaySongPreviewManager::Instance()->BeginVideo();
  SV_Root::Instance()->Close();
  EXPECT_EQ(run.Heard(), "-") << "below a video";
  PlaySongPreviewManager::Instance()->EndVideo();
  EXPECT_EQ(run.Heard(), home);

  ASSERT_TRUE(run.app.tap("Battle"));
  run.app.run(1);
  run.CloseAll();
  // Called only for the 2 seconds it lets pass; the answer is dropped.
  run.Heard();
  const std::string overWeek = openPack();
  // The tab below changes while the pack is open. The pack's song must go on, and closing the pack
  // must lead to home's song rather than the one of the screen it was opened over.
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

TEST(LightAndSound, BeginWithTheSongsOfAWonWeekAndRestForTheBeat) {
  Listening run;
  const std::string home = run.Heard();
  for (const bool isMusicOn : {true, false}) {
    AudioEffectManager::Instance()->SetMusicOn(isMusicOn);
    SV_Root::Instance()->LoadPopup("WeeklyChallengeRewardPopup",
                                   Orvane::WeeklyChallengeRewardData{{run.Song(6), run.Song(7)}, 1});
    // The first of the two songs, number 6, begins without a tap, so unlike a tapped preview it
    // obeys the switch.
    EXPECT_EQ(run.Heard(), isMusicOn ? std::to_string(run.Song(6)->GetIndexSong()) : "-");
    run.CloseAll();
    EXPECT_EQ(run.Heard(), isMusicOn ? home : "-");
  }
  // The loop ended with the music off, so this song is heard only because it was tapped. It has to
  // come back after the popup's silence although the switch was turned on in between.
  run.Card(1).OnSongCardClick();
  const std::string tapped = run.Heard();
  AudioEffectManager::Instance()->SetMusicOn(true);
  SV_Root::Instance()->LoadPopup("SyncMusicPopup");
  EXPECT_EQ(run.Heard(), "-");
  run.CloseAll();
  EXPECT_EQ(run.Heard(), tapped);
}
