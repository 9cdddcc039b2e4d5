#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "engine/data/math.h"
#include "engine/object/ref.h"

namespace engine {

class SceneObject;
struct Curve;

// clang-format off
enum class Ease : uint8_t {
  Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack,
  InBounce, OutBounce, InOutBounce,
};
// clang-format on
// The share of the way at the share `t` of the time, both from 0 to 1 (some eases overshoot).
float Apply(Ease ease, float t);

enum class Loop : uint8_t { Restart, BackAndForth };

// Names a running tween or sequence; a copy names the same one. Every call on one that has ended does
// nothing. The default ease is OutQuad, the default time is the game's. It begins in the next tween step,
// runs on while its target is inactive and ends silently when that dies.
class Tween {
 public:
  Tween& SetEase(Ease ease);
  Tween& SetEase(const Curve& curve);
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int times, Loop loop = Loop::Restart);  // how often it runs; -1: endless
  Tween& SetRealTime(bool realTime = true);
  Tween& SetBackwards();  // from the given value to where it is
  Tween& SetRelative();   // by the given amount instead of to it
  Tween& SetId(uint64_t id);
  Tween& OnStart(std::function<void()> callback);
  Tween& OnStep(std::function<void()> callback);
  Tween& OnComplete(std::function<void()> callback);  // at its end, not when it is killed

  void Complete();  // at once, with all its callbacks; an endless one ends its present loop
  void Kill();      // where it stands, without completing
  bool IsRunning() const;

 private:
  friend class Tweens;
  uint32_t slot_ = UINT32_MAX;
  uint32_t generation_ = 0;
};

// The target, also for KillTweens, is the object.
Tween TweenPosition(SceneObject& object, Vec3 to, float seconds);
Tween TweenLocalPosition(SceneObject& object, Vec3 to, float seconds);
Tween TweenLocalX(SceneObject& object, float to, float seconds);
Tween TweenLocalY(SceneObject& object, float to, float seconds);
// In its parent; 360 is a full turn.
Tween TweenRotation(SceneObject& object, float toDegrees, float seconds);
Tween TweenScale(SceneObject& object, Vec2 to, float seconds);
inline Tween TweenScale(SceneObject& object, float to, float seconds) {
  return TweenScale(object, {to, to}, seconds);
}
// To a local place, over `jumps` arcs of that height.
Tween TweenJump(SceneObject& object, Vec3 to, float height, int jumps, float seconds);
// Smoothly through the local points.
Tween TweenPath(SceneObject& object, std::span<const Vec3> points, float seconds);

// Any value of up to four numbers. `target` is what changes (a component as a rule): the tween ends
// silently when it dies. The start value is read after the delay.
using TweenGetter = std::function<Vec4()>;
using TweenSetter = std::function<void(Vec4)>;
Tween TweenValue(Tracked& target, TweenGetter get, TweenSetter set, Vec4 to, float seconds);
// A plain number, from one value to another.
Tween TweenNumber(Tracked& owner, float from, float to, float seconds, std::function<void(float)> step);

// How opaque something is that has a colour.
template <class Drawn>
Tween TweenAlpha(Drawn& drawn, float to, float seconds) {
  return TweenValue(
      drawn, [&drawn] { return Vec4{drawn.colour.a}; }, [&drawn](Vec4 alpha) { drawn.colour.a = alpha.x; },
      {to}, seconds);
}

// Several tweens on one time line, put together before it begins. One whose target dies is left out. A
// sequence has no ease of its own, and its time, game or real, is that of all its tweens.
class Sequence : public Tween {
 public:
  Sequence();
  explicit Sequence(Tracked& owner);  // ends when its owner dies
  Sequence& Append(Tween tween);      // after all that is there
  Sequence& Join(Tween tween);        // beside the one appended last
  Sequence& Insert(float seconds, Tween tween);
  Sequence& AppendInterval(float seconds);
  Sequence& AppendCall(std::function<void()> callback);
};

// Ends all tweens of a target, or with an id, those in sequences too; answers how many there were.
int KillTweens(const Tracked& target, bool complete = false);
int KillTweens(uint64_t id, bool complete = false);
bool IsTweening(const Tracked& target);

}  // namespace engine
