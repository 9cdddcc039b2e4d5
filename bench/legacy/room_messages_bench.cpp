// A room of four players, written and read.

#include <benchmark/benchmark.h>

#include "legacy/messages/room_records.h"

namespace {

// One iteration is a full round trip, so the time is that of writing and reading together.
void RoomOfFourWrittenAndRead(benchmark::State& state) {
  using namespace Orvane::server::protobuf::ZQ::Dataclass;
  DataRoomInfor room;
  room.RoomId = "room-17";
  room.SongData = std::make_shared<DataSongInfor>();
  room.SongData->SongName = "Ode to Joy";
  for (int i = 0; i < 4; ++i) {
    // The list owns the player. The reference only serves to fill it in place.
    DataPlayerInfor& player = *room.ListPlayerView.emplace_back(std::make_shared<DataPlayerInfor>());
    player.Sid = "player-" + std::to_string(i);
    player.UserName = "A player's name";
    player.Level = 12, player.Score = 4500, player.Perfect = 300, player.Star = 3, player.Elo = 1200;
    player.Country = "fr";
  }
  for (auto _ : state) {
    // New in each iteration, so the growth of the buffer is part of the cost.
    std::string bytes;
    room.WriteTo(bytes);
    const auto [read, fault] = DataRoomInfor::Parser(bytes);
    // A failed or partial read could look fast, so it ends the run with an error.
    if (fault || read.ListPlayerView.size() != 4) state.SkipWithError("it isn't read");
  }
}
BENCHMARK(RoomOfFourWrittenAndRead)->Unit(benchmark::kMicrosecond);

}  // namespace
