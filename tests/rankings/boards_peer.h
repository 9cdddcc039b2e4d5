#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "game_content.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards/leaderboard_services.h"
#include "rankings/profile/user_profile_services.h"

// A game that knows a server of boards. Make it after the app.
struct BoardsPeer : HttpPeer {
  BoardsPeer() { setenv("BRASSWICK_leaderboardUrl", Url("").c_str(), 1); }
  ~BoardsPeer() override { unsetenv("BRASSWICK_leaderboardUrl"); }
  int Asks(std::string_view method) const { return int(std::ranges::count(asked(), method, &Asked::method)); }
};
