/*
 * Runs one routine for a visit at home, which waits until the current tab is ready and a quiet
 * second has passed, then offers a waiting update, follows a deep link and opens the first thing
 * that has something to show. The routine, the return to the songs tab and callers from outside
 * share one turn, isTurnTaken_, so that what one has brought holds back the others. Callers from
 * outside reach the visit through a slot kept for the run, and should ask IsHomeFree before
 * TakesTurn, since the latter spends the turn.
 */
#include "liveops/visit/popup_session_controller.h"

#include "actions/actions.h"
#include "actions/home_questions.h"
#include "actions/home_visit.h"
#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "home/settings/first_lesson.h"
#include "home/shell/merge_scene_ui_3.h"
#include "liveops/cards/carousel_view_controller.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/notifications/notification_deep_link.h"
#include "liveops/visit/rating.h"
#include "liveops/visit/require_update_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "online/lobby/onboarding_online.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

DESCRIBE(PopupSessionController) {}

namespace {

constexpr double kQuiet = 1, kLongestWait = 10;  // seconds

struct VisitsOfRun {
  bool haveSeenMainSonglist = false, firstOpenSongList = false;
  Ref<PopupSessionController> present;
};

bool IsAtHome() {
  const auto screens = Cantrels::SceneManager::Instance();
  return screens->CurrentScene() == Scenes::MergeSceneUI_3 && !screens->IsWaiting();
}

}  // namespace

bool& PopupSessionController::haveSeenMainSonglist() {
  return PerRun<VisitsOfRun>().haveSeenMainSonglist;
}
bool& PopupSessionController::firstOpenSongList() {
  return PerRun<VisitsOfRun>().firstOpenSongList;
}

bool IsHomeFree() {
  const Ref<PopupSessionController>& visit = PerRun<VisitsOfRun>().present;
  return visit && visit->IsHomeFree();
}
bool TakesTurn() {
  const Ref<PopupSessionController>& visit = PerRun<VisitsOfRun>().present;
  // The grown-up check stands before the turn is taken, so asking while a child plays does not
  // spend it.
  return visit && whoPlays().IsGrownUp() && visit->TakesTurn();
}
bool IsVisitQuietOver() {
  const Ref<PopupSessionController>& visit = PerRun<VisitsOfRun>().present;
  return visit && visit->IsQuietOver();
}
bool MayVisitBringMore() {
  const Ref<PopupSessionController>& visit = PerRun<VisitsOfRun>().present;
  return visit && visit->MayBringMore();
}

// ---- Life

void PopupSessionController::OnEnabled() {
  PerRun<VisitsOfRun>().present = *this;
  MessageBus::Hear(MessageBusType::SetSceneType, this, &PopupSessionController::OnSetSceneType);
  ContinueProgressScene();
}
void PopupSessionController::OnDisabled() {
  // hasBegun_ stays set, so enabling this controller again does not start the routine anew.
  StopRoutine(flowPopupCoroutine_);
}

void PopupSessionController::ContinueProgressScene() {
  if (!std::exchange(hasBegun_, true)) flowPopupCoroutine_ = StartRoutine(CheckAndShowPopupWithFlow());
}

// ---- The visit

Routine PopupSessionController::CheckAndShowPopupWithFlow() {
  co_await Until(IsAtHome);
  // Looks for news meanwhile.
  IngamePopupSystem::Instance()->carousel = object().GetInChildren<CarouselViewController>(true);
  // The flag belongs to the run and not to this controller, so it outlives the homes that come and
  // go between songs. It is set before the early exits below, so a visit that ends in the first
  // lesson also counts as the first.
  const bool isFirst = !std::exchange(firstOpenSongList(), true);
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.forceTutorial) {
    ReturnFromFirstLesson();
    co_return;
  }
  // Looks up the current tab anew at each check, so a player who switches tabs during the wait is
  // waited for on the new one.
  const auto isSeen = [&tabs = *object().Get<MergeSceneUI_3>()->controlContentScene] {
    const Ref<LayoutSceneType> tab = tabs.Layout(tabs.CurrentSceneType());
    return tab && tab->isInit;
  };
  co_await Until(isSeen);
  co_await Seconds(kQuiet);
  // From here on OnSetSceneType and those who ask IsVisitQuietOver may bring something too.
  isQuietOver_ = true;
  // The tournament's question for a name counts as the one thing of this visit.
  if (IsAskedForName()) isTurnTaken_ = true;
  if (!player.isTutorialDone()) {
    NotificationDeepLink::HandleDeeplink();
    co_return;
  }

  // The limit keeps a busy home from holding the routine for good: a wait that begins at second 50
  // ends at 60 at the latest. The lambda refers to this variable, so a later change moves the
  // limit for the next wait as well.
  double latest = Time().GameTime() + kLongestWait;
  const auto mayGoOn = [this, &latest] { return IsHomeFree() || HasCome(latest, Time().GameTime()); };
  const auto updates = RequireUpdatePopupHandler::Instance();
  if (updates->IsOptionalUpdate()) {
    // The player waits for a link, and nobody for a new version.
    if (!NotificationDeepLink::HasDeepLinkAction()) co_await Until(mayGoOn);
    // Asked again because the wait may have ended at its limit, or been left out for a deep link,
    // with home still busy.
    if (IsHomeFree()) {
      updates->OfferUpdate();
      const auto isAnswered = [] {
        return !SV_Root::Instance()->HavePopup() && !SV_Root::Instance()->IsLoading();
      };
      co_await Until(isAnswered);
      // The player may have taken longer than ten seconds over the offer, so the next wait gets a
      // limit of its own.
      latest = Time().GameTime() + kLongestWait;
    }
  }
  NotificationDeepLink::HandleDeeplink();
  co_await Until(mayGoOn);
  if (!whoPlays().IsGrownUp()) co_return;  // also who handed the game to a child meanwhile
  // Home is checked before Greet, as the deep link may have led away or the wait may have run out.
  // The turn is taken only if something was opened.
  if (IsHomeFree() && Greet(isFirst)) isTurnTaken_ = true;
  if (isFirst && AdsHelperV2::Instance()->EnableBanner())
    MessageBus::Announce(Message(MessageBusType::RefreshBannerZQ));
}

bool PopupSessionController::Greet(bool isFirst) {
  // The name question, or a caller of TakesTurn, may have used the turn during the waits.
  if (isTurnTaken_) return false;
  // The order is the priority, and the first that opens something ends the search. A new candidate
  // must answer true only when it really shows something, or those after it are lost for this
  // visit.
  if (OpenWhatWasWon() || AskedByHome().beginSurvey()) return true;
  const auto screens = Cantrels::SceneManager::Instance();
  return CheckShowIngamePopup() || (screens->BeforeScene() == Scenes::ResultUI && CheckShowRatePopup()) ||
         CheckShowOnboardingOnline() || (!isFirst && screens->ShowPopUpWithFlow());
}

// The player has come back to the songs from another tab.
void PopupSessionController::OnSetSceneType(Message& message) {
  // A message without a tab counts as NONE and is ignored. During the quiet second nothing is done
  // either, as the routine is still to come.
  if (message.data.Or(MergeSceneType::NONE) != MergeSceneType::HOME || !isQuietOver_ || isTurnTaken_ ||
      !whoPlays().IsGrownUp() || !PlayerDataService::Instance()->isTutorialDone() || !IsHomeFree())
    return;
  // With nothing to show the turn stays free, so the next return to the songs tries again.
  isTurnTaken_ = CheckShowIngamePopup();
}

// For the tournament, which asks by itself.
bool PopupSessionController::IsAskedForName() const {
  const auto* const home = object().Get<MergeSceneUI_3>();
  return home && home->joinTour && home->joinTour->IsAsking();
}

bool PopupSessionController::IsHomeFree() const {
  const auto* const home = object().Get<MergeSceneUI_3>();
  // Home is looked up first because the checks below use it. A finger on the screen also counts as
  // busy, so that nothing opens under a touch.
  if (!home || !object().IsActiveInHierarchy() || !IsAtHome() || !Fingers().empty()) return false;
  const SV_Root& views = *SV_Root::Instance();
  const OnboardingManager& pointers = *OnboardingManager::Instance();
  return !Cantrels::SceneManager::Instance()->HasPopup() && !views.HavePopupOrScreen() &&
         !views.IsLoading() && Orvane::Playlist::UI::StackViewController::Instance()->IsEmpty() &&
         !home->HasOpenList() && !pointers.IsTaskRunning() && !pointers.IsShowing() &&
         !IngamePopupSystem::IsShowing() && !orv::AdsV2::Instance()->showingAds &&
         !Orvane::ActionSystem::ANavigate::isNavigating() && !IsAskedForName() &&
         !AskedByHome().isSurveyOpen();
}

// ---- What it may bring

bool PopupSessionController::CheckShowIngamePopup() {
  // Gives way to a rating popup that is due, and comes no more than once in a session.
  const bool isTime = !CheckWillShowRatePopup() && !PlayerDataService::Instance()->IsHideBottomBar() &&
                      !IngamePopupSystem::HasShownThisSession();
  if (isTime && IngamePopupSystem::Instance()->Show()) {
    IngamePopupSystem::IsReserved() = false;
    return true;
  }
  // Reached only when no popup was opened, whether it was not the time or there was none to show.
  haveSeenMainSonglist() = true;
  return false;
}

bool PopupSessionController::CheckShowOnboardingOnline() {
  constexpr const char* kOffered = "ONBOARDING_ONLINE";
  const ConfigManager& config = *ConfigManager::Instance();
  PlayerDataService& player = *PlayerDataService::Instance();
  // Offered once, to a player who has not yet played online and is high enough: with a required
  // level of 5, level 4 is refused and level 5 passes.
  if (preferences().Has(kOffered) || !config.configsFrb->IsBattleThere() || player.GetTotalOnline() > 0 ||
      Profile().Level() < config.configs->levelShowOnboardingOnline)
    return false;
  // Saved before the popup loads, so a game that is closed while it is open does not offer it
  // again.
  preferences().SetInt(kOffered, 1);
  preferences().Save();
  const OnboardingOnlineController::IsComplete answered = [](bool isYes) {
    if (!isYes) return;
    Cantrels::SceneManager::Instance()->blockBackBtn = false;  // held for a match, and this leads to the tab
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::ONLINE));
  };
  SV_Root::Instance()->LoadPopup("OnboardingOnline", answered);
  return true;
}
