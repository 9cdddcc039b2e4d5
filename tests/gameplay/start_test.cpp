#include "core/session/global_service.h"
#include "engine/files/preferences.h"
#include "gameplay/played_field.h"
#include "gameplay/tiles/tile_start.h"

TEST(TileStart, StartsTheSongOnce) {
  PlayedField play;
  play.AddTaps(5, 1, 1);
  play.Setup();
  TileStart& start = *Instantiate(*LoadResource<Template>("templates/tiles/TileStart")).Get<TileStart>();
  std::vector<bool> starts;
  TileStart::onTapStarted().Add([&](bool isFirst) { starts.push_back(isFirst); });
  start.ShowAtLane(1);
  const Vec3 middle = start.object().Position() + Vec3(0, 2);
  const auto tap = [&] {
    for (const int finger : {1, 2}) play.Press(finger, middle);
    play.app.step();
    for (const int finger : {1, 2}) FingerUp(finger);
    play.app.step();
  };
  tap();
  EXPECT_FALSE(play.field->isPlaying);  // nobody has presented it yet
  start.ToggleInteractableState(true);
  start.ToggleInteractableState(false);
  tap();
  EXPECT_TRUE(play.field->isPlaying);
  EXPECT_FALSE(start.object().IsActive());
  EXPECT_EQ(starts, std::vector{true});
  EXPECT_EQ(preferences().GetInt("CountSongStart"), 1);
}

TEST(TileStart, UnlocksAThemeInTheShop) {
  PlayedField play;
  TileStart& start = *Instantiate(*LoadResource<Template>("templates/tiles/TileStart")).Get<TileStart>();
  play.AddTaps(5, 1, 1);
  play.Setup();
  start.ShowAtLane(2);
  start.ToggleInteractableState(true);
  int unlocked = 0;
  start.InitForUnlockTheme([&] { ++unlocked; }, SceneObject::Make("Badge"));
  start.OnPointerClick({});
  EXPECT_EQ(unlocked, 1);
  EXPECT_FALSE(play.field->isPlaying);
  start.HideAdsStateUnlock();
  start.OnPointerClick({});
  EXPECT_TRUE(play.field->isPlaying);
}

// Left in the middle of a free revive, and with a start tile that nobody tapped.
TEST(Play, TheNextPlayAnswersEveryTouch) {
  TestApp app;
  for (int play = 0; play < 2; ++play) {
    const Ref<GamePlayCore> field =
        Instantiate(*LoadResource<Template>("templates/PlayField")).Get<GamePlayCore>();
    EXPECT_FALSE(GlobalService::Instance()->isBlockOnFreeRevive);
    const Ref<TileStart> start =
        Instantiate(*LoadResource<Template>("templates/tiles/TileStart")).Get<TileStart>();
    EXPECT_FALSE(start->CheckConditionToStart());
    start->ToggleInteractableState(true);
    GlobalService::Instance()->isBlockOnFreeRevive = true;
    Destroy(field->object());
    Destroy(start->object());
    app.step();
  }
}
