// Quests for a day, from the first visit to the diamonds.

#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "ads/house/house_plan.h"
#include "base/files/file_utilities.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "gameplay/scene/played_run.h"
#include "missions/daily/achivement_item.h"
#include "missions/daily/daily_quest_reporter.h"
#include "missions/daily/daily_quest_service.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "rewards/level/config_user_level.h"
#include "services/ad_mediation.h"
#include "session/run_result.h"
#include "shop/shop_popup.h"

namespace {

using enum DAILYQUEST_PARAM;
using DayQuest = DailyQuestStatus;

DailyQuestService& Quests() {
  return *DailyQuestService::Instance();
}
// Places count from 0, and a place beyond the day's quests throws. Quests must have been given
// before, since GetDailyQuest returns null while they are off.
const QuestElementModel& QuestOfDay(size_t place) {
  return Quests().GetDailyQuest()->quest_data.at(place);
}
PlayerDataService& QuestPlayer() {
  return *PlayerDataService::Instance();
}
// Thursday, 15 January 2026, is the day of these rows.
void GiveQuests(const std::string& rows) {
  const auto table = std::make_shared<ConfigDailyQuest>();
  // The first line of a table is taken as its header, so one is put in front. Rows that don't read
  // throw here, before a half-filled table could confuse a test.
  if (!table->AppendConfigFromData("a header\n" + rows)) throw std::runtime_error("the rows don't read");
  ConfigManager::Instance()->configDailyQuest = table;
  // Init comes after the table is in place, as it works from the table.
  Quests().Init();
}
// The columns used here are weekday, id, text, kind, target, way of counting, display, diamonds,
// experience and level. Thursday's two quests of level 1 stay locked until both of level 0 are
// finished. A song id may follow as one more column.
constexpr const char* kFourQuests =
    "THURSDAY\t1\tx\tFINISH_SONG\t1\tADD\tONE\t2\t10\t0\n"
    "THURSDAY\t2\tx\tSCORE\t300\tCOMPARE\tNUMBER\t3\t10\t0\n"
    "THURSDAY\t3\tx\tPLAY_STAR\t4\tADD\tNUMBER\t5\t10\t1\n"
    "THURSDAY\t4\tx\tPLAY_SONG_DIFFERENT\t2\tADD\tNUMBER\t5\t10\t1\n"
    "FRIDAY\t5\tx\tCOMBO\t20\tCOMPARE\tNUMBER\t5\t10\t0\n";

struct QuestDay {
  TestApp app;
  QuestDay() {
    // The date is set before the quests are given, so that they begin on a Thursday.
    SetNoon(15);
    GiveQuests(kFourQuests);
  }
  void SetNoon(int day, int year = 2026, int month = 1) { app.setDate(UtcTime::Of(year, month, day, 12)); }
};

// The song has nothing but an id, which is enough for reports. Crowns are left for the test to
// set.
RunResult PlayOf(int song, int stars, int score = 0) {
  RunResult run;
  run.song = std::make_shared<ConfigSongDataItem>();
  run.song->id = song;
  run.stars = stars, run.score = score;
  return run;
}

}  // namespace

// The target is 400 throughout. COMPARE keeps the best single report, so 300 and then 200 stay at
// 300. ADD sums up, 300 + 50 = 350, and leaves out the combo, which is another kind. An empty way
// adds too. GREATER_OR_EQUAL ignores a report below the target altogether, so 399 leaves 0.
TEST(DailyQuests, CountPlaysInTheirWay) {
  const struct {
    const char* way;
    std::vector<ReportQuestModel> reports;
    int value;
    DayQuest status;
  } cases[] = {
      {"COMPARE", {{SCORE, 300}, {SCORE, 200}}, 300, DayQuest::Running},
      {"compare", {{SCORE, 200}, {SCORE, 450}}, 450, DayQuest::Finished},
      {"ADD", {{SCORE, 300}, {COMBO, 99}, {SCORE, 50}}, 350, DayQuest::Running},
      {"", {{SCORE, 300}, {SCORE, 100}}, 400, DayQuest::Finished},
      {"GREATER_OR_EQUAL", {{SCORE, 399}}, 0, DayQuest::Running},
      {"GREATER_OR_EQUAL", {{SCORE, 400}}, 400, DayQuest::Finished},
  };
  for (const auto& [way, reports, value, status] : cases) {
    SCOPED_TRACE(way);
    TestApp app;
    app.setDate(UtcTime::Of(2026, 1, 15, 12));
    GiveQuests("THURSDAY\t1\tx\tSCORE\t400\t" + std::string(way) + "\tNUMBER\t2\t10\t0\n");
    // Each report goes in a list of its own, because just the first fitting one of a list counts.
    // With true, the limit of one finished quest per session doesn't apply.
    for (const ReportQuestModel& report : reports) Quests().ReportDailyQuest({report}, true);
    EXPECT_EQ(QuestOfDay(0).value, value);
    EXPECT_EQ(QuestOfDay(0).status, status);
  }
}

// The first fitting report of a list counts, and a session finishes one quest.
TEST(DailyQuests, OpenLevelAfterLevel) {
  QuestDay day;
  // The 0 comes first and is taken, so the 1 behind it has no effect.
  Quests().ReportDailyQuest({{FINISH_SONG, 0}, {FINISH_SONG, 1}}, true);
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Running);
  Quests().ReportDailyQuest({{FINISH_SONG, 1}}, false);
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Finished);
  Quests().ReportDailyQuest({{SCORE, 500}}, false);
  EXPECT_EQ(QuestOfDay(1).value, 0) << "in the next session";
  EXPECT_EQ(QuestOfDay(2).status, DayQuest::Lock);
  // Begins a new session. Before it, a score of 500 left the second quest at 0, as this session
  // had already finished one.
  GlobalService::Instance()->ResetDataForNewGame();
  Quests().ReportDailyQuest({{SCORE, 500}}, false);
  EXPECT_EQ(QuestOfDay(1).status, DayQuest::Finished);
  EXPECT_EQ(QuestOfDay(2).status, DayQuest::Running);
  EXPECT_EQ(QuestOfDay(3).status, DayQuest::Running);
  Quests().ReportDailyQuest({{PLAY_STAR, 4}}, true);
  Quests().ReportDailyQuest({{PLAY_SONG_DIFFERENT, 2}}, true);
  EXPECT_EQ(Quests().GetQuestStatus(), DayQuest::Finished);
  // With everything finished, the current quest is still the last one and not null.
  EXPECT_EQ(Quests().GetCurrentQuest()->id, 4);
}

TEST(DailyQuests, TakeWhatARunCameTo) {
  QuestDay day;
  // Two stars don't make a finished song; the run after it, with three, does.
  RunResult lost = PlayOf(1, 2, 900);
  Quests().ReportRun(lost);
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Running) << "not a whole round";
  Quests().ReportRun(PlayOf(1, 3));
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Finished);
  // The lost run still brings its score of 900, above the 300 wanted. That finishes the second
  // quest and opens the next level, which the rest of this test needs.
  Quests().ReportRun(lost);
  RunResult crowned = PlayOf(1, 3);
  // A crown counts as a star on top: 3 + 1 = 4, the target of the third quest.
  crowned.crowns = 1;
  Quests().ReportRun(crowned);
  EXPECT_EQ(QuestOfDay(2).status, DayQuest::Finished) << "four stars";
  for (const int song : {12, 12, 1}) Quests().ReportRun(PlayOf(song, 0));
  EXPECT_EQ(QuestOfDay(3).status, DayQuest::Finished);
  // The second run of song 12 isn't noted again. The list begins with 12, so the crowned run of
  // song 1, which finished the third quest, left no mark in the fourth.
  EXPECT_EQ(QuestOfDay(3).data, "12,1");
}

TEST(DailyQuests, ChangeWithTheDayAndOutliveARestart) {
  QuestDay day;
  Quests().ReportRun(PlayOf(1, 3));
  // The table is given again after each restart; the progress has to come from the saved profile.
  const auto restart = [&day] {
    day.app.restart();
    GiveQuests(kFourQuests);
  };
  restart();
  day.SetNoon(15);
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Finished);
  day.SetNoon(16);
  ASSERT_EQ(Quests().GetDailyQuest()->quest_data.size(), 1u);
  EXPECT_EQ(QuestOfDay(0).id, 5);

  // Both are Thursdays of their own.
  day.SetNoon(31, 2026, 12);
  Quests().ReportRun(PlayOf(1, 3));
  // A shared weekday doesn't make it the same day, so what was done on the Thursday in 2026 is not
  // carried over to this one.
  day.SetNoon(1, 2032);
  EXPECT_EQ(QuestOfDay(0).status, DayQuest::Running);

  // Saved quests that can't be read must not stop the game from starting; a new set for the day
  // takes their place.
  Profile().dailyQuest = "broken";
  QuestPlayer().ForceSave(true);
  restart();
  day.SetNoon(15);
  EXPECT_EQ(Quests().GetDailyQuest()->day_of_week, "THURSDAY");
}

// With songs as quests, days without the player don't count.
TEST(DailyQuests, CanFollowThePlayersOwnDays) {
  QuestDay day;
  ConfigManager::Instance()->configsFrb->globalConfig.enable_questsongs = true;
  // The player's first day is MONDAY, though the date is a Thursday. Four days later comes the
  // second visit, hence TUESDAY, and asking twice on one day doesn't move it on.
  EXPECT_EQ(Quests().GetDailyQuest()->day_of_week, "MONDAY");
  day.SetNoon(19);
  EXPECT_EQ(Quests().GetDailyQuest()->day_of_week, "TUESDAY");
  EXPECT_EQ(Quests().GetDailyQuest()->day_of_week, "TUESDAY");
}

TEST(DailyQuests, AreNotThereWhileTheyAreOff) {
  TestApp app;
  DailyQuestService::Begin();
  // A booked run arrives while no table is loaded. It must neither load one nor write quests into
  // the profile.
  MessageBus::AnnouceHighPriorityMessage(
      Message(MessageBusType::RunBooked, std::make_shared<const RunResult>(PlayOf(1, 3))));
  EXPECT_EQ(Quests().GetDailyQuest(), nullptr);
  EXPECT_EQ(Quests().GetCurrentQuest(), nullptr);
  EXPECT_FALSE(Quests().OnClaim(1));
  EXPECT_FALSE(ConfigManager::Instance()->configDailyQuest);
  EXPECT_TRUE(Profile().dailyQuest.IsNull());
}

namespace {

// A player at home in front of today's quests.
struct QuestsAtHome : PlayedRun {
  explicit QuestsAtHome(const std::string& rows = kFourQuests) {
    app.setDate(UtcTime::Of(2026, 1, 15, 12));
    GiveQuests(rows);
  }
  // Opens the quest list if no popup is there, and gives it a second to build its rows. With a
  // popup already open, that one is taken for the list. The row belongs to the popup, so the
  // reference mustn't be used after it is gone.
  AchivementItem& Row(int place) {
    if (!SV_Root::Instance()->HavePopup()) {
      Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyAchivement);
      app.run(1);
    }
    const auto rows = SV_Root::Instance()->top()->object().GetAllInChildren<AchivementItem>();
    return *rows.at(size_t(place));
  }
};

}  // namespace

TEST(DailyQuests, PayOnce) {
  QuestsAtHome home("THURSDAY\t1\tx\tFINISH_SONG\t1\tADD\tONE\t7\t160\t0\n");
  const auto gifts = std::make_shared<ConfigUserLevel>();
  // The first column is the level and the fifth its diamonds: 20, 30 and 40 for levels 2 to 4.
  gifts->AppendConfigFromData("a header\n2\t0\t0\t0\t20\t\t15\n3\t0\t0\t0\t30\t\t15\n4\t0\t0\t0\t40\t\t15\n");
  ConfigManager::Instance()->configUserLevel = gifts;
  Quests().ReportRun(PlayOf(1, 3));
  // Taken after the run is reported, so the difference is what the claim alone brings.
  const int before = QuestPlayer().GetRuby();
  AchivementItem& row = home.Row(0);
  row.ClaimQuest();
  // Claims at once and again after the payment. Both must be without effect: the total has the
  // quest's 7 diamonds and each level's gift a single time.
  row.ClaimQuest();
  home.app.run(1);
  row.ClaimQuest();
  EXPECT_EQ(Profile().Level(), 4);
  EXPECT_EQ(QuestPlayer().GetRuby(), before + 7 + 20 + 30 + 40);
  SV_Root::Instance()->Close();
  home.app.run(1);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "LevelUpVFXPopup");
}

TEST(DailyQuests, PayOnceAlsoAfterAKill) {
  for (const bool isSaved : {false, true}) {
    SCOPED_TRACE(isSaved);
    QuestsAtHome home;
    Quests().ReportRun(PlayOf(1, 3));
    const int diamonds = QuestPlayer().GetRuby();
    QuestPlayer().ForceSave(true);
    AchivementItem& row = home.Row(0);
    row.ClaimQuest();
    // Running for a second lets the claim be saved; without it, the kill comes first.
    if (isSaved) home.app.run(1);
    home.app.kill();
    home.app.setDate(UtcTime::Of(2026, 1, 15, 12));
    GiveQuests(kFourQuests);
    EXPECT_EQ(QuestPlayer().GetRuby(), diamonds + (isSaved ? 2 : 0));
    // Payment and claim are kept or lost together. Unsaved, the diamonds are gone and the quest
    // can be claimed again; saved, the 2 diamonds are there and a second claim is refused.
    EXPECT_EQ(Quests().OnClaim(1), !isSaved);
  }
}

TEST(DailyQuests, TakeOverTheFileOfOlderVersions) {
  QuestDay day;
  Quests().ReportRun(PlayOf(1, 3));
  Json& kept = Profile().dailyQuest;
  // Moves the progress out of the profile into the old file and leaves the profile empty, as a
  // player of an older version would have it.
  FileUtilities::SaveFile(FileUtilities::EncodeData(std::exchange(kept, {}).Dump()), "QuestService");
  QuestPlayer().ForceSave(true);
  // The first start reads the file and leaves it there. It goes once the game has run on for a
  // while, so at the second start the progress comes from the profile. A kill in between thus
  // loses nothing.
  for (const bool isThere : {true, false}) {
    day.app.step(2);
    day.app.kill();
    day.SetNoon(15);
    GiveQuests(kFourQuests);
    EXPECT_EQ(FileUtilities::IsFileExist("QuestService"), isThere);
    EXPECT_EQ(QuestOfDay(0).status, DayQuest::Finished);
  }
}

TEST(DailyQuests, LeadToASongForThem) {
  QuestsAtHome home;
  // The quest isn't finished yet, so the same button leads to a song instead of paying.
  home.Row(0).ClaimQuest();
  ASSERT_TRUE(home.Start());
  EXPECT_EQ(GlobalService::Instance()->playmode, GAME_PLAY_MODE::DAILY_QUEST);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
}

TEST(DailyQuests, TellDuringThePlayThatOneIsDone) {
  // A target of 20 is low enough to be reached in the middle of a song.
  QuestsAtHome home("THURSDAY\t1\tx\tSCORE\t20\tCOMPARE\tNUMBER\t7\t160\t0\n");
  home.Row(0).ClaimQuest();
  ASSERT_TRUE(home.Start());
  const DailyQuestReporter& reporter = *FindOfType<DailyQuestReporter>();
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(home.app.runUntil([&reporter] { return reporter.hasCompleted; }, 10));
  home.app.run(1);
  EXPECT_TRUE(reporter.questCompletedAnim->IsActiveInHierarchy());
}

// Who can't pay for a quest's song is led to the shop, and keeps all.
TEST(DailyQuests, SellTheirSongs) {
  QuestsAtHome home;
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  const auto sold =
      std::ranges::find_if(songs, [](const SongRow& song) { return song->Types_S() == SongTypes::RUBY; });
  ASSERT_NE(sold, songs.end());
  GiveQuests("THURSDAY\t1\tx\tPLAY_SONG_STAR\t3\tCOMPARE\tNUMBER\t7\t160\t0\t" + (*sold)->IdToString() +
             "\n");
  const int price = PriceOf(**sold).amount;
  // One diamond short: the claim opens the shop and takes nothing.
  Profile().SetRuby(price - 1);
  home.Row(0).ClaimQuest();
  home.app.run(1);
  EXPECT_TRUE(ShopPopup::Instance());
  EXPECT_EQ(QuestPlayer().GetRuby(), price - 1);
  SV_Root::Instance()->CloseAllPopup();
  home.app.run(1);

  // Now the diamonds match the price exactly, which is enough, and the purchase leaves 0.
  QuestPlayer().AddRuby(1);
  home.Row(0).ClaimQuest();
  EXPECT_TRUE(QuestPlayer().IsSongPurchased(sold->get()));
  EXPECT_EQ(QuestPlayer().GetRuby(), 0);
}

// Other screens offer the same song for a video.
TEST(DailyQuests, PlayASongForTheirOwnVideoOnly) {
  QuestsAtHome home;
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  const auto video = std::ranges::find_if(songs, [](const SongRow& song) { return song->UnlockWithVideo(); });
  ASSERT_NE(video, songs.end());
  GiveQuests("THURSDAY\t1\tx\tPLAY_SONG_STAR\t3\tCOMPARE\tNUMBER\t7\t160\t0\t" + (*video)->IdToString() +
             "\n");
  // The ad plan is set before Init, and the three seconds after it leave time for an ad to load.
  housePlan() = {.loadSeconds = 0.5f, .silent = true};
  AdsHelperV2::Instance()->Init();
  home.app.run(3);
  RewardedAd& network = adMediation()->Rewarded();
  // Plays the network's part by firing its callbacks in order. A video that is broken off is
  // closed without a reward. The result tells whether a quest's song has begun.
  const auto plays = [&](bool isSeen) {
    network.opened({});
    if (isSeen) network.rewarded({});
    network.closed({});
    home.app.run(1);
    return GlobalService::Instance()->playmode == GAME_PLAY_MODE::DAILY_QUEST;
  };
  AchivementItem& row = home.Row(0);
  row.ClaimQuest();
  EXPECT_FALSE(plays(false));
  // The quest's own video was broken off before, so its request must be forgotten by now.
  // Otherwise this video for the same song would start the quest.
  AdHelper::Instance()->UnlockSongsWithVideo((*video)->id, "elsewhere");
  EXPECT_FALSE(plays(true));
  row.ClaimQuest();
  EXPECT_TRUE(plays(true));
  EXPECT_EQ(AdHelper::Instance()->songIdToUnlock.first, 0) << "a card would begin it once more";
}

TEST(DailyQuests, ShipForEachDay) {
  PlayedRun game;
  // Loads the table that ships with the game, in place of rows written for a test.
  DailyQuestService::LoadTable();
  const ConfigDailyQuest& table = *ConfigManager::Instance()->configDailyQuest;
  for (int day = 0; day < 7; ++day)
    EXPECT_EQ(table.GetQuestsByDay(DailyQuestModel::GetDayGroupByIndex(day)).size(), 4u);
  for (const auto& row : table) {
    SCOPED_TRACE(row->id);
    EXPECT_TRUE(row->GetQuestType());
    EXPECT_NE(row->GetTypeShowUI(), TYPESHOWUI::NONE);
    // A text equal to its key is taken as missing from the localization.
    EXPECT_NE(Localization::Get(row->description), row->description);
    // Holds both ways: a PLAY_SONG_STAR quest must name a song that exists, and other kinds must
    // not name one.
    EXPECT_EQ(row->GetQuestType() == PLAY_SONG_STAR,
              ConfigManager::Instance()->configSongData()->GetSongDataItemById(
                  std::string_view(row->customData)) != nullptr);
  }
}
