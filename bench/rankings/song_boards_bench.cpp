/*
 * Measures how rankings reach the player: a global board parsed from text and handed to its list,
 * and friends' scores read back from the device's cache. The first benchmark writes its answer and
 * makes its panel once, then repeats only the parse, the hand-over and the list's late frame. The
 * second writes the cache file before the service begins and reports the longest frame, not the
 * time of the loop.
 */
#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "base/files/file_utilities.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/song_level_ranking.h"

namespace {

// An answer with a hundred rows, read and shown.
void SongBoardOfAHundred(benchmark::State& state) {
  BenchedGame game;
  SongRankingGlobal board{.result_code = 1, .index_me = 12};
  for (int i = 0; i < 100; ++i)
    board.data.push_back(
        {"a" + std::to_string(i), "Player " + std::to_string(i), 12, 9000 - i, i + 1, 1, "fr"});
  const std::string answer = WriteJson(board).Dump();
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  SongLevelRanking& panel =
      *Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_SongLeaderBoard"), &canvas)
           .Get<SongLevelRanking>();
  panel.ShowSample();
  game.Frame();
  for (auto _ : state) {
    // Made anew in each round, because its rows are moved into the list below.
    SongRankingGlobal read;
    ReadJson(Json::Parse(answer).value, read);
    panel.listView->InitSongData(std::move(read.data));
    // No frame of the game runs in this loop, so the list's late-frame work is called by hand to
    // be part of the time.
    panel.listView->mLoopListView->OnLateFrame();
  }
}
BENCHMARK(SongBoardOfAHundred)->Unit(benchmark::kMicrosecond);

// Fifty friends with 300 songs each, as the device has kept them: the longest frame until they are there.
void FriendsOfManySongs(benchmark::State& state) {
  // Set before the game is made and taken away at the end, so that later benchmarks in this
  // process don't inherit it.
  setenv("BRASSWICK_cloudBaseUrl", "http://127.0.0.1:1", 1);
  BenchedGame game;
  AllSongRanking kept;
  kept.owner = Profile().facebook_id = "me";
  for (int one = 0; one < 50; ++one) {
    OnePlayerRankingData& player = kept.dicFriend["a" + std::to_string(one)];
    player.id = player.name = "a" + std::to_string(one);
    // All friends have the same song ids, "0" to "299", so the 15,000 entries fall on 300 songs.
    // The third value differs: friend 2 has 100 * 2 + 5 = 205 for song 5.
    for (int song = 0; song < 300; ++song)
      player.new_rank[std::to_string(song)] = {3, 1, 100 * one + song, 0};
  }
  FileUtilities::SaveFile(FileUtilities::EncodeData(WriteJson(kept).Dump()), "LocalRankCache");
  LevelRankingService& service = *LevelRankingService::Instance();
  double longest = 0;
  for (auto _ : state) {
    service.Begin();
    // A plain assignment is enough for the single iteration; with more, only the last one's value
    // would remain.
    longest = game.LongestUntil([&service] { return service.IsSyncFinish(); });
  }
  state.counters["longest frame (ms)"] = longest;
  state.counters["songs"] = double(service.infoAllSong().DicSong.size());
  unsetenv("BRASSWICK_cloudBaseUrl");
}
BENCHMARK(FriendsOfManySongs)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
