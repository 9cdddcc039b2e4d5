/*
 * Plays clips on objects, alone or as states joined by ways. Once per frame AdvanceAll gathers the
 * animators that have something to do and advances them. Advance first lets a way change the
 * state, then moves the time, samples the state's own clip and the additional one, and calls the
 * events passed on the way. Starting a state or clip goes through Enter, which binds both clips
 * and raises a count; loops that are still calling events compare it to notice that they are out
 * of date.
 */
#include "engine/draw/animator.h"

#include <pugixml.hpp>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

// Being local to a function, the list exists as soon as the first animator is constructed. The
// pointers are bare, so the destructor has to take them out.
std::vector<Animator*>& animators() {
  static std::vector<Animator*> animators;
  return animators;
}

void AdvanceAll() {
  // What an event makes or destroys changes the list: new ones begin in the next frame.
  static std::vector<Ref<Animator>> now;
  for (Animator* animator : animators()) {
    // One that has stopped is still included if it has states, since a trigger or bool may start
    // it again.
    if (animator->IsActing() && (animator->IsPlaying() || animator->states)) now.emplace_back(animator);
  }
  for (const Ref<Animator>& animator : now) {
    // An event of an earlier animator may have destroyed or deactivated this one since the list
    // was made.
    if (!animator || !animator->IsActing()) continue;
    animator->Advance(animator->inRealTime ? Time().RealDeltaTime() : Time().DeltaTime());
  }
  // Drops the references but keeps the memory for the next frame.
  now.clear();
}
[[maybe_unused]] const bool advances = AddFrameStep(FrameStep::Animation, AdvanceAll);

[[maybe_unused]] const bool statesLoad = RegisterAssetLoader(
    typeid(AnimatorStates),
    {{".animator"}, ReadXmlFile, [](std::shared_ptr<void> document) -> std::unique_ptr<Asset> {
       const pugi::xml_node root = std::static_pointer_cast<pugi::xml_document>(document)->document_element();
       auto made = std::make_unique<AnimatorStates>();
       made->begin = root.attribute("begin").value();
       for (const pugi::xml_node node : root.children("State")) {
         AnimatorStates::State& state = made->states.emplace_back();
         state.name = node.attribute("name").value();
         // The state's element is read as a clip too, so its tracks, events and length stand
         // directly inside it.
         state.own.Read(node);
         state.clip = node.attribute("clip").value();
         state.speed = node.attribute("speed").as_float(1);
         state.next = node.attribute("next").value();
       }
       for (const pugi::xml_node node : root.children("Way")) {
         const pugi::xml_attribute is = node.attribute("is");
         // Here empty() asks whether the attribute is missing, not whether its text is blank.
         // Having "is" at all makes the way one for a bool.
         made->ways.push_back({node.attribute("from").value(), node.attribute("to").value(),
                               node.attribute("when").value(), !is.empty(), is.as_bool(true)});
       }
       return made;
     }});

}  // namespace

int AnimatorStates::Find(std::string_view name) const {
  for (size_t i = 0; i < states.size(); ++i) {
    if (states[i].name == name) return int(i);
  }
  const size_t point = name.find('.');
  // Cuts off one part at a time: "A.B.C" is tried whole, then as "B.C", then as "C". A full match
  // therefore goes before a shortened one.
  return point == name.npos ? -1 : Find(name.substr(point + 1));
}

Animator::Animator() {
  animators().push_back(this);
}
Animator::~Animator() {
  std::erase(animators(), this);
}

void Animator::OnEnabled() {
  // Triggers and values set before don't carry over into the new start.
  values_.clear();
  if (states) values_.reserve(states->ways.size() + 1);
  state_ = -1;
  isPlaying_ = false;
  if (playsAtOnce) Play();
}

void Animator::Enter(int state, const Clip* own, const Ref<Clip>& more, float share) {
  state_ = state;
  own_ = own;
  more_ = more;
  // Tells a Call or Advance further up the stack that its clips are no longer the current ones.
  ++entered_;
  ownBound_.Bind(own_, object());
  moreBound_.Bind(more_.Get(), object());
  // Whole rounds and the rest are kept apart: a share of 2.25 with a length of 2 gives 2 rounds
  // and a time of 0.5. Length() reads own_ and more_, so they must be set by now.
  rounds_ = int(share);
  time_ = (share - float(rounds_)) * Length();
  // isNew_ makes the next Advance include events that lie exactly at the starting time.
  isPlaying_ = isNew_ = true;
  // Shows the starting pose at once instead of waiting for the next frame.
  ownBound_.Sample(time_);
  moreBound_.Sample(time_);
}

void Animator::Play(std::string_view name, float share) {
  const int found = states ? states->Find(name) : -1;
  if (found < 0) return;
  const AnimatorStates::State& state = states->states[size_t(found)];
  // own_ will point into the list of states, so that list must not change while the state plays.
  Enter(found, &state.own, state.clip.empty() ? Ref<Clip>() : LoadResource<Clip>(state.clip), share);
}

void Animator::Play(const Ref<Clip>& played) {
  clip = played;
  if (played) {
    Enter(-1, nullptr, played, 0);
  } else {
    Stop();
  }
}

void Animator::Play() {
  if (states && !states->states.empty()) {
    // A begin that names no known state starts nothing; there is no falling back to the first one.
    Play(states->begin.empty() ? states->states[0].name : states->begin);
  } else if (clip) {
    Enter(-1, nullptr, clip, 0);
  }
}

void Animator::Stop() {
  // State and time stay, and with states the ways are still followed, so a trigger can start it
  // again.
  isPlaying_ = false;
}

const std::string& Animator::State() const {
  static const std::string none;
  return states && state_ >= 0 ? states->states[size_t(state_)].name : none;
}

float Animator::Length() const {
  const float own = own_ ? own_->length : 0;
  // A state's own length counts before that of its additional clip, even if it is shorter.
  return own > 0 || !more_ ? own : more_->length;
}
float Animator::Share() const {
  const float length = Length();
  // The reverse of Enter: 2 rounds and 0.5 of a length of 2 give 2.25. Without a length it is 0
  // while playing and 1 after.
  return length > 0 ? float(rounds_) + time_ / length : isPlaying_ ? 0 : 1;
}

// --- Values ---

Animator::Value& Animator::ValueOf(std::string_view name) {
  for (Value& value : values_) {
    if (value.name == name) return value;
  }
  // The first use of a name makes its value. The reference holds only until another name is added,
  // as the vector may move.
  return values_.emplace_back(Value{std::string(name)});
}
const Animator::Value* Animator::FindValue(std::string_view name) const {
  for (const Value& value : values_) {
    if (value.name == name) return &value;
  }
  return nullptr;
}
void Animator::SetTrigger(std::string_view name) {
  ValueOf(name).trigger = true;
}
void Animator::SetBool(std::string_view name, bool value) {
  // Stored as 1 or 0 in the same field as floats, so a bool way also answers to SetFloat.
  ValueOf(name).number = value;
}
void Animator::SetFloat(std::string_view name, float value) {
  ValueOf(name).number = value;
}
float Animator::GetFloat(std::string_view name) const {
  const Value* value = FindValue(name);
  return value ? value->number : 0;
}

void Animator::FollowWays() {
  if (!states) return;
  for (const AnimatorStates::Way& way : states->ways) {
    if (!way.from.empty() && way.from != State()) continue;
    const Value* value = FindValue(way.when);
    // A bool that was never set counts as false. Since a bool stays set, a way into the current
    // state is skipped, or it would begin anew in every frame; a trigger may restart its own
    // state.
    if (way.isBool ? (value && value->number != 0) != way.value || way.to == State()
                   : !value || !value->trigger)
      continue;
    // Used up before the state starts. A trigger that no way takes stays set until one does.
    if (!way.isBool) ValueOf(way.when).trigger = false;
    Play(way.to);
    return;
  }
}

// --- Time ---

void Animator::Call(const Clip& called, float from, float to, bool withFrom) {
  const uint32_t entered = entered_;
  const Ref<Animator> self(this);
  // A method may change the state, and with it the list.
  for (size_t i = 0; i < called.events.size(); ++i) {
    const Clip::Event& event = called.events[i];
    // The start is left out and the end included, so an event at 0.5 is called by the step from 0
    // to 0.5 and not again by the one from 0.5 to 1.
    if (event.time > to || event.time < from || (event.time == from && !withFrom)) continue;
    const std::string method = event.method;
    const Any argument = event.argument.empty() ? Any() : Any(event.argument);
    for (size_t c = 0; c < object().components().size(); ++c) {
      Component& component = *object().components()[c];
      const TypeInfo* const type = component.Type();
      if (!type || !type->FindMethod(method)) continue;
      try {
        CallMethod(component, method, argument.IsEmpty() ? nullptr : &argument);
      } catch (...) {
        // A method that throws is logged, and the remaining components and events still get their
        // turn.
        LogCurrentException(component.Path() + "." + method);
      }
      // The method may have destroyed this animator, so self is tested before the member is read.
      if (!self || entered != entered_) return;
    }
  }
}

void Animator::Advance(float seconds) {
  FollowWays();
  if (!isPlaying_) return;
  const AnimatorStates::State* const state =
      states && state_ >= 0 ? &states->states[size_t(state_)] : nullptr;
  const float length = Length();
  const bool loops = (own_ && own_->loops) || (more_ && more_->loops);
  const uint32_t entered = entered_;
  const Ref<Animator> self(this);
  float left = seconds * speed * (state ? state->speed : 1);
  // A step of no time still goes on after a fresh start, to call the events at its first moment.
  if (left <= 0 && !isNew_) return;

  // One step may cross several rounds. Looping with length 1, time 0.75 and 0.5 left, the first
  // pass ends at 1, the second begins at 0 and ends at 0.25.
  while (true) {
    const float from = time_, end = std::min(from + left, length);
    const bool withFrom = std::exchange(isNew_, false);
    time_ = end;
    left -= end - from;
    ownBound_.Sample(end);
    moreBound_.Sample(end);
    if (own_) Call(*own_, from, end, withFrom);
    if (!self || entered != entered_) return;
    if (more_) Call(*more_, from, end, withFrom);
    if (!self || entered != entered_) return;
    if (end < length) return;
    // A loop without length would never use up the time that is left.
    if (!loops || length <= 0) break;
    ++rounds_;
    time_ = 0;
    isNew_ = true;  // the round's first moment
    if (left <= 0) return;
  }
  // With ways, an ended state goes on playing at its last pose; later steps cover no time and call
  // no event twice. This must come before Play, which sets isPlaying_ for the next state.
  isPlaying_ = state && states->ways.size() > 0;
  if (state && !state->next.empty()) Play(state->next);
}

}  // namespace engine

DESCRIBE(engine::Animator) {
  using engine::Animator;
  field("states", &Animator::states);
  field("clip", &Animator::clip);
  field("speed", &Animator::speed);
  field("inRealTime", &Animator::inRealTime);
  field("playsAtOnce", &Animator::playsAtOnce);
  method("SetTrigger", &Animator::SetTrigger);
  method("Stop", &Animator::Stop);
}
