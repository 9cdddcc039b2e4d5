/*
 * Covers the tiles that begin a song: the plain one, two with skins, the offer of a theme and the
 * one that starts from a checkpoint. The tests build a tile from its template, show it at a lane
 * and touch it through the app or by a direct click, then look at the field, the events sent and
 * the stored counts. A start tile answers only after it has been presented through
 * ToggleInteractableState(true). The last test checks that a play which was never started leaves
 * nothing behind for the next.
 */
#include "engine/files/preferences.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/played_field.h"
#include "gameplay/tiles/start/tile_start_check_point.h"
#include "gameplay/tiles/start/tile_start_skins.h"
#include "services/local_sink.h"

namespace {

template <class T>
T& Make(const char* name) {
  // The reference belongs to an object in the scene and holds only as long as that object does.
  return *Instantiate(*LoadResource<Template>(std::string("templates/tiles/") + name)).Get<T>();
}

// Keeps the sprite it is given, so that a test can compare it with the label's.
struct Idle : StartTileIdle {
  Ref<Sprite> label;
  void Play() override {}
  void SetStartTextSprite(const Ref<Sprite>& sprite) override { label = sprite; }
};

}  // namespace

TEST(TileStart, StartsTheSongOnce) {
  PlayedField play;
  play.AddTaps(5, 1, 1);
  play.Setup();
  TileStart& start = Make<TileStart>("TileStart");
  start.ShowAtLane(1);
  const Vec3 middle = start.object().Position() + Vec3(0, 2);
  const auto tap = [&] {
    // Two fingers land in the same frame; together they may start the song once, which the event
    // and the stored count below confirm.
    for (const int finger : {1, 2}) play.Press(finger, middle);
    play.app.step();
    for (const int finger : {1, 2}) FingerUp(finger);
    play.app.step();
  };
  tap();
  EXPECT_FALSE(play.field->isPlaying);  // nobody has presented it yet
  start.ToggleInteractableState(true);
  // Once presented, the tile stays ready: switching it off again doesn't stop the tap that
  // follows.
  start.ToggleInteractableState(false);
  tap();
  EXPECT_TRUE(play.field->isPlaying);
  EXPECT_FALSE(start.object().IsActive());
  EXPECT_EQ(localSink().records({.name = "song_start"}).size(), 1u);
  EXPECT_EQ(preferences().GetInt("CountSongStart"), 1);
}

TEST(TileStart, UnlocksAThemeInTheShop) {
  PlayedField play;
  TileStart& start = Make<TileStart>("TileStart");
  play.AddTaps(5, 1, 1);
  play.Setup();
  start.ShowAtLane(2);
  start.ToggleInteractableState(true);
  int unlocked = 0;
  // While the offer stands, a click goes to this callback and not to the song. HideAdsStateUnlock
  // ends the offer, and the same click then starts the song.
  start.InitForUnlockTheme([&] { ++unlocked; }, SceneObject::Make("Badge"));
  start.OnPointerClick({});
  EXPECT_EQ(unlocked, 1);
  EXPECT_FALSE(play.field->isPlaying);
  start.HideAdsStateUnlock();
  start.OnPointerClick({});
  EXPECT_TRUE(play.field->isPlaying);
}

TEST(TileStart, WearsASkin) {
  PlayedField play;
  auto& custom = Make<TileStartCustom>("TileStartCustom");
  custom.ShowAtLane(0);
  const SceneObject& label = *custom.object().Find("Label");
  Idle& idle = SceneObject::Make("Idle").Add<Idle>();
  custom.InitIdleFx(idle);
  EXPECT_EQ(idle.object().LocalPosition(), Vec3(0, 3));
  EXPECT_EQ(idle.label, label.Get<SpriteRenderer>()->sprite);
  // The idle effect now shows the text's sprite, so the label is hidden lest it appear twice.
  EXPECT_FALSE(label.IsActive());

  auto& silent = Make<TileStartCustomMeow>("TileStartCustomMeow");
  silent.ShowAtLane(1);
  EXPECT_FALSE(silent.textStart->object().IsActive());
  silent.InitForUnlockTheme([] {}, SceneObject::Make("Badge"));
  // Ending the offer must not bring back the text that this skin hides.
  silent.HideAdsStateUnlock();
  EXPECT_FALSE(silent.textStart->object().IsActive());
}

TEST(TileUnlockTheme, TellsOfItsTap) {
  PlayedField play;
  auto& offer = Make<TileUnlockTheme>("TileUnlockTheme");
  offer.SetLane(3);
  const auto tap = [&] {
    play.Press(1, offer.object().Position() + Vec3(0, 2));
    play.app.step();
    FingerUp(1);
    play.app.step();
  };
  // This tap comes while no callback is set and must pass without effect; the one after it is
  // counted.
  tap();
  int taps = 0;
  offer.OnTapUnlockTheme = [&] { ++taps; };
  tap();
  EXPECT_EQ(taps, 1);
}

TEST(Checkpoint, StartsTheSongInTheRoundAfterIt) {
  const struct {
    int best, stored;  // stars and crowns
    // The tile may show less than was stored: with 4 and 4 it shows 3, and with a best of 6 and 7
    // stored it shows 6. Where the best is below 3, or 2 is stored, there is none.
    int shown, loop;   // 0: there is no tile
  } cases[] = {{3, 3, 3, 1}, {4, 4, 3, 1}, {5, 5, 5, 2}, {6, 7, 6, 3},
               {3, 2, 0, 0}, {0, 3, 0, 0}, {2, 0, 0, 0}};
  for (const auto& each : cases) {
    SCOPED_TRACE(testing::Message() << each.best << " " << each.stored);
    PlayedField play;
    play.row->id = 7;
    PlayerDataModel& profile = Profile();
    // Splits the best into crowns and stars, with at most 3 stars: 5 becomes 2 crowns and 3 stars,
    // 2 becomes no crown and 2 stars.
    profile.UpdateSongDataScore(7, std::max(0, each.best - 3), std::min(3, each.best), 100, false, "");
    if (each.stored) profile.SaveSongCheckpoint("7", 900, each.stored, true);
    play.AddTaps(5, 1, 1);
    play.Setup();
    auto& tile = Make<TileStartCheckPoint>("TileStartCheckPoint");
    tile.ShowAtLane(3);
    ASSERT_EQ(tile.object().IsActive(), each.shown > 0);
    if (!each.shown) continue;

    std::vector<int> begun, started;
    // The first handler appends, so being called twice would show; the second keeps the latest
    // call.
    TileStart::onBeginStartInCheckpoint().Add([&](int star, int) { begun.push_back(star); });
    TileStart::onStartInCheckPoint().Add([&](int star, int score) { started = {star, score}; });
    play.Press(1, tile.object().Position() + Vec3(0, 2));
    play.app.step();
    FingerUp(1);
    play.app.step();
    EXPECT_TRUE(play.field->isPlaying);
    EXPECT_EQ(play.field->currentLoop, each.loop);
    // The speed grows with the round: in round 2 it is 1 plus twice the song's increase.
    EXPECT_FLOAT_EQ(play.field->CurrentScale(), 1 + float(each.loop) * play.row->gameSpeedIncrease);
    EXPECT_EQ(begun, std::vector{each.shown});
    EXPECT_EQ(started, (std::vector{each.shown, 900}));
    EXPECT_EQ(localSink().last("song_start_checkpoint").params.at(1),
              (Orvane::Utils::Param{"count", std::to_string(each.shown) + "star"}));
    EXPECT_FALSE(tile.object().IsActive());
  }
}

// Left with a start tile that nobody tapped.
TEST(Play, TheNextPlayAnswersEveryTouch) {
  TestApp app;
  for (int play = 0; play < 2; ++play) {
    const Ref<GamePlayCore> field =
        Instantiate(*LoadResource<Template>("templates/PlayField")).Get<GamePlayCore>();
    const Ref<TileStart> start =
        Instantiate(*LoadResource<Template>("templates/tiles/TileStart")).Get<TileStart>();
    // Must hold in the second play as well: the first tile's being presented may not carry over to
    // a new one.
    EXPECT_FALSE(start->CheckConditionToStart());
    start->ToggleInteractableState(true);
    Destroy(field->object());
    Destroy(start->object());
    // Lets the removal of the field and the tile take effect before the next play is built.
    app.step();
  }
}
