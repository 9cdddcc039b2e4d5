/*
 * Keeps what a driven member should be in each state and works out the one value to write. Field
 * looks up the accessor on first use, and GetStateValue turns stored text, asset references or the
 * children of a struct into VSData. From there a value is written whole by SetState, mixed from
 * two states by SetBlend, or summed over all states by SetValueAmount with the weights that
 * UpdateProgressState maintains. VSStruct stores no state values of its own: its children each
 * supply one part of the member.
 */
#include "ui/visual_state/vs_property.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"

using quillet::vs::AnimOverrideData;
using quillet::vs::OverrideType;
using quillet::vs::VSPropertyBase;
using quillet::vs::VSPropertyType;
using quillet::vs::VSStruct;
using quillet::vs::VSValue;

DESCRIBE_ENUM(VSPropertyType) {
  value("Normal", VSPropertyType::Normal);
  value("Ignore", VSPropertyType::Ignore);
  value("Lock", VSPropertyType::Lock);
}
DESCRIBE_ENUM(OverrideType) {
  value("None", OverrideType::None);
  value("Override", OverrideType::Override);
  value("OverrideWithDelayTime", OverrideType::OverrideWithDelayTime);
}
DESCRIBE(AnimOverrideData) {
  field("type", &AnimOverrideData::type);
  field("curve", &AnimOverrideData::curve);
  field("DelayTime", &AnimOverrideData::DelayTime);
}
DESCRIBE(VSPropertyBase) {
  field("property", &VSPropertyBase::property);
  field("overrideData", &VSPropertyBase::overrideData);
  field("target", &VSPropertyBase::target);
  field("type", &VSPropertyBase::type);
}
DESCRIBE(VSValue) {
  base<VSPropertyBase>();
  field("isReference", &VSValue::isReference);
  field("defaultValue", &VSValue::defaultValue);
  field("stateValues", &VSValue::stateValues);
  field("defaultRef", &VSValue::defaultRef);
  field("stateRefs", &VSValue::stateRefs);
}
DESCRIBE(VSStruct) {
  base<VSPropertyBase>();
  field("children", &VSStruct::children);
  field("curve", &VSStruct::curve);
  field("curveTime", &VSStruct::curveTime);
}

namespace quillet::vs {
namespace {

using Kind = VSGetSet::Kind;

template <class List>
void EraseAt(List& list, int index) {
  if (index >= 0 && size_t(index) < list.size()) list.erase(list.begin() + index);
}

}  // namespace

// Gives the target its new weight and takes the gain evenly from the others that take part, so the
// sum stays 1. Going from state 0 to 1 of three, an amount of 0.25 gives 0.75, 0.25, 0, and 1 then
// gives 0, 1, 0. A curve that overshoots to 1.2 leaves -0.2 on the old state. A list of the wrong
// size is started afresh, with only the current and the target state taking part.
void UpdateProgressState(std::vector<AmountData>& weights, int target, float amount, int count, int current) {
  if (weights.size() != size_t(count)) {
    weights.resize(size_t(count));
    for (int i = 0; i < count; ++i)
      weights[size_t(i)] = {i == current ? 1.0f : 0.0f, i != current && i != target};
  }
  if (target < 0 || target >= count) return;
  const float gained = amount - std::exchange(weights[size_t(target)].amount, amount);
  int others = 0;
  for (int i = 0; i < count; ++i) others += i != target && !weights[size_t(i)].wasIgnore;
  for (int i = 0; i < count; ++i) {
    if (i != target && !weights[size_t(i)].wasIgnore) weights[size_t(i)].amount -= gained / float(others);
  }
}

// ---- Any member

VSGetSet* VSPropertyBase::Field() {
  // A failed search is remembered too, so a missing member costs one lookup and not one a frame. A
  // later change of target or property isn't noticed here.
  if (!std::exchange(field_.isSought, true)) field_.found = VSGetSet::Create(target.Get(), property);
  return field_.found.get();
}

bool VSPropertyBase::FindField() {
  // Marks the entry itself, so a member that leads nowhere stays out from then on.
  if (!Field()) type = VSPropertyType::Ignore;
  return Field() != nullptr;
}

void VSPropertyBase::SetValue(const VSData& value) {
  if (VSGetSet* field = Field()) field->SetValue(value);
}

VSData VSPropertyBase::GetCurrentValue() {
  VSData value;
  if (VSGetSet* field = Field()) field->GetValue(value);
  return value;
}

VSData VSPropertyBase::GetStateValuePercent(int state, float percent) {
  VSData value = GetStateValue(state);
  Scale(value, percent);
  return value;
}

// Only these kinds can be multiplied and added; flags, choices, masks, texts and references are
// taken whole.
bool VSPropertyBase::Scales() {
  const VSGetSet* field = Field();
  return field &&
         (field->kind() == Kind::Whole || field->kind() == Kind::Number || field->kind() == Kind::Numbers);
}

void VSPropertyBase::Scale(VSData& value, float percent) {
  if (!Scales()) return;
  for (float& number : value.numbers) number *= percent;
  // Whole numbers lose their fraction in each part, before the sum: 7 at a half counts as 3.
  if (Field()->kind() == Kind::Whole) value.numbers[0] = std::trunc(value.numbers[0]);
}

// What can't be mixed replaces the sum, and only once its weight has reached 1.
void VSPropertyBase::Add(VSData& sum, const VSData& part, float weight) {
  if (Scales()) {
    for (size_t i = 0; i < sum.numbers.size(); ++i) sum.numbers[i] += part.numbers[i];
  } else if (weight >= 1) {
    sum = part;
  }
}

// defaultAmount must hold nStates weights, which is why UpdateTween brings them up to date before
// it goes through the members. With Override the member keeps weights of its own, and its curve is
// applied on top of an amount that has already been through the curve of the transition.
void VSPropertyBase::SetValueAmount(int targetState, float amount, int nStates, int currentState,
                                    std::span<const AmountData> defaultAmount) {
  if (nStates == 0 || !FindField()) return;
  std::span<const AmountData> weights = defaultAmount;
  if (overrideData.type == OverrideType::Override) {
    UpdateProgressState(overrideData.nStateAmount, targetState, overrideData.curve.At(amount), nStates,
                        currentState);
    weights = overrideData.nStateAmount;
  }
  VSData value = GetStateValuePercent(0, weights[0].amount);
  for (int i = 1; i < nStates; ++i) {
    const float weight = weights[size_t(i)].amount;
    Add(value, GetStateValuePercent(i, weight), weight);
  }
  SetValue(value);
}

// Both values are copies, as they are scaled in place: 10 to 20 at 0.25 becomes 7.5 plus 5, so
// 12.5. Kinds that don't scale jump to `to` at any percent.
void VSPropertyBase::SetBlend(VSData from, VSData to, float percent) {
  if (!Scales()) return SetValue(to);
  Scale(from, 1 - percent);
  Scale(to, percent);
  Add(from, to, percent);
  SetValue(from);
}

// ---- Plain values

const std::string& VSValue::StateText(int state) const {
  // A state beyond the end of the list has the default, so a short list is no error.
  return state >= 0 && size_t(state) < stateValues.size() ? stateValues[size_t(state)] : defaultValue;
}
const Ref<Tracked>& VSValue::StateRef(int state) const {
  return state >= 0 && size_t(state) < stateRefs.size() ? stateRefs[size_t(state)] : defaultRef;
}

void VSValue::Read(const std::string& text, VSData& value) {
  const VSGetSet* field = Field();
  // Without a member the text is kept as it is, so the default branch can rely on having a field.
  // Text that is no number counts as 0.
  switch (field ? field->kind() : Kind::Text) {
    case Kind::Text: value.text = text; break;
    case Kind::Choice:
    case Kind::Mask: value.whole = ParseInt(text).value_or(0); break;
    default:
      value.numbers[0] = float(ParseNumber(text).value_or(0));
      if (field->kind() == Kind::Whole) value.numbers[0] = float(Round(double(value.numbers[0])));
  }
}

// A member that shows a picture or another asset has its name for each state.
void VSValue::LoadAssets() {
  // Runs once, as isReference is set at the end. An empty defaultValue takes whatever the member
  // shows now, so this has to happen before the first state is written; later the default would be
  // the picture of some state.
  const VSGetSet* const field = Field();
  if (isReference || !field || field->kind() != Kind::Reference) return;
  const auto load = [&type = field->dataType()->reference->type](const std::string& path) {
    return path.empty() ? Ref<Tracked>() : Ref<Tracked>(detail::Load(type, path));
  };
  for (const std::string& path : stateValues) stateRefs.push_back(load(path));
  defaultRef = defaultValue.empty() ? GetCurrentValue().reference : load(defaultValue);
  isReference = true;
}

VSData VSValue::GetStateValue(int state) {
  LoadAssets();
  VSData value;
  if (isReference) {
    value.reference = StateRef(state);
  } else {
    Read(StateText(state), value);
  }
  return value;
}

void VSValue::SetState(int state) {
  if (isIgnored() || !FindField()) return;
  // Comes before the test of isReference, because the first call may load the assets and change
  // it.
  const VSData value = GetStateValue(state);
  if (isReference) {
    currentRef = StateRef(state);
  } else {
    currentValue = StateText(state);
  }
  SetValue(value);
}

void VSValue::SetToState(int oldState, int newState, float percent) {
  if (!FindField()) return;
  LoadAssets();
  if (isReference) return SetValue(defaultRef ? GetStateValue(newState) : VSData());
  if (Field()->kind() == Kind::Choice) {
    VSData value;
    Read(defaultValue, value);
    return SetValue(value);
  }
  SetBlend(GetStateValue(oldState), GetStateValue(newState), percent);
}

void VSValue::Resize(int size) {
  if (isReference) {
    stateRefs.resize(size_t(size), defaultRef);
  } else {
    stateValues.resize(size_t(size), defaultValue);
  }
}
void VSValue::AddState(int stateClone) {
  if (isReference) {
    // StateRef may answer a reference into the list that is about to grow, so a copy is made
    // first. A stateClone out of range adds the default.
    stateRefs.push_back(Ref<Tracked>(StateRef(stateClone)));
  } else {
    stateValues.push_back(std::string(StateText(stateClone)));
  }
}
void VSValue::RemoveState(int index) {
  // LoadAssets leaves the paths in stateValues beside the references, so both lists lose the
  // entry. EraseAt passes over a list that is too short.
  EraseAt(stateRefs, index);
  EraseAt(stateValues, index);
}
// Values are compared as text, so "1" and "1.0" count as different.
bool VSValue::IsStateEqualDefault(int state) const {
  return isReference ? StateRef(state) == defaultRef : StateText(state) == defaultValue;
}

void VSValue::SetStateValue(int state, const VSData& value) {
  if (state < 0) return;
  if (isReference) {
    if (size_t(state) < stateRefs.size()) stateRefs[size_t(state)] = value.reference;
    return;
  }
  // States outside the list are dropped; only Resize and AddState make it longer. The text is
  // written in the form that Read takes back.
  if (size_t(state) >= stateValues.size()) return;
  const VSGetSet* field = Field();
  const Kind kind = field ? field->kind() : Kind::Text;
  stateValues[size_t(state)] = kind == Kind::Text                           ? value.text
                               : kind == Kind::Choice || kind == Kind::Mask ? std::to_string(value.whole)
                                                                            : ToText(value.numbers[0]);
}

// ---- Values of several parts

int VSStruct::PartOf(const VSValue& child) {
  // The place in the type's names is also the index into numbers: among r, g, b, a the child "a"
  // is part 3. An answer of -1 means the child drives nothing.
  const VSGetSet* field = Field();
  if (!field || field->kind() != Kind::Numbers) return -1;
  const auto names = field->dataType()->names;
  const auto found = std::find(names.begin(), names.end(), child.property);
  return found == names.end() ? -1 : int(found - names.begin());
}

VSData VSStruct::GetStateValue(int state) {
  // Starts from what the member holds now, so parts without a child keep their value. In a
  // weighted sum that works because the weights add up to 1: 0.75 and 0.25 of the same number give
  // it back.
  VSData value = GetCurrentValue();
  for (const VSValue& child : children) {
    const int part = child.isIgnored() ? -1 : PartOf(child);
    if (part >= 0) value.numbers[size_t(part)] = float(ParseNumber(child.StateText(state)).value_or(0));
  }
  return value;
}

void VSStruct::SetState(int state) {
  if (Field()) SetValue(GetStateValue(state));
}

void VSStruct::SetToState(int oldState, int newState, float percent) {
  if (!Field()) return;
  // Taken before the first blend writes, while the member still has its own value.
  if (!defaultValue) defaultValue = GetCurrentValue();
  SetBlend(GetStateValue(oldState), GetStateValue(newState), percent);
}

void VSStruct::SetStateValue(int state, const VSData& value) {
  for (VSValue& child : children) {
    const int part = PartOf(child);
    if (part >= 0 && state >= 0 && size_t(state) < child.stateValues.size())
      child.stateValues[size_t(state)] = ToText(value.numbers[size_t(part)]);
  }
}

void VSStruct::Resize(int size) {
  VSUtils::Resize(children, size);
}
void VSStruct::AddState(int stateClone) {
  VSUtils::AddState(children, stateClone);
}
void VSStruct::RemoveState(int index) {
  VSUtils::RemoveState(children, index);
}
bool VSStruct::IsEmptyState() const {
  // A struct without children counts as empty, and CheckAndRemoveField then removes it.
  return std::all_of(children.begin(), children.end(), [](const VSValue& c) { return c.IsEmptyState(); });
}
bool VSStruct::IsStateEqualDefault(int state) const {
  return std::all_of(children.begin(), children.end(),
                     [state](const VSValue& c) { return c.IsStateEqualDefault(state); });
}

}  // namespace quillet::vs
