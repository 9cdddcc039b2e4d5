#pragma once

#include "config/holder/home_tab.h"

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
