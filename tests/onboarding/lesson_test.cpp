// The lesson's words, and what happens without it.

#include "analytics/song_starts.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/net/http.h"
#include "gameplay/field/game_play_core.h"
#include "onboarding/lesson/first_lesson.h"
#include "onboarding/lesson/ui_tutorial2.h"
#include "playerdata/player_data_service.h"
#include "startup/started_game.h"

namespace {

// Follows a new player without a network and checks the lesson's words, its end, how starts are
// counted and what happens when it can't be played. The fixture doesn't wait for the start tile,
// so a test can still change the startup steps before it runs to CanBegin. Start taps that tile
// and reports nothing; the outcome is read from the field or from SongStarts.
struct NewPlayer : StartedGame {
  NewPlayer() { SetReachability(Reachability::None); }
  void Start() {
    const Vec3 tile = Play()->StartTile()->object().Position();
    app.tap(GamePlayCore::Instance()->cam->ToScreen(tile + Vec3(0, 2)).XY());
  }
};

}  // namespace

TEST(Lesson, CountsDownToTheTap) {
  NewPlayer run;
  ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));
  UITutorial2& overlay = *FindOfType<UITutorial2>();
  // The count isn't plain rounding: 0.5 still reads as 1, but 0.2 is already the moment to tap,
  // and so is a time just past. The 2.01 comes after the 2 on purpose, as it also shows that old
  // words are cleared.
  for (const auto& [seconds, words] : {std::pair(2.0f, "TAP IN 2"),
                                       {2.01f, ""},
                                       {0.5f, "TAP IN 1"},
                                       {0.2f, "TAP NOW"},
                                       {-0.2f, "TAP NOW"}}) {
    overlay.ShowCount(seconds);
    EXPECT_EQ(overlay.text->Text(), words) << seconds;
  }
}

// The song begins without it.
TEST(Lesson, IsLeftOutWhenItDoesntCome) {
  // The lesson fails in two ways: its row names notes that don't exist, or the row itself is
  // missing.
  for (const bool isListed : {false, true}) {
    SCOPED_TRACE(isListed);
    NewPlayer run;
    const auto spoil = [isListed](GameInitializer&) -> Routine {
      // A reference to the manager's own pointer, so that the assignment below replaces the table
      // for the whole game.
      std::shared_ptr<ConfigSongData>& table = ConfigManager::Instance()->configTutorialSongData;
      // A copy of the list, so erasing a row leaves the old table's list as it was. The items are
      // still shared, and a changed urlNoteData shows in both.
      ConfigSongData::Songs rows = table->records;
      const auto lesson = std::ranges::find(rows, FirstLesson::kId, &ConfigSongDataItem::id);
      (*lesson)->urlNoteData = "jar:songs/nothing.mid";
      if (!isListed) rows.erase(lesson);
      table = std::make_shared<ConfigSongData>();
      table->SetData(rows);
      co_return;
    };
    // Put before the last step: the steps that come earlier have filled the table by then, and the
    // last one meets the spoiled one.
    StartupSteps().insert(StartupSteps().end() - 1, {"", spoil});
    ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));
    run.app.run(0.3);
    run.Start();
    EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
    EXPECT_FALSE(GamePlayCore::Instance()->IsInTutorial());
    EXPECT_GE(run.app.logged("the song begins without it"), 1);
  }
}

TEST(Lesson, PlaysItselfToItsEnd) {
  NewPlayer run;
  ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));
  run.app.run(0.3);
  // Switched on before the start, so that even the first tile, where the lesson waits for a tap,
  // needs no finger.
  GamePlayCore::Instance()->SetAutoplay(true);
  run.Start();
  ASSERT_TRUE(GamePlayCore::Instance()->IsInTutorial());
  EXPECT_TRUE(run.app.runUntil([] { return !GamePlayCore::Instance()->IsInTutorial(); }, 60));
}

// It isn't counted itself, but the next song is.
TEST(Lesson, LeavesTheNextSongsStartCounted) {
  NewPlayer run;
  ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));
  run.app.run(0.3);
  ASSERT_TRUE(run.app.tap("Skip"));
  // Skipping isn't finishing: the lesson still counts as not done.
  EXPECT_FALSE(PlayerDataService::Instance()->isTutorialDone());
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.app.runUntil([&] { return run.IsShown("ResultUI"); }, 120));
  // The first song was played up to its result, and the total is still zero.
  EXPECT_EQ(SongStarts::Total(false), 0);
  run.app.run(6);
  ASSERT_TRUE(run.app.tap("Next"));
  ASSERT_TRUE(run.app.runUntil(run.CanBegin, 15));
  run.app.run(0.3);
  run.Start();
  EXPECT_EQ(SongStarts::Total(false), 1);
}
