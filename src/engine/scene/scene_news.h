#pragma once

#include "engine/time/event.h"

namespace engine {

// Raised for each scene that was loaded, when all its objects are awake.
Event<>& OnSceneLoaded();

}  // namespace engine
