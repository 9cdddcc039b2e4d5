// How scenes lie over each other, what keeps touches from those below, and how they come and go.

#include "engine/data/math.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/loading_scene.h"
#include "navigation/screen_stack/ss_scene_manager.h"

namespace {

// Where a scene waits until its transition places it.
constexpr float kVeryFar = 99999;

}  // namespace

// ---- Places

int SSSceneManager::Base(float layer) const {
  // Layers may be fractions, which lets the menu and added screens lie between the main screen and
  // the first popup. With a DEPTH_DISTANCE of 10, layer 0.8 starts at 8 and layer 1 at 10.
  return int(Round(float(DEPTH_DISTANCE) * layer));
}

void SSSceneManager::SetCameras(SSRoot& root, float layer) const {
  const SSController* const controller = root.object().GetInChildren<SSController>(true);
  if (!controller || !controller->shouldChangeCanvasOrder) return;
  std::vector<Ref<Camera>> cameras = root.m_Cameras;
  std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera; });
  // Sorting by the present depth keeps the cameras in their order among themselves, also when a
  // cached scene is placed again. From a base of 10, depths -1 and 5 become 11 and 12.
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->depth < b->depth; });
  int depth = Base(layer);
  for (const Ref<Camera>& camera : cameras) {
    // Above layer 0 no camera clears, or it would wipe out the scenes drawn below it. On layer 0
    // the authored flag counts again.
    camera->clears = layer == 0 && root.AllCameraClearFlags[camera.Get()];
    camera->depth = float(++depth);
  }
}

void SSSceneManager::SetCameras(const std::string& name, float layer) const {
  SSRoot* const root = GetRoot(name);
  if (!root) return;
  SetCameras(*root, layer);
  const SSController* const controller = GetController(name);
  // Comes after the numbering above, which would otherwise overwrite the forced depth.
  if (controller && controller->OverrideCamDepth.cam)
    controller->OverrideCamDepth.cam->depth = float(controller->OverrideCamDepth.depth);
}

void SSSceneManager::SetCanvases(SSRoot& root, float layer, bool shouldChangeCanvasOrder) const {
  if (!shouldChangeCanvasOrder) return;
  std::vector<Canvas*> canvases = root.object().GetAllInChildren<Canvas>(true);
  // As with the cameras, the old order decides the new one, and equal canvases keep the order in
  // which they were found.
  std::stable_sort(canvases.begin(), canvases.end(),
                   [](const Canvas* a, const Canvas* b) { return a->sortingOrder < b->sortingOrder; });
  int order = Base(layer);
  for (Canvas* canvas : canvases) canvas->sortingOrder = ++order;
}

void SSSceneManager::SetPosition(SSRoot& root, int position) const {
  const SSController* const controller = root.object().GetInChildren<SSController>(true);
  const Vec3 own = controller ? controller->DefaultPosition : Vec3();
  const float x = float(position * m_SceneDistance);
  // A DefaultPosition counts as given once it is longer than 1e-5. Just its y is used; x still
  // follows from the place in the stack, so scene 2 with a distance of 1000 stands at x 2000.
  if (own.Length() >= 1e-5f) {
    root.object().SetLocalPosition({x, own.y});
  } else if (m_UIType == UIType::uGUI) {
    root.object().SetLocalPosition({});
  } else {
    root.object().SetLocalPosition({x, float(m_SceneDistance)});
  }
}

// ---- Shields

Ref<SceneObject> SSSceneManager::CreateShield(int index) {
  const Ref<Template> pattern = LoadResource<Template>("templates/uGUIShield");
  if (!pattern) return {};
  SceneObject& shield = Instantiate(*pattern, m_Shields.Get());
  shield.SetName("Shield" + std::to_string(index));
  // Shield i takes the base of layer i + 1, and the canvases of a popup on that layer start one
  // higher. With a distance of 10, shield 0 has order 10 and its popup starts at 11.
  const int order = DEPTH_DISTANCE * (index + 1);
  if (Canvas* canvas = shield.GetInChildren<Canvas>(true)) canvas->sortingOrder = order;
  if (Camera* camera = shield.GetInChildren<Camera>(true)) camera->depth = float(order);
  return shield;
}

void SSSceneManager::SetShieldColor(const Ref<SceneObject>& shield, Colour colour) {
  Image* const image = shield ? shield->GetInChildren<Image>(true) : nullptr;
  if (image) image->colour = colour;
}

void SSSceneManager::ShieldOn(int index, Colour colour) {
  if (index < 0) return;
  // The list grows by one shield a call, and the new one is used even if the index asked for lay
  // further on.
  if (index >= int(m_ListShield.size())) {
    m_ListShield.push_back(CreateShield(index));
    index = int(m_ListShield.size()) - 1;
  }
  if (m_ListShield[size_t(index)]) m_ListShield[size_t(index)]->SetActive(true);
  SetShieldColor(m_ListShield[size_t(index)], colour);
}

void SSSceneManager::ShieldOff() {
  // Shield i belongs to popup i, so with one popup left shield 0 stays on and the rest go off.
  // They are kept for the next popup.
  for (size_t index = m_StackPopUp.size(); index < m_ListShield.size(); ++index) {
    if (m_ListShield[index]) m_ListShield[index]->SetActive(false);
  }
}

bool SSSceneManager::IsShieldActive(int index) const {
  return index >= 0 && index < int(m_ListShield.size()) && m_ListShield[size_t(index)] &&
         m_ListShield[size_t(index)]->IsActive();
}

void SSSceneManager::ShowEmptyShield() {
  // One index below the top shield, so the loading overlay still covers it.
  if (!m_ShieldEmpty) m_ShieldEmpty = CreateShield(SHIELD_TOP_INDEX - 2);
  SetShieldColor(m_ShieldEmpty, {0, 0, 0, 0});
  if (m_ShieldEmpty) m_ShieldEmpty->SetActive(true);
  // Openings and closings can overlap and share this one shield, so it is counted: each call needs
  // one HideEmptyShield, and the last of them switches it off.
  ++m_ShieldEmptyCount;
}

void SSSceneManager::HideEmptyShield() {
  if (--m_ShieldEmptyCount == 0 && m_ShieldEmpty) m_ShieldEmpty->SetActive(false);
}

void SSSceneManager::ShieldTopOn(float alpha) {
  // Index SHIELD_TOP_INDEX - 1 gives the base of the layer SHIELD_TOP_INDEX, on which the
  // overlay's canvases start one higher.
  if (!m_ShieldTop) m_ShieldTop = CreateShield(SHIELD_TOP_INDEX - 1);
  SetShieldColor(m_ShieldTop, m_DefaultShieldColor.WithAlpha(alpha));
  if (m_ShieldTop) m_ShieldTop->SetActive(true);
}

void SSSceneManager::ShieldTopOff() {
  if (m_ShieldTop) m_ShieldTop->SetActive(false);
}

// ---- The loading overlay

void SSSceneManager::CreateLoadingTop(SSRoot& root) {
  m_LoadingTop = root.object();
  // Below the manager's object it survives the change of scenes.
  root.object().SetParent(&object());
  SetPosition(root, SHIELD_TOP_INDEX);
  SetCameras(root, float(SHIELD_TOP_INDEX));
  SetCanvases(root, float(SHIELD_TOP_INDEX), true);
  root.object().SetActive(false);
}

void SSSceneManager::ShowLoading(float alpha, float timeOut, NoParamCallback callBack, float,
                                 bool isLockScene, std::string who) {
  // Without an overlay nothing is noted, and callBack is not called either.
  if (!m_LoadingTop) return;
  loandingShield = true;
  // A locked scene gets a shield that can't be seen but is there all the same.
  ShieldTopOn(isLockScene ? 0 : alpha);
  if (LoadingSceneState* look = m_LoadingTop->GetInChildren<LoadingSceneState>(true)) {
    isLockScene ? look->ShowLockScene() : look->ShowLoadingScene();
  }
  m_LoadingTop->SetActive(true);
  const int number = ++lastWait_;
  waits_.push_back({number, std::move(who), {}});
  // With a timeOut of 0 or less no timer runs, and the wait lasts until HideLoading ends it.
  if (timeOut > 0) waits_.back().end = StartRoutine(IEHideLoading(number, timeOut, std::move(callBack)));
}

Routine SSSceneManager::IEHideLoading(int number, float timeOut, NoParamCallback callBack) {
  co_await Seconds(timeOut);
  // Found by number, because several waits may have the same name in who.
  std::erase_if(waits_, [number](const Wait& wait) { return wait.number == number; });
  EndLoading();
  if (callBack) callBack();
}

void SSSceneManager::HideLoading(bool isForceHide, std::string_view who) {
  // Without force, one wait ends: the first with this name. A name that isn't waiting changes
  // nothing. With force, all of them end.
  const auto ended = std::ranges::find(waits_, who, &Wait::who);
  if (!isForceHide && ended == waits_.end()) return;
  const auto first = isForceHide ? waits_.begin() : ended, last = isForceHide ? waits_.end() : ended + 1;
  // A timer left running would still call its callback after the wait was ended by hand.
  for (auto wait = first; wait != last; ++wait) StopRoutine(wait->end);
  waits_.erase(first, last);
  EndLoading();
}

void SSSceneManager::EndLoading() {
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->blockBackBtn = false;
  loandingShield = false;
  // The overlay is shared, so it stays while another wait is left.
  if (!waits_.empty() || !m_LoadingTop) return;
  ShieldTopOff();
  m_LoadingTop->SetActive(false);
}

// ---- Transitions

Routine SSSceneManager::IEPlayAnimation(std::string sceneName, AnimType way, NoParamCallback callback) {
  const SSRoot* const root = GetRoot(sceneName);
  const Ref<SSMotion> motion = root ? root->object().GetInChildren<SSMotion>() : nullptr;
  // This way has no co_await before the callback; the motion's object just goes to its place at
  // once.
  if (motion && way == AnimType::NO_ANIM) MoveAnimTransformPosition(*motion, 0);
  if (motion && way != AnimType::NO_ANIM) {
    // The start pose has a frame to take effect before the motion begins.
    motion->Reset(way);
    co_await NextFrame();
    // The scene may have been destroyed during that frame. The callback below still has to run,
    // since callers give back their shield and their turn in it.
    if (motion) {
      const float time = motion->Duration(way);
      motion->Play(way);
      co_await Pause(time);
      co_await EndOfFrame();
    }
    OnAnimationFinish(sceneName);
  }
  callback();
}

Routine SSSceneManager::Pause(double time) {
  // Measured in real time, like the motions. The frame after the end lets a motion take its last
  // step before the callback goes on.
  const double end = Time().RealTime() + time;
  while (!HasCome(end, Time().RealTime())) co_await NextFrame();
  co_await NextFrame();
}

void SSSceneManager::MoveAnimTransformPosition(SSMotion& motion, float x) const {
  UiRect* const rect = motion.object().Get<UiRect>();
  // Without a rectangle, or under nGUI, the object itself is moved.
  if (rect && m_UIType == UIType::uGUI) {
    rect->position = {x, 0};
  } else {
    motion.object().SetLocalPosition({x, 0});
  }
}

void SSSceneManager::BringAnimationToVeryFar(SSRoot& root) const {
  // Newly loaded scenes are parked here, so an active one isn't seen before its transition places
  // it. A scene without a motion stays where it is.
  if (SSMotion* motion = root.object().GetInChildren<SSMotion>())
    MoveAnimTransformPosition(*motion, kVeryFar);
}
