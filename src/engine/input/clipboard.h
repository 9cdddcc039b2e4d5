#pragma once

#include <string>

namespace engine {

// What was copied last, here or in another program.
std::string Clipboard();
void SetClipboard(const std::string& text);

}  // namespace engine
