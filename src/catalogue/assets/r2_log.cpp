/*
 * Turns the log of one request into a text of several lines.
 */
#include "catalogue/assets/r2_log.h"

#include "engine/data/text.h"

std::string R2_Log::ToString() const {
  // The enums' values index both tables, so a new status or location needs its name here at the
  // same position.
  constexpr const char* kStatus[] = {"QUEUE", "START", "COMPLETE", "ERROR"};
  constexpr const char* kLocation[] = {"None", "Resources", "StreamingAssets", "Local", "Web", "AssetBundle"};
  const auto time = [](double seconds) { return engine::ToText(seconds, 2); };
  return "[id=" + id + "] status=" + kStatus[size_t(status)] + " typeT=" + typeT + "\n" + url +
         "\ncreateTime=" + time(createTime) + " startTime=" + time(startTime) +
         " finishTime=" + time(finishTime) + " \n" + errorMessage + "\npriority=" + std::to_string(priority) +
         " location=" + kLocation[size_t(location)];
}
