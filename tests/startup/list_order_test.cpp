// The songs stand in one order, whatever was played.

#include "catalogue/songs/config_song_data.h"
#include "engine/net/http.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"
#include "startup/started_game.h"

namespace {

// Copies the names instead of keeping the rows, so an order taken earlier stays as it was when the
// list changes or a restart loads it anew.
std::vector<std::string> SongOrder() {
  std::vector<std::string> names;
  for (const auto& song : ConfigManager::Instance()->configSongData()->records)
    names.push_back(song->songName);
  return names;
}

// Null while the field isn't open, which IsFieldReady asks about first because it is called from
// the first frame of the wait on.
GamePlaySceneController* OpenField() {
  return dynamic_cast<GamePlaySceneController*>(SSSceneManager::Instance()->GetController("GamePlay"));
}
bool IsFieldReady() {
  const GamePlaySceneController* const field = OpenField();
  return field && field->StartTile() && field->StartTile()->CheckConditionToStart();
}

}  // namespace

TEST(SongList, KeepsItsOrderThroughThreeSongsAndARestart) {
  StartedGame game;
  SetReachability(Reachability::None);
  ASSERT_TRUE(game.Shows("GamePlay", 15));
  // A new player is led straight into the field. With the tutorial marked as done, the restart
  // leads home instead, where songs can be chosen.
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  game.app.restart();
  SetReachability(Reachability::None);
  ASSERT_TRUE(game.Shows("MergeSceneUI_3"));
  const std::vector<std::string> order = SongOrder();
  // At least ten songs, so the places 7, 3 and 4 below exist.
  ASSERT_GT(order.size(), 9u);
  for (const size_t place : {7, 3, 4}) {
    const auto song = ConfigManager::Instance()->configSongData()->records[place];
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist"});
    ASSERT_TRUE(game.app.runUntil(IsFieldReady, 15));
    // Ends the run as a loss at once, which brings the result without playing the song through.
    OpenField()->EndGame("user_failed");
    ASSERT_TRUE(game.Shows("ResultUI"));
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
    ASSERT_TRUE(game.Shows("MergeSceneUI_3"));
    EXPECT_EQ(SongOrder(), order) << song->songName;
  }
  // The order also has to hold when the list is loaded again after three songs have been played.
  game.app.restart();
  SetReachability(Reachability::None);
  ASSERT_TRUE(game.Shows("MergeSceneUI_3"));
  EXPECT_EQ(SongOrder(), order);
}
