/*
 * Gathers what the panel shows of logs and writes some dumps into the log. GMLogs listens to the
 * log from Begin on, keeps each line with its type, and turns the lines that pass the filter into
 * coloured, shortened entries. GMLogFiles reads and writes two text files through FileUtilities.
 * The Print functions and CheckAdsNetwork write their findings as log lines, so these come back
 * through the same listener once it has begun.
 */
#include "devtools/panel/gm_logs.h"

#include <sstream>

#include "ads/ads_v2.h"
#include "base/files/file_utilities.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/remote_config_manager.h"
#include "config/remote/secrets.h"
#include "engine/app/log_news.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/input/clipboard.h"
#include "playerdata/cloud/orv_passport.h"

namespace {

constexpr size_t kLongest = 1000;  // letters of an entry
constexpr const char* kAdFile = "irons_logs.txt";
constexpr const char* kLoadingFile = "loading_time_logs.txt";

LogType TypeOf(const engine::LogLine& line) {
  // An exception comes before the level: a line with both an exception and the level Error is an
  // Exception. Levels other than Error and Warning become Log.
  if (line.exception) return LogType::Exception;
  return line.level == engine::LogLevel::Error     ? LogType::Error
         : line.level == engine::LogLevel::Warning ? LogType::Warning
                                                   : LogType::Log;
}

// Opens a colour tag that TextOf closes at the end of the entry.
const char* ColourOf(LogType type) {
  switch (type) {
    case LogType::Error: return "<color=#FF4D7E>";
    case LogType::Warning: return "<color=#FFC857>";
    case LogType::Exception: return "<color=#9B6BFF>";
    default: return "<color=#F6F1E7>";
  }
}

struct LoadingLog {
  // Whether this run has already begun its loading file anew.
  bool isClear = false;
};

}  // namespace

GMLogs& gmLogs() {
  return PerRun<GMLogs>();
}

void GMLogs::Begin() {
  // A second listener would put each line into the list twice, so later calls do nothing. The
  // listener holds this object by pointer, which is why the object has to last as long as the log
  // news can call it.
  if (std::exchange(isBegun_, true)) return;
  LogNews().Add([this](const engine::LogLine& line) {
    listLog.push_back({line.text, line.place, TypeOf(line)});
  });
}

// Each filter but VERBOSE lets through exactly one type: WARNING shows no errors.
bool GMLogs::Passes(LogType type) const {
  switch (logInfo) {
    case LogInfoFilter::VERBOSE: return true;
    case LogInfoFilter::INFO: return type == LogType::Log;
    case LogInfoFilter::WARNING: return type == LogType::Warning;
    case LogInfoFilter::ERROR: return type == LogType::Error;
    case LogInfoFilter::EXCEPTION: return type == LogType::Exception;
  }
  // Reached if logInfo holds a number outside the enum, which a cast from int can give.
  return false;
}

std::string GMLogs::TextOf(const LogInfo& line) const {
  std::string text = ColourOf(line.logType) + line.logString + "\n";
  // Counted in whole letters rather than bytes, so that the cut can't split a UTF-8 sequence. The
  // end of a long text is kept, without its last line break: of 1200 letters, those at 200 to 1198
  // stay.
  if (const std::u32string letters = ToUtf32(text); letters.size() > kLongest) {
    text = ToUtf8(std::u32string_view(letters).substr(letters.size() - kLongest, kLongest - 1)) +
           "\n... (limit show)";
    text.insert(0, ColourOf(line.logType));  // it was cut off
  }
  // Added after the shortening, so that the place is shown whole however long the text is.
  if (isShowLogFull && !line.logTrace.empty()) text += "<= " + line.logTrace;
  return text + "</color>\n-------------------------";
}

std::vector<std::string> GMLogs::Entries() const {
  std::vector<std::string> shown;
  // Goes backwards from the newest line; testing i before lowering it keeps the unsigned index
  // from wrapping, also for an empty list. Lines that the filter drops don't count towards the
  // limit.
  for (size_t i = listLog.size(); i-- > 0 && int(shown.size()) <= limitLog;) {
    if (Passes(listLog[i].logType)) shown.push_back(TextOf(listLog[i]));
  }
  return shown;
}

// ---- Files

std::vector<std::string> GMLogFiles::ReadlogFileIrons() {
  std::istringstream lines(FileUtilities::LoadFile(kAdFile).value_or(""));
  std::vector<std::string> records;
  std::string record;
  for (std::string line; std::getline(lines, line);) {
    record += line + "\n";
    // An empty line ends a record. The exchange hands over the collected text and leaves an empty
    // string for the next one.
    if (line.empty()) records.push_back(std::exchange(record, ""));
  }
  std::ranges::reverse(records);
  return records;
}

std::string GMLogFiles::ReadlogFileLoadingStep() {
  std::string text = FileUtilities::LoadFile(kLoadingFile).value_or("");
  // With a line break at the end, whatever is appended begins on its own line.
  if (!text.empty() && text.back() != '\n') text += '\n';
  return text;
}

void GMLogFiles::AppendLogFileLoadingStep(const std::string& line) {
  // The exchange gives false just once a run: the first call writes the file with its line alone,
  // dropping what an earlier run left. Later calls read the file, add their line and write it all
  // back.
  std::string text = std::exchange(PerRun<LoadingLog>().isClear, true) ? ReadlogFileLoadingStep() : "";
  WriteFile(FileUtilities::GetWritablePath(kLoadingFile), text + line + "\n");
}

// ---- Dumps

namespace {
std::vector<std::string> GetFeatureConfigKeys(const Norq::GameConfig::FeatureConfig& features) {
  std::vector<std::string> keys;
  for (const Field* field : TypeInfo::Of<Norq::GameConfig::FeatureConfig>()->fields()) {
    // The field is reached through its description as an untyped pointer. The cast below holds
    // only while each described field of FeatureConfig is an AnyFeature.
    if (const void* feature = field->In(&features))
      keys.push_back(static_cast<const Norq::Gdk::FeatureFlag::AnyFeature*>(feature)->key());
  }
  return keys;
}
}  // namespace

void PrintRemoteConfig() {
  const std::vector<std::string> keys =
      GetFeatureConfigKeys(*Norq::GameConfig::GameConfigManager::Shared().FeatureConfig);
  // Can be null. Then each feature key is logged as null and the second section stays empty.
  const auto values = Norq::Gdk::FeatureFlag::RemoteConfigManager::Instance()->Values();
  LogV2::Log("[FeatureConfig]:: ======== [Begin] ========::");
  for (const std::string& key : keys) {
    const std::string* const value = values ? values->Find(key) : nullptr;
    value ? LogV2::Log(key + " => " + *value) : LogV2::LogWarning(key + ": null");
  }
  LogV2::Log("[FeatureConfig]:: ======== [End] ========::");
  LogV2::Log("[FirebaseRemoteConfig]:: ======== [Begin] ========::");
  if (values) {
    for (const auto& [key, value] : *values) {
      // The feature keys were already logged in the first section.
      if (std::ranges::count(keys, key)) continue;
      HideSecretsOf(value);
      LogV2::Log(key + " => " + (IsSecret(key) ? "***" : value));
    }
  }
  LogV2::Log("[FirebaseRemoteConfig]:: ======== [End] ========::");
}

void PrintORVID() {
  const auto* const passport = FindOfType<Orvane::OrvSDK::OrvPassport>();
  if (!passport || !passport->IsInitialized()) return LogV2::LogError("OrvPassportService not available");
  LogV2::Log("ORV_DEVICE_ID: " + passport->ORV_DEVICE_ID());
  LogV2::Log("ORV_ID: " + passport->ORV_ID());
  // The device id is also left in the clipboard, ready to be pasted.
  SetClipboard(passport->ORV_DEVICE_ID());
}

void CheckAdsNetwork() {
  const Ref<orv::AdsV2> ads = orv::AdsV2::Api();
  if (!ads || !ads->isInited()) return engine::LogInfo("ActiveAdsNetworks is empty!");
  const auto join = [](const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
    return text;
  };
  const orv::AdsV2Config& config = ads->GetAdsV2Config();
  engine::LogInfo("countryCode: " + Orvane::Utils::GeoLocationManager::Instance()->GetCountryCode() +
                  ", interQueue: " + join(config.interQueue) + ", rewardQueue: " + join(config.rewardQueue));
}
