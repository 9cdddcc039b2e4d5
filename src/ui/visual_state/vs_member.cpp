/*
 * Turns a target and a stored member name into an accessor that reads and writes the member
 * through VSData. Create picks one of three: direct memory for a plain field, a buffer between
 * getter and setter for a property, or a special case for the names that stand for no member. Load
 * and Store do the conversion for the first two, by the type of the member. The kind chosen by
 * KindOf travels with the accessor and decides which slot of VSData counts and whether the value
 * can be blended.
 */
#include "ui/visual_state/vs_member.h"

#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/draw/geometry.h"
#include "engine/ui/graphic.h"

namespace quillet::vs {
namespace {

using Type = ValueType::Kind;

// Stored names whose member is called otherwise.
constexpr std::pair<std::string_view, std::string_view> PROPERTIES_CHANGED_NAME[] = {
    {"field of view", "fieldOfView"},
    {"m_BackGroundColor", "backgroundColor"},
    {"orthographic size", "orthographicSize"},
    {"near clip plane", "nearClipPlane"},
    {"far clip plane", "farClipPlane"},
    {"m_NormalizedViewPortRect", "rect"},
    {"m_OcclusionCulling", "useOcclusionCulling"},
    {"m_HDR", "allowHDR"},
    {"m_Bits", "m_value"},
    {"m_FontData.m_FontStyle", "fontStyle"},
    {"m_FontData.m_FontSize", "fontSize"},
    {"m_FontData.m_LineSpacing", "lineSpacing"},
    {"m_FontData.m_Alignment", "alignment"},
    {"m_FontData.m_RichText", "m_value"},
};

const TypeInfo* TypeOf(const Tracked& target) {
  const auto* component = dynamic_cast<const Component*>(&target);
  return component ? component->Type() : TypeInfo::Find(typeid(target));
}

// The void cast gives the address of the most derived object, which fits the description TypeOf
// finds through typeid. An address of some base part could put every member offset out.
void* MembersOf(Tracked& target, const TypeInfo& type) {
  auto* component = dynamic_cast<Component*>(&target);
  return component ? type.Members(*component) : dynamic_cast<void*>(&target);
}

std::string NameOf(const Tracked* target) {
  if (const auto* component = dynamic_cast<const Component*>(target)) return component->Path();
  const auto* object = dynamic_cast<const SceneObject*>(target);
  return object ? object->Path() : "";
}

// Fills only the slot that belongs to the type and leaves the others as they were.
void Load(const ValueType& type, const void* member, VSData& data) {
  switch (type.kind) {
    case Type::Bool: data.numbers[0] = *static_cast<const bool*>(member); break;
    case Type::Int:
    case Type::Enum:
      data.whole = 0;
      std::memcpy(&data.whole, member, type.size);
      // Only the low bytes were copied, so the sign has to be spread by shifting up and back down.
      // A one-byte -1 arrives as 255, moves up 56 bits and returns as -1.
      if (type.isSigned) {
        const size_t unused = 64 - 8 * type.size;
        data.whole = int64_t(uint64_t(data.whole) << unused) >> unused;
      }
      data.numbers[0] = float(data.whole);
      break;
    case Type::Float:
      data.numbers[0] =
          type.size == 4 ? *static_cast<const float*>(member) : float(*static_cast<const double*>(member));
      break;
    // VSData has room for four floats, so a type with more named parts would run over the end.
    case Type::Numbers: std::memcpy(data.numbers.data(), member, type.names.size() * sizeof(float)); break;
    case Type::Text: data.text = *static_cast<const std::string*>(member); break;
    default: data.reference = type.reference->get(member);
  }
}

// Only a reference can be refused; the other types answer true. A Whole is taken from the float
// slot, where blending happens, and rounded, so 2.6 is stored as 3. Choice and Mask come from
// `whole`, because a float can't hold every bit of a large integer.
bool Store(const ValueType& type, VSGetSet::Kind kind, const VSData& data, void* member) {
  switch (type.kind) {
    case Type::Bool: *static_cast<bool*>(member) = data.numbers[0] != 0; return true;
    case Type::Int:
    case Type::Enum: {
      // The low bytes come first on every system the game runs on, so a mask wraps by itself.
      const int64_t whole = kind == VSGetSet::Kind::Whole ? Round(double(data.numbers[0])) : data.whole;
      std::memcpy(member, &whole, type.size);
      return true;
    }
    case Type::Float:
      if (type.size == 4) {
        *static_cast<float*>(member) = data.numbers[0];
      } else {
        *static_cast<double*>(member) = double(data.numbers[0]);
      }
      return true;
    case Type::Numbers:
      std::memcpy(member, data.numbers.data(), type.names.size() * sizeof(float));
      return true;
    case Type::Text: *static_cast<std::string*>(member) = data.text; return true;
    default: return type.reference->set(member, data.reference.Get());
  }
}

// A member that is a part of its owner.
class VSGetSet_Field : public VSGetSet {
 public:
  VSGetSet_Field(Tracked& target, const Field& field, void* owner, Kind kind) : field_(field), owner_(owner) {
    invokeTarget_ = target;
    dataType_ = field.type;
    kind_ = kind;
  }
  void GetValue(VSData& data) const override {
    // owner_ is a bare pointer into the target, so it may only be used while invokeTarget_ still
    // refers to something.
    if (invokeTarget_) Load(*dataType_, field_.In(owner_), data);
  }
  bool SetValue(const VSData& data) override {
    return invokeTarget_ && Store(*dataType_, kind_, data, field_.In(owner_));
  }

 protected:
  const Field& field_;
  void* owner_;
};

// One behind a getter and a setter.
class VSGetSet_Property : public VSGetSet_Field {
 public:
  // The owner is moved by the field's offset before it reaches the base, so getter and setter are
  // called on that address and not on the start of the target.
  VSGetSet_Property(Tracked& target, const Field& field, void* owner, Kind kind)
      : VSGetSet_Field(target, field, static_cast<char*>(owner) + field.offset, kind),
        value_(MakeValue(*field.type)) {}
  void GetValue(VSData& data) const override {
    if (!invokeTarget_) return;
    field_.get(field_.getter, owner_, value_.get());
    Load(*dataType_, value_.get(), data);
  }
  bool SetValue(const VSData& data) override {
    // The value is converted in the buffer first, and the setter runs only if that worked, so a
    // refused value leaves the member untouched.
    if (!invokeTarget_ || !Store(*dataType_, kind_, data, value_.get())) return false;
    field_.set(field_.setter, owner_, value_.get());
    return true;
  }

 private:
  std::shared_ptr<void> value_;  // kept, so that a step of a blend makes nothing new
};

// Names that stand for no member: an object's active flag, and the colour of a text or picture as eight
// digits.
class VSGetSet_GO : public VSGetSet {
 public:
  // The target may be null here, as Create lets these two names through without looking; reads and
  // writes then only log a warning. The colour counts as Text, so during a blend it switches over
  // and isn't mixed.
  VSGetSet_GO(Tracked* target, std::string_view name) : propertyName_(name) {
    invokeTarget_ = target;
    kind_ = IsFlag() ? Kind::Truth : Kind::Text;
    dataType_ = IsFlag() ? &kValueType<bool> : &kValueType<std::string>;
  }

  void GetValue(VSData& data) const override {
    if (!invokeTarget_) {
      LogWarning("Something wrong, invoke target or property is null");
    } else if (const SceneObject* object = IsFlag() ? Object() : nullptr) {
      data.numbers[0] = object->IsActive();
    } else if (const auto* graphic = dynamic_cast<const Graphic*>(invokeTarget_.Get())) {
      // Two digits each for red, green, blue and alpha: opaque red reads FF0000FF. The ninth place
      // in the buffer is for the closing zero.
      const Colour32 c(graphic->colour);
      char digits[9];
      std::snprintf(digits, sizeof(digits), "%02X%02X%02X%02X", c.r, c.g, c.b, c.a);
      data.text = digits;
    } else {
      ReportTarget();
    }
  }

  bool SetValue(const VSData& data) override {
    if (!invokeTarget_) {
      LogWarning(propertyName_ + " InvokeTarget should not be null !");
    } else if (SceneObject* object = IsFlag() ? Object() : nullptr) {
      object->SetActive(data.numbers[0] != 0);
      return true;
    } else if (auto* graphic = dynamic_cast<Graphic*>(invokeTarget_.Get())) {
      // The length is checked before parsing, so a shorter form such as six digits without alpha
      // is turned down and the graphic keeps its colour.
      const std::optional<Colour> colour =
          data.text.size() == 8 ? ParseColour("#" + data.text) : std::nullopt;
      if (colour) return graphic->colour = *colour, true;
      LogWarning(NameOf(graphic) + ": \"" + data.text + "\" isn't a colour of eight digits");
    } else {
      ReportTarget();
    }
    return false;
  }

 private:
  bool IsFlag() const { return propertyName_ == IS_ACTIVE; }
  // A component stands for the object it sits on, so the flag switches that whole object and not
  // the component.
  SceneObject* Object() const {
    if (auto* component = dynamic_cast<Component*>(invokeTarget_.Get())) return &component->object();
    return dynamic_cast<SceneObject*>(invokeTarget_.Get());
  }
  void ReportTarget() const {
    LogWarning("Property not implement :: " + propertyName_ + " target: " + NameOf(invokeTarget_.Get()));
  }
  std::string propertyName_;
};

// By its own name when that is a property, by its changed name, as a plain member, then without "m_".
const Field* FindMember(const TypeInfo& type, std::string_view name) {
  // A changed name counts only if this type has such a member; otherwise the search goes on. In
  // the last attempt "m_Alpha" looks for "alpha", while "m_" alone is too short and finds nothing.
  const Field* const own = type.FindField(name);
  if (own && own->get) return own;
  for (const auto& [stored, changed] : PROPERTIES_CHANGED_NAME) {
    if (stored != name) continue;
    if (const Field* field = type.FindField(changed)) return field;
  }
  if (own || !name.starts_with("m_") || name.size() < 3) return own;
  std::string plain(name.substr(2));
  plain[0] = char(std::tolower(static_cast<unsigned char>(plain[0])));
  return type.FindField(plain);
}

// An integer is a Mask only under its stored name "m_Bits"; blending one as a number would set
// bits that belong to neither state. A type without a kind here gets no accessor.
std::optional<VSGetSet::Kind> KindOf(const ValueType& type, std::string_view name) {
  using Kind = VSGetSet::Kind;
  switch (type.kind) {
    case Type::Bool: return Kind::Truth;
    case Type::Int: return name == VSGetSet::M_BIT ? Kind::Mask : Kind::Whole;
    case Type::Enum: return Kind::Choice;
    case Type::Float: return Kind::Number;
    case Type::Numbers: return Kind::Numbers;
    case Type::Text: return Kind::Text;
    case Type::Reference: return Kind::Reference;
    default: return std::nullopt;
  }
}

}  // namespace

// The special names are settled before the target is looked at. For any other name the answer is
// null without a target or member, and also for constants and for properties without a setter,
// since a state has to write. KindOf gets the stored name, so "m_Bits" stays a mask even when the
// member found is "m_value".
std::unique_ptr<VSGetSet> VSGetSet::Create(Tracked* target, std::string_view property) {
  if (property.empty()) return nullptr;
  if (property == IS_ACTIVE || property == M_COLOR_RGBA)
    return std::make_unique<VSGetSet_GO>(target, property);
  const TypeInfo* const type = target ? TypeOf(*target) : nullptr;
  const Field* const field = type ? FindMember(*type, property) : nullptr;
  if (!field || field->constant || (field->get && !field->set)) return nullptr;
  const std::optional<Kind> kind = KindOf(*field->type, property);
  if (!kind) return nullptr;
  void* const owner = MembersOf(*target, *type);
  if (field->get) return std::make_unique<VSGetSet_Property>(*target, *field, owner, *kind);
  return std::make_unique<VSGetSet_Field>(*target, *field, owner, *kind);
}

}  // namespace quillet::vs
