#pragma once

#include <unordered_set>

#include "base/util/path_utilities.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/draw/geometry.h"

struct Helpers : PathUtilities {
  // Run the action where there is one.
  static void Callback(const std::function<void()>& action) {
    if (action) action();
  }
  template <class Action, class... Values>
  requires(sizeof...(Values) >= 1 &&
           sizeof...(Values) <= 4) static void CallbackWithValue(const Action& action, Values&&... values) {
    if (action) action(std::forward<Values>(values)...);
  }

  // A whole number from an address's query; -1, with a warning, where there is none of that name.
  static int32_t GetParamValueInUrl(std::string_view url, std::string_view name);
  // The address of the packed file: where the query names a type, that takes the place of the file's ending.
  static std::string ProcessURL(std::string_view url, std::string& compressionType);
  // Logs every part of a song's clip times that is no number. Takes pairs of a song's name and that text.
  static void ValidateSongConfig(std::span<const std::pair<std::string, std::string>> songs,
                                 std::string_view fileName);
  // Two hexadecimal digits for each part; what isn't given is 0.
  static Colour32 ColorFromHex(std::string_view text);

  template <class T>
  static T StringToEnum(std::string_view text, T defaultValue) {
    const std::optional<T> value = EnumValue<T>(text);
    if (!value && !text.empty()) LogInfo(std::string(text) + " undefined");
    return value.value_or(defaultValue);
  }
  template <class T>
  static void Shuffle(std::vector<T>& list) {
    Dice().Shuffle(list);
  }
  template <class T>
  static std::unordered_set<T> ToHashSet(const std::vector<T>& list) {
    return {list.begin(), list.end()};
  }
};
