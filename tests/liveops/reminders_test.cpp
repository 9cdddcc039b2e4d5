// Reminders: when they are due, and where the player meets them.

#include <gmock/gmock.h>

#include "actions/actions.h"
#include "base/preference_keys.h"
#include "base/time/time_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "game_content.h"
#include "liveops/notifications/firebase_message_service.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/local_push_remote_config.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/notifications/reminder_schedule.h"
#include "playerdata/database/sqlite_service.h"
#include "services/desktop_notices.h"

namespace {

// Stands in for the desktop and keeps each notice with its click, so a test can press it later.
// The list is held per run, so it starts empty after a restart.
struct PlayedDesktop : DesktopNotices {
  struct Shown {
    std::string text;
    std::function<void()> clicked;
  };
  static std::vector<Shown>& All() { return PerRun<std::vector<Shown>>(); }
  // If false, done is never called, and the game can't know whether the notice was seen.
  bool answers = true;
  void Show(const std::string&, const std::string& text, std::function<void(bool)> done,
            std::function<void()> clicked) override {
    All().push_back({text, clicked});
    if (answers) done(true);
  }
  void CloseAll() override {}
  void Step() override {}
};

// A player who wants to be reminded at 12:00; it is 11:00.
struct ReminderRun {
  ReminderRun() { Begin(true); }
  // The desktop has to be in its place before Init. Called again after a restart or kill, since
  // the new run needs a desktop too.
  void Begin(bool answers) {
    auto desktop = std::make_unique<PlayedDesktop>();
    desktop->answers = answers;
    desktopNotices() = std::move(desktop);
    NotificationsSettingHandler::Instance()->SetNotificationOn(true);
    LocalPushManager::Instance()->Init();
    LocalPushRemoteConfig::Instance();
    app.step();
  }
  void Remind() {
    LocalPushManager::Instance()->AddToPushList(1, "title", "Noon", LocalTime::Of(2026, 1, 15, 12), "", "");
  }
  // Jumps to the time, also backwards, and lets the game take one step to notice it.
  void GoTo(int hour, int minute = 0) {
    app.setDate(UtcTime::Of(2026, 1, 15, hour, minute));
    app.step();
  }
  static bool HasNote() { return ReminderSchedule::Instance().Missed().has_value(); }
  static size_t Shown() { return PlayedDesktop::All().size(); }
  TestApp app{{.date = UtcTime::Of(2026, 1, 15, 11)}};
};

std::vector<std::string> Times(OrvNotificationData campaign) {
  // Times in a campaign are then meant by the recipient's own clock: 19:00 written with +07:00
  // stays 19:00 here.
  campaign.isRecipientTimeZone = true;
  std::vector<std::string> times;
  for (const auto& one : GetFireTimesFromData(campaign, LocalTime::Of(2026, 1, 15, 11)))
    times.push_back(ToText(one.fireTime).substr(5, 8));
  return times;
}

}  // namespace

TEST(Reminders, ComeOnceWhileTheGameIsMinimised) {
  ReminderRun run;
  run.Remind();
  SetPaused(true);
  run.GoTo(11, 30);
  EXPECT_EQ(run.Shown(), 0u);
  run.GoTo(12, 30);
  run.GoTo(13);
  // Due at 12:00, shown at the step of 12:30, and not once more at 13:00.
  EXPECT_EQ(run.Shown(), 1u);
  run.app.kill();
  run.Begin(true);
  // It was shown before the game was killed, so it must not come back as a note.
  EXPECT_FALSE(run.HasNote());

  // Now the player is back at 11:30, before it is due. The game is open at noon, so there is
  // neither a notice nor a note.
  run.GoTo(11);
  run.Remind();
  SetPaused(true);
  run.GoTo(11, 30);
  SetPaused(false);
  run.GoTo(13);
  EXPECT_EQ(run.Shown() + run.HasNote(), 0u);
}

TEST(Reminders, LeaveChildrenAlone) {
  ReminderRun run;
  run.Remind();
  auto kids = std::make_shared<AbTestModel>();
  kids->abName = "AB_KID_MODE";
  kids->listData = {""};
  AbtestController::Instance()->listAllAbtestModel.push_back(kids);
  // Set before the pause, so children's mode already holds when the reminder falls due.
  preferences().SetInt(PreferenceKey::kIsKidMode, 1);
  SetPaused(true);
  run.GoTo(12, 1);
  EXPECT_EQ(run.Shown(), 0u);
}

TEST(Reminders, AreANoteWhereNobodyCouldShowThem) {
  ReminderRun run;
  run.Remind();
  // The game was closed at noon and nobody could show the reminder, so the next start has to tell
  // of it.
  run.app.restart();
  run.GoTo(13);
  run.Begin(true);
  EXPECT_TRUE(run.HasNote());
  ReminderSchedule::Instance().ForgetMissed();
  // A note that was put away must not return at a later start.
  run.app.restart();
  run.Begin(false);  // a desktop that never answers
  EXPECT_FALSE(run.HasNote());

  run.GoTo(11);
  run.Remind();
  // The desktop is handed the notice at noon but gives no answer, so it counts as missed and waits
  // as a note.
  SetPaused(true);
  run.GoTo(12);
  SetPaused(false);
  EXPECT_TRUE(run.HasNote());
}

TEST(Reminders, LeadIntoTheGame) {
  ReminderRun run;
  run.Remind();
  SetPaused(true);
  run.GoTo(12);
  // The click comes while the game is still paused; its action is carried out after the return,
  // and only once.
  PlayedDesktop::All().at(0).clicked();
  SetPaused(false);
  run.app.step();
  EXPECT_EQ(run.app.logged("OrvanePushAction OnOpenFromNotification"), 1);
}

TEST(Reminders, LetMessagesActOnlyOnceTheyAreOpened) {
  ReminderRun run;
  const auto hasActed = [] {
    return Orvane::ActionSystem::ActionSystemLogs::CurrentLogs().find("Receive action Data from pushNoti") !=
           std::string::npos;
  };
  CloudMessage message{.id = "1", .hasNotification = true, .title = "New", .body = "A song"};
  message.data["action_data"] = R"({"type": "Navigate", "param": {"path": "HOME"}})";
  SetPaused(true);
  FirebaseMessageService::Instance()->OnMessageReceived(message);
  ASSERT_EQ(run.Shown(), 1u);
  PlayedDesktop::All()[0].clicked();
  // Neither receiving nor clicking is enough: the action waits until the game is in front again
  // and has taken a step.
  EXPECT_FALSE(hasActed());
  SetPaused(false);
  run.app.step();
  EXPECT_TRUE(hasActed());
}

TEST(Reminders, SpeakThePresentLanguage) {
  ReminderRun run;
  // Columns are parted by tabs. The body of the reminder is the key "Hello", which is looked up
  // here.
  Localization::Load("KEY\tEnglish\tJapanese\nHello\tGood day\tKonnichiwa\n");
  for (const int hour : {12, 14}) {
    LocalPushManager::Instance()->AddToPushList(1, "", "Hello", LocalTime::Of(2026, 1, 15, hour), "", "");
    SetPaused(true);
    run.GoTo(hour);
    SetPaused(false);
    // Changes after the first reminder was shown and before the second is added, so each speaks
    // the language of its own time.
    Localization::SetLanguage("Japanese");
  }
  ASSERT_EQ(run.Shown(), 2u);
  EXPECT_EQ(PlayedDesktop::All()[0].text, "Good day");
  EXPECT_EQ(PlayedDesktop::All()[1].text, "Konnichiwa");
}

TEST(Reminders, FollowTheRulesOfTheirCampaign) {
  TestApp app;
  const struct {
    const char *type, *rule, *start, *end;
    size_t count;
    const char *first, *second;
  } campaigns[] = {
      {"recurring", "12h", "", "", 20, "01-15T11", "01-15T23"},
      {"recurring", "1d", "2025-01-01T18:00:00", "", 20, "01-15T18", "01-16T18"},
      {"recurring", "1s", "", "2027-01-01", 100, "01-15T11", "01-15T11"},
      {"recurring", "-1h", "", "2027-01-01", 0, "", ""},
      {"weekdays", "1,3,5/4", "", "2026-01-25T11:00:00", 4, "01-16T11", "01-19T11"},
      {"weekdays", "1,3,5/4", "2025-12-25T18:00:00", "2026-03-01", 3, "01-16T18", "01-19T18"},
      {"weekdays", "1,3,5/4", "2025-01-01T18:00:00", "2026-03-01", 0, "", ""},
      {"weekdays", "9/4", "", "", 0, "", ""},
      {"one_time", "2026-05-01T19:00:00+07:00", "", "", 1, "05-01T19", ""},
  };
  for (const auto& campaign : campaigns) {
    SCOPED_TRACE(std::string(campaign.rule) + " " + campaign.start);
    OrvNotificationData data;
    data.type = campaign.type, data.fireTimeStr = campaign.rule;
    data.startTimeStr = campaign.start, data.endTimeStr = campaign.end;
    const std::vector<std::string> times = Times(data);
    ASSERT_EQ(times.size(), campaign.count);
    if (campaign.count > 0) EXPECT_EQ(times[0], campaign.first);
    if (campaign.count > 1) EXPECT_EQ(times[1], campaign.second);
  }
}

TEST(Reminders, ShipWithWaysThatExist) {
  using namespace Orvane::ActionSystem;
  MakeGameContent();
  TestApp app;
  SetReachability(Reachability::None);
  GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  // Reads the configuration that really ships, so a campaign edited there is tested here as well.
  ReadJsonText(ReadFile(SourceAssetsFolder() + "/config/firebaseconfig.json").value(), config);
  LocalPushRemoteConfig& campaigns = *LocalPushRemoteConfig::Instance();
  campaigns.Initialize();
  app.run(0.5);
  EXPECT_EQ(campaigns.localPushDataList.size(), 2u) << "also for who has never had a network";
  for (const OrvNotificationData& data : campaigns.localPushDataList) {
    const std::unique_ptr<IAction> action = ActionSystem::GenerateAction(data.action_data);
    // Each campaign has to lead to a place in the game, and its path must pass the action's own
    // check.
    const auto* const way = dynamic_cast<ANavigate*>(action.get());
    EXPECT_TRUE(way && way->CheckParam()) << data.notification_id;
  }
}

TEST(Reminders, AskConditionsThatOnlyRead) {
  TestApp app;
  SQLiteService().ExecuteNonQuery("create table song_start(a); insert into song_start values(1)");
  // Either condition can hold a campaign back, and an empty one asks for nothing.
  const auto isMet = [](const char* begin, const char* end) {
    OrvNotificationData data;
    data.conditionBegin = begin, data.conditionEnd = end;
    return LocalPushRemoteConfig::IsReadyToSchedule(data);
  };
  EXPECT_TRUE(isMet("select count(*) from song_start", ""));
  // An end condition that finds no row also counts as not ready.
  EXPECT_FALSE(isMet("", "select a from song_start where a = 2"));
  EXPECT_FALSE(isMet("delete from song_start", ""));
  EXPECT_FALSE(isMet("", "delete from song_start"));
  // The same question as at first: its row is still there, so neither deletion was carried out.
  EXPECT_TRUE(isMet("select count(*) from song_start", ""));
}
