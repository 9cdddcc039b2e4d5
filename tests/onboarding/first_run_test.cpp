// What a new player meets, from the program's start to the first result.

#include "config/framework/feature_config.h"
#include "engine/net/http.h"
#include "engine/scene/world.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "home/settings/first_lesson.h"
#include "navigation/scene_manager.h"
#include "navigation/service_holder.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/lesson/tap_practice.h"
#include "onboarding/lesson/ui_tutorial2.h"
#include "onboarding/video/tile_start_video.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "startup/started_game.h"

namespace {

// Starts the game without a network and drives it with taps, from the start tile through the
// lesson into the first song and its result. The fixture turns places in the world into points on
// the screen, so a tile is met by the same input as a finger gives. What came of it is read from
// the field, the overlay's words, the player's data and the recorded events. The state of the game
// moves on while the app runs or steps, so a check right after a tap tells what the tap itself
// did.
struct FirstRun : StartedGame {
  FirstRun() {
    SetReachability(Reachability::None);
    // A constructor can't use ASSERT_TRUE, which returns from its function. The exception ends the
    // test before a line of it meets a game that is half started.
    if (!app.runUntil(CanBegin, 15)) throw std::runtime_error("there is no start tile");
    app.run(0.3);  // the loading picture leaves
  }
  // Needs a living field, as the instance isn't checked. The wait for the result asks
  // GetInstance(false) instead, because it goes on while the field may go.
  static GamePlayCore& Field() { return *GamePlayCore::Instance(); }
  void Tap(const SceneObject& tile) { app.tap(Field().cam->ToScreen(tile.Position() + Vec3(0, 2)).XY()); }
  // Nothing runs between the tap and the answer, so this is true only if the tap itself began the
  // play.
  bool Start() {
    Tap(Play()->StartTile()->object());
    return Field().isPlaying;
  }
  // For moments when a tile is surely there; PlayLesson asks for the lowest tile itself, since it
  // can meet a field without one.
  static TileBase& NextTile() { return *GamePlayLoseLogic::Instance()->GetLowestTile(); }
  static std::string Words() { return FindOfType<UITutorial2>()->text->Text(); }
  // Taps the tiles of the lesson as they meet the line.
  void PlayLesson() {
    // It is the end of the lesson that ends the loop, not a time limit, so the taps below have to
    // carry the lesson through.
    while (Field().IsInTutorial()) {
      app.step();
      const TileBase* const next = GamePlayLoseLogic::Instance()->GetLowestTile();
      // The tile is due when its middle has come down to the line: with its bottom at 1 and a
      // tileSizeY of 4 the middle is at 3, and the tap comes once the line is at 3 or above. The
      // touch is placed at the line's height and is given the note's duration.
      if (next && next->Bottom() + next->tileSizeY / 2 <= Field().perfectLine->Position().y)
        app.tap(Field().cam->ToScreen({next->object().Position().x, Field().perfectLine->Position().y}).XY(),
                next->noteData->duration);
    }
  }
  // Whether a box, a price or another screen stands over the field.
  static bool IsInterrupted() {
    // SV_Root is asked for its popups only if it exists already.
    return SSSceneManager::Instance()->M_StackPopUp() > 0 || !IsShown("GamePlay") ||
           (SV_Root::IsInstanceValid() && SV_Root::Instance()->HavePopup());
  }
};

}  // namespace

TEST(FirstRun, ForgivesEveryMissOfTheFirstSong) {
  FirstRun run;
  ASSERT_TRUE(run.app.tap("Skip"));
  ASSERT_TRUE(run.Field().isPlaying && !run.Field().IsInTutorial());
  for (int miss = 1; miss <= 12; ++miss) {
    SCOPED_TRACE(miss);
    // Both waits are needed, in this order: isEnded is still false while the song runs, so the
    // second alone would pass before the miss.
    ASSERT_TRUE(run.app.runUntil([&] { return run.Field().isEnded; }, 20));
    ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().isEnded; }, 2));
    run.app.run(3);  // the field waits
    EXPECT_FALSE(run.IsInterrupted());
    // A reference, so that the second check reads the order as it is after the tap. A copy would
    // still hold the value from before it.
    const int& layer = FindOfType<UITutorial2>()->sayings->sortingOrder;
    EXPECT_GT(layer, 0) << "the words are read";
    run.Tap(run.NextTile().object());
    ASSERT_TRUE(run.Field().isPlaying);
    EXPECT_LT(layer, 0) << "and let the next tile pass";
  }
}

TEST(FirstRun, SaysOnceHowToGoOnAfterABreak) {
  for (const bool isHidden : {true, false}) {
    FirstRun run;
    ASSERT_TRUE(run.app.tap("Skip"));
    ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().activeTiles.empty(); }));
    // The inner loop leaves and comes back: SetPaused(true) and SetPaused(false) when hidden, else
    // SetFocused(false) and SetFocused(true).
    for (const bool isAway : {true, false}) isHidden ? SetPaused(isAway) : SetFocused(!isAway);
    run.app.run(0.5);
    EXPECT_TRUE(run.Field().noteResume->object().IsActiveInHierarchy());
    // The resume note is already shown, so the overlay's own text has to stay fully transparent,
    // or the player would be told twice.
    EXPECT_EQ(FindOfType<UITutorial2>()->textSafetyNet->colour.a, 0);
  }
}

TEST(FirstRun, SaysNothingAfterABreakBeforeItsFirstTap) {
  FirstRun run;
  for (const bool isPaused : {true, false}) World::Current().TellPaused(isPaused);
  run.app.run(0.5);
  EXPECT_EQ(FindOfType<UITutorial2>()->textSafetyNet->colour.a, 0);
}

// Else the song's points would be the lesson's, and go at the end of its first round.
TEST(FirstRun, EndsItsLessonAlsoAfterABreakAtItsClosingWords) {
  FirstRun run;
  ASSERT_TRUE(run.Start());
  // The lesson stops by itself when its first tile waits for the tap.
  ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().isPlaying; }, 5));
  run.Tap(run.NextTile().object());
  ASSERT_TRUE(FindOfType<UITutorial2>()->IsInStepPhase());
  run.Field().OnGameEndRound(0);  // its last tile
  run.app.run(2);
  run.Field().OnAudioResume();  // the window was left, and is back
  SetFocused(false);
  // Five times the limit that is given below once the focus is back, so the lesson is held here
  // and not merely slow.
  run.app.run(10);
  EXPECT_TRUE(run.Field().IsInTutorial()) << "the song began behind another window";
  SetFocused(true);
  ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().IsInTutorial(); }, 2));
  EXPECT_FALSE(FindOfType<UITutorial2>()->IsInStepPhase());
}

TEST(FirstRun, GoesOnAfterABreakBeforeTheFirstTileIsThere) {
  for (const bool onTile : {false, true}) {
    FirstRun run;
    ASSERT_TRUE(run.Start());
    // The lowest tile has to be more than 3 below the top: with the top at 10, its bottom is under
    // 7. The empty field is ruled out first because NextTile needs a tile.
    const auto isSeen = [&] {
      return !run.Field().activeTiles.empty() && run.NextTile().Bottom() + 3 < run.Field().top->Position().y;
    };
    ASSERT_TRUE(run.app.runUntil(isSeen, 4));
    for (const bool isPaused : {true, false}) World::Current().TellPaused(isPaused);
    run.app.run(1);
    ASSERT_FALSE(run.Field().isPlaying);
    // The first touch only ends the break, so it may land on the tile or far beside it.
    const auto touch = [&] { onTile ? run.Tap(run.NextTile().object()) : run.app.tap({20, 1000}); };
    touch();
    EXPECT_TRUE(run.Field().isPlaying);
    touch();
    EXPECT_FALSE(run.NextTile().isHit) << "it isn't on the line yet";
    ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().isPlaying; }, 4));
    run.Tap(run.NextTile().object());
    EXPECT_TRUE(run.Field().isPlaying);
  }
}

TEST(FirstRun, TeachesTheBeatAndGoesOnIntoTheSong) {
  FirstRun run;
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(run.app.tap("Skip"));  // too late
  const auto waits = [&] { return !run.Field().isPlaying; };
  ASSERT_TRUE(run.app.runUntil(waits, 4));
  // However long the player hesitates, the tile stays where a tap is judged PERFECT.
  run.app.run(60);
  EXPECT_TRUE(waits());
  EXPECT_EQ(run.Words(), "TAP NOW");
  EXPECT_EQ(run.Field().Judge(run.NextTile()), HitPrecision::PERFECT);
  // The same point goes on after a break, but here the lesson wants the tile itself.
  run.app.tap({20, 1000});  // beside it
  EXPECT_TRUE(waits());
  run.Tap(run.NextTile().object());
  EXPECT_FALSE(waits());
  run.app.run(0.6);
  EXPECT_EQ(run.Words(), "TAP IN 2");

  // No tile is tapped from here on, so the round is lost. The lesson then takes that back and
  // waits at a tile again.
  const auto isLost = [&] { return run.Field().isEnded; };
  ASSERT_TRUE(run.app.runUntil(isLost, 5));
  ASSERT_TRUE(run.app.runUntil([&] { return !isLost(); }, 3));
  EXPECT_EQ(run.Words(), "TAP NOW");
  run.Tap(run.NextTile().object());
  run.PlayLesson();
  EXPECT_TRUE(run.Field().isPlaying);
  // So many notes belong to the song, which has taken the place of the lesson on the same field.
  EXPECT_GT(run.Field().noteDatas.size(), 100u);
  EXPECT_EQ(counter().score + counter().star + counter().tile_hit, 0);

  run.Field().SetAutoplay(true);
  // Shares the note, so that the wait below can still read it when the field has gone.
  const std::shared_ptr<Cantrel::NoteData> last = run.Field().noteDatas.back();
  double end = 0;
  const auto isAtResult = [&] {
    const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
    // The time is noted once, in the first frame after the last note: one that appears at 90 and
    // lasts 2 is over at 92. Later frames find end set and leave it.
    if (end == 0 && field &&
        field->elapsedTime() >= last->timeAppearScaleApplied + last->durationScaleApplied)
      end = Time().GameTime();
    return run.IsShown("ResultUI");
  };
  ASSERT_TRUE(run.app.runUntil(isAtResult, 120));
  // If the end was never noted it is still 0, and the difference is the whole GameTime.
  EXPECT_LT(Time().GameTime() - end, 3) << "from the last tile on";
  EXPECT_TRUE(PlayerDataService::Instance()->isTutorialDone());
  // Two things were played, but the lesson isn't entered as a song.
  EXPECT_EQ(Profile().SyncLocalData().songFirstPlayed.size(), 1u);
  for (const char* event : {"FN Song Start Tutorial", "FN Song Start All", "FN Tutorial_tap_successfully",
                            "FN_Song_15s", "FN Song End Tutorial"})
    EXPECT_EQ(localSink().records({.name = event}).size(), 1u) << event;
}

TEST(FirstRun, MayBeginWithAClip) {
  // Not a FirstRun, whose constructor runs on to the start tile; the setting has to be read before
  // that tile is made.
  StartedGame game;
  ASSERT_TRUE(game.app.runUntil([] { return bool(SplashSceneUGUI::me()); }));
  Orvane::Singleton::FeatureConfig()->OnboardingHint.Read(
      Json::Parse(R"({"_defaultConfigValue": {"OnboardingHintType": 1, "VideoType": 1}})").value);
  ASSERT_TRUE(game.app.runUntil(game.CanBegin, 15));
  const Ref<TileStartVideo> tile = FindOfType<TileStartVideo>();
  ASSERT_TRUE(tile);
  EXPECT_EQ(tile->_songName->Text(), "Ode to Joy");
  // The button has to reach its full size before it is tapped.
  ASSERT_TRUE(game.app.runUntil([&] { return tile->video->_startBtn->LocalScale().x == 1; }, 6));
  ASSERT_TRUE(game.app.tap("Start"));
  EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
}

// Alone in its scene: the touch on its play object counts once, after the clip.
TEST(OnboardingVideo, LeadsIntoTheFirstSong) {
  PlayedRun run;
  LoadScene("OnboardingVideo");
  run.app.run(5);
  const auto touch = [&run] { run.app.tap(Camera::Main()->ToScreen({0, -3.2f}).XY()); };
  const auto clicks = [] { return localSink().records({.name = "FN Tutorial Play Click"}).size(); };
  // Neither this touch nor the one beside the object may be counted.
  touch();
  run.app.run(1.5);
  run.app.tap({20, 1200});  // beside it
  EXPECT_EQ(clicks(), 0u);
  touch();
  touch();
  EXPECT_EQ(clicks(), 1u);
  EXPECT_TRUE(run.app.runUntil([] { return PlayedRun::Scene() != nullptr; }, 10));
}

// Whoever asks for the lesson later may try the tap first, and comes back to the settings.
TEST(FirstLessonAgain, BeginsWithTheFirstPerfectTap) {
  FirstRun run;
  PlayerDataService& player = *PlayerDataService::Instance();
  // Set by hand, as if the lesson had been finished before. The last lines check that playing and
  // skipping it again don't take that back.
  player.SetIsTutorialDone(true);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  ASSERT_TRUE(run.Shows("MergeSceneUI_3"));
  PlayFirstLessonAgain("setting");
  ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));

  const TileTutorial& tile = *FindOfType<TileTutorial>();
  const TutorialInGameManager& practice = *FindOfType<TutorialInGameManager>();
  const float line = run.Field().perfectLine->Position().y;
  // Lets the tile fall until its middle is at most the given height above the line, then taps it.
  // With the line at -3, a tileSizeY of 4 and a height of 1, that is at a position of -4 or lower.
  const auto tapAt = [&](float height) {  // in the next fall
    const auto isNew = [&] { return tile.object().Position().y > run.Field().top->Position().y; };
    const auto isThere = [&] {
      return tile.object().Position().y + run.Field().tileSizeY / 2 <= line + height;
    };
    // The new fall must come first, or a tile already below the line would be taken at once.
    // EXPECT_TRUE is used because a function that returns a value can't hold an ASSERT_TRUE.
    EXPECT_TRUE(run.app.runUntil(isNew, 5) && run.app.runUntil(isThere, 5));
    run.Tap(tile.object());
    return practice.hitStatus;
  };
  EXPECT_EQ(tapAt(run.Field().getDistantGood() + 0.6f), HitPrecision::BAD);
  run.Tap(tile.object());  // once for each fall
  EXPECT_EQ(practice.hitStatus, HitPrecision::BAD);
  EXPECT_EQ(tapAt(run.Field().getDistantGreat()), HitPrecision::GREAT);
  // A GREAT tap isn't enough to leave the practice; the PERFECT one below is.
  EXPECT_FALSE(run.Field().isPlaying);
  EXPECT_EQ(tapAt(0), HitPrecision::PERFECT);
  ASSERT_TRUE(run.app.runUntil([&] { return run.Field().isPlaying; }, 3));
  EXPECT_TRUE(run.Field().IsInTutorial());
  // The practice is switched off and not destroyed, so the reference still holds.
  EXPECT_FALSE(practice.object().IsActive());
  ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().isPlaying; }, 5));
  run.Tap(run.NextTile().object());
  EXPECT_TRUE(run.Field().isPlaying);
  run.app.run(0.5);
  EXPECT_EQ(FindOfType<UITutorial2>()->image->alpha, 0);

  run.Field().SkipTutorial();  // out of the song too
  ASSERT_TRUE(run.app.runUntil([&] { return run.Field().isPlaying && !run.Field().IsInTutorial(); }, 3));
  run.Play()->OnKeyBack();
  ASSERT_TRUE(run.Shows("MergeSceneUI_3"));
  EXPECT_TRUE(player.isTutorialDone());
  EXPECT_TRUE(run.app.runUntil([] { return SV_Root::Instance()->CurrentPopup() == "UserProfilerPopup"; }, 3));
}
