/*
 * Reads the level and daily reward tables and works out what a level or a day brings this player.
 * A row holds the gift as planned; GiftOfLevel and GiftOf adjust it, putting something else in
 * place of a song where needed. Which levels were claimed is asked of PlayerDataService each time,
 * so answers can change once a gift is taken. The lookups by reached level count on rows that
 * ascend by level.
 */
#include "rewards/reward_tables.h"

#include <climits>

#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "rewards/notifications_manager.h"
#include "session/song_lock.h"

DESCRIBE(ConfigLevelRewardModel) {
  field("level", &ConfigLevelRewardModel::level);
  field("diamond", &ConfigLevelRewardModel::diamond);
  field("coin", &ConfigLevelRewardModel::coin);
  field("song", &ConfigLevelRewardModel::song);
  field("continue_item", &ConfigLevelRewardModel::continue_item).IfEmpty("0");
}
DESCRIBE(ConfigDailyRewardModel) {
  field("day", &ConfigDailyRewardModel::day);
  field("coin", &ConfigDailyRewardModel::coin);
  field("diamond", &ConfigDailyRewardModel::diamond);
  field("song", &ConfigDailyRewardModel::song);
  field("hightlight", &ConfigDailyRewardModel::hightlight);
  field("continue_item", &ConfigDailyRewardModel::continue_item).IfEmpty("0");
}

namespace {

RewardLevelState StateOfLevel(int level) {
  return PlayerDataService::Instance()->GetStateLevelReward(level);
}

std::optional<DailyRewardFacts> GiftOfDay(int day) {
  const auto table = ConfigManager::Instance()->config_daily_reward;
  const auto row = table ? table->GetDailyRewardWithDay(day) : nullptr;
  if (!row) return std::nullopt;
  const bool isFirstRound = !PlayerDataService::Instance()->GetUserDailyReward().loop;
  // Drawn even if the day turns out to need no song, because GiftOf must be told whether one is
  // left to win.
  const SongGift song = SongGift::Drawn();
  const ConfigDailyRewardModel gift = table->GiftOf(*row, isFirstRound, !song.songs.empty());
  DailyRewardFacts facts{.coin = gift.coin, .diamond = gift.diamond, .continue_item = gift.continue_item};
  if (gift.isSong()) facts.song = song.songs[0];
  return facts;
}

[[maybe_unused]] const bool tellsOfDays =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByProfile().dailyReward = GiftOfDay; });

}  // namespace

// ---- Levels

void ConfigLevelReward::OnDataLoaded() {
  RebuildIndexField<int>("level");
  RebuildIndexField<int>("diamond");
  data.clear();
  for (const Row& row : records) data.push_back(row->level);
}

// The index of the first level above lvl is also the number reached: with levels 2, 5 and 9, lvl 5
// gives 2, lvl 1 gives 0, and 9 or more gives 3.
int ConfigLevelReward::GetTotalRByLevel(int lvl) const {
  return int(std::ranges::find_if(data, [lvl](int level) { return level > lvl; }) - data.begin());
}

int ConfigLevelReward::GetTotalRewardUnlocked(int lvl) const {
  return int(std::count_if(data.begin(), data.begin() + GetTotalRByLevel(lvl),
                           [](int level) { return StateOfLevel(level) == RewardLevelState::Unlock; }));
}

// Walks back from the last reached level to the claimed one that uses up the count. With a count
// of 2, five levels reached and indexes 0, 1 and 3 claimed, it answers 1. Too few claimed ones
// give 0; a count of 0 gives INT_MAX, past every index.
int ConfigLevelReward::GetIndexBycacheLevelItemRewardShow(int lvl) const {
  int claimed = ConfigManager::Instance()->configsFrb->cacheLevelItemRewardShow;
  if (claimed == 0) return INT_MAX;
  for (int i = GetTotalRByLevel(lvl) - 1; i >= 0; --i) {
    if (StateOfLevel(data[size_t(i)]) == RewardLevelState::Claimed && --claimed == 0) return i;
  }
  return 0;
}

int ConfigLevelReward::GetDistanBetweenLevel(int targetLevel, int otherLevel) const {
  if (otherLevel >= targetLevel) return 0;
  const auto other = std::ranges::find(data, otherLevel);
  return int(std::count(data.begin(), other == data.end() ? other : other + 1, targetLevel));
}

ConfigLevelReward::Row ConfigLevelReward::NextFor(int lvl) const {
  if (records.empty()) return nullptr;
  const auto next = std::ranges::find_if(records, [lvl](const Row& row) {
    return row->level > lvl || StateOfLevel(row->level) == RewardLevelState::Unlock;
  });
  return next == records.end() ? records.back() : *next;
}

std::optional<LevelGift> GiftOfLevel(int level) {
  const auto table = ConfigManager::Instance()->config_level_reward;
  const auto row = table ? table->GetLevelRewardByLevel(level) : nullptr;
  if (!row) return std::nullopt;
  LevelGift gift{.level = level, .diamonds = row->diamond, .coins = row->coin};
  if (row->song > 0) gift.song = AskedByProfile().findSong(std::to_string(row->song));
  // A claimed level keeps its song, although the player has it by then. The diamonds come on top
  // of the row's own.
  if (gift.song && IsOpenEveryDay(*gift.song) && StateOfLevel(level) != RewardLevelState::Claimed) {
    gift.song = nullptr;
    gift.diamonds += SongGift::kInsteadOfSong;
  }
  return gift;
}

std::optional<LevelGift> TakeGiftOfLevel(int level) {
  // Worked out before it is added, since GiftOfLevel judges a claimed level differently.
  std::optional<LevelGift> gift = GiftOfLevel(level);
  if (!gift || !PlayerDataService::Instance()->AddLevelRewardForUser(*gift)) return std::nullopt;
  NotificationsManager::Instance().CheckNotifi(NotificationType::G1_levelUpReward);
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("LevelReward_Claim", "level", level);
  return gift;
}

// ---- Days

ConfigDailyRewardModel ConfigDailyReward::GiftOf(const ConfigDailyRewardModel& row, bool isFirstRound,
                                                 bool hasSongs) const {
  // Starts from the whole row, so day, hightlight and continue_item stay, whatever replaces the
  // rest.
  ConfigDailyRewardModel gift = row;
  if (!row.isSong() || (isFirstRound && hasSongs)) return gift;
  if (isFirstRound) {
    gift.song = 0;
    gift.diamond = SongGift::kInsteadOfSong;
    return gift;
  }
  // Steps back over neighbouring song days: with songs on days 6 and 7, a later round gives day
  // 5's coins and diamonds for both. A day that isn't in the table leaves the copy as it is.
  size_t place = size_t(std::ranges::find(records, row.day, [](const Row& each) { return each->day; }) -
                        records.begin());
  while (place > 0 && place < records.size() && records[place]->isSong()) --place;
  if (place == records.size()) return gift;
  const ConfigDailyRewardModel& before = *records[place];
  gift.coin = before.coin, gift.diamond = before.diamond, gift.song = before.song;
  return gift;
}
