#pragma once

#include "base/logging/log_v2.h"
#include "engine/data/describe.h"
#include "engine/time/date.h"
#include "engine/time/tween.h"

struct ListExtensions {
  // The element at that place; beyond the ends, which is logged, the default.
  template <class T>
  static T TryGetValue(const std::vector<T>& source, int index, T defaultValue = {}) {
    if (index >= 0 && size_t(index) < source.size()) return source[size_t(index)];
    ReportIndex(index, source.size());
    return defaultValue;
  }

 private:
  static void ReportIndex(int index, size_t count);
};

struct JsonExtensions {
  template <class T>
  static std::string ToJson(const T& source) {
    return WriteJson(source).Dump();
  }
};

struct GameUtils {
  // From milliseconds since 1970, which lose their fraction of a second.
  static UtcTime UnixTimeToDateTime(int64_t javaTimeStamp);
  // An identifier with its beginning hidden.
  static std::string ToStringHide(std::string_view str);
};

struct PianoUtils {
  // Moves an object from one local place to another, then calls that method of the other object's components.
  static void DoTweenMoveEasyType(SceneObject& target, Ref<SceneObject> objCallback, Vec3 vecStart,
                                  Vec3 vecEnd, std::string callbackFinish, Ease easyType, float time);
};
