/*
 * Turns touches, typed text and frames into the state of buttons, toggles, sliders, scroll views,
 * text fields and drop-down lists, and raises events when it changes. Toggle, Slider, InputField
 * and DropDown keep a value behind two setters: a silent one that stores it and updates the
 * picture, and one that also raises the event on a change, which touches and keys go through.
 * ScrollView gathers drags during the frame, then settles and reports them in OnLateFrame().
 * InputField and DropDown must pass OnDisabled() and OnFrame() on to Control, which undo the press
 * and fade the picture.
 */
#include "engine/ui/controls.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"

DESCRIBE(engine::Control) {
  using engine::Control;
  field("interactable", &Control::interactable);
  field("pressedScale", &Control::pressedScale);
}
DESCRIBE(engine::Button) {
  base<engine::Control>();
  event("click", &engine::Button::clicked);
  event("press", &engine::Button::pressed);
  event("release", &engine::Button::released);
  method("Click", &engine::Button::Click);
}
DESCRIBE(engine::Toggle) {
  using engine::Toggle;
  base<engine::Control>();
  field("on", &Toggle::on_);
  field("mark", &Toggle::mark);
  field("group", &Toggle::group);
  event("change", &Toggle::changed);
  method("SetOn", &Toggle::SetOn);
}
DESCRIBE(engine::ToggleGroup) {
  field("mayBeAllOff", &engine::ToggleGroup::mayBeAllOff);
}
DESCRIBE(engine::Slider) {
  using engine::Slider;
  base<engine::Control>();
  field("min", &Slider::min);
  field("max", &Slider::max);
  field("value", &Slider::value_);
  field("wholeNumbers", &Slider::wholeNumbers);
  field("vertical", &Slider::vertical);
  field("fill", &Slider::fill);
  field("handle", &Slider::handle);
  event("change", &Slider::changed);
}
DESCRIBE(engine::ScrollView) {
  using engine::ScrollView;
  field("content", &ScrollView::content).Required();
  field("horizontal", &ScrollView::horizontal);
  field("vertical", &ScrollView::vertical);
  field("held", &ScrollView::held);
  field("elasticity", &ScrollView::elasticity);
  field("deceleration", &ScrollView::deceleration);
  event("move", &ScrollView::moved);
}
DESCRIBE(engine::InputField) {
  using engine::InputField;
  base<engine::Control>();
  field("text", &InputField::text_);
  field("label", &InputField::label).Required();
  field("placeholder", &InputField::placeholder);
  field("selection", &InputField::selection);
  field("limit", &InputField::limit);
  field("password", &InputField::password);
  field("digits", &InputField::digits);
  event("change", &InputField::changed);
  event("submit", &InputField::submitted);
}
DESCRIBE(engine::DropDown) {
  using engine::DropDown;
  base<engine::Control>();
  field("options", &DropDown::options);
  field("value", &DropDown::value_);
  field("label", &DropDown::label);
  field("list", &DropDown::list).Required();
  event("change", &DropDown::changed);
}

namespace engine {
namespace {

constexpr float kPressTime = 0.12f;
constexpr float kUnusableAlpha = 0.55f;

}  // namespace

bool Control::CanBeUsed() const {
  return interactable && IsInteractable(object());
}

// Only the front hit counts, so something that covers the object makes the press one elsewhere, as
// does a press that hits nothing. One such finger among several is enough.
bool IsPressedElsewhere(const SceneObject& object) {
  return std::ranges::any_of(Fingers(), [&object](const Finger& finger) {
    if (finger.phase != FingerPhase::Pressed) return false;
    const auto hits = HitsAt(finger.position);
    return hits.empty() || !hits.front().object->IsChildOf(object);
  });
}

void Control::Show(bool pressed) {
  if (pressedScale == 1) return;  // its size may be somebody else's
  if (pressed == pressed_ || (pressed && !CanBeUsed())) return;
  // Read only while no tween runs. On a quick second tap the scale may still be on its way back,
  // say at 0.97; taken for the rest, it would leave the control smaller for good.
  if (pressed && !IsTweening(object())) restScale_ = object().LocalScale();
  pressed_ = pressed;
  KillTweens(object());
  TweenScale(object(), pressed ? restScale_ * pressedScale : restScale_, kPressTime).SetRealTime();
}

void Control::OnDisabled() {
  if (!pressed_) return;
  pressed_ = false;
  KillTweens(object());
  object().SetLocalScale(restScale_);
}

// usable_ starts true, so a CanvasGroup is added only once the control has been switched off. Its
// alpha is overwritten at each change of the flag.
void Control::OnFrame() {
  if (interactable == usable_) return;
  usable_ = interactable;
  CanvasGroup& group = object().GetOrAdd<CanvasGroup>();
  group.alpha = usable_ ? 1 : kUnusableAlpha;
}

void Button::Click() {
  if (IsActing() && CanBeUsed()) clicked();
}
void Button::OnPressed(const Touch&) {
  if (CanBeUsed()) pressed();
}

void Toggle::SetSilently(bool on) {
  on_ = on;
  if (mark) mark->SetActive(on);
}

// The toggle that is on can't be switched off by itself unless the group allows none. With A on,
// SetOn(true) on B marks B, unmarks A, raises A's event with false and last B's with true, so A's
// listeners already find B on.
void Toggle::SetOn(bool on) {
  if (on == on_) return;
  if (group && !on && !group->mayBeAllOff && group->Current() == this) return;
  SetSilently(on);
  if (group && on) {
    for (Toggle* other : group->Toggles()) {
      // Not through SetOn(false): its guard would refuse as long as Current() finds the other
      // toggle first.
      if (other != this && other->on_) {
        other->SetSilently(false);
        other->changed(false);
      }
    }
  }
  changed(on);
}

void Toggle::OnClicked(const Touch&) {
  if (CanBeUsed()) SetOn(!on_);
}

std::vector<Toggle*> ToggleGroup::Toggles() const {
  std::vector<Toggle*> own;
  for (Toggle* toggle : FindAllOfType<Toggle>(true)) {
    if (toggle->group == this) own.push_back(toggle);
  }
  return own;
}

Toggle* ToggleGroup::Current() const {
  for (Toggle* toggle : Toggles()) {
    if (toggle->IsOn()) return toggle;
  }
  return nullptr;
}

// min may lie above max: the bounds are sorted for the clamp, while the share still runs from min.
// With min 10, max 0 and value 7 it is -3 / -10 = 0.3. Equal ends give 0 instead of a division by
// zero.
void Slider::SetSilently(float value) {
  value_ = std::clamp(wholeNumbers ? float(Round(value)) : value, std::min(min, max), std::max(min, max));
  const float share = max == min ? 0 : (value_ - min) / (max - min);
  if (UiRect* rect = fill ? fill->Get<UiRect>() : nullptr) {
    rect->anchorMin = {0, 0};
    rect->anchorMax = vertical ? Vec2{1, share} : Vec2{share, 1};
  }
  if (UiRect* rect = handle ? handle->Get<UiRect>() : nullptr) {
    rect->anchorMin = rect->anchorMax = vertical ? Vec2{0.5f, share} : Vec2{share, 0.5f};
    rect->position = {};
  }
}

void Slider::SetValue(float value) {
  const float before = value_;
  SetSilently(value);
  if (value_ != before) changed(value_);
}

// With rect.x at -100, a width of 200 and a touch at 50 the share is 0.75, which between 0 and 10
// sets 7.5. Touches past an end give that end.
void Slider::Follow(const Touch& touch) {
  if (!CanBeUsed()) return;
  // The handle's way is its parent's rectangle, which may be shorter than the slider.
  const SceneObject* way = handle && handle->parent() ? handle->parent() : &object();
  const Rect rect = RectOf(*way).Local();
  const Vec2 point = way->ToLocal(touch.World()).XY();
  const float share = vertical ? (point.y - rect.y) / rect.height : (point.x - rect.x) / rect.width;
  SetValue(Lerp(min, max, Clamp01(share)));
}

Vec2 ScrollView::Range() const {
  const Vec2 window = RectOf(object()).Size(), size = content ? RectOf(*content).Size() : Vec2();
  return {horizontal ? std::max(0.0f, size.x - window.x) : 0,
          vertical ? std::max(0.0f, size.y - window.y) : 0};
}

// Compares the left and top edges of content and window. The content's local position counts as
// one in the window's space, so it must hang directly below the window, unscaled. With the
// window's top at 200, the content at 150 and its top 100 above that, the offset up is 50.
Vec2 ScrollView::Offset() const {
  if (!content) return {};
  const Rect window = RectOf(object()).Local(), inner = RectOf(*content).Local();
  const Vec2 at = content->LocalPosition().XY();
  return {window.x - (at.x + inner.x), at.y + inner.Top() - window.Top()};
}

void ScrollView::SetOffset(Vec2 offset) {
  if (!content || offset == Offset()) return;
  const Vec2 step = offset - Offset();
  content->SetLocalPosition(content->LocalPosition() + Vec3(-step.x, step.y));
}

// pulledTo_ moves along, or the next OnDragged() would set the content back to where the finger
// had pulled it before.
void ScrollView::Shift(Vec2 step) {
  SetOffset(Offset() + step);
  pulledTo_ += step;
}

Vec2 ScrollView::Position() const {
  const Vec2 range = Range(), offset = Offset();
  return {range.x > 0 ? offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetPosition(Vec2 position) {
  const Vec2 range = Range();
  SetOffset(
      {horizontal ? position.x * range.x : Offset().x, vertical ? (1 - position.y) * range.y : Offset().y});
}

// Where nothing can move or give, the finger moves what lies around.
bool ScrollView::TakesDrag(bool along) const {
  const Vec2 range = Range();
  return !held && (along ? vertical : horizontal) && (elasticity > 0 || (along ? range.y : range.x) > 0);
}

void ScrollView::OnDragStarted(const Touch& touch) {
  if (dragged_) return;  // it follows one finger
  finger_ = touch.finger;
  dragged_ = true;
  velocity_ = way_ = {};
  fingerAt_ = touch.World();
  pulledTo_ = Offset();
  windowsCorner_ = RectOf(object()).WorldCorners()[1].XY();
}

void ScrollView::OnDragged(const Touch& touch) {
  if (!dragged_ || touch.finger != finger_) return;
  const Vec3 before = std::exchange(fingerAt_, touch.World());
  // Both points pass through the window's present transform, so a window that moves by itself adds
  // nothing to the finger's step.
  const Vec2 step = object().ToLocal(fingerAt_).XY() - object().ToLocal(before).XY();
  const Vec2 way{horizontal ? -step.x : 0, vertical ? step.y : 0};
  const Vec2 range = Range(), window = RectOf(object()).Size(), offset = Offset();
  // What was pulled beyond an end counts no longer once the content goes on there.
  if (offset.x > 0 && offset.x < range.x) pulledTo_.x = offset.x;
  if (offset.y > 0 && offset.y < range.y) pulledTo_.y = offset.y;
  way_ += way;
  pulledTo_ += way;
  // Beyond an end it follows less and less.
  const auto give = [this](float at, float end, float view) {
    const float beyond = at < 0 ? at : std::max(0.0f, at - end);
    if (beyond == 0 || view <= 0) return at;
    // Nears the window's size but never reaches it: 200 beyond in a window of 1000 gives (1 - 1 /
    // 1.11) * 1000, about 99. Without elasticity the content stays at its end.
    const float given = elasticity > 0 ? (1 - 1 / (std::abs(beyond) * 0.55f / view + 1)) * view : 0;
    return at < 0 ? -given : end + given;
  };
  SetOffset({horizontal ? give(pulledTo_.x, range.x, window.x) : pulledTo_.x,
             vertical ? give(pulledTo_.y, range.y, window.y) : pulledTo_.y});
}

// What a finger holds stays under it while the window's edge moves, but for the content's ends. The wheel
// holds nothing.
void ScrollView::StayUnderFinger() {
  const Vec2 before = std::exchange(windowsCorner_, RectOf(object()).WorldCorners()[1].XY());
  if (windowsCorner_ == before || !IsPressed(object())) return;
  const Vec2 step = object().ToLocal(windowsCorner_).XY() - object().ToLocal(before).XY();
  const Vec2 offset = Offset(), range = Range();
  const auto within = [](float at, float now, float end) {
    return std::clamp(at, std::min(now, 0.0f), std::max(now, end));
  };
  Shift({horizontal ? within(offset.x + step.x, offset.x, range.x) - offset.x : 0,
         vertical ? within(offset.y - step.y, offset.y, range.y) - offset.y : 0});
}

void ScrollView::OnLateFrame() {
  const float step = Time().RealDeltaTime();
  if (!content || step <= 0) return;
  const Vec2 way = std::exchange(way_, {});
  if (dragged_) {
    StayUnderFinger();
    // Smooths the speed over frames: 10 units in 0.02 s are 500 a second, of which a fifth counts,
    // so from rest it becomes 100. A finger that stops before it lifts lets the speed run down.
    velocity_ = Lerp(velocity_, way * (1 / step), Clamp01(step * 10));
  } else {
    Vec2 offset = Offset();
    const Vec2 range = Range();
    const auto glide = [&](float& at, float& speed, float end) {
      const float nearest = std::clamp(at, 0.0f, end);
      if (at != nearest) {
        speed = 0;
        // With elasticity 0.1 a step of 0.05 leaves exp(-1), so 100 beyond become about 37. The
        // snap below ends what the curve alone would never finish.
        const float left = elasticity > 0 ? std::exp(-step / elasticity * 2) : 0;
        at = nearest + (at - nearest) * left;
        if (std::abs(at - nearest) < 0.5f) at = nearest;
      } else if (speed != 0) {
        // The power makes the loss per second the same at any frame rate. With elasticity the
        // glide may run past an end; the next frame then drops the speed and draws it back.
        speed *= std::pow(deceleration, step);
        if (std::abs(speed) < 1) speed = 0;
        at += speed * step;
        if (elasticity <= 0) at = std::clamp(at, 0.0f, end);
      }
    };
    if (horizontal) glide(offset.x, velocity_.x, range.x);
    if (vertical) glide(offset.y, velocity_.y, range.y);
    SetOffset(offset);
  }
  const Vec2 now = Offset();
  // Compares with what was last reported, so moves by SetOffset() or Shift() raise the event too,
  // once a frame at most.
  if (now != lastOffset_) {
    lastOffset_ = now;
    moved(Position());
  }
}

void InputField::OnCreated() {
  Show();
}

// Filters before it cuts, so dropped characters don't use up the limit: with digits and a limit of
// 3, "12a45" becomes "124". It works on code points, lest a cut split a UTF-8 sequence.
void InputField::SetSilently(std::string_view text) {
  selected_ = false;
  std::u32string letters = ToUtf32(text);
  std::erase_if(letters, [this](char32_t c) { return c < 32 || (digits && (c < '0' || c > '9')); });
  if (limit > 0 && letters.size() > size_t(limit)) letters.resize(size_t(limit));
  text_ = ToUtf8(letters);
  Show();
}

void InputField::SetText(std::string_view text) {
  const std::string before = text_;
  SetSilently(text);
  if (text_ != before) changed(text_);
}

void InputField::Focus() {
  if (focused_ || !CanBeUsed()) return;
  focused_ = true;
  inputEvents().text.Add(this, &InputField::Typed);
  inputEvents().key.Add(this, &InputField::Pressed);
  Show();
}

void InputField::SelectAll() {
  Focus();
  selected_ = focused_ && !text_.empty();
  Show();
}

void InputField::OnClicked(const Touch&) {
  Focus();
  selected_ = false;
  Show();
}

void InputField::Leave() {
  if (!focused_) return;
  focused_ = selected_ = false;
  inputEvents().text.Remove(this, &InputField::Typed);
  inputEvents().key.Remove(this, &InputField::Pressed);
  Show();
}

void InputField::OnDisabled() {
  Control::OnDisabled();
  Leave();
}

void InputField::OnFrame() {
  Control::OnFrame();
  if (focused_ && IsPressedElsewhere(object())) Leave();
}

void InputField::Typed(std::string_view text) {
  SetText((selected_ ? "" : text_) + std::string(text));
}

void InputField::Pressed(std::string_view key) {
  if (key == "Backspace") {
    std::u32string letters = ToUtf32(selected_ ? "" : text_);
    if (!letters.empty()) letters.pop_back();
    SetText(ToUtf8(letters));
  } else if (key == "Return") {
    // Before the event, so that a listener may call Focus() again and the field keeps it.
    Leave();
    submitted(text_);
  }
}

void InputField::Show() {
  if (placeholder) placeholder->SetActive(text_.empty() && !focused_);
  if (!label) return;
  std::string shown = text_;
  if (password) {
    shown.clear();
    for (size_t i = 0; i < ToUtf32(text_).size(); ++i) shown += "•";
  }
  label->SetPlainText(focused_ && !selected_ ? shown + "|" : shown);
  if (!selection) return;
  selection->SetActive(selected_);
  RectOf(*selection).SetWidth(std::min(label->PreferredSize().x, RectOf(label->object()).Width()));
}

void DropDown::SetSilently(int value) {
  value_ = options.empty() ? 0 : std::clamp(value, 0, int(options.size()) - 1);
  if (label) label->SetPlainText(options.empty() ? "" : options[value_]);
}

void DropDown::SetValue(int value) {
  const int before = value_;
  SetSilently(value);
  if (value_ != before) changed(value_);
}

void DropDown::OnClicked(const Touch&) {
  if (!CanBeUsed() || !list) return;
  opened_ ? Close() : Open();
}

void DropDown::Open() {
  Canvas* const canvas = object().GetInParents<Canvas>();
  if (opened_ || !list || !canvas) return;
  SceneObject& copy = Instantiate(*list, &canvas->object());
  opened_ = copy;
  UiRect& place = RectOf(copy);
  // A fixed anchor, because the copy now hangs from the canvas: a stretched one would take its
  // size from there. Size and position are then set to those of the list.
  place.anchorMin = place.anchorMax = {0.5f, 0.5f};
  place.SetSize(RectOf(*list).Size());
  copy.SetPosition(list->Position());

  const ScrollView* const view = copy.GetInChildren<ScrollView>(true);
  SceneObject& choices = view ? *view->content : copy;
  // The choices are copies of this first child, which must exist and carry a Button itself; its
  // label may lie deeper. It is hidden once they are made.
  SceneObject& pattern = *choices.children().front();
  for (int i = 0; i < int(options.size()); ++i) {
    SceneObject& choice = Instantiate(pattern, &choices);
    choice.SetActive(true);
    if (Label* text = choice.GetInChildren<Label>(true)) text->SetPlainText(options[size_t(i)]);
    choice.Get<Button>()->clicked.Add(this, [this, i] {
      Close();
      SetValue(i);
    });
  }
  pattern.SetActive(false);
  copy.SetActive(true);
}

void DropDown::Close() {
  if (opened_) Destroy(*opened_);
  opened_ = {};
}

// The open copy hangs from the canvas, not from this object, so it wouldn't go away with it.
void DropDown::OnDisabled() {
  Control::OnDisabled();
  Close();
}

void DropDown::OnFrame() {
  Control::OnFrame();
  // A press on the drop-down itself doesn't count here: it would close the list, and the click
  // that follows would open it again.
  if (opened_ && IsPressedElsewhere(object()) && IsPressedElsewhere(*opened_)) Close();
}

}  // namespace engine
