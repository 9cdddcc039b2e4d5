#pragma once

#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "gameplay/loading/play_loading.h"
#include "ui/text/text_orv.h"

// Tells how far a song on its way has come, and after an error offers the ways on.
class LoadingInfoPanel : public Component {
  DESCRIBED;

 public:
  static Event<>& OnButtonHomeClicked();
  static Event<>& OnButtonRetryClicked();

  void BeginSong();  // another one: nothing of it is there yet
  void HideButtons() { _loadingButtons->SetActive(false); }
  Wait WaitForLoadingProgress() const;                              // until all is there
  void FillBar(float seconds) { MoveBar(seconds, Ease::OutQuad); }  // it is about to leave

  void ButtonRetry_OnClick();
  void ButtonHome_OnClick();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnInitialized();
  void OnLoadingInfoUpdated(float percent, const std::string& message, bool isError);
  void ShowProgress(float share);
  void TweenLoadingBarValue();
  void MoveBar(float seconds, Ease ease);

  Ref<SceneObject> _loadingButtons;
  Ref<Slider> _loadingBar;
  Ref<TextOrv> _loadingMessage;
  Ref<PlayLoading> _playLoading;
  Tween _loadingBarTween;
  std::string message_;
  float _normalizedLoadingPercent = 0;  // 0 to 1; the bar is on its way there
};
