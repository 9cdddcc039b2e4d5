#pragma once

#include <any>
#include <type_traits>
#include <utility>

namespace engine {

// Carries a value of any type: a screen's data, a message's payload. Asked for another type, it
// answers none.
class Any {
 public:
  Any() = default;
  template <class T>
  requires(!std::is_same_v<std::decay_t<T>, Any>) Any(T&& value) : value_(std::forward<T>(value)) {}

  bool IsEmpty() const { return !value_.has_value(); }
  template <class T>
  bool Is() const {
    return std::any_cast<T>(&value_) != nullptr;
  }
  // The value, or none when it is of another type.
  template <class T>
  const T* As() const {
    return std::any_cast<T>(&value_);
  }
  template <class T>
  T* As() {
    return std::any_cast<T>(&value_);
  }
  // A copy of the value, or the fallback.
  template <class T>
  T Or(T fallback) const {
    const T* value = As<T>();
    return value ? *value : fallback;
  }
  const std::type_info& Type() const { return value_.type(); }

 private:
  std::any value_;
};

}  // namespace engine
