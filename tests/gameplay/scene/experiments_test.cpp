// What only players in an experiment have on the screen of a play.

#include "config/remote/game_config_firebase.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "gameplay/tiles/long/tile_long_skins.h"
#include "gameplay/tiles/short/tile_short_skins.h"
#include "gameplay/tiles/start/tile_start_check_point.h"
#include "playerdata/player_data_service.h"
#include "presentation/effects/start_note_fx.h"
#include "session/counter.h"

namespace {

struct CheckpointRun : PlayedRun {
  CheckpointRun() {
    Enter("AB_CHECKPOINT");
    ConfigManager::Instance()->configsFrb->enableIAP = true;
    PlayerDataService::Instance()->SetIsTutorialDone(true);
  }
  TileStartCheckPoint* Tile() const { return FindOfType<TileStartCheckPoint>(); }
};

}  // namespace

TEST(Checkpoint, BringsTheNextPlayBackToIt) {
  CheckpointRun run;
  const SongRow song = run.Song(0);
  const std::string& key = song->GetCorrectSongId();
  run.Choose(song);
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  EXPECT_EQ(run.Scene()->StartTile()->lane, 1);
  EXPECT_FALSE(run.Tile());  // nothing was reached yet
  ASSERT_TRUE(run.Start());
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.app.runUntil([] { return counter().star == 3; }, 200));
  const CheckpointDataModel* const stored = Profile().GetSongCheckpoint(key);
  ASSERT_TRUE(stored);
  EXPECT_EQ(stored->star, 3);
  EXPECT_GE(stored->score, counter().score);  // as if it had been played perfectly
  const int score = stored->score;
  StarCrownManager::Instance()->onStarChange()(4, true);
  EXPECT_EQ(Profile().GetSongCheckpoint(key)->star, 3);

  run.Scene()->EndGame("user_quit");
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  run.app.run(1);
  run.Choose(song);
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  TileStartCheckPoint* const tile = run.Tile();
  ASSERT_TRUE(tile);
  EXPECT_EQ(tile->lane, 3);
  const GamePlayCore& field = *GamePlayCore::Instance();
  run.app.tap(field.cam->ToScreen(tile->object().Position() + Vec3(0, 2)).XY());
  SetFocused(false);
  run.app.run(10);
  EXPECT_FALSE(field.isPlaying) << "behind another window";
  SetFocused(true);
  ASSERT_TRUE(run.app.runUntil([&] { return field.isPlaying; }, 4));  // after a short film
  EXPECT_EQ(field.currentLoop, 1);
  EXPECT_FLOAT_EQ(field.CurrentScale(), song->gameSpeedBegin + song->gameSpeedIncrease);
  EXPECT_FALSE(run.Scene()->StartTile()->object().IsActive());
  run.app.run(1);
  EXPECT_EQ(counter().star, 3);
  EXPECT_EQ(counter().score, score);
  for (const LogLine& line : run.app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}

TEST(TileSets, CanBeChosenBeforeTheFirstTap) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);  // no lesson stands before it
  run.Enter("AB_THEME_TILES_SELECTION");
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  run.app.run(1);
  const Ref<TileStart> plain = run.Scene()->StartTile();
  ASSERT_TRUE(run.app.tap("Open"));
  run.app.run(0.5);
  std::vector<TileSetItem*> items = FindAllOfType<TileSetItem>();
  ASSERT_EQ(items.size(), 3u);
  items.back()->OnClick_Item();
  run.app.run(0.5);
  run.Scene()->ReloadTileSet();  // another theme, with tiles of its own
  run.app.run(0.5);
  items = FindAllOfType<TileSetItem>();
  ASSERT_EQ(items.size(), 3u);
  items.back()->OnClick_Item();
  run.app.run(0.5);
  const TileStart& chosen = *run.Scene()->StartTile();
  EXPECT_NE(&chosen, plain.Get());
  EXPECT_EQ(chosen.lane, plain->lane);
  EXPECT_EQ(TileStart::Picture(), chosen.sprite);
  EXPECT_EQ(FindOfType<StartNoteIdleFX>()->object().parent(), &chosen.object());
  ASSERT_TRUE(run.Start());
  run.app.run(1);
  TileBase& first = *GamePlayCore::Instance()->activeTiles.front();
  EXPECT_TRUE(dynamic_cast<TileShortCustomMeow*>(&first) || dynamic_cast<TileLongCustomMeow*>(&first));
  EXPECT_FALSE(items.back()->object().IsActiveInHierarchy());
}
