/*
 * Moves a set of members from the values of one state to those of another. A change without time
 * or curve is written at once; a timed one puts MediateUpdate on the helper's frame event, and
 * UpdateTween blends a step each frame until the end, where it leaves the helper. Dragging feeds
 * the same UpdateTween a share by hand, in the order BeginDrag, OnDrag, OnEndDrag, and the last
 * hands the rest of the way to a timed run.
 */
#include "ui/visual_state/visual_state.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"

using quillet::vs::TransitionData;

DESCRIBE(TransitionData) {
  field("curve", &TransitionData::curve);
  field("time", &TransitionData::time);
}
DESCRIBE(VisualState) {
  field("transitionData", &VisualState::transitionData);
  field("stateNames", &VisualState::stateNames);
  field("listValue", &VisualState::listValue);
  field("listStruct", &VisualState::listStruct);
  field("listeners", &VisualState::listeners);
  property("state", &VisualState::state, &VisualState::setState).NotStored();
  // The cast picks the overload that takes a name, since SetState alone names several functions.
  method("SetState", static_cast<void (VisualState::*)(std::string_view)>(&VisualState::SetState));
  method("SetStateWithoutTransition", &VisualState::SetStateWithoutTransition);
  method("SetState2", &VisualState::SetState2);
  event("OnBeforeChange", &VisualState::OnBeforeChange);
  event("OnAfterChange", &VisualState::OnAfterChange);
}

namespace quillet::vs {

VisualStateHelper& VisualStateHelper::Instance() {
  struct Slot {
    Ref<VisualStateHelper> helper;
  };
  Ref<VisualStateHelper>& helper = PerRun<Slot>().helper;
  if (!helper) {
    SceneObject& object = SceneObject::Make("@VSHelper");
    KeepAcrossScenes(object);
    helper = object.Add<VisualStateHelper>();
  }
  return *helper;
}

// ---- Going to a state

std::string VisualState::stateName() const {
  return state_ >= 0 && state_ < nStates() ? stateNames[size_t(state_)] : "";
}

void VisualState::setState(int value) {
  state_ = value;
  SetState(value, true);
}

void VisualState::SetState(std::string_view name) {
  const auto found = std::find(stateNames.begin(), stateNames.end(), name);
  if (found != stateNames.end()) SetState(int(found - stateNames.begin()));
}

// Among three states an index of 7 becomes 2 and -1 becomes 0; the inner max keeps the upper bound
// of the clamp at 0 when there are no states. isTweening_ is set before RefreshState raises
// OnBeforeChange, so a handler that calls SetState during a timed change is turned away.
void VisualState::SetState(int index, bool force) {
  if (haveTween() && isTweening_) return;
  if (index == state_ && !force) return;
  isTweening_ = haveTween();
  countTime_ = 0;
  oldState_ = state_;
  state_ = targetState_ = std::clamp(index, 0, std::max(nStates() - 1, 0));
  sign_ = 1;
  ForgetAmounts();
  RefreshState();
}

// An empty list has the wrong size for UpdateProgressState, which then starts the weights afresh
// from the current state. Old weights would carry the mix of the last change into the next.
void VisualState::ForgetAmounts() {
  transitionData.nStateAmount.clear();
  for (VSValue& member : listValue) member.overrideData.nStateAmount.clear();
  for (VSStruct& member : listStruct) member.overrideData.nStateAmount.clear();
}

void VisualState::RefreshState() {
  OnBeforeChange();
  if (haveTween()) {
    VisualStateHelper& helper = VisualStateHelper::Instance();
    // Removed first so that there is one subscription; with two, countTime_ would advance twice a
    // frame.
    helper.OnUpdate.Remove(this, &VisualState::MediateUpdate);
    helper.OnUpdate.Add(this, &VisualState::MediateUpdate);
    return;
  }
  Write(state_);
}

void VisualState::SetStateWithoutTransition(int index) {
  // A step still to come would blend over the state written here. This way in raises OnAfterChange
  // but not OnBeforeChange.
  if (isTweening_) LeaveHelper();
  isTweening_ = false;
  state_ = oldState_ = targetState_ = std::clamp(index, 0, std::max(nStates() - 1, 0));
  ForgetAmounts();
  Write(state_);
}

void VisualState::Write(int state) {
  VSUtils::SetState(listValue, state);
  VSUtils::SetState(listStruct, state);
  TellListeners();
  OnAfterChange();
}

void VisualState::SetState2(float value) {
  state2 = std::clamp(value, 0.0f, float(std::max(nStates() - 1, 0)));
  VSUtils::SetState2(listValue, value);
  VSUtils::SetState2(listStruct, value);
  TellListeners();
  OnAfterChange();
}

void VisualState::TellListeners() {
  // Goes by index and asks for the size each time, so a listener may change the list from its
  // callback.
  for (size_t i = 0; i < listeners.size(); ++i) {
    if (auto* listener = dynamic_cast<IVisualStateListener*>(listeners[i].Get())) listener->OnVSChange();
  }
}

void VisualState::LeaveHelper() {
  VisualStateHelper::Instance().OnUpdate.Remove(this, &VisualState::MediateUpdate);
}

// ---- On the way

void VisualState::setTargetState(int oldState, int targetState) {
  oldState_ = oldState;
  targetState_ = targetState;
  ForgetAmounts();
  countTime_ = 0;
  sign_ = 1;
}

void VisualState::UpdateTween(float amount) {
  const bool isTimed = amount <= -9;
  const float time = transitionData.time;
  const float t = isTimed ? Clamp01(countTime_ / time) : amount;
  const float v = transitionData.curve.At(t);
  const bool isDone = isTimed && (sign_ > 0 ? countTime_ >= time : countTime_ <= 0);
  UpdateProgressState(transitionData.nStateAmount, targetState_, v, nStates(), oldState_);
  for (VSStruct& member : listStruct)
    member.SetValueAmount(targetState_, v, nStates(), oldState_, transitionData.nStateAmount);
  for (VSValue& member : listValue)
    member.SetValueAmount(targetState_, v, nStates(), oldState_, transitionData.nStateAmount);

  if (isTimed) countTime_ += Time().DeltaTime() * float(sign_);
  if (isDone) {
    state_ = oldState_ = sign_ > 0 ? targetState_ : oldState_;
    countTime_ = sign_ > 0 ? time : 0;
    LeaveHelper();
    OnAfterChange();
    isTweening_ = false;
  }
  TellListeners();
}

// Goes on from `amount` of the way and keeps the weights as they are. With a time of 2, an amount
// of 0.25 starts at 0.5 seconds, leaving 1.5 forwards or 0.5 back.
void VisualState::tweenToComplete(float amount, int sign) {
  sign_ = sign;
  // Without a transition there are no steps that would end it.
  if (!haveTween()) return SetStateWithoutTransition(sign > 0 ? targetState_ : oldState_);
  isTweening_ = true;
  countTime_ = transitionData.time * amount;
  RefreshState();
}

// ---- By hand

void VisualState::BeginDrag() {
  if (isTweening_ || nStates() < 2) return;
  step_ = 1 / float(nStates() - 1);
  ForgetAmounts();
  curAmount_ = step_ * float(oldState_);
}

// At the very end this is the whole way to the last state, not the start of a next one.
float VisualState::DragShare() const {
  return Clamp01((curAmount_ - step_ * float(oldState_)) / step_);
}

// curAmount_ runs from 0 to 1 over all states. With three of them step_ is 0.5, so 0.75 lies
// between states 1 and 2 with a share of 0.5. `reached` stops one short of the last state, which
// keeps targetState_ a valid index.
void VisualState::OnDrag(float delta) {
  if (isTweening_ || step_ <= 0) return;
  const int last = nStates() - 1;
  curAmount_ = Clamp01(curAmount_ + delta / float(last));
  int reached = 0;
  while (reached + 1 < last && curAmount_ >= step_ * float(reached + 1)) ++reached;
  if (reached != oldState_) ForgetAmounts();
  oldState_ = reached;
  targetState_ = reached + 1;
  UpdateTween(DragShare());
}

// Following `sign` takes at least nine tenths of the step. Let go at 0.5, a positive sign goes
// back to oldState_ and any other runs on to targetState_; both answer true.
bool VisualState::OnEndDrag(float sign) {
  if (isTweening_ || step_ <= 0) return false;
  // Read before curAmount_ changes below, as DragShare works from it.
  const float share = DragShare();
  curAmount_ = step_ * float(share < 0.5f ? oldState_ : targetState_);
  const bool isForward = sign > 0 ? share >= 0.9f : share > 0.1f;
  tweenToComplete(share, isForward ? 1 : -1);
  return sign > 0 ? !isForward : isForward;
}

// ---- Putting states together

void VisualState::Resize(int size) {
  // The names alone tell nStates(), so names and both lists have to change length together.
  if (IsPlaying()) return;
  stateNames.resize(size_t(size));
  VSUtils::Resize(listValue, size);
  VSUtils::Resize(listStruct, size);
}

void VisualState::Create2State() {
  stateNames = {"Normal", "Highlight"};
  VSUtils::Resize(listValue, 2);
  VSUtils::Resize(listStruct, 2);
  SetState(1);
}

void VisualState::AddState(int stateClone) {
  if (IsPlaying() || stateClone < 0 || stateClone >= nStates()) return;
  stateNames.push_back(copyName(stateNames[size_t(stateClone)]));
  VSUtils::AddState(listValue, stateClone);
  VSUtils::AddState(listStruct, stateClone);
}

void VisualState::RemoveState(int index) {
  if (index < 0 || index >= nStates()) return;
  stateNames.erase(stateNames.begin() + index);
  VSUtils::RemoveState(listValue, index);
  VSUtils::RemoveState(listStruct, index);
}

// Drops members that have no state apart from their default. Without any states the loop finds no
// difference, so every entry goes.
void VisualState::CheckAndRemoveField() {
  const auto clean = [this](auto& list) {
    std::erase_if(list, [this](const auto& entry) {
      bool isDefault = true;
      for (int state = 0; state < nStates(); ++state) isDefault &= entry.IsStateEqualDefault(state);
      return entry.IsEmptyState() || isDefault;
    });
  };
  clean(listValue);
  clean(listStruct);
}

// "Tab 1" gives "Tab 2" and "Tab" gives "Tab 1". For a name of digits alone the search finds
// nothing, and adding 1 to npos wraps to 0, so "42" gives "43".
std::string VisualState::copyName(std::string_view source) {
  const size_t digits = source.find_last_not_of("0123456789") + 1;
  const std::optional<int64_t> number = ParseInt(source.substr(digits));
  return number ? std::string(source.substr(0, digits)) + std::to_string(*number + 1)
                : std::string(source) + " 1";
}

}  // namespace quillet::vs
