/*
 * Checks the marks that announce a mood on a tile, the tile that changes the mood when tapped, and
 * the loudness of its taps. The first two play a real field whose mood map pairs a note's time
 * with a mood, filled in before Start. The last calls MoodTaps::Gain with bare levels and needs no
 * field.
 */
#include "gameplay/tiles/moods/mood_change_tiles.h"

#include "charts/midi_generator_new.h"
#include "game_content.h"
#include "gameplay/played_field.h"
#include "gameplay/tiles/tile_provider.h"

namespace {
int MarksOn(const SceneObject& tile) {
  int marks = 0;
  // Only direct children that are active count, so a mark that was hidden rather than removed
  // reads as gone.
  for (const SceneObject* child : tile.children())
    marks += child->name() == "MoodOverlay" && child->IsActive();
  return marks;
}
}  // namespace

TEST(MoodMark, LiesOnItsTileUntilThatIsPlayedOrGone) {
  MakeGameContent();
  PlayedField play;
  play.Add(1);
  play.Add(2, 1);
  play.Add(3, 2, Cantrel::NoteDataType::Multi, 0.8f);
  play.Add(20, 3);
  // Notes at 2 and 3 get a mark; the one at 1 has no entry and must stay bare.
  MidiGeneratorNew::played().moodMapListNew = {{2, 1}, {3, 2}};
  play.field->SetAutoplay(true);
  play.Start();
  play.app.step(2);
  ASSERT_GE(play.field->activeTiles.size(), 3u);
  // Held as Refs, since both tiles are asked about again after the song has moved on.
  const Ref<SceneObject> shortTile = play.Tile(1).object(), longTile = play.Tile(2).object();
  EXPECT_EQ(MarksOn(play.Tile(0).object()), 0);
  EXPECT_EQ(MarksOn(*shortTile), 1);
  EXPECT_EQ(MarksOn(*longTile), 1);
  // At 2.4 autoplay has played the short tile at 2, but the long one at 3 is still to come, so
  // only the first has lost its mark.
  play.app.runUntil([&] { return play.field->elapsedTime() > 2.4; });
  EXPECT_EQ(MarksOn(*shortTile), 0);
  EXPECT_EQ(MarksOn(*longTile), 1);
  // Hands the unplayed tile back directly, to show that its mark goes with it and not only when it
  // is played.
  play.field->TileProvider_->ReuseTile(*longTile->Get<TileBase>());
  EXPECT_EQ(MarksOn(*longTile), 0);
}

TEST(MoodTile, BringsItsMoodWhenItIsTapped) {
  MakeGameContent();
  PlayedField play;
  play.Add(1, 0, Cantrel::NoteDataType::Single_Mood_Change);
  play.Add(20);
  MidiGeneratorNew::played().moodMapListNew = {{1, 3}};
  int mood = 0;
  struct Listener : Component {
    int* mood = nullptr;
    // A message without an int gives -1, which differs both from the expected 3 and from the
    // initial 0 that means nothing was heard.
    void Hear(Message& message) { *mood = message.data.Or(-1); }
  };
  play.Start();
  Listener& listener = SceneObject::Make("Listener").Add<Listener>();
  listener.mood = &mood;
  MessageBus::Subscribe(MessageBusType::MoodChange, &listener, &Listener::Hear);
  play.Tap(play.RunUntil(0.6f), -0.5f);
  EXPECT_EQ(mood, 3);
}

TEST(MoodTaps, SoundJustBelowTheSong) {
  constexpr float kUnknown = std::numeric_limits<float>::quiet_NaN();
  // The numbers fit bringing a tap at -10 down to 2 below a song at -20: -22 + 10 = -12 decibels,
  // a factor of 10^(-12/20) = 0.2512. With 6 it is -16 decibels and 0.1585.
  EXPECT_NEAR(MoodTaps::Gain(-10, -20, 2), 0.2512f, 1e-4f);
  EXPECT_NEAR(MoodTaps::Gain(-10, -20, 6), 0.1585f, 1e-4f);
  // An unknown level or a silent tap leaves the gain at 1, as the sum would otherwise give NaN or
  // infinity.
  EXPECT_EQ(MoodTaps::Gain(-10, kUnknown, 2), 1);
  EXPECT_EQ(MoodTaps::Gain(-std::numeric_limits<float>::infinity(), -20, 2), 1);
}
