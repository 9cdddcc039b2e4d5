// What a player hears of the first minute, sample by sample.

#include "audio/audio_effect_manager.h"
#include "engine/net/http.h"
#include "engine/sound/output.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "kit/hearing/hearing.h"
#include "startup/started_game.h"

namespace {

// Plays without a network and records all that the mixer puts out, with a mark for each sound that
// begins or ends. The tests find the song's mark and compare the recording with the song's file
// from there.
struct HeardGame : StartedGame {
  HeardGame() {
    SetReachability(Reachability::None);
    SetTestBuffers(256);
    RecordedSound(), RecordedMarks();
    // A constructor can't use ASSERT, so a missing start tile throws.
    if (!app.runUntil(CanBegin, 15)) throw std::runtime_error("there is no start tile");
    app.run(0.3);
  }
  static GamePlayCore& Field() { return *GamePlayCore::Instance(); }
  void Tap(const SceneObject& tile) { app.tap(Field().cam->ToScreen(tile.Position() + Vec3(0, 2)).XY()); }
  void TapNext() { Tap(GamePlayLoseLogic::Instance()->GetLowestTile()->object()); }

  // Seconds recorded so far. Two values make one frame, left and right: at a rate of 48000, 96000
  // values are one second.
  static double Now() { return double(RecordedSound().size()) / 2 / mixer().rate(); }
  // The latest of the song, or of the lesson.
  static SoundMark Last(bool begins) {
    const auto isSong = [begins](const SoundMark& mark) {
      return mark.begins == begins &&
             (mark.name->starts_with("Song: ") || mark.name->starts_with("Lesson: "));
    };
    const auto found = std::find_if(RecordedMarks().rbegin(), RecordedMarks().rend(), isSong);
    return found == RecordedMarks().rend() ? SoundMark{} : *found;
  }
  // Whether the note was heard, from its attack on, as it is in the file.
  static void ExpectWhole(const SoundData& sound, const SoundMark& start, double note) {
    constexpr double kListened = 0.1;
    const int64_t from = std::llround(note * sound.frequency()),
                  place = std::llround(start.place * sound.frequency());
    // The sound has to begin early enough for its fade-in to be over at the note, or the attack
    // would be quieter than in the file.
    ASSERT_LE(place, from - Track::kRamp + 1) << "it has faded in before";
    std::vector<float> file(2 * size_t(kListened * sound.frequency()));
    sound.Read(from, file);
    const size_t heard = 2 * size_t(start.frame + from - place);
    ASSERT_LE(heard + file.size(), RecordedSound().size());
    for (size_t i = 0; i < file.size(); ++i) ASSERT_NEAR(RecordedSound()[heard + i], file[i], 1e-4) << i / 2;
  }
};

}  // namespace

TEST(HeardGame, ASongsFirstNoteIsWholeWhateverTheFramesAndSoIsTheOneAfterALoss) {
  HeardGame run;
  GamePlayCore& field = run.Field();
  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  sounds.SetVolumeEffect(0, true);  // the song alone
  ASSERT_TRUE(run.app.tap("Skip"));
  for (const double frame : {0.04, 0.016}) {
    SCOPED_TRACE(frame);
    field.Stop();
    // What sounds between songs is gone by the first note.
    sounds.PlayActionPhaseBackgroundIdle();
    sounds.FadeActionPhaseBackgroundIdle(1);
    run.app.run(0.3);
    // Else the second pass would find the first one's song and take it for begun. The recording
    // itself is kept, since the marks count frames from its start.
    RecordedMarks().clear();
    ASSERT_TRUE(field.StartGame());
    const auto hasBegun = [&] {
      // The time step of runUntil adds its own sixtieth, so that is taken off: 0.04 asks for about
      // 0.023 more.
      run.app.hitch(frame - 1 / 60.0);
      return HeardGame::Last(true).name != nullptr;
    };
    ASSERT_TRUE(run.app.runUntil(hasBegun, 5));
    run.app.run(0.3);
    run.ExpectWhole(*field.SongSound(), HeardGame::Last(true),
                    field.noteDatas.front()->timeAppearScaleApplied);
  }

  // Nobody taps, so the song is lost; then the field comes back and waits.
  ASSERT_TRUE(run.app.runUntil([&] { return field.isEnded; }, 20));
  ASSERT_TRUE(run.app.runUntil([&] { return !field.isEnded; }, 3));
  run.app.run(1);
  // Read before the tap, after which another tile may be the lowest.
  const double note = GamePlayLoseLogic::Instance()->GetLowestTile()->noteData->timeAppearScaleApplied;
  run.TapNext();
  run.app.run(0.3);
  run.ExpectWhole(*field.SongSound(), HeardGame::Last(true), note);
}

TEST(HeardGame, TheFirstTouchIsAWholePianoNote) {
  HeardGame run;
  run.Tap(run.Play()->StartTile()->object());
  const auto waits = [&] { return !run.Field().isPlaying; };
  ASSERT_TRUE(run.app.runUntil(waits, 5));
  const double note = run.Field().noteDatas.front()->timeAppearScaleApplied;
  EXPECT_LE(HeardGame::Last(false).place, note);
  run.app.run(2);

  const double touched = HeardGame::Now();
  run.TapNext();
  run.app.run(0.5);
  const SoundMark start = HeardGame::Last(true);
  // When the note was heard, less when it was touched. A start at 10 s from place 1.995 puts the
  // note of 2 s at 10.005; touched at 9.99, that is 0.015 late.
  EXPECT_LT(double(start.frame) / mixer().rate() + note - start.place - touched, 0.03);
  EXPECT_NEAR(start.place, note - 0.005, 0.001);

  // All the rest is as it should be, too: the one silence is that of the field that waits.
  const hearing::Findings found =
      hearing::Listen(hearing::TakeRecording(RecordedSound(), RecordedMarks()), ContentFolder());
  ASSERT_EQ(found.faults.size(), 1u) << found.faults.at(0);
  EXPECT_NE(found.faults[0].find("silence"), std::string::npos);
}
