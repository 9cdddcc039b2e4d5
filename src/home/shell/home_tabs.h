#pragma once

#include "config/holder/home_tab.h"

// A tab is there for the player while there is something in it. Whoever shows tabs asks this.
bool IsTabThere(MergeSceneType tab);
// The bar comes with a level, and never for a single tab.
bool IsTabBarThere();

// What the bus carries about the tabs of the home screen.

// With ShowBotButtomNotification: a dot on a tab's button, or none.
struct BotItemNotificationData {
  MergeSceneType SceneType = MergeSceneType::NONE;
  bool Show = false;
};

// With SetVisibilityBotBtn: whether a tab is there for the player.
struct BotBtnVisibility {
  MergeSceneType SceneType = MergeSceneType::NONE;
  bool Show = false;
};
