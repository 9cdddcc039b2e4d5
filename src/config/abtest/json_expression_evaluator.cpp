/*
 * Evaluates a JSON condition against numbers kept for the player. IsMatch parses the text,
 * Evaluate walks the tree, and ValueOf supplies the number at each leaf. Malformed parts throw a
 * runtime_error, which IsMatch catches, logs and answers with false for the whole condition.
 */
#include "config/abtest/json_expression_evaluator.h"

#include <optional>
#include <stdexcept>
#include <string>

#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"

namespace dovik::JsonExpression {

namespace {

constexpr int kDeepest = 64;

float ValueOf(std::string_view name) {
  constexpr std::string_view kTest = "$ab.";
  if (name.starts_with(kTest)) {
    const std::optional<ABName> test = EnumValue<ABName>(name.substr(kTest.size()));
    // An unknown test name gives -1, the same as a test that the player isn't in.
    return test ? float(AbtestController::Instance()->GetOptionAb(*test)) : -1;
  }
  if (name == "$daydiff") return float(preferences().GetInt(PreferenceKey::kInstallDay));
  // What is kept is the number that the next one will have.
  return float(preferences().GetInt(std::string(PreferenceKey::kCountOf).append(name), 1) - 1);
}

const Json::Member& First(const Json& object) {
  if (object.members().empty()) throw std::runtime_error("a member is missing");
  return object.members().front();
}

float Number(const Json& value) {
  if (!value.IsNumber()) throw std::runtime_error("a number is missing");
  return float(value.AsNumber());
}

bool Evaluate(const Json& expression, int depth) {
  if (depth > kDeepest) throw std::runtime_error("it is too deep");
  const auto& [name, value] = First(expression);
  const bool isAnd = name == "$and";
  if (isAnd || name == "$or") {
    if (!value.IsArray()) throw std::runtime_error("a list is missing");
    for (const Json& item : value.items()) {
      // Stops at the first item that settles the answer, so a malformed item behind it goes
      // unnoticed. An empty $and is true, an empty $or false.
      if (Evaluate(item, depth + 1) != isAnd) return !isAnd;
    }
    return isAnd;
  }
  // An error inside isn't turned round: {"$not": {}} throws and ends as false.
  if (name == "$not") return !Evaluate(value, depth + 1);
  // A misspelt operator lands here as an event name, and its object value then throws for want of
  // a number.
  if (name != "$ge" && name != "$gt" && name != "$le" && name != "$lt") return ValueOf(name) == Number(value);
  const float have = ValueOf(First(value).first), limit = Number(First(value).second);
  return name == "$ge"   ? have >= limit
         : name == "$gt" ? have > limit
         : name == "$le" ? have <= limit
                         : have < limit;
}

}  // namespace

bool JsonExpressionEvaluator::IsMatch(std::string_view text) {
  const Json::Parsed parsed = Json::Parse(text);
  if (parsed) return IsMatch(parsed.value);
  LogError("condition " + std::string(text) + ": " + parsed.error);
  return false;
}

bool JsonExpressionEvaluator::IsMatch(const Json& expression) {
  if ((expression.IsObject() || expression.IsArray()) && expression.empty()) return true;
  try {
    return Evaluate(expression, 0);
  } catch (const std::runtime_error& error) {
    LogError("condition " + expression.Dump() + ": " + error.what());
    return false;
  }
}

}  // namespace dovik::JsonExpression
