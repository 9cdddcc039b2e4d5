// A run, from the chosen song to the end panel.

#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "gameplay/counter.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"

TEST(Run, GoesFromTheChosenSongToTheNextOne) {
  PlayedRun run;
  const SongRow song = run.Song(0);
  run.Choose(song);
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(run.Scene()->StartTile()->lane, 2);
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.RunUntil([] { return PlayedRun::IsShown("ResultUI"); }, 200));
  EXPECT_EQ(counter().star, 3);
  run.app.run(0.5);
  RecordedSound().clear();
  run.app.run(0.5);
  EXPECT_GT(Peak(RecordedSound()), 0.01) << "the song is heard again";
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  ASSERT_TRUE(record);
  EXPECT_EQ(record->star, 3);
  EXPECT_EQ(record->score, counter().score);

  ASSERT_TRUE(run.Tap("Next"));
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(1));
  for (const LogLine& line : run.app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}
