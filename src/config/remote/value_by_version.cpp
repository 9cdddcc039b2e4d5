/*
 * Picks a value by game version from a list of steps and keeps the answer until isDirty is set
 * again.
 */
#include "config/remote/value_by_version.h"

#include <algorithm>

#include "engine/data/describe.h"
#include "engine/data/text.h"

using BoolStep = BoolConfigByVersion::Config;
using IntStep = IntConfigByVersion::Config;

DESCRIBE(BoolStep) {
  field("version", &BoolStep::version);
  field("value", &BoolStep::value);
}
DESCRIBE(BoolConfigByVersion) {
  field("configs", &BoolConfigByVersion::configs);
}
DESCRIBE(IntStep) {
  field("version", &IntStep::version);
  field("value", &IntStep::value);
}
DESCRIBE(IntConfigByVersion) {
  field("configs", &IntConfigByVersion::configs);
}

template <class T, int kNone>
T ValueByVersion<T, kNone>::GetValueGreaterEqualTo(std::string_view version) {
  if (!isDirty) return currentValue;
  std::string digits(version);
  std::erase(digits, '.');
  const std::optional<int64_t> number = engine::ParseInt(digits);
  // No steps or an unreadable version give false or -1, and that answer is kept as well.
  if (configs.empty() || !number) {
    SetValue(T(kNone));
  } else {
    // The loop below needs ascending order. Of two steps with the same version the one listed
    // later wins.
    std::stable_sort(configs.begin(), configs.end(),
                     [](const Config& a, const Config& b) { return a.version < b.version; });
    const Config* reached = &configs.front();
    // With steps 100 and 200, version 150 takes the step 100, and so does version 50.
    for (const Config& step : configs) {
      if (step.version <= *number) reached = &step;
    }
    SetValue(reached->value);
  }
  return currentValue;
}

// The method's body is visible only here, so a further value type needs its own line.
template struct ValueByVersion<bool, false>;
template struct ValueByVersion<int, -1>;
