#pragma once

// The standard headers that nearly every file uses, compiled once.
#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <concepts>
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <exception>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

// And the engine's own that most of the game includes.
#include "base/bus/message_bus.h"
#include "base/bus/singletons.h"
#include "engine/data/describe.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"
#include "engine/files/resources.h"
#include "engine/ui/graphic.h"
#include "game.h"
