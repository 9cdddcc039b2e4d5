/*
 * Moves and resizes things by the screen's safe area and by an advert strip at the top.
 * DetectNotchScreen and BelowNotch hear of the strip through TopBannerStatus and ask for its
 * present state through AskedBySafeArea. The others read the screen once, when they are enabled or
 * on their first frame. Safe area and strip are measured in pixels, so each user converts them to
 * anchors, canvas units or world units.
 */
#include "ui/fitting/safe_area.h"

#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE_ENUM(NotchScreenOrientaton) {
  value("Landscape", NotchScreenOrientaton::Landscape);
  value("Portrait", NotchScreenOrientaton::Portrait);
}
DESCRIBE(DetectNotchScreen) {
  field("skipReset", &DetectNotchScreen::skipReset);
}
DESCRIBE(ChangePositionOnNotchScreen) {
  field("PosOffset", &ChangePositionOnNotchScreen::PosOffset);
  field("GameOrientation", &ChangePositionOnNotchScreen::GameOrientation);
}
DESCRIBE(BelowNotch) {}
DESCRIBE(ObjectPositionInfo) {
  field("Target", &ObjectPositionInfo::Target);
  field("DeltaChange", &ObjectPositionInfo::DeltaChange);
  field("DeltaChangeForNotch", &ObjectPositionInfo::DeltaChangeForNotch);
}
DESCRIBE(FixPositionIPX) {
  field("FixPositonObjects", &FixPositionIPX::FixPositonObjects);
}

bool NotchScreenUtils::IsNotchScreen(NotchScreenOrientaton orientation) {
  const Rect safe = GetAreaSafe();
  return (orientation == NotchScreenOrientaton::Portrait ? safe.y : safe.x) > 0;
}

Rect NotchScreenUtils::GetAreaSafe() {
  return SafeArea();
}

// One set of questions is shared by all askers of a run; until somebody else answers, there is no
// banner and its height is 0.
TopBannerQuestions& AskedBySafeArea() {
  return PerRun<TopBannerQuestions>();
}

void DetectNotchScreen::OnCreated() {
  MessageBus::Subscribe(MessageBusType::TopBannerStatus, this, &DetectNotchScreen::OnTopBannerStatus);
}

void DetectNotchScreen::OnEnabled() {
  // Asks for the state of now, so that the rectangle needn't wait for the next message.
  Follow(AskedBySafeArea().CheckTopBannerShown());
}

void DetectNotchScreen::OnTopBannerStatus(Message& message) {
  // A message without a value counts as no banner.
  Follow(message.data.Or(false));
}

void DetectNotchScreen::Follow(bool isBannerShown) {
  isBannerShown && !skipReset ? ResetOldPos() : CalculateNotchScreen();
}

void DetectNotchScreen::CalculateNotchScreen() {
  const Rect safe = SafeArea();
  const Vec2 screen = ScreenSize();
  UiRect& rect = RectOf(object());
  // Anchors are shares of the parent, so this fits only under a parent that covers the whole
  // screen. A safe area from 100 to 1900 on a height of 2000 gives 0.05 and 0.95.
  rect.anchorMin = {safe.x / screen.x, safe.y / screen.y};
  rect.anchorMax = {safe.Right() / screen.x, safe.Top() / screen.y};
}

void DetectNotchScreen::ResetOldPos() {
  UiRect& rect = RectOf(object());
  rect.position = rect.sizeDelta = {};
}

// What stands at the top of a safe area, and colours the part above it, too.
class ReachesOverNotch : public Component {
 public:
  void OnEnabled() override {
    const float above = 1 - SafeArea().Top() / ScreenSize().y;
    UiRect& rect = RectOf(object());
    // The share above the safe area becomes canvas units: 0.05 of a canvas 1280 high raises the
    // upper edge by 64. The object must stand below a Canvas.
    const float height = RectOf(object().GetInParents<Canvas>()->object()).Height();
    rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, above * height});
  }
};
DESCRIBE(ReachesOverNotch) {}

void ChangePositionOnNotchScreen::OnFirstFrame() {
  if (!NotchScreenUtils::IsNotchScreen(GameOrientation)) return;
  if (object().Get<UiRect>()) {
    return LogWarning(Path() + ": please use script DetectNotchScreen for RecTransform !!");
  }
  object().SetLocalPosition(object().LocalPosition() + Vec3(PosOffset));
}

void BelowNotch::OnCreated() {
  MessageBus::Subscribe(MessageBusType::TopBannerStatus, this, &BelowNotch::OnTopBannerStatus);
}

void BelowNotch::OnFirstFrame() {
  MoveBelow(CoveredHeight());
}

float BelowNotch::CoveredHeight() const {
  const Camera* const camera = object().GetInParents<Camera>();
  // With a height of 2000, a safe top at 1900 and a strip of 150, 250 pixels are covered; at 100
  // pixels per unit that is 2.5. Without a camera above it, nothing counts as covered.
  const float pixels = ScreenSize().y - SafeArea().Top() + AskedBySafeArea().StripHeight();
  return camera ? pixels / camera->PixelsPerUnit() : 0;
}

void BelowNotch::MoveBelow(float height) {
  // above_ holds how far the object has been moved down already, so only the difference is
  // applied: from 1 to 2.5 it moves by -1.5. Other changes to its position survive.
  if (height != above_) OrvHelpers::AddY(object(), std::exchange(above_, height) - height);
}

void BelowNotch::OnTopBannerStatus(Message&) {
  constexpr float kSlide = 0.25f;  // seconds
  // The message's own value isn't used; whoever sends it must have StripHeight answer with the new
  // height by then.
  const float height = CoveredHeight();
  // A slide under way would go on pulling towards the old height. The new one starts from above_,
  // the height reached so far.
  KillTweens(*this);
  if (height != above_) TweenNumber(*this, above_, height, kSlide, [this](float now) { MoveBelow(now); });
}

void FixPositionIPX::OnFirstFrame() {
  const bool notch = NotchScreenUtils::IsNotchScreen();
  for (const ObjectPositionInfo& info : FixPositonObjects) {
    if (!info.Target) continue;
    // The change is added to where the target stands, so a target listed twice moves twice.
    info.Target->SetLocalPosition(info.Target->LocalPosition() +
                                  (notch ? info.DeltaChangeForNotch : info.DeltaChange));
  }
}
