#pragma once

#include "base/bus/singletons.h"
#include "liveops/notifications/orv_notification_data.h"

// The times at which a campaign's notification comes, each a copy with its own time; `now` is that of the
// game.
std::vector<OrvNotificationData> GetFireTimesFromData(const OrvNotificationData& campaign, LocalTime now);

// Campaigns of notifications, defined afar. With each pause they are planned anew; as the player is back,
// none is left.
class LocalPushRemoteConfig : public MonoSingleton<LocalPushRemoteConfig> {
 public:
  std::vector<OrvNotificationData> localPushDataList;  // as they came
  std::vector<OrvNotificationData> matchedPushes;      // planned at the last pause

  void Initialize();  // reads them
  bool ParseConfigToList(const std::string& config);
  std::vector<OrvNotificationData> GetTargetedPushes() const;
  static bool IsReadyToSchedule(const OrvNotificationData& campaign);
  static int GetCloneNotificationId();  // counts down from -2

  void OnPaused(bool paused) override;
  void OnFrame() override;
};
