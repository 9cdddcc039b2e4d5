/*
 * Plays long tiles in a running field and checks what they pay, which finger holds them and how
 * they look. The fixture puts one tile of a given length on the field, runs until it is there to
 * be pressed and notes the bonus when the field reports the tile complete. The tests then press,
 * move and lift numbered fingers and let time pass with app.run, so results are read after frames
 * have gone by. Config, haptics and messages go through shared instances, while the score is
 * expected to start anew with each field.
 */
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/played_field.h"
#include "gameplay/tiles/long/tile_long.h"
#include "services/haptics.h"
#include "session/counter.h"

// Notes that are held.

using Cantrel::NoteDataType;

namespace {

// Turns a length in rows into seconds: a hold of 8 rows lasts 2 seconds, one of 20 rows lasts 5.
constexpr float kRowsASecond = 4;  // of the field at its usual speed

struct Hold : PlayedField {
  // With a skin, its template has to be the field's tile template before Start; without one, the
  // field keeps its own templates.
  explicit Hold(float rows, const char* skin = nullptr) {
    if (skin) {
      const Ref<Template> tile = LoadResource<Template>(std::string("templates/tiles/") + skin);
      field->SetTileTemplates({tile->root().Get<TileBase>()});
    }
    Add(2, 1, NoteDataType::Multi, rows / kRowsASecond);
    // The second note comes 8 seconds after the hold's end, at 2 + 2 + 8 = 12 for 8 rows. It keeps
    // the song from being over while a test still looks at isEnded.
    Add(2 + rows / kRowsASecond + 8, 0);  // the song goes on
    field->OnTileHit_Completed.Add([this](TileBase& tile) { completed = tile.bonus; });
    Start();
    RunUntil(0);
  }
  TileBase& tile() { return Tile(0); }
  // Stays empty until the field reports a completed tile, so a hold that was never finished
  // differs from one that was finished for a bonus of 0.
  std::optional<int> completed;
};

}  // namespace

// The bonus is the length in rows rounded up, so 3.2 rows pay 4, but less than one row pays
// nothing and 99 is the most, even for 120 rows. The press itself is worth 5, which makes the
// score 9 in the second case.
TEST(Hold, PaysForEachRowThatItIsLong) {
  const struct {
    float rows;
    int bonus;
  } cases[] = {{0.9f, 0}, {3.2f, 4}, {120, 99}};
  for (const auto& c : cases) {
    Hold play(c.rows);
    play.Press(1, play.tile());
    // Half a second more than the hold lasts, so it is over when the results are read: 3.2 rows
    // take 0.8 seconds and get 1.3.
    play.app.run(c.rows / kRowsASecond + 0.5);
    EXPECT_EQ(play.completed, c.bonus) << c.rows;
    EXPECT_EQ(counter().score, 5 + c.bonus) << c.rows;
    EXPECT_FALSE(play.field->isEnded);
  }
}

TEST(Hold, PaysNothingWhenItIsLetGoAndLosesNothing) {
  Hold play(8);
  // Kept as a Ref because tile() looks up index 0 anew at each call, and this test goes on asking
  // after the hold's end.
  const Ref<TileBase> tile = play.tile();
  play.Press(1, play.tile());
  play.app.run(1);
  const float held = tile->GetCompletePercent();
  // One of the tile's two seconds has passed, yet the fill is expected nearer 0.6 than 0.5, hence
  // the wide tolerance.
  EXPECT_NEAR(held, 0.6f, 0.1f);
  FingerUp(1);
  play.app.run(0.5);
  EXPECT_EQ(tile->GetCompletePercent(), held);
  // By now 3.5 seconds have passed since the press, well beyond the tile's 2, so a completion
  // would have been reported.
  play.app.run(2);
  EXPECT_FALSE(play.completed);
  EXPECT_FALSE(play.field->isEnded);
}

TEST(Hold, BelongsToItsFingerWhereverThatGoes) {
  Hold play(8);
  const Ref<TileBase> tile = play.tile();
  play.Press(1, play.tile());
  play.app.run(0.5);
  // Far from the tile on purpose: once begun, the hold depends on the finger being down and not on
  // where it is. Finger 2 then comes and goes on the body without ending it, and all 8 rows are
  // paid.
  FingerMove(1, {5, 900});
  // Another one on the body changes nothing.
  play.Press(2, play.tile(), 6);
  play.app.run(0.2);
  FingerUp(2);
  play.app.run(2);
  EXPECT_EQ(play.completed, 8);
  EXPECT_FALSE(play.field->isEnded);
}

TEST(Hold, IsWhereThePlayGoesOnAfterAHiddenWindow) {
  Hold play(20);
  play.Press(1, play.tile());
  play.app.run(1);
  SetPaused(true);
  // Lifted while paused, so on coming back there is no finger on the tile and the play waits with
  // its resume note shown at the tile's x.
  FingerUp(1);
  play.app.hitch(20);
  SetPaused(false);
  play.app.run(1);
  EXPECT_FALSE(play.field->isPlaying);
  const SceneObject& note = play.field->noteResume->object();
  EXPECT_TRUE(note.IsActiveInHierarchy());
  EXPECT_FLOAT_EQ(note.Position().x, play.tile().object().Position().x);
  // Read before the new press, to show that the press only sets the play going again: half a
  // second later the fill is exactly the same, and the game isn't lost.
  const float held = play.tile().GetCompletePercent();
  play.Press(1, play.tile(), 20);
  play.app.run(0.5);
  EXPECT_FALSE(note.IsActiveInHierarchy());
  EXPECT_TRUE(play.field->isPlaying);
  EXPECT_FALSE(play.field->isEnded);
  EXPECT_EQ(play.tile().GetCompletePercent(), held);
}

TEST(Hold, BeginsOnlyOnTheHead) {
  Hold play(8);
  // Presses the body well above the head. That is neither a hit nor a loss, and it leaves a single
  // line in the log.
  play.Press(1, play.tile(), 7);
  play.app.step();
  EXPECT_FALSE(play.tile().isHit);
  EXPECT_FALSE(play.field->isEnded);
  EXPECT_EQ(play.app.logged("Hit spriteLong"), 1);
}

TEST(Hold, IsPlayedAlikeInEverySkin) {
  // All skins play the same 3.2 rows. TileLongCustomMeow still completes but pays 0, which the
  // optional tells apart from no completion.
  const struct {
    const char* skin;
    int bonus;
  } cases[] = {{"TileLongSquidGame", 4},
               {"TileLongCustom", 4},
               {"TileLongIndependenceDay", 4},
               {"TileLongCustomMeow", 0}};
  for (const auto& c : cases) {
    Hold play(3.2f, c.skin);
    // Stops here if the skin wasn't taken, since the checks below would otherwise pass on another
    // template.
    ASSERT_EQ(play.tile().object().name(), c.skin);
    play.Press(1, play.tile());
    play.app.run(1.5);
    EXPECT_EQ(play.completed, c.bonus) << c.skin;
    // Compared with an empty list rather than by its size, so that a failure prints the problems
    // themselves.
    EXPECT_EQ(play.app.problems(), std::vector<std::string>()) << c.skin;
  }
}

TEST(Hold, IsFeltInTheHandUntilItIsLetGo) {
  for (const bool isLeft : {false, true}) {
    Hold play(20);
    const auto experiment = std::make_shared<AbTestModel>();
    experiment->abName = "AB_LONG_NOTE_HAPTIC";
    // The experiment and the config flag are both set after the field has started but before the
    // press, so the hold has to find them as late as that.
    AbtestController::Instance()->listAllAbtestModel.push_back(experiment);
    ConfigManager::Instance()->isLongNoteHapticSupport = true;
    int pulses = 0;
    haptics().onTransient.Add([&](float, float) { ++pulses; });
    play.Press(1, play.tile());
    play.app.run(1.05);
    EXPECT_NEAR(pulses, 10, 1);
    // Leaving the play ends them too, and the next hold has its own.
    isLeft ? play.field->Stop() : FingerUp(1);
    // One frame lets the end of the hold take effect before the count begins again at 0; a pulse
    // in that frame is not held against it.
    play.app.step();
    pulses = 0;
    play.app.run(1);
    EXPECT_EQ(pulses, 0);
  }
}

TEST(Hold, ChangesItsLookForAFever) {
  for (const char* skin : {"TileLongDefault", "TileLongCapybara"}) {
    Hold play(8, skin);
    MessageBus::Instance()->Initialize();
    const auto picture = [&](const char* name) {
      return play.tile().object().Find(name)->Get<SpriteRenderer>();
    };
    // The order matters: the orange begins the fever and the default colour ends it, so the second
    // pass checks that the body and the usual fill come back.
    for (const bool isFever : {true, false}) {
      const Colour colour = isFever ? Colour{1, 0.5f, 0} : Colour();
      MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::FeverModeColor, colour));
      EXPECT_EQ(play.tile().feverSprite->object().IsActive(), isFever);
      EXPECT_EQ(picture("Body")->IsEnabled(), !isFever);
      // The fever picture must be as tall as the body in both states, or it would cover too little
      // or too much when it takes the body's place.
      EXPECT_EQ(picture("Fever")->size.y, picture("Body")->size.y);
      EXPECT_EQ(picture("Fill")->sprite == LoadResource<Sprite>("field/long_fill_fever"), isFever);
    }
  }
}

TEST(Hold, TakesColoursFromAfar) {
  // The top takes the second of the two colours, #00F. A Multi note of the same length keeps the
  // default, and so does a Hold when the config names only another type.
  const struct {
    const char* type;
    NoteDataType note;
    Colour top;
  } cases[] = {{"holder", NoteDataType::Hold, {0, 0, 1}},
               {"holder", NoteDataType::Multi, {}},
               {"other", NoteDataType::Hold, {}}};
  for (const auto& c : cases) {
    PlayedField play;
    // Read before Start, so the tile finds the colours when it is made. The raw string is cut in
    // two to put the case's type between its halves.
    ConfigManager::Instance()->configsFrb = GameConfigFirebase::Read(
        Json::Parse(std::string(R"({"defaultConfig": {"tileConfig": {"enable": true, "tiles": [{"type": ")") +
                    c.type + R"(", "colors": ["#F00", "#00F"]}]}}})")
            .value);
    play.Add(2, 0, c.note, 1);
    play.Start();
    play.app.step();
    const SpriteRenderer& body = *play.Tile(0).object().Find("Body")->Get<SpriteRenderer>();
    EXPECT_EQ(body.material->GetColour("_TopColor"), c.top) << c.type << int(c.note);
  }
}
