#pragma once

#include <functional>
#include <optional>
#include <span>

#include "config/tables/data_table.h"
#include "engine/time/routine.h"
#include "playerdata/weekly_challenge_info.h"

namespace Orvane {

// The opponents of a week, as a table of names, countries and levels has them. What they reach is drawn.
class WeeklyChallengeLeaderBoardData : public GConfigDataTable<WeeklyChallengeLeaderBoardItem> {
 public:
  WeeklyChallengeLeaderBoardData() : GConfigDataTable("WeeklyChallengeLeaderBoardData") {}

  // Reads some lines in each frame; the completion tells whether there are any rows.
  Routine ManualParseDataSequence(std::string text, std::function<void(bool)> completion);
  WeeklyChallengeLeaderBoardItem ReadData(std::span<const std::string> cells) const;

 private:
  std::vector<std::string> faces_;  // the game's own
};

}  // namespace Orvane
