#pragma once

#include <functional>
#include <string>

#include "engine/net/http.h"

// The server of the boards of all players, which also knows who stands on them.
struct BoardsServer {
  static bool IsKnown();  // else the game has no such boards
  static engine::HttpCall CreateRequest(const std::string& path, std::string method = "GET",
                                        std::string json = "");
  // What went wrong, in the player's language, where the server doesn't say it.
  static std::string Fault(const engine::HttpRequest& request);
};
