#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "navigation/start_screen.h"

// What is seen until the game is ready. Then it leads the player to the first screen.
class SplashSceneUGUI : public StartScreen {
 public:
  // The plain loading view, and the one with a bar, which a feature flag chooses.
  Ref<SceneObject> oldLoading, loadingAnimation;
  Ref<Label> lbPercent, lbMessage;
  Ref<SceneObject> newLoading;
  Ref<Label> newLoadingText;
  Ref<Slider> newLoadingSLider;
  Ref<SceneObject> retryButton;

  Ref<Canvas> canvasLayer;  // of the snow
  Ref<SceneObject> snowParticle, hatObj;
  Ref<SceneObject> loadingVFX;                    // goes with the bar
  Ref<Image> loadingBg, eventVeil, loadingImage;  // of a live event
  Ref<Image> logo, background;
  std::vector<Ref<SceneObject>> arrObjectHideDefault;  // hidden until there is a language

  bool isUsingNewLoading = false;
  std::string currentMessage;
  int currentPercent = 0;
  std::string sceneNameUsing;  // that is being loaded

  // None once another screen has taken its place.
  static Ref<SplashSceneUGUI>& me();
  static Event<>& OnGameFinishedLoading();

  void Initialize() override;
  void ShowLoading() override;
  void HideLoading() override;
  void ShowMessage(std::string_view text) override;
  void HideMessage() override;
  void ShowRetryButton() override;
  void HideRetryButton() override;
  void CalculateLoadingProgress() override;
  void UpdateLoadingPercent(float share);
  void UpdateNewLoadingMessage();
  void OnLocalize();

  // To the first screen (first_destination.cpp).
  void EnterGame() override;
  static bool CheckPlaySong(int id);
  static void ShowTutorial();

  void OnCreated() override;
  void OnShow() override;
  void OnHide() override;

 private:
  void ShowEventPicture(const char* preference, Ref<Image> SplashSceneUGUI::*place);
  void ShowSeason();
  void ShowGameInfo();

  void SplashScreenFinished();
  void splashFinishOK();
  void CheckShowIntro();
  void ShowFirstSong();
  void GotoGame();
};
