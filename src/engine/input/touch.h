#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"
#include "engine/object/object.h"
#include "engine/time/event.h"

namespace engine {

class Camera;

// Points are screen points: rendered pixels from the lower left.

enum class FingerPhase : uint8_t { Pressed, Moved, Still, Released, Cancelled };

struct Finger {
  int id = 0;
  FingerPhase phase = FingerPhase::Pressed;
  Vec2 start, position, delta;  // delta: since the frame before
};
// Those on the screen, and those that were lifted in this frame.
const std::vector<Finger>& Fingers();

// What a target is told of a finger.
struct Touch {
  int finger = 0;
  Vec2 start, position, delta;
  Ref<SceneObject> hit;  // the very object that was pressed, the target or one below it
  Ref<Camera> camera;    // through which it was seen
  Vec3 World() const;    // the finger's place in the world
};

// A component that takes touches on its object and on what lies below it. Whoever takes the press also gets
// its moves and its release, wherever the finger is then.
class TouchTarget {
 public:
  virtual ~TouchTarget() = default;
  virtual void OnPressed(const Touch&) {}
  virtual void OnMoved(const Touch&) {}
  virtual void OnReleased(const Touch&) {}
  // In place of the release: input was switched off in the middle of the press.
  virtual void OnCancelled(const Touch& touch) { OnReleased(touch); }
  // The finger comes onto the pressed target and leaves it again; lifting it is leaving too.
  virtual void OnEntered(const Touch&) {}
  virtual void OnLeft(const Touch&) {}
  // Released over the target, and not dragged.
  virtual void OnClicked(const Touch&) {}

  // Whether the target takes a finger that has moved by 10 pixels in that direction.
  virtual bool TakesDrag(bool /*vertical*/) const { return false; }
  // The mouse wheel drags what lies under the pointer, as a finger would that pressed nothing.
  virtual bool TakesWheel() const { return TakesDrag(true); }
  virtual void OnDragPossible(const Touch&) {}  // a finger came down that it would take
  virtual void OnDragStarted(const Touch&) {}
  virtual void OnDragged(const Touch&) {}
  virtual void OnDragEnded(const Touch&) {}
};

// An area of the world that takes touches for the targets on its object or above.
class HitArea : public Component {
 public:
  enum class Shape : uint8_t { Rectangle, Polygon };
  HitArea();
  ~HitArea() override;

  Shape shape = Shape::Rectangle;
  Vec2 offset;
  Vec2 size{1, 1};
  std::vector<Vec2> points;  // of a polygon, around the offset

  bool Contains(Vec3 world) const;

 private:
  friend class TouchSystem;
  uint64_t serial_;
};

// All that takes touches under a point, the front first: higher cameras, then widgets as drawn, then hit
// areas by z, the earliest made first among equals.
struct TouchHit {
  SceneObject* object;
  Camera* camera;
};
std::vector<TouchHit> HitsAt(Vec2 point);

struct InputEvents {
  Event<const Finger&> fingerPressed, fingerMoved, fingerReleased;  // every finger, whatever it hits
  Event<Vec2> pressedNothing;
  Event<> back;                  // the Escape key
  Event<std::string_view> key;   // any other key by its name: "R", "Return"
  Event<std::string_view> text;  // what was typed
};
InputEvents& inputEvents();

// Whether a finger lies on that object, or on what it holds.
bool IsPressed(const SceneObject& object);
// Such presses end as cancelled. A drag goes on.
void EndPressesOn(const SceneObject& object);
// Ends presses under way as cancelled.
void SetInputEnabled(bool enabled);
bool IsInputEnabled();
void SetMultiTouch(bool enabled);

// The four keys D, F, J and K press here, each like a finger of its own.
void SetLaneKeyPoints(std::vector<Vec2> points);
// Whether that finger is one of them: it presses, and never moves.
bool IsLaneKey(int finger);

// While somebody is told of a press: how long before this frame it came, in real time. Else none.
std::optional<double> PressAge();

// The one door for all input: the window's events and tests come through here. It acts in the next frame's
// first step.
void FingerDown(int id, Vec2 point);
void FingerMove(int id, Vec2 point);
void FingerUp(int id);
void WheelTurned(Vec2 point, float notches);  // up is positive
void KeyDown(std::string_view name);
void KeyUp(std::string_view name);
void TextTyped(std::string_view text);

}  // namespace engine
