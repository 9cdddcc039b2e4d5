/*
 * Keeps the list of the game's own notifications that are to be registered at the next pause, and
 * leads an opened one to NotificationDeepLink. AddToPushList only collects; nothing reaches
 * NotificationManager until ScheduleToPushList, which LocalPushRemoteConfig calls as the game
 * pauses and whose list it empties on return. Init sets the callback through which an opened
 * notification comes in. The GMPush methods add test entries to the same list, so these too wait
 * for a pause.
 */
#include "liveops/notifications/local_push_manager.h"

#include "actions/action_system.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "liveops/notifications/notification_deep_link.h"
#include "liveops/notifications/notification_manager.h"
#include "session/action_from.h"

using Orvane::Push::NotificationManager;

DESCRIBE(LocalPushManager) {}

void LocalPushManager::OnFirstFrame() {
  // The waiting list is a field of this component and would be lost if the object went with its
  // scene.
  KeepAcrossScenes(object());
}

void LocalPushManager::Init() {
  // Sets the flag and tests its old value in one step, so a second call does nothing.
  if (std::exchange(isInit_, true)) return;
  // Set before the manager is started below, so that a notification reported during those calls
  // already finds its way. The Ref guards against a callback that outlives this object.
  OrvanePushAction::OpenFromPushCallBack() = [self = Ref(this)](const std::string& json) {
    if (self) self->OpenFromPush(json);
  };
  NotificationManager& manager = *NotificationManager::Instance();
  manager.InitialLocalNotification();
  manager.SetActiveLog(true);
  manager.CheckFirstTimeComeFrom();
}

void LocalPushManager::OpenFromPush(const std::string& json) {
  if (json.empty()) return;
  Orvane::ActionSystem::ActionSystemLogs::Log("receive action data from localpush: " + json);
  NotificationDeepLink::ProcessNotificationJsonData(json,
                                                    Orvane::ActionSystem::ActionFrom::LOCAL_NOTIFICATION);
}
// Takes the same way as the callback, so both end in the same handling and the same origin.
void LocalPushManager::NotificationClickOnBackground(const std::string& notification) {
  LogInfo("LocalNotifications NotificationClickOnBackground data: " + notification);
  OpenFromPush(notification);
}

// ---- The list

void LocalPushManager::AddToPushList(int id, const std::string& title, const std::string& content,
                                     LocalTime timePush, const std::string& extra_info,
                                     const std::string& action_data) {
  // Numbers aren't compared with those in the list, so the same one can be added twice. Whoever
  // wants to replace an entry calls RemoveFromPushList first.
  OrvNotificationData data(id, timePush, title, content, extra_info);
  data.app_icon = "notify_icon_small_s";
  data.url_image_logo = "pushnotification/default.png";
  data.layout_small = "push_layout_small";
  data.sound = "push_sound";
  data.is_vibrate = true;
  data.action_data = action_data;
  toPushList_.push_back(std::move(data));
}

void LocalPushManager::RemoveFromPushList(int id) {
  // Only the first match goes, and an unknown number changes nothing.
  const auto found = std::ranges::find(toPushList_, id, &OrvNotificationData::id);
  if (found != toPushList_.end()) toPushList_.erase(found);
}

bool LocalPushManager::EnableLocalPush() {
  // While the configs aren't loaded this is false, and then scheduling and cancelling both do
  // nothing, without a word in the log.
  const auto config = ConfigManager::Instance();
  return config && config->configs && config->configs->ENABLE_LOCALPUSH;
}

// The list stays as it is, so a second call before it is emptied registers the same entries again.
void LocalPushManager::ScheduleToPushList() const {
  if (EnableLocalPush()) NotificationManager::Instance()->RegisterAll(toPushList_);
}
// Cancels at NotificationManager only; an entry that still waits in toPushList_ stays there.
void LocalPushManager::Unschedule(int id) {
  if (EnableLocalPush()) NotificationManager::Instance()->CancelNotification(id);
}

// ---- For testers

void LocalPushManager::GMPush(int minutes) {
  if (!EnableLocalPush()) return;
  LogInfo("Close the app and wait " + std::to_string(minutes) + " minutes");
  Unschedule(kTester);
  // The delay is given in seconds, so 5 minutes become 300. It counts from this call, not from the
  // moment when the app is closed.
  AddToPushList(kTester, "Brasswick3", "demo notify", Time().LocalNow().AddSeconds(minutes * 60), "", "");
}

void LocalPushManager::AddOfTester(const std::string& content, const std::string& extraInfo,
                                   const std::string& action) {
  // A fixed minute, counted from the call: the tester has to pause the game within it for the
  // notification to be registered ahead of its time.
  constexpr double kIn = 60;  // seconds
  Unschedule(kTester);
  AddToPushList(kTester, "Brasswick 3", content, Time().LocalNow().AddSeconds(kIn), extraInfo, action);
}
namespace {
std::string AddedPush(const OrvNotificationData& added) {
  return "-----> Added local push: " + ToText(added.fireTime);
}
// Here name is the key under which the tested value is logged. Title and content are fixed
// samples, not the texts of the added notification.
void LogPushData(const OrvNotificationData& added, const char* name, const std::string& value) {
  LogInfo(
      AddedPush(added) + ", data: " +
      Json::Object({{"type", 1}, {name, value}, {"title", "This is title"}, {"content", "This is content"}})
          .Dump());
}
}  // namespace

void LocalPushManager::GMPushSong(int songId) {
  const std::string id = std::to_string(songId);
  AddOfTester("Test noti with song: " + id, id, "");
  // AddOfTester has just appended an entry, so back() exists and is that one.
  LogInfo(AddedPush(toPushList_.back()));
}
void LocalPushManager::GMPushExtraInfo(const std::string& extraInfo) {
  AddOfTester("Test noti: " + extraInfo, extraInfo, "");
  LogPushData(toPushList_.back(), "extra_info", extraInfo);
}
void LocalPushManager::GMPushAction(const std::string& action) {
  AddOfTester("Test noti: " + action, "", action);
  LogPushData(toPushList_.back(), "action_data", action);
}
void LocalPushManager::GMPushScreen(const std::string& screenName) {
  // The prefix "screen:" goes into the extra info, so here the action stays empty.
  AddOfTester("Test noti open screen: " + screenName, "screen:" + screenName, "");
  LogInfo(AddedPush(toPushList_.back()));
}
// The caller picks the number and the time, so several of these can wait side by side, unlike the
// other test entries, which share kTester.
void LocalPushManager::GMPushQuorel(int id, LocalTime time, const std::string& action) {
  const std::string when = ToText(WrittenDate{.ticks = time.ticks});
  Unschedule(id);
  AddToPushList(id, "Quorel " + std::to_string(id), "Quorel " + when, time, "", action);
  LogError("-----> Added GMPushQuorel: " + when);
}
