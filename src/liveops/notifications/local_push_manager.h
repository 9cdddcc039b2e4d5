#pragma once

#include "base/bus/singletons.h"
#include "liveops/notifications/orv_notification_data.h"

// The game's own notifications that wait for the next pause, and the way of an opened one into the game.
class LocalPushManager : public Cantrel::SingletonMono<LocalPushManager> {
 public:
  static constexpr int kTester = -1;  // the number of all that testers add

  void Init();  // once a run
  void NotificationClickOnBackground(const std::string& notification);

  void AddToPushList(int id, const std::string& title, const std::string& content, LocalTime timePush,
                     const std::string& extra_info, const std::string& action_data);
  void RemoveFromPushList(int id);  // the first with that number
  void RemoveAllFromPushList() { toPushList_.clear(); }
  const std::vector<OrvNotificationData>& ToPushList() const { return toPushList_; }
  void ScheduleToPushList() const;

  // ---- For testers: each comes in a minute, or after so many

  void GMPush(int minutes);
  void GMPushSong(int songId);
  void GMPushExtraInfo(const std::string& extraInfo);
  void GMPushAction(const std::string& action);
  void GMPushScreen(const std::string& screenName);
  void GMPushQuorel(int id, LocalTime time, const std::string& action);

  void OnFirstFrame() override;

 private:
  void OpenFromPush(const std::string& json);
  static bool EnableLocalPush();
  static void Unschedule(int id);
  void AddOfTester(const std::string& content, const std::string& extraInfo, const std::string& action);

  bool isInit_ = false;
  std::vector<OrvNotificationData> toPushList_;
};
