#pragma once

#include <functional>

namespace Orvane {

// For pictures: a week whose first songs the player has tried, and the screen that it is for.
void MakeWeekForSample(int played, bool isLong, std::function<void()> then);

}  // namespace Orvane
