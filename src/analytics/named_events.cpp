/*
 * Turns calls about screens, loading, ads, quests, search and battles into events with parameters,
 * and hands them to AnalyticsHelper. Send passes an event straight on, SendCounted uses the
 * helper's accumulating call, and SendMiscounted reads and stores the count itself. What has to
 * last between calls is in Kept, one for each run: the loading id, the place of the last login
 * click and the time mark of the battle steps. Some methods therefore depend on order: a failed
 * login is reported only after a click, and a battle step is timed from the step before.
 */
#include "analytics/named_events.h"

#include <malloc.h>

#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "analytics/event_pairs.h"
#include "analytics/playback_session.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/game_play_mode.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::NamedEvents;

// EnumName puts these texts into the events, so changing one changes what is reported, even if the
// enum stays the same.
DESCRIBE_ENUM(NamedEvents::FeatureScreen) {
  value("play", NamedEvents::FeatureScreen::play);
  value("search", NamedEvents::FeatureScreen::search);
}
DESCRIBE_ENUM(NamedEvents::LoadingType) {
  value("song_select_loading", NamedEvents::LoadingType::song_select_loading);
  value("initial_loading", NamedEvents::LoadingType::initial_loading);
}
DESCRIBE_ENUM(NamedEvents::SearchFinishAction) {
  using enum NamedEvents::SearchFinishAction;
  value("close_search_bar_or_navigate_away", close_search_bar_or_navigate_away);
  value("clear_search_bar", clear_search_bar);
  value("interact_with_search_result", interact_with_search_result);
}

namespace Orvane::Utils {
namespace {

using Text = std::string;

// Nothing here is written to the preferences, so a new run starts without an id, a location or a
// mark.
struct Kept {
  Text loadingId;      // of the song that loads
  Text loginLocation;  // where the player last wanted to sign in
  double mark = 0;     // the last step on the way to a battle
};
Kept& kept() {
  return PerRun<Kept>();
}

}  // namespace

void NamedEvents::Send(const Text& event, Params params) {
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, std::move(params));
}
void NamedEvents::SendCounted(const Text& event, Params params) {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
}
// The number read is sent, and one more is stored for the next event: if the helper gives 4, this
// event carries 4 and the next one 5.
void NamedEvents::SendMiscounted(const Text& event, Params params) {
  AnalyticsHelper& facade = AnalyticsHelper::Instance();
  const int count = facade.GetAccumulatedCount(event, 1);
  params.push_back({"accummulated_count", count});
  Send(event, std::move(params));
  facade.SetAccummulatedCount(event, count + 1);
}

// ---- Screens

void NamedEvents::LogOpenScene(const Text& name) {
  Send("Open scene", {{"scene Name", name}});
  // These are bytes of the C library's heap: arena is what it holds outside of mmap, uordblks the
  // part in use and fordblks the part that is free.
  const auto memory = mallinfo2();
  const std::pair<const char*, Text> kKeys[] = {{"current_screen", name},
                                                {"reserved_memory", std::to_string(memory.arena)},
                                                {"allocated_memory", std::to_string(memory.uordblks)},
                                                {"unused_reserved_memory", std::to_string(memory.fordblks)},
                                                {"playing_time", ToText(Time().RealTime(), 0)}};
  // A crash report shows the values from when the scene opened, not from the crash itself, as they
  // aren't refreshed until the next scene.
  for (const auto& [key, value] : kKeys) AnalyticsHelper::Instance().SetCrashlyticsKey(key, value);
}
void NamedEvents::LogTutorialPopupShown(FeatureScreen feature) {
  SendCounted("tutorial_popup_shown", {{"feature", EnumName(feature)}});
}
void NamedEvents::LogTutorialButtonClick(FeatureScreen feature) {
  SendCounted("tutorial_button_click", {{"feature", EnumName(feature)}});
}
void NamedEvents::LogTutorialExitClick(FeatureScreen feature) {
  SendCounted("tutorial_exit_click", {{"feature", EnumName(feature)}});
}

// ---- Loading

void NamedEvents::LogLoadingResult(LoadingType type, const Text& songId, const Text& songName, double seconds,
                                   const Text& result, const Text& errorId) {
  constexpr const char* kHadFirst = "is_fired_FN_loading_result";
  // Indexed by the number of the Reachability value, so the order has to follow that enum, and a
  // new value there needs an entry here.
  constexpr const char* kNetworks[] = {"Offline", "DataNetwork", "Wifi"};
  // Both loading types share this flag, so whichever result comes first takes the "FN_" name, and
  // later ones, in later runs too, take the plain name.
  const bool isFirst = preferences().GetInt(kHadFirst) == 0;
  preferences().SetInt(kHadFirst, 1);
  ParamValue databaseSize;
  // Whole kilobytes, rounded down: 1535 bytes are sent as 1, and a file whose size can't be read
  // as 0. For a song the value stays blank.
  if (type == LoadingType::initial_loading)
    databaseSize = FileSize(SQLiteService::DatabasePath()).value_or(0) / 1024;
  Send(isFirst ? "FN_loading_result" : "loading_result",
       {{"loading_type", EnumName(type)},
        {"song_id", songId},
        {"song_name", songName},
        {"time", seconds},
        {"internet_status", kNetworks[size_t(NetworkReachability())]},
        {"result", result},
        {"error_id", IfAny(errorId)},
        {"loading_session_id", IfAny(kept().loadingId)},
        {"sqlite_size_kb", databaseSize}});
}

void NamedEvents::LogGameSessionLoadingEvent(const Text& name, Params params) {
  // The first event of a loading makes the id. LogLoadingResult only reads it, so a result with no
  // such event before it goes out without one.
  if (kept().loadingId.empty()) kept().loadingId = NewGuid();
  params.push_back({"loading_session_id", kept().loadingId});
  Send(name, std::move(params));
}
void NamedEvents::ResetGameSessionLoadingEvent() {
  // Call this after LogLoadingResult, or the result loses the id that ties it to the events of its
  // loading.
  kept().loadingId.clear();
}

void NamedEvents::LogSongListOTACheck(bool isChanged) {
  Send("check_songlist_ota", {{"check", isChanged ? "1" : "0"}, Connection()});
}
void NamedEvents::LogSongListOTALoadStart(const Text& url) {
  Send("songlist_ota_load_start", {{"url", url}, Connection()});
}
void NamedEvents::LogSongListOTALoadSuccess(const Text& url, double seconds) {
  Send("songlist_ota_load_end", {{"url", url}, {"duration", seconds}, Connection()});
}
void NamedEvents::LogAlbumOTACheck(bool isChanged) {
  Send("check_album_ota", {{"check", isChanged ? "1" : "0"}, Connection()});
}
void NamedEvents::LogAlbumOTALoadStart(const Text& url) {
  Send("album_ota_load_start", {{"url", url}, Connection()});
}
void NamedEvents::LogAlbumOTALoadSuccess(const Text& url, double seconds) {
  Send("album_ota_load_end", {{"url", url}, {"duration", seconds}, Connection()});
}

// ---- The device

namespace {
// Shared by connecting and disconnecting, so that both events describe a device with the same
// keys.
Params ParamsOf(const AudioDeviceInfo& device) {
  return {{"type", ToEventString(device.deviceType)},
          {"name", device.deviceName},
          {"raw_type", device.deviceRawType}};
}
}  // namespace

void NamedEvents::LogAudioDeviceConnect(const AudioDeviceInfo* device) {
  // A null device is allowed and sends nothing.
  if (device) SendCounted("extaudio_connect", ParamsOf(*device));
}
void NamedEvents::LogAudioDeviceDisconnect(const AudioDeviceInfo* device) {
  if (device) SendCounted("extaudio_disconnect", ParamsOf(*device));
}
Text NamedEvents::GetAudioDeviceInfo() {
  const std::optional<AudioDeviceInfo> device = analyticsContext().soundDevice();
  // Keeps the form of type, dot and name, so that readers can treat it like a known device.
  if (!device) return "unknown.Unknown";
  return Text(ToEventString(device->deviceType)) + "." + device->deviceName;
}

// ---- Advertisements

void NamedEvents::NativeAds_Request(const Text& event, const Text& placement) {
  // Stays blank outside of "action_phase". In that placement a missing session gives empty text
  // instead, so the two cases differ in the report.
  ParamValue play;
  if (placement == "action_phase") {
    const std::shared_ptr<Session> session = analyticsContext().session();
    play = session ? session->GUID() : "";
  }
  Send(event, {{"location", placement}, {"song_session_id", play}});
}

// ---- Rewards, missions, levels

void NamedEvents::LogRewardSongShown(const Text& progress, const Text& rewardSong) {
  Params params{{"progress", progress}};
  // With this test on, the event carries just the progress and the count.
  if (!ABTestManager::Instance()->IsABISAdsRewardSong4Enabled()) {
    const SongRow song = analyticsContext().song();
    // With no current song the pair is still sent, with a blank value.
    params.push_back({"song_name", song ? AskedByProfile().song(*song).name : ParamValue()});
    params.push_back({"reward_song_name", rewardSong});
  }
  SendCounted("is_reward_song_shown", std::move(params));
}
void NamedEvents::LogQuestCompleted(int id) {
  // The cycle is counted from 0 and the pack from 1, so cycle 0 is reported as pack 1.
  SendMiscounted("quest_completed", {{"quest_id", id},
                                     {"reward_pack_no", Profile().questCycle + 1},
                                     {"quest_completed_no", analyticsContext().completeMissions()}});
}

// ---- Search

void NamedEvents::LogSongRequest(const Text& song, const Text& artist) {
  Send("request_submit", {{"song_name", IfAny(song)}, {"request_artist", IfAny(artist)}});
}
void NamedEvents::LogSongSearch(const Text& keyword, SearchFinishAction action, int count,
                                const Params& names, const Params& ids) {
  // Trimming serves only this test: blanks alone send and store nothing, while " love " is stored
  // and sent with its spaces.
  if (Trim(keyword).empty()) return;
  preferences().SetText("song_search_last_keyword", keyword);
  Params params{{"action_after_search", EnumName(action)},
                {"search_keywords", keyword},
                {"number_of_results", count},
                Connection(),
                {"mode", ABTestManager::Instance()->IsInKidMode() ? "kid" : "normal"}};
  // The ids go in before the names, though the parameters are declared the other way round.
  params.insert(params.end(), ids.begin(), ids.end());
  params.insert(params.end(), names.begin(), names.end());
  Send("song_search", std::move(params));
}

// ---- Other players

void NamedEvents::LogFBLoginClick(const Text& location) {
  // An empty location returns before the store, so the place of an earlier click stays for
  // LogFBLoginFailed.
  if (location.empty()) return;
  kept().loginLocation = location;
  SendCounted("fb_login_click", {{"location", location}});
}
void NamedEvents::LogFBLoginFailed() {
  // The location isn't cleared afterwards, so a second failure is reported with the same place.
  if (kept().loginLocation.empty()) return;
  SendCounted("login_fail_popup_show", {{"location", kept().loginLocation}});
}
void NamedEvents::LogEventChallenge(GAME_PLAY_MODE mode) {
  // Any mode but CHALLENGE_BEGINNER counts as skilled, so callers should come here only for
  // challenges.
  Send(mode == GAME_PLAY_MODE::CHALLENGE_BEGINNER ? "Challenge beginer" : "Challenge skilled");
}

void NamedEvents::LogBattlePlayerInfo(int level, int songId) {
  constexpr const char* kEvent = "MP Room Range Song";
  // Sends how many levels the player is short of the song: unlocked at 12, level 9 gives 3, and
  // level 15 gives 0, not -3. A song that isn't found sends nothing.
  if (const SongRow song = AskedByProfile().findSong(std::to_string(songId)))
    Send(kEvent, {{kEvent, std::max(0, AskedByProfile().song(*song).levelUnlock - level)}});
}
void NamedEvents::LogBattleModeFinish(bool won) {
  // Each battle sends the common event first and then its outcome, so finishes can be counted
  // without adding wins and losses.
  Send("Battle Mode finish");
  Send(won ? "Battle Mode Win" : "Battle Mode Lose");
  AnalyticsHelper::Instance().LogAFAnalyticNotDic("Battle_Mode_Finish");
}

namespace {
// Raised to one of a few.
Params SecondsSinceMark() {
  // The ranges have to rise, since the first one that covers the time wins: 12 seconds become 15.
  // Anything over 50 becomes 60, even 300 seconds.
  constexpr int kRanges[] = {3, 5, 10, 15, 20, 30, 40, 50}, kLonger = 60;
  // Reads the old mark and sets the new one in one go, so each call starts the next stretch. The
  // mark begins at 0, so the first step of a run is timed from the clock's zero.
  const double now = Time().RealTime(), passed = now - std::exchange(kept().mark, now);
  for (const int range : kRanges) {
    if (HasCome(passed, range)) return {{"Time_Range", range}};
  }
  return {{"Time_Range", kLonger}};
}
}  // namespace

// A step that is left out isn't noticed: the next one then covers both stretches of time.
void NamedEvents::LogTimeBeginToMovetoGP() {
  Send("MP Step1  Begin To Moveto", SecondsSinceMark());
}
void NamedEvents::LogTimeMoveToGPToReadySong() {
  Send("MP Step2 Moveto To ReadySong", SecondsSinceMark());
}
void NamedEvents::LogTimeReadySongToBattleReady() {
  Send("MP Step3 ReadySong To BattleStart", SecondsSinceMark());
}

}  // namespace Orvane::Utils

// ---- From afar

void ReportLogService::LogException(const std::string& text) {
  AnalyticsHelper::Instance().LogNormalAnalytic("LogException", "Message", text);
}

namespace {
void SendOfPopup(const char* event, const std::string& id, const Orvane::Utils::Param& more = {}) {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, {{"id", id}, more});
}
}  // namespace

void CommunicationEventTracking::LogNotificationOpen(const Text& id, const Text& action) {
  // A notification with a blank id is dropped here, while the popup methods below send their id as
  // it is.
  if (!Trim(id).empty()) SendOfPopup("ln_open", id, {"action", action});
}
void CommunicationEventTracking::LogIngamePopupReady(const Text& id) {
  SendOfPopup("igpopup_ready", id);
}
void CommunicationEventTracking::LogIngamePopupImpression(const Text& id, const Text& location) {
  SendOfPopup("igpopup_imp", id, {"location", location});
}
void CommunicationEventTracking::LogIngamePopupClick(const Text& id, const Text& action) {
  SendOfPopup("igpopup_click", id, {"action", action});
}
void CommunicationEventTracking::LogIngamePopupClose(const Text& id) {
  SendOfPopup("igpopup_close", id);
}
