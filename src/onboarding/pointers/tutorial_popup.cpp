/*
 * Opens a popup that shows a copy of one screen element with a bubble of text, when a message with
 * the right number comes. The helper on the element hears the message and loads the popup with its
 * own object as data; OnSet then strips the copy of its behaviour, lays it over the original and
 * places the bubble. The copy follows the original on each late frame until the popup closes,
 * which drops the picture and the data and then calls back.
 */
#include "onboarding/pointers/tutorial_popup.h"

#include "base/util/helpers.h"
#include "config/text/localization.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(TutorialPopup) {
  base<SVView>();
  field("parent", &TutorialPopup::parent).Required();
  field("tooltip", &TutorialPopup::tooltip).Required();
  field("widthContent", &TutorialPopup::widthContent);
  method("ShowSample", &TutorialPopup::ShowSample);
  method("ShowSampleLong", &TutorialPopup::ShowSampleLong);
}
DESCRIBE(TutorialPopupHelper) {
  field("priority", &TutorialPopupHelper::priority);
  field("contentForPopup", &TutorialPopupHelper::contentForPopup);
  field("contentLocalized", &TutorialPopupHelper::contentLocalized);
  field("engageMessage", &TutorialPopupHelper::engageMessage);
}

namespace {

// Decides what survives in a picture. A part with an interface role stays unless it is a canvas;
// one without a role stays only if it is a rectangle or a graphic effect.
bool IsSeenPart(const Component& part) {
  if (part.interfaceRole != InterfaceRole::None) return part.interfaceRole != InterfaceRole::Canvas;
  return dynamic_cast<const UiRect*>(&part) || dynamic_cast<const GraphicEffect*>(&part);
}

// Nothing that an element does runs in its picture: below a sleeping parent none of it has woken yet.
SceneObject& MakePicture(const SceneObject& element, SceneObject& parent,
                         const std::function<void()>& onPressed) {
  parent.SetActive(false);
  SceneObject& picture = Instantiate(element, &parent);
  std::vector<Ref<SceneObject>> buttons;
  for (Component* const part : picture.GetAllInChildren<Component>(true)) {
    if (IsSeenPart(*part)) continue;
    // Noted before the part is destroyed, as the object must get a plain button again later.
    if (dynamic_cast<Button*>(part)) buttons.emplace_back(part->object());
    DestroyNow(*part);
  }
  // Added after the old parts are gone. The new buttons know nothing of the original's handlers
  // and call onPressed alone.
  for (const Ref<SceneObject>& button : buttons) button->Add<Button>().clicked.Add(onPressed);
  parent.SetActive(true);
  return picture;
}

}  // namespace

// ---- The popup

void TutorialPopup::OnSet(const Any& data) {
  const auto* const given = data.As<TutorialPopupData>();
  if (!given) return;
  // The popup may be set anew while it still shows another element.
  DropPicture();
  popupData = std::make_shared<TutorialPopupData>(*given);
  // The element may have gone before the popup opened. OnClose still calls back, so the caller
  // learns that it is over.
  if (!popupData->rect) return OnClose();
  rectObj = MakePicture(*popupData->rect, *parent, [self = Ref(this)] {
    if (self) self->OnClose();
  });
  OnLateFrame();
  SetToolTipPos();
}

// An element that was pressed for this is still smaller when it opens.
void TutorialPopup::OnLateFrame() {
  if (!rectObj || !popupData || !popupData->rect) return;
  LayOver(RectOf(*rectObj), OutlineOn(*object().GetInParents<Canvas>(), RectOf(*popupData->rect)));
}

// The word stands below an element of the upper half and above one of the lower, nearer to the middle.
void TutorialPopup::SetToolTipPos() {
  constexpr float kShift = 0.4f, kLeast = 100, kArrow = 16, kGrows = 0.5f, kFontSize = 24;
  const Canvas& canvas = *object().GetInParents<Canvas>();
  const Rect element = OutlineOn(canvas, RectOf(*popupData->rect)).Around();
  const bool isUpper = element.Centre().y > 0;
  SceneObject& bubble = tooltip->object();
  // A growth still running from the last time would go on changing the scale set below.
  KillTweens(bubble);
  bubble.SetActive(true);
  tooltip->text->style.size = kFontSize;
  tooltip->text->SetText(popupData->content);
  tooltip->SetSize(widthContent, kLeast);
  UiRect& card = RectOf(bubble);
  // The pivot is on the edge that faces the element, so the bubble opens away from it. It must be
  // set before StandAt, which allows for it.
  card.pivot = {0.5f, isUpper ? 1.0f : 0.0f};  // grows from there
  // Read after SetSize, when the height is known: a card 100 high has its middle 66 from the
  // element's edge, which leaves 16 for the arrow.
  const float step = kArrow + card.Height() / 2;
  // Moves the card towards the middle of the screen: at a width of 360, an element on the right
  // gets it 144 to the left. StandAt may still shift it to fit.
  const float shift = (element.Centre().x > 0 ? -kShift : kShift) * widthContent;
  tooltip->StandAt(canvas, {element.Centre().x + shift, isUpper ? element.y - step : element.Top() + step},
                   element);
  // Flattened only once the card has been placed; it then grows to full height in half a second.
  bubble.SetLocalScale({1, 0});
  TweenScale(bubble, 1, kGrows);
}

void TutorialPopup::DropPicture() {
  tooltip->object().SetActive(false);
  if (rectObj) Destroy(*rectObj);
  // Makes a second call harmless and stops OnLateFrame from placing a picture that is gone.
  rectObj = nullptr;
}

void TutorialPopup::OnClose() {
  // Taken out before anything else, so that a second OnClose, even from within the callback, finds
  // no data and calls nobody twice. The callback comes last, when the picture has been dropped.
  const auto closed = std::exchange(popupData, nullptr);
  SVView::OnClose();
  DropPicture();
  if (closed) Helpers::Callback(closed->OnClose);
}

void TutorialPopup::OnEnabled() {
  SVView::OnEnabled();
  // Cleared as it is read, so the popup closes for one enabling and not for the next.
  if (std::exchange(shouldCloseWhenEnable, false)) OnClose();
}

void TutorialPopup::ShowSample() {
  SceneObject& screen = SceneObject::Make("Screen");
  screen.Add<Canvas>();
  SceneObject& button = Instantiate(*LoadResource<Template>("kit/Button"), &screen);
  RectOf(button).position = {-120, 300};
  OnSet(TutorialPopupData{.rect = button, .content = "Play against others"});
}
void TutorialPopup::ShowSampleLong() {
  // Needs ShowSample before it, for the element comes from there. It is a copy because OnSet
  // replaces popupData.
  const TutorialPopupData shown = *popupData;
  RectOf(*shown.rect).position = {120, -300};
  OnSet(TutorialPopupData{
      .rect = shown.rect,
      .content = "Small tasks, good rewards, and a very long sentence that needs three lines of the card"});
}

// ---- What opens it

void TutorialPopupHelper::OnEnabled() {
  // With NONE the helper listens to nothing and never opens the popup by itself.
  if (engageMessage != MessageBusType::NONE)
    MessageBus::Hear(engageMessage, this, &TutorialPopupHelper::OnEngageMsg);
}

void TutorialPopupHelper::OnEngageMsg(Message& message) {
  constexpr double kStill = 0.15;  // seconds in which the element keeps its place
  const int* const asked = message.data.As<int>();
  // Many helpers can hear the same message; the number in it picks those that answer. A message
  // without an int is passed over.
  if (!asked || *asked != priority) return;
  const std::string content = contentLocalized.empty()
                                  ? contentForPopup
                                  : Localization::Get(contentLocalized, contentForPopup, false, false);
  if (content.empty()) return;
  if (LayoutGroup* const row = object().parent() ? object().parent()->Get<LayoutGroup>() : nullptr) {
    // A layout group could move the element while the popup takes its outline, so it rests for
    // 0.15 seconds. The later call belongs to the row, as that is what it touches.
    row->SetEnabled(false);
    CallLater(kStill, [row] { row->SetEnabled(true); }, {.owner = row});
  }
  SV_Root::Instance()->LoadPopup("TutorialPopup", TutorialPopupData{.rect = object(), .content = content});
}
