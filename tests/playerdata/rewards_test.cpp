/*
 * Checks that gifts reach the player exactly once, whatever happens to the game or the disk.
 * GiveOnce runs a gift under a name and stores a note of that name together with what was given; a
 * second call with the name returns false and gives nothing. An optional last function is called
 * once the note is on the disk. The later tests cover rewards for levels, days, ads, song packs,
 * bundles and the word hunt, which change the same profile and balances.
 */
#include <filesystem>

#include "base/time/time_manager.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "killed.h"
#include "playerdata/balances.h"
#include "playerdata/profile_songs.h"
#include "playerdata/reward_items.h"
#include "playerdata/sample_word_hunt.h"

using namespace Orvane::Cantrels;

namespace {

class RewardsTest : public testing::Test {
 protected:
  TestApp app;
  // Made after the app, so that the game is there before the catalogue answers the profile's
  // questions.
  const ProfileSongs songs;
};

}  // namespace

TEST_F(RewardsTest, AKilledGameHasAGiftAndItsNoteOrNeither) {
  int season = 0, found = 0;
  const auto give = [&season] {
    const bool isGiven = Service().GiveOnce("season " + std::to_string(season), [] {
      // The gift tries to save in its middle, with the coins given and the ruby not yet. That half
      // state must not reach the disk, or a kill here would leave coins without a note and the
      // next start would give them again.
      Service().AddCoin(100);
      Service().ForceSave(true);
      detail::StepBackgroundWork();
      Service().AddRuby(1);
    });
    detail::StepBackgroundWork();
    return isGiven;
  };
  for (bool isKilled = true; isKilled;) {
    // The season goes up before KillAfter runs, and the gift sees it by reference, so the killed
    // call and the repeat below use the same name. Season 1 is killed after 0 calls, season 2
    // after 1, and so on.
    isKilled = KillAfter(season++, give);
    app.restart();
    // A refusal means that the killed run had already stored its gift. Given then or now, each
    // season must add exactly 100 coins and one ruby.
    found += !give();
    EXPECT_EQ(Service().GetCoin(), 100 * season);
    EXPECT_EQ(Service().GetRuby(), season);
  }
  EXPECT_GT(found, 1);  // also where the game was killed
  EXPECT_LT(found, season);
}

TEST_F(RewardsTest, NothingStaysOfAGiftThatFails) {
  const auto medal = [] { Service().AddRuby(1); };
  const auto prize = [&medal](bool isWhole) {
    return [&medal, isWhole] {
      // Gifts may be nested. The inner medal is given, but asking for "season 1" within itself is
      // refused, as it is already under way.
      EXPECT_TRUE(Service().GiveOnce("medal", medal));
      EXPECT_FALSE(Service().GiveOnce("season 1", medal));
      Profile().GetPlayerSongData(7, "")->star = 3;
      if (!isWhole) throw std::runtime_error("the rest is missing");
    };
  };
  Profile().UpdateSongDataScore(7, 0, 1, 300, false, "c7");
  EXPECT_THROW(Service().GiveOnce("season 1", prize(false)), std::runtime_error);
  // The failure takes back everything: the ruby, the star set directly on the record and also the
  // medal's note. That is why the medal can be given again in the next attempt, and why one ruby
  // is there at the end.
  EXPECT_EQ(PlayerBalances().diamonds.Get(), 0);
  EXPECT_EQ(Profile().GetPlayerSongData(7, "")->star, 1);
  app.restart();
  EXPECT_TRUE(Service().GiveOnce("season 1", prize(true)));
  app.restart();
  EXPECT_FALSE(Service().GiveOnce("medal", medal));
  EXPECT_EQ(Service().GetRuby(), 1);
  EXPECT_EQ(Profile().GetPlayerSongData(7, "")->star, 3);
}

TEST_F(RewardsTest, AGiftIsKeptWhileTheDiskIsFull) {
  const std::string part = app.dataFolder() + "/.ProfileService.part";
  const auto give = [] { return Service().GiveOnce("season 1", [] { Service().AddRuby(1); }); };
  // A folder in place of the temporary file makes every write fail. The gift still counts in
  // memory, so a repeat is refused before anything is stored, and the restart saves it once the
  // folder is gone.
  std::filesystem::create_directories(part);
  EXPECT_TRUE(give());
  app.step(2);
  EXPECT_EQ(app.logged("Can't write"), 1);
  EXPECT_FALSE(give());
  DeleteFolder(part);
  app.restart();
  EXPECT_FALSE(give());
  EXPECT_EQ(Service().GetRuby(), 1);
}

TEST_F(RewardsTest, OthersHearOfAGiftOnceItIsOnTheDisk) {
  const std::string part = app.dataFolder() + "/.ProfileService.part";
  int heard = 0;
  const auto give = [&heard] {
    Service().GiveOnce(
        "season 1", [] { Service().AddRuby(1); }, [&heard] { ++heard; });
  };
  std::filesystem::create_directories(part);
  for (int time = 0; time < 2; ++time) {
    // The second call gives nothing, but its listener waits for the disk too. Both are called
    // after a later save succeeds, hence 2.
    give();
    app.step(3);
    EXPECT_EQ(heard, 0);
  }
  DeleteFolder(part);
  app.run(12);
  EXPECT_EQ(heard, 2) << "it is tried again by itself";
  // A kill, unlike a restart, saves nothing on the way out, so what is found next was really on
  // the disk. The repeated call gives no second ruby, yet its listener is told.
  app.kill();
  give();
  app.step(2);
  EXPECT_EQ(heard, 3);
  EXPECT_EQ(Service().GetRuby(), 1);

  const auto breaks = [&] {
    Service().GiveOnce(
        "medal", [] {}, [&heard] { ++heard; });
    throw std::runtime_error("the rest is missing");
  };
  // The medal inside succeeds, but the gift around it fails and takes it back. Neither listener
  // may be called, not even by the save that follows.
  EXPECT_THROW(Service().GiveOnce("season 2", breaks, [&heard] { ++heard; }), std::runtime_error);
  Service().ForceSave(true);
  app.step(3);
  EXPECT_EQ(heard, 3) << "nothing of that was given";
}

TEST_F(RewardsTest, ALevelIsRewardedOnce) {
  Profile().levelNew = 4;
  EXPECT_EQ(Service().GetStateLevelReward(5), RewardLevelState::Lock);
  // The second round repeats the whole reward and must change nothing. Row 2 is song 3, as rows
  // count from 0.
  for (int i = 0; i < 2; ++i)
    Service().AddLevelRewardForUser({.level = 4, .diamonds = 5, .coins = 7, .song = songs.rows[2]});
  EXPECT_EQ(Service().GetStateLevelReward(4), RewardLevelState::Claimed);
  EXPECT_EQ(Service().GetRuby(), 5);
  EXPECT_EQ(Service().GetCoin(), 7);
  EXPECT_TRUE(Service().IsSongPurchased(songs[3]));
}

TEST_F(RewardsTest, EachDayOfTheCalendarIsClaimedOnce) {
  AskedByProfile().dailyReward.Anew() = [](int day) -> std::optional<DailyRewardFacts> {
    if (day > 28) return std::nullopt;
    return day == 2 ? DailyRewardFacts{.continue_item = 1} : DailyRewardFacts{.coin = 10, .diamond = 3};
  };
  // The first claim of a date counts and a second one is refused, even with another day's number.
  // Two minutes after midnight the next is open: day 2 holds an item, paid as 100 coins, so 10
  // becomes 110. Day 29 has no facts and uses up nothing, so day 28 can still be claimed on that
  // date. It is the last one: the count goes back to 0 and loop stays set from then on.
  struct {
    UtcTime now;
    int day, coins, next;
    bool loop;
  } const claims[] = {{UtcTime::Of(2026, 1, 15, 23), 1, 10, 1, false},
                      {UtcTime::Of(2026, 1, 15, 23, 59), 2, 10, 1, false},  // the same day
                      {UtcTime::Of(2026, 1, 16, 0, 1), 2, 110, 2, false},   // coins in place of the item
                      {UtcTime::Of(2026, 1, 17), 29, 110, 2, false},        // no such day
                      {UtcTime::Of(2026, 1, 17), 28, 120, 0, true},
                      {UtcTime::Of(2026, 1, 18), 1, 130, 1, true}};
  for (const auto& claim : claims) {
    app.setDate(claim.now);
    Service().ResetDailyRewardState();
    Service().UpdateDayClaimDailyReward(claim.day);
    EXPECT_EQ(Service().GetCoin(), claim.coins);
    EXPECT_EQ(Service().GetUserDailyReward().currentClaimed, claim.next);
    EXPECT_EQ(Service().GetUserDailyReward().loop, claim.loop);
  }
  // The facts name 3 diamonds beside the 10 coins, but a day with coins pays only those.
  EXPECT_EQ(Service().GetRuby(), 0);
}

TEST_F(RewardsTest, AnAdDoublesExperienceForSongsBegunInTime) {
  EXPECT_FALSE(Service().IsActveDailyRewardWithAds());
  Service().UpdateStateDailyRewardAds(true);
  app.setDate(UtcTime::Of(2026, 1, 15, 12, 30));
  // Called as a song begins, to note whether the ad's time still runs. Double experience goes by
  // this note and not by the clock, so a song begun in time keeps it past the end; the next call
  // takes it away.
  Service().UpdateRealRewardAdsWhenPlaySong();
  app.setDate(UtcTime::Of(2026, 1, 15, 12, 31));
  EXPECT_FALSE(Service().IsActveDailyRewardWithAds());
  EXPECT_TRUE(Service().IsActveDailyRewardWithAdsForDoubleExp());  // the song still runs
  Service().UpdateRealRewardAdsWhenPlaySong();
  EXPECT_FALSE(Service().IsActveDailyRewardWithAdsForDoubleExp());
}

TEST_F(RewardsTest, OffersSongsThePlayerLacks) {
  // Songs 2 to 6 can be offered. Song 3 is then unlocked, so the first offer is song 2, and after
  // that is claimed the next day's is song 4.
  for (int id = 2; id <= 6; ++id) songs.rows[id - 1]->levelUnlock = -4;
  Profile().SetUnlockMethod(songs[3], UNLOCK_METHOD::MISSION, "");
  Profile().numDayClaimSongPackReward = 1;
  Profile().lastTimeClaimSongPackReward = Time().LocalNow().AddDays(-1).ticks;
  EXPECT_TRUE(Service().CanOfferSongPackReward());
  const std::vector<SongRow> offer = Service().GetListSongPackReward(false).songs;
  ASSERT_EQ(offer.size(), 1u);
  // The offered song is a changed copy; writing -6 into the shared row would alter the catalogue
  // for everyone.
  EXPECT_EQ(offer[0]->levelUnlock, -6);
  EXPECT_EQ(songs[2]->levelUnlock, -4);  // its row stays as it is
  EXPECT_EQ(Service().songIdUnlockTracking, "2");
  EXPECT_EQ(Service().songNameUnlockTracking, "Song 2");
  // One day was claimed before, so this is package 2. It moves on to 3 only after the claim.
  EXPECT_EQ(Service().NumSongUnlockTracking(), "song_package_2");

  Service().OnClaimSongPackReward();
  EXPECT_TRUE(Profile().GetPlayerSongData(2, "")->IsAdReward());
  EXPECT_FALSE(Service().CanOfferSongPackReward());
  app.setDate(UtcTime::Of(2026, 1, 16, 12));
  EXPECT_TRUE(Service().CanOfferSongPackReward());
  Service().GetListSongPackReward(true);
  EXPECT_EQ(Service().songIdUnlockTracking, "4");
  EXPECT_EQ(Service().NumSongUnlockTracking(), "song_package_3");
}

TEST_F(RewardsTest, GrantsABundleByItsKinds) {
  AskedByProfile().packs.Anew() = [] { return std::vector<PackFacts>{{.id = 10, .songs = {"8", "c9"}}}; };
  Profile().song_buy.Set("7", 5);
  const auto item = [](const char* kind, int value, bool consumable = false) {
    auto made = std::make_shared<ItemBaseData>(kind);
    made->Value = value;
    made->Consumable = consumable;
    return made;
  };
  const auto exp = std::make_shared<ItemExpData>(ItemType::EXP);
  exp->Value = 60;
  exp->IsX2 = true;
  const auto opened = std::make_shared<ItemSongData>(ItemType::UNLOCK_SONG);
  opened->SongList = {"6", "7"};
  // Without the last flag, consumable items are left out, so the 100 diamonds don't count. The
  // null entry, the unknown kind "diamond" and pack 11, which isn't in the catalogue, are passed
  // over without stopping the rest.
  Service().UpdatePlayerData(
      {item(ItemType::DIAMOND, 5), item(ItemType::DIAMOND, 100, true), nullptr, item("diamond", 1000),
       item(ItemType::GACHA_KEY, 2), exp, opened, item(ItemType::EXP, 50),
       item(ItemType::UNLOCK_SONGPACK, 10), item(ItemType::UNLOCK_SONGPACK, 11)},
      false);
  EXPECT_EQ(Service().GetRuby(), 5);
  EXPECT_EQ(Profile().gachaKey, 2);
  // 60 doubled is 120: two levels at 50 each, reaching 2 and 3, with 20 left.
  EXPECT_EQ(exp->result, (std::vector<int>{2, 3}));
  EXPECT_EQ(Profile().xp, 20);
  EXPECT_EQ(*Profile().song_buy.Find("7"), 5);  // bought before
  // Song 7 from before, 6 from the list, and the two songs of pack 10.
  EXPECT_EQ(Profile().song_buy.size(), 4u);
  EXPECT_EQ(Profile().songpack_buy.size(), 1u);

  Service().UpdatePlayerData({item(ItemType::DIAMOND, 100, true)}, true);
  EXPECT_EQ(Service().GetRuby(), 105);
}

TEST_F(RewardsTest, RemembersTheHuntedWord) {
  Profile();
  // The profile first runs without a word hunt and has to connect to it in the later steps, before
  // the word is generated.
  app.step(3);
  SampleWordHunt hunt;  // comes later than the profile
  AskedByProfile().wordHunt.Anew() = [&hunt] { return &hunt; };
  app.step(2);
  hunt.generated("PIANO", {"P", "N"});
  EXPECT_EQ(Profile().huntingWord, "PIANO");
  EXPECT_EQ(Profile().huntedLetters.size(), 2u);
  EXPECT_EQ(Profile().WordHuntLastCycleTime(), LocalTime::Of(2026, 1, 15));

  struct Prize {
    int& given;
    void Reward(const std::string& source) { given += source == "word_hunt"; }
  };
  int given = 0;
  Prize prize{given};
  // The same prize twice, so one claim adds 2. The second claim of the loop is refused and adds
  // nothing.
  const std::vector<Prize*> prizes = {&prize, &prize};
  for (const bool isNew : {true, false}) EXPECT_EQ(Service().ClaimWordHuntReward(0, &prizes), isNew);
  EXPECT_EQ(given, 2);
  TimeManager::Instance()->SetGameTime(LocalTime::Of(2026, 1, 22, 9));
  // Seven cycles for the seven days from the 15th to the 22nd. A claim belongs to its cycle and
  // not to the word, so PIANO can be rewarded again.
  for (int day = 0; day < 7; ++day) Service().IncreaseWordHuntCycle();
  hunt.generated("PIANO", {});  // a short list has it again
  EXPECT_TRUE(Service().ClaimWordHuntReward(0, &prizes));
  EXPECT_EQ(given, 4);
  Profile().claimedWordHunts.clear();  // another device has given it
  // The list of claims is empty, yet the claim is refused, because the gift left a note of its
  // own. The refusal also puts 0 back into the list, so that it shows as claimed.
  EXPECT_FALSE(Service().ClaimWordHuntReward(0, &prizes));
  EXPECT_EQ(given, 4);
  EXPECT_EQ(Profile().claimedWordHunts, std::vector<int>{0});
}
