// Whole songs, played with D F J K.

#include "gameplay/scene/played_run.h"
#include "gameplay/tiles/tile_base.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

namespace {

// Presses the key of each tile's lane as its mark meets the line, and keeps it down while the tile lasts.
class FourKeys {
 public:
  void Step(GamePlayCore& field) {
    const float line = field.perfectLine->Position().y;
    for (int lane = 0; lane < GamePlayCore::MAX_LANE; ++lane) {
      Key& key = keys_[lane];
      if (key.isDown && (!key.tile || key.tile->GetYTop() <= line + 0.5f)) Lift(lane);
    }
    const float halfStep = field.currentCameraSpeed / 120;
    for (const Ref<TileBase>& tile : field.activeTiles) {
      if (!tile || tile->isHit || tile->IsRed()) continue;
      if (tile->Bottom() + tile->tileSizeY / 2 > line + halfStep) continue;
      Key& key = keys_[tile->lane];
      if (key.isDown) Lift(tile->lane);
      KeyDown(kNames[tile->lane]);
      key = {true, tile};
    }
  }

 private:
  static constexpr const char* kNames[] = {"D", "F", "J", "K"};
  struct Key {
    bool isDown = false;
    Ref<TileBase> tile;
  };
  void Lift(int lane) {
    KeyUp(kNames[lane]);
    keys_[lane] = {};
  }
  Key keys_[GamePlayCore::MAX_LANE];
};

}  // namespace

TEST(Keys, PlayASongWithFlicksPerfectlyToItsEnd) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  const auto rondo = std::ranges::find(songs, "Rondo alla turca", &ConfigSongDataItem::songName);
  ASSERT_NE(rondo, songs.end());
  run.Choose(*rondo);
  ASSERT_TRUE(run.Start());
  GamePlayCore& field = *GamePlayCore::Instance();
  FourKeys keys;
  while (!field.isEndLastTile && !field.isEnded) {
    keys.Step(field);
    run.app.step();
  }
  EXPECT_FALSE(field.isEnded) << field.reasonGameLose;
  EXPECT_EQ(counter().great + counter().good + counter().bad, 0);
  EXPECT_GT(counter().perfect, 250);
}
