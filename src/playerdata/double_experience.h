#pragma once

#include <optional>

#include "engine/time/date.h"

// Songs bring twice the experience for a while after certain adverts: for hours after the first one, for
// minutes after that of the day. What counts is when a play began.
class DoubleExperience {
 public:
  enum class Kind { First, Daily };
  struct Period {
    Kind kind;
    double secondsLeft;
  };
  static DoubleExperience& Instance();
  static std::optional<Period> Running();
  static void BeginFirst();
  static void EndFirst();

  void BeginPlay();
  bool IsForPlay() const { return isForPlay_; }

 private:
  bool isForPlay_ = false;
};
