#pragma once

#include <string>

#include "base/bus/question.h"

// What boards ask of features above them.
struct RankingQuestions {
  // Signs the player in; `place` says where they were invited. Without an answer nobody is invited.
  Question<void(const std::string& place)> signIn;
  Question<void()> noteSongBoard = [] {};  // the player looks at a song's board
};
inline RankingQuestions& AskedByRankings() {
  return PerRun<RankingQuestions>();
}
