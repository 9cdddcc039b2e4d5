/*
 * Gives the home screen's tabs their names as text, so that data can name a tab instead of giving
 * its number.
 */
#include "config/holder/home_tab.h"

#include "engine/data/describe.h"

// A tab added to the enum needs a line here too, or it has no name.
DESCRIBE_ENUM(MergeSceneType) {
  using enum MergeSceneType;
  value("NONE", NONE);
  value("SHOP", SHOP);
  value("SONGLIST", SONGLIST);
  value("SOCIAL", SOCIAL);
  value("SETTING", SETTING);
  value("LEADERBOARD", LEADERBOARD);
  value("LVRANKING", LVRANKING);
  value("CHALLENGE", CHALLENGE);
  value("ONLINE", ONLINE);
  value("SEARCH", SEARCH);
  value("DISCOVERY", DISCOVERY);
  value("HOME", HOME);
  value("QUEST", QUEST);
  value("COSMETIC_SHOP", COSMETIC_SHOP);
  value("PROFILE", PROFILE);
  value("BATTLE_MODE", BATTLE_MODE);
}
