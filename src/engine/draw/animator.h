#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/clip.h"
#include "engine/object/object.h"

namespace engine {

// The states of an animator and the ways between them. The resource NAME.animator is a text:
//
//   <Animator begin="Idle">
//     <State name="Idle" clip="fx/breathe"/>
//     <State name="Shown" length="0.3" speed="1" next="Idle"> tracks and events as in a clip </State>
//     <Way when="Show" to="Shown"/>                  a trigger, from any state
//     <Way when="isAnim" is="false" from="Moving" to="Idle"/>   a bool
//   </Animator>
//
// Length and events belong to the state, so they are there even when its clip is missing.
class AnimatorStates : public Asset {
 public:
  struct State {
    std::string name;
    Clip own;          // tracks, length and events that stand in the state itself
    std::string clip;  // path of a clip that moves as well, or ""
    float speed = 1;
    std::string next;  // state after its end, or "" to stay
  };
  struct Way {
    std::string from;  // "": any
    std::string to;
    std::string when;  // a trigger's or bool's name
    bool isBool = false, value = true;
  };
  std::string begin;
  std::vector<State> states;
  std::vector<Way> ways;

  int Find(std::string_view name) const;  // also with a layer's name before it, "Base Layer.Idle"; -1: none
};

// Moves an object's tree through states. Activated again, it begins anew.
class Animator : public Component {
 public:
  Ref<AnimatorStates> states;
  float speed = 1;
  bool inRealTime = false;
  bool playsAtOnce = true;  // the first state or the clip, whenever it is enabled
  Ref<Clip> clip;           // plays when there are no states, or by Play()

  // From a share of its length on. An unknown state changes nothing.
  void Play(std::string_view state, float share = 0);
  void Play(const Ref<Clip>& clip);
  void Play();  // from the beginning
  void Stop();  // stays where it is
  void SetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;

  bool IsPlaying() const { return isPlaying_; }
  const std::string& State() const;  // "" while it plays a clip, or nothing
  float Length() const;              // of the state or clip, in seconds at speed 1
  float Share() const;               // how far it is; above 1 after whole rounds

  // Moves on at once and calls what lies on the way.
  void Advance(float seconds);

  void OnEnabled() override;
  Animator();
  ~Animator() override;

 private:
  struct Value {
    std::string name;
    float number = 0;
    bool trigger = false;
  };
  void Enter(int state, const Clip* own, const Ref<Clip>& more, float share);
  void Call(const Clip& clip, float from, float to, bool withFrom);
  void FollowWays();
  Value& ValueOf(std::string_view name);
  const Value* FindValue(std::string_view name) const;

  int state_ = -1;
  const Clip* own_ = nullptr;  // of the state
  Ref<Clip> more_;             // from a file
  BoundClip ownBound_, moreBound_;
  float time_ = 0;  // within the round
  int rounds_ = 0;
  bool isPlaying_ = false, isNew_ = false;
  uint32_t entered_ = 0;  // counts, for calls that change the state meanwhile
  std::vector<Value> values_;
};

}  // namespace engine
