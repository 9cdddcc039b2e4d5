/*
 * Checks how a finished run is measured against the best score kept with its song. The cases run
 * in order on one record: the 800 of NORMAL is what CHALLENGE_MASTER and DAILY_QUEST find before
 * them, while WEEKLY_CHALLENGE finds 0 and leaves nothing there.
 */
#include "session/own_best.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"
#include "playerdata/player_song_model.h"
#include "session/run_result.h"

TEST(OwnBest, IsSharedByTheKindsThatKeepItWithTheSong) {
  using enum GAME_PLAY_MODE;
  TestApp app;
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->id = 7;
  EXPECT_FALSE(OwnBest(song.get(), NORMAL));
  BeginRecord(*song, true);
  // Beginning again with false must not wipe out the mark that true has set.
  BeginRecord(*song, false);  // it stays opened
  ASSERT_TRUE(OwnBest(song.get(), NORMAL));
  EXPECT_TRUE(OwnBest(song.get(), NORMAL)->IsAdReward());

  struct Case {
    GAME_PLAY_MODE mode;
    int score, before;
    bool isNew;
    int after;
  };
  for (const Case& each :
       {Case{NORMAL, 800, 0, true, 800}, Case{CHALLENGE_MASTER, 700, 800, false, 800},
        Case{WEEKLY_CHALLENGE, 900, 0, false, 0}, Case{DAILY_QUEST, 900, 800, true, 900}}) {
    SCOPED_TRACE(int(each.mode));
    RunResult run{.song = song, .mode = each.mode, .score = each.score};
    KeepBest(run);
    EXPECT_EQ(run.bestBefore, each.before);
    EXPECT_EQ(run.isNewBest, each.isNew);
    EXPECT_EQ(ScoreOf(OwnBest(song.get(), each.mode)), each.after);
  }
}
