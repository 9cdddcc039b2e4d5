#pragma once

#include <functional>
#include <string>

// Says what went wrong online, or that the device is offline. Its button closes it, then goes on with `then`.
void ShowBattleMessage(const std::string& text, std::function<void()> then = {});
