#pragma once

#include "base/bus/singletons.h"
#include "engine/ui/canvas.h"
#include "ui/text/text_orv.h"

namespace Orvane::Playlist::UI {

// A short message over everything, which comes and goes by itself and takes no touches.
class ToastMessage : public MonoSingleton<ToastMessage> {
 public:
  static constexpr float FADE_TIME = 1, REMAIN_TIME = 3;  // seconds, each times the share

  static void ShowText(std::string_view text, float share) { ShowText(text, false, share); }
  static void ShowText(std::string_view text, bool showInCenter, float share);

  void OnCreated() override;

 private:
  Ref<CanvasGroup> group_;
  Ref<TextOrv> label_;
};

}  // namespace Orvane::Playlist::UI
