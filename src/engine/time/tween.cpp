/*
 * Moves values of objects over time, alone or lined up in sequences. Setup functions take a slot
 * from a pool kept per run and hand back a handle, through which settings are written into the
 * slot. Once a frame, Step advances the live tweens outside sequences: Move turns the time into a
 * loop and a phase, Set eases that and writes it to the target, and a sequence passes it on to its
 * items. Callbacks may end or make tweens in the middle of this, so handles are looked up again
 * after a call, and ended slots are emptied when the outermost Busy goes.
 */
#include "engine/time/tween.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/curve.h"
#include "engine/object/object.h"

namespace engine {
namespace {

Vec4 Blend(Vec4 a, Vec4 b, float t) {
  return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t), Lerp(a.z, b.z, t), Lerp(a.w, b.w, t)};
}
Vec4 Sum(Vec4 a, Vec4 b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
Vec4 ToVec4(Vec3 v) {
  return {v.x, v.y, v.z};
}
Vec3 ToVec3(Vec4 v) {
  return {v.x, v.y, v.z};
}

// The place at a share of the way through all points. Each stretch takes time by its length.
Vec3 AlongPath(const std::vector<Vec3>& points, float share) {
  // Stretches of length 3 and 5 at share 0.5 give a way of 4: the first uses up 3, and the
  // remaining 1 is t = 0.2 of the second. An eased share beyond 0 to 1 is clamped, so a path does
  // not overshoot its ends.
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += (points[i] - points[i - 1]).Length();
  float way = Clamp01(share) * length;
  size_t i = 1;
  for (; i + 1 < points.size(); ++i) {
    const float stretch = (points[i] - points[i - 1]).Length();
    if (way <= stretch) break;
    way -= stretch;
  }
  const Vec3 b = points[i - 1], c = points[i];
  const float stretch = (c - b).Length();
  // Two equal points in a row would otherwise divide by zero below.
  if (stretch == 0) return c;
  // A smooth line through b and c that leaves and arrives in the direction of their neighbours.
  const Vec3 a = i >= 2 ? points[i - 2] : b, d = i + 1 < points.size() ? points[i + 1] : c;
  // At t = 0 the formula gives b and at t = 1 it gives c, so the line passes through the points
  // themselves. At either end of the path the missing neighbour is replaced by b or c.
  const float t = std::min(way / stretch, 1.0f), t2 = t * t, t3 = t2 * t;
  return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) * 0.5f;
}

// What a callback throws is logged and goes no further, so the tween runs on. A throwing getter,
// setter or step function is caught in Move instead and ends its tween.
void Call(const std::function<void()>& callback) {
  if (!callback) return;
  try {
    callback();
  } catch (...) {
    LogCurrentException("tween callback");
  }
}

}  // namespace

// All tweens of a run lie in one pool; one that ends leaves its slot to the next. Each moves along a time
// line of its own, from its delay to the end of its last loop; a sequence moves those inside it.
class Tweens {
 public:
  enum class Kind : uint8_t {
    Position,
    LocalPosition,
    LocalX,
    LocalY,
    Rotation,
    Scale,
    Jump,
    Path,
    Value,
    Number,
    Sequence
  };

  // A tween or a callback at its place in a sequence.
  struct Item {
    double at;
    // Names no slot for a callback, so Find answers null and Pass takes the item for a call.
    Tween tween;
    std::function<void()> call;
    // Set on the way forwards once the item is finished for this loop, and cleared by going back
    // or by Rewind.
    bool passed = false;
  };

  // What a tween is told before it begins, and how far it is.
  struct State {
    Kind kind;
    Ease ease = Ease::OutQuad;
    Loop loop = Loop::Restart;
    bool owned = false;  // ends with its target
    bool realTime = false, backwards = false, relative = false;
    bool inSequence = false, started = false, completed = false;
    int loops = 1;
    int64_t frame = 0;  // in which it was made
    double delay = 0, length = 0;
    double time = 0;  // on its own line
    Vec4 from, to;
    uint64_t id = 0;
    float jumpHeight = 0;
    int jumps = 0;
    // Of a sequence: where its last appended tween begins, and how far it is in which loop.
    double lastAppended = 0, phase = 0;
    int loopNow = 0;
  };
  struct Slot : State {
    // Goes up by one whenever a tween in this slot ends, which makes all older handles to it
    // stale.
    uint32_t generation = 0;
    Ref<Tracked> target;
    std::function<void()> onStart, onStep, onComplete;
    TweenGetter get;
    TweenSetter set;
    std::function<void(float)> step;
    Curve curve;              // in place of the ease, if it has keys
    std::vector<Vec3> path;   // the start included
    std::vector<Item> items;  // of a sequence, by their time
  };

  // The pool grows by whole chunks, so existing slots keep their address. Move relies on that: it
  // holds a reference to its slot while a callback may be making new tweens.
  Tween Make(Kind kind, Tracked* target, Vec4 to, float seconds) {
    if (free_.empty()) {
      const uint32_t first = uint32_t(chunks_.size()) * kChunk;
      chunks_.push_back(std::make_unique<Slot[]>(kChunk));
      for (uint32_t i = kChunk; i-- > 0;) free_.push_back(first + i);
      live_.reserve(chunks_.size() * kChunk);
      // A slot is in ended_ at most once, so with room for all slots Release does not have to
      // allocate.
      ended_.reserve(chunks_.size() * kChunk);
    }
    Tween tween;
    tween.slot_ = free_.back();
    free_.pop_back();
    Slot& s = At(tween.slot_);
    // Resets the plain state alone. The generation must survive, or old handles would fit again,
    // and EmptyEnded has already cleared the callbacks, curve, path and items.
    static_cast<State&>(s) = {.kind = kind, .owned = target != nullptr, .frame = Time().FrameCount()};
    s.length = std::max(seconds, 0.0f);
    s.to = to;
    s.target = target;
    tween.generation_ = s.generation;
    live_.push_back(tween);
    return tween;
  }

  // None for one that has ended.
  Slot* Find(const Tween& tween) {
    // A handle that was never given a slot holds UINT32_MAX and falls out here.
    if (tween.slot_ >= chunks_.size() * kChunk) return nullptr;
    Slot& s = At(tween.slot_);
    return s.generation == tween.generation_ ? &s : nullptr;
  }

  // The count is taken once, so tweens made by callbacks wait for the next step. live_ may grow
  // and move meanwhile, hence the index and the copied handle. Nothing else removes entries from
  // live_, which keeps the indexes here and in EndAll steady.
  void Step() {
    if (live_.empty()) return;
    const Busy busy(*this);
    const int64_t frame = Time().FrameCount();
    const float gameStep = Time().DeltaTime(), realStep = Time().RealDeltaTime();
    for (size_t i = 0, count = live_.size(); i < count; ++i) {
      const Tween tween = live_[i];
      const Slot* const s = Find(tween);
      // A tween in a sequence gets its time from Pass; moving it here as well would advance it
      // twice.
      if (!s || s->inSequence) continue;
      // A tween made earlier in this same frame is moved by 0, so it starts at its first moment
      // instead of a frame in.
      Move(tween, s->time + (s->frame == frame ? 0 : s->realTime ? realStep : gameStep));
    }
    std::erase_if(live_, [this](const Tween& tween) { return !Find(tween); });
  }

  void Complete(const Tween& tween) {
    Slot* const s = Find(tween);
    if (!s || s->completed) return;
    const Busy busy(*this);
    // Makes the end finite: an endless tween of length 1 at time 2.4 is in loop 2, so it gets 3
    // loops and jumps to time 3.
    if (s->loops < 0) s->loops = PlaceAt(*s).loop + 1;
    Move(tween, End(*s));
    // Move has already released a free tween; this catches one inside a sequence, which Move
    // leaves in place.
    Release(tween);
  }

  // The slot is emptied later: its callbacks may be running.
  void Release(const Tween& tween) {
    Slot* const s = Find(tween);
    if (!s) return;
    const Busy busy(*this);
    // From here on Find fails for every handle, while the slot's contents stay until the outermost
    // Busy ends. That also keeps the items readable for the loop below.
    ++s->generation;
    ended_.push_back(tween.slot_);
    for (const Item& item : s->items) Release(item.tween);
  }

  template <class Match>
  int EndAll(Match match, bool complete) {
    const Busy busy(*this);
    int ended = 0;
    // A tween that an earlier match has ended, such as a child of a sequence just released, is no
    // longer found and not counted.
    for (size_t i = 0, count = live_.size(); i < count; ++i) {
      const Tween tween = live_[i];
      const Slot* const s = Find(tween);
      if (!s || !match(*s)) continue;
      ++ended;
      if (complete) Complete(tween);
      // Still needed after Complete, which returns early for a child that has already reached its
      // end in its sequence.
      Release(tween);
    }
    return ended;
  }

  bool HasTarget(const Tracked& target) {
    return std::any_of(live_.begin(), live_.end(), [&](const Tween& tween) {
      const Slot* const s = Find(tween);
      return s && s->target == &target;
    });
  }

  // A negative time stands for the end of all that is there.
  void Add(const Tween& sequence, double at, const Tween& tween, std::function<void()> call = {}) {
    Slot* const s = Find(sequence);
    if (!s) return;
    if (s->started) return LogWarning("A sequence that has begun takes nothing more");
    // After appending 1 s and then 2 s, lastAppended is 1 and length is 3. Joining a 3 s tween
    // then places it at 1 and stretches the length to 4.
    if (at < 0) at = s->lastAppended = s->length;
    if (Slot* const child = Find(tween)) {
      if (child->loops < 0) child->loops = 1;  // an endless one would never let the next begin
      child->inSequence = true;
      // The child's delay and loops are counted now, so they must be set before it is added; later
      // changes do not lengthen the sequence.
      s->length = std::max(s->length, at + End(*child));
    } else if (!call) {
      return;
    }
    // Items at the same moment keep the order in which they were added.
    const auto place = std::upper_bound(s->items.begin(), s->items.end(), at,
                                        [](double at, const Item& item) { return at < item.at; });
    s->items.insert(place, {at, tween, std::move(call)});
  }

 private:
  static constexpr uint32_t kChunk = 512;

  // While callbacks may be running, slots that have ended keep what they hold.
  struct Busy {
    // These nest, as when a callback in Step calls Kill. The count lets the outermost alone empty
    // the slots.
    explicit Busy(Tweens& tweens) : tweens(tweens) { ++tweens.busy_; }
    ~Busy() {
      if (--tweens.busy_ == 0) tweens.EmptyEnded();
    }
    Tweens& tweens;
  };
  void EmptyEnded() {
    while (!ended_.empty()) {
      const uint32_t slot = ended_.back();
      // The slot leaves this list before it is emptied and becomes free only afterwards, because
      // destroying what a callback captured may itself end or make tweens.
      ended_.pop_back();
      Slot& s = At(slot);
      s.target = nullptr;
      s.onStart = s.onStep = s.onComplete = nullptr;
      s.get = nullptr;
      s.set = nullptr;
      s.step = nullptr;
      s.curve.keys.clear();
      s.path.clear();
      s.items.clear();
      free_.push_back(slot);
    }
  }

  Slot& At(uint32_t slot) { return chunks_[slot / kChunk][slot % kChunk]; }

  static double End(const Slot& s) {
    // Infinity is an end that does not come. An endless tween of length 0 goes past this and ends
    // right after its delay.
    if (s.loops < 0 && s.length > 0) return std::numeric_limits<double>::infinity();
    // A delay of 0.5, a length of 2 and 3 loops end at 6.5.
    return s.delay + s.length * std::max(s.loops, 1);
  }

  // In which loop it is, and how far from that loop's first moment; loops that go back count down.
  struct Place {
    int loop;
    double phase;
  };
  static Place PlaceAt(const Slot& s) {
    const double active = std::max(s.time - s.delay, 0.0);
    const int last = std::max(s.loops, 1) - 1;
    // Holds at the end: the last loop at its full length, not the first moment of a loop after it.
    Place place{last, s.length};
    if (s.length > 0 && !HasCome(End(s), s.time)) {
      // With delay 1, length 2 and 3 loops, time 4.5 gives 3.5 active seconds: loop 1, phase 1.5.
      // Going back and forth, loop 1 counts down, so the phase becomes 0.5.
      place.loop = int(active / s.length);
      place.phase = active - place.loop * s.length;
    }
    if (s.loop == Loop::BackAndForth && place.loop % 2 == 1) place.phase = s.length - place.phase;
    return place;
  }

  // The handle must be live, and a Busy must be held, as it is in Step and Complete: after a
  // callback has ended the tween, s still refers to a slot that nobody else has been given.
  void Move(const Tween& tween, double time) {
    Slot& s = *Find(tween);
    // The target has died, so it ends with no callback.
    if (s.owned && !s.target) return Release(tween);
    const double end = End(s);
    const bool over = HasCome(end, time);
    s.time = over ? end : time;
    // During the delay time goes on but nothing is read or written.
    if (!s.started && !HasCome(s.delay, time)) return;
    try {
      if (!s.started) {
        // Start values are read once, after the delay, so they include whatever moved the target
        // in the meantime. Later loops use the same ones.
        s.started = true;
        ReadStart(s);
        Call(s.onStart);
        if (!Find(tween)) return;
      }
      const Place place = PlaceAt(s);
      if (s.kind == Kind::Sequence) {
        MoveItems(tween, place);
      } else {
        // One that takes no time is at its end at once.
        const bool back = s.loop == Loop::BackAndForth && place.loop % 2 == 1;
        Set(s, s.length > 0 ? float(place.phase / s.length) : back ? 0 : 1);
      }
    } catch (...) {
      LogCurrentException("tween");
      return Release(tween);
    }
    if (Find(tween)) Call(s.onStep);
    if (!Find(tween)) return;
    if (over && !s.completed) {
      s.completed = true;
      // Released before the callback, so that this already sees the tween as ended and may start
      // another. A child stays, because its sequence may go back or loop and need it again.
      if (!s.inSequence) Release(tween);
      Call(s.onComplete);
    }
    // Going back before the end clears this, so onComplete runs again at the next arrival.
    s.completed = over;
  }

  void MoveItems(const Tween& sequence, Place place) {
    Slot& s = *Find(sequence);
    // Finishes every loop that a long step leaps over, so their callbacks are not lost. A step of
    // 2.5 through a sequence of length 1 runs loops 0 and 1 to their end, then goes to 0.5 in loop
    // 2.
    while (s.loopNow < place.loop) {
      const bool back = s.loop == Loop::BackAndForth && s.loopNow % 2 == 1;
      Pass(sequence, back ? 0 : s.length);
      if (!Find(sequence)) return;
      ++s.loopNow;
      if (s.loop == Loop::Restart) Rewind(s);
    }
    s.loopNow = place.loop;
    Pass(sequence, place.phase);
  }

  // Moves what lies between two moments of one loop. Callbacks run on the way forwards only.
  void Pass(const Tween& sequence, double phase) {
    Slot& s = *Find(sequence);
    // Stores the new phase and compares it with the old one to find the direction.
    const bool back = phase < std::exchange(s.phase, phase);
    for (size_t i = 0; i < s.items.size() && Find(sequence); ++i) {
      // Backwards runs from last to first, so where several tweens change one value, the earliest
      // has the last word.
      Item& item = s.items[back ? s.items.size() - 1 - i : i];
      const Slot* const child = Find(item.tween);
      if (back) {
        if (child && child->started && !HasCome(item.at + End(*child), phase)) {
          // Clamped to 0, so a child that now lies wholly ahead returns to its start value.
          Move(item.tween, std::max(phase - item.at, 0.0));
          item.passed = false;
        } else if (!child && HasCome(phase, item.at)) {
          item.passed = false;
        }
      } else if (!item.passed && HasCome(item.at, phase)) {
        // The move that reaches the child's end is still made below, and Move clamps it. After
        // that the child is left alone and does not overwrite a later tween of the same value.
        item.passed = !child || HasCome(item.at + End(*child), phase);
        if (child) {
          Move(item.tween, phase - item.at);
        } else {
          Call(item.call);
        }
      }
    }
  }

  // Puts all in a sequence back to its first moment, with the values of that time.
  void Rewind(Slot& sequence) {
    sequence.phase = 0;
    // From last to first, so that of several tweens on one value the earliest one's start remains.
    for (size_t i = sequence.items.size(); i-- > 0;) {
      sequence.items[i].passed = false;
      Slot* const child = Find(sequence.items[i].tween);
      if (!child) continue;
      // started stays true: the next loop uses the start values already read, and onStart does not
      // run again.
      child->time = 0;
      child->loopNow = 0;
      child->completed = false;
      if (child->kind == Kind::Sequence) {
        Rewind(*child);
      } else if (child->started && child->target) {
        // Writes the value directly instead of through Move, so no callbacks run.
        Set(*child, 0);
      }
    }
  }

  // Right only for the kinds made from a SceneObject. Value and Number may have any Tracked as
  // target, and Get and Set do not come here for them.
  static SceneObject& Object(const Slot& s) { return static_cast<SceneObject&>(*s.target); }

  static Vec4 Get(const Slot& s) {
    switch (s.kind) {
      case Kind::Position: return ToVec4(Object(s).Position());
      case Kind::LocalPosition:
      case Kind::Jump:
      case Kind::Path: return ToVec4(Object(s).LocalPosition());
      case Kind::LocalX: return {Object(s).LocalPosition().x};
      case Kind::LocalY: return {Object(s).LocalPosition().y};
      case Kind::Rotation: return {Object(s).LocalRotation()};
      case Kind::Scale: return {Object(s).LocalScale().x, Object(s).LocalScale().y};
      case Kind::Value: return s.get();
      // TweenNumber has stored it already; there is nothing to read from the owner.
      case Kind::Number: return s.from;
      case Kind::Sequence: break;
    }
    return {};
  }

  static void ReadStart(Slot& s) {
    if (s.kind == Kind::Sequence) return;
    s.from = Get(s);
    // Comes before the swap, since the amount counts from the present value. At 10, a relative 3
    // gives 10 to 13, and backwards then 13 to 10.
    if (s.relative) s.to = Sum(s.from, s.to);
    if (s.backwards) std::swap(s.from, s.to);
    if (s.kind == Kind::Path) {
      const Vec3 start = Object(s).LocalPosition();
      // The start is put in after this loop, or a relative path would add it to itself.
      for (Vec3& point : s.path) point = s.relative ? point + start : point;
      s.path.insert(s.path.begin(), start);
      if (s.backwards) std::reverse(s.path.begin(), s.path.end());
    }
  }

  static void Set(Slot& s, float share) {
    const float eased = s.curve.keys.empty() ? Apply(s.ease, share) : s.curve.At(share);
    const Vec4 value = Blend(s.from, s.to, eased);
    switch (s.kind) {
      case Kind::Position: return Object(s).SetPosition(ToVec3(value));
      case Kind::LocalPosition: return Object(s).SetLocalPosition(ToVec3(value));
      case Kind::Path: return Object(s).SetLocalPosition(AlongPath(s.path, eased));
      case Kind::LocalX: {
        // Reads the other coordinates afresh, so a tween of x and one of y can run on the same
        // object.
        const Vec3 place = Object(s).LocalPosition();
        return Object(s).SetLocalPosition({value.x, place.y, place.z});
      }
      case Kind::LocalY: {
        const Vec3 place = Object(s).LocalPosition();
        return Object(s).SetLocalPosition({place.x, value.x, place.z});
      }
      case Kind::Jump: {
        // The hops keep their rhythm, whatever the ease.
        const float hop = share * s.jumps - std::floor(share * s.jumps);
        return Object(s).SetLocalPosition({value.x, value.y + s.jumpHeight * 4 * hop * (1 - hop), value.z});
      }
      case Kind::Rotation: return Object(s).SetLocalRotation(value.x);
      case Kind::Scale: return Object(s).SetLocalScale({value.x, value.y});
      case Kind::Value: return s.set(value);
      case Kind::Number: return s.step(value.x);
      case Kind::Sequence: return;
    }
  }

  std::vector<std::unique_ptr<Slot[]>> chunks_;
  std::vector<uint32_t> free_, ended_;
  std::vector<Tween> live_;  // in the order in which they were made
  int busy_ = 0;
};

namespace {

using TweenKind = Tweens::Kind;

Tweens& tweens() {
  return PerRun<Tweens>();
}

// Initialising this constant is what hooks the tweens into the frame; its value is not needed.
[[maybe_unused]] const bool tweenRegistered = AddFrameStep(FrameStep::Tweens, [] { tweens().Step(); });

template <class Change>
Tween& With(Tween& tween, Change change) {
  // Settings on an ended tween are dropped here, which keeps every chained setter harmless.
  if (Tweens::Slot* const s = tweens().Find(tween)) change(*s);
  return tween;
}

}  // namespace

Tween& Tween::SetEase(Ease ease) {
  return With(*this, [&](auto& s) { s.ease = ease; });
}
Tween& Tween::SetEase(const Curve& curve) {
  return With(*this, [&](auto& s) { s.curve = curve; });
}
Tween& Tween::SetDelay(float seconds) {
  return With(*this, [&](auto& s) { s.delay = std::max(seconds, 0.0f); });
}
Tween& Tween::SetLoops(int times, Loop loop) {
  return With(*this, [&](auto& s) {
    // Negative is endless, and 0 runs once like 1, because End and PlaceAt count at least one
    // loop.
    s.loops = times;
    s.loop = loop;
  });
}
Tween& Tween::SetRealTime(bool realTime) {
  return With(*this, [&](auto& s) { s.realTime = realTime; });
}
Tween& Tween::SetBackwards() {
  return With(*this, [&](auto& s) { s.backwards = true; });
}
Tween& Tween::SetRelative() {
  return With(*this, [&](auto& s) { s.relative = true; });
}
Tween& Tween::SetId(uint64_t id) {
  return With(*this, [&](auto& s) { s.id = id; });
}
Tween& Tween::OnStart(std::function<void()> callback) {
  return With(*this, [&](auto& s) { s.onStart = std::move(callback); });
}
Tween& Tween::OnStep(std::function<void()> callback) {
  return With(*this, [&](auto& s) { s.onStep = std::move(callback); });
}
Tween& Tween::OnComplete(std::function<void()> callback) {
  return With(*this, [&](auto& s) { s.onComplete = std::move(callback); });
}

void Tween::Complete() {
  tweens().Complete(*this);
}
void Tween::Kill() {
  tweens().Release(*this);
}
bool Tween::IsRunning() const {
  return tweens().Find(*this);
}

Tween TweenPosition(SceneObject& object, Vec3 to, float seconds) {
  return tweens().Make(TweenKind::Position, &object, ToVec4(to), seconds);
}
Tween TweenLocalPosition(SceneObject& object, Vec3 to, float seconds) {
  return tweens().Make(TweenKind::LocalPosition, &object, ToVec4(to), seconds);
}
Tween TweenLocalX(SceneObject& object, float to, float seconds) {
  return tweens().Make(TweenKind::LocalX, &object, {to}, seconds);
}
Tween TweenLocalY(SceneObject& object, float to, float seconds) {
  return tweens().Make(TweenKind::LocalY, &object, {to}, seconds);
}
Tween TweenRotation(SceneObject& object, float toDegrees, float seconds) {
  return tweens().Make(TweenKind::Rotation, &object, {toDegrees}, seconds);
}
Tween TweenScale(SceneObject& object, Vec2 to, float seconds) {
  return tweens().Make(TweenKind::Scale, &object, {to.x, to.y}, seconds);
}
Tween TweenJump(SceneObject& object, Vec3 to, float height, int jumps, float seconds) {
  Tween tween = tweens().Make(TweenKind::Jump, &object, ToVec4(to), seconds);
  return With(tween, [&](auto& s) {
    s.jumpHeight = height;
    s.jumps = std::max(jumps, 1);
  });
}
Tween TweenPath(SceneObject& object, std::span<const Vec3> points, float seconds) {
  Tween tween = tweens().Make(TweenKind::Path, &object, {}, seconds);
  // The object's own place is not in here yet; ReadStart puts it in front when the tween begins.
  return With(tween, [&](auto& s) { s.path.assign(points.begin(), points.end()); });
}
Tween TweenValue(Tracked& target, TweenGetter get, TweenSetter set, Vec4 to, float seconds) {
  Tween tween = tweens().Make(TweenKind::Value, &target, to, seconds);
  return With(tween, [&](auto& s) {
    s.get = std::move(get);
    s.set = std::move(set);
  });
}
Tween TweenNumber(Tracked& owner, float from, float to, float seconds, std::function<void(float)> step) {
  Tween tween = tweens().Make(TweenKind::Number, &owner, {to}, seconds);
  return With(tween, [&](auto& s) {
    s.from = {from};
    s.step = std::move(step);
  });
}

// Without an owner nothing but its end or a kill stops it. The length starts at 0 and grows as
// things are added.
Sequence::Sequence() : Tween(tweens().Make(TweenKind::Sequence, nullptr, {}, 0)) {}
Sequence::Sequence(Tracked& owner) : Tween(tweens().Make(TweenKind::Sequence, &owner, {}, 0)) {}

Sequence& Sequence::Append(Tween tween) {
  tweens().Add(*this, -1, tween);
  return *this;
}
Sequence& Sequence::Join(Tween tween) {
  // Before anything has been appended this is 0, the start of the sequence.
  if (const Tweens::Slot* const s = tweens().Find(*this)) tweens().Add(*this, s->lastAppended, tween);
  return *this;
}
Sequence& Sequence::Insert(float seconds, Tween tween) {
  tweens().Add(*this, std::max(seconds, 0.0f), tween);
  return *this;
}
Sequence& Sequence::AppendInterval(float seconds) {
  With(*this, [&](auto& s) {
    // The pause counts as appended last, so a following Join begins together with it.
    s.lastAppended = s.length;
    s.length += std::max(seconds, 0.0f);
  });
  return *this;
}
Sequence& Sequence::AppendCall(std::function<void()> callback) {
  tweens().Add(*this, -1, {}, std::move(callback));
  return *this;
}

int KillTweens(const Tracked& target, bool complete) {
  return tweens().EndAll([&](const Tweens::Slot& s) { return s.target == &target; }, complete);
}
int KillTweens(uint64_t id, bool complete) {
  return tweens().EndAll([&](const Tweens::Slot& s) { return s.id == id; }, complete);
}
bool IsTweening(const Tracked& target) {
  return tweens().HasTarget(target);
}

}  // namespace engine
