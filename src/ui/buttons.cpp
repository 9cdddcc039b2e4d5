/*
 * Gives buttons and tabs their response to touch, and makes their settings and methods known by
 * name. The two scaling components remember a resting scale and tween towards fixed targets
 * reckoned from it, so a press that is cut short doesn't shift the size for good. A tab keeps one
 * flag and draws its look from that.
 */
#include "ui/buttons.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(SpriteButton) {
  field("objBtnScale", &SpriteButton::objBtnScale);
  field("originScale", &SpriteButton::originScale);
  field("scaleAdd", &SpriteButton::scaleAdd);
  field("duration", &SpriteButton::duration);
  event("click", &SpriteButton::OnButtonClicked);
}
DESCRIBE(ScaleBtnEffect) {
  field("objBtnScale", &ScaleBtnEffect::objBtnScale);
}
DESCRIBE(Tab) {
  field("imgBackground", &Tab::imgBackground);
  field("normalColor", &Tab::normalColor);
  field("selectedColor", &Tab::selectedColor);
  field("txtName", &Tab::txtName);
  field("normalTextColor", &Tab::normalTextColor);
  field("selectedTextColor", &Tab::selectedTextColor);
  field("isSelected", &Tab::isSelected);
  method("PressButton", &Tab::PressButton);
  method("SetSelected", &Tab::SetSelected);
}
DESCRIBE(VisualButtonAlbum) {}
DESCRIBE(SetAlphaInEditor) {
  method("SetAlpha", &SetAlphaInEditor::SetAlpha);
  method("Show", &SetAlphaInEditor::Show);
  method("Hide", &SetAlphaInEditor::Hide);
}

// Takes the present scale as the resting one, so it must not be called while the button is pressed
// in.
void SpriteButton::Init() {
  if (!objBtnScale) objBtnScale = object();
  originScale = objBtnScale->LocalScale();
}

void SpriteButton::OnCreated() {
  // A zero scale means that none was set, so it is measured; a scale that was set is kept and only
  // the object is filled in.
  if (originScale == Vec2()) return Init();
  if (!objBtnScale) objBtnScale = object();
}

void SpriteButton::OnClicked(const Touch&) {
  // Listeners run first; the way back to the resting scale begins after them.
  OnButtonClicked();
  Scale(originScale);
}

void SpriteButton::Scale(Vec2 to) {
  if (!objBtnScale) return;
  // A press and its release can overlap, and two tweens would then write the same scale.
  KillTweens(*objBtnScale);
  TweenScale(*objBtnScale, to, duration);
}

void ScaleBtnEffect::OnFirstFrame() {
  if (!objBtnScale) objBtnScale = object();
  // The amounts are added to this scale, not multiplied: from 1, entering leads to 1.05, and an
  // amount of 0 leads back to 1.
  currentScale_ = objBtnScale->LocalScale();
}

void ScaleBtnEffect::Scale(float more) {
  if (!objBtnScale) return;
  KillTweens(*objBtnScale);
  TweenScale(*objBtnScale, currentScale_ + Vec2{more, more}, 0.2f);
}

void Tab::SetUp(std::string_view context, std::function<void()> action) {
  tabContext = context;
  selectAction = std::move(action);
}

void Tab::PressButton() {
  // The look and the flag change before the action runs, so the action already finds this tab
  // selected.
  SetSelected(true);
  if (selectAction) selectAction();
}

void Tab::SetSelected(bool selected) {
  isSelected = selected;
  updateUI();
}

void Tab::updateUI() {
  if (imgBackground) imgBackground->sprite = isSelected ? selectedColor : normalColor;
  if (txtName) txtName->colour = isSelected ? selectedTextColor : normalTextColor;
}

void VisualButtonAlbum::OnClicked(const Touch&) {
  // A touch that comes before a callback is set doesn't use up the one answer. The flag is set
  // before the call, so a touch raised from within the callback is ignored too.
  if (isClicked_ || !touchCallback) return;
  isClicked_ = true;
  touchCallback();
}

void SetAlphaInEditor::SetAlpha(float alpha) {
  // Overwrites the alpha of each graphic, so differences between them are lost: showing makes them
  // all fully opaque.
  for (Graphic* drawn : object().GetAllInChildren<Graphic>(true)) drawn->colour.a = alpha;
}
