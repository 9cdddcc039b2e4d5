/*
 * Lets a simulated player play whole songs in the bare field scene and checks that it gets to the
 * last tile without a bad hit or an error in the log. The test chooses a song, taps the start tile
 * and then lets the player act once before each frame. The player reads the tiles from the field
 * but plays through finger events alone.
 */
#include <map>

#include "engine/app/test_app.h"
#include "engine/data/random.h"
#include "engine/draw/camera.h"
#include "game_content.h"
#include "gameplay/field/bare_field.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"

namespace {

// Presses each tile where it is seen, up to 50 ms early or late, and holds or strokes it as it wants to be
// played.
class GoodPlayer {
 public:
  explicit GoodPlayer(GamePlayCore& field) : field_(field) {}

  void Act() {
    // Fingers already down go first: GoOn moves them, and lifts those whose tile is done.
    std::erase_if(presses_, [&](Press& press) { return !GoOn(press); });
    for (const Ref<TileBase>& tile : field_.activeTiles) {
      if (tile->isHit || tile->IsRed()) continue;
      // The error is drawn once for each tile; later frames find the same one again.
      const auto [error, isNew] = errors_.try_emplace(tile->globalIndex, Dice().Range(-0.05f, 0.05f));
      const float middle = tile->Bottom() + tile->tileSizeY / 2;
      const float above = middle - field_.perfectLine->Position().y;
      // The error in seconds times the speed is a distance: with 0.05 at a speed of 10, the press
      // comes once the middle is 0.5 above the line or lower. A negative error waits until it is
      // past the line.
      if (above > error->second * field_.currentCameraSpeed) continue;
      // No tile gets that far below the line, so it isn't pressed a second time.
      error->second = -1000;  // once
      const Vec3 place{field_.LaneCentre(tile->lane) + Dice().Range(-0.4f, 0.4f) * field_.tileSizeX,
                       middle + Dice().Range(-1.5f, 1.5f)};
      // Each press has a finger number of its own, so tiles held at the same time don't disturb
      // each other.
      presses_.push_back({tile, ++fingers_, field_.cam->ToScreen(place).XY()});
      FingerDown(fingers_, presses_.back().place);
    }
  }

 private:
  struct Press {
    Ref<TileBase> tile;
    int finger;
    Vec2 place;
  };

  // Answers whether the finger stays down.
  bool GoOn(Press& press) {
    static constexpr Vec2 kStroke[] = {
        {0, -30}, {-30, 0}, {0, 30}, {30, 0}};  // a frame: down, left, up, right
    if (press.tile->Kind() == TileKind::Flick) {
      press.place += kStroke[press.tile->noteData->velocity % 4];
      FingerMove(press.finger, press.place);
    }
    if (press.tile->GetCompletePercent() < 1) return true;
    FingerUp(press.finger);
    return false;
  }

  GamePlayCore& field_;
  std::vector<Press> presses_;
  std::map<int, float> errors_;  // seconds, of each tile
  int fingers_ = 0;
};

}  // namespace

TEST(BareField, AGoodPlayerPlaysToTheLastTile) {
  MakeGameContent();
  for (const char* name : {"Flight of the Bumblebee", "Lanterns", "Every kind of tile"}) {
    SCOPED_TRACE(name);
    TestApp app({.firstScene = "Field"});
    app.step(2);
    BareField& scene = *FindOfType<BareField>();
    const auto& songs = scene.songs();
    const auto song =
        std::find_if(songs.begin(), songs.end(), [&](const auto& s) { return s->songName == name; });
    ASSERT_NE(song, songs.end());
    scene.Choose(int(song - songs.begin()));
    app.run(1);
    ASSERT_TRUE(scene.startTile->object().IsActive());
    const Vec3 start = scene.startTile->object().Position();
    FingerDown(0, scene.field->cam->ToScreen({start.x, start.y + 2}).XY());
    app.step();
    FingerUp(0);
    app.step();
    ASSERT_TRUE(scene.field->isPlaying);

    GoodPlayer player(*scene.field);
    // The limit of 7200 frames ends a song that would otherwise never finish.
    for (int frame = 0; frame < 60 * 120 && !scene.field->isEndLastTile && !scene.field->isEnded; ++frame) {
      player.Act();
      app.step();
    }
    EXPECT_TRUE(scene.field->isEndLastTile) << scene.field->reasonGameLose;
    EXPECT_GT(counter().perfect, 100);
    EXPECT_EQ(counter().bad, 0);
    for (const LogLine& line : app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
  }
}
