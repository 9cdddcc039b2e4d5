#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/bus/singletons.h"
#include "navigation/main_menu.h"
#include "navigation/popup_flow.h"
#include "navigation/project_constants.h"
#include "navigation/screen_stack/ss_controller.h"

// Where the player is, for whoever counts it.
enum class SceneLocationForAnalytics : int32_t {
  home = 0,
  discovery = 1,
  result = 2,
  loading = 3,
  gameplay = 4,
  revive = 5,
  setting = 6,
  login = 7,
  leaderboard = 8,
  shop = 9,
  battle_mode = 12,
  profile = 13,
  mission = 15,
  app_shortcuts = 16,
};

namespace Cantrels {

// The one way to every screen and popup:
//
//   Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI, result);
//
// The data goes to the screen's OnSet. A screen that can't be opened leaves the present one where it is; out
// of the splash and the field, the home screen opens instead.
class SceneManager : public MonoSingleton<SceneManager> {
 public:
  using OnLoaded = SSCallBackDelegate;

  void Initialize();

  // ---- Screens

  // `force` opens the very screen, even if it is the present one. `onLoaded` is called when it is active.
  void OpenScene(Scenes scene, Any data = {}, bool playAnm = false, bool force = false,
                 OnLoaded onLoaded = {});
  // For the menu, which opens the screen that it was loaded for.
  void OpenSceneNormal(Scenes scene, Any data = {}, bool playAnm = false);
  void LoadMenu(Scenes next, Any data, OnLoaded onLoaded);
  void LoadMenu();
  void LoadMenuFirst(OnLoaded onActive);
  // To the field, with the PlayRequest that it is to play: StartPlay calls these.
  void SetSmoothChangeToMainGame(Any request);
  void SetSmoothChangeToMainGameRepLay(Any request);
  // From the choice of a song until its field is shown, or couldn't be loaded.
  bool IsFieldComing() const;

  Scenes CurrentScene() const { return trail_.empty() ? Scenes::IntroScene : trail_.back(); }
  Scenes BeforeScene() const { return trail_.size() < 2 ? Scenes::IntroScene : trail_[trail_.size() - 2]; }
  static std::string FileOf(Scenes scene);  // the scene file that opens for it
  Event<Scenes> onSceneChange;              // an animated change begins

  SceneLocationForAnalytics SceneLocation() const { return location_; }
  SceneLocationForAnalytics PreviousSceneLocation() const { return previousLocation_; }
  void SetSceneLocation(SceneLocationForAnalytics location);
  void RegisterSVRoot(const std::string& name);  // a template is the present screen

  // ---- Popups

  void OpenPopup(Scenes popup, Any data = {});
  void OpenPopupNoShield(Scenes popup, Any data = {});  // nothing gets dark behind it
  void OpenScreen(Scenes popup, Any data = {});         // a template as a full screen
  void CloseScene();                                    // the top popup, or an added screen
  void ClosePopupWithName(const std::string& name);
  void CloseAllPopup();
  bool IsPopUpShow() const { return popUpActive > 0; }
  bool HasPopup() const;
  int32_t popUpActive = 0;  // popups that are scenes, opened less closed

  // ---- Popups that wait for a quiet moment, one for each place in the flow

  void RegisterPopupFlowShow(Scenes scene, StackPopUpShowFlow flow, Any data = {},
                             std::function<void()> callback = {});
  bool ShowPopUpWithFlow();  // the next; false when there is none
  void CompletedPopupFlow(StackPopUpShowFlow flow);
  void RemovePopupFlowShow(Scenes popup);
  void SavePopupFlow(bool pauseStatus);
  static constexpr const char* CACHE_LISTPOPUP_SHOW = "ebq@bjcdys-jca-euiug";
  std::vector<ModelPopUpShowWithFlow> listPopUpStack;

  // ---- The menu's bars; nothing happens while there is no menu

  void RegisterMenu(MainMenu& menu);
  void SetMenuState(MainMenuState state);
  void SetMenuBtn(MergeSceneType tab);
  void SwitchTabMenu(bool isSonglist);
  void SwitchTabMenu(MergeSceneType tab);
  // For a screen that has a state of its own; others keep what was there before them.
  void ChangeStateMenuForScene(Scenes scene, MainMenuState state);
  Ref<MainMenu> mainMenu;
  bool isMenuReady = false;

  // ---- Waiting, the back key, the end

  // The loading overlay stays while anybody waits, and each ends its own wait. Without a time-out the
  // configured one counts, after which the wait ends and `callback` is called.
  void SetLoadingVisible(const char* who, bool isActive, float timeOut = 0,
                         std::function<void()> callback = {}, bool isLockScene = false);
  bool GetIsLoadingShield() const;
  bool IsWaiting() const;  // for a screen on its way, or under the loading overlay
  void KeyBackCall();
  bool blockBackBtn = false;
  void QuitGame();  // asks the player first

  // ---- Notes that screens leave for each other

  bool needAds = false;                   // a result screen is shown that may try an ad again
  bool checkedShowGift = false;           // the special gift was looked for in this session
  bool activeOnboardingControll = false;  // the home screen is to explain the online game once
  bool fromPopular = false;               // the home screen is to open PopularPopup once

  void OnPaused(bool paused) override { SavePopupFlow(paused); }

 private:
  void ChangeScreen(Scenes target, Any data, OnLoaded onLoaded);
  void ChangeWithMusic(Scenes target, Any data, bool playAnm, OnLoaded onLoaded);
  Routine ChangeLater(float seconds, Scenes target, Any data, OnLoaded onLoaded);
  Routine ChangeToMainGame(Any data);
  void OnScreenFailed(const std::string& name);
  void OnPopupFailed(const std::string&) { --popUpActive; }
  void OnSceneFocus(const std::string& name);
  void OnPlaceChanged(std::string place);

  std::vector<Scenes> trail_;     // the present screen last, before it the one that it came from
  std::optional<Scenes> coming_;  // is about to take the present one's place
  RoutineHandle toMainGame_;      // a song has been chosen, and its field will be asked for
  bool isMenuComing_ = false;
  std::optional<Scenes> afterMenu_;  // the screen that it is to open
  SceneLocationForAnalytics location_{}, previousLocation_{};
  std::unordered_map<std::string, MainMenuState> menuStateByScene_;
};

}  // namespace Cantrels
