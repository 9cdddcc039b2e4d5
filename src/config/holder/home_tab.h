/*
 * Numbers the tabs of the home screen explicitly, so that reordering the lines doesn't change a
 * tab's value.
 */
#pragma once

#include <cstdint>

// The tabs of the home screen.
enum class MergeSceneType : int32_t {
  NONE = 0,
  SHOP = 1,
  SONGLIST = 2,
  SOCIAL = 3,
  SETTING = 4,
  LEADERBOARD = 5,
  LVRANKING = 6,
  CHALLENGE = 7,
  ONLINE = 8,
  SEARCH = 9,
  DISCOVERY = 10,
  HOME = 11,
  QUEST = 12,
  COSMETIC_SHOP = 13,
  PROFILE = 14,
  BATTLE_MODE = 15,
};
