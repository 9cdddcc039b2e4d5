#pragma once

#include <string_view>
#include <vector>

// A value that depends on the version of the game: that of the highest listed version which the game has
// reached. A version is its digits: 3.45.2 is 3452.
template <class T, int kNone>
struct ValueByVersion {
  struct Config {
    int version = 0;
    T value{};
  };

  // Worked out by the first call and kept from then on. Below all steps the lowest holds; a single step
  // always does.
  T GetValueGreaterEqualTo(std::string_view version);
  void SetValue(T value) {
    currentValue = value;
    isDirty = false;
  }

  std::vector<Config> configs;
  bool isDirty = true;
  T currentValue = T(kNone);
};

struct BoolConfigByVersion : ValueByVersion<bool, false> {};
struct IntConfigByVersion : ValueByVersion<int, -1> {};
