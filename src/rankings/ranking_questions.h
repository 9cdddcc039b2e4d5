#pragma once

#include "base/bus/question.h"

// What boards ask of features above them.
struct RankingQuestions {
  Question<void()> noteSongBoard = [] {};  // the player looks at a song's board
};
inline RankingQuestions& AskedByRankings() {
  return PerRun<RankingQuestions>();
}
