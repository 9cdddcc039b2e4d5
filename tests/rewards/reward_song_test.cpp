// Three ads between songs bring one for free.

#include "ads/played_ads.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/files/preferences.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rewards/ads/reward_song_ui.h"
#include "rewards/reward_songs.h"
#include "session/global_service.h"

namespace {

// Counts watched ads towards free songs and checks when the reward popup may come, what it gives
// and what survives a kill. Tests mark an ad as seen, open the popup as the result screen would,
// run the clock, and read the player's record and the songs left to win. By default the third ad
// gives a song at once; in an experiment it leads to a second popup where the player chooses. A
// song not yet chosen stays in the saved profile as one that waits.
struct AdSongs : PlayedAds {
  AdSongs() { SeeAd(); }
  static void SeeAd() { AdHelper::Instance()->isAdUncounted = true; }
  static RewardSongData& Record() { return Profile().RewardSongData(); }
  // As the result screen opens it.
  void Open() { SV_Root::Instance()->LoadPopup("RewardAdUIPopup", Ref(listener->object())); }
};

TEST_F(AdSongs, ComeWithTheThirdAdAndRunOut) {
  // The day's limit may exceed the songs that are left, so the smaller number decides how often
  // the loop can win.
  const int all = int(SongsToWin().size()), today = std::min(all, RewardSongDataComponent().songs);
  ASSERT_GE(today, 3);
  for (int song = 1; song <= today; ++song) {
    for (int ad = 1; ad <= 3; ++ad) {
      // Opening the popup uses up the mark of a seen ad, so it is set again for each round.
      SeeAd();
      ASSERT_TRUE(IsRewardSongDue());
      Open();
      app.run(3);
      EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "RewardAdUIPopup");
      EXPECT_EQ(Record().CurrentWatched, ad);
      // The claim moves on the third ad only: during song 2 it reads 1, 1 and then 2.
      EXPECT_EQ(Record().CurrentDailyClaim, ad == 3 ? song : song - 1);
      app.run(4.5);
      EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "") << "it goes by itself";
    }
    EXPECT_EQ(SongsToWin().size(), size_t(all - song));
  }
  EXPECT_FALSE(IsRewardSongDue());
}

TEST_F(AdSongs, CountAnAdOnceAlsoWhenTheNextOneWasSkipped) {
  AdHelper& ads = *AdHelper::Instance();
  ads.isAdUncounted = false;
  app.run(3);
  // A real ad is shown here, so that the mark comes from the ad helper and not from the fixture.
  ads.StartCoroutine_ShowFullAds({}, "encore");
  app.run(8);
  // An interval this long makes the next request come too early, so no ad is shown for it. The
  // earlier ad must still be due for counting.
  ConfigManager::Instance()->spinoffConfig->ISAdsInterval = 1000;
  ads.StartCoroutine_ShowFullAds({}, "result");
  app.run(1);
  ASSERT_TRUE(IsRewardSongDue());
  Open();
  app.run(1);
  // Covering the popup and uncovering it must not count the same ad again.
  SV_Root::Instance()->LoadPopup("ShopPopup");
  app.run(1);
  SV_Root::Instance()->Close();
  app.run(8);
  EXPECT_EQ(Record().CurrentWatched, 1) << "another popup has lain over it";
  EXPECT_FALSE(IsRewardSongDue());
}

TEST_F(AdSongs, ArePlayedAtOnce) {
  // With two ads on record, the popup opened next is the third and gives the song.
  Record().CurrentWatched = 2;
  Open();
  app.run(2);
  Messages();
  ASSERT_TRUE(app.tap("Play"));
  app.run(1);
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlayType, "is_reward");
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
}

TEST_F(AdSongs, AreChosenByThePlayerInAnExperiment) {
  Join("AB_INTERSTITIAL_ADS_REWARD_SONG4", R"({"ads": 3, "songs": 7})");
  Record().CurrentWatched = 2;
  const size_t all = SongsToWin().size();
  Open();
  app.run(4);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "RewardSongPopup2");
  // Nothing is won until the choice is confirmed, so the list must still be whole while the second
  // popup is open.
  EXPECT_EQ(SongsToWin().size(), all) << "not yet";
  SV_Root::Instance()->Close();
  app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  // Closing without a choice still has to send this message, while the song itself is kept for
  // later.
  EXPECT_EQ(Messages().back(), MessageBusType::DoneRewardInterAds);

  // The check opens the popup as well as answering, which is why the popup can be looked up a
  // second later.
  ASSERT_TRUE(RewardSongPopup2::CheckShowRewardSongPopup()) << "it still waits";
  app.run(1);
  auto& popup = *FindAllOfType<RewardSongPopup2>().at(0);
  popup.onRewardSongItemChosen(SongsToWin()[0]);
  popup.ButtonConfirm_OnClick();
  EXPECT_EQ(SongsToWin().size(), all - 1);
  EXPECT_EQ(Record().CurrentDailyClaim, 1);
  EXPECT_FALSE(RewardSongPopup2::CheckShowRewardSongPopup());

  // A reference, so that both checks below read the flag as it stands then. It has to outlast a
  // popup laid over the gift and fall once the player leaves with "Play".
  const bool& isGiven = GlobalService::Instance()->isInRewardScreen;
  SV_Root::Instance()->LoadPopup("ThanksPopUp");
  app.run(1);
  SV_Root::Instance()->Close();
  app.run(1);
  EXPECT_TRUE(isGiven);
  ASSERT_TRUE(app.tap("Play"));
  app.run(1);
  EXPECT_FALSE(isGiven) << "hints at home wait for its end";
}

TEST_F(AdSongs, AreChosenOrStillWaitAfterAKill) {
  const auto waiting = [] { return Profile().owedForAds.songsToChoose; };
  preferences().SetInt("PREF_GOT_REWARD_SONG_TO_CLAIM", 2);  // of an older version
  // The restart moves the old preference into the profile, where the two songs are then found
  // waiting.
  app.restart();
  // Zero frames comes first: killed before the next frame, neither the song nor the smaller count
  // was saved, so 2 still wait for the second pass. After one frame both are on disk: 1 waits and
  // one song fewer is left to win.
  for (const int frames : {0, 1}) {
    app.run(1);
    ASSERT_EQ(waiting(), 2);
    const size_t all = SongsToWin().size();
    ASSERT_TRUE(RewardSongPopup2::CheckShowRewardSongPopup());
    app.run(1);
    auto& popup = *FindAllOfType<RewardSongPopup2>().at(0);
    popup.onRewardSongItemChosen(SongsToWin()[0]);
    popup.ButtonConfirm_OnClick();
    app.step(frames);
    app.kill();
    app.run(1);
    EXPECT_EQ(waiting(), 2 - frames);
    EXPECT_EQ(SongsToWin().size(), all - size_t(frames));
  }
}

TEST_F(AdSongs, AreOnlyForWhoSawAnAdAndSevenADay) {
  AdHelper::Instance()->isAdUncounted = false;
  EXPECT_FALSE(IsRewardSongDue());
  SeeAd();
  ConfigManager::Instance()->configsFrb->fs_commercial_break_new_ui = true;
  EXPECT_FALSE(IsRewardSongDue()) << "there are chests instead";
  ConfigManager::Instance()->configsFrb->fs_commercial_break_new_ui = false;

  app.setDate(UtcTime::Of(2026, 12, 31, 12));
  // Day 365 of 2026 is the date just set, so the seven claims count for today. One day later the
  // year and the day differ, and they no longer do.
  Record() = {.CurrentDailyClaim = 7, .DayOfYear = 365, .Year = 2026, .SongRewarded = {3}};
  EXPECT_FALSE(IsRewardSongDue());
  app.setDate(UtcTime::Of(2027, 1, 1, 12));
  EXPECT_TRUE(IsRewardSongDue());
}

TEST_F(AdSongs, StayAwayFromWhereThereIsNoResult) {
  // Opened without the result screen's object, the popup must close by itself, count no ad and
  // still send its message, so that whoever waits for it can go on.
  SV_Root::Instance()->LoadPopup("RewardAdUIPopup");
  app.run(2);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  EXPECT_THAT(Messages(), testing::Contains(MessageBusType::DoneRewardInterAds));
  EXPECT_EQ(Record().CurrentWatched, 0);
}

}  // namespace
