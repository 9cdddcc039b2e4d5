/*
 * Darkens the screen around one element and stands a tooltip beside it. Open keeps the request in
 * shown_, which placing and the click handlers read until Close empties it. Every late frame the
 * panel follows the element, or closes if the element has gone or another screen or popup has
 * come.
 */
#include "onboarding/pointers/highlight_panel.h"

#include <numbers>

#include "engine/time/clock.h"
#include "engine/ui/layout.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/effects/fade_group.h"

DESCRIBE(HighlightButton) {
  base<Button>();
}
DESCRIBE(HighlightPanel) {
  field("all", &HighlightPanel::all).Required();
  field("panel", &HighlightPanel::panel).Required();
  field("unmask", &HighlightPanel::unmask).Required();
  field("line", &HighlightPanel::line).Required();
  field("exitBtn", &HighlightPanel::exitBtn).Required();
  field("tooltip", &HighlightPanel::tooltip).Required();
  field("tooltipVS", &HighlightPanel::tooltipVS).Required();
  method("Highlight_OnClick", &HighlightPanel::Highlight_OnClick);
  method("Panel_OnClick", &HighlightPanel::Panel_OnClick);
  method("ButtonExit_OnClick", &HighlightPanel::ButtonExit_OnClick);
}

// ---- The light part

void HighlightButton::LookAt(const SceneObject& element) {
  beneath_ = element.GetInChildren<Control>();
}
void HighlightButton::PressBeneath() const {
  // The light part lies over the real control and takes its touch, so the click is passed on; an
  // element without a control gets none.
  if (beneath_) beneath_->OnClicked({});
}

// ---- All of it

void HighlightPanel::Open(OnboardingManager::Highlight highlight) {
  constexpr float kDims = 0.25f;
  shown_ = std::move(highlight);
  // Kept for OnLateFrame, which closes the panel as soon as the answer differs.
  openedOver_ = WhatIsOpen();
  begun_ = Time().GameTime();
  const Image* const shape = shown_.rect->GetInChildren<Image>();
  for (Image* const copy : {unmask.Get(), line.Get()}) {
    // Hole and line take the shape of the element's first image; without one they get no sprite
    // and the default style.
    copy->sprite = shape ? shape->sprite : nullptr;
    copy->style = shape ? shape->style : SpriteStyle();
    copy->keepsShape = shape && shape->keepsShape;
  }
  unmask->object().Get<HighlightButton>()->LookAt(*shown_.rect);
  exitBtn->SetActive(shown_.haveExit);
  tooltipVS->SetState(int(shown_.title));
  object().SetActive(true);
  tooltip->Say(shown_.text, float(shown_.fontSize));
  // A list that was filled in this frame stands in its place only then.
  ForceLayout(shown_.rect->GetInParents<Canvas>()->object());
  Place();
  all->alpha = 0;
  FadeGroup(*all, 1, kDims);
}

void HighlightPanel::Close() {
  KillTweens(*all);
  object().SetActive(false);
  // Lets go of the element and the callbacks, so whatever needs them has to run before Close.
  shown_ = {};
}

// Serves only to be compared, for example "A/B/1" with "A/B/2"; a part whose manager is absent is
// left out.
std::string HighlightPanel::WhatIsOpen() {
  std::string names;
  if (SV_Root::IsInstanceValid())
    names = SV_Root::Instance()->CurrentPopup() + "/" + SV_Root::Instance()->CurrentScreen();
  if (const auto screens = SSSceneManager::Instance()) names += "/" + std::to_string(screens->M_StackPopUp());
  return names;
}

void HighlightPanel::OnLateFrame() {
  constexpr double kBreath = 1.6;  // seconds
  if (!shown_.rect || !shown_.rect->IsActiveInHierarchy() || WhatIsOpen() != openedOver_) return Close();
  Place();
  const double share = (Time().GameTime() - begun_) / kBreath;
  // The alpha swings between 1 and 0.4: 1 at the start, 0.4 after 0.8 s, 1 again after 1.6 s.
  line->colour.a = 0.7f + 0.3f * float(std::cos(share * 2 * std::numbers::pi));
}

void HighlightPanel::Place() {
  constexpr float kLine = 3, kGap = 16;
  const Canvas& canvas = *object().GetInChildren<Canvas>();
  const Outline element = OutlineOn(canvas, RectOf(*shown_.rect));
  UiRect& hole = RectOf(unmask->object());
  LayOver(hole, element);
  hole.SetSize(element.size * shown_.unmaskScale);
  RectOf(line->object()).SetSize(hole.Size() + Vec2(2 * kLine, 2 * kLine));

  const SceneObject* const spokenOf = shown_.targetTooltip ? shown_.targetTooltip.Get() : shown_.rect.Get();
  const Rect beside = OutlineOn(canvas, RectOf(*spokenOf)).Around();
  const Vec2 card = RectOf(tooltip->object()).Size();
  // Half the card, half the element and the gap. A card 200 high by an element 100 high gives 100
  // + 50 + 16 = 166 between the centres, which leaves 16 free between the edges.
  const Vec2 step = (card + Vec2(beside.width, beside.height)) * 0.5f + Vec2(kGap, kGap);
  Vec2 middle = beside.Centre();
  // The sides are bits and can be joined, so TOP with LEFT gives the corner; with none set the
  // card is centred on the element.
  if (shown_.pos & OnboardingManager::LEFT) middle.x -= step.x;
  if (shown_.pos & OnboardingManager::RIGHT) middle.x += step.x;
  if (shown_.pos & OnboardingManager::TOP) middle.y += step.y;
  if (shown_.pos & OnboardingManager::BOTTOM) middle.y -= step.y;
  tooltip->StandAt(canvas, middle, beside);
}

// ---- What closes it

void HighlightPanel::Highlight_OnClick() {
  if (!shown_.dontNotifyHighlightCallback) {
    Event<> clicked;  // what fails there doesn't keep the screen dark
    // The step's own callback goes before the press of the control beneath.
    if (shown_.onHighlightClick) clicked.Add(shown_.onHighlightClick);
    clicked.Add(unmask->object().Get<HighlightButton>(), &HighlightButton::PressBeneath);
    clicked();
  }
  Close();
}

void HighlightPanel::Panel_OnClick() {
  if (!shown_.lockBackgroundTouch) Close();
}

void HighlightPanel::ButtonExit_OnClick() {
  // Called while shown_ still holds it.
  if (shown_.onExit) shown_.onExit();
  OnboardingManager::Instance()->ClearAll();
  Close();
}

bool HighlightPanel::TakeBack() {
  if (!IsShown()) return false;
  // A locked panel without an exit stays open, yet the answer is still true: the step back is used
  // up here and doesn't reach the screen below.
  if (!shown_.lockBackgroundTouch || shown_.haveExit) Close();
  return true;
}

void HighlightPanel::SetTakesTouches(bool takesTouches) {
  // Switched together, or the one left on would go on catching touches.
  panel->takesTouches = unmask->takesTouches = takesTouches;
}
