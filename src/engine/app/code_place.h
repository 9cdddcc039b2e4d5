#pragma once

#include <cstdint>
#include <source_location>

namespace engine {

// Where in the code a call stands, as the default of a last parameter: CodePlace place =
// CodePlace::current().
#ifdef __cpp_lib_source_location
using CodePlace = std::source_location;
#else
// For compilers that the standard library has none for, clang 14 among them.
class CodePlace {
 public:
  static constexpr CodePlace current(const char* file = __builtin_FILE(),
                                     const char* function = __builtin_FUNCTION(),
                                     uint_least32_t line = __builtin_LINE()) {
    CodePlace place;
    place.file_ = file;
    place.function_ = function;
    place.line_ = line;
    return place;
  }
  constexpr const char* file_name() const { return file_; }
  constexpr const char* function_name() const { return function_; }
  constexpr uint_least32_t line() const { return line_; }

 private:
  const char* file_ = "";
  const char* function_ = "";
  uint_least32_t line_ = 0;
};
#endif

}  // namespace engine
