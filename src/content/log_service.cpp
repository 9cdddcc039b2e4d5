/*
 * Turns events of the content client into named lists of parameters for the mobile analytics. The
 * SendEvent methods build such a list, which includes the event's name once more as "event_name",
 * and pass it to Log, some of them through LogSong or a name put together on the spot. Log puts a
 * timestamp in front, appends the facts about device and game, removes what IsSent refuses and
 * hands the rest to the sink. Between events the only state of the service is the flag that turns
 * analytics on or off, and both Log and the user property obey it.
 */
#include "content/log_service.h"

#include "content/playback.h"
#include "content/sdk_utils.h"
#include "content/trace.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "services/analytics_sinks.h"

namespace Music::QRD {
namespace {

// Names are measured in bytes, texts in UTF-16 units. Only a text over its limit is removed; a
// long name or a high count is logged and the event still goes out.
constexpr size_t kLongestName = 40, kLongestText = 100, kMostParams = 25;

// Of device and game, with every event.
const LogService::Params& Surroundings() {
  // The constructor does the gathering, so PerRun can create the list from the type alone. Log
  // receives a reference and copies the facts one by one into its own list.
  struct Made {
    LogService::Params params;
    Made() {
      const DeviceFacts& device = DeviceFacts::Get();
      const AppFacts& app = AppFacts::Get();
      // These names are taken: an event that brings a parameter called "platform", for example,
      // keeps its own value and causes an error line in Log.
      params = {{"qrd_version", QRDVersion::VERSION},
                {"qrd_version_meta", QRDVersion::META},
                {"honeycomb_lib_name", Activity::LibraryName},
                {"honeycomb_lib_version", Activity::LibraryVersion},
                {"device_model", device.device_model},
                {"device_name", device.device_name},
                {"device_unique_identifier", device.device_unique_identifier},
                {"operating_system", device.operating_system},
                {"build_guid", app.build_guid},
                {"genuine", app.genuine},
                {"identifier", app.identifier},
                {"is_editor", app.is_editor},
                {"platform", app.platform},
                {"system_language", app.system_language},
                {"locale", app.locale},
                {"unity_version", app.unity_version},
                {"app_version", app.app_version}};
    }
  };
  return PerRun<Made>().params;
}

// Whether the analytics take it; texts have limits.
bool IsSent(const Orvane::Utils::Param& param) {
  // The comma operator logs first and then yields false, which makes Log drop the parameter.
  if (param.name.empty()) return LogError("Event param is empty"), false;
  if (param.value.IsNone()) return LogError("Event value is null"), false;
  // A name that is too long is only reported; the parameter goes on to the check of its value.
  QRDDebug::ErrorIf(param.name.size() > kLongestName,
                    "FirebaseAnalytics the length of parameter name must be <= 40. Param: " + param.name +
                        ", length: " + std::to_string(param.name.size()));
  // Numbers and flags have no length to check and pass here.
  const std::string* const text = std::get_if<std::string>(&param.value);
  if (!text) return true;
  // A letter such as "é" counts as one unit though it takes two bytes in UTF-8, while most emoji
  // count as two.
  const size_t length = LengthUtf16(*text);
  QRDDebug::WarningIf(length > kLongestText,
                      "FirebaseAnalytics The length of value must be <= 100. Key: " + param.name +
                          ", value: " + *text + ", length of value: " + std::to_string(length));
  // A text of 100 units is kept and one of 101 is dropped. An empty text is dropped without a
  // message, so callers can pass "" for something they don't know and the parameter simply doesn't
  // arrive.
  return length > 0 && length <= kLongestText;
}

}  // namespace

// The list is taken by value because it is extended and filtered here, without touching the
// caller's.
void LogService::Log(const std::string& name, Params params) const {
  QRDDebug::Log("Send analytics log, event name : " + name);
  QRDDebug::ErrorIf(name.size() > kLongestName,
                    "FirebaseAnalytics the length of event name must be <= 40. Event name: " + name +
                        ", length: " + std::to_string(name.size()));
  // The time is that of the call, in UTC milliseconds, not that of the delivery.
  params.insert(params.begin(), {"device_ts", UnixMilliseconds(Time().UtcNow())});
  for (const auto& fact : Surroundings()) {
    // The event's own value wins over the fact of the same name. As params grows in this loop,
    // each fact is also compared with those added before it.
    const bool isThere =
        std::ranges::any_of(params, [&](const auto& param) { return param.name == fact.name; });
    if (isThere) LogError("The event " + name + " has a " + fact.name + " of its own");
    else params.push_back(fact);
  }
  // Leaving only here means that a long event name or a clash with a fact is reported even while
  // analytics is off. The checks in IsSent run only while it is on.
  if (!_enableFirebaseAnalytics) return;
  // Filtering after the facts have been added holds them to the same limits as the event's own
  // parameters.
  std::erase_if(params, [](const auto& param) { return !IsSent(param); });
  // The listing is put together only when it can be of use, since it costs a good deal of string
  // work for each event. It shows what is left after the filter.
  if (QRDDebug::IsDebuggable()) {
    std::string listing;
    for (const auto& param : params) listing += "    " + param.name + " = " + param.value.ToText() + ",\n";
    QRDDebug::Log("FirebaseAnalytics params count: " + std::to_string(params.size()) + ", params: {\n" +
                  listing + "}");
  }
  // The timestamp and the 17 facts make 18 if none is dropped, which leaves room for 7 parameters
  // of the event before this warns. Parameters already filtered out don't count.
  QRDDebug::WarningIf(
      params.size() > kMostParams,
      "FirebaseAnalytics parameter count must be <= 25, count: " + std::to_string(params.size()));
  analyticsSinks().mobile.logEvent(name, params);
}

void LogService::SetFireBaseProperty_UserOrvId(const std::string& id) const {
  // Log drops events silently while analytics is off, but a lost user property is worth a warning.
  if (!_enableFirebaseAnalytics) return QRDDebug::Warning("Please Enable Firebase Analytics");
  analyticsSinks().mobile.setUserProperty("orv_id", id);
}

void LogService::SendEvent_Init(const InitEvent& event) const {
  // An empty failure_reason is dropped in Log, so the parameter arrives only when there is
  // something to tell. The same goes for the other texts.
  Log("qrd_init", {{"event_name", "qrd_init"},
                   {"honeycomb_version", event.honeycomb_version},
                   {"endpoint_path", event.endpoint_path},
                   {"endpoint_hostname", event.endpoint_hostname},
                   {"game_id", event.game_id},
                   {"game_name", event.game_name},
                   {"product_code", event.product_code},
                   {"media_base_url", event.media_base_url},
                   {"cdn_provider", event.cdn_provider},
                   {"use_unity_downloader", event.use_unity_downloader},
                   {"failure_reason", event.failure_reason}});
}

void LogService::SendEvent_Search(const std::string& path, const std::string& host, const std::string& token,
                                  int resultCount, int resultPerPage, bool isCached) const {
  // The page index is fixed at 0. The empty endpoint_ip doesn't pass IsSent and so never reaches
  // the sink.
  Log("qrd_search", {{"event_name", "qrd_search"},
                     {"endpoint_path", path},
                     {"endpoint_hostname", host},
                     {"endpoint_ip", ""},
                     {"search_page_index", 0},
                     {"search_token", token},
                     {"result_count", resultCount},
                     {"result_per_page", resultPerPage},
                     {"result_cache_succeeded", isCached}});
}

void LogService::SendEvent_Download(const DataRequest_Download& download) const {
  // The fields go out as the caller filled them: duration and speed are not worked out from the
  // times and the size, so the caller has to keep them consistent.
  Log("qrd_download", {{"event_name", "qrd_download"},
                       {"data_type", download.data_type},
                       {"start_time", download.start_time},
                       {"end_time", download.end_time},
                       {"duration", download.duration},
                       {"ttfb", download.ttfb},
                       {"size", download.size},
                       {"speed", download.speed},
                       {"link", download.link},
                       {"hostname", download.hostname},
                       {"host_ip", download.host_ip},
                       {"cdn_name", download.cdn_name},
                       {"qrd_song_id", download.qrd_song_id},
                       {"failure_reason", download.failure_reason}});
}

// ---- The files of songs

void LogService::SendEvent_DownloadContent_Start(const std::string& fileType, const std::string& songId,
                                                 const std::string& songName, const std::string& cdn) const {
  // Start, success and fail share the keys file_type, song_id, song_name and download_CDN, by
  // which the events of one download can be matched. Renaming one of them in a single event breaks
  // that match.
  Log("qrd_download_content_start", {{"event_name", "qrd_download_content_start"},
                                     {"file_type", fileType},
                                     {"song_id", songId},
                                     {"song_name", songName},
                                     {"download_CDN", cdn}});
}
void LogService::SendEvent_DownloadContent_Success(const std::string& fileType, const std::string& songId,
                                                   const std::string& songName, const std::string& cdn,
                                                   int64_t milliseconds, int retries, int64_t bytes) const {
  // The speed is derived from the same bytes and milliseconds that are sent beside it, and goes
  // out as text with its unit.
  Log("qrd_download_content_success", {{"event_name", "qrd_download_content_success"},
                                       {"file_type", fileType},
                                       {"complete_time", milliseconds},
                                       {"retry_time", retries},
                                       {"song_id", songId},
                                       {"song_name", songName},
                                       {"download_CDN", cdn},
                                       {"file_size", bytes},
                                       {"download_speed", SpeedText(bytes, milliseconds)}});
}
void LogService::SendEvent_DownloadContent_Fail(const std::string& fileType, const std::string& songId,
                                                const std::string& songName, const std::string& cdn,
                                                const std::string& reason) const {
  Log("qrd_download_content_fail", {{"event_name", "qrd_download_content_fail"},
                                    {"file_type", fileType},
                                    {"reason", reason},
                                    {"song_id", songId},
                                    {"song_name", songName},
                                    {"download_CDN", cdn}});
}
void LogService::SendEvent_GetSongContent_Condition(const std::string& fileType, const std::string& songId,
                                                    const std::string& cdn,
                                                    const std::string& condition) const {
  // The caller gives no song name here, and the empty one is removed in Log; the same holds for
  // the result event below.
  Log("qrd_get_content_condition", {{"event_name", "qrd_get_content_condition"},
                                    {"file_type", fileType},
                                    {"song_id", songId},
                                    {"song_name", ""},
                                    {"download_CDN", cdn},
                                    {"download_condition", condition}});
}
void LogService::SendEvent_GetSongContent_Result(const std::string& fileType, const std::string& songId,
                                                 const std::string& cdn, const std::string& result) const {
  Log("qrd_get_content_result", {{"event_name", "qrd_get_content_result"},
                                 {"file_type", fileType},
                                 {"song_id", songId},
                                 {"song_name", ""},
                                 {"download_CDN", cdn},
                                 {"result", result}});
}

std::string LogService::SpeedText(int64_t bytes, int64_t milliseconds) {
  // Times under 1 ms, negative ones included, give a speed of 0 and avoid a division by zero.
  // 512000 bytes in 2000 ms are 500 KB in 2 seconds, so 250 KB per second. The conversion to
  // double comes before the division, or fractions would be lost.
  const double perSecond = milliseconds < 1 ? 0 : double(bytes) / 1024 / (double(milliseconds) / 1000);
  return ToText(perSecond, 2) + "KB/s";
}

// ---- Songs and listening

void LogService::LogSong(const char* name, const std::string& songId, int level, const std::string& unlock,
                         std::optional<int> playtime) const {
  // The "[]" is ordinary text of two characters and passes the filter, while the empty play_type
  // and song_name are removed there.
  Params params{{"content_id", "[]"}, {"event_name", name}, {"level", level}, {"play_type", ""}};
  // Testing the optional, not the number, lets a playtime of 0 through as a real value.
  if (playtime) params.push_back({"playtime", *playtime});
  params.push_back({"song_id", songId});
  params.push_back({"song_name", ""});
  params.push_back({"unlock", unlock});
  Log(name, std::move(params));
}
void LogService::SendEventSongRequest(const std::string& songId) const {
  Log("qrd_song_request", {{"event_name", "qrd_song_request"}, {"song_id", songId}, {"song_name", ""}});
}
void LogService::SendEventSongStart(const std::string& songId, int level, const std::string& unlock) const {
  LogSong("qrd_song_start", songId, level, unlock);
}
void LogService::SendEventSongEnd(const std::string& songId, int level, const std::string& unlock) const {
  LogSong("qrd_song_end", songId, level, unlock);
}
void LogService::SendEventSongFail(const std::string& songId, int level, const std::string& unlock) const {
  LogSong("qrd_song_fail", songId, level, unlock);
}
void LogService::SendEventSongResult(const std::string& songId, int level, const std::string& unlock,
                                     int playtime) const {
  // Of the callers of LogSong, this is the one that passes a playtime.
  LogSong("qrd_song_result", songId, level, unlock, playtime);
}

void LogService::SendEvent_Session(const Playback::Session& session, std::string_view what,
                                   Params::value_type why) const {
  // The prefix has 25 characters, so `what` may have up to 15 before Log reports the name as too
  // long; "threshold_hit" makes 38.
  const std::string name = "content_playback_session_" + std::string(what);
  // `why` is a complete parameter with a name of its own, so each kind of session event can bring
  // a different key. That name must differ from the others in this list, as Log compares only
  // against the device and game facts.
  Log(name, {{"playback_session_GUID", session.Guid()},
             {"qrd_song_id", session.QrdId()},
             {"content_URL", session.ContentUrl()},
             {"playback_position", session.PlaybackPosition()},
             {"playback_start_offset", session.PlaybackOffset()},
             {"event_name", name},
             std::move(why)});
}

}  // namespace Music::QRD
