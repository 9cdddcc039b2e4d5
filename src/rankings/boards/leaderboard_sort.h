#pragma once

#include <cstdint>

#include "base/bus/singletons.h"
#include "engine/time/event.h"

namespace Orvane {

// What a board is sorted by.
enum class LeaderboardSortCriteria : int32_t {
  StarCount = 0,
  CrownCount,
  HighestScore,
  UniqueSongCount,
  Level
};

struct SortCriteriaFacts {
  LeaderboardSortCriteria criteria;
  const char *metric, *sign, *text;  // the board's name, a picture, a text of the table
};
inline constexpr int kSortCriteria = 5;
const SortCriteriaFacts& FactsOf(LeaderboardSortCriteria criteria);

// The player's choice, which lasts.
class LeaderboardSortSelectionManager : public Cantrel::Singleton<LeaderboardSortSelectionManager> {
 public:
  static constexpr const char* KeyCurrentSortCriteria = "KeyCurrentLeaderboardSortSelection";
  Event<LeaderboardSortCriteria> OnSortCriteriaChanged;  // also when the same was chosen again

  LeaderboardSortCriteria CurrentSortCriteria() const;
  void SetCurrentSortCriteria(LeaderboardSortCriteria criteria);
};

}  // namespace Orvane
