#pragma once

#include <array>

#include "engine/ui/graphic.h"
#include "navigation/view_stack/sv_view.h"

class TextOrv;

// Thanks the player before an ad, and counts down. It goes by itself.
class InterstitialBreakPopup : public SVView {
 public:
  Ref<TextOrv> content;
  Ref<Image> Countdown;
  Ref<Label> _countDownText;

  void OnEnabled() override;
  void OnKeyBack() override {}
  void ShowSample();
  void ShowSampleLong();

 private:
  void ShowLine(size_t index);
  Routine CountDown();
};

// Shows that a video is being looked for. It closes when there is one, or none.
class WaitingAdsPopup : public SVView {
 public:
  void OnEnabled() override;
  void OnSet(const Any& data) override;
  void OnClose() override;  // by the player, who gives up
  void ShowSample() {}

 private:
  void OnAnswer(Message&) { SVView::OnClose(); }
};
