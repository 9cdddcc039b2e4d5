#pragma once

#include <memory>

#include "base/bus/singletons.h"
#include "liveops/notifications/orv_notification_data.h"
#include "playerdata/database/sqlite_tables.h"

// What shows notifications on a phone.
class NotificationBase {
 public:
  virtual ~NotificationBase() = default;
  virtual void InitialLocalNotification() = 0;
  virtual void RegisterNotification(const OrvNotificationData& data) = 0;
  virtual void CancelNotification(int notificationId) = 0;
  virtual void SetActiveLog(bool isLog) = 0;
  virtual void ClearAllShowingNotification() = 0;
  virtual std::string CheckFirstTimeAppLaunch() = 0;  // the document of the one that opened the game, or ""
};

namespace Orvane::Push {

// Hands notifications to the device, and notes in the local database when each is to be seen.
class NotificationManager : public Singleton<NotificationManager> {
 public:
  NotificationBase& GetNotification();
  void InitialLocalNotification() { GetNotification().InitialLocalNotification(); }
  // Only one whose time is still to come.
  void RegisterNotification(const OrvNotificationData& data);
  void RegisterAll(const std::vector<OrvNotificationData>& notifications);
  void CancelNotification(int id) { GetNotification().CancelNotification(id); }
  void SetActiveLog(bool isLog) { GetNotification().SetActiveLog(isLog); }
  void ClearAllShowingNotification() { GetNotification().ClearAllShowingNotification(); }
  std::string CheckFirstTimeAppLaunch() { return GetNotification().CheckFirstTimeAppLaunch(); }
  void CheckFirstTimeComeFrom();

 private:
  std::unique_ptr<NotificationBase> notificationBase_;
};

}  // namespace Orvane::Push

// Hears which notification the player has opened.
class OrvanePushAction : public Orvane::Push::SingletonMono<OrvanePushAction> {
 public:
  static std::function<void(const std::string& json)>& OpenFromPushCallBack();
  void CheckFirstTimeAppLauchFrom();
  void OnOpenFromNotification(const std::string& jsonData);
};

// What only a phone can answer.
struct OrvNativeHelper {
  static bool EnableNotifyPremission() { return false; }
  static std::optional<std::vector<int>> GetNotifyDelivery() { return std::nullopt; }
  static int NotifyTapped() { return -1; }
};
