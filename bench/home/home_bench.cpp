// Home's tabs, with 1,000 songs in the first, and the way there.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../benched_game.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "home/feed/ugui_home.h"
#include "home/shell/merge_scene_ui_3.h"
#include "kit/review/made_list.h"
#include "navigation/scene_manager.h"
#include "onboarding/pointers/highlight_panel.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"

namespace {

// Frames stepped after each tab is opened. An iteration opens two tabs, so its time covers 60
// frames.
constexpr int kFramesOfTabChange = 30;

// Home on its own in a TestApp, without the rest of the game, over a made list of 1000 songs. The
// app is declared before the reference to home, so it is destroyed after it.
struct LongHome {
  LongHome() {
    MessageBus::Instance()->Initialize();
    auto table = std::make_shared<ConfigSongData>();
    table->ManualParseFromString(songs::MadeSongList(1000));
    // The table has to be in place before the scene loads, so that home finds the made songs when
    // it builds its list.
    ConfigManager::Instance()->SetConfigSongData(table);
    Profile().levelNew = 5;
    LoadScene("MergeSceneUI_3");
    app.step();
    // front() needs at least one result, so the scene must have been loaded by now.
    home = FindAllOfType<MergeSceneUI_3>().front();
    home->OnSet(MergeSceneType::HOME);
    app.run(1);
  }
  // Only sets the tab. The caller steps the frames that follow, which lets ChangeTabs time them
  // one by one.
  void Open(MergeSceneType tab) { home->controlContentScene->SetCurrentSceneType(tab); }
  engine::TestApp app;
  Ref<MergeSceneUI_3> home;
};

// From the songs to the rankings and back.
void ChangeTabs(benchmark::State& state) {
  LongHome run;
  // Visits both tabs once before the measuring, so that what is made on a first visit isn't
  // counted. It ends on HOME, so the loop's first change, to LEADERBOARD, is a real one.
  for (const MergeSceneType tab : {MergeSceneType::LEADERBOARD, MergeSceneType::HOME}) {
    run.Open(tab);
    run.app.run(1);
  }
  GlobalService::Instance()->SetEnabled(false);  // it reports the time in the game, whatever happens
  double longest = 0;
  Allocations allocations(state);
  for (auto _ : state) {
    for (const MergeSceneType tab : {MergeSceneType::LEADERBOARD, MergeSceneType::HOME}) {
      // Taken before Open, so the first frame also bears the cost of the change itself: 3 ms in
      // Open and 5 ms in the step count as a frame of 8 ms. Later frames are timed from the end of
      // the one before.
      double begun = Milliseconds();
      run.Open(tab);
      for (int frame = 0; frame < kFramesOfTabChange; ++frame) {
        run.app.step();
        longest = std::max(longest, Milliseconds() - begun);
        begun = Milliseconds();
      }
    }
  }
  state.counters["longest frame ms"] = longest;
}
BENCHMARK(ChangeTabs)->Unit(benchmark::kMillisecond);

// From a song to the list, until it can be scrolled: by way of the result, then straight from the field.
void FromASongToTheList(benchmark::State& state) {
  // True once home is shown, no change of scene is waiting and the list has its first item on the
  // screen. The list is looked up at each call and tested before its view is used, since it may
  // not exist yet while the game is still leaving the song.
  const auto canScroll = [] {
    const Ref<UGUI_Home> list = FindOfType<UGUI_Home>();
    return BenchedGame::IsShown("MergeSceneUI_3") && !Cantrels::SceneManager::Instance()->IsWaiting() &&
           list && list->mLoopListView->ShownItem(0);
  };
  for (auto _ : state) {
    BenchedGame game;
    // Both ways are measured in one game. The first leaves the song that the game begins with, and
    // the StartPlay at the end of that round brings the song that the second one leaves.
    for (const std::string from : {"result", "field"}) {
      game.LongestUntil(game.CanBegin, 60);
      game.LongestFor(1);
      if (!game.CanBegin()) return state.SkipWithError("a song didn't come");
      if (from == "result") {
        game.Scene()->EndGame("user_failed");
        game.LongestUntil([&] { return game.IsShown("ResultUI"); });
        game.LongestFor(3);
      }
      const double begun = Time().RealTime();
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
      // The longest single frame on the way, while the next counter holds the whole wait. A change
      // of 2 s whose worst frame took 40 ms gives 40 here and 2 there.
      state.counters[from + " (ms)"] = game.LongestUntil(canScroll);
      state.counters[from + " after (s)"] = Time().RealTime() - begun;
      game.LongestFor(1);
      const auto song = ConfigManager::Instance()->configSongData()->records.at(0);
      StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
    }
  }
}
BENCHMARK(FromASongToTheList)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// A hint over the list of songs, with the layout that it asks for.
void PointOverSongs(benchmark::State& state) {
  LongHome run;
  // Serves only as a place to point at, so the first button found under home will do.
  const Ref<SceneObject> button = run.home->object().GetInChildren<Button>()->object();
  const auto open = [&button] {
    OnboardingManager::Instance()->FocusAt({.rect = button, .text = "Look here"});
  };
  const double begun = Milliseconds();
  // The first opening is timed apart from the loop. It also leaves a panel open, which the first
  // iteration needs, as each one begins by closing the panel before it.
  open();
  state.counters["first ms"] = Milliseconds() - begun;
  for (auto _ : state) {
    // Closing and the frame after it are kept out of the time, so that an iteration measures the
    // opening alone.
    state.PauseTiming();
    FindOfType<HighlightPanel>()->Close();
    run.app.step();
    state.ResumeTiming();
    open();
  }
}
BENCHMARK(PointOverSongs)->Unit(benchmark::kMillisecond);

}  // namespace
