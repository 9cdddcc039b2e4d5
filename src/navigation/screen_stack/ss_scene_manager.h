#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "game.h"
#include "navigation/screen_stack/ss_controller.h"
#include "navigation/screen_stack/ss_motion.h"
#include "navigation/screen_stack/ss_root.h"

enum class UIType : int32_t { uGUI = 0, nGUI = 1 };

using NoParamCallback = std::function<void()>;
using SceneStack = std::vector<std::string>;  // the top last

// Holds every scene that is a screen or popup, side by side below its own object: shown, or asleep until it
// is wanted again. A scene has one root, named like the scene, with an SSRoot, and an SSController there or
// below.
//
// Operations marked "queued" run one after the other; each waits until the one before has moved in or out.
// One that fails gives back what it took, so that the next one works.
//
// The game opens its screens through the facade, Cantrels::SceneManager.
class SSSceneManager : public Component {
 public:
  // ---- Settings

  UIType m_UIType = UIType::uGUI;
  std::string m_LoadingSceneName;  // holds the loading overlay
  std::string m_FirstSceneName;
  std::string m_HomeSceneName;
  Colour m_DefaultShieldColor{0, 0, 0, 0.25f};
  int m_SceneDistance = 10;
  int DEPTH_DISTANCE = 10;   // between the camera depths and canvas orders of two layers
  int SHIELD_TOP_INDEX = 9;  // the loading overlay's layer
  bool m_IsLoadAsync = false;
  bool m_ClearOnLoad = false;                       // hides the old screens before the new one is loaded
  bool m_IsAllAdditive = false;                     // else the next list counts
  std::vector<std::string> m_NotAdditiveSceneList;  // made anew each time
  std::vector<std::string> m_DontDestroySceneList;  // always shown, never destroyed

  // None until the main scene has come.
  static Ref<SSSceneManager> Instance();

  Event<const std::string&> onScreenStartChange;
  Event<const std::string&> onSceneFocus;
  // A screen (or the menu), or a popup, that could not be opened.
  Event<const std::string&> onScreenFailed, onPopupFailed;

  // ---- Opening and closing

  virtual void Screen(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                      SSCallBackDelegate onDeactive = {});  // queued
  virtual void Reset(Any data = {}, SSCallBackDelegate onActive = {}, SSCallBackDelegate onDeactive = {});
  virtual void AddScreen(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                         SSCallBackDelegate onDeactive = {});  // queued
  virtual void PopUp(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                     SSCallBackDelegate onDeactive = {});  // queued
  virtual void PopUpNoShield(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                             SSCallBackDelegate onDeactive = {});  // queued
  // The menu lies over all screens, and under popups.
  virtual void LoadMenu(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                        SSCallBackDelegate onDeactive = {});  // hands no data over
  virtual void LoadMenu2(const std::string& sceneName, Any data = {}, SSCallBackDelegate onActive = {},
                         SSCallBackDelegate onDeactive = {});
  virtual void Close(bool immediate = false, NoParamCallback callback = {});  // queued
  virtual void ClosePopupWithName(const std::string& name, bool immediate = false,
                                  NoParamCallback callback = {});  // queued
  virtual void GoHome();

  // ---- What a game's own manager may change

  void OnCreated() override;
  virtual void CreateLoadingsThenLoadFirstScene();
  virtual void Quit();
  virtual void PlayBGM(const std::string& /*bgmName*/) {}
  virtual void StopBGM() {}
  virtual void OnSceneLoad(SSRoot&) {}
  virtual void OnSceneUnload(SSRoot&) {}
  virtual void OnAnimationFinish(const std::string& /*sceneName*/) {}
  virtual void OnFirstSceneLoad();

  // ---- Questions

  int M_StackPopUp() const { return int(m_StackPopUp.size()); }
  bool M_IsBusy() const { return m_IsBusy; }
  SSRoot* GetRoot(const std::string& name) const;  // none when it isn't loaded
  SSController* GetController(const std::string& name) const;
  bool IsSceneActive(const std::string& name) const;
  bool IsSceneInAnyStack(const std::string& name) const;
  std::string StackScreenBottom() const;
  SceneObject* SceneRoot() const { return m_Scenes.Get(); }

  // ---- More

  void ShowMenu();
  void HideMenu();
  void SetGlobalBgm(const std::string& name) { m_GlobalBgm = name; }
  void ClearGlobalBgm() { m_GlobalBgm.clear(); }
  void CloseAllPopupok();  // at once
  void PreLoadScene(const std::string& name);
  void DestroyScene(const std::string& name);
  // With all that lies over it in its stack. What is shown is left alone.
  void DestroyScenesFrom(const std::string& name);
  void DestroyInactiveScenes(const std::vector<std::string>& exceptList = {});
  std::string DestroyCurrentStack();                     // answers its bottom
  std::string DestroyCurrentStackWithoutDestroyScene();  // answers its top, which stays
  void BackToScreen();                                   // queued; closes what lies over the main screen
  RoutineHandle UseCoroutine(Routine routine) { return StartRoutine(std::move(routine)); }
  void OnRootDestroyed(SSRoot& root);

  // ---- Layers

  void SetPosition(SSRoot& root, int position) const;
  void SetCameras(SSRoot& root, float layer) const;
  void SetCameras(const std::string& name, float layer) const;  // and the override
  void SetCanvases(SSRoot& root, float layer, bool shouldChangeCanvasOrder) const;

  // ---- Shields: they darken what lies below, and take its touches

  void ShieldOn(int index) { ShieldOn(index, m_DefaultShieldColor); }
  void ShieldOn(int index, Colour colour);
  void ShieldOff();  // that of the popup above the present top
  bool IsShieldActive(int index) const;
  void ShieldTopOn(float alpha);
  void ShieldTopOff();
  // Counted; it can't be seen.
  void ShowEmptyShield();
  void HideEmptyShield();

  // ---- The loading overlay

  // It stays while anybody waits. With a time-out a wait ends by itself and then calls `callBack`.
  void ShowLoading(float alpha = 0.5f, float timeOut = 0, NoParamCallback callBack = {}, float delay = 0,
                   bool isLockScene = false, std::string who = "");
  // Ends the longest wait of that one, if there is any; or all waits.
  void HideLoading(bool isForceHide = false, std::string_view who = "");
  bool GetIsLoadingShield() const { return loandingShield; }

  // ---- Transitions

  Routine IEPlayAnimation(std::string sceneName, AnimType way, NoParamCallback callback);
  static Routine Pause(double time);  // real time

 protected:
  std::map<std::string, std::shared_ptr<SceneStack>> m_DictScreen;  // by their bottoms
  std::shared_ptr<SceneStack> m_CurrentStackScreen = std::make_shared<SceneStack>();
  SceneStack m_StackPopUp;
  std::map<std::string, Ref<SSRoot>> m_DictAllScene;
  std::vector<Ref<SceneObject>> m_ListShield;
  Ref<SceneObject> m_Scenes, m_Shields, m_ShieldTop, m_ShieldEmpty, m_LoadingTop, m_Menu;
  int m_ShieldEmptyCount = 0;
  bool loandingShield = false;
  bool m_IsBusy = false;
  bool m_CanClose = false;  // the next close needn't wait
  std::string m_GlobalBgm;

 private:
  // How one scene opens.
  struct Opening {
    std::string name;
    Any data;
    SSCallBackDelegate onActive, onDeactive;
    int position = 0;
    float layer = 0;
    bool immediate = false;
    bool isPopUp = false;
    std::string curBgm;  // of the scene below
    NoParamCallback onLoaded, onAnimEnded, onFailed;
  };
  using Loaded = std::function<void(SSRoot&)>;

  Routine WaitForTurn(bool goesFirst = false);
  Routine WaitForCloseTurn();
  Routine IEScreen(Opening opening);
  Routine IEAddScreen(Opening opening);
  Routine IEPopUp(Opening opening, bool noShield);
  Routine IELoadMenu(Opening opening);
  Routine IEClose(bool immediate, NoParamCallback callback);
  Routine IEClosePopupWithName(std::string name, bool immediate, NoParamCallback callback);
  Routine IEBackScreen();
  Routine IEHideLoading(int number, float timeOut, NoParamCallback callBack);
  void EndLoading();

  void OpenScreen(Opening opening);
  void ShowScreen(Opening opening, std::shared_ptr<SceneStack> previous);
  bool CanOpenScreen(const std::string& name);
  void OpenScreenAdd(Opening opening);
  void OpenPopUp(Opening opening, bool noShield);
  void CloseAny(bool immediate, NoParamCallback callback);
  void ClosePopUp(bool immediate, NoParamCallback callback);
  void ClosePopUpName(const std::string& name, bool immediate, NoParamCallback callback);
  void CloseScreen(bool immediate, NoParamCallback callback);
  void CloseAllPopUp();
  void HideAll(SceneStack& stack);

  void CmOpen(Opening opening);
  void CmClose(const std::string& name, bool immediate, NoParamCallback onAnimEnded,
               bool forceDontDestroy = false);
  void LoadOrActive(const Opening& opening, Loaded onLoaded, NoParamCallback onFailed);
  // Loads the scene and gives it its place here, asleep or not.
  void Load(const std::string& name, Loaded onLoaded, NoParamCallback onFailed);
  void ActiveAScene(SSRoot& root);
  void DeactiveAScene(const std::string& name);
  bool IsDestroyedOnClose(const std::string& name) const;
  void DestroyRoot(const std::string& name);
  void Forget(const std::string& name);
  void GiveFocusBack(const std::string& name);
  std::string Top() const;  // the popup or screen in front, or ""
  void PlayOpeningBgm(SSController& controller, const std::string& curBgm);
  void PlayFocusBgm(SSController& controller);
  void OnBack();

  RoutineHandle covering_;  // the way of a screen under one that is added
  std::deque<int> turns_;   // of those who wait, in their order
  int lastTurn_ = 0;
  struct Wait {
    int number;
    std::string who;
    RoutineHandle end;  // its time-out
  };
  std::vector<Wait> waits_;  // under the loading overlay, the longest first
  int lastWait_ = 0;

  Ref<SceneObject> CreateShield(int index);
  static void SetShieldColor(const Ref<SceneObject>& shield, Colour colour);
  void CreateLoadingTop(SSRoot& root);
  int Base(float layer) const;  // of the depths and orders of a layer
  void BringAnimationToVeryFar(SSRoot& root) const;
  void MoveAnimTransformPosition(SSMotion& motion, float x) const;
};
