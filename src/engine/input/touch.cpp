/*
 * Turns raw fingers, wheel turns and keys into calls on the TouchTargets of scene objects and into
 * input events. FingerDown, KeyDown and the like only queue what happened; once a frame Step
 * drains that queue, updates the fingers that can be polled and tells the targets. A press starts
 * at the topmost hit that HitsAt finds, stays with the target found there, and may later gain an
 * object that takes its drag. Handlers can end presses or disable input while they are being told,
 * so the code hands out copies and looks presses up again afterwards.
 */
#include "engine/input/touch.h"

#include "engine/app/app.h"
#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

constexpr float kDragDistance = 10;
// Lane keys act as fingers with ids from 1000 up, so "F" is 1001. The wheel's touch carries -2 but
// gets no entry in fingers_.
constexpr int kFirstLaneFinger = 1000, kWheelFinger = -2;
constexpr float kNotch = 0.1f;          // of the screen's height
constexpr float kWheelSeconds = 0.07f;  // in which most of the way is gone
constexpr std::string_view kLaneKeys[] = {"D", "F", "J", "K"};

struct RawInput {
  enum class Kind : uint8_t { Down, Move, Up, Wheel, Key, Text } kind;
  int finger = 0;
  Vec2 point;
  std::string text;
  float notches = 0;  // of the wheel
  // Taken when the input is queued, so that Handle can work out how long a press waited for its
  // frame.
  double time = Time().RealTime();
};

// One finger that holds on to what it pressed.
struct Press {
  Touch touch;
  Ref<SceneObject> target;   // or none: it pressed nothing that cares
  Ref<SceneObject> dragged;  // whoever takes the drag
  // Whether the target was last told OnEntered, and so is still owed an OnLeft.
  bool inside = true;
};

// Only the topmost hit counts: where another object covers the target, the press isn't over it and
// lifting there is no click. A press whose target was taken away is never over anything.
bool IsOver(const Press& press) {
  const std::vector<TouchHit> hits = HitsAt(press.touch.position);
  return !hits.empty() && press.target && hits.front().object->IsChildOf(*press.target);
}

// An exception from one component is logged and the next ones are still told. An object that is
// inactive in the hierarchy hears nothing, not even the end of a press or drag.
template <class Call>
void Tell(const Ref<SceneObject>& target, Call call) {
  if (!target || !target->IsActiveInHierarchy()) return;
  // A target may add components, or go, as it is told.
  std::vector<Ref<Component>> components;
  for (const auto& component : target->components()) components.emplace_back(component.get());
  for (const Ref<Component>& component : components) {
    if (!component || !component->IsActing()) continue;
    auto* taker = dynamic_cast<TouchTarget*>(component.Get());
    if (!taker) continue;
    try {
      call(*taker);
    } catch (...) {
      LogCurrentException(component ? component->Path() : "touch");
    }
  }
}

// The nearest object from `from` upwards that has an acting target of which `fits` is true.
template <class Fits>
SceneObject* FindTarget(SceneObject* from, Fits fits) {
  for (SceneObject* object = from; object; object = object->parent()) {
    for (const auto& component : object->components()) {
      const auto* target =
          component->IsActing() ? dynamic_cast<const TouchTarget*>(component.get()) : nullptr;
      if (target && fits(*target)) return object;
    }
  }
  return nullptr;
}

}  // namespace

class TouchSystem {
 public:
  void Queue(RawInput input) { queue_.push_back(std::move(input)); }

  void Step() {
    // Lifted and cancelled fingers stay listed until the next step begins, so that code polling
    // once a frame gets to see that phase.
    std::erase_if(fingers_, [](const Finger& f) {
      return f.phase == FingerPhase::Released || f.phase == FingerPhase::Cancelled;
    });
    for (Finger& finger : fingers_) {
      finger.phase = FingerPhase::Still;
      finger.delta = {};
    }
    // The queue is swapped out first: what Handle puts back, or a handler adds, waits for the next
    // frame instead of growing the list during the loop.
    std::vector<RawInput> now;
    now.swap(queue_);
    for (RawInput& input : now) Handle(input);
    if (wheel_) TurnWheel();
  }

  // Disabling cancels the fingers that are down, and enabling doesn't bring them back; they have
  // to press anew. The presses are swapped out before the handlers run, so one that asks IsPressed
  // already gets false.
  void SetEnabled(bool enabled) {
    enabled_ = enabled;
    if (enabled) return;
    EndWheel();
    for (Finger& finger : fingers_) finger.phase = FingerPhase::Cancelled;
    std::vector<Press> ended;
    ended.swap(presses_);
    for (const Press& press : ended) {
      if (press.dragged) Tell(press.dragged, [&](TouchTarget& t) { t.OnDragEnded(press.touch); });
      Cancel(press);
    }
  }

  bool IsPressed(const SceneObject& object) const {
    // Goes by the object that was hit, not by the target, so it stays true after EndPressesOn
    // until the finger lifts.
    return std::ranges::any_of(
        presses_, [&](const Press& press) { return press.touch.hit && press.touch.hit->IsChildOf(object); });
  }

  // Takes the target off the matching presses but keeps the presses: their fingers are still
  // tracked, and a drag goes on or can still begin. Without a target, lifting brings neither
  // OnReleased nor OnClicked. The copies are made before the target is cleared because Cancel has
  // to tell it.
  void EndPressesOn(const SceneObject& object) {
    std::vector<Press> ended;
    for (Press& press : presses_) {
      if (!press.target || !press.target->IsChildOf(object)) continue;
      ended.push_back(press);
      press.target = {};
      press.inside = false;
    }
    for (const Press& press : ended) Cancel(press);
  }

  std::vector<Finger> fingers_;
  InputEvents events;
  std::vector<HitArea*> areas;
  std::vector<Vec2> lanePoints;
  uint64_t lastSerial = 0;
  bool enabled_ = true, multiTouch = true;
  // Holds a value only while a Down is being handled; at other times PressAge has no answer.
  std::optional<double> pressAge;

  static uint64_t Serial(const HitArea& area) { return area.serial_; }

 private:
  void Handle(RawInput& input) {
    switch (input.kind) {
      case RawInput::Kind::Key:
        if (!enabled_) return;
        return input.text == "Escape" ? events.back.Raise() : events.key.Raise(input.text);
      case RawInput::Kind::Text: return enabled_ ? events.text.Raise(input.text) : void();
      case RawInput::Kind::Wheel: return enabled_ ? BeginWheel(input) : void();
      case RawInput::Kind::Down:
        pressAge = Time().FrameRealTime() - input.time;
        Down(input);
        return pressAge.reset();
      default: break;
    }
    // One id can be listed twice, lifted and then pressed anew, so only an entry that is still on
    // counts. Moves and lifts of an unknown or cancelled finger are dropped.
    const auto finger = std::find_if(fingers_.begin(), fingers_.end(),
                                     [&](const Finger& f) { return f.id == input.finger && IsOn(f); });
    if (finger == fingers_.end()) return;
    // A finger that is polled must be seen pressed in one frame before it is seen lifted.
    if (finger->phase == FingerPhase::Pressed) return Queue(std::move(input));
    // Reached only in a later step than the press. Until then the finger's moves and its lift are
    // all put back, so they keep their order.
    if (input.kind == RawInput::Kind::Move) {
      Move(*finger, input.point);
    } else {
      Up(*finger);
    }
  }

  static void Cancel(const Press& press) {
    Tell(press.target, [&](TouchTarget& t) { t.OnCancelled(press.touch); });
    if (press.inside) Tell(press.target, [&](TouchTarget& t) { t.OnLeft(press.touch); });
  }

  static bool IsOn(const Finger& f) {
    return f.phase != FingerPhase::Released && f.phase != FingerPhase::Cancelled;
  }

  void Down(const RawInput& input) {
    if (!enabled_) return;
    EndWheel();
    const bool any = std::any_of(fingers_.begin(), fingers_.end(), IsOn);
    // With multi-touch off, a further finger gets no entry at all, so its later moves and lift
    // find nothing to act on.
    if (any && !multiTouch) return;
    fingers_.push_back({input.finger, FingerPhase::Pressed, input.point, input.point, {}});
    events.fingerPressed(fingers_.back());
    const std::vector<TouchHit> hits = HitsAt(input.point);
    if (hits.empty()) return events.pressedNothing(input.point);
    Press press{
        {input.finger, input.point, input.point, {}, hits.front().object, hits.front().camera}, {}, {}};
    // This may find none. The press is kept all the same, so that IsPressed answers for the object
    // that was hit.
    press.target = FindTarget(hits.front().object, [](const TouchTarget&) { return true; });
    presses_.push_back(press);
    Tell(press.target, [&](TouchTarget& t) { t.OnEntered(press.touch); });
    Tell(press.target, [&](TouchTarget& t) { t.OnPressed(press.touch); });
    // No drag has begun yet: the nearest taker for each direction hears that one may follow. An
    // object that takes both directions is told twice.
    for (const bool vertical : {false, true}) {
      const Ref<SceneObject> mover = FindTarget(
          press.touch.hit.Get(), [vertical](const TouchTarget& t) { return t.TakesDrag(vertical); });
      Tell(mover, [&](TouchTarget& t) { t.OnDragPossible(press.touch); });
    }
  }

  Press* Find(int finger) {
    const auto found = std::find_if(presses_.begin(), presses_.end(),
                                    [&](const Press& p) { return p.touch.finger == finger; });
    return found == presses_.end() ? nullptr : &*found;
  }

  void Move(Finger& finger, Vec2 point) {
    finger.phase = FingerPhase::Moved;
    const Vec2 step = point - finger.position;
    finger.delta += step;
    finger.position = point;
    const int id = finger.id;
    events.fingerMoved(Finger(finger));
    Press* press = Find(id);
    if (!press) return;
    press->touch.position = point;
    press->touch.delta = step;
    // What is told below may end this press.
    const bool over = IsOver(*press), was = std::exchange(press->inside, over);
    Press now = *press;
    if (over != was) {
      Tell(now.target, [&](TouchTarget& t) { over ? t.OnEntered(now.touch) : t.OnLeft(now.touch); });
    }
    Tell(now.target, [&](TouchTarget& t) { t.OnMoved(now.touch); });
    // Measured from where the press started, not from the last move: from (0, 0) to (6, 8) the
    // length is 10, just enough, and as 8 > 6 the drag is vertical. Equal parts count as
    // horizontal. A taker once found keeps the drag whichever way the finger turns; without one,
    // the next move searches again.
    const Vec2 way = point - now.touch.start;
    if (!now.dragged && way.Length() >= kDragDistance && now.touch.hit) {
      const bool vertical = std::abs(way.y) > std::abs(way.x);
      now.dragged =
          FindTarget(now.touch.hit.Get(), [&](const TouchTarget& t) { return t.TakesDrag(vertical); });
      if (!now.dragged) return;
      // Looked up anew, because the handlers told above may have removed the press or shifted it
      // within the vector.
      if ((press = Find(id))) press->dragged = now.dragged;
      Tell(now.dragged, [&](TouchTarget& t) { t.OnDragStarted(now.touch); });
    }
    if (now.dragged) Tell(now.dragged, [&](TouchTarget& t) { t.OnDragged(now.touch); });
  }

  void Up(Finger& finger) {
    finger.phase = FingerPhase::Released;
    finger.delta = {};
    const int id = finger.id;
    events.fingerReleased(Finger(finger));
    Press* found = Find(id);
    if (!found) return;
    const Press press = *found;
    // Removed before the targets are told, so in their handlers IsPressed no longer counts this
    // press. They hear of the drag's end first, then release, click and leaving. A press that
    // became a drag never clicks, even when it ends over its target.
    presses_.erase(presses_.begin() + (found - presses_.data()));
    const bool over = IsOver(press);
    if (press.dragged) Tell(press.dragged, [&](TouchTarget& t) { t.OnDragEnded(press.touch); });
    Tell(press.target, [&](TouchTarget& t) { t.OnReleased(press.touch); });
    if (over && !press.dragged) Tell(press.target, [&](TouchTarget& t) { t.OnClicked(press.touch); });
    if (press.inside) Tell(press.target, [&](TouchTarget& t) { t.OnLeft(press.touch); });
  }

  // It leaves what it moved for what lies under the pointer now, and everything to a finger that presses.
  void BeginWheel(const RawInput& input) {
    if (!presses_.empty()) return;
    const std::vector<TouchHit> hits = HitsAt(input.point);
    const Ref<SceneObject> mover =
        hits.empty() ? nullptr
                     : FindTarget(hits.front().object, [](const TouchTarget& t) { return t.TakesWheel(); });
    // While the same object lies under the pointer the drag goes on, and new notches add to the
    // way still to go.
    if (wheel_ && wheel_->dragged != mover) EndWheel();
    if (!mover) return;
    if (!wheel_) {
      const Touch touch{kWheelFinger, input.point, input.point, {}, hits.front().object, hits.front().camera};
      wheel_ = Press{touch, {}, mover};
      wheelWay_ = 0;
      Tell(mover, [&](TouchTarget& t) { t.OnDragStarted(touch); });
    }
    // Turned down, it shows what lies below: the content goes up.
    wheelWay_ -= input.notches * kNotch * ScreenSize().y;
  }

  void TurnWheel() {
    // Takes a share of the rest that depends on elapsed time, so the speed is the same at any
    // frame rate: with 100 to go, a frame of 0.07 seconds moves about 63 and leaves 37.
    const float step = wheelWay_ * (1 - std::exp(-Time().RealDeltaTime() / kWheelSeconds));
    wheelWay_ -= step;
    wheel_->touch.delta = {0, step};
    wheel_->touch.position.y += step;
    const Press now = *wheel_;
    Tell(now.dragged, [&](TouchTarget& t) { t.OnDragged(now.touch); });
    // The rest shrinks but would not reach zero by itself, so the last bit below 1 is dropped and
    // the drag ends.
    if (std::abs(wheelWay_) < 1) EndWheel();
  }

  void EndWheel() {
    // Emptied before the handler runs, so that an EndWheel called from within it finds nothing and
    // OnDragEnded comes once.
    const std::optional<Press> ended = std::exchange(wheel_, {});
    if (ended) Tell(ended->dragged, [&](TouchTarget& t) { t.OnDragEnded(ended->touch); });
  }

  std::optional<Press> wheel_;  // what the mouse wheel drags
  float wheelWay_ = 0;          // that it has still to go
  std::vector<RawInput> queue_;
  // Find gives pointers into this vector; they hold only until a press is added or removed, which
  // a handler can cause.
  std::vector<Press> presses_;
};

namespace {
TouchSystem& touches() {
  return PerRun<TouchSystem>();
}
const bool touchRegistered = AddFrameStep(FrameStep::Input, [] { touches().Step(); });
}  // namespace

Vec3 Touch::World() const {
  return camera ? camera->ToWorld(position) : Vec3();
}

HitArea::HitArea() : serial_(++touches().lastSerial) {
  touches().areas.push_back(this);
}
HitArea::~HitArea() {
  // The list holds bare pointers, so an area must leave it as it goes, or HitsAt would follow a
  // dead one.
  if (IsPlaying()) std::erase(touches().areas, this);
}

bool HitArea::Contains(Vec3 world) const {
  const Vec2 p = object().ToLocal(world).XY() - offset;
  // The rectangle is centred on the offset and includes its edges: size (4, 2) with offset (1, 0)
  // covers x from -1 to 3 and y from -1 to 1.
  if (shape == Shape::Rectangle) return std::abs(p.x) <= size.x / 2 && std::abs(p.y) <= size.y / 2;
  bool inside = false;
  // Counts the edges that lie to the right of the point at its height; an odd number means inside.
  // In a square from (0, 0) to (2, 2), the point (1, 1) has only the edge at x = 2 to its right.
  // Level edges fail the first test, which also keeps the division from a zero divisor. Without
  // points the loop doesn't run and nothing is inside.
  for (size_t i = 0, last = points.size() - 1; i < points.size(); last = i++) {
    const Vec2 a = points[i], b = points[last];
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
  }
  return inside;
}

// The order is the contract: callers take the front hit as the topmost. Later cameras come before
// earlier ones, and within a camera what the canvases collect comes before the hit areas.
std::vector<TouchHit> HitsAt(Vec2 point) {
  std::vector<TouchHit> hits;
  std::vector<Camera*> cameras = Camera::All();
  for (size_t i = cameras.size(); i-- > 0;) {
    Camera& camera = *cameras[i];
    if (camera.target) continue;
    const Vec2 place = camera.ToViewport(camera.ToWorld(point));
    if (place.x < 0 || place.x > 1 || place.y < 0 || place.y > 1) continue;
    const Vec3 world = camera.ToWorld(point);
    Canvas::CollectHits(camera, world, hits);
    struct Found {
      HitArea* area;
      float z;
    };
    std::vector<Found> found;
    for (HitArea* area : touches().areas) {
      if (area->IsActing() && camera.Shows(area->object()) && area->Contains(world)) {
        found.push_back({area, area->object().Position().z});
      }
    }
    // The smaller z is in front. At equal z the area made first wins, which keeps the order the
    // same from call to call.
    std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
      return a.z != b.z ? a.z < b.z : TouchSystem::Serial(*a.area) < TouchSystem::Serial(*b.area);
    });
    for (const Found& f : found) hits.push_back({&f.area->object(), &camera});
  }
  return hits;
}

const std::vector<Finger>& Fingers() {
  return touches().fingers_;
}
InputEvents& inputEvents() {
  return touches().events;
}
bool IsPressed(const SceneObject& object) {
  return touches().IsPressed(object);
}
void EndPressesOn(const SceneObject& object) {
  touches().EndPressesOn(object);
}
void SetInputEnabled(bool enabled) {
  touches().SetEnabled(enabled);
}
bool IsInputEnabled() {
  return touches().enabled_;
}
void SetMultiTouch(bool enabled) {
  touches().multiTouch = enabled;
}
void SetLaneKeyPoints(std::vector<Vec2> points) {
  touches().lanePoints = std::move(points);
}
std::optional<double> PressAge() {
  return touches().pressAge;
}
bool IsLaneKey(int finger) {
  return finger >= kFirstLaneFinger && finger < kFirstLaneFinger + int(std::size(kLaneKeys));
}

void FingerDown(int id, Vec2 point) {
  touches().Queue({RawInput::Kind::Down, id, point, {}});
}
void FingerMove(int id, Vec2 point) {
  touches().Queue({RawInput::Kind::Move, id, point, {}});
}
void FingerUp(int id) {
  touches().Queue({RawInput::Kind::Up, id, {}, {}});
}
void WheelTurned(Vec2 point, float notches) {
  touches().Queue({RawInput::Kind::Wheel, kWheelFinger, point, {}, notches});
}

void KeyDown(std::string_view name) {
  const std::vector<Vec2>& points = touches().lanePoints;
  // A name that is no lane key gives 4, the size of the table. A lane key acts as a finger only if
  // it has a point: with two points set, "D" and "F" press the screen while "J" and "K" go out as
  // ordinary keys.
  const size_t lane = std::find(std::begin(kLaneKeys), std::end(kLaneKeys), name) - std::begin(kLaneKeys);
  if (lane < points.size() && lane < std::size(kLaneKeys)) {
    FingerDown(kFirstLaneFinger + int(lane), points[lane]);
  } else {
    touches().Queue({RawInput::Kind::Key, 0, {}, std::string(name)});
  }
}

void KeyUp(std::string_view name) {
  const size_t lane = std::find(std::begin(kLaneKeys), std::end(kLaneKeys), name) - std::begin(kLaneKeys);
  // Sent whether or not the lane has a point now, so a finger is lifted even if the points changed
  // while its key was down. If no such finger is down, Handle drops it.
  if (lane < std::size(kLaneKeys)) FingerUp(kFirstLaneFinger + int(lane));
}

void TextTyped(std::string_view text) {
  touches().Queue({RawInput::Kind::Text, 0, {}, std::string(text)});
}

}  // namespace engine

DESCRIBE_ENUM(engine::HitArea::Shape) {
  value("Rectangle", engine::HitArea::Shape::Rectangle);
  value("Polygon", engine::HitArea::Shape::Polygon);
}
// Contains reads size only for a Rectangle and points only for a Polygon; offset shifts both.
DESCRIBE(engine::HitArea) {
  using engine::HitArea;
  field("shape", &HitArea::shape);
  field("offset", &HitArea::offset);
  field("size", &HitArea::size);
  field("points", &HitArea::points);
}
