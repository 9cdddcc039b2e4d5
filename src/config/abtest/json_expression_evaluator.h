#pragma once

#include <string_view>

#include "engine/data/json.h"

namespace dovik::JsonExpression {

// Conditions on the player, as documents have them: {"$and": [{"$ge": {"song_start": 10}}, {"$ab.AB_KVB":
// 1}]}. Only the first member of an object counts. A name stands for how often that event was sent, "$ab."
// and a test for the player's option in it, "$daydiff" for the days since the install.
struct JsonExpressionEvaluator {
  // True where there is no condition, false for one that makes no sense, which is logged.
  static bool IsMatch(std::string_view text);
  static bool IsMatch(const engine::Json& expression);
};

}  // namespace dovik::JsonExpression
