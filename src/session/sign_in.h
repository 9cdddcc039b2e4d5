#pragma once

#include <functional>
#include <string>

// Signs the player in, from whatever invitation. `place` says where that stood: "profile", "result", "ldb".
// What goes wrong is shown; `done` hears whether somebody has signed in.
void SignIn(const std::string& place, std::function<void(bool)> done = {});
