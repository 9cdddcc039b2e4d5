/*
 * Gives a view its resting place, its ways in and out, and the state that lets it turn round
 * halfway. InternalInit saves the anchors at rest, and Show and Hide work out their paths from
 * them. OnBeforeShow and OnBeforeHide put the old state aside before they set the new one, and
 * Show reads that old state, so OnBeforeShow has to run before it when a paused or leaving view is
 * asked for again.
 */
#include "navigation/view_stack/sv_view.h"

#include "analytics/scene_popup_tracking.h"
#include "base/bus/message_bus.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_manager.h"

using quillet::sv2::SVAnimation;
using quillet::sv2::SVPosition;
using quillet::sv2::TypeView;

DESCRIBE_ENUM(TypeView) {
  value("SCREEN", TypeView::SCREEN);
  value("POPUP", TypeView::POPUP);
  value("LOADINGSCREEN", TypeView::LOADINGSCREEN);
  value("SYSTEMPOPUP", TypeView::SYSTEMPOPUP);
  value("OVERLAY", TypeView::OVERLAY);
}
DESCRIBE_ENUM(SVPosition) {
  value("Left", SVPosition::Left);
  value("Right", SVPosition::Right);
  value("Top", SVPosition::Top);
  value("Bottom", SVPosition::Bottom);
  value("ZoomIn", SVPosition::ZoomIn);
  value("ZoomOut", SVPosition::ZoomOut);
  value("FadeIn", SVPosition::FadeIn);
  value("FadeOut", SVPosition::FadeOut);
}
DESCRIBE(SVAnimation) {
  field("time", &SVAnimation::time);
  field("show", &SVAnimation::show);
  field("hide", &SVAnimation::hide);
  field("showEase", &SVAnimation::showEase);
  field("hideEase", &SVAnimation::hideEase);
}
DESCRIBE(SVView) {
  field("showEase", &SVView::showEase);
  field("HideEase", &SVView::HideEase);
  field("removeOnClose", &SVView::removeOnClose);
  field("skipTween", &SVView::skipTween);
  field("ignoreFade", &SVView::ignoreFade);
  field("transitionIndex", &SVView::transitionIndex);
  field("useAinmation", &SVView::useAinmation);
  field("onShow", &SVView::onShow);
  field("onHide", &SVView::onHide);
  field("animationController", &SVView::animationController);
  method("OnClose", &SVView::OnClose);
  method("OnKeyBack", &SVView::OnKeyBack);
}

namespace quillet::sv2 {
namespace {

enum class Way { Slide, Zoom, Fade };
// Relies on the order of SVPosition: 0 to 3 slide, 4 and 5 zoom, 6 and up fade. A new value has to
// go into its own group.
Way WayOf(SVPosition position) {
  if (position >= SVPosition::FadeIn) return Way::Fade;
  return position >= SVPosition::ZoomIn ? Way::Zoom : Way::Slide;
}

// In sizes of the view.
Vec2 Direction(SVPosition position) {
  switch (position) {
    case SVPosition::Left: return {-1, 0};
    case SVPosition::Right: return {1, 0};
    case SVPosition::Top: return {0, 1};
    case SVPosition::Bottom: return {0, -1};
    default: return {};
  }
}

constexpr Vec2 kNothing{0, 0}, kWhole{1, 1};

}  // namespace

// The first enabling comes before IsStarted is set, so OnEnableFS is left to OnFirstFrame then;
// later enablings call it from here.
void SVView::OnEnabled() {
  if (IsStarted) OnEnableFS();
}
void SVView::OnFirstFrame() {
  OnEnableFS();
  IsStarted = true;
}

void SVView::OnClose() {
  if (svManager) svManager->Close(*this);
}

Routine SVView::OnBeforeShow() {
  CacheState_ = ViewState;
  ViewState = SVState::BeforeShow;
  co_return;
}
void SVView::OnAfterShow() {
  ScenePopupTracking::StoreCurrentPopup(Name());
}
void SVView::OnBeforeHide() {
  ScenePopupTracking::RemoveCurrentPopup(Name());
  CacheState_ = ViewState;
  ViewState = SVState::BeforeHide;
}

// Compares by number, so BeforeShow (2) to Ready (5) count as shown and Pause (6) doesn't.
bool SVView::IsShown() const {
  return ViewState >= SVState::BeforeShow && ViewState <= SVState::Ready && object().IsActive();
}
// Looks at the state before the present coming or going, since ViewState has been overwritten by
// then.
bool SVView::IsOnItsWay() const {
  return CacheState_ == SVState::Pause || CacheState_ == SVState::Showing ||
         CacheState_ == SVState::BeforeHide || CacheState_ == SVState::Hiding;
}

// The tweened values stay as they are. The next OnBeforeShow moves Pause into CacheState_, and by
// that Show knows to go on from here.
void SVView::PauseTransition() {
  StopCurrentTransition();
  ViewState = SVState::Pause;
}

// In other states the anchors may be those of a tween halfway, which would then become the resting
// place for good.
void SVView::SaveRect() {
  if (ViewState != SVState::Idle && ViewState != SVState::Ready) return;
  const UiRect& rect = RectOf(object());
  SavedRect_ = {rect.anchorMin, rect.anchorMax};
}

void SVView::InternalInit() {
  SaveRect();
  Init();
}

void SVView::ForceShow() {
  StopCurrentTransition();
  Rest();
}
// Resets scale and alpha as well as the anchors, because the view may have left by another way
// than it comes back: after a zoom out its scale is still 0.
void SVView::Rest() {
  UiRect& rect = RectOf(object());
  rect.anchorMin = SavedRect_.anchorMin;
  rect.anchorMax = SavedRect_.anchorMax;
  object().SetLocalScale(1);
  if (CanvasGroup* group = object().Get<CanvasGroup>()) group->alpha = 1;
}
void SVView::ForceHide() {
  StopCurrentTransition();
  UiRect& rect = RectOf(object());
  // Counted from the saved place and not from the present one, so a second call doesn't move it
  // further.
  rect.anchorMin = SavedRect_.anchorMin - kWhole;
  rect.anchorMax = SavedRect_.anchorMax - kWhole;
}

// A view that was on its way turns round where it is.
Routine SVView::Show(SVPosition from) {
  MessageBus::Announce(Message(MessageBusType::OnPopupOpen));
  object().SetActive(true);
  const Ref<UiRect> rect = RectOf(object());
  const Ref<CanvasGroup> group = object().Get<CanvasGroup>();
  // These values must be read before Rest overwrites them. A view paused at scale 0.4 grows from
  // 0.4 to 1, a fresh one from 0.
  const bool turnsRound = IsOnItsWay();
  const Vec2 scale = turnsRound ? object().LocalScale() : kNothing;
  const Vec2 anchor = turnsRound ? rect->anchorMin : SavedRect_.anchorMin + Direction(from);
  const float alpha = turnsRound && group ? group->alpha : 0;
  Rest();
  if (useAinmation) {
    LogInfo("cheat fix anim show state view");
    co_await PlayShow();
  } else if (!skipTween) {
    const SVAnimation* const own = svAnimation();
    const float time = own ? own->time : TWEEN_DURATION;
    const TweenType ease = own ? own->showEase : showEase;
    // The size stays fixed during a slide. A view that rests at 0,0 to 1,1 and comes from the left
    // starts with its lower left anchor at -1,0 and its upper right one at 0,1.
    const Vec2 size = SavedRect_.anchorMax - SavedRect_.anchorMin;
    if (WayOf(from) == Way::Zoom) {
      co_await SVTween::Scale(object(), time, scale, kWhole, ease);
    } else if (WayOf(from) == Way::Slide) {
      co_await SVTween::Anchor(rect, time, size, anchor, SavedRect_.anchorMin, ease);
    } else if (group) {
      // Fades are linear: the ease chosen above has no effect on them. Without a CanvasGroup the
      // view is simply there after Rest.
      co_await SVTween::CanvasAlpha(group, time, alpha, 1);
    }
  }
}

Routine SVView::Hide(SVPosition to) {
  if (useAinmation) {
    co_await PlayHide();
  } else if (!skipTween) {
    const SVAnimation* const own = svAnimation();
    const float time = own ? own->time : TWEEN_DURATION;
    const TweenType ease = own ? own->hideEase : HideEase;
    const Ref<UiRect> rect = RectOf(object());
    const Ref<CanvasGroup> group = object().Get<CanvasGroup>();
    const Vec2 size = SavedRect_.anchorMax - SavedRect_.anchorMin;
    if (WayOf(to) == Way::Zoom) {
      // Starts from the present scale, as the slide and the fade do from their present values, so
      // a view that is called off on its way in doesn't jump first.
      co_await SVTween::Scale(object(), time, object().LocalScale(), kNothing, ease);
    } else if (WayOf(to) == Way::Slide) {
      co_await SVTween::Anchor(rect, time, size, rect->anchorMin, SavedRect_.anchorMin + Direction(to), ease);
    } else if (group) {
      co_await SVTween::CanvasAlpha(group, time, group->alpha, 0);
    }
  }
}

Routine SVView::Play(Ref<Clip> clip) {
  // Without a controller or a clip it ends at once, so whoever awaits the view isn't held up.
  if (!animationController || !clip) co_return;
  animationController->Stop();
  animationController->Play(clip);
  co_await Seconds(clip->length);
}

}  // namespace quillet::sv2
