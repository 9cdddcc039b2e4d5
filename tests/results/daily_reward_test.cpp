// The calendar of daily gifts, from home's button to the player's purse.

#include "home/badges/notifications_manager.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/profile_songs.h"
#include "results/rewards/daily_reward.h"

namespace {

int GiftsWaiting() {
  return NotificationsManager::Instance().CountNotifi(NotificationType::G2_dailyReward);
}

}  // namespace

TEST(DailyReward, IsCollectedOnceADay) {
  HomeRun run(4);
  EXPECT_EQ(GiftsWaiting(), 1);
  const int coins = Service().GetCoin();
  for (int day = 1; day <= 2; ++day) {
    ASSERT_TRUE(run.app.tap("Gifts"));
    run.app.run(0.7);
    ASSERT_TRUE(run.app.tap("Collect")) << day;
    run.app.run(1.5);
    EXPECT_EQ(GiftsWaiting(), 0);
    ASSERT_TRUE(run.app.tap("Gifts"));
    run.app.run(0.7);
    EXPECT_FALSE(run.app.tap("Collect")) << day;  // the time runs instead
    KeyDown("Escape");
    run.app.run(0.7);
    // Noon of the 16th in the first round and of the 17th in the second. The badge is counted anew
    // before it is read.
    run.app.setDate(UtcTime::Of(2026, 1, 15 + day, 12));
    NotificationsManager::Instance().CheckNotifi(NotificationType::G2_dailyReward);
    EXPECT_EQ(GiftsWaiting(), 1);
  }
  // The first day pays coins and the second diamonds. Equality shows that each was paid once,
  // although the button was sought again after each claim.
  EXPECT_EQ(Service().GetCoin(), coins + DailyRewardOf(1)->coin);
  EXPECT_EQ(Service().GetRuby(), DailyRewardOf(2)->diamond);
}

TEST(DailyReward, GivesASongAndThenWhatTheDayBeforeGave) {
  HomeRun run(4);
  DailyRewardNormalUserClaimed& calendar = Service().GetUserDailyReward();
  // Six days are claimed, so this is the seventh, whose gift is a song.
  calendar.currentClaimed = 6;
  const ConfigSongData::Row song = ClaimDailyReward();
  ASSERT_TRUE(song);
  EXPECT_TRUE(song->UnlockWithVideo());
  EXPECT_TRUE(Service().IsSongPurchased(song->IdToString()));
  EXPECT_FALSE(ClaimDailyReward());  // today's is gone

  // With each song owned, the fourteenth day has none to give and pays what the thirteenth did.
  for (const auto& one : ConfigManager::Instance()->configSongData()->records)
    Profile().song_buy.Set(one->IdToString(), 1);
  const auto before = DailyRewardOf(13), songDay = DailyRewardOf(14);
  EXPECT_EQ(songDay->coin, before->coin);
  EXPECT_EQ(songDay->diamond, before->diamond);

  // Clearing the flag stands in for a new day. After 27 claims comes the 28th, which gives 50
  // diamonds and no song; the day after it counts as 1 again, and loop is set.
  calendar.claimed = false;
  calendar.currentClaimed = 27;
  const int diamonds = Service().GetRuby();
  EXPECT_FALSE(ClaimDailyReward());
  EXPECT_EQ(Service().GetRuby(), diamonds + 50);
  calendar.claimed = false;
  EXPECT_EQ(DailyRewardDay(), 1);
  EXPECT_TRUE(calendar.loop);
}
