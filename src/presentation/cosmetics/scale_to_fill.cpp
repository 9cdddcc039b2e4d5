/*
 * Stretches a background over what a camera sees. The first scaling measures the joint bounds of
 * the sprites together with the object's scale, and later ones work from that stored pair, so
 * scaling twice for one view gives the same result. Each completed scaling raises an event, on
 * which another component rescales its effects. A third component takes its width from a sprite
 * once, at its first frame.
 */
#include "presentation/cosmetics/scale_to_fill.h"

#include "engine/data/describe.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE_ENUM(ScaleToFillRule) {
  value("Default", ScaleToFillRule::Default);
  value("FollowScaleX", ScaleToFillRule::FollowScaleX);
  value("FollowXFillYUp", ScaleToFillRule::FollowXFillYUp);
  value("FitXY", ScaleToFillRule::FitXY);
}
DESCRIBE(ScaleToFill) {
  field("spriteRenderers", &ScaleToFill::spriteRenderers);
  field("scaleRule", &ScaleToFill::scaleRule);
  field("mainCam", &ScaleToFill::mainCam);
}
DESCRIBE(ScaleEffectFlowScaleFill) {
  field("target", &ScaleEffectFlowScaleFill::target).Required();
  field("scales", &ScaleEffectFlowScaleFill::scales);
}
DESCRIBE(ScaleFitTile) {
  field("Target", &ScaleFitTile::Target).Required();
  field("Width", &ScaleFitTile::Width);
  field("WidthRatio", &ScaleFitTile::WidthRatio);
}

namespace {

constexpr float kOverlap = 0.1f;  // beyond the view, so that no edge shows

}  // namespace

void ScaleToFill::OnFirstFrame() {
  StartRoutine(ScaleAfterFrame());
}

Routine ScaleToFill::ScaleAfterFrame() {
  SetupDefaultSize();
  co_await EndOfFrame();
  // ThemeController may set mainCam in its own first frame, and without a camera this does
  // nothing.
  Scale();
}

void ScaleToFill::SetupDefaultSize() {
  if (spriteRenderers.empty()) {
    return LogError("SetupDefaultSize() should assign some background spriterenderer to array first");
  }
  Rect all = spriteRenderers[0]->Bounds();
  for (const Ref<SpriteRenderer>& picture : spriteRenderers) {
    const Rect own = picture->Bounds();
    const float left = std::min(all.x, own.x), bottom = std::min(all.y, own.y);
    all = {left, bottom, std::max(all.Right(), own.Right()) - left, std::max(all.Top(), own.Top()) - bottom};
  }
  size_ = {all.width, all.height};
  originalScale_ = object().LocalScale();
  isMeasured_ = true;
}

void ScaleToFill::Scale() {
  if (!mainCam) return;
  if (!isMeasured_) SetupDefaultSize();
  const Rect view = mainCam->WorldRect();
  sizeViewPort = {view.width + kOverlap, view.height + kOverlap};
  if (size_.x <= 0 || size_.y <= 0) return;
  // Measured 10 wide at scale 2, for a view of 12 with the overlap: 2 * 12 / 10 = 2.4.
  const float toWidth = originalScale_.x * sizeViewPort.x / size_.x;
  const float toHeight = originalScale_.y * sizeViewPort.y / size_.y;
  // The height that stays bare once the width fits; zero or less means the picture already covers
  // it.
  const float missing = sizeViewPort.y - toWidth * size_.y / originalScale_.y;
  switch (scaleRule) {
    case ScaleToFillRule::Default: object().SetLocalScale(missing <= 0 ? toWidth : toHeight); break;
    case ScaleToFillRule::FollowScaleX:
      object().SetLocalScale(toWidth);
      // Half of it, since a centred picture leaves the same gap above and below: 4 in all moves it
      // down by 2.
      MoveDown(std::max(missing, 0.0f) * 0.5f);
      break;
    case ScaleToFillRule::FollowXFillYUp: object().SetLocalScale({toWidth, originalScale_.y}); break;
    case ScaleToFillRule::FitXY: object().SetLocalScale({toWidth, toHeight}); break;
  }
  OnSizeChanged();
}

void ScaleToFill::MoveDown(float way) {
  // Only the difference to the last move counts: after 2, a new 3 moves the sprites by 1 more.
  const float more = way - std::exchange(movedDown_, way);
  for (const Ref<SpriteRenderer>& picture : spriteRenderers) {
    SceneObject& moved = picture->object();
    OrvHelpers::SetLocalY(moved, moved.LocalPosition().y - more);
  }
}

void ScaleEffectFlowScaleFill::OnCreated() {
  target->OnSizeChanged.Add(this, [this] {
    for (const Ref<SceneObject>& effect : scales) {
      if (effect) effect->SetLocalScale({target->GetCurrentScale().x * effect->LocalScale().x, 1});
    }
  });
}

void ScaleFitTile::OnFirstFrame() {
  const float width = Target->LocalBounds().width * Target->object().LocalScale().x;
  // A sprite 6 wide, with Width 2 and WidthRatio 1, gives a scale of 3.
  object().SetLocalScale({WidthRatio * width / Width, 1});
}
