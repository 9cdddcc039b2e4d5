// What missions cost: a star in the middle of a song, and their screens at home.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../benched_game.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "missions/quest_manager.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/run_news.h"

// Counts one star in an iteration, with missions off and then on. The difference between the two
// runs is what missions add to a star.
static void MissionStar(benchmark::State& state) {
  engine::TestApp app;
  preferences().SetInt("GM_isUsingMission", int(state.range(0)));
  PlayerDataService& player = *PlayerDataService::Instance();
  player.SetIsTutorialDone(true);
  // A goal so far away that the loop doesn't complete the quest, which would be other work than
  // counting. It is set before BeginRun, so that the run starts with it.
  Profile().currentQuests = QuestPack{{{.questType = QuestType::CollectStar, .requirement = 1e9f}}};
  QuestManager::Instance()->BeginRun(ConfigSongDataItem());
  Allocations allocations(state);
  for (auto _ : state) runNews().countQuest("CollectStar", 1);
}
BENCHMARK(MissionStar)->ArgName("on")->Arg(0)->Arg(1);

// The longest frame as each opens for the first time.
static void MissionScreens(benchmark::State& state) {
  for (auto _ : state) {
    BenchedGame game;
    game.LongestUntil(game.CanBegin);
    // The first start leads into the first song. These settings are made there, so that the next
    // one leads home with missions on.
    preferences().SetInt("GM_isUsingMission", 1);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Profile().isQuestTutDone = true;
    game.Start();
    game.LongestUntil([&] { return game.IsShown("MergeSceneUI_3"); });
    // Lets home settle, so that its own first frames don't count as those of the tab.
    game.LongestFor(3);
    QuestManager& missions = *QuestManager::Instance();
    if (!missions.ListPlayerQuests()) return state.SkipWithError("there are no missions");
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::QUEST));
    // Each figure is the longest frame in the seconds right after its step, so the tab, the panel
    // and the box have to be opened one after another, with the wait between them. Repeating them
    // in the same game would no longer show a first opening.
    state.counters["tab (ms)"] = game.LongestFor(1);
    missions.CheatQuest();
    state.counters["panel (ms)"] = game.LongestFor(3);
    missions.ClaimReward("mission");
    state.counters["box (ms)"] = game.LongestFor(3);
  }
}
BENCHMARK(MissionScreens)->Iterations(1)->Unit(benchmark::kMillisecond);
