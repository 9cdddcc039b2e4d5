#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "services/event_params.h"

// One table for each event's name, so that conditions can count them; what can't name a table goes to
// "OtherEvents".
struct SQLiteTableEvent {
  static void Insert(const std::string& name, std::shared_ptr<const Orvane::Utils::Params> parameters);
};

struct LocalNotificationEntity {
  std::string notificationId;
  int64_t clonedId = 0;
  int64_t expectedShowTimeUnix = 0, scheduleTimeUnix = 0,
          receiveTimeUnix = 0;  // ms since 1970, universal time
  bool eventLogged = false;
};
struct SQLiteTableLocalNotification {
  // All of them, or none.
  static void InsertOrUpdateIfExist(const std::vector<LocalNotificationEntity>& entities);
};

struct UserPropertiesEntity {
  std::string key, value;
};
struct SQLiteTableUserProperties {
  static void InsertOrUpdateIfExist(const UserPropertiesEntity&) {}  // nothing reads them back
};
