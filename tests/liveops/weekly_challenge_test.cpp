// The weekly challenge: weeks that come and go, places and what they win, and the way from home to a song and
// back.

#include <filesystem>

#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "base/time/time_manager.h"
#include "engine/files/files.h"
#include "gameplay/scoring/run_booking.h"
#include "home/home_run.h"
#include "killed.h"
#include "liveops/weekly/weekly_challenge_entry.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/reward_items.h"
#include "session/own_best.h"
#include "session/run_result.h"
#include "session/song_lock.h"

using Orvane::WeeklyChallengeController, Orvane::WeeklyChallengeInfo, Orvane::WeeklyChallengeWin;
using Orvane::WeeklyChallenges;

namespace {

WeeklyChallengeController& Week() {
  return *WeeklyChallengeController::Instance();
}
std::string DateOf(LocalTime time) {
  return ToText(WrittenDate{.ticks = time.ticks});
}

// A week of January 2026, in which the player has reached some points in one song.
WeeklyChallengeInfo MadeSeason(int firstDay, std::vector<int> opponents, std::optional<int> points) {
  // The week ends seven days after its first day, at midnight. No points at all differs from zero
  // points: then no song is booked, as for somebody who never played.
  const LocalTime start = LocalTime::Of(2026, 1, firstDay);
  WeeklyChallengeInfo season;
  season.CurrentChallengeConfig = {"made", 42, DateOf(start), DateOf(start.AddDays(7)), {1, 2, 3}};
  if (points)
    season.PlayerInfo.PlayerSongData.Set(
        "1", std::make_shared<PlayerSongModel>(1, 0, 3, *points, *points, false, ""));
  for (const int score : opponents)
    season.WeeklyChallengeLeaderBoardItems.push_back({.Name = "Clara", .Scores = score});
  return season;
}
// This is the profile's own object and no copy, so a change to it is a change of what is kept.
WeeklyChallenges& KeptWeeks() {
  return Profile().weeklyChallenge.value();
}
// The season is captured by value, since the function runs later, when the caller's one may be
// gone.
std::function<void()> Kept(const WeeklyChallengeInfo& season) {
  return [season] { KeptWeeks().season = season; };
}

// The songs that ship, and the week that was kept, without a screen.
struct KeptWeek {
  // The order counts: the songs have to be there before Init(), which needs them for the week.
  // prepare comes between the kept season and Init(), so it can set the clock or what is left to
  // win.
  explicit KeptWeek(
      const std::optional<WeeklyChallengeInfo>& season, const std::function<void()>& prepare = [] {}) {
    MessageBus::Instance()->Initialize();
    Orvane::SongManager::SongManager::LoadMainSongList();
    app.runUntil([] { return ConfigManager::Instance()->configSongData() != nullptr; });
    KeptWeeks().season = season;
    prepare();
    Week().Init();
    app.run(0.5);
  }
  // The seasons that were won and not yet seen.
  static std::string Told() {
    // Each name is followed by a space, and the text is empty when nothing waits to be told.
    std::string seasons;
    for (const WeeklyChallengeWin& win : KeptWeeks().wins) seasons += win.Season + " ";
    return seasons;
  }
  // Although it is declared last, this member is made before the constructor's body runs, so the
  // app is there for all of it.
  TestApp app{PlayedRun::Begin({})};
};

// Level 4 is the first at which home offers the Battle button.
struct Visit : HomeRun {
  explicit Visit(
      const std::function<void()>& prepare = [] {}, int level = 4)
      : HomeRun(level, prepare) {}
  // On the game's clock, as the time goes on.
  void GoTo(LocalTime time) { TimeManager::Instance()->SetGameTime(time); }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  static SceneObject* Screen() {
    const Ref<Orvane::WeeklyChallengeMainUI> screen = FindOfType<Orvane::WeeklyChallengeMainUI>();
    return screen ? &screen->object() : nullptr;
  }
};

}  // namespace

TEST(WeeklyChallenge, LastsFromMondayToMonday) {
  KeptWeek visit({});
  // A Wednesday, the first moment of a Monday and the last second of a Sunday, so both edges of a
  // week are met.
  for (const LocalTime now :
       {LocalTime::Of(2026, 3, 4, 14), LocalTime::Of(2026, 3, 9), LocalTime::Of(2026, 3, 22, 23, 59, 59)}) {
    // Sunday is day 0 and has to go back six days, Monday none. For Sunday the 22nd, (0 + 6) % 7
    // is 6, which leads to the 16th.
    const LocalTime monday = now.Date().AddDays(-((now.DayOfWeek() + 6) % 7));
    TimeManager::Instance()->SetGameTime(now);
    // Copied as text, because the week it comes from is replaced by the announcement.
    const std::string before = Week().GetCurrentWeeklyChallengeData()->Id;
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::EndWeeklyChallengeEvent));
    visit.app.run(0.2);
    ASSERT_TRUE(Week().Initialized());
    EXPECT_NE(Week().GetCurrentWeeklyChallengeData()->Id, before);
    const auto& week = *Week().GetCurrentWeeklyChallengeData();
    EXPECT_EQ(DateOf(week.Start()), DateOf(monday));
    EXPECT_EQ(DateOf(week.End()), DateOf(monday.AddDays(7)));
    std::set<std::string> levels;
    for (const auto& song : Week().GetWeeklyChallengeSongListData()) levels.insert(song.SongData->typeSong);
    EXPECT_EQ(levels.size(), 5u);
    // One of the two stands for the hardest level, never both and never neither.
    EXPECT_NE(levels.contains("Master"), levels.contains("Hell"));
  }
}

TEST(WeeklyChallenge, EndsOnceHoweverOftenHomeWasOpened) {
  Visit visit(Kept(MadeSeason(12, {900, 800}, 850)));
  // If each opening left a watch of its own behind, the week would end five times.
  for (int opening = 0; opening < 5; ++opening) {
    visit.Home().OnDisabled();
    visit.Home().OnSet({});
    visit.app.run(0.3);
  }
  EXPECT_EQ(Week().GetCurrentWeeklyChallengeData()->Id, "made");
  // The week began on the 12th, so this is the very moment of its end. 850 points lie between 900
  // and 800, a second place that wins something.
  visit.GoTo(LocalTime::Of(2026, 1, 19));
  visit.app.run(1.5);
  EXPECT_EQ(visit.Popup(), "WeeklyChallengeRewardPopup");
  const std::string next = Week().GetCurrentWeeklyChallengeData()->Id;
  EXPECT_NE(next, "made");
  SV_Root::Instance()->Close();
  // A minute is long enough for any further ending to show as another popup or another week.
  visit.app.run(60);
  EXPECT_EQ(visit.Popup(), "");
  EXPECT_EQ(Week().GetCurrentWeeklyChallengeData()->Id, next);
}

TEST(WeeklyChallenge, WinsSongsForAPlace) {
  for (const auto& [rank, songs] :
       std::map<int, int>{{-1, 0}, {1, 30}, {2, 15}, {3, 10}, {4, 5}, {10, 5}, {11, 3}, {30, 3}, {31, 0}})
    EXPECT_EQ(WeeklyChallengeInfo::SongsForRank(rank), songs) << rank;

  struct Case {
    std::vector<int> opponents;
    std::optional<int> points;
    int songs, diamonds;
  };
  // 500 points are a third place, which wins ten songs. Two are left, and each of the other eight
  // is paid with two diamonds, which makes 16. Nobody wins without points of their own or without
  // opponents.
  for (const Case& each :
       {Case{{900, 800, 10}, 500, 2, 16}, {{900, 800, 10}, std::nullopt, 0, 0}, {{}, 500, 0, 0}}) {
    SCOPED_TRACE(each.diamonds);
    // Three weeks away, and two songs are left to win.
    KeptWeek visit(MadeSeason(5, each.opponents, each.points), [] {
      AskedByProfile().isToBeWon.Anew() = [](const ConfigSongDataItem& song) {
        return song.id == 7 || song.id == 9;
      };
    });
    EXPECT_EQ(Profile().Ruby(), each.diamonds);
    EXPECT_EQ(Profile().song_buy.size(), size_t(each.songs));
    EXPECT_EQ(visit.Told().empty(), each.songs == 0);
  }
}

// One song is left to win: a place pays it, or diamonds in its stead.
TEST(WeeklyChallenge, IsPaidOnceWhereverTheGameIsKilled) {
  TestApp app;
  // No song is left to win here, so the third place is paid in diamonds alone: ten songs at two
  // each, 20 a week. Profile() is called last, so that it loads with this rule in place.
  const auto begin = [] {
    AskedByProfile().isToBeWon.Anew() = [](const ConfigSongDataItem&) { return false; };
    Profile();
  };
  const auto come = [&app] {
    Week().Init();
    app.step(5);
  };
  // While a folder has this name, the profile can't be written. The end of the test makes use of
  // that.
  const std::string part = app.dataFolder() + "/.ProfileService.part";
  int weeks = 0, before = 0;
  const auto play = [&] {
    WeeklyChallengeInfo season = MadeSeason(5, {900, 800, 10}, 500);
    // Each round needs a name of its own, or its win could not be told from the last one's.
    season.CurrentChallengeConfig.Id = std::to_string(++weeks);
    KeptWeeks().season = std::move(season);
    // The season must be on the disk before the kill, so that only the payment is at stake.
    PlayerDataService::Instance()->ForceSave(true);
    app.step(2);
  };
  const auto comeBack = [&] {
    app.kill();
    begin();
    // Asked after loading and before Init() can pay again. It counts the rounds whose payment had
    // already been saved when the game was killed.
    before += PlayerDataService::Instance()->GetRuby() == 20 * weeks;
    come();
    // Diamonds and wins have to agree with the number of weeks, whether the payment was saved
    // before the kill or made now.
    EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), 20 * weeks);
    EXPECT_EQ(KeptWeeks().wins.size(), size_t(weeks));
  };
  begin();
  for (bool isKilled = true; isKilled;) {
    play();
    // The number grows with the rounds, so each kill comes a bit later than the last. The loop
    // ends with the first round that is not killed.
    isKilled = KillAfter(weeks, come);
    comeBack();
  }
  EXPECT_GT(before, 1) << "also where the game was killed";
  // Some rounds were paid before the kill and others not, so both sides of the saving were met.
  EXPECT_LT(before, weeks);

  play();
  // play() has saved the season by now. Only the writing of the payment fails, and after the next
  // start it must be made once all the same.
  std::filesystem::create_directories(part);
  come();
  EXPECT_GE(app.logged("Can't write"), 1);
  DeleteFolder(part);
  comeBack();
}

TEST(WeeklyChallenge, TakesOverWhatOlderVersionsKept) {
  TestApp app;
  preferences().SetText("WEEKLY_CHALLENGE", WriteJson(MadeSeason(12, {900}, 500)).Dump());
  preferences().SetText("WEEKLY_CHALLENGE_WINS",
                        WriteJson(std::vector{WeeklyChallengeWin{"old", {}, 2, 30}}).Dump());
  // The first round finds the old texts and moves them. After some steps and a restart they must
  // be gone, while the profile holds the same week and win.
  for (const bool isKept : {true, false}) {
    EXPECT_EQ(preferences().Has("WEEKLY_CHALLENGE"), isKept);
    EXPECT_EQ(KeptWeeks().season.value().PlayerInfo.PlayerTotalScore(), 500);
    EXPECT_EQ(KeptWeeks().wins.at(0).Season, "old");
    app.step(4);
    app.restart();
  }
}

TEST(WeeklyChallenge, TellsEachWeekThatWon) {
  Visit visit([&] {
    // One win waits already, and the kept week, long over, adds a first place with 950 points.
    KeptWeeks().wins = {{"earlier", {}, 2, 30}};
    Kept(MadeSeason(5, {900, 10}, 950))();
  });
  for (const bool isMadeLeft : {true, false}) {
    // Home may have opened the popup itself. If not, TellReward() has to, and it says whether
    // there was one to tell.
    ASSERT_TRUE(visit.Popup() == "WeeklyChallengeRewardPopup" || Week().TellReward());
    visit.app.run(1);
    EXPECT_EQ(KeptWeek::Told().find("earlier"), std::string::npos);
    // The wins are told one at a time, the older first, so "made" is still waiting after the first
    // round only.
    EXPECT_EQ(KeptWeek::Told().find("made") != std::string::npos, isMadeLeft);
    SV_Root::Instance()->Close();
    visit.app.run(0.5);
  }
}

TEST(WeeklyChallenge, ReplacesAWeekOnceTheClockIsRight) {
  KeptWeek visit({}, [] { TimeManager::Instance()->SetGameTime(LocalTime::Of(2030, 1, 9)); });
  // The week of 2030 gets a result, so there would be something to win if it were closed like any
  // other.
  Week().UpdateSongDataScore(Week().NextUnplayed()->id, 0, 3, 50000, false, "");
  const LocalTime now = LocalTime::Of(2026, 1, 14);
  TimeManager::Instance()->SetGameTime(now);
  // A week that has not begun yet counts as over, or the player would be stuck in it for years.
  EXPECT_TRUE(Week().EndIfOver());
  visit.app.run(0.2);
  ASSERT_TRUE(Week().Initialized());
  EXPECT_LT(Week().GetCurrentWeeklyChallengeData()->Start(), now);
  EXPECT_EQ(visit.Told(), "") << "the other one wins nothing";
}

// A second place wins 15 songs, a first one 30: once, and not before the week was played on.
TEST(WeeklyChallenge, IsNeverLost) {
  // A Thursday in the middle of the kept week, which lasts from the 12th to the 19th.
  const LocalTime now = LocalTime::Of(2026, 1, 15, 12);
  TestApp* app = nullptr;
  const auto begin = [&](double days) {  // with the clock so far off
    TimeManager::Instance()->SetGameTime(now.AddDays(days));
    // The week is read again as on a new start, with the player at the game and under the clock
    // just set.
    whoPlays().Tell(AnotherPlays::Player);
    Week().Init();
    app->run(0.2);
  };
  const auto playAt = [&](double days) {
    // Five points in a song make it a week that was played on, so it can't just be thrown away
    // when the clock changes.
    begin(days), Week().UpdateSongDataScore(Week().NextUnplayed()->id, 0, 3, 5, false, "");
  };
  const struct {
    const char* way;
    std::function<void()> happens;
    // Counted in songs, with two diamonds for each song that was no longer to be won.
    int songs;
  } ways[] = {
      {"a clock behind", [&] { begin(-7); }, 15},
      {"one far behind", [&] { begin(-400); }, 15},
      {"a clock ahead", [&] { begin(3); }, 15},
      {"a year ahead, and played", [&] { playAt(365); }, 15},
      {"ahead week by week, and played", [&] { playAt(7), playAt(14), playAt(21); }, 15},
      {"a child, over its end",
       [&] {
         whoPlays().areChildsSongsIn = true;
         begin(8);
         MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::EndWeeklyChallengeEvent));
         app->run(0.2);
         whoPlays().areChildsSongsIn = false;
       },
       15},
      {"a guest who joins, with a week that is over",
       [&] {
         WeeklyChallenges guest;
         guest.season = MadeSeason(5, {900, 100}, 950);
         guest.season->CurrentChallengeConfig.Id = "guest's";
         // The same week is kept with 500 points, and this poorer state must not take its place.
         // The check for 500 below would tell.
         guest.others = {MadeSeason(12, {900, 100}, 300)};  // an older state of the same week
         KeptWeeks().Add(guest);
         Week().Init();  // as home comes back
         app->run(0.2);
         EXPECT_EQ(KeptWeek::Told(), "guest's ");
       },
       45},
  };
  for (const auto& [way, happens, songs] : ways) {
    SCOPED_TRACE(way);
    KeptWeek visit(MadeSeason(12, {900, 100}, 500));
    // The helpers reach the app through this pointer, which is null until now, so it has to be set
    // before anything happens.
    app = &visit.app;
    happens();
    // With the right clock the kept week must be the current one again, with its points, whatever
    // came between.
    begin(0);
    EXPECT_EQ(Week().GetCurrentWeeklyChallengeData()->Id, "made");
    EXPECT_EQ(Week().GetPlayerSongData(1)->score, 500);
    // Eight days on is the 23rd, after the end of the week, so now it has to be paid.
    begin(8);
    EXPECT_NE(visit.Told().find("made"), std::string::npos);
    // Half the diamonds plus the songs is the same sum whether or not a song was left. A second
    // payment would show as 30 or more instead of 15.
    EXPECT_EQ(int(Profile().song_buy.size()) + Profile().Ruby() / 2, songs);
  }
}

TEST(WeeklyChallenge, RanksThePlayerAboveTheirEquals) {
  KeptWeek visit(MadeSeason(12, {900, 500, 500, 100}, 500));
  std::string ranks;
  for (const auto& row : Week().GetLeaderboardItemViewModels(true))
    ranks += std::to_string(row.Rank) + (row.IsSelf ? "! " : " ");
  // The equals are moved down to 3 and 4. The player's row still stands behind theirs in the list,
  // although its rank is 2.
  EXPECT_EQ(ranks, "1 3 4 2! 5 ");
}

TEST(WeeklyChallenge, KeepsItsBestsToItself) {
  KeptWeek visit(MadeSeason(12, {900, 100}, std::nullopt));
  const SongRow song = ConfigManager::Instance()->configSongData()->GetSongDataItemById(2);
  const auto play = [&](int score, int stars) {
    BookRun({.song = song,
             .mode = GAME_PLAY_MODE::WEEKLY_CHALLENGE,
             .end = RunEnding::Finished,
             .score = score,
             .stars = stars});
    // Returned as a copy, so that a later run can't change what an earlier one told.
    return *LastRun();
  };
  const Json before = Profile().ToJson();
  // Nothing was kept for this song, so even zero points are a new best.
  EXPECT_TRUE(play(0, 0).isNewBest);
  EXPECT_TRUE(play(700, 2).isNewBest);
  // The whole state is compared as text, so a lower run may not leave any trace in it.
  const Json kept = WriteJson(KeptWeeks());
  const RunResult lower = play(600, 1);
  EXPECT_FALSE(lower.isNewBest);
  EXPECT_EQ(lower.bestBefore, 700);
  EXPECT_EQ(WriteJson(KeptWeeks()), kept);
  EXPECT_EQ(Week().GetPlayerRank().first, 2);
  EXPECT_EQ(ScoreOf(OwnBest(song.get(), GAME_PLAY_MODE::WEEKLY_CHALLENGE)), 700);
  // A run in the challenge must not touch the scores, the experience or the level of the ordinary
  // game.
  for (const char* const part : {"new_song_data", "xp", "levelNew", "listSongPlayed"})
    EXPECT_EQ(Profile().ToJson()[part], before[part]) << part;
}

TEST(WeeklyChallenge, BeginsAnewWhereNothingUsefulIsKept) {
  WeeklyChallengeInfo ahead = MadeSeason(12, {900}, 500);
  ahead.CurrentChallengeConfig.StartDate = "2030-01-07T00:00:00";
  ahead.CurrentChallengeConfig.EndDate = "2030-01-14T00:00:00";
  WeeklyChallengeInfo gone = MadeSeason(12, {900}, 500);
  gone.CurrentChallengeConfig.SongIDs = {987654};
  // An empty season, one that lies ahead, one whose song does not exist and one without opponents.
  // Each is replaced by a new week, with 30 opponents and the player as its 31 rows.
  for (const WeeklyChallengeInfo& kept : {WeeklyChallengeInfo(), ahead, gone, MadeSeason(12, {}, 500)}) {
    SCOPED_TRACE(kept.CurrentChallengeConfig.StartDate);
    KeptWeek visit(kept);
    ASSERT_TRUE(Week().Initialized());
    EXPECT_FALSE(Week().GetWeeklyChallengeSongListData().empty());
    EXPECT_EQ(Week().GetLeaderboardItemViewModels(true).size(), 31u);
    EXPECT_FALSE(Week().IsChallengeEnded());
  }
}

TEST(WeeklyChallenge, CountsDown) {
  TestApp app;
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  // Time that has run out shows as zero and never as negative. Days appear from 86400 seconds on,
  // and 273906 is three days, four hours, five minutes and six seconds.
  for (const auto& [seconds, text] : std::map<double, std::string>{{-5, "00:00:00"},
                                                                   {59, "00:00:59"},
                                                                   {86399, "23:59:59"},
                                                                   {86400, "1d 00:00:00"},
                                                                   {273906, "3d 04:05:06"}})
    EXPECT_EQ(Orvane::WeeklyCountdown(seconds), text);
}

// A song that is locked at home, over midnight on Sunday.
TEST(WeeklyChallenge, LeadsFromHomeToItsSongsAndBack) {
  Visit visit([] {}, 3);
  EXPECT_FALSE(visit.app.tap("Battle"));
  Profile().levelNew = 4;
  visit.Home().OnSet({});  // as after a song
  visit.app.run(0.5);
  // The button has a mark until the challenge was opened for the first time.
  EXPECT_TRUE(visit.Home().layoutBotItem->Find("Battle")->Get<BotBtnItem>()->NotiObj->IsActive());
  ASSERT_TRUE(visit.app.tap("Battle"));
  ASSERT_TRUE(visit.app.runUntil([&] { return visit.Popup() == "WeeklyChallengeInfoPopup"; }));
  EXPECT_FALSE(visit.Home().layoutBotItem->Find("Battle")->Get<BotBtnItem>()->NotiObj->IsActive());
  visit.app.run(0.5);
  ASSERT_TRUE(visit.app.tap("Ok"));
  visit.app.run(0.5);
  const auto songs = Week().GetWeeklyChallengeSongListData();
  // The song data is shared with home, so this locks the song there. The challenge must let it be
  // played all the same.
  songs[0].SongData->levelUnlock = 50;
  // The song begins a minute before the week ends, and is over a minute after it.
  visit.GoTo(Week().GetCurrentWeeklyChallengeData()->End().AddSeconds(-60));
  ASSERT_TRUE(visit.app.tap("Play"));
  ASSERT_TRUE(visit.Start());
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), songs[0].SongData);

  const std::string season = Week().GetCurrentWeeklyChallengeData()->Id;
  visit.GoTo(Week().GetCurrentWeeklyChallengeData()->End().AddSeconds(60));
  visit.app.run(2);
  visit.Scene()->EndGame("user_failed");
  ASSERT_TRUE(visit.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  visit.app.run(3);
  // The run still counts for the week in which it began, and that week stays until the result
  // screen is left.
  EXPECT_TRUE(Week().IsSongPlayed(songs[0].SongData->id));
  EXPECT_EQ(Week().GetCurrentWeeklyChallengeData()->Id, season);
  ASSERT_TRUE(visit.app.tap("Next")) << "which leads to the new week";
  ASSERT_TRUE(visit.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  visit.app.run(2);
  EXPECT_NE(Week().GetCurrentWeeklyChallengeData()->Id, season);
  // The same song is as good as new in the next week, and playing it in the challenge has not
  // unlocked it at home.
  EXPECT_FALSE(Week().IsSongPlayed(songs[0].SongData->id));
  EXPECT_FALSE(checkSongUnlock(*songs[0].SongData));
  EXPECT_EQ(visit.OpenTab(), MergeSceneType::BATTLE_MODE);
}

TEST(WeeklyChallenge, GivesTheMenuItsMusicBack) {
  Visit visit(Kept(MadeSeason(12, {900, 100}, 500)));
  // A reference, so that the check follows the manager when its song changes. It may be empty,
  // which is why the check asks for that first.
  const SongRow& music = AudioEffectManager::Instance()->abtestSongClipBg;
  const auto isMusicHeard = [&music] {
    return music && !AudioEffectManager::Instance()->IsPreviewPlaying() &&
           PlaySongPreviewManager::Instance()->IsSongPlaying(music->id, music->qrdID);
  };
  AudioEffectManager::Instance()->PlayBG(visit.Song(3));
  ASSERT_TRUE(visit.app.runUntil(isMusicHeard));
  ASSERT_TRUE(visit.app.tap("Battle"));
  ASSERT_TRUE(visit.app.runUntil([] { return SV_Root::Instance()->HavePopup(); }))
      << "the first time, with a guide";
  visit.app.run(1);
  // The preview has to wait for the guide to be closed.
  SV_Root::Instance()->CloseAllPopup();
  ASSERT_TRUE(visit.app.runUntil([] { return AudioEffectManager::Instance()->IsPreviewPlaying(); }));
  // Leaving the tab must stop the preview and bring back the same song as before, not just any
  // music.
  ASSERT_TRUE(visit.app.tap("Songs"));
  EXPECT_TRUE(visit.app.runUntil(isMusicHeard));
}

TEST(WeeklyChallenge, OffersAnotherTryForAVideo) {
  Visit visit(Kept(MadeSeason(12, {900, 100}, 500)));
  ASSERT_TRUE(visit.app.tap("Battle"));
  ASSERT_TRUE(visit.app.runUntil([&] { return visit.Screen() != nullptr; }));
  const auto tellVideo = [&](int song) {
    MessageBus::Announce(Message(MessageBusType::WatchRewardAdsToPlayWeeklyChallenge, song));
    visit.app.run(2);
  };
  // Another try needs a first one. Song 2 has none, so the message leads nowhere, while song 1 has
  // its 500 points and starts.
  tellVideo(2);  // was never played
  EXPECT_TRUE(visit.IsShown("MergeSceneUI_3"));
  tellVideo(1);
  EXPECT_FALSE(visit.IsShown("MergeSceneUI_3"));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->id, 1);
}

TEST(WeeklyChallenge, GivesTheTryOfAVideoThatRanOverMidnightOnSunday) {
  WeeklyChallengeInfo season = MadeSeason(12, {900, 100}, 500);
  // With a single song, already played, Play can only offer another try, and that costs a video.
  season.CurrentChallengeConfig.SongIDs = {1};
  Visit visit(Kept(season));
  AdsHelperV2::Instance()->Init();
  visit.app.run(3);
  ASSERT_TRUE(visit.app.tap("Battle"));
  ASSERT_TRUE(visit.app.runUntil([&] { return visit.Popup() == "WeeklyChallengeInfoPopup"; }));
  visit.app.run(0.5);
  SV_Root::Instance()->CloseAllPopup();
  visit.app.run(0.5);
  ASSERT_TRUE(visit.app.tap("Play"));
  ASSERT_TRUE(visit.app.runUntil([] { return orv::AdsV2::Api()->showingAds; }));
  // The week ends while the video is still on the screen. The try was asked for in time, so the
  // old week has to stay until it is played.
  visit.GoTo(LocalTime::Of(2026, 1, 19));
  ASSERT_TRUE(visit.app.runUntil([&] { return !visit.IsShown("MergeSceneUI_3"); }, 40));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->id, 1);
  EXPECT_EQ(Week().GetCurrentWeeklyChallengeData()->Id, "made") << "it still counts";
}

TEST(WeeklyChallenge, InvitesWhoHasPlayedASongFromNormalUp) {
  Visit visit;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  const SongRow song = *std::ranges::find(ConfigManager::Instance()->configSongData()->records, "Normal",
                                          &ConfigSongDataItem::typeSong);
  // Unlocked from the first level, so that the player can choose it.
  song->levelUnlock = 1;
  visit.Choose(song);
  ASSERT_TRUE(visit.Start());
  // Failing is enough: the invitation asks only that such a song was played.
  visit.Scene()->EndGame("user_failed");
  ASSERT_TRUE(visit.app.runUntil([&] { return visit.Popup() == "ChallengePromotePopup"; }));
  visit.app.run(0.5);
  ASSERT_TRUE(visit.app.tap("Join"));
  ASSERT_TRUE(visit.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  visit.app.run(1);
  EXPECT_EQ(visit.OpenTab(), MergeSceneType::BATTLE_MODE);
  // The invitation is counted once, when it was shown.
  EXPECT_EQ(preferences().GetInt("CHALLENGE_PROMOTE_SHOW_KEY"), 1);
}
