/*
 * Builds the analytics events of battles and sends them through one function,
 * LogEventOnlineNormal. Time events measure from the start that SetTimer stored, and error events
 * carry the stored location, so both values must be set before the events that read them. When the
 * connection ends or maintenance begins, TellError first has the internet checked and logs once
 * the result is there.
 */
#include "online/lobby/online_analytic_helper.h"

#include "analytics/analytics_helper.h"
#include "engine/data/text.h"
#include "engine/net/http.h"

using namespace Mutiplayer;
using LOCATION = OnlineAnalyticHelper::LOCATION;

DESCRIBE(OnlineAnalyticHelper) {}

// NameForEvent takes its text from these names; a place left out here would be logged as its
// number.
DESCRIBE_ENUM(OnlineAnalyticHelper::LOCATION) {
  value("login_qm", LOCATION::login_qm);
  value("login_cm", LOCATION::login_cm);
  value("in_room_qm", LOCATION::in_room_qm);
  value("in_room_cm", LOCATION::in_room_cm);
  value("create_room_cm", LOCATION::create_room_cm);
  value("join_room_cm", LOCATION::join_room_cm);
  value("join_room_qm", LOCATION::join_room_qm);
  value("actionphase", LOCATION::actionphase);
  value("loading_song", LOCATION::loading_song);
  value("room_list", LOCATION::room_list);
  value("result", LOCATION::result);
}

namespace {

struct OnlinePlace {
  LOCATION location{};
  float startTime = 0;
};

// In lower case; a value without a name is its number.
template <class E>
std::string NameForEvent(E value) {
  const std::string_view name = EnumName(value);
  return name.empty() ? std::to_string(int(value)) : ToLower(name);
}

void LogTime(const char* event) {
  // SetTimer at 20 s and an event at 32.5 s give 12.5. The start isn't cleared, so later events
  // count from it too; before the first SetTimer it is 0.
  const float waited = float(Time().RealTime()) - OnlineAnalyticHelper::startTime();
  OnlineAnalyticHelper::LogEventOnlineNormal(event, {{OnlineAnalyticHelper::TIME, ToText(waited)}});
}

}  // namespace

LOCATION& OnlineAnalyticHelper::location() {
  return PerRun<OnlinePlace>().location;
}
float& OnlineAnalyticHelper::startTime() {
  return PerRun<OnlinePlace>().startTime;
}

void OnlineAnalyticHelper::LogEventOnlineNormal(const std::string& event, Orvane::Utils::Params pairs) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, std::move(pairs));
}
void OnlineAnalyticHelper::LogEventOnlineWithType(const std::string& event, bool isCustomMatch) {
  LogEventOnlineNormal(event, {{TYPEMODE, isCustomMatch ? CUSTOMMATCH : QUICKMATCH}});
}
void OnlineAnalyticHelper::LogEventOnlineWithResult(const std::string& event, STATE_EVENT state) {
  constexpr const char* kStates[] = {"successful", "fail", "exit"};
  LogEventOnlineNormal(event, {{"result", kStates[int(state)]}});
}
void OnlineAnalyticHelper::LogEventOnlineBuySong(const std::string& event, const std::string& songId) {
  LogEventOnlineNormal(event, {{"songID", songId}});
}

void OnlineAnalyticHelper::LogEventOnlineError(ResponseType code, RequestType request,
                                               const std::string& error, bool hasInternet) {
  // Only a code without a text, other than maintenance, counts as the game's own error. A lost
  // connection brings "socket_error" and maintenance has its own code, so both are logged as a
  // server disconnect.
  const bool isOwnError = code != ResponseType::ServerMaintain && error.empty();
  // Being offline outranks the rest: "socket_error" without internet is sent as "no_internet",
  // though still under the disconnect event. With internet the text is used, and the code's name
  // if there is no text.
  const std::string reason = !hasInternet ? "no_internet" : error.empty() ? NameForEvent(code) : error;
  LogEventOnlineNormal(isOwnError ? ONLINEMODE_ERROR : ONLINEMODE_SERVER_DISCONNECT,
                       {{"errorcode", reason},
                        {"typerequest", NameForEvent(request)},
                        {"location", NameForEvent(location())}});
}

void OnlineAnalyticHelper::LogUnknownError(const std::string& reason) {
  LogEventOnlineNormal(ONLINEMODE_UNKNOWN_ERROR, {{REASON, reason}});
}
void OnlineAnalyticHelper::LogWaitingTime() {
  LogTime(ONLINEMODE_WAITING_TIME);
}
void OnlineAnalyticHelper::LogServerKick() {
  LogTime(ONLINEMODE_SERVER_KICK);
}
void OnlineAnalyticHelper::LogChangeScene() {
  LogTime(ONLINEMODE_CHANGE_SCENE);
}

void OnlineAnalyticHelper::SetTimer() {
  startTime() = float(Time().RealTime());
}
bool OnlineAnalyticHelper::HasInternet() {
  return NetworkReachability() != Reachability::None;
}

void OnlineAnalyticHelper::TellError(ResponseType code, const std::string& error) {
  // The request type is copied now, since another request may have begun when the check answers.
  // The location, in contrast, is read at that later moment. The callback uses static functions
  // and copies, so it doesn't depend on this component still existing.
  CheckInternet([=, request = currentRequestType](bool hasInternet) {
    LogEventOnlineError(code, request, error, hasInternet);
  });
}
void OnlineAnalyticHelper::OnDisconnected() {
  TellError(ResponseType::Unknow, "socket_error");
}
void OnlineAnalyticHelper::OnServerMaintain() {
  TellError(ResponseType::ServerMaintain, "");
}
