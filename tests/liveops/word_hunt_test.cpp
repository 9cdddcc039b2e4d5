// The word hunt: a word a day, its letters on tiles, and gifts that are paid once.

#include "analytics/song_starts.h"
#include "base/time/time_manager.h"
#include "gameplay/played_field.h"
#include "home/home_run.h"
#include "liveops/wordhunt/config_word_hunt_reward.h"
#include "liveops/wordhunt/tile_word.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/reward_items.h"

namespace {

using Strings = std::vector<std::string>;

WordHuntManager& TheHunt() {
  return *WordHuntManager::Instance();
}
// The configured words are in mixed case, while the tests expect LOOP and PIANO, so the manager
// puts them into capitals. An even cycle count gives LOOP and an odd one PIANO.
void EnterHunt() {
  PlayedRun::Enter("AB_WORD_HUNT2", R"({"enabled": true, "words": ["loop", "Piano"]})");
}
void FindAll() {
  for (const std::string& letter : TheHunt().GetLettersToCollect().second)
    EXPECT_TRUE(TheHunt().Collect(letter));
}
void SetHuntTime(LocalTime time) {
  TimeManager::Instance()->SetGameTime(time);
}

// At home, with the hunt on.
struct HuntRun : HomeRun {
  // The preference and the hunt go to the base as a setup function, because the base is built
  // before this constructor's body runs.
  HuntRun() : HomeRun(1, [] { preferences().SetInt("IS_NEW_USER", 2), EnterHunt(); }) {
    preferences().SetInt("INFO_WORDHUNT", 1);
  }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  int Shields() const { return Profile().Inventory().boostShield; }
};

}  // namespace

TEST(WordHunt, KnowsItsMissingLetters) {
  TestApp app;
  EnterHunt();
  // Dates the cycle today before Init, which also moves on to another word when the day has
  // changed.
  Profile().SetWordHuntLastCycleTime(Time().LocalNow());
  TheHunt().Init("LOOP", {"L", "O"});
  EXPECT_TRUE(TheHunt().Collect("O"));
  // One O was there from Init and the second has just been collected, so a third is refused, like
  // a letter already found, one that isn't in the word, and empty text.
  for (const char* const refused : {"O", "L", "X", ""}) EXPECT_FALSE(TheHunt().Collect(refused)) << refused;
  EXPECT_EQ(TheHunt().GetCollectedText(), "LOO<color=#00000050>P</color>");
  // A single O fills the first free O, at index 1. Index 2 still wants the other one, so 0, 2 and
  // 3 are missing.
  TheHunt().Init("LOOP", {"O"});
  EXPECT_EQ(TheHunt().GetLettersToCollect(), std::pair(std::vector<int>{0, 2, 3}, Strings{"L", "O", "P"}));
}

TEST(WordHunt, HasAWordForEachDay) {
  HuntRun run;
  EXPECT_EQ(TheHunt().Word(), "LOOP");
  EXPECT_EQ(Profile().countCycleWordHunt, 0);
  // The count goes up by one for a new word, not by the days that passed: five days away lead from
  // 0 to 1.
  SetHuntTime(LocalTime::Of(2026, 1, 20, 9));  // away for five days
  TheHunt().GenenateNewCycleIfNeeded();
  EXPECT_EQ(TheHunt().Word(), "PIANO");
  EXPECT_EQ(Profile().countCycleWordHunt, 1);

  // The last letter is found a minute before midnight. A complete word with an unpaid gift must
  // survive the change of day, or the player would lose the gift.
  SetHuntTime(LocalTime::Of(2026, 1, 20, 23, 59));
  FindAll();
  SetHuntTime(LocalTime::Of(2026, 1, 21, 0, 1));
  TheHunt().GenenateNewCycleIfNeeded();
  EXPECT_EQ(TheHunt().Word(), "PIANO") << "its gift is still to be paid";
  // Count 1 is the second day of the series, hence day 2 here. Claiming also turns the page: the
  // new day's word was held back until now, and the count becomes 2.
  TheHunt().ClaimReward(ConfigWordHuntReward::Present().GetRewardsByDay(2));
  EXPECT_EQ(run.Shields(), 1);
  EXPECT_EQ(TheHunt().Word(), "LOOP");
  EXPECT_EQ(Profile().countCycleWordHunt, 2);
}

TEST(WordHunt, KeepsEachDayItsWordWhateverTheClockSays) {
  // Clocks put back and clocks put forward, by a little and by more than a year, must all have the
  // same effect.
  for (const double days : {-7, -400, 1, 365}) {
    SCOPED_TRACE(days);
    HuntRun run;
    const LocalTime now = LocalTime::Of(2026, 1, 15, 12);
    // Acts like a start of the game at the given time: Init gets the word and letters that the
    // profile holds.
    const auto begin = [&](LocalTime time) {
      SetHuntTime(time);
      TheHunt().Init(Profile().huntingWord, Profile().huntedLetters);
    };
    Profile().countCycleWordHunt = 4;
    Profile().claimedWordHunts = {0, 3};
    Profile().huntedLetters = {"O", "P"};
    begin(now.AddDays(days));
    EXPECT_EQ(TheHunt().Word(), "PIANO");
    EXPECT_EQ(Profile().countCycleWordHunt, 5);
    // Completes PIANO on the shifted day, so that its gift is still owed when the clock returns.
    Profile().huntedLetters = {"P", "I", "A", "N", "O"};  // its gift waits
    begin(now);
    EXPECT_TRUE(TheHunt().IsRewardClaimable());
    // An empty reward list still settles the gift. The page put aside for the real day then comes
    // back whole, with its letters O and P, count 4 and its own list of claims.
    TheHunt().ClaimReward({});
    EXPECT_EQ(TheHunt().GetCollectedText(), "<color=#00000050>L</color>O<color=#00000050>O</color>P");
    EXPECT_EQ(Profile().countCycleWordHunt, 4);
    EXPECT_EQ(Profile().claimedWordHunts, (std::vector<int>{0, 3}));
    begin(now.AddDays(1));
    EXPECT_EQ(Profile().countCycleWordHunt, 5);
  }
}

TEST(WordHunt, KeepsTheWordOfADayFromWhichTheClockWasPutOnDayByDay) {
  HuntRun run;
  Profile().countCycleWordHunt = 4;
  Profile().huntedLetters = {"O", "P"};
  // Four days forward and then back to the 15th. The count runs 5, 6, 0, 1, wrapping after 6, and
  // returns to 4: (15 - 11) % 7.
  for (const int day : {16, 17, 18, 19, 15}) {
    SetHuntTime(LocalTime::Of(2026, 1, day, 12));
    TheHunt().Init(Profile().huntingWord, Profile().huntedLetters);
    EXPECT_EQ(Profile().countCycleWordHunt, (day - 11) % 7);
  }
  // The letters O and P of the 15th were kept through four later words, not just through one.
  EXPECT_EQ(TheHunt().GetLettersToCollect().second, (Strings{"L", "O"}));
}

// Another device found the word of the 14th, and never opened its chest.
TEST(WordHunt, GoesOnAfterTheLatestWordWhereAnOlderOneWasPaidLast) {
  HuntRun run;
  Profile().countCycleWordHunt = 4;
  // Today's word, count 4, is already paid. The page built below is a day older, complete and
  // unpaid.
  Profile().claimedWordHunts = {4};
  WordPage owed{Profile()};
  owed.wordHuntLastCycleTime = "2026-01-14T00:00:00";
  owed.countCycleWordHunt = 3;
  owed.huntingWord = "AH";
  owed.huntedLetters = {"A", "H"};
  Profile().otherWords = {owed};
  SetHuntTime(LocalTime::Of(2026, 1, 16, 9));
  TheHunt().GenenateNewCycleIfNeeded();
  // The owed word comes before a new one, although it is older and isn't in the configured list.
  ASSERT_EQ(TheHunt().Word(), "AH");
  TheHunt().ClaimReward({});
  EXPECT_EQ(TheHunt().Word(), "PIANO");
  // The count goes on from the latest page, 4, and not from the one just paid, 3. Going from 3
  // would give 4 again, which is among the claimed ones, and the next gift couldn't be claimed.
  EXPECT_EQ(Profile().countCycleWordHunt, 5);
  FindAll();
  EXPECT_TRUE(TheHunt().IsRewardClaimable());
}

// Closed before the chest opens, it pays all the same.
TEST(WordHunt, PaysAGiftOnce) {
  HuntRun run;
  FindAll();
  TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::wordhunt);
  run.app.run(1);
  ASSERT_EQ(run.Popup(), "WordHuntRewardPopup");
  // Showing the popup pays nothing yet; the shield comes when the chest opens or the popup is
  // closed.
  EXPECT_EQ(run.Shields(), 0);
  SV_Root::Instance()->OnKeyBack();
  run.app.run(1);
  EXPECT_EQ(run.Shields(), 1);
  EXPECT_EQ(run.Popup(), "NotificationsSettingPopup");
  EXPECT_FALSE(TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::wordhunt));
}

TEST(WordHunt, ShowsWhatItPaidAlsoAfterAnotherPopupLayOverIt) {
  HuntRun run;
  FindAll();
  TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::wordhunt);
  run.app.run(1);
  SV_Root::Instance()->LoadPopup("WordHuntInfoPopup");
  run.app.run(1);
  // Being covered pays the gift as well. The popup must remember this, so that it doesn't pay
  // again once it is on top.
  EXPECT_EQ(run.Shields(), 1);
  SV_Root::Instance()->Close();
  run.app.run(4);
  EXPECT_EQ(run.Popup(), "WordHuntRewardPopup");
  EXPECT_EQ(run.Shields(), 1);
}

// The other device's profile comes while the chest is still closed here.
TEST(WordHunt, DoesntShowAGiftThatAnotherDeviceHasPaid) {
  HuntRun run;
  FindAll();
  TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::wordhunt);
  // Half a second is enough for the popup to appear, but not for the chest to open.
  run.app.run(0.5);
  ASSERT_EQ(run.Popup(), "WordHuntRewardPopup");
  // The trip through JSON gives a separate profile, so the changes below don't touch the local one
  // before the join.
  PlayerDataModel joined = *PlayerDataModel::FromJson(Profile().ToJson());
  joined.huntedLetters = {"L", "O", "O", "P"};
  // The gift's name in givenOnce is what tells the joined profile that it has been paid.
  joined.givenOnce.Add(joined.GiftName());
  WordPage last{joined};  // of the series before, as it was left here
  last.wordHuntLastCycleTime = "2026-01-14T00:00:00";
  last.countCycleWordHunt = 6;
  // This page took over the complete LOOP, so without its name in givenOnce it would count as
  // owed.
  joined.givenOnce.Add(last.GiftName());
  joined.otherWords.push_back(last);
  PlayerDataService::Instance()->SetDataFromServer(std::move(joined));
  EXPECT_FALSE(TheHunt().IsRewardClaimable());
  EXPECT_FALSE(Profile().otherWords.at(0).IsOwed());
  run.app.run(4);
  EXPECT_EQ(run.Popup(), "MessagePopup");
  EXPECT_EQ(run.Shields(), 0);
}

TEST(WordHunt, OffersSongsUntilTheyAreCollected) {
  HuntRun run;
  // Count 6 is the last of the series, and its gift holds songs besides the shield.
  Profile().countCycleWordHunt = 6;
  FindAll();
  const size_t closed = SongsToWin().size();
  TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::wordhunt);
  run.app.run(4);
  EXPECT_EQ(run.Shields(), 1);
  // The songs belong to the player before their popup has shown them, so fewer are left to win
  // already here.
  const size_t left = SongsToWin().size();
  EXPECT_LT(left, closed) << "they are the player's together with the rest";
  SV_Root::Instance()->Close();
  run.app.run(4);
  ASSERT_EQ(run.Popup(), "RewardSongPopup");
  EXPECT_TRUE(TheHunt().AreSongsWaiting());

  // The game has ended here: they are the same songs.
  const SyncLocalData notes = Profile().SyncLocalData();
  SV_Root::Instance()->Close();
  run.app.run(1);
  EXPECT_FALSE(TheHunt().AreSongsWaiting());
  // Putting the earlier notes back stands for a game that ended while the songs were on screen.
  // Opening the gift again must show them without drawing new ones, so the number left to win
  // stays the same.
  Profile().SyncLocalData() = notes;
  EXPECT_TRUE(TheHunt().OpenGift(WordHuntManager::RewardPopupLocation::trigger));
  run.app.run(4);
  EXPECT_EQ(run.Popup(), "RewardSongPopup");
  EXPECT_EQ(SongsToWin().size(), left);
}

TEST(WordHunt, LaysItsLettersOnTiles) {
  PlayedField play({}, "templates/FullStage", [] {
    EnterHunt();
    for (int songs = 0; songs < 3; ++songs) SongStarts::Total(true);
    TheHunt().Init("LOOP", {});
  });
  play.AddTaps(60, 1, 1);
  play.Start();
  play.field->SetAutoplay(true);
  // Finds the first active tile that carries a visible letter, or null when there is none.
  const auto letter = [&]() -> TileWord* {
    for (const Ref<TileBase>& tile : play.field->activeTiles) {
      if (tile->tileWord && tile->tileWord->IsActive()) return tile->tileWord->Get<TileWord>();
    }
    return nullptr;
  };
  ASSERT_TRUE(play.app.runUntil([&] { return letter(); }, 15));
  EXPECT_EQ(letter()->Text(), "L");
  EXPECT_FALSE(letter()->IsTouchable());
  // LOOP has four letters, so three left means that the L was collected with its tile.
  ASSERT_TRUE(play.app.runUntil([&] { return TheHunt().GetLettersToCollect().second.size() == 3; }, 15));
  EXPECT_NEAR(play.field->elapsedTime(), 10, 0.5);
  EXPECT_EQ(letter(), nullptr);
  ASSERT_TRUE(play.app.runUntil([&] { return TheHunt().GetLettersToCollect().second.size() == 2; }, 35));
  // The second letter comes about 30 seconds after the first, at 40 instead of 10, which is why
  // this wait is longer.
  EXPECT_NEAR(play.field->elapsedTime(), 40, 0.5);
}
