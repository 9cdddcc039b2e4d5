// The views of playlists, with 10,000 songs to choose from.

#include <benchmark/benchmark.h>

#include "../benched_game.h"
#include "../discovery/made_catalogue.h"
#include "../own_time.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/search_song_to_add_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/files/preferences.h"
#include "engine/time/scheduler.h"
#include "playlists/model/playlist_manager.h"

using namespace Orvane::Playlist;
using namespace Orvane::Playlist::UI;

namespace {

// The catalogue is the base class, so its app and songs exist before the stack is asked for and
// the playlist is made.
struct FullPlaylist : MadeCatalogue {
  StackViewController& stack = *StackViewController::Instance();
  std::string id;

  FullPlaylist() {
    Playlist wanted{.name = "All of it"};
    // Steps of 97 spread the hundred songs over the catalogue, from record 0 to record 9603, so it
    // needs at least 9604 records.
    for (size_t i = 0; i < 100; ++i)
      wanted.songIds.push_back(ConfigManager::Instance()->configSongData()->records[i * 97]->qrdID);
    id = PlaylistManager::Instance()->AddPlaylist(std::move(wanted)).id;
    app.run(1);
  }
  // The longest frame while a view opens; the first includes the call that opens it. What other threads do in
  // a game is left out.
  template <class Open>
  void Measure(benchmark::State& state, Open open) {
    double longest = 0;
    for (auto _ : state) {
      for (int frame = 0; frame < 30; ++frame) {
        // Work left waiting from before is done here, ahead of the clock.
        engine::detail::StepBackgroundWork();
        const double begun = Milliseconds();
        if (frame == 0) open();
        const double opened = Milliseconds() - begun;
        // Work that the opening has just handed over runs between the two measured spans, so the
        // step after it can already use the results.
        engine::detail::StepBackgroundWork();
        const double stepped = Milliseconds();
        app.step();
        // Adds the two spans and leaves out the gap. An opening of 4 ms, background work of 10 and
        // a step of 3 make a frame of 7. In later frames the first span is next to nothing.
        longest = std::max(longest, opened + Milliseconds() - stepped);
      }
      while (!stack.IsEmpty()) stack.Pop(false);
      // One step without the clock after the views are popped, so that what they leave behind
      // doesn't fall into the next opening.
      app.step();
    }
    state.counters["longest frame ms"] = longest;
  }
};

// Once in a run, with its templates.
void MakeStack(benchmark::State& state) {
  engine::TestApp app;
  // The clock is read around the loop, which is registered for one pass; a second would only fetch
  // the instance already made.
  const double begun = Milliseconds();
  for (auto _ : state) StackViewController::Instance();
  state.counters["ms"] = Milliseconds() - begun;
}
void OpenPlaylistOf100(benchmark::State& state) {
  FullPlaylist run;
  run.Measure(state, [&] { PlaylistViewController::Create(run.id, ""); });
}
void OpenSongPicker(benchmark::State& state) {
  FullPlaylist run;
  run.Measure(state, [&] { SearchSongToAddViewController::Create(run.id); });
}

// The longest frames over home, with a graphics device open.
void OpenOverHome(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    // The first pair spells out its type, so that the list's type is known and the second can be
    // plain braces.
    for (const auto& [name, value] : {std::pair("IS_NEW_USER", 2), {"FIRST_SONG_WAITS", 0}})
      engine::preferences().SetInt(name, value);
    game.LongestUntil([] { return BenchedGame::IsShown("MergeSceneUI_3"); }, 60);
    game.LongestFor(3);
    Playlist wanted{.name = "All of it"};
    // Takes the whole catalogue into one playlist, where the benchmarks above use a hundred songs.
    for (const SongRow& song : ConfigManager::Instance()->configSongData()->records)
      wanted.songIds.push_back(song->qrdID);
    const std::string id = PlaylistManager::Instance()->AddPlaylist(std::move(wanted)).id;
    // Both views are opened through this one helper. The call that opens a view is timed by itself
    // and added to the frame that follows, because it runs outside the game's own frames.
    const auto measure = [&](const char* name, auto open) {
      const double begun = Milliseconds();
      open();
      const double opened = Milliseconds() - begun;
      state.counters[name] = std::max(opened + game.LongestFor(0.01), game.LongestFor(1));
    };
    measure("playlist ms", [&] { PlaylistViewController::Create(id, ""); });
    measure("picker ms", [&] { SearchSongToAddViewController::Create(id); });
  }
}

// One key press, with many and with few hits.
void TypeInSongPicker(benchmark::State& state, const char* text) {
  FullPlaylist run;
  SearchSongToAddViewController::Create(run.id);
  run.app.run(1);
  // The cast to a reference throws if another view is on top, so a picker that didn't open can't
  // be measured by mistake.
  auto& view = dynamic_cast<SearchSongToAddViewController&>(*run.stack.Peek());
  for (auto _ : state) {
    view.OnSearchTextfieldChange(text);
    run.app.step();
  }
  // Tells how many rows the text left, without which the times of two texts can't be compared.
  state.counters["found"] = double(view.rows().size());
}

}  // namespace

BENCHMARK(MakeStack)->Iterations(1);
// Five openings of 30 frames each: the counter is the longest of 150 frames.
BENCHMARK(OpenPlaylistOf100)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(OpenSongPicker)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(OpenOverHome)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(TypeInSongPicker, a, "a")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeInSongPicker, moon, "moon")->Unit(benchmark::kMillisecond);
