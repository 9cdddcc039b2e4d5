#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace engine {
class Json;
}

namespace Orvane::Utils {

// What an event can carry: a number, a text, or none.
class ParamValue : public std::variant<std::monostate, int64_t, double, std::string> {
 public:
  ParamValue() = default;
  ParamValue(bool value) : variant(std::string(value ? "True" : "False")) {}
  template <class T>
  requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) ParamValue(T value)
      : variant(static_cast<int64_t>(value)) {}
  ParamValue(double value) : variant(value) {}
  ParamValue(std::string value) : variant(std::move(value)) {}
  ParamValue(std::string_view value) : variant(std::string(value)) {}
  ParamValue(const char* value) : variant(std::string(value)) {}

  bool IsNone() const { return index() == 0; }
  std::string ToText() const;
};

struct Param {
  std::string name;
  ParamValue value;
  bool operator==(const Param&) const = default;
};

// In the order in which they are sent.
using Params = std::vector<Param>;

engine::Json ToJson(const Params& params);
// Numbers and texts; of anything else there is none.
Params ToParams(const engine::Json& object);

}  // namespace Orvane::Utils
