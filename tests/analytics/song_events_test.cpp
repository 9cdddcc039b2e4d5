/*
 * Plays songs through the analytics calls in the order the game makes them, from the tap to the
 * result, and checks the names, parameters and counts that come out. The first tests share a song
 * and a player who is past the tutorial; the later ones each make their own app. Time is
 * simulated, so durations are exact or nearly so. The sink is what they read, joined by the
 * preferences for saved counters and the database for song starts.
 */
#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "analytics/playback_session.h"
#include "analytics/scene_popup_tracking.h"
#include "analytics/sent_events.h"
#include "analytics/song_starts.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::ParamValue;

namespace {

// Gives an empty value when the record lacks the name, so a test can tell a missing parameter by
// IsNone.
ParamValue Of(const SinkRecord& record, std::string_view name) {
  for (const auto& [key, value] : record.params) {
    if (key == name) return value;
  }
  return {};
}
ParamValue Last(std::string_view event, std::string_view name) {
  return Of(localSink().last(event), name);
}

struct TellingSongEvents : testing::Test {
  // The sink is emptied last, so that nothing sent while the app and the player were set up counts
  // as an event of the song.
  TellingSongEvents() {
    song->id = 12;
    song->songName = "Gymnopedie";
    song->types_Str = "PACK_COIN";
    song->genre = "piano";
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    localSink().clear();
  }
  // Declared first because members are made in this order: the song and the helper come into being
  // with the app already there.
  TestApp app;
  SongRow song = std::make_shared<ConfigSongDataItem>();
  AnalyticsHelper& events = AnalyticsHelper::Instance();
};

}  // namespace

TEST_F(TellingSongEvents, TellOfAPlayFromTheTapToTheResult) {
  float played = 0;
  // The play time is asked for when an event is made. `played` becomes 40 halfway through the
  // play, and song_end reports 40.
  analyticsContext().playTime = [&] { return played; };
  const auto play = [&](bool isFirst) {
    // This call sends nothing and doesn't yet mark the song as new; the tap below does that. Hence
    // eight calls in the first play give seven events.
    events.LogSongStart(song, "normal");
    EXPECT_FALSE(songStarts().isPlayingANewSong);
    if (isFirst) events.LogSongTapStartUnique(song, "normal");
    events.LogSongTapStart(song, "normal");
    EXPECT_EQ(songStarts().isPlayingANewSong, isFirst);
    app.run(15);
    events.Log_Me_Start(song, "normal");
    played = 40;
    app.run(25);
    // Called in both plays, but it sends unique_song_end in the first one only.
    events.LogSongEndUnique3Starts(song, "normal");
    events.LogSongEnd3Stars(song, "normal");
    events.LogSongResult(song, "normal");
    events.Log_Me_Result(song, 900, 87.5f, 0, "normal");
  };
  play(true);
  EXPECT_EQ(SentEvents(),
            (std::vector<std::string>{"unique_song_start", "song_start", "me_start", "unique_song_end",
                                      "song_end", "song_result", "me_result"}));
  for (const char* counter : {"me_start", "me_result", "song_result", "song_end_normal", "song_end_unique"})
    EXPECT_EQ(preferences().GetInt(counter), 1) << counter;
  EXPECT_EQ(Last("song_start", "song_id"), ParamValue(12));
  EXPECT_EQ(Last("song_start", "genre"), ParamValue("piano"));
  EXPECT_EQ(Last("song_end", "song_playtime"), ParamValue(40.0));
  // The difficulty is derived from the song's type: PACK_COIN becomes "coin".
  EXPECT_EQ(Last("song_end", "difficulty"), ParamValue("coin"));
  EXPECT_EQ(Last("me_result", "percent_complete"), ParamValue(87.5));
  SQLiteService().ExecuteQuery("select count(*) from song_start", [](const SQLiteResult& started) {
    EXPECT_EQ(started.GetIntValueInRow(0, 0), 1);
  });

  // With a stored result song 12 is no longer new, so the second play has to leave out both unique
  // events.
  Profile().UpdateSongDataScore(12, 0, 3, 900, false, "");
  localSink().clear();
  play(false);
  EXPECT_EQ(SentEvents(),
            (std::vector<std::string>{"song_start", "me_start", "song_end", "song_result", "me_result"}));
  // The count goes on although the sink was cleared: it belongs to the event, not to the records.
  EXPECT_EQ(Last("song_start", "accumulated_count"), ParamValue(2));
}

// Whoever asks in the frame of the tap still sees the old total.
TEST_F(TellingSongEvents, AreCountedAtTheEndOfTheFrame) {
  events.LogSongTapStart(song, "normal");
  // The total is read twice, before and after the frame ends, and goes from 0 to 1.
  EXPECT_EQ(SongStarts::Total(false), 0);
  app.step();
  EXPECT_EQ(SongStarts::Total(false), 1);
}

TEST_F(TellingSongEvents, TellWhenFeverBurned) {
  events.LogFeverEvent(0);
  EXPECT_TRUE(SentEvents().empty());  // no song was started
  // Moves the clock away from zero. Otherwise times counted from the start of the app would look
  // the same as times counted from the start of the song.
  app.run(2);
  events.LogSongTapStart(song, "normal");
  const double start = Time().RealTime();
  app.run(5);
  // Fever began 3 seconds into the song and is reported 5 seconds into it, which gives time_start
  // 3 and time_end 5.
  events.LogFeverEvent(start + 3);
  const SinkRecord fever = localSink().last("fever_mode");
  EXPECT_EQ(Of(fever, "song_accumulated_count"), ParamValue(1));
  // The event carries the count of the song's starts and no count of its own.
  EXPECT_TRUE(Of(fever, "accumulated_count").IsNone());
  EXPECT_TRUE(Of(fever, "placement").IsNone());
  EXPECT_NEAR(std::get<double>(Of(fever, "time_start")), 3, 0.001);
  EXPECT_NEAR(std::get<double>(Of(fever, "time_end")), 5, 0.001);
}

TEST_F(TellingSongEvents, TellOfWhoSettlesIn) {
  for (int i = 1; i <= 12; ++i) {
    events.LogSongClick(song, "normal");
    events.LogEventSongReviveImpression(song, "normal", "free");
    // "setup" comes with the sixth round and the revive event with the eighth, one more than the 7
    // in its name. Both come once, however many rounds follow.
    EXPECT_EQ(localSink().records({.name = "setup"}).size(), i < 6 ? 0u : 1u) << i;
    EXPECT_EQ(localSink().records({.name = "song_revive_impression_min_7"}).size(), i < 8 ? 0u : 1u) << i;
  }
  EXPECT_EQ(localSink().records({.name = "song_revive_impression_min_7"})[0].sink, "attribution");
}

TEST(Events, RaiseTheTimeOnTheWayToABattle) {
  // The seconds are rounded up to the next range, whose upper bound belongs to it: 3.0 is still 3,
  // 3.1 is already 5 and 50.1 is 60.
  for (const auto& [seconds, range] : {std::pair{0.4, 3}, {3.0, 3}, {3.1, 5}, {50.0, 50}, {50.1, 60}}) {
    TestApp app;
    AnalyticsHelper::Instance().LogTimeBeginToMovetoGP();
    app.run(seconds);
    AnalyticsHelper::Instance().LogTimeMoveToGPToReadySong();
    EXPECT_EQ(Last("MP Step2 Moveto To ReadySong", "Time_Range"), ParamValue(range)) << seconds;
  }
}

TEST(PlaybackSession, TellsOnceOfFifteenSeconds) {
  TestApp app;
  double position = 0;
  // The session reads the position through the function, so changing the variable moves the
  // playback.
  Session session(
      "", "https://songs.example/a.mid?key=1", "Gymnopedie", [&] { return position; }, 0, 60);
  session.Pause("app_lost_focus");  // nothing to pause yet
  AnalyticsTrackingPlayback::Log_Session_Start(session, "song_start_first");
  // The position passes 15 and goes on to 19.5, and the threshold is checked at each half second,
  // yet it is told once. Levels and positions are sent in milliseconds, so 15 becomes 15000.
  for (; position < 20; position += 0.5) session.CountThresholds(std::array{15});
  position = 4;  // back to the start; the highest one counts
  session.Refresh();
  AnalyticsTrackingPlayback::Log_Session_End(session, "user_complete_song");
  // The session has already ended, so this must not send a second end.
  session.Stop("user_quit");
  EXPECT_EQ(SentEvents(), (std::vector<std::string>{"content_playback_session_start",
                                                    "content_playback_session_threshold_hit",
                                                    "content_playback_session_end"}));
  EXPECT_EQ(Last("content_playback_session_threshold_hit", "threshold_level"), ParamValue(15000));
  EXPECT_EQ(Last("content_playback_session_end", "playback_position"), ParamValue(19500));
  // The address is sent without its query, which may hold a key.
  EXPECT_EQ(Last("content_playback_session_end", "content_URL"), ParamValue("https://songs.example/a.mid"));
}

TEST(ScenePopupTracking, KnowsWhereThePlayerIs) {
  TestApp app;
  ScenePopupTracking::StoreCurrentScene("DISCOVERY");
  // This popup doesn't count as a place, so the scene is still what is told.
  ScenePopupTracking::StoreCurrentPopup("QuestNoti");
  EXPECT_EQ(ScenePopupTracking::Current(), "discover");
  // A "see_all" popup is added to the scene: the rest of its name in small letters, with
  // underscores, and "_all" at the end.
  ScenePopupTracking::StoreCurrentPopup("see_all My Playlists");
  EXPECT_EQ(ScenePopupTracking::Current(), "discover.my_playlists_all");
  // The first word is enough to remove it, though it was stored with the name of the list.
  ScenePopupTracking::RemoveCurrentPopup("see_all");
  EXPECT_EQ(ScenePopupTracking::Current(), "discover");
  // Another popup takes the place of the scene, without the "(Clone)" that its name carries.
  ScenePopupTracking::StoreCurrentPopup("ShopPopup(Clone)");
  EXPECT_EQ(ScenePopupTracking::Current(), "ShopPopup");
  ScenePopupTracking::RemoveCurrentPopup("ShopPopup");
  EXPECT_EQ(ScenePopupTracking::Current(), "discover");
}
