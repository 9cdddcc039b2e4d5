#pragma once

#include <array>
#include <memory>

#include "game.h"

namespace engine {
struct Field;
struct ValueType;
}  // namespace engine

namespace quillet::vs {

// The value of any member that a state can drive.
struct VSData {
  std::array<float, 4> numbers{};  // a number, or the parts of a vector, colour or rectangle
  int64_t whole = 0;               // an enumeration or a mask
  std::string text;
  Ref<Tracked> reference;
};

// How one member is reached: found once by its stored name, then read and written without a search.
class VSGetSet {
 public:
  enum class Kind : uint8_t { Truth, Whole, Choice, Mask, Number, Numbers, Text, Reference };
  static constexpr const char* IS_ACTIVE = "m_IsActive";
  static constexpr const char* M_COLOR_RGBA = "m_Color.rgba";
  static constexpr const char* M_BIT = "m_Bits";

  virtual ~VSGetSet() = default;
  virtual void GetValue(VSData& data) const = 0;
  // Answers false when the target is gone or can't take the value.
  virtual bool SetValue(const VSData& data) = 0;

  Kind kind() const { return kind_; }
  const ValueType* dataType() const { return dataType_; }

  // Finds a member of a component or an object; none for a name that leads nowhere.
  static std::unique_ptr<VSGetSet> Create(Tracked* target, std::string_view property);

 protected:
  Ref<Tracked> invokeTarget_;
  const ValueType* dataType_ = nullptr;
  Kind kind_ = Kind::Number;
};

}  // namespace quillet::vs
