#pragma once

#include <string>
#include <string_view>

namespace Framework {

// What commands print beside their answer. Whoever ran the command takes it.
void PrintToConsole(std::string_view line);
std::string TakePrinted();  // all lines since the last time

}  // namespace Framework
