#pragma once

#include "engine/time/date.h"

namespace engine {

// A date as people write it in documents: what ParseDate takes, and "12/24/2030 6:00 PM", "2030/1/5 18:00
// +07:00", "24 Dec 2030". The month comes before the day, and "30" is 2030. What is no date gets a line in
// the log.
std::optional<WrittenDate> ReadDate(std::string_view text);

}  // namespace engine
