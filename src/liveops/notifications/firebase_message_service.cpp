/*
 * Receives the messages pushed to the game and hands the action of an opened one to
 * NotificationDeepLink. InitializeFirebase, which analytics can call through a hook set at start,
 * subscribes to the topics. Init is a separate way in: it asks for permission, registers the
 * handlers and requests the token, which is posted to a server unless it was sent before. A
 * message that arrives unopened goes to ReminderSchedule, and opening it there leads back into
 * OnMessageReceived.
 */
#include "liveops/notifications/firebase_message_service.h"

#include "actions/action_system.h"
#include "analytics/analytics_questions.h"
#include "config/files/game_setting_initial.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "liveops/notifications/notification_deep_link.h"
#include "liveops/notifications/orv_notification_data.h"
#include "liveops/notifications/reminder_schedule.h"
#include "services/analytics_sinks.h"
#include "services/permissions.h"
#include "session/action_from.h"

using Orvane::ActionSystem::ActionSystemLogs;

DESCRIBE(FirebaseMessageService) {}
DESCRIBE_ENUM(FirebaseMessageType) {
  value("ALL_MESSAGE_TYPE", FirebaseMessageType::ALL_MESSAGE_TYPE);
  value("FRIEND_MESSAGE", FirebaseMessageType::FRIEND_MESSAGE);
}

namespace {

// The first key keeps the token that OnTokenReceived got last, the second the one that was last
// posted without an error. They differ while a new token is still to be sent.
constexpr const char *kPushToken = "Firebase_Push", *kSentToken = "PushedFCMToken";

// Initialising this constant only registers the step. The service's instance isn't asked for until
// startMessages is called.
[[maybe_unused]] const bool startsMessages = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAnalytics().startMessages = [] { FirebaseMessageService::Instance()->InitializeFirebase(); };
});

// The result points into the message and is valid only as long as that is. Null means that the
// name is missing; an empty value is still found, so a caller may have to test for both.
const std::string* DataOf(const CloudMessage& message, std::string_view name) {
  for (const auto& [key, value] : message.data) {
    if (key == name) return &value;
  }
  return nullptr;
}

}  // namespace

void FirebaseMessageService::InitializeFirebase() {
  // The topics are called by the names of the enum's values, not by their numbers.
  for (const auto type : {FirebaseMessageType::ALL_MESSAGE_TYPE, FirebaseMessageType::FRIEND_MESSAGE})
    Subcribe(std::string(EnumName(type)));
}

void FirebaseMessageService::Init() {
  RequestPostNotificationPermission();
  CreateNotificationChannels();
  RegisterEvents();
  CheckSendToken();
}

void FirebaseMessageService::RequestPostNotificationPermission() {
  // The callback is empty, so nothing here depends on the player's answer.
  if (!permissions().isAnswered && permissions().request)
    permissions().request("android.permission.POST_NOTIFICATIONS", [](const std::string&) {});
}

void FirebaseMessageService::RegisterEvents() {
  CloudMessages& messages = cloudMessages();
  // Removing before adding keeps a second Init from registering a handler twice, which would
  // handle each message twice.
  messages.onToken.Remove(this, &FirebaseMessageService::OnTokenReceived);
  messages.onToken.Add(this, &FirebaseMessageService::OnTokenReceived);
  messages.onMessage.Remove(this, &FirebaseMessageService::OnMessageReceived);
  if (messages.IsThere()) messages.onMessage.Add(this, &FirebaseMessageService::OnMessageReceived);
}

// ---- The token, which no log line shows

void FirebaseMessageService::CheckSendToken() {
  // The answer may come after this object is gone, hence the Ref that is tested first.
  cloudMessages().RequestToken([self = Ref(this)](const std::string& token, const std::string& error) {
    if (!self) return;
    if (token.empty()) return LogInfo("[Deeplink] request token failed: " + error);
    LogInfo("[Deeplink] has a token");
    self->pushToken_ = token;
    // Compared with the token last sent, so an unchanged one isn't posted again at each Init.
    if (preferences().GetText(kSentToken) != token) self->StartRoutine(self->SendTokenToServer(token));
  });
}

void FirebaseMessageService::OnTokenReceived(const std::string& token) {
  LogInfo("[Deeplink] on token received");
  pushToken_ = token;
  preferences().SetText(kPushToken, token);
}

// The token is taken by value because the routine goes on after its caller has returned, when a
// reference could dangle.
Routine FirebaseMessageService::SendTokenToServer(std::string token) {
  const std::string install = analyticsSinks().attribution.deviceId();
  // Without an install id the server couldn't tell whose token it is. Nothing is marked as sent,
  // so a later Init tries again.
  if (token.empty() || install.empty()) co_return;
  const Json body = Json::Object({{"key", Setting("pushKey")}, {"id", install}, {"token", token}});
  const std::shared_ptr<HttpRequest> request = SendHttp(PostJson(Setting("pushUrl") + "/user", body.Dump()));
  const auto isDone = [request] { return request->IsDone(); };
  co_await Until(isDone);
  // A failed request leaves kSentToken as it was, so the next CheckSendToken posts the token
  // again.
  if (request->error() != HttpError::None) {
    LogWarning("[Deeplink] error: " + request->errorText());
    co_return;
  }
  LogInfo("[Deeplink] finish send token to server");
  preferences().SetText(kSentToken, token);
  preferences().Save();
}

// The token of this run comes first; until there is one, the token stored by OnTokenReceived in an
// earlier run serves.
std::string FirebaseMessageService::GetToken() const {
  return pushToken_.empty() ? preferences().GetText(kPushToken) : pushToken_;
}

// ---- Messages

void FirebaseMessageService::OnMessageReceived(const CloudMessage& message) {
  const std::string* const number = DataOf(message, "noti_ID");
  std::string line = "OnMessageReceived! \n msg ID: " + message.id +
                     " open: " + (message.opened ? "True" : "False") + " from:" + message.from +
                     " To:" + message.to + " type:" + message.type + " priority:" + message.priority +
                     " coll key:" + message.collapseKey +
                     " timeToLive:" + std::to_string(message.timeToLive) + " raw:" + message.rawData +
                     " notiID: " + (number ? *number : "null");
  line += message.hasNotification
              ? "  body:" + message.body + " body local key: clickAction: title:" + message.title +
                    " title args : title local key:"
              : "null notification";
  ActionSystemLogs::Log(line);

  const std::string* const action = DataOf(message, "action_data");
  if (!message.opened) {
    // A minimised game has the desktop show it.
    CloudMessage opened = message;
    // Marked as opened, the copy passes the branch above when it comes back, so it is handled once
    // and not shown again. The closure needs a copy, since the message may be gone by the time the
    // player clicks.
    opened.opened = true;
    const auto open = [self = Ref(this), opened] {
      if (self) self->OnMessageReceived(opened);
    };
    // A message that carries only data has nothing to show, so it ends here, logged but without
    // its action being run.
    if (message.hasNotification) ReminderSchedule::Instance().ShowNow(message.title, message.body, open);
    return;
  }
  if (!action || action->empty()) return;
  ActionSystemLogs::Log("Receive action Data from pushNoti: " + *action);
  // Only the action is filled in; the other fields keep their defaults. The origin passed along
  // tells a push from a local notification.
  OrvNotificationData data;
  data.action_data = *action;
  NotificationDeepLink::ProcessNotificationData(data, Orvane::ActionSystem::ActionFrom::PUSH_NOTIFICATION);
}
