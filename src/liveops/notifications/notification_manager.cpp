/*
 * Passes notifications on to the desktop's reminder schedule and records in the local database
 * when those of a campaign are expected. RegisterAll drops what is past, has the NotificationBase
 * object schedule the rest, and stores the rows together at the end. In the other direction,
 * OrvanePushAction hands the document of an opened notification to a per-run callback, if one is
 * set. GetNotification creates the Android class; the iOS class does no more than note in the
 * preferences that permission was requested.
 */
#include "liveops/notifications/notification_manager.h"

#include "base/time/time_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "liveops/notifications/reminder_schedule.h"

using Orvane::Push::NotificationManager;

DESCRIBE(OrvanePushAction) {}

namespace {

struct OpenedNotice {
  std::function<void(const std::string&)> callback;
};
struct NoticeLog {
  bool isEnabled = false;
};

void LogNotice(const std::string& line) {
  if (PerRun<NoticeLog>().isEnabled) LogInfo(line);
}

// On a computer its place is taken by the desktop.
class NotificationForAndroid : public NotificationBase {
 public:
  // Called for its effect: the schedule's constructor reads the file of the last run and settles
  // what fell due since.
  void InitialLocalNotification() override { ReminderSchedule::Instance(); }
  void RegisterNotification(const OrvNotificationData& data) override {
    const LocalTime clock{data.fireTime.ticks};
    // A repeating one ignores its fireTime here and first comes one interval from now: at 2000
    // ticks with an interval of 500 it is due at 2500. Any other is converted from the device's
    // local time.
    const UtcTime time =
        data.repeatInterval ? UtcTime{Time().UtcNow().ticks + data.repeatInterval} : Time().ToUtc(clock);
    // Texts are looked up and the document is written only when the campaign differs from the one
    // before, so copies should be registered in a row.
    if (!isLike(data)) {
      last_ = data;
      content_ = {Localization::Get(data.title), Localization::Get(data.content), WriteJson(data).Dump()};
    }
    ReminderSchedule::Instance().Add(data.id, time, data.repeatInterval, content_);
    LogNotice("RegisterNotification " + ToText(data.fireTime));
  }
  void CancelNotification(int id) override {
    ReminderSchedule::Instance().Cancel(id);
    LogNotice("CancelNotification " + std::to_string(id));
  }
  void SetActiveLog(bool isLog) override { PerRun<NoticeLog>().isEnabled = isLog; }
  void ClearAllShowingNotification() override {
    ReminderSchedule::Instance().CancelAll();
    content_ = {};  // the player may change the language
    LogNotice("ClearAllShowingNotification");
  }
  std::string CheckFirstTimeAppLaunch() override {
    LogNotice("CheckFirstTimeAppLaunch ");
    return "";  // the desktop opens no game that is closed
  }

 private:
  // Of a campaign one document serves for all of its times.
  bool isLike(const OrvNotificationData& data) const {
    // Empty data means nothing is prepared yet, as at the start or after
    // ClearAllShowingNotification, and forces new content even for an equal campaign.
    return !content_.data.empty() && last_.notification_id == data.notification_id &&
           last_.title == data.title && last_.content == data.content &&
           last_.action_data == data.action_data && last_.extra_info == data.extra_info;
  }
  OrvNotificationData last_;
  ReminderSchedule::Content content_;
};

class NotificationForIOS : public NotificationBase {
 public:
  void InitialLocalNotification() override {
    constexpr const char *kStatus = "push_permission_status", *kRequested = "requested";
    if (preferences().GetText(kStatus) == kRequested) return;
    preferences().SetText(kStatus, kRequested);
    preferences().Save();
  }
  void RegisterNotification(const OrvNotificationData&) override {}
  void CancelNotification(int) override {}
  void SetActiveLog(bool) override {}
  void ClearAllShowingNotification() override {}
  std::string CheckFirstTimeAppLaunch() override { return ""; }
};

// None for one that is past, or that belongs to no campaign.
std::optional<LocalNotificationEntity> RowOf(const OrvNotificationData& data) {
  // An id of nothing but spaces counts as none.
  if (Trim(data.notification_id).empty()) return std::nullopt;
  LocalNotificationEntity row{.notificationId = data.notification_id, .clonedId = data.id};
  // fireTime holds local ticks, so its offset is taken off to get UTC: 10:00 at an offset of +7
  // hours becomes 03:00.
  row.expectedShowTimeUnix = UnixMilliseconds(UtcTime{data.fireTime.ticks - data.fireTime.offsetTicks});
  row.scheduleTimeUnix = UnixMilliseconds(Time().UtcNow());
  if (row.expectedShowTimeUnix < row.scheduleTimeUnix) return std::nullopt;
  return row;
}

}  // namespace

NotificationBase& NotificationManager::GetNotification() {
  // Made at the first need and kept, since it remembers the last content between calls.
  if (!notificationBase_) notificationBase_ = std::make_unique<NotificationForAndroid>();
  return *notificationBase_;
}

void NotificationManager::RegisterNotification(const OrvNotificationData& data) {
  RegisterAll({data});
}

void NotificationManager::RegisterAll(const std::vector<OrvNotificationData>& notifications) {
  // The game's clock may be ahead of the device's.
  const int64_t now = std::max(Time().LocalNow(), TimeManager::Instance()->GameTime()).ticks;
  std::vector<LocalNotificationEntity> rows;
  for (const OrvNotificationData& data : notifications) {
    // The later clock decides, and an equal time counts as past: with the device at 100 and the
    // game at 120, one set for 110 is skipped. This holds for repeating ones too.
    if (data.fireTime.ticks <= now) continue;
    GetNotification().RegisterNotification(data);
    // A notification without a row is still scheduled; it is just not recorded.
    if (const auto row = RowOf(data)) rows.push_back(*row);
  }
  SQLiteTableLocalNotification::InsertOrUpdateIfExist(rows);
}

void NotificationManager::CheckFirstTimeComeFrom() {
  OrvanePushAction::Instance()->CheckFirstTimeAppLauchFrom();
}

// Returns the slot itself, so the callback is set by assigning to it. While it is empty,
// OnOpenFromNotification only logs.
std::function<void(const std::string&)>& OrvanePushAction::OpenFromPushCallBack() {
  return PerRun<OpenedNotice>().callback;
}

void OrvanePushAction::CheckFirstTimeAppLauchFrom() {
  constexpr size_t kEmpty = 5;  // letters
  const std::string launch = NotificationManager::Instance()->CheckFirstTimeAppLaunch();
  // A text of five letters or fewer counts as no document, so a bare "{}" does not reach the
  // callback.
  if (launch.size() > kEmpty && OpenFromPushCallBack()) OpenFromPushCallBack()(launch);
}

void OrvanePushAction::OnOpenFromNotification(const std::string& jsonData) {
  LogInfo("OrvanePushAction OnOpenFromNotification: " + jsonData);
  if (OpenFromPushCallBack()) OpenFromPushCallBack()(jsonData);
}
