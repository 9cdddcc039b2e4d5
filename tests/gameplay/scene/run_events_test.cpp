// What a run tells those who count.

#include "analytics/sent_events.h"
#include "config/holder/small_records.h"
#include "gameplay/scene/played_run.h"

TEST(RunEvents, TellOfASongFromItsChoiceToTheResult) {
  PlayedRun run;
  ConfigManager::Instance()->spinoffConfig->ISAdsInterval = 240;  // as shipped: no advert yet
  // Drops what was sent before the choice, since the list below is compared from its first entry.
  localSink().clear();
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }, 200));
  std::vector<std::string> events = SentEvents();
  // The comparison covers the whole list in order, so an extra, missing or swapped event fails it.
  // The prefixes are case-sensitive: "FN" goes, while "fn_song_end_tutorial_v2" stays and is
  // expected below.
  std::erase_if(events, [](const std::string& name) {  // of a new player, and of the song's files
    return name.starts_with("FN") || name.starts_with("get_") || name.starts_with("parse_");
  });
  EXPECT_EQ(events,
            (std::vector<std::string>{"Open scene", "load MP3", "song_ap", "phases_start",
                                      "unique_song_start", "song_start", "content_playback_session_start",
                                      "me_start", "content_playback_session_threshold_hit", "unique_song_end",
                                      "song_end", "content_playback_session_end", "song_result",
                                      "fn_song_end_tutorial_v2", "me_result", "Open scene", "me_result"}));
}
