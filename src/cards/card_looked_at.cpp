/*
 * Adds up fixed frames while the card is in the middle of the screen and SV_Root has no screen
 * open; one frame without that starts the count anew.
 */
#include "cards/card_looked_at.h"

#include "engine/draw/screen.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/fitting/orv_helpers.h"

namespace {
constexpr float kLookSeconds = 2, kFixedStep = 0.02f;
constexpr float kEdge = 0.1f;  // of the screen's height, at which cards aren't looked at
}  // namespace

bool CardLookedAt::Step(const UiRect& card) {
  const Vec2 screen = ScreenSize();
  // On a screen 1000 high this reaches from 100 to 900.
  const Rect middle(0, kEdge * screen.y, screen.x, (1 - 2 * kEdge) * screen.y);
  const bool isSeen = RectTransformExtension::IsVisible(card, middle) &&
                      !(SV_Root::IsInstanceValid() && SV_Root::Instance()->HaveScreen());
  if (!isSeen) {
    seconds_ = 0;
    return false;
  }
  const float before = std::exchange(seconds_, seconds_ + kFixedStep);
  // The sum goes on growing, so only the step that crosses two seconds gives true.
  return before < kLookSeconds && seconds_ >= kLookSeconds;
}
