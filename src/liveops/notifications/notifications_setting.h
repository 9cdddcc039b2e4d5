#pragma once

#include "base/bus/singletons.h"

// Whether the player wants to be reminded: a switch of the settings. Until then nothing reminds anybody.
class NotificationsSettingHandler : public MonoSingleton<NotificationsSettingHandler> {
 public:
  bool IsNotificationOn() const;
  void SetNotificationOn(bool isOn);
  void CheckShowNotificationsSettingPopup();  // asks who has them off
};
