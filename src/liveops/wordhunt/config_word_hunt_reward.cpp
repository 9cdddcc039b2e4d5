/*
 * Keeps the table of gifts by day. The built-in table is loaded when first asked for, while a
 * fetched one takes its place as soon as it has been read. Rows are sifted on loading, and looking
 * up a day relies on that.
 */
#include "liveops/wordhunt/config_word_hunt_reward.h"

#include "catalogue/lazy_config_loader.h"
#include "config/config_manager.h"
#include "game.h"

DESCRIBE(ConfigWordHuntRewardModel) {
  using Row = ConfigWordHuntRewardModel;
  field("day", &Row::day);
  field("description", &Row::description);
  field("mission_type", &Row::mission_type);
  field("mission_target", &Row::mission_target);
  field("reward_type", &Row::reward_type);
  field("reward_value", &Row::reward_value);
}

namespace {

bool TakeWordHuntRewards(const std::string& text) {
  const auto table = std::make_shared<ConfigWordHuntReward>();
  // A text that can't be read or has no rows leaves the present table in place.
  if (!table->AppendConfigFromData(text) || table->isEmpty()) return false;
  ConfigManager::Instance()->configWordHunt = table;
  return true;
}

// The variable is there for its initializer, which registers the step before main; the step itself
// runs at its stage.
[[maybe_unused]] const bool readsWordHuntRewards =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByLazyConfig().wordHunt = TakeWordHuntRewards; });

}  // namespace

void ConfigWordHuntReward::OnDataLoaded() {
  // GetRewardsByDay dereferences the type without asking, so unknown ones must go here.
  std::erase_if(records, [](const Row& row) {
    const bool isKnown = EnumValue<QuestRewardType>(row->reward_type).value_or(QuestRewardType::INVALID) !=
                             QuestRewardType::INVALID &&
                         row->reward_value > 0;
    if (!isKnown) LogWarning("[WordHunt] no such reward: " + row->reward_type);
    return !isKnown;
  });
}

std::vector<QuestReward> ConfigWordHuntReward::GetRewardsByDay(int day) const {
  std::vector<QuestReward> rewards;
  for (const Row& row : records) {
    if (row->day == day)
      rewards.push_back({*EnumValue<QuestRewardType>(row->reward_type), row->reward_value});
  }
  return rewards;
}

const ConfigWordHuntReward& ConfigWordHuntReward::Present() {
  auto& table = ConfigManager::Instance()->configWordHunt;
  if (!table) {
    table = std::make_shared<ConfigWordHuntReward>();
    table->LoadFromAssetPath("ConfigWorldHuntReward");
  }
  // Refers into the shared table, so it shouldn't be kept: a fetched table may replace it.
  return *table;
}
