#pragma once

#include <span>

#include "engine/data/curve.h"
#include "ui/visual_state/vs_member.h"

namespace quillet::vs {

// What a state counts for in a blend.
struct AmountData {
  float amount = 0;
  bool wasIgnore = false;  // gives nothing up to the target
};

// Moves the weights so that the target's is `amount`; the others that take part make room for it.
void UpdateProgressState(std::vector<AmountData>& weights, int target, float amount, int count, int current);

enum class VSPropertyType : int32_t { Normal = 0, Ignore = 1, Lock = 2 };
enum class OverrideType : int32_t { None = 0, Override = 1, OverrideWithDelayTime = 2 };

// Lets one member follow a curve of its own.
struct AnimOverrideData {
  OverrideType type = OverrideType::None;
  Curve curve;
  float DelayTime = 0;
  std::vector<AmountData> nStateAmount;
};

// One member of a component or object, with a value for each state.
class VSPropertyBase {
 public:
  std::string property;  // the member's stored name
  AnimOverrideData overrideData;
  Ref<Tracked> target;
  VSPropertyType type = VSPropertyType::Normal;

  virtual ~VSPropertyBase() = default;
  bool isNormal() const { return type == VSPropertyType::Normal; }
  bool isIgnored() const { return type == VSPropertyType::Ignore; }
  bool isLocked() const { return type == VSPropertyType::Lock; }

  virtual void SetValue(const VSData& value);
  virtual void SetState(int state) = 0;
  virtual void Resize(int size) = 0;
  virtual void AddState(int stateClone) = 0;
  virtual void RemoveState(int index) = 0;
  virtual bool IsEmptyState() const = 0;
  virtual bool IsStateEqualDefault(int state) const = 0;
  virtual VSData GetCurrentValue();
  virtual void SetStateValue(int state, const VSData& value) = 0;
  virtual VSData GetStateValue(int state) = 0;
  VSData GetStateValuePercent(int state, float percent);
  virtual void SetToState(int oldState, int newState, float percent) = 0;
  void SetValueAmount(int targetState, float amount, int nStates, int currentState,
                      std::span<const AmountData> defaultAmount);

 protected:
  // The accessor, looked for on first use. A copy of this entry drives another object, so it looks for its
  // own.
  struct Accessor {
    std::unique_ptr<VSGetSet> found;
    bool isSought = false;
    Accessor() = default;
    Accessor(const Accessor&) {}
    Accessor(Accessor&&) = default;
    Accessor& operator=(const Accessor&) { return *this = Accessor(); }
    Accessor& operator=(Accessor&&) = default;
  };
  VSGetSet* Field();
  bool FindField();  // else the entry is ignored from now on

  // A value scaled, and the sum of two; what can't be scaled keeps to whole states.
  void Scale(VSData& value, float percent);
  void Add(VSData& sum, const VSData& part, float weight);
  void SetBlend(VSData from, VSData to, float percent);
  bool Scales();

  Accessor field_;
};

// A plain value, kept as text: a number, a text, a truth value, an enumeration, a picture's name; or a
// reference.
class VSValue : public VSPropertyBase {
 public:
  bool isReference = false;
  std::string defaultValue, currentValue;
  std::vector<std::string> stateValues;
  Ref<Tracked> defaultRef, currentRef;
  std::vector<Ref<Tracked>> stateRefs;

  void SetState(int state) override;
  void Resize(int size) override;
  void AddState(int stateClone) override;
  void RemoveState(int index) override;
  bool IsEmptyState() const override { return isReference ? stateRefs.empty() : stateValues.empty(); }
  bool IsStateEqualDefault(int state) const override;
  void SetStateValue(int state, const VSData& value) override;
  VSData GetStateValue(int state) override;
  void SetToState(int oldState, int newState, float percent) override;

  const std::string& StateText(int state) const;

 private:
  const Ref<Tracked>& StateRef(int state) const;
  void Read(const std::string& text, VSData& value);
  void LoadAssets();
};

// A vector, colour or rectangle, of which each part has a text for each state.
class VSStruct : public VSPropertyBase {
 public:
  std::vector<VSValue> children;
  Curve curve;
  float curveTime = 0;
  std::optional<VSData> defaultValue;  // the member's value as a continuous blend found it

  void SetState(int state) override;
  void Resize(int size) override;
  void AddState(int stateClone) override;
  void RemoveState(int index) override;
  bool IsEmptyState() const override;
  bool IsStateEqualDefault(int state) const override;
  void SetStateValue(int state, const VSData& value) override;
  VSData GetStateValue(int state) override;
  void SetToState(int oldState, int newState, float percent) override;

 private:
  int PartOf(const VSValue& child);  // its place in the value; -1: there is none
};

// One call for every entry of a list.
struct VSUtils {
  template <class List>
  static void SetState(List& list, int state) {
    for (auto& entry : list) entry.SetState(state);
  }
  template <class List>
  static void SetState2(List& list, float value) {
    const float from = std::floor(value);
    for (auto& entry : list) entry.SetToState(int(from), int(std::ceil(value)), value - from);
  }
  template <class List>
  static void Resize(List& list, int size) {
    for (auto& entry : list) entry.Resize(size);
  }
  template <class List>
  static void AddState(List& list, int stateClone) {
    for (auto& entry : list) entry.AddState(stateClone);
  }
  template <class List>
  static void RemoveState(List& list, int index) {
    for (auto& entry : list) entry.RemoveState(index);
  }
};

}  // namespace quillet::vs
