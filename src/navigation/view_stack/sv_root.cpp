/*
 * Finds, loads and opens views for the layers of the view stack, at most one layer for each type.
 * A request goes through Load to GetView, which hands over a view the layer already has or loads
 * its template, and the view then opens in its layer. loadingPopups_ holds the popups asked for
 * and not yet there; taking a name out before it arrives cancels its opening. Queueable popups
 * wait in the layer's queue for the present scene, and PopupViewCtrl takes the next one when the
 * last popup has closed.
 */
#include "navigation/view_stack/sv_root.h"

#include "analytics/analytics_helper.h"
#include "base/util/extended_game_object.h"
#include "config/files/game_setting_initial.h"
#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/info_prefabs.h"

using quillet::sv2::PopupViewCtrl;

DESCRIBE(PopupViewCtrl) {
  base<quillet::sv2::SVManager>();
}
DESCRIBE(SV_Root) {
  method("OnLowMemory", &SV_Root::OnLowMemory);
}

namespace quillet::sv2 {

// ---- The layer of popups

void PopupViewCtrl::OnCreated() {
  SVManager::OnCreated();
  MessageBus::Subscribe(MessageBusType::OnMergeSceneShowLoading, this,
                        &PopupViewCtrl::OnMergeSceneShowLoading);
}

// The way to a song begins: nothing may lie over it, and what waited here isn't wanted any more.
void PopupViewCtrl::OnMergeSceneShowLoading(Message&) {
  // Names are forgotten first, so popups still loading stay closed when they arrive. CloseAll
  // itself doesn't call OnEmpty, so it doesn't start a waiting popup before the queue is cleared.
  SV_Root::Instance()->ForgetLoadingPopups();
  CloseAll();
  PresentQueue().clear();
}

void PopupViewCtrl::OnEmpty() {
  std::deque<SVHistory>& queue = PresentQueue();
  if (queue.empty()) return;
  // Copied and taken out first, as LoadPopup may put it back at the end of the same queue.
  const SVHistory next = queue.front();
  queue.pop_front();
  SV_Root::Instance()->LoadPopup(next.stateName, next.data, true);
}

// ---- The root

void SV_Root::OnCreated() {
  if (!object().parent()) KeepAcrossScenes(object());
  inputEvents().key.Add(this, &SV_Root::OnKey);
  LowMemory().Add(this, &SV_Root::OnLowMemory);
  if (const Ref<Template> layers = LoadResource<Template>("templates/ViewStack"))
    Instantiate(*layers, &object());
  canvas = object().GetInChildren<Canvas>(true);
  camera = object().GetInChildren<Camera>(true);
}

void SV_Root::AddLayer(SVManager& layer) {
  // The first layer of a type keeps its place and a second is destroyed; a slot whose layer has
  // gone is empty again and can be filled.
  Ref<SVManager>& known = DictManager[layer.typeView];
  if (!known) {
    known = layer;
  } else if (known != &layer) {
    LogError(layer.Path() + " chi co the co 1 he thong PopupView");
    Destroy(layer.object());
  }
}

SVManager* SV_Root::Layer(TypeView type) const {
  const auto found = DictManager.find(type);
  return found == DictManager.end() ? nullptr : found->second.Get();
}
SVView* SV_Root::TopView(TypeView type) const {
  const SVManager* const layer = Layer(type);
  return layer ? layer->TopView() : nullptr;
}
std::string SV_Root::TopName(TypeView type) const {
  const SVManager* const layer = Layer(type);
  return layer && !layer->svview_stack.empty() ? layer->svview_stack.back().stateName : "";
}

std::vector<uint64_t> SV_Root::OpenPopups() const {
  std::vector<uint64_t> openings;
  if (const SVManager* const popups = Layer(TypeView::POPUP)) {
    for (const SVHistory& popup : popups->svview_stack) openings.push_back(popup.opening);
  }
  return openings;
}

// ---- Opening

void SV_Root::LoadPopup(const std::string& popupName, const Any& data, bool queueable) {
  if (queueable && (HavePopup() || LoadingPopup())) {
    std::deque<SVHistory>& queue = Layer(TypeView::POPUP)->PresentQueue();
    const bool waits = std::any_of(queue.begin(), queue.end(),
                                   [&](const SVHistory& other) { return other.stateName == popupName; });
    // A popup that waits, is the current one or is loading isn't queued a second time, and the new
    // request's data is dropped with it.
    if (!waits && CurrentPopup() != popupName && !loadingPopups_.contains(popupName))
      queue.push_back({popupName, data});
    return;
  }
  // Noted before loading, because a view the layer already has can be shown within this call, and
  // show would take a missing name for a cancelled popup.
  loadingPopups_.insert(popupName);
  Load(popupName, TypeView::POPUP, data);
}
void SV_Root::LoadScreen(const std::string& screenName, const Any& data) {
  Load(screenName, TypeView::SCREEN, data);
}
void SV_Root::LoadOverlay(const std::string& screenName, const Any& data) {
  Load(screenName, TypeView::OVERLAY, data);
}

void SV_Root::Load(const std::string& name, TypeView type, const Any& data) {
  const bool isPopup = type == TypeView::POPUP;
  const auto show = [this, name, type, data, isPopup](SVView& view) {
    // All popups may have been closed meanwhile.
    if (isPopup && !loadingPopups_.erase(name)) return view.object().SetActive(false);
    Orvane::Utils::AnalyticsHelper::Instance().LogOpenScene(name);
    view.svManager->Open(view, data);
    if (isPopup) OnPopupLoaded(name);
    if (type == TypeView::SCREEN) OnSceneLoaded(name);
  };
  const auto fail = [this, name, isPopup](const std::string& error) {
    LogError("Get view error " + error);
    // With no popup open, none will close and call OnEmpty, so the next waiting one is brought up
    // here.
    if (isPopup && loadingPopups_.erase(name) && !HavePopup()) Layer(TypeView::POPUP)->OnEmpty();
  };
  GetView(name, type, show, fail);
}

void SV_Root::GetView(const std::string& viewName, TypeView type, ViewCallback getComplete,
                      ErrorCallback getError) {
  SVManager* const layer = Layer(type);
  if (!layer) return getError ? getError(viewName + ": there is no such layer") : void();
  SVView* const known = layer->GetView(viewName);
  if (known && !known->InstantNewWhenGet()) return getComplete(*known);
  if (known) layer->DestroyView(*known);
  // While a name is loading, a second request only logs: its callbacks aren't called.
  if (!loadingViews_.insert(viewName).second) return LogInfo("view: " + viewName + " is loading!");

  const auto make = [=, this](Ref<Template> original) {
    // Cleared before the callbacks, which may ask for the same view again.
    loadingViews_.erase(viewName);
    SVView* view = nullptr;
    if (original) {
      SceneObject& made = dovik::ExtendedGameObject::Instantiate(original->root(), &layer->object());
      made.SetName(viewName);
      view = made.Get<SVView>();
      if (!view) Destroy(made);
    }
    if (view) {
      // Has to come before getComplete: it sets svManager, through which Load opens the view.
      layer->AddView(*view);
      getComplete(*view);
    } else if (getError) {
      getError(viewName + (original ? ": the template has no view" : ": there is no such template"));
    }
    loadingPopups_.erase(viewName);
  };
  LoadResourceLater<Template>(InfoPrefabs::path + viewName, make, *this);
}

// ---- Closing

void SV_Root::Close() {
  if (SVView* view = top()) view->OnClose();
}
void SV_Root::OnKeyBack() {
  if (SVView* view = top() ? top() : currentScreenView()) view->OnKeyBack();
}
void SV_Root::CloseAllView(TypeView type) {
  if (type == TypeView::POPUP) ForgetLoadingPopups();
  if (SVManager* layer = Layer(type)) layer->CloseAll();
}

// ---- Memory

void SV_Root::OnLowMemory() {
  if (HoldsField(Cantrels::SceneManager::Instance()->CurrentScene())) return;
  const double now = Time().RealTime();
  // The first call has no earlier time and goes through. A call that comes too soon leaves
  // timeInterval_ as it was, so repeated calls don't push the next release further away.
  if (timeInterval_ && !HasCome(*timeInterval_ + TIME_INTERVAL_LIMIT, now)) return;
  timeInterval_ = now;
  ReleaseUnused();
}

void SV_Root::OnKey(std::string_view key) {
  // With bDevMode set, R takes the same way as a low memory signal, time limit included.
  if (key != "R") return;
  const GameSettingInitial* const build = FindOfType<GameSettingInitial>();
  if (build && build->bDevMode) OnLowMemory();
}

}  // namespace quillet::sv2
