/*
 * Keeps named counters in a file and sends the positive ones as one event at Init. Init loads the
 * model or makes an empty one; until then Count returns early, so the log methods have no effect.
 * A change sets a flag and schedules one delayed Save for the whole burst, and a pause saves
 * sooner.
 */
#include "analytics/log_action_service.h"

#include "analytics/analytics_helper.h"
#include "base/files/generic_save_load.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"

DESCRIBE(LogActionModel) {
  field("counts", &LogActionModel::counts);
}

namespace {
constexpr const char* kFile = "ActionService";

[[maybe_unused]] const bool logActionServiceRegistered = AddPauseStep([](bool paused) {
  if (paused) LogActionService::Instance()->Save();
});
}  // namespace

void LogActionModel::LogReceiveRuby(int amount, int receiveType) {
  counts["ruby_received_" + std::to_string(receiveType)] += amount;
}

void LogActionService::Init() {
  constexpr const char* kReset = "LOG_MODEL_RESET_FT";
  constexpr size_t kMostPairs = 23;
  if (std::exchange(isInitialized, true)) return;
  logAction = GenericSaveLoad::LoadObjectFromFile<LogActionModel>(kFile);
  // While the key holds 0, even a model that was loaded gives way to an empty one; setting it to 1
  // lets later starts keep theirs.
  if (!logAction || preferences().GetInt(kReset) == 0) {
    logAction = std::make_unique<LogActionModel>();
    preferences().SetInt(kReset, 1);
  }
  Orvane::Utils::Params report;
  for (const auto& [name, count] : logAction->counts) {
    // Counters past the limit are left out of the report but go on counting.
    if (count > 0 && report.size() < kMostPairs) report.push_back({name, count});
  }
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("action_log",
                                                                               std::move(report));
}

// Written when the profile is: soon after a change, and when the game is left.
void LogActionService::Count(const std::string& what, int amount) {
  constexpr double kSaveDelay = 2;
  if (!logAction || amount == 0) return;
  logAction->counts[what] += amount;
  // Only the first change after a save schedules another. If a pause saved in between, the delayed
  // call finds the flag cleared and writes nothing.
  if (!std::exchange(isChanged_, true)) CallLater(kSaveDelay, [this] { Save(); });
}

void LogActionService::Save() {
  if (std::exchange(isChanged_, false)) GenericSaveLoad::SaveObjectToFile(*logAction, kFile);
}

void LogActionService::logRubyReceive(int amount, RubyReceiveType type) {
  // The enum's number is part of the stored name, as in "ruby_received_3" for a quest, so
  // renumbering would split a counter.
  Count("ruby_received_" + std::to_string(int(type)), amount);
}
void LogActionService::logRubySpent(int amount, RubySpendType type) {
  Count("ruby_spent_" + std::to_string(int(type)), amount);
}
void LogActionService::logCoin(int change) {
  // A change of -30 adds 30 to "coins_spent". Zero picks that name too, but Count ignores it.
  Count(change > 0 ? "coins_earned" : "coins_spent", std::abs(change));
}
void LogActionService::LogUserAddPremiumSong(const std::string&) {
  Count("premium_songs");
}
