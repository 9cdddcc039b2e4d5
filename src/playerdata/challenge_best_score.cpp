/*
 * Reads the three challenge scores from JSON kept in the preferences, under the field names given
 * here; an empty text is not parsed, so the scores stay 0.
 */
#include "playerdata/challenge_best_score.h"

#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "game.h"

using Orvane::Cantrels::ChallengeBestScore;

DESCRIBE(ChallengeBestScore) {
  field("beginner", &ChallengeBestScore::beginner);
  field("skilled", &ChallengeBestScore::skilled);
  field("master", &ChallengeBestScore::master);
}

ChallengeBestScore ChallengeBestScore::Stored(std::string_view key) {
  ChallengeBestScore scores;
  const std::string text = preferences().GetText(key);
  if (!text.empty()) ReadJsonText(text, scores);
  return scores;
}
