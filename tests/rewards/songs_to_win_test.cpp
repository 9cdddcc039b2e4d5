// A song that is given was closed a moment before, and stays open for good.

#include "ads/played_ads.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_suggestions.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/quest_reward.h"
#include "rewards/ads/progression_fs_reward.h"
#include "rewards/ads/reward_song_ui.h"
#include "rewards/reward_songs.h"
#include "rewards/reward_tables.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"

namespace {

// Winner and Table are static so that the givers below can call them from lambdas that capture
// nothing. ShowPopup works on app, which belongs to the running test, so the lambdas that call it
// capture this.
struct WonSongs : PlayedAds {
  static PlayerDataService& Winner() { return *PlayerDataService::Instance(); }
  static const ConfigSongData& Table() { return *ConfigManager::Instance()->configSongData(); }
  static std::set<int> Closed() {
    std::set<int> ids;
    for (const SongRow& song : Table()) {
      if (!IsOpenEveryDay(*song)) ids.insert(song->id);
    }
    return ids;
  }
  void ShowPopup(const char* name, Any data = {}) {
    SV_Root::Instance()->LoadPopup(name, std::move(data));
    app.run(1);
  }
};

TEST_F(WonSongs, AreChosenAmongThoseThatAreStillClosed) {
  ShowPopup("RewardSongPopup2");
  const RecyclingList& list = *FindOfType<RewardSongPopup2>()->object().GetInChildren<RecyclingList>(true);
  const size_t offered = size_t(list.Count()), closed = SongsToWin().size();
  ASSERT_GT(closed, offered);
  // Gives away all the closed songs but two while the popup is open, say 28 of 30. The list was
  // shorter than the number of closed songs at first, so it shrinks to 2 only if it looks at them
  // again.
  SongGift::Next(closed - 2).Give(UNLOCK_METHOD::NORMAL);  // a week ends meanwhile
  app.run(0.5);
  EXPECT_EQ(list.Count(), 2);
}

TEST_F(WonSongs, WereClosedAndStayOpen) {
  LazyConfigLoader::TakeKeptRewards();
  const struct {
    const char* name;
    // Called twice, once while there are songs to win and once when the player owns them all. A
    // giver whose gift can be claimed once therefore resets its own mark first, such as claimed or
    // level_reward_claimed.
    std::function<void()> give;
    int besides = 0;  // diamonds that it has in any case
  } givers[] = {
      {"day", [] { Winner().GetUserDailyReward().claimed = false, Winner().UpdateDayClaimDailyReward(7); }},
      {"level", [] { Profile().level_reward_claimed.clear(), TakeGiftOfLevel(5); }, 10},
      {"song pack", [] { Winner().GetListSongPackReward(true), Winner().OnClaimSongPackReward(); }},
      {"quest",
       [] {
         QuestReward({QuestRewardType::SONGS, 1}).Reward("mission");
       }},
      {"word hunt", [this] { ShowPopup("RewardSongPopup"); }},
      {"notes for ads",
       [this] {
         Profile().RewardSongData().CurrentWatched = 2;
         ShowPopup("RewardAdUIPopup", Ref(SceneObject::Make("Result")));
       }},
      {"choice",
       [this] {
         ShowPopup("RewardSongPopup2");
         auto& popup = *FindOfType<RewardSongPopup2>();
         // Takes the third song on offer, not the first. In the second round SongsToWin is empty,
         // where index 2 would be out of range, so the popup is confirmed with nothing chosen.
         if (!SongsToWin().empty()) popup.onRewardSongItemChosen(SongsToWin()[2]);
         popup.ButtonConfirm_OnClick();
       }},
      {"chest", [this] {
         ConfigManager::Instance()->configsFrb->fs_progression = {{3}, {1}};
         Profile().owedForAds.chest = 0;
         ProgressionFSReward::ShowProgressionFS({false, true, "", "result", [] {}});
         // The loops below count as soon as give returns, so the wait for the chest belongs in
         // here.
         app.run(6);
       }}};
  Profile().levelNew = 5;
  const std::set<int> atFirst = Closed();
  std::set<int> closed = atFirst;
  for (const auto& giver : givers) {
    SCOPED_TRACE(giver.name);
    giver.give();
    const std::set<int> left = Closed();
    // Exactly one song has to open for each giver: none or two would both fail. Taking left as the
    // next start keeps one giver's song out of the next one's count.
    EXPECT_EQ(left.size() + 1, closed.size());
    closed = left;
    SV_Root::Instance()->CloseAllPopup();
    app.run(1);
  }
  app.kill();
  app.run(1);
  // What was opened has to outlast the app's end: the same ids are closed after it runs again.
  EXPECT_EQ(Closed(), closed);

  // With the whole table owned nothing is left to win, so the same givers have to pay diamonds
  // instead: 10 each, and 10 + 10 = 20 for the level, which has 10 in any case.
  for (const SongRow& song : Table()) Profile().OwnSongs({song->GetCorrectSongId()});
  Profile().givenOnce.clear();
  LazyConfigLoader::TakeKeptRewards();
  for (const auto& giver : givers) {
    SCOPED_TRACE(giver.name);
    const int before = Winner().GetRuby();
    giver.give();
    EXPECT_EQ(Winner().GetRuby() - before, 10 + giver.besides);
    SV_Root::Instance()->CloseAllPopup();
    app.run(1);
  }
}

TEST_F(WonSongs, AreTheCheapestAndNeverTodaysNorThoseOfLevels) {
  const std::vector<SongRow> songs = SongsToWin();
  ASSERT_GT(songs.size(), 20u);
  EXPECT_EQ(songs[0]->priceCoin, 200);
  EXPECT_EQ(songs[1]->priceCoin, 400);
  for (const SongRow& song : songs) EXPECT_LT(song->levelUnlock, 0) << song->songName;
  SongOfTheDay::Instance()->songOfTheDayID = {songs[0]->id, songs[0]->qrdID};
  EXPECT_EQ(SongsToWin()[0], songs[1]);
}

// Of a player of an older version.
TEST_F(WonSongs, NeedNotBeWonByWhoHasPlayedThem) {
  const SongRow played = Table().GetSongDataItemById(11), other = SongsToWin()[0];
  const auto play = [](const ConfigSongDataItem& song) {
    Profile().UpdateSongDataScore(song.id, 0, 1, 100, false, song.qrdID);
  };
  play(*played);
  ASSERT_FALSE(IsOpenEveryDay(*played));
  KeepPlayedSongsOpen();
  // Played after the first KeepPlayedSongsOpen, so the second call, after the restart, must leave
  // it closed: played songs are taken over just once.
  play(*other);  // today's song, say
  app.run(3);
  app.kill();
  app.run(1);
  KeepPlayedSongsOpen();
  EXPECT_TRUE(IsOpenEveryDay(*Table().GetSongDataItemById(played->id)));
  EXPECT_FALSE(IsOpenEveryDay(*Table().GetSongDataItemById(other->id)));
}

// Next leads to an easy song that is open and new, then to the next one, whatever today's song is.
TEST_F(WonSongs, AreNotWhatComesNext) {
  const SongRow closed = SongsToWin()[1];
  for (const SongRow& today : {SongRow(), Table().records[1], Table().records[3], closed}) {
    Winner().ClearSongData();
    SuggestionWish wish{.shown = Table().records};
    if (today) wish.today = SongOfTheDay::Instance()->songOfTheDayID = {today->id, today->qrdID};
    SongRow last = Table().records[0];
    std::set<int> played;
    for (int run = 0; run < 12; ++run) {
      Profile().UpdateSongDataScore(last->id, 0, run % 4, 100, false, last->qrdID);
      played.insert(last->id);
      // A plain pointer into last, which changes at the end of the turn, so it is set anew before
      // SuggestSongs reads it.
      wish.played = last.get();
      const std::vector<SongRow> next = SuggestSongs(Table(), wish);
      ASSERT_EQ(next.size(), 10u);
      EXPECT_TRUE(checkSongUnlock(*next[0]) && !played.contains(next[0]->id)) << next[0]->songName;
      if (run < 4) EXPECT_EQ(next[0]->typeSong, "Easy");
      // Today's song stands second until it has been played, even when it is closed, while next[0]
      // stays an open one.
      if (today && !played.contains(today->id)) EXPECT_EQ(next[1], today);
      last = next[0];
    }
  }
  // Nothing new is left now, yet the first suggestion must still be an open song.
  for (const SongRow& song : Table()) Profile().UpdateSongDataScore(song->id, 0, 0, 1, false, "");
  EXPECT_TRUE(checkSongUnlock(*SuggestSongs(Table(), {.shown = Table().records})[0]));
}

}  // namespace
