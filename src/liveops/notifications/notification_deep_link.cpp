/*
 * Turns the document of an opened notification, or a link, into an action and holds it in per-run
 * state until a Check or Handle call runs it. The three Process functions return at once while an
 * action is held, so the first one wins. After Activate, Take stops holding: it runs a new action
 * directly, or drops it while a song is being played or is coming. What came of a notification is
 * passed to the event tracking under the last noted id; links run without such a report.
 */
#include "liveops/notifications/notification_deep_link.h"

#include "actions/actions.h"
#include "analytics/analytics_helper.h"
#include "analytics/analytics_questions.h"
#include "analytics/named_events.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/notifications/orv_notification_data.h"
#include "liveops/visit/popup_session_controller.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"

using namespace Orvane::ActionSystem;

namespace {

struct OpenedOutside {
  std::unique_ptr<IAction> deepLinkAction;  // held
  bool isNotiAction = false;                // it came from a notification
  std::string notificationID;               // of the last one
  bool isRunning = false;
  bool hasDeeplinkSong = false, openFromDeepLink = false;
  std::vector<std::string> songIds;
};
OpenedOutside& Opened() {
  return PerRun<OpenedOutside>();
}

void TellOpened(const std::string& action) {
  CommunicationEventTracking::LogNotificationOpen(Opened().notificationID, action);
}

// Only notifications tell what came of them.
void Follow(IAction& action, bool isOfNotification) {
  if (!isOfNotification) return action.Run();
  // The description is taken before the run and kept in the callback, which then needs nothing
  // from the action itself.
  action.Run([description = action.GetDescription()] { TellOpened(description); },
             [] { TellOpened("action_fail"); });
}

void Take(const std::string& actionData, bool fromNoti, const std::string& actionFrom) {
  std::unique_ptr<IAction> action = ActionSystem::GenerateAction(actionData, actionFrom);
  if (!action) return;
  // A lambda, so the scene manager is asked only once the game is running; before that the action
  // is held without a look at the screens.
  const auto isPlaying = [] {
    const Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
    return HoldsField(screens.CurrentScene()) || screens.IsFieldComing();
  };
  if (!Opened().isRunning) {
    Opened().deepLinkAction = std::move(action);
    Opened().isNotiAction = fromNoti;
  } else if (isPlaying()) {
    // A notification refused during a song is told apart from one whose action failed; a link is
    // dropped without a report.
    if (fromNoti) TellOpened("action_fail_ap");
    return;
  } else {
    Follow(*action, fromNoti);
  }
  // Reached when the action was held or run, not when it was dropped or could not be made. A popup
  // already shown this session leaves the reservation as it is.
  if (!IngamePopupSystem::HasShownThisSession()) IngamePopupSystem::IsReserved() = true;
}

// The constant exists for its initialiser, which registers the start step that lets analytics hand
// links to this door.
[[maybe_unused]] const bool followsLinks = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAnalytics().followDeepLink = NotificationDeepLink::ProcessDeeplinkAction;
});

}  // namespace

void NotificationDeepLink::ProcessNotificationJsonData(const std::string& json,
                                                       const std::string& actionFrom) {
  // Asked here as well as in ProcessNotificationData, so that a notification that will be ignored
  // is neither parsed nor counted as a click.
  if (HasDeepLinkAction()) return;
  const Json::Parsed document = Json::Parse(json);
  if (!document || !document.value.IsObject()) {
    if (!document) LogError("[DeepLink] ProcessNotificationData error: " + json + " ---> " + document.error);
    // Text that can't be parsed is logged; valid JSON that is no object is passed over silently.
    return;
  }
  OrvNotificationData data;
  ReadJson(document.value, data);
  LogInfo("ProcessNotificationJsonData - json: " + json);
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("PN_click", "from", data.notification_id);
  ProcessNotificationData(data, actionFrom);
}

void NotificationDeepLink::ProcessNotificationData(const OrvNotificationData& data,
                                                   const std::string& actionFrom) {
  if (HasDeepLinkAction()) return;
  // Must come before any TellOpened, which reads the id from here, both for "home" below and in
  // the callbacks of Follow.
  Opened().notificationID = data.notification_id;
  if (data.action_data.empty()) return TellOpened("home");
  Take(data.action_data, true, actionFrom);
}

void NotificationDeepLink::ProcessDeeplinkAction(const std::string& actionData) {
  if (HasDeepLinkAction()) return;
  // Set before the action is made, so it holds even for a link that yields none.
  Opened().openFromDeepLink = true;
  Take(actionData, false, ActionFrom::DEEPLINK);
}

void NotificationDeepLink::Activate() {
  Opened().isRunning = true;
}

// ---- What is held

bool NotificationDeepLink::HasDeepLinkAction() {
  return bool(Opened().deepLinkAction);
}

bool NotificationDeepLink::CheckPlaySong() {
  // The cast gives null both when nothing is held and when the held action is of another kind.
  const auto* const song = dynamic_cast<APlaySong*>(Opened().deepLinkAction.get());
  if (!song) return false;
  if (!song->IsParamValid()) {
    // Emptying the slot lets HandleDeeplink go on without running the unplayable song, and makes
    // room for the next action.
    Opened().deepLinkAction.reset();
    Opened().isNotiAction = false;
    return false;
  }
  Opened().hasDeeplinkSong = true;
  GlobalService::Instance()->CurrentSongPlayType = "notisong";
  RunAndClearDeeplinkAction();
  return true;
}

bool NotificationDeepLink::CheckStartupScene() {
  const auto* const way = dynamic_cast<ANavigate*>(Opened().deepLinkAction.get());
  // Unlike a song, a way with bad parameters stays held; HandleDeeplink then still runs it as its
  // last resort.
  if (!way || !way->CheckParam()) return false;
  RunAndClearDeeplinkAction();
  Opened().openFromDeepLink = true;
  return true;
}

void NotificationDeepLink::HandleDeeplink() {
  if (!CheckPlaySong() && !CheckStartupScene()) RunAndClearDeeplinkAction();
}

void NotificationDeepLink::RunAndClearDeeplinkAction() {
  // Moved out first, so the slot is already empty while the action runs and a second call finds
  // nothing. The local pointer keeps the action alive for the look at its kind below.
  const std::unique_ptr<IAction> action = std::move(Opened().deepLinkAction);
  if (!action) return;
  Follow(*action, std::exchange(Opened().isNotiAction, false));
  const auto* const song = dynamic_cast<APlaySong*>(action.get());
  if (song && song->IsParamValid()) PopupSessionController::haveSeenMainSonglist() = true;
}

// ---- What links have brought

bool NotificationDeepLink::HasDeeplinkSong() {
  return Opened().hasDeeplinkSong;
}
bool NotificationDeepLink::OpenFromDeepLink() {
  return Opened().openFromDeepLink;
}
void NotificationDeepLink::AddDeeplinkSuggestSongs(const std::vector<std::string>& songs) {
  // An empty list changes nothing: the ids brought before stay.
  if (!songs.empty()) Opened().songIds = songs;
}
const std::vector<std::string>& NotificationDeepLink::songIds() {
  return Opened().songIds;
}
