/*
 * Shows and hides panels through a canvas group, and works out sizes and places from the
 * rectangles around an object. The panel's two ways of switching share Take, which stops a running
 * fade and sets the input at once; they differ in when the alpha and the object follow.
 */
#include "ui/panels.h"

#include "engine/data/describe.h"

DESCRIBE(CanvasGroupController) {}
DESCRIBE(ResizeItemWithGroup) {}
DESCRIBE(LayoutElementWithPercent) {
  base<LayoutElement>();
  field("rectParrent", &LayoutElementWithPercent::rectParrent);
}
DESCRIBE(MyContent) {
  field("padding", &MyContent::padding);
  field("rectContent", &MyContent::rectContent);
  method("RefreshUI", &MyContent::RefreshUI);
}

void CanvasGroupController::OnEnabled() {
  if (!group_) group_ = object().GetOrAdd<CanvasGroup>();
}

void CanvasGroupController::Take(bool isON) {
  // An older fade would otherwise go on changing the alpha, and might switch the object off at its
  // end.
  KillTweens(*group_);
  group_->interactable = group_->blocksTouches = isON;
}

void CanvasGroupController::ToggleOnOff(bool isON, bool affectGameObj) {
  if (!group_) return;
  Take(isON);
  group_->alpha = isON ? 1 : 0;
  if (affectGameObj) object().SetActive(isON);
}

void CanvasGroupController::ToggleFadeOnOff(bool isON, float timer, bool affectGameObj) {
  if (!group_) return;
  Take(isON);
  // Starts from the present alpha, so a fade that is turned round half way doesn't jump.
  TweenValue(
      *group_, [this] { return Vec4{group_->alpha}; }, [this](Vec4 value) { group_->alpha = value.x; },
      {isON ? 1.0f : 0.0f}, timer)
      .OnComplete([this, isON, affectGameObj] {
        if (affectGameObj) object().SetActive(isON);
      });
}

Routine ResizeItemWithGroup::Resize() {
  co_await EndOfFrame();
  GridLayout* grid = object().Get<GridLayout>();
  if (!grid) co_return;
  // A width of 690 gives (690 - 90) / 2 = 300. Two squares and the gap between them take 630,
  // which leaves 60 of the row free.
  const float side = (RectOf(object()).Width() - 3 * SPACE) / 2;
  grid->cell = {side, side};
  grid->spacing = {SPACE, SPACE};
  grid->columns = 2;
  grid->padding.left = grid->padding.right = 0;
}

float LayoutElementWithPercent::MinWidth() const {
  const UiRect* above = rectParrent ? rectParrent.Get() : RectOf(object()).Parent();
  // Here minWidth is a factor, not a length: 0.5 under a parent 400 wide gives 200.
  return above ? minWidth * above->Width() : 0;
}

void MyContent::RefreshUI() {
  std::vector<UiRect*> rects;
  float whole = 0;
  for (const SceneObject* child : object().children()) {
    UiRect* rect = child->IsActive() ? child->Get<UiRect>() : nullptr;
    if (!rect) continue;
    rects.push_back(rect);
    whole += rect->Height() + float(padding);
  }
  // First, since the children may hold on to it.
  if (rectContent) rectContent->SetHeight(whole);
  float top = 0;
  for (UiRect* rect : rects) {
    const float height = rect->Height();
    // Places the pivot, with y growing upwards. For heights 100 and 50, pivots of 0.5 and a
    // padding of 10, the children stand at -50 and -135, and the whole is 170, as the last one has
    // its padding too.
    rect->SetLocalPosition({rect->LocalPosition().x, top - height * (1 - rect->pivot.y)});
    top -= height + float(padding);
  }
}
