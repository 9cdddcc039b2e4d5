#pragma once

#include "ui/visual_state/vs_property.h"

namespace quillet::vs {

using StateChangeEvent = Event<>;

struct TransitionData {
  Curve curve;
  float time = 0;  // seconds of game time; without time or curve states change at once
  std::vector<AmountData> nStateAmount;
};

// A component that wants to know of every step of a change.
class IVisualStateListener {
 public:
  virtual ~IVisualStateListener() = default;
  virtual void OnVSChange() = 0;
};

// Switches the look of a piece of interface between named states: for each driven member it has a value for
// each state, and writes them all at once or blends to them.
//
//   <VisualState stateNames="Off, On">
//     <transitionData time="0.2" curve="0 0, 1 1"/>
//     <listValue><Value target="Mark" property="m_IsActive" stateValues="0, 1"/></listValue>
//     <listStruct><Struct target="Label:Label" property="colour"><children>
//       <Part property="a" stateValues="0.5, 1"/></children></Struct></listStruct>
//   </VisualState>
class VisualState : public Component {
 public:
  TransitionData transitionData;
  std::vector<std::string> stateNames;
  std::vector<VSValue> listValue;
  std::vector<VSStruct> listStruct;
  std::vector<Ref<Component>> listeners;
  StateChangeEvent OnBeforeChange, OnAfterChange;
  float state2 = 0;  // the last given to SetState2

  int nStates() const { return int(stateNames.size()); }
  int state() const { return state_; }
  void setState(int value);  // also when that is the state already
  std::string stateName() const;
  bool haveTween() const { return transitionData.time > 0 && !transitionData.curve.keys.empty(); }
  bool isTweening() const { return isTweening_; }
  bool isTweenToEnd() const { return sign_ > 0; }

  // Ignored while a timed change runs.
  void SetState(int index, bool force = false);
  void SetState(std::string_view name);  // an unknown one changes nothing
  void SetState(const char* name) { SetState(std::string_view(name)); }
  void SetState(std::same_as<bool> auto) {}  // names no state
  // At once, also in the middle of a timed change.
  void SetStateWithoutTransition(int index);
  // Between two states: 1.25 is a quarter of the way from 1 to 2.
  void SetState2(float value);
  void RefreshState();

  EventHandle RegistAfterchange(std::function<void()> callback) {
    return OnAfterChange.Add(std::move(callback));
  }
  void UnregistAfterchange(EventHandle callback) { OnAfterChange.Remove(callback); }

  // Moves through the states by hand; a step from one to the next is 1.
  void BeginDrag();
  void OnDrag(float delta);
  // Lets go towards `sign`; answers whether it goes against that.
  bool OnEndDrag(float sign);
  void setTargetState(int oldState, int targetState);
  void tweenToComplete(float amount, int sign);

  // For tools that put states together; in a running game Resize and AddState do nothing.
  void Create2State();
  void Resize(int size);
  void AddState(int stateClone);
  void RemoveState(int index);
  void CheckAndRemoveField();
  static std::string copyName(std::string_view source);

 private:
  void MediateUpdate() { UpdateTween(kTimed); }
  static constexpr float kTimed = -10;
  void UpdateTween(float amount);
  void Write(int state);
  void ForgetAmounts();  // what each state counts for, as another change begins
  void TellListeners();
  float DragShare() const;  // of the way between the two states around the finger
  void LeaveHelper();

  int state_ = 0, oldState_ = 0, targetState_ = 0;
  bool isTweening_ = false;
  float step_ = 0, curAmount_ = 0, countTime_ = 0;
  int sign_ = 1;
};

// Calls every running change once a frame. Its object outlasts the scenes, so that none stops halfway.
class VisualStateHelper : public Component {
 public:
  Event<> OnUpdate;
  static VisualStateHelper& Instance();
  void OnFrame() override { OnUpdate(); }
};

}  // namespace quillet::vs

using quillet::vs::VisualState;
