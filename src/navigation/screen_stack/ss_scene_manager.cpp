/*
 * Opens and closes the scenes that serve as screens, added screens and popups, one request after
 * the other. Calls such as Screen, PopUp and Close start a routine that waits for its turn and
 * takes m_IsBusy; the work then runs through CmOpen or CmClose, whose end frees the flag for the
 * next in line. A request that stops early has to free it too, or the queue stands still. Each
 * main screen has its own stack in m_DictScreen, m_CurrentStackScreen is the one in use, and
 * m_StackPopUp lies above it.
 */
#include "navigation/screen_stack/ss_scene_manager.h"

#include "engine/data/describe.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "navigation/navigation_questions.h"
#include "navigation/screen_stack/ss_application.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE_ENUM(UIType) {
  value("uGUI", UIType::uGUI);
  value("nGUI", UIType::nGUI);
}
DESCRIBE(SSSceneManager) {
  using Manager = SSSceneManager;
  field("m_UIType", &Manager::m_UIType);
  field("m_LoadingSceneName", &Manager::m_LoadingSceneName);
  field("m_FirstSceneName", &Manager::m_FirstSceneName);
  field("m_HomeSceneName", &Manager::m_HomeSceneName);
  field("m_DefaultShieldColor", &Manager::m_DefaultShieldColor);
  field("m_SceneDistance", &Manager::m_SceneDistance);
  field("DEPTH_DISTANCE", &Manager::DEPTH_DISTANCE);
  field("SHIELD_TOP_INDEX", &Manager::SHIELD_TOP_INDEX);
  field("m_IsLoadAsync", &Manager::m_IsLoadAsync);
  field("m_ClearOnLoad", &Manager::m_ClearOnLoad);
  field("m_IsAllAdditive", &Manager::m_IsAllAdditive);
  field("m_NotAdditiveSceneList", &Manager::m_NotAdditiveSceneList);
  field("m_DontDestroySceneList", &Manager::m_DontDestroySceneList);
}

namespace {

struct Present {
  Ref<SSSceneManager> manager;
};

bool Contains(const std::vector<std::string>& names, const std::string& name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}

// What a screen or a caller does in a call of ours never stops the navigation.
template <class Action>
void Guard(const std::string& place, Action action) {
  // An exception from a hook or callback would otherwise skip the steps after it, such as giving
  // back the turn.
  try {
    action();
  } catch (...) {
    LogCurrentException(place);
  }
}
// An empty callback is skipped, so callers may leave theirs out.
void Run(const NoParamCallback& callback) {
  if (callback) Guard("navigation callback", callback);
}
template <class Hook>
void Tell(const Ref<SSController>& controller, const char* name, Hook hook) {
  if (controller) Guard(controller->Path() + "." + name, [&] { hook(*controller); });
}
void TellFocus(const Ref<SSController>& controller, bool isFocus) {
  Tell(controller, "OnFocus", [isFocus](SSController& c) { c.OnFocus(isFocus); });
}

constexpr const char* kStacked = "This screen was added to stack!";

}  // namespace

// Null until a manager has been created in this run.
Ref<SSSceneManager> SSSceneManager::Instance() {
  return PerRun<Present>().manager;
}

// ---- At launch

void SSSceneManager::OnCreated() {
  if (Instance()) return Destroy(object());  // the main scene was loaded once more
  PerRun<Present>().manager = this;
  m_Scenes = SceneObject::Make("Scenes", &object());
  m_Shields = SceneObject::Make("Shields", &object());
  // The loaded scenes hang below this object, so keeping it also keeps them when another scene
  // replaces the loaded ones.
  KeepAcrossScenes(object());
  inputEvents().back.Add(this, &SSSceneManager::OnBack);
  CreateLoadingsThenLoadFirstScene();
}

void SSSceneManager::CreateLoadingsThenLoadFirstScene() {
  // The first screen waits for the overlay, so that it can already show a loading state. If there
  // is none, or its load fails, the first screen opens all the same.
  if (m_LoadingSceneName.empty() || m_LoadingTop) return OnFirstSceneLoad();
  SSApplication::LoadLevel(
      m_LoadingSceneName, m_IsLoadAsync, true,
      [this](SSRoot& root) {
        CreateLoadingTop(root);
        OnFirstSceneLoad();
      },
      [this] { OnFirstSceneLoad(); });
}

void SSSceneManager::OnFirstSceneLoad() {
  if (!m_FirstSceneName.empty()) Screen(m_FirstSceneName);
}

void SSSceneManager::Quit() {
  LogInfo("Quit: Please override this");
}

void SSSceneManager::GoHome() {
  // Home counts as reached when it is on top of the current stack; from there, or without a home,
  // going home means quitting.
  const bool isHome = !m_CurrentStackScreen->empty() && m_CurrentStackScreen->back() == m_HomeSceneName;
  if (m_HomeSceneName.empty() || isHome) return Quit();
  OpenScreen({.name = m_HomeSceneName});
}

// ---- One after the other

Routine SSSceneManager::WaitForTurn(bool goesFirst) {
  // The number marks this waiter's place in the queue. If 4 and 5 wait, 4 goes at the first end of
  // a frame that finds m_IsBusy clear, and 5 stays until the work of 4 has freed the flag again.
  const int turn = ++lastTurn_;
  goesFirst ? turns_.push_front(turn) : turns_.push_back(turn);
  while (m_IsBusy || turns_.front() != turn) co_await EndOfFrame();
  turns_.pop_front();
  m_IsBusy = true;
}

// A popup that was asked for again while it shows waits for its closing, and holds everybody else up: the
// next close goes ahead.
Routine SSSceneManager::WaitForCloseTurn() {
  const int turn = ++lastTurn_;
  turns_.push_back(turn);
  while (!m_CanClose && (m_IsBusy || turns_.front() != turn)) co_await EndOfFrame();
  // Erased by value, since a close let through by m_CanClose may stand anywhere in the queue.
  std::erase(turns_, turn);
  // Used up here, so that one permission lets one close go ahead.
  m_CanClose = false;
  m_IsBusy = true;
}

void SSSceneManager::Screen(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
                            SSCallBackDelegate onDeactive) {
  StartRoutine(IEScreen({sceneName, std::move(data), std::move(onActive), std::move(onDeactive)}));
}
Routine SSSceneManager::IEScreen(Opening opening) {
  co_await WaitForTurn();
  OpenScreen(std::move(opening));
}

void SSSceneManager::AddScreen(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
                               SSCallBackDelegate onDeactive) {
  StartRoutine(IEAddScreen({sceneName, std::move(data), std::move(onActive), std::move(onDeactive)}));
}
Routine SSSceneManager::IEAddScreen(Opening opening) {
  co_await WaitForTurn();
  OpenScreenAdd(std::move(opening));
}

void SSSceneManager::PopUp(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
                           SSCallBackDelegate onDeactive) {
  StartRoutine(IEPopUp({sceneName, std::move(data), std::move(onActive), std::move(onDeactive)}, false));
}
void SSSceneManager::PopUpNoShield(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
                                   SSCallBackDelegate onDeactive) {
  StartRoutine(IEPopUp({sceneName, std::move(data), std::move(onActive), std::move(onDeactive)}, true));
}
Routine SSSceneManager::IEPopUp(Opening opening, bool noShield) {
  co_await WaitForTurn();
  // This waits just for a popup that is on top. One further down goes on to OpenPopUp, which
  // refuses it.
  while (IsSceneActive(opening.name) && !m_StackPopUp.empty() && m_StackPopUp.back() == opening.name) {
    m_CanClose = true;
    while (IsSceneActive(opening.name)) co_await EndOfFrame();
    // Its close has freed the way for everybody, unless it went without one.
    if (!std::exchange(m_CanClose, false)) co_await WaitForTurn(true);
  }
  OpenPopUp(std::move(opening), noShield);
}

// The data given here is dropped; LoadMenu2 passes it on to OnSet.
void SSSceneManager::LoadMenu(const std::string& sceneName, Any, SSCallBackDelegate onActive,
                              SSCallBackDelegate onDeactive) {
  LoadMenu2(sceneName, {}, std::move(onActive), std::move(onDeactive));
}
void SSSceneManager::LoadMenu2(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
                               SSCallBackDelegate onDeactive) {
  StartRoutine(IELoadMenu({sceneName, std::move(data), std::move(onActive), std::move(onDeactive)}));
}
Routine SSSceneManager::IELoadMenu(Opening opening) {
  co_await EndOfFrame();
  const std::string name = opening.name;
  opening.position = -1;
  // Below the popups: with a DEPTH_DISTANCE of 10 the menu's canvases start at 9, and the first
  // shield lies at 10.
  opening.layer = 0.8f;
  opening.immediate = true;
  // The root can be found by name here, because Load and LoadOrActive have it on record before
  // they call onLoaded.
  opening.onLoaded = [this, name] { m_Menu = GetRoot(name)->object(); };
  opening.onFailed = [this, name] { onScreenFailed(name); };
  CmOpen(std::move(opening));
}

void SSSceneManager::Close(bool immediate, NoParamCallback callback) {
  StartRoutine(IEClose(immediate, std::move(callback)));
}
Routine SSSceneManager::IEClose(bool immediate, NoParamCallback callback) {
  co_await WaitForCloseTurn();
  CloseAny(immediate, std::move(callback));
}

void SSSceneManager::ClosePopupWithName(const std::string& name, bool immediate, NoParamCallback callback) {
  StartRoutine(IEClosePopupWithName(name, immediate, std::move(callback)));
}
Routine SSSceneManager::IEClosePopupWithName(std::string name, bool immediate, NoParamCallback callback) {
  co_await WaitForCloseTurn();
  ClosePopUpName(name, immediate, std::move(callback));
}

void SSSceneManager::BackToScreen() {
  StartRoutine(IEBackScreen());
}
Routine SSSceneManager::IEBackScreen() {
  co_await WaitForTurn();
  CloseAllPopUp();
  // CloseAllPopUp may leave the flag clear, and this turn isn't over yet.
  m_IsBusy = true;
  // A single added screen leaves with its motion, and CmClose frees the turn at its end. From a
  // stack of four, three screens go at once without a motion.
  if (m_CurrentStackScreen->size() == 2) {
    CloseAny(false, {});
    co_return;
  }
  while (m_CurrentStackScreen->size() > 1) CloseScreen(true, {});
  m_IsBusy = false;
}

// ---- Screens

bool SSSceneManager::CanOpenScreen(const std::string& name) {
  // With the current stack A, B and another one C, D: asking for A goes back to it, C may be
  // opened, and B or D is refused, because an added screen can't be a main screen too. A name in
  // no stack may be opened.
  for (const auto& [bottom, stack] : m_DictScreen) {
    if (!Contains(*stack, name)) continue;
    if (stack->front() != name) {
      LogWarning(kStacked);
      onScreenFailed(name);
      return false;
    }
    if (stack != m_CurrentStackScreen) continue;
    // This only queues the way back; OpenScreen frees the flag right after, which lets it start.
    if (stack->size() > 1) BackToScreen();
    return false;
  }
  return true;
}

void SSSceneManager::OpenScreen(Opening opening) {
  const std::string name = opening.name;
  if (!CanOpenScreen(name)) {
    m_IsBusy = false;
    return;
  }
  std::shared_ptr<SceneStack>& stack = m_DictScreen[name];
  if (!stack) stack = std::make_shared<SceneStack>();
  // The same one where the present screen went by itself.
  const std::shared_ptr<SceneStack> previous =
      stack == m_CurrentStackScreen ? std::make_shared<SceneStack>() : m_CurrentStackScreen;
  // Without its main screen there is no way back to the others.
  if (!stack->empty() && stack->front() != name) {
    // DestroyRoot takes names out of the stacks through Forget, so the loop needs a copy.
    for (const std::string& left : SceneStack(*stack)) DestroyRoot(left);
    stack->clear();
  }
  m_CurrentStackScreen = stack;
  const bool isNew = stack->empty();
  if (isNew) stack->push_back(name);
  onScreenStartChange(name);
  // With m_ClearOnLoad the old screen goes before the new one loads; otherwise it stays until the
  // new one is in place.
  if (m_ClearOnLoad) HideAll(*previous);

  const auto show = [this, opening = std::move(opening), previous, isNew] {
    if (isNew) return ShowScreen(opening, previous);
    if (!m_ClearOnLoad) HideAll(*previous);
    // A stack that was kept may have added screens on it, and then its top comes back. The
    // caller's onActive and data are meant for the screen asked for and are not given to another
    // one.
    const std::string top = m_CurrentStackScreen->back();
    const Ref<SSController> controller = GetController(top);
    const bool isItself = controller && top == opening.name;
    if (isItself) controller->OnActive = opening.onActive;
    if (SSRoot* root = GetRoot(top)) ActiveAScene(*root);
    // One that was kept has its data; only new ones change it.
    if (isItself && !opening.data.IsEmpty())
      Tell(controller, "OnSet", [&](SSController& c) { c.OnSet(opening.data); });
    TellFocus(controller, true);
    Tell(controller, "OnShow", [](SSController& c) { c.OnShow(); });
    onSceneFocus(top);
    // Its own music is passed as the current one, so a screen with SAME goes on with what it had.
    if (controller) PlayOpeningBgm(*controller, controller->CurrentBgm);
    m_IsBusy = false;
  };
  // An empty scene in place of all others takes away what isn't kept. All our scenes stand below this object.
  const std::vector<engine::Scene*> scenes = LoadedScenes();
  // If no loaded scene has a root left, there is nothing to take away and the empty scene isn't
  // needed.
  if (std::ranges::all_of(scenes, [](const engine::Scene* scene) { return scene->roots().empty(); }))
    return show();
  // The same function serves both outcomes: a failure here must not keep the screen from opening.
  SSApplication::LoadLevel(
      "SSEmpty", false, false, [show](SSRoot&) { show(); }, show);
}

void SSSceneManager::ShowScreen(Opening opening, std::shared_ptr<SceneStack> previous) {
  opening.immediate = true;
  opening.onAnimEnded = [this, previous] {
    if (!m_ClearOnLoad) HideAll(*previous);
  };
  // Undoes what OpenScreen did before the load: the new stack goes and the previous one is current
  // again.
  opening.onFailed = [this, previous, name = opening.name] {
    m_DictScreen.erase(name);
    m_CurrentStackScreen = previous;
    // Without m_ClearOnLoad the previous screen was never hidden, so there is nothing to bring
    // back.
    if (m_ClearOnLoad && !previous->empty()) {
      if (SSRoot* root = GetRoot(previous->back())) ActiveAScene(*root);
      GiveFocusBack(previous->back());
    }
    onScreenFailed(name);
  };
  CmOpen(std::move(opening));
}

void SSSceneManager::HideAll(SceneStack& stack) {
  CloseAllPopUp();
  if (stack.empty()) return;
  // Closing the top is enough, since the screens below it were deactivated when they were covered.
  // It is kept from being destroyed here, because the main screen decides for the whole stack in
  // the next lines.
  CmClose(stack.back(), true, {}, true);
  if (stack.empty() || !IsDestroyedOnClose(stack.front())) return;
  for (const std::string& name : SceneStack(stack)) DestroyRoot(name);
  stack.clear();
}

void SSSceneManager::Reset(Any data, SSCallBackDelegate onActive, SSCallBackDelegate onDeactive) {
  CloseAllPopUp();
  const std::string bottom = DestroyCurrentStack();
  // An empty stack has no main screen to open again, and the callbacks are dropped.
  if (!bottom.empty()) Screen(bottom, std::move(data), std::move(onActive), std::move(onDeactive));
}

void SSSceneManager::OpenScreenAdd(Opening opening) {
  const std::string name = opening.name;
  // A screen can stand in one stack at a time and needs a main screen below it. A refusal gives
  // the turn back.
  const char* const refusal = IsSceneInAnyStack(name) ? kStacked
                              : m_CurrentStackScreen->empty()
                                  ? "Main screen is not exist, can't add this screen above!"
                                  : nullptr;
  if (refusal) {
    LogWarning(refusal);
    m_IsBusy = false;
    return;
  }
  const int count = int(m_CurrentStackScreen->size());
  const std::string below = m_CurrentStackScreen->back();
  if (SSController* controller = GetController(below)) opening.curBgm = controller->CurrentBgm;
  opening.position = -2 - count;
  // Each further added screen lies one step higher. With a DEPTH_DISTANCE of 10, the first has
  // layer 0.4 and base 4, the second 0.5 and base 5.
  opening.layer = float(count) / float(DEPTH_DISTANCE) + 0.3f;
  // The screen below keeps its focus and stays in place until the new one has been loaded, so a
  // failed load leaves it untouched.
  opening.onLoaded = [this, below] {
    TellFocus(GetController(below), false);
    // Kept so that CloseScreen can stop it; its callback would otherwise deactivate the screen
    // that has just come back.
    covering_ =
        StartRoutine(IEPlayAnimation(below, AnimType::HIDE_BACK, [this, below] { DeactiveAScene(below); }));
  };
  opening.onAnimEnded = [this, name] {
    // The scene may be gone by the end of its motion, and then it must not get onto the stack.
    SSController* const controller = GetController(name);
    if (!controller) return;
    controller->IsCache = true;
    m_CurrentStackScreen->push_back(name);
  };
  CmOpen(std::move(opening));
}

void SSSceneManager::CloseScreen(bool immediate, NoParamCallback callback) {
  // Needs at least two screens, as there must be one to go back to; CloseAny and IEBackScreen test
  // for that.
  const std::string closing = m_CurrentStackScreen->back();
  m_CurrentStackScreen->pop_back();
  const std::string back = m_CurrentStackScreen->back();
  StopRoutine(covering_);  // it may still be moving away
  CmClose(closing, immediate, std::move(callback));
  if (SSRoot* root = GetRoot(back)) ActiveAScene(*root);
  StartRoutine(IEPlayAnimation(back, immediate ? AnimType::NO_ANIM : AnimType::SHOW_BACK, [this, back] {
    // Something else may have been opened in the meantime, and then the focus belongs there.
    if (Top() == back) GiveFocusBack(back);
  }));
}

// ---- Popups

void SSSceneManager::OpenPopUp(Opening opening, bool noShield) {
  const std::string name = opening.name;
  // A scene that is active without being on the popup stack, such as a screen, can't be a popup at
  // the same time.
  if (Contains(m_StackPopUp, name) || IsSceneActive(name)) {
    LogError("This popup was added to stack!");
    LogError("Can't open popup: " + name);
    m_IsBusy = false;
    onPopupFailed(name);
    return;
  }
  const int count = M_StackPopUp();
  const std::string below = Top();
  ShieldOn(below.empty() ? 0 : count);
  // Has to come before the push: ShieldOff spares one shield for each popup on the stack and would
  // then spare this one.
  if (noShield) ShieldOff();
  // Pushed before the load, so that it can be closed while it is still loading; LoadOrActive then
  // finds the name missing and drops the scene.
  m_StackPopUp.push_back(name);
  if (SSController* controller = GetController(below)) opening.curBgm = controller->CurrentBgm;
  opening.isPopUp = true;
  opening.position = count + 1;
  opening.layer = float(count + 1);
  opening.onAnimEnded = [this, name, below] {
    // If the popup was closed while it came in, the close gives the focus back, and this must not
    // take it away again.
    if (Contains(m_StackPopUp, name)) TellFocus(GetController(below), false);
  };
  opening.onFailed = [this, name] {
    // The name went onto the stack before the load, so a failure has to take it off before
    // ShieldOff counts the popups.
    std::erase(m_StackPopUp, name);
    ShieldOff();
    onPopupFailed(name);
  };
  CmOpen(std::move(opening));
}

void SSSceneManager::ClosePopUp(bool immediate, NoParamCallback callback) {
  // The name is copied because ClosePopUpName erases it from the very stack the reference would
  // point into.
  ClosePopUpName(std::string(m_StackPopUp.back()), immediate, std::move(callback));
}

void SSSceneManager::ClosePopUpName(const std::string& name, bool immediate, NoParamCallback callback) {
  // It may have been closed while this request waited. The turn goes back, and the callback is not
  // run.
  if (!Contains(m_StackPopUp, name)) {
    m_IsBusy = false;
    return;
  }
  std::erase(m_StackPopUp, name);
  // Read after the erase, so it names what is on top from now on: the next popup, or else the
  // current screen.
  const std::string back = Top();
  CmClose(name, immediate, [this, back, callback = std::move(callback)] {
    ShieldOff();
    if (!back.empty()) GiveFocusBack(back);
    Run(callback);
  });
}

// Whatever else is under way goes on, and keeps its turn.
void SSSceneManager::CloseAllPopUp() {
  // Each close below clears m_IsBusy at its end, so the state is noted first. With m_CanClose set,
  // the turn belongs to a popup waiting for its own closing, which this loop brings about, so it
  // doesn't count as under way.
  const bool isUnderWay = m_IsBusy && !m_CanClose;
  m_CanClose = false;
  while (!m_StackPopUp.empty()) ClosePopUp(true, {});
  m_IsBusy = isUnderWay;
}
void SSSceneManager::CloseAllPopupok() {
  CloseAllPopUp();
}

// Popups go first, then added screens. The main screen is never closed here: the turn is given
// back and the callback isn't run.
void SSSceneManager::CloseAny(bool immediate, NoParamCallback callback) {
  if (!m_StackPopUp.empty()) return ClosePopUp(immediate, std::move(callback));
  if (m_CurrentStackScreen->size() > 1) return CloseScreen(immediate, std::move(callback));
  m_IsBusy = false;
}

// ---- What every opening and closing does

void SSSceneManager::CmOpen(Opening opening) {
  // Keeps touches away until the opening has ended or failed; both ways out hide it once.
  ShowEmptyShield();
  // The functions below outlive this call, so they share one unchanging copy of the opening.
  const auto o = std::make_shared<const Opening>(std::move(opening));
  const auto ended = [this, o] {
    // It may have been closed while it came in.
    if (IsSceneActive(o->name)) {
      const Ref<SSController> controller = GetController(o->name);
      TellFocus(controller, true);
      Tell(controller, "OnShow", [](SSController& c) { c.OnShow(); });
      onSceneFocus(o->name);
      if (controller) PlayOpeningBgm(*controller, o->curBgm);
    }
    HideEmptyShield();
    // Runs before the turn is given back, so the next request already sees its changes, such as
    // the name that OpenScreenAdd pushes.
    Run(o->onAnimEnded);
    m_IsBusy = false;
  };
  const auto loaded = [this, o, ended](SSRoot& root) {
    Run(o->onLoaded);
    const Ref<SSController> controller = GetController(o->name);
    SetCameras(o->name, o->layer);
    SetPosition(root, o->position);
    SetCanvases(root, o->layer, controller && controller->shouldChangeCanvasOrder);
    // The data arrives once the scene has its place and before its motion starts, so the screen
    // can fill itself before it is seen.
    Tell(controller, "OnSet", [&](SSController& c) { c.OnSet(o->data); });
    StartRoutine(IEPlayAnimation(o->name, o->immediate ? AnimType::NO_ANIM : AnimType::SHOW, ended));
  };
  LoadOrActive(*o, loaded, [this, o] {
    // Shield and turn are given back before the caller hears of the failure.
    HideEmptyShield();
    m_IsBusy = false;
    Run(o->onFailed);
  });
}

void SSSceneManager::CmClose(const std::string& name, bool immediate, NoParamCallback onAnimEnded,
                             bool forceDontDestroy) {
  ShowEmptyShield();
  const Ref<SSController> controller = GetController(name);
  // Focus and OnHide are told at the start of the motion, while the scene can still be seen;
  // deactivating waits for its end.
  TellFocus(controller, false);
  Tell(controller, "OnHide", [](SSController& c) { c.OnHide(); });
  const auto ended = [this, name, forceDontDestroy, onAnimEnded = std::move(onAnimEnded)] {
    // Comes before the destruction, because it finds the controller by name to call OnDeactive,
    // and DestroyRoot removes that name.
    DeactiveAScene(name);
    if (!forceDontDestroy && IsDestroyedOnClose(name)) DestroyRoot(name);
    HideEmptyShield();
    Run(onAnimEnded);
    m_IsBusy = false;
  };
  StartRoutine(IEPlayAnimation(name, immediate ? AnimType::NO_ANIM : AnimType::HIDE, ended));
}

void SSSceneManager::LoadOrActive(const Opening& opening, Loaded onLoaded, NoParamCallback onFailed) {
  const auto activate = [this, onActive = opening.onActive, onDeactive = opening.onDeactive](SSRoot& root) {
    if (SSController* controller = GetController(root.object().name())) {
      // Each opening replaces both delegates, so those of an earlier opening can't run for this
      // one.
      controller->OnActive = onActive;
      controller->OnDeactive = onDeactive;
    }
    ActiveAScene(root);
  };
  // A cached or preloaded scene takes this way, without another load and without another
  // OnSceneLoad.
  if (SSRoot* root = GetRoot(opening.name)) {
    activate(*root);
    return onLoaded(*root);
  }
  // Set before the load, because LoadLevel runs its progress routine on this manager.
  SSApplication::sceneManager() = this;
  Load(
      opening.name,
      [this, activate, isPopUp = opening.isPopUp, onLoaded = std::move(onLoaded)](SSRoot& root) {
        if (const std::string name = root.object().name(); isPopUp && !Contains(m_StackPopUp, name)) {
          // Closed before it came.
          Forget(name);
          Destroy(root.object());
          // Neither onLoaded nor onFailed will run now, so the shield and the turn taken for this
          // opening are given back here.
          HideEmptyShield();
          m_IsBusy = false;
          return;
        }
        activate(root);
        OnSceneLoad(root);
        onLoaded(root);
      },
      std::move(onFailed));
}

void SSSceneManager::Load(const std::string& name, Loaded onLoaded, NoParamCallback onFailed) {
  const auto take = [this, name, onLoaded = std::move(onLoaded), onFailed](SSRoot& root) {
    if (!root.object().GetInChildren<SSController>(true)) {
      LogError("Can't open " + name + ": it has no SSController");
      // The root isn't in m_DictAllScene yet, so OnRootDestroyed would pass it over and the name
      // would stay taken.
      SSApplication::OnUnloaded(name);
      Destroy(root.object());
      return Run(onFailed);
    }
    BringAnimationToVeryFar(root);
    // On record before onLoaded runs, since the code behind it finds the root and its controller
    // by name.
    m_DictAllScene[name] = root;
    root.object().SetParent(m_Scenes.Get());
    onLoaded(root);
  };
  // A scene replaces the loaded ones just when it is on the list and m_IsAllAdditive is off.
  const bool isAdditive = m_IsAllAdditive || !Contains(m_NotAdditiveSceneList, name);
  SSApplication::LoadLevel(name, m_IsLoadAsync, isAdditive, take, onFailed);
}

void SSSceneManager::PreLoadScene(const std::string& name) {
  if (GetRoot(name)) return;
  Load(name,
       [this](SSRoot& root) {
         // Stays inactive until it is opened; LoadOrActive then finds the root and needn't load
         // it.
         root.object().SetActive(false);
         OnSceneLoad(root);
       },
       {});
}

void SSSceneManager::ActiveAScene(SSRoot& root) {
  const Ref<SSController> controller = root.object().GetInChildren<SSController>(true);
  if (controller) {
    // Emptied before the call, so it runs once for each opening. It runs before the object becomes
    // active, and so before the screen's first frame.
    if (const SSCallBackDelegate onActive = std::exchange(controller->OnActive, nullptr))
      Tell(controller, "OnActive", onActive);
  }
  root.object().SetActive(true);
}

void SSSceneManager::DeactiveAScene(const std::string& name) {
  SSRoot* const root = GetRoot(name);
  // Scenes on this list also stay active when closed, and their OnDeactive is neither called nor
  // cleared.
  if (!root || Contains(m_DontDestroySceneList, name)) return;
  if (const Ref<SSController> controller = GetController(name)) {
    if (const SSCallBackDelegate onDeactive = std::exchange(controller->OnDeactive, nullptr))
      Tell(controller, "OnDeactive", onDeactive);
  }
  root->object().SetActive(false);
}

void SSSceneManager::GiveFocusBack(const std::string& name) {
  const Ref<SSController> controller = GetController(name);
  // The screen was there all along, so it gets its focus and its music back but no OnShow.
  TellFocus(controller, true);
  onSceneFocus(name);
  if (controller) PlayFocusBgm(*controller);
}

// ---- Music

void SSSceneManager::PlayOpeningBgm(SSController& controller, const std::string& curBgm) {
  // Global music takes the place of what the screens ask for, and CurrentBgm isn't updated
  // meanwhile.
  if (!m_GlobalBgm.empty()) return PlayBGM(m_GlobalBgm);
  if (controller.BgmType == Bgm::NONE || controller.BgmType == Bgm::CUSTOM) StopBGM();
  if (controller.BgmType == Bgm::NONE) return;
  // SAME takes over the music of the screen below, which OpenPopUp and OpenScreenAdd put into
  // curBgm. CUSTOM notes its name, but the next line doesn't start it.
  controller.CurrentBgm = controller.BgmType == Bgm::SAME ? std::string(curBgm) : controller.BgmName;
  if (controller.BgmType != Bgm::CUSTOM && !controller.CurrentBgm.empty()) PlayBGM(controller.CurrentBgm);
}

void SSSceneManager::PlayFocusBgm(SSController& controller) {
  // Global music is already playing and simply goes on.
  if (!m_GlobalBgm.empty()) return;
  if (controller.BgmType == Bgm::NONE) return StopBGM();
  if (!controller.CurrentBgm.empty()) PlayBGM(controller.CurrentBgm);
}

// ---- Questions

SSRoot* SSSceneManager::GetRoot(const std::string& name) const {
  // A name that isn't loaded gives null, and callers test for it.
  const auto found = m_DictAllScene.find(name);
  return found == m_DictAllScene.end() ? nullptr : found->second.Get();
}
SSController* SSSceneManager::GetController(const std::string& name) const {
  const SSRoot* const root = GetRoot(name);
  // Looks at inactive objects too, so a cached screen's controller is found before it is
  // activated.
  return root ? root->object().GetInChildren<SSController>(true) : nullptr;
}
bool SSSceneManager::IsSceneActive(const std::string& name) const {
  const SSRoot* const root = GetRoot(name);
  return root && root->object().IsActiveInHierarchy();
}
bool SSSceneManager::IsSceneInAnyStack(const std::string& name) const {
  // Looks through the stacks of all main screens, not just the current one; popups aren't part of
  // them.
  return std::any_of(m_DictScreen.begin(), m_DictScreen.end(),
                     [&](const auto& entry) { return Contains(*entry.second, name); });
}
std::string SSSceneManager::StackScreenBottom() const {
  return m_CurrentStackScreen->empty() ? "" : m_CurrentStackScreen->front();
}
std::string SSSceneManager::Top() const {
  // A popup comes before any screen. With neither, the name is empty.
  const SceneStack& stack = m_StackPopUp.empty() ? *m_CurrentStackScreen : m_StackPopUp;
  return stack.empty() ? "" : stack.back();
}
void SSSceneManager::ShowMenu() {
  if (m_Menu) m_Menu->SetActive(true);
}
void SSSceneManager::HideMenu() {
  if (m_Menu) m_Menu->SetActive(false);
}

// ---- The end of scenes

bool SSSceneManager::IsDestroyedOnClose(const std::string& name) const {
  const SSController* const controller = GetController(name);
  // A scene without a controller isn't kept, nor is one that replaces others when it loads,
  // whatever its IsCache says.
  return !controller || !controller->IsCache || (!m_IsAllAdditive && Contains(m_NotAdditiveSceneList, name));
}

void SSSceneManager::DestroyRoot(const std::string& name) {
  const Ref<SSRoot> root = GetRoot(name);
  if (!root || Contains(m_DontDestroySceneList, name)) return;
  // Told while the scene is still on record, so it can be found by name for the last time.
  OnSceneUnload(*root);
  // Comes before Destroy, so that OnRootDestroyed no longer finds this root and doesn't forget it
  // a second time.
  Forget(name);
  Destroy(root->object());
}

// From here on it counts as never loaded, whoever destroyed it.
void SSSceneManager::Forget(const std::string& name) {
  m_DictAllScene.erase(name);
  SSApplication::OnUnloaded(name);
  // The current stack needn't be in m_DictScreen: DestroyCurrentStack leaves a fresh one that
  // isn't.
  std::erase(*m_CurrentStackScreen, name);
  // A stack emptied here keeps its entry, and OpenScreen treats it as new.
  for (const auto& [bottom, stack] : m_DictScreen) std::erase(*stack, name);
  if (std::erase(m_StackPopUp, name)) ShieldOff();
}

void SSSceneManager::OnRootDestroyed(SSRoot& root) {
  // Compared by address: another root with the same name must not remove the one on record.
  if (GetRoot(root.object().name()) == &root) Forget(root.object().name());
}

void SSSceneManager::DestroyScene(const std::string& name) {
  // Unlike DestroyScenesFrom, this also takes a popup or a screen of the current stack.
  DestroyRoot(name);
}

void SSSceneManager::DestroyScenesFrom(const std::string& name) {
  const char* const problem = !GetRoot(name)                 ? "No exist scene to destroy: "
                              : Contains(m_StackPopUp, name) ? "This pop up is active now: "
                              : Contains(*m_CurrentStackScreen, name)
                                  ? "Can't destroy this scene. It's in an active stack: "
                                  : nullptr;
  if (problem) return LogWarning(problem + name);
  for (const auto& [bottom, stack] : m_DictScreen) {
    const auto from = std::find(stack->begin(), stack->end(), name);
    if (from == stack->end()) continue;
    // The names are copied and the stack is cut first, because DestroyRoot changes it. From A, B,
    // C, starting at B, the stack keeps A, then C is destroyed and B after it.
    const SceneStack above(from + 1, stack->end());
    stack->erase(from, stack->end());
    for (size_t i = above.size(); i-- > 0;) DestroyRoot(above[i]);
    break;
  }
  DestroyRoot(name);
}

void SSSceneManager::DestroyInactiveScenes(const std::vector<std::string>& exceptList) {
  // The names are collected first, since destroying changes both maps. Main screens come first and
  // take the screens above them along.
  std::vector<std::string> names;
  for (const auto& [key, stack] : m_DictScreen) {
    if (!stack->empty()) names.push_back(stack->front());
  }
  for (const auto& [name, root] : m_DictAllScene) names.push_back(name);
  for (const std::string& name : names) {
    // Many names are gone by the time their turn comes; the test spares a warning for each.
    if (GetRoot(name) && !Contains(exceptList, name)) DestroyScenesFrom(name);
  }
}

std::string SSSceneManager::DestroyCurrentStack() {
  // The stack in m_DictScreen is the same object, so it is emptied too. The loop then goes from
  // the top down over its own copy.
  const SceneStack old = std::exchange(*m_CurrentStackScreen, {});
  for (size_t i = old.size(); i-- > 0;) DestroyRoot(old[i]);
  // The new stack has no main screen and no entry until OpenScreen sets another one.
  m_CurrentStackScreen = std::make_shared<SceneStack>();
  return old.empty() ? "" : old.front();
}

std::string SSSceneManager::DestroyCurrentStackWithoutDestroyScene() {
  if (m_CurrentStackScreen->empty()) return "";
  const std::string top = m_CurrentStackScreen->back();
  // From the stack A, B the entry for A goes and B becomes the main screen of a stack of its own.
  // A stays loaded but stands in no stack.
  m_DictScreen.erase(StackScreenBottom());
  m_CurrentStackScreen = m_DictScreen[top] = std::make_shared<SceneStack>(SceneStack{top});
  return top;
}

// ---- The back key

void SSSceneManager::OnBack() {
  // The order decides who gets the key: the navigation's own handler, then the view stack, then
  // views that claim it while no popup is open, and last the top scene.
  if (AskedByNavigation().takesBack()) return;
  if (const auto views = SV_Root::Instance(); views && views->HavePopupOrScreen()) return views->OnKeyBack();
  if (m_StackPopUp.empty() && AskedByNavigation().viewsTakeBack()) return;
  const std::string top = Top();
  if (const Ref<SSController> controller = GetController(top))
    return Tell(controller, "OnKeyBack", [](SSController& c) { c.OnKeyBack(); });
  // A top scene without a controller can't decide for itself, so it is closed like any other.
  Close();
}
