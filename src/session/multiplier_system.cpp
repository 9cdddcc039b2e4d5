/*
 * Adds up a play's multiplier from the level in the profile, capped by the remote config, and the
 * extras of that play. CurrentMultiplier feeds TotalMultiplier, and both give 1 when the
 * experiment is off. A start step hooks the answers into AskedByProfile.
 */
#include "session/multiplier_system.h"

#include "config/abtest/ab_options.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"

namespace {
[[maybe_unused]] const bool answersMultiplier = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().isUsingMultiplier = MultiplierSystem::IsUsingMultiplier;
  AskedByProfile().totalMultiplier = [] { return multiplierSystem().TotalMultiplier(); };
});
}  // namespace

MultiplierSystem& multiplierSystem() {
  return PerRun<MultiplierSystem>();
}

bool MultiplierSystem::IsUsingMultiplier() {
  return ABTestManager::Instance()->ABTestNextEvolution().isUsingMultiplier;
}

int MultiplierSystem::MaxCap() {
  constexpr int kDefault = 20;
  // A configured cap of 0 counts as unset and gives 20.
  const int most = ConfigManager::Instance()->configsFrb->maxMultiplier;
  return most == 0 ? kDefault : most;
}

int MultiplierSystem::CurrentMultiplier() {
  if (!IsUsingMultiplier()) return 1;
  PlayerDataService& player = *PlayerDataService::Instance();
  int& level = Profile().multiplier;
  // Level 0 means none has been stored yet; it becomes 1 and is saved at once.
  if (level == 0) {
    level = 1;
    player.ForceSave(true);
  }
  // The stored level stays as it is: 12 under a cap of 10 counts as 10.
  return std::min(level, MaxCap());
}

int MultiplierSystem::TotalMultiplier() const {
  if (!IsUsingMultiplier() || GlobalService::Instance()->CurrentSongPlayType == "battle_mode") return 1;
  const bool isEndless = whoPlays().IsGrownUp() && Profile().Inventory().infMultiplier > 0;
  // The flag adds 1, so level 3 with a boost of 1 and the endless item gives 5.
  return CurrentMultiplier() + BoostedMultiplier + isEndless;
}

void MultiplierSystem::IncreaseMultiplier() {
  int& level = Profile().multiplier;
  level = std::min(level + 1, MaxCap());
}
