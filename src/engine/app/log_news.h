#pragma once

#include "engine/app/log.h"
#include "engine/time/event.h"

namespace engine {

// Tells each line that is logged from the first call on, in order, on the main thread, a frame later.
Event<const LogLine&>& LogNews();

}  // namespace engine
