#pragma once

#include <array>
#include <cstdint>

#include "base/bus/singletons.h"

// An older test of how a song fades in towards its beginning.
class ABSmoothnessManager : public Cantrel::Singleton<ABSmoothnessManager> {
 public:
  enum class SmoothnessOption : int32_t { NONE = -1, CURRENT = 0, OPTION_1 = 1, OPTION_2 = 2, OPTION_3 = 3 };
  static constexpr std::array kBreakPoints = {9.0f, 9.25f, 9.5f, 9.75f, 10.0f, 10.25f, 10.5f, 10.75f, 11.0f};

  // Drawn once for each player.
  SmoothnessOption Option();
  void GMSetSmooth(int op);
  // The volume between two break points; 1 before the first, the last one's behind them.
  float VolumeAt(float position) const;

 private:
  SmoothnessOption option_ = SmoothnessOption::NONE;
};
