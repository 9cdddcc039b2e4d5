/*
 * Loads notification campaigns and turns them into single notifications whenever the game pauses.
 * Initialize fills localPushDataList from a test text or from downloads. OnPaused picks the
 * campaigns whose conditions hold, has GetFireTimesFromData work out their times, and registers
 * them after the entries of LocalPushManager. The conditions are checked at each pause, so
 * progress made since the last one counts. ReminderSchedule is told of the beginning and end of a
 * pause and is stepped during it.
 */
#include "liveops/notifications/local_push_remote_config.h"

#include "analytics/analytics_helper.h"
#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "liveops/cards/cs_config_downloader.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/notification_manager.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/notifications/reminder_schedule.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/who_plays.h"

using Orvane::Push::NotificationManager;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(LocalPushRemoteConfig) {}

namespace {

constexpr const char* kNextNumber = "PREF_CLONE_NOTIFICATION_ID";
// Campaign numbers count down from here, which keeps them clear of LocalPushManager::kTester, -1.
constexpr int kFirstNumber = -2;

std::vector<std::string> CampaignAddresses() {
  const auto& remote = ConfigManager::Instance()->configsFrb;
  // Without a remote config there are no addresses, so no campaigns are loaded.
  if (!remote) return {};
  const bool isInTestMode = preferences().GetInt("PREF_TEST_LOCAL_NOTIFICATION") == 1;
  return isInTestMode ? remote->LOCAL_NOTI_Test : remote->LOCAL_NOTI;
}

bool IsPassedTutorial() {
  const AnalyticsHelper& events = AnalyticsHelper::Instance();
  // Either count is enough. The first must be above 3, so 4 is the lowest that passes.
  return events.GetAccumulatedCount("song_result", 1) > 3 ||
         events.GetAccumulatedCount("event_tutorial_discover_button_shown", 1) > 1;
}

bool IsMatchedTimeToShow(const OrvNotificationData& campaign) {
  const WrittenDate end = campaign.endTime();
  // A campaign without an end never runs out.
  if (end.ticks == 0) return true;
  const TimeManager& clock = *TimeManager::Instance();
  // The end is compared by the clock it is written in. For an end at 18:00 with an offset of 7
  // hours, 10:00 UTC becomes 17:00, and the campaign still runs. With isRecipientTimeZone the
  // offset is ignored and the player's own clock must reach 18:00.
  const int64_t now = campaign.isRecipientTimeZone || end.zone == WrittenDate::Zone::None
                          ? clock.GameTime().ticks
                          : clock.UtcGameTime().ticks + end.offsetTicks;
  return now < end.ticks;
}

// None for what isn't one reading statement.
std::optional<int> AskCondition(const std::string& condition) {
  // Stays 0 if the query succeeds without the reader being called.
  int value = 0;
  const auto read = [&value](const SQLiteResult& result) { value = result.GetIntValueInRow(0, 0); };
  return SQLiteService().ExecuteReadOnlyQuery(condition, read) ? std::optional(value) : std::nullopt;
}
bool IsMatchedConditionToShow(const std::string& begin, const std::string& end) {
  // The first condition must give exactly 1 and the second exactly 0. A query that can't be run
  // gives none, which equals neither, so a broken condition holds the campaign back.
  if (!begin.empty() && AskCondition(begin) != 1) return false;
  return end.empty() || AskCondition(end) == 0;
}

// Tests for the instance first, so that a pause doesn't bring the service into being.
[[maybe_unused]] const bool remindsInPause = AddPausedStep([] {
  if (LocalPushRemoteConfig::IsInstanceValid()) ReminderSchedule::Instance().StepInPause();
});

}  // namespace

void LocalPushRemoteConfig::Initialize() {
  const std::string test = preferences().GetText("PREF_TEST_LOCAL_NOTI_CONFIG");
  // A stored test text takes the place of the downloads altogether.
  if (!test.empty()) return void(ParseConfigToList(test));
  // The download may finish after this object is gone; the answer is then false, as for a text
  // that can't be parsed.
  CSConfigDownloader::DownloadConfig(CampaignAddresses(), [self = Ref(this)](const std::string& text) {
    return self && self->ParseConfigToList(text);
  });
}

bool LocalPushRemoteConfig::ParseConfigToList(const std::string& config) {
  const Json::Parsed document = Json::Parse(config);
  // Each text holds one campaign as an object. Anything else, a list included, is refused before
  // an entry is added.
  if (!document || !document.value.IsObject())
    return LogError("[LocalPushRemoteConfig] ParseConfigToList error: " + document.error), false;
  ReadJson(document.value, localPushDataList.emplace_back());
  LogInfo("[LocalPushRemoteConfig] Added notification notification_id: " +
          localPushDataList.back().notification_id);
  return true;
}

bool LocalPushRemoteConfig::IsReadyToSchedule(const OrvNotificationData& campaign) {
  // The queries on the database come last, so they run only for campaigns that pass the cheaper
  // tests.
  return (!campaign.requirePassTutorial || IsPassedTutorial()) && IsMatchedTimeToShow(campaign) &&
         IsMatchedConditionToShow(campaign.conditionBegin, campaign.conditionEnd);
}

std::vector<OrvNotificationData> LocalPushRemoteConfig::GetTargetedPushes() const {
  std::vector<OrvNotificationData> all;
  for (const OrvNotificationData& campaign : localPushDataList) {
    if (!IsReadyToSchedule(campaign)) continue;
    // One campaign can give many notifications or none, and all end up in one list in the order of
    // the campaigns.
    std::vector<OrvNotificationData> planned =
        GetFireTimesFromData(campaign, TimeManager::Instance()->GameTime());
    std::ranges::move(planned, std::back_inserter(all));
  }
  return all;
}

int LocalPushRemoteConfig::GetCloneNotificationId() {
  // The first call after a reset returns -2 and stores -3 for the next.
  const int number = preferences().GetInt(kNextNumber, kFirstNumber);
  preferences().SetInt(kNextNumber, number - 1);  // saved as the pause begins
  return number;
}

void LocalPushRemoteConfig::OnPaused(bool paused) {
  LocalPushManager& own = *LocalPushManager::Instance();
  NotificationManager& manager = *NotificationManager::Instance();
  // Must come before GetTargetedPushes, which draws the numbers. Every pause thus begins at -2
  // again, and the numbers don't run ever lower.
  preferences().SetInt(kNextNumber, kFirstNumber);
  if (!paused) {
    ReminderSchedule::Instance().EndPause();
    // The game's own entries last for one pause; whatever should come in the next has to be added
    // again.
    return own.RemoveAllFromPushList();
  }
  manager.ClearAllShowingNotification();
  // Who hasn't asked for it is reminded of nothing, and no child of what is the grown-ups'.
  if (NotificationsSettingHandler::Instance()->IsNotificationOn() && whoPlays().IsGrownUp()) {
    own.ScheduleToPushList();
    matchedPushes = GetTargetedPushes();
    manager.RegisterAll(matchedPushes);
  }
  // Called even when nothing was registered above, so that each pause begun here is matched by the
  // EndPause on return.
  ReminderSchedule::Instance().BeginPause();
}

void LocalPushRemoteConfig::OnFrame() {
  ReminderSchedule::Instance().FollowOpened();
}
