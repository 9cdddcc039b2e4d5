#pragma once

#include "config/abtest/ab_options.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"

// Whether battles are played with the songs of the main table, and songs can be heard before one.
inline bool IsUsingCustomMatch() {
  return ABTestManager::Instance()->ABTestNextEvolution().isUsingCustomMatch;
}
// The table from which a battle's songs come, or none.
inline const std::shared_ptr<ConfigSongData>& BattleSongs() {
  const auto tables = ConfigManager::Instance();
  return IsUsingCustomMatch() ? tables->configSongData() : tables->configOnlineSong();
}
