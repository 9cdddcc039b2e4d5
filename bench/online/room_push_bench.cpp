/*
 * Times how a room's message is parsed and merged into a room that already exists. The messages
 * are written out as text beforehand, so that building them doesn't count.
 */
#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "online/net/battle_records.h"

namespace {

// A room of four tells their scores: read from the wire and merged.
void BattleRoomPush(benchmark::State& state) {
  const auto push = [](int score) {
    engine::Json players = engine::Json::Array();
    for (int i = 0; i < 4; ++i) {
      Mutiplayer::ServerPlayerView player;
      player.sid = "p" + std::to_string(100 + i);
      player.user_id = player.user_name = "UserId_" + std::to_string(1832108133 + i);
      player.score = score * (i + 1) % 997;
      player.room_id = "1007";
      player.status = player.win = player.lose = player.crown = player.level = player.elo = 100;
      player.country = "vn";
      player.avatarType = player.avatarFrameType = "Common_12";
      player.device_id = "63dc3989-cfb3-41d2-a0d1-73808f9e0c6a";
      engine::Json json = player.ToJsonObject();
      // Rank is set on the finished record. Push 1 gives the ranks 2, 3, 4, 1 and push 2 gives 3,
      // 4, 1, 2.
      json.Set("rank", (i + score) % 4 + 1);
      players.Add(std::move(json));
    }
    return engine::Json::Object(
               {{"type", 9}, {"unique_id", "1007"}, {"member_count", 4}, {"list_player_view", players}})
        .Dump();
  };
  // Two messages take turns, so each merge brings scores and ranks other than those of the last.
  const std::string pushes[] = {push(1), push(2)};
  Mutiplayer::RoomServerData room;
  size_t turn = 0;
  const Allocations allocations(state);
  for (auto _ : state) room.AppendJsonObject(engine::Json::Parse(pushes[++turn % 2]).value);
}
BENCHMARK(BattleRoomPush)->Unit(benchmark::kMicrosecond);

}  // namespace
