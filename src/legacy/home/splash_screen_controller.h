#pragma once

#include "engine/ui/canvas.h"
#include "navigation/start_screen.h"
#include "ui/text/text_orv.h"

// The splash of the oldest home: the logo, and one sentence at most.
class SplashScreenController : public StartScreen {
 public:
  Ref<CanvasGroup> logoFadeOutTween1;  // all that leaves as the game begins
  Ref<TextOrv> lbMessage;
  Ref<CanvasGroup> retryButton;
  Ref<SceneObject> loadingAnimation;
  float durationFadeIn = 0.1f, durationFadeOut = 0.1f;  // seconds

  void Initialize() override;
  void ShowLoading() override { loadingAnimation->SetActive(true); }
  void HideLoading() override { loadingAnimation->SetActive(false); }
  void ShowMessage(std::string_view text) override;
  void HideMessage() override;
  void ShowRetryButton() override;
  void HideRetryButton() override;
  void CalculateLoadingProgress() override {}
  void EnterGame() override;

  void ShowSample();
  void ShowSampleFailed();

 private:
  void Finish();
};
