#pragma once

#include "engine/input/touch.h"
#include "engine/ui/graphic.h"

namespace engine {

// Something to press. It answers at once: its picture sinks while the finger is on it, and fades while it
// can't be used.
class Control : public Component, public TouchTarget {
 public:
  bool interactable = true;
  float pressedScale = 0.95f;
  Ref<Component> dims;  // a CanvasGroup that shows whether it can be used

  bool CanBeUsed() const;
  void OnEntered(const Touch&) override { Show(true); }
  void OnLeft(const Touch&) override { Show(false); }
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void Show(bool pressed);
  Vec2 restScale_{1, 1};
  bool pressed_ = false, usable_ = true;
};

// A finger came down in this frame, and neither on that object nor on anything below it.
bool IsPressedElsewhere(const SceneObject& object);

class Button : public Control {
 public:
  Event<> clicked;
  Event<> pressed, released;  // for what goes on while a finger holds it
  // As a finger would, when it can be used.
  void Click();
  void OnClicked(const Touch&) override { Click(); }
  void OnPressed(const Touch&) override;
  void OnReleased(const Touch&) override { released(); }
};

class ToggleGroup;

class Toggle : public Control {
 public:
  Event<bool> changed;
  Ref<SceneObject> mark;  // active while it is on
  Ref<ToggleGroup> group;

  bool IsOn() const { return on_; }
  void SetOn(bool on);        // raises the event when that is a change
  void SetSilently(bool on);  // raises nothing
  void OnCreated() override { SetSilently(on_); }
  void OnClicked(const Touch&) override;

 private:
  DESCRIBED;
  bool on_ = false;
};

// Of its toggles one is on.
class ToggleGroup : public Component {
 public:
  bool mayBeAllOff = false;
  std::vector<Toggle*> Toggles() const;
  Toggle* Current() const;
};

class Slider : public Control {
 public:
  Event<float> changed;
  float min = 0, max = 1;
  bool wholeNumbers = false;
  bool vertical = false;
  Ref<SceneObject> fill, handle;  // stretched over, and moved along, their parents' rectangles

  float Value() const { return value_; }
  void SetValue(float value);
  void SetSilently(float value);
  void OnCreated() override { SetSilently(value_); }
  void OnPressed(const Touch& touch) override { Follow(touch); }
  void OnDragged(const Touch& touch) override { Follow(touch); }
  bool TakesDrag(bool along) const override { return along == vertical && CanBeUsed(); }
  bool TakesWheel() const override { return false; }

 private:
  DESCRIBED;
  void Follow(const Touch& touch);
  float value_ = 0;
};

// Shows a part of something larger, which a finger moves. Its own object is the window; the content hangs at
// the window's upper left corner.
class ScrollView : public Component, public TouchTarget {
 public:
  Event<Vec2> moved;
  Ref<SceneObject> content;
  bool horizontal = false, vertical = true;
  bool held = false;            // no finger moves it
  float elasticity = 0.1f;      // seconds in which it comes back from beyond an end; 0: it stops there
  float deceleration = 0.135f;  // the share of its speed that it keeps for a second

  // 0 is left and bottom, 1 right and top.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  // How far the content has gone: to the left and up.
  Vec2 Offset() const;
  void SetOffset(Vec2 offset);
  Vec2 Range() const;  // the furthest offset
  // Moves the content as if it had always been there: a drag under way goes on from its new place.
  void Shift(Vec2 step);
  void Stop() { velocity_ = {}; }
  bool IsDragged() const { return dragged_; }
  // How far a finger or the wheel has dragged it in this frame, whatever else moves the content.
  Vec2 DragStep() const { return way_; }

  bool TakesDrag(bool along) const override;
  void OnDragPossible(const Touch&) override { Stop(); }
  void OnDragStarted(const Touch& touch) override;
  void OnDragged(const Touch& touch) override;
  void OnDragEnded(const Touch& touch) override { dragged_ &= touch.finger != finger_; }
  void OnDisabled() override { dragged_ = false, Stop(); }
  void OnLateFrame() override;

 private:
  void StayUnderFinger();
  Vec2 velocity_, lastOffset_;
  Vec3 fingerAt_;       // that drags it, in the world
  Vec2 way_;            // that it went since the last frame
  Vec2 pulledTo_;       // the offset it asks for, which may lie beyond an end
  Vec2 windowsCorner_;  // in the world, as it was in the last frame
  bool dragged_ = false;
  int finger_ = 0;
};

// A text that the player types.
class InputField : public Control {
 public:
  Event<const std::string&> changed, submitted;
  Ref<Label> label;
  Ref<SceneObject> placeholder;  // seen while there is no text
  Ref<SceneObject> selection;    // lies behind the text while all of it is selected
  int limit = 0;                 // in characters; 0: none
  bool password = false;
  bool digits = false;  // takes nothing else

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);
  void SetSilently(std::string_view text);
  bool IsFocused() const { return focused_; }
  void Focus();
  void SelectAll();  // what is typed next takes its place
  void Leave();
  void OnCreated() override;
  void OnClicked(const Touch&) override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  DESCRIBED;
  void Typed(std::string_view text);
  void Pressed(std::string_view key);
  void Show();
  std::string text_;
  bool focused_ = false, selected_ = false;
};

// Opens a list of choices, over all else on its canvas. A press elsewhere closes it.
class DropDown : public Control {
 public:
  Event<int> changed;
  std::vector<std::string> options;
  Ref<Label> label;
  // Inactive: what opens is a copy, in its place. Its first child, or that of what it scrolls, is the pattern
  // of a choice: a button with a label.
  Ref<SceneObject> list;

  int Value() const { return value_; }
  void SetValue(int value);
  void SetSilently(int value);
  void Open();
  void Close();
  void OnCreated() override { SetSilently(value_); }
  void OnClicked(const Touch&) override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  DESCRIBED;
  int value_ = 0;
  Ref<SceneObject> opened_;
};

}  // namespace engine
