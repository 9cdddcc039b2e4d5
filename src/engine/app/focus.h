#pragma once

namespace engine {

// Whether the window has the keyboard. Components are told of changes by OnFocused.
bool IsFocused();

}  // namespace engine
