/*
 * Checks the services that last through a session: the choice of song and theme, the server's
 * time, the song of the day, counters, recommendations and texts for display. Many tests install a
 * small song table, answer the services' questions with lambdas, move the app's clock and then
 * read the singletons. Time passes in frames, in one long hitch, by a changed date or in a
 * device's sleep, and the services have to cope with these. Steps within a test build on the state
 * left by those before them, so their order counts.
 */
#include "analytics/song_starts.h"
#include "base/bus/message_bus.h"
#include "base/time/time_manager.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "charts/play_questions.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/draw/screen.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "engine/time/time_passed.h"
#include "game_content.h"
#include "playerdata/cloud/server_time_sync.h"
#include "playerdata/player_data_service.h"
#include "playerdata/playlist.h"
#include "session/global_service.h"
#include "session/recommendations.h"
#include "session/session_questions.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"
#include "session/time_helper.h"

namespace {

using Norq::GameConfig::GameConfigManager;
using enum GAME_PLAY_MODE;

// A main table of songs 1, 2, ..., with the content ids "c1", "c2", ..., that may all be today's: they are
// closed.
std::shared_ptr<ConfigSongData> Install(int count) {
  auto table = std::make_shared<ConfigSongData>();
  for (int id = 1; id <= count; ++id) {
    auto song = std::make_shared<ConfigSongDataItem>();
    song->id = id;
    song->qrdID = "c" + std::to_string(id);
    song->songName = "Song " + std::to_string(id);
    song->levelUnlock = -4;
    song->availableForSOTD = 1;
    table->records.push_back(song);
  }
  table->OnDataLoaded();
  ConfigManager::Instance()->SetConfigSongData(table);
  return table;
}

class SessionTest : public testing::Test {
 protected:
  GlobalService& session() { return *GlobalService::Instance(); }
  SongOfTheDay& today() { return *SongOfTheDay::Instance(); }

  TestApp app;
};

// Turns a feature on with these settings.
void Enable(Norq::Gdk::FeatureFlag::AnyFeature& feature, const char* config) {
  // The settings are given in the form that Read expects of a feature, with the switch on by
  // default. Reading again replaces them, which lets a test change a feature halfway.
  Json authored = Json::Object({{"_defaultIsEnabledValue", true}});
  authored.Set("_defaultConfigValue", Json::Parse(config).value);
  feature.Read(authored);
}

// The themes are layered from the weakest to the strongest: the default, the season's, the song's
// own, the override from the preferences and at last the one forced for a song id. The steps add
// one layer after another and ask again, so their order matters.
TEST_F(SessionTest, PlaysASongInTheThemeThatCountsMost) {
  const SongRow song = Install(5)->records[4];
  GameConfigManager& game = GameConfigManager::Shared();
  game.GameInfo->defaultTheme = "Hall";
  const auto play = [&](std::string_view themes) {
    session().SetSongToPlay(song, themes, NORMAL, "");
    return session().actionPhaseThemes;
  };
  EXPECT_EQ(play("DEFAULT"), "HALL");
  EXPECT_EQ(play("default"), "HALL");
  EXPECT_EQ(play(" Garden "), "GARDEN");

  auto& seasonal = game.FeatureConfig->SeasonalUIConfig;
  Enable(seasonal, R"({"EnableDefaultTheme": false, "SeasonalThemeID": "snow"})");
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  EXPECT_EQ(play("DEFAULT"), "HALL");
  Enable(seasonal, R"({"EnableDefaultTheme": true, "SeasonalThemeID": "snow"})");
  EXPECT_EQ(play("DEFAULT"), "SNOW");
  EXPECT_EQ(play("Garden"), "GARDEN");
  preferences().SetInt("IS_NEW_USER", 0);  // in the tutorial again
  EXPECT_EQ(play("DEFAULT"), "HALL");

  preferences().SetText("PREF_OVERRIDE_THEME", "lab ");
  // The blank after "lab" is cut off and the name put in capitals, as with " Garden " above.
  EXPECT_EQ(play("DEFAULT"), "LAB");
  EXPECT_EQ(play("Garden"), "LAB");
  Enable(game.FeatureConfig->ForcedTheme, R"({"ForcedSongs": {"5": "OWN"}})");
  EXPECT_EQ(play("Garden"), "OWN");
}

TEST_F(SessionTest, KnowsHowASongCameToBePlayed) {
  const auto songs = Install(3)->records;
  today().songOfTheDayID = {2, "c2"};
  int newGames = 0;
  session().OnResetDataForNewGame.Add([&] { ++newGames; });
  session().CurrentSongPlayType = "next_result";
  struct {
    int song;
    GAME_PLAY_MODE mode;
    const char *from, *type;
    size_t played;
  } const cases[] = {{0, NORMAL, "", "next_result", 1},
                     {1, NORMAL, "", "song_of_the_day", 2},
                     {1, NORMAL, "pn", "pn", 2},
                     {0, ONLINE, "deeplink", "battle_mode", 2},
                     {0, WEEKLY_CHALLENGE, "trial.ln", "trial.ln", 2},
                     {2, TRIALTHEMES, "", "trial.ln", 2}};
  // State passes from row to row. An empty from keeps the earlier type, as in the last row, unless
  // the song is today's, which is row 1 here. A given from beats today's song, and ONLINE beats
  // the given from. The number of songs played stays at 2 when song 0 comes again and when
  // TRIALTHEMES brings a new one.
  for (const auto& [song, mode, from, type, played] : cases) {
    session().SetSongToPlay(songs[size_t(song)], "DEFAULT", mode, from);
    EXPECT_EQ(session().CurrentSongPlay(), songs[size_t(song)]);
    EXPECT_EQ(session().CurrentSongPlayType, type);
    EXPECT_EQ(Profile().ListSongPlayed().size(), played) << type;
    EXPECT_EQ(AskedByPlay().mode(), mode);
  }
  EXPECT_EQ(newGames, 6);
  EXPECT_EQ(AskedByPlay().song(), songs[2]);
}

TEST_F(SessionTest, GoesOnWithTheSongPlayedLast) {
  EXPECT_EQ(session().CurrentSongPlay(), nullptr);
  Profile().SetLastSongPlayNewID(2, "c2");
  EXPECT_EQ(session().CurrentSongPlay(), nullptr);
  const auto songs = Install(3)->records;
  EXPECT_EQ(session().CurrentSongPlay(), songs[1]);
  session().SetCurrentSongPlay(nullptr);
  today().songOfTheDayID = {3, "c3"};
  EXPECT_EQ(session().CurrentSongPlay(), songs[2]);
}

TEST(Session, OutlastsTheScenes) {
  TestApp app({.firstScene = "ScenesManager"});
  app.step(5);
  GlobalService::Instance()->songPlayFrom = "banner";
  LoadScene("SSEmpty");
  app.step(5);
  EXPECT_EQ(GlobalService::Instance()->songPlayFrom, "banner");
  EXPECT_EQ(GlobalService::Instance()->object().Root().name(), "Singleton");
  EXPECT_EQ(TimeManager::Instance()->object().Root().name(), "Singleton");
}

// ---- The server's clock

TEST_F(SessionTest, TheServersTimeGoesOnWhateverTheDeviceSays) {
  const auto clock = TimeManager::Instance();
  app.setDate(UtcTime::Of(2026, 1, 15, 12), 7 * 60);
  // Until the server has answered, the device's own local time is used. The American time has no
  // such fallback and stays at 1970.
  EXPECT_EQ(clock->GetCurrentTimeServer(), Time().LocalNow());
  EXPECT_EQ(clock->GetCurrentUSATimeServer(), UtcTime::Of(1970, 1, 1));
  int told = 0;
  clock->OnUpdateTimeServer.Add([&] { ++told; });
  serverTimeSync().TakeAnswer(0);
  EXPECT_EQ(told, 0);
  serverTimeSync().TakeAnswer(999);
  // 999 milliseconds count as 0 seconds, and the zone of 7 hours makes it 07:00. The 0 before was
  // no answer at all, so nobody was told.
  EXPECT_EQ(Profile().SyncLocalData().current_game_time, LocalTime::Of(1970, 1, 1, 7).ticks);

  const UtcTime server = UtcTime::Of(2026, 1, 15, 9);
  serverTimeSync().TakeAnswer(UnixMilliseconds(server) + 999);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(Profile().SyncLocalData().current_game_time, LocalTime::Of(2026, 1, 15, 16).ticks);
  app.run(5);
  // The device jumps three days ahead and into another zone. The server's time must still have
  // moved by just the 5 + 5 seconds that were run, and its local form keeps the 7 hours from
  // before.
  app.setDate(UtcTime::Of(2026, 1, 18, 12), 60);
  app.run(5);
  EXPECT_NEAR(TimeHelper::GetCurrentTime().SecondsSince(LocalTime::Of(2026, 1, 15, 16)), 10, 0.1);
  EXPECT_NEAR(clock->GetCurrentUTCTime().SecondsSince(server), 10, 0.1);
  EXPECT_NEAR(clock->GetCurrentUSATimeServer().SecondsSince(server), 10 - 5 * 3600, 0.1);
  serverTimeSync().RoutineSaveCurrentTime();
  app.run(5);
  EXPECT_NEAR(clock->GetCurrentTimeServer().SecondsSince(LocalTime::Of(2026, 1, 15, 16)), 15, 0.1);

  // Brings back the device's time for GetCurrentTimeServer, while the UTC clock goes on from the
  // server's answer.
  preferences().SetInt("gm_tool_set_localtime", 1);
  EXPECT_EQ(clock->GetCurrentTimeServer(), Time().LocalNow());
  EXPECT_NEAR(clock->GetCurrentUTCTime().SecondsSince(server), 15, 0.1);
}

TEST_F(SessionTest, AsksForTheTimeAgainAfterAMinuteAwayAndSavesOnTheWayOut) {
  HttpPeer peer;
  WriteFile(app.dataFolder() + "/settings.json", R"({"cloudBaseUrl": ")" + peer.Url("") + "\"}");
  peer.Answers("/functions/GetTimeServer",
               {.body = R"({"code": 0, "result": {"result_code": 1, "server_time": 1767225600000}})"});
  session().Initial();
  const auto hide = [&](double seconds) {
    SetPaused(true);
    app.hitch(seconds);
    SetPaused(false);
    app.run(0.2);
    // Counts the requests since the start, not those of one absence: 0 after 59 seconds away, 1
    // after 61.
    return peer.asked().size();
  };
  Profile().SetUsername("Ada");
  EXPECT_EQ(hide(59), 0);
  EXPECT_FALSE(Profile().IsChanged());
  const auto clock = TimeManager::Instance();
  EXPECT_FALSE(clock->CanGetTimeServer());
  EXPECT_EQ(hide(61), 1);
  EXPECT_NEAR(clock->GetCurrentUTCTime().SecondsSince(UtcTime::Of(2026, 1, 1)), 0, 0.3);

  int told = 0;
  // Answers that hold no usable time: a list, null and a date too far off. They are logged, the
  // callback is left out and the clock goes on from the good answer, by 0.2 + 3 * 0.2 = 0.8
  // seconds.
  for (const char* const result : {"[]", "null", R"({"result_code": 1, "server_time": 253402300800000})"}) {
    peer.Answers("/functions/GetTimeServer",
                 {.body = std::string(R"({"code": 0, "result": )") + result + "}"});
    serverTimeSync().SyncTimeServerProcess([&](bool) { ++told; });
    app.run(0.2);
  }
  EXPECT_EQ(app.logged("Sync Time Error"), 3);
  EXPECT_EQ(told, 0);
  EXPECT_NEAR(clock->GetCurrentUTCTime().SecondsSince(UtcTime::Of(2026, 1, 1)), 1, 0.5);
}

// ---- The song of the day

TEST_F(SessionTest, TakesTodaysSongFromALiveEvent) {
  SOTDFeature event{.songs = Install(3)->records, .position = 4, .countdown = 86400};
  // 2.5 turns of a day have passed, so the index is 2, which is song 3, and half a day, 43200
  // seconds, is left of it. After that the index 3 wraps around to 0, song 1.
  event.start = TimeManager::Instance()->GameTime().AddDays(-2.5);
  AskedBySession().songOfTheDayFeature.Anew() = [&] { return event; };
  std::vector<int> told;
  today().OnSetSOTD.Add([&](const auto& song) { told.push_back(song ? song->first : 0); });
  today().StartRoutine(today().CheckSongOfTheDay());
  EXPECT_TRUE(today().IsSongOfTheDay("", 3));
  EXPECT_FALSE(today().IsSongOfTheDay("", 0));
  EXPECT_NEAR(today().endOfSOTD.SecondsSince(TimeManager::Instance()->GameTime()), 43200, 1);
  EXPECT_EQ(today().sotdPosition, 4);
  app.hitch(43200);
  app.run(1);
  EXPECT_FALSE(told.empty());
  for (const int song : told) EXPECT_EQ(song, 1);

  event.countdown = 0;  // has no songs, so the player's own day counts
  today().RefreshSOTD();
  app.run(0.1);
  EXPECT_TRUE(today().songOfTheDayID);
  EXPECT_EQ(Profile().sotdList.size(), 1);
}

TEST_F(SessionTest, AClockThatIsPutBackHoldsUpNoSong) {
  SOTDFeature event{.songs = Install(3)->records, .countdown = 3600};
  event.start = TimeManager::Instance()->GameTime();
  AskedBySession().songOfTheDayFeature.Anew() = [&] { return event; };
  today().StartRoutine(today().CheckSongOfTheDay());
  EXPECT_TRUE(today().IsSongOfTheDay("", 1));
  // Puts the clock back 0.1 seconds. After the hour it stands at 3599.9, still in song 1's turn,
  // so a single look at that moment would be too early; the second that follows must bring song 2.
  TimeManager::Instance()->SetGameTime(TimeManager::Instance()->GameTime().AddSeconds(-0.1));
  app.hitch(3600);
  app.run(1);
  EXPECT_TRUE(today().IsSongOfTheDay("", 2));
}

TEST_F(SessionTest, KeepsTodaysSongUntilMidnightAndBringsTheNextOnce) {
  Install(5);
  today().StartRoutine(today().CheckSongOfTheDay());
  ASSERT_TRUE(today().songOfTheDayID);
  const int first = today().songOfTheDayID->first;
  PlayerDataService::Instance()->ForceSave(true);
  app.restart();
  Install(5);
  today().StartRoutine(today().CheckSongOfTheDay());
  EXPECT_EQ(today().songOfTheDayID->first, first);

  std::set<int> told;
  today().OnSetSOTD.Add([&](const auto& song) { told.insert(song ? song->first : 0); });
  SetPaused(true);  // from now on a timer waits for its end too
  SetPaused(false);
  app.hitch(12 * 3600 - 1);
  app.run(3);
  ASSERT_EQ(told.size(), 1);
  EXPECT_NE(*told.begin(), first);
}

TEST_F(SessionTest, HasANewDayAfterANightsSleep) {
  Install(5);
  today().StartRoutine(today().CheckSongOfTheDay());
  app.run(0.1);
  ASSERT_TRUE(today().songOfTheDayID);
  const int first = today().songOfTheDayID->first;
  const LocalTime evening = TimeManager::Instance()->GameTime();
  engine::detail::LetDeviceSleep(14 * 3600);
  app.run(0.1);
  // The hours asleep count as game time, so the old song's day is over when the app wakes.
  EXPECT_NEAR(TimeManager::Instance()->GameTime().SecondsSince(evening), 14 * 3600, 1);
  EXPECT_NE(today().songOfTheDayID->first, first);

  SOTDFeature event{.songs = Install(3)->records, .countdown = 3600};
  event.start = TimeManager::Instance()->GameTime();
  AskedBySession().songOfTheDayFeature.Anew() = [&] { return event; };
  today().RefreshSOTD();
  EXPECT_TRUE(today().IsSongOfTheDay("", 1));
  engine::detail::LetDeviceSleep(3601);
  app.run(0.1);
  EXPECT_TRUE(today().IsSongOfTheDay("", 2)) << "a song of an event's hour";
}

TEST_F(SessionTest, ChoosesAmongSongsThatAreNewToThePlayer) {
  const auto songs = Install(5)->records;
  const auto songOf = [&](int day) {
    // Moves the player's first day back instead of the clock on. The old choice is dropped first,
    // or a refresh that finds nothing could seem to have found it.
    Profile().SetFirstDateSOTD(TimeManager::Instance()->GameTime().AddDays(-day));
    today().songOfTheDayID.reset();
    today().RefreshSOTD();
    return today().songOfTheDayID ? today().songOfTheDayID->first : 0;
  };
  // Day 5 is the sixth, counted from 0, and there are five songs: no choice, and nothing noted in
  // the list.
  EXPECT_EQ(songOf(5), 0);
  EXPECT_TRUE(Profile().sotdList.empty());
  Profile().sotdList.Set(0, "1|c1");
  Profile().sotdList.Set(1, "2|c2");
  Profile().UpdateSongDataScore(4, 0, 1, 100, false, "c4");
  Profile().UpdateSongDataScore(5, 0, 1, 100, false, "c5");
  // Songs 1 and 2 were had on days 0 and 1, and 4 and 5 have been played, so 3 is the one left.
  EXPECT_EQ(songOf(2), 3);
  EXPECT_EQ(songOf(3), 0);  // none is left
  SetReachability(Reachability::None);
  EXPECT_EQ(songOf(2), 0);
}

TEST_F(SessionTest, HasSongsOfTheDayAfterAFirstStartWithAWrongClock) {
  Install(5);
  const LocalTime now = TimeManager::Instance()->GameTime();
  const auto songOf = [&](double days) {
    TimeManager::Instance()->SetGameTime(now.AddDays(days));
    today().RefreshSOTD();
    return today().songOfTheDayID ? today().songOfTheDayID->first : 0;
  };
  const int first = songOf(-2000);
  // Values in braces are worked out from left to right, so the days come in order. Four different
  // ids without 0 mean that the wrong first date neither used up the songs nor made one come
  // twice.
  const std::set<int> songs{first, songOf(0), songOf(1), songOf(2)};
  EXPECT_EQ(songs.size(), 4);
  EXPECT_FALSE(songs.contains(0));
  EXPECT_EQ(songOf(-2000), first);
}

TEST_F(SessionTest, TakesAPromotedSongWhateverThePlayerKnows) {
  ConfigManager::Instance()->configsFrb->sotd_config = R"({"promotedByDaydiff": {"5": "c4", "6": "c9"}})";
  Install(5);
  Profile().UpdateSongDataScore(4, 0, 1, 100, false, "c4");
  // Song 4 has been played and is still taken on day 5. Day 6 names c9, which is not among the
  // five songs, so there is none, not some other choice.
  for (const auto& [day, song] : {std::pair(5, 4), std::pair(6, 0)}) {
    Profile().SetFirstDateSOTD(TimeManager::Instance()->GameTime().AddDays(-day));
    today().RefreshSOTD();
    EXPECT_EQ(today().songOfTheDayID ? today().songOfTheDayID->first : 0, song);
  }
}

// Of the songs that ship.
TEST_F(SessionTest, HasASongForEachDayOfAPlayersFirstTwoWeeks) {
  MakeGameContent();
  Orvane::SongManager::SongManager::LoadMainSongList();
  app.run(0.5);
  std::set<int> songs;
  // Asked for once; from then on the change of day has to be noticed without another call from
  // here.
  today().RefreshSOTD();
  for (int day = 0; day < 14; ++day) {
    ASSERT_TRUE(today().songOfTheDayID) << day;
    songs.insert(today().songOfTheDayID->first);
    TimeManager::Instance()->SetGameTime(TimeManager::Instance()->GameTime().AddDays(1));
    app.step(2);
  }
  EXPECT_EQ(songs.size(), 14);
}

// ---- What is counted

TEST_F(SessionTest, CountsSongsOfTheDayAndOfTheRun) {
  app.setDate(UtcTime::Of(2026, 1, 15, 23, 59));
  SongStarts::AddPlayedInDay();
  SongStarts::AddPlayedInDay();
  EXPECT_EQ(SongStarts::PlayedInDay(), 2);
  // Year, day of the year and count share one number: 2026, 015, 002. A new day changes the front
  // part, so the old count no longer holds, and the next play gives 2026016001.
  EXPECT_EQ(preferences().GetInt("song_played_day"), 2026015002);
  app.hitch(120);
  EXPECT_EQ(SongStarts::PlayedInDay(), 0);
  SongStarts::AddPlayedInDay();
  EXPECT_EQ(preferences().GetInt("song_played_day"), 2026016001);

  for (int play = 1; play <= 3; ++play) EXPECT_EQ(songStarts().PlaysOf(5, false), play);
  // With true the count is not raised for a song that has one, so 5 stays at 3, and song 6 starts
  // at 1.
  EXPECT_EQ(songStarts().PlaysOf(5, true), 3);
  EXPECT_EQ(songStarts().PlaysOf(6, true), 1);
  session();
  app.restart();
  EXPECT_TRUE(preferences().Has(GlobalService::LAST_SESSION_DAYDIFF));
}

TEST_F(SessionTest, AddsTheTimeOfAPlayWhenItIsOver) {
  const auto stored = [] { return preferences().GetFloat("INC_TIME_IN_GAME"); };
  session().SetInGamePlay(true);
  app.run(15);
  EXPECT_EQ(stored(), 0);
  session().SetInGamePlay(false);
  app.run(0.1);
  EXPECT_NEAR(stored(), 16, 0.2);
  EXPECT_NEAR(session().TimeInGame(), 15.1, 0.1);
}

TEST_F(SessionTest, RemembersTheFirstSessionOfADay) {
  GlobalService::StoreUserFirstSessionTimeOfDay();
  const LocalTime first = GlobalService::GetUserFirstSessionTimeOfDay();
  app.hitch(3600);
  GlobalService::StoreUserFirstSessionTimeOfDay();
  EXPECT_EQ(GlobalService::GetUserFirstSessionTimeOfDay(), first);
  app.hitch(12 * 3600);
  GlobalService::StoreUserFirstSessionTimeOfDay();
  EXPECT_EQ(GlobalService::GetUserFirstSessionTimeOfDay().Date(), first.AddDays(1).Date());
}

// ---- Recommendations

TEST_F(SessionTest, AsksForSongsThatGoWithAChosenOne) {
  const auto songs = Install(4)->records;
  SessionQuestions& asked = AskedBySession();
  std::vector<std::string> played;
  asked.recommend.Anew() = [&](const std::string&, const std::vector<std::string>& ids, auto answer) {
    played = ids;
    answer({"c4"});
  };
  asked.fetchSongs.Anew() = [&](const auto& ids, int, auto answer) {
    // Turns a content id into a row: for "c4", '4' - '1' is 3, which is songs[3].
    answer("", {songs[size_t(ids[0][1] - '1')]});
  };
  for (int song = 0; song < 3; ++song) {
    session().SetSongToPlay(songs[size_t(song)], "", NORMAL, "");
    app.step();
  }
  recommendations().FetchTollenRecommend("service", 2);
  EXPECT_EQ(played, (std::vector<std::string>{"c2", "c3"}));  // the latest last
  EXPECT_EQ(recommendations().tollenRecommends, std::vector{songs[3]});

  int pages = 0;
  asked.fetchSong.Anew() = [&](const std::string&, auto answer) {
    // Changes a copy, so the row in the table has to get its playlist through
    // GetRecommendPlaylist.
    const SongRow found = songs[2]->Clone();
    found->reco_playlist_global_v1 = "evening";
    answer("", {found});
  };
  asked.fetchRecommended.Anew() = [&](const SongRow&, auto answer) {
    ++pages;
    // Answers after 1.2 seconds, and with true each time. Pages begin at 0, 1.2 and 2.4; a fourth
    // would begin at 3.6, past the three seconds.
    CallLater(1.2, [answer] { answer("", true); });
  };
  recommendations().GetRecommendPlaylist(session().CurrentSongPlay());
  app.run(10);
  EXPECT_EQ(pages, 3) << "nobody waits longer than three seconds";
  EXPECT_EQ(songs[2]->reco_playlist_global_v1, "evening");
}

// ---- The rest

TEST_F(SessionTest, TellsTheWayToASong) {
  session();
  const auto at = [&](MergeSceneType tab, int place, const char* location = "") {
    ConfigManager::Instance()->SetCurrentSceneType(tab);
    return songLocation().GetDetailSongLoc(place, location);
  };
  using enum MergeSceneType;
  EXPECT_EQ(at(HOME, 3), "home.3");
  // Asking for a place also sets how the song came to be played.
  EXPECT_EQ(session().CurrentSongPlayType, "home");
  EXPECT_EQ(at(SHOP, 3), "");
  EXPECT_EQ(at(SHOP, 3, "banner"), "banner.3");
  EXPECT_EQ(at(ONLINE, 3), "");
  BattleRoom room;
  AskedBySession().battleRoom.Anew() = [&] { return room; };
  // For a guest the place 3 is dropped and "na" is written. For the owner it counts, but -1 or a
  // quick match means a random song.
  EXPECT_EQ(at(ONLINE, 3), "battle_mode.(2)custom_match.(0)_na.0");
  room.isOwner = true;
  EXPECT_EQ(at(ONLINE, 3), "battle_mode.(2)custom_match.3");
  EXPECT_EQ(at(ONLINE, -1), "battle_mode.(2)custom_match.(0)_random.0");
  room.isQuickMatch = true;
  EXPECT_EQ(at(ONLINE, 3), "battle_mode.(1)quick_match.(0)_random.0");

  EXPECT_EQ(at(DISCOVERY, 3), "");
  songLocation().SetDiscoverySubLoc({{2, "Top Hits"}}, "Pop Rock", 1);
  songLocation().discoverySeeAllClicked = true;
  songLocation().AddSuggestionItem("One More", 4);
  // Names are put in small letters with underscores, and the numbers given with them go in
  // brackets: {2, "Top Hits"} becomes (2)top_hits. The place 3 comes last.
  EXPECT_EQ(at(DISCOVERY, 3), "discovery.(2)top_hits.(0)see_all.(1)pop_rock.(4)one_more.3");
  songLocation().AddSuggestionItem("Last", 5);
  // Of several suggestions just the last is named; what came before it shrinks to
  // _multi_suggested. SEARCH shares the path with DISCOVERY.
  EXPECT_EQ(at(SEARCH, 3), "discovery.(2)top_hits.(0)see_all.(1)pop_rock.(0)_multi_suggested.(5)last.3");
  songLocation().ResetDiscoveryCache();
  EXPECT_EQ(at(DISCOVERY, 3), "");
}

TEST_F(SessionTest, WritesRanksAndTimesForPeople) {
  // Rank 200 is written as it is. Others sit on both sides of a border: 1500 and 2000 close a
  // stretch, 1501 and 2001 open the next. The three from 6800 on share 95%.
  const std::pair<int, const char*> ranks[] = {
      {200, "200"},      {300, "TOP 0%"},   {1100, "TOP 10%"}, {1500, "TOP 25%"}, {1501, "TOP 15%"},
      {2000, "TOP 40%"}, {2001, "TOP 25%"}, {6800, "TOP 95%"}, {8000, "TOP 95%"}, {8001, "TOP 95%"}};
  for (const auto& [rank, text] : ranks) EXPECT_EQ(GlobalService::InterpolateRankToString(rank), text);
  // 62.9 seconds are 1 minute and 2 seconds, with the rest dropped. Two full days, as in the next
  // line, are put in front of the hours.
  EXPECT_EQ(GlobalService::GetTimeText(3 * 3600 + 62.9), "03:01:02");
  EXPECT_EQ(GlobalService::GetTimeText(2 * 86400 + 1), "2:00:00:01");
}

TEST_F(SessionTest, KnowsATabletByItsSizeOrItsShape) {
  // 1080 by 1920 has a diagonal of about 2203 pixels: 4.6 inches at 480 per inch, 13.8 at 160. The
  // last screen is just 2.8 inches, but its 3:4 shape makes it a tablet.
  const std::tuple<Vec2, float, bool> screens[] = {
      {{1080, 1920}, 480, false}, {{1080, 1920}, 160, true}, {{1536, 2048}, 900, true}};
  for (const auto& [size, density, isLarge] : screens) {
    SetFakeScreen(size, {}, density);
    EXPECT_EQ(GlobalService::IsLargeScreenDevice(), isLarge) << size.x << " " << density;
  }
}

}  // namespace
