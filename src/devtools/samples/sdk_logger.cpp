/*
 * Turns what a phone service says of itself into one log line, with the built-in version in front
 * for the services it knows. Reports come from analytics through a hook set at the start, or from
 * the component's own first frame. ShowLog looks the name up, ShowSDKLog makes one text of the
 * lines, and a routine holds that text until a LogReporter stands among the services.
 */
#include "devtools/samples/sdk_logger.h"

#include "analytics/analytics_questions.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "navigation/service_holder.h"

DESCRIBE(LogReporter) {}
DESCRIBE(NORQ::SDKLogger) {}

namespace NORQ {
namespace {

// The logger is looked up at the time of the call, so a report made while there is none is
// dropped.
[[maybe_unused]] const bool tellsOfServices = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAnalytics().showServiceLog = [](const std::string& service, const SDKLogger::Lines& lines) {
    if (SDKLogger* const logger = Orvane::Singleton::Service<SDKLogger>()) logger->ShowLog(service, lines);
  };
});

struct LoggedSdk {
  std::vector<std::string_view> names;  // under which callers know it
  const char* shown;
  std::string Norq::SDKInfoSO::*version;
};
// Names must match exactly. Null means an unknown service, which is logged under the name it came
// with and without a version.
const LoggedSdk* FindSdk(std::string_view name) {
  using Info = Norq::SDKInfoSO;
  static const LoggedSdk kAll[] = {
      {{"Firebase", "FirebaseSDK"}, "FirebaseSDK", &Info::FirebaseSDKVersion},
      {{"MaxSDK"}, "MaxSDK", &Info::MaxSDKVersion},
      {{"IronSource", "IronSourceSDK"}, "IronSourceSDK", &Info::IronSourceSDKVersion},
      {{"AdQuality", "Ad Quality", "AdQualitySDK", "Ad Quality SDK"},
       "AdQuality",
       &Info::AdQualitySDKVersion}};
  const auto found = std::ranges::find_if(
      kAll, [&](const LoggedSdk& sdk) { return std::ranges::find(sdk.names, name) != sdk.names.end(); });
  return found == std::end(kAll) ? nullptr : found;
}

std::string VersionLine(std::string Norq::SDKInfoSO::*version) {
  const auto info = Orvane::Singleton::GameConfigManager()->SDKInfoSO;
  return "Version: " + (info ? (*info).*version : "");
}

}  // namespace

// AndroidAPI isn't in the table of FindSdk, so its version line is handed in here.
void SDKLogger::OnFirstFrame() {
  ShowLog("AndroidAPI", {VersionLine(&Norq::SDKInfoSO::AndroidAPI)});
}

void SDKLogger::ShowLog(const std::string& sdkName, Lines description) {
  const LoggedSdk* const sdk = FindSdk(sdkName);
  if (sdk) description.insert(description.begin(), VersionLine(sdk->version));
  ShowSDKLog(sdk ? sdk->shown : sdkName, description);
}

void SDKLogger::ShowSDKLog(const std::string& sdkName, const Lines& description) {
  // A list as JSON writes it, without the lines of its brackets.
  std::string list = WriteJson(description).Dump(2);
  // Two characters go at either end, a bracket and its line break: what is left of {"a"} is the
  // indented "a". An empty list has no such lines and stays as it is written.
  if (!description.empty()) list = list.substr(2, list.size() - 4);
  ShowLog("SDK Init: " + sdkName + " - " + list);
}

void SDKLogger::ShowLog(std::string message) {
  StartRoutine(ShowLogCR(std::move(message)));
}

Routine SDKLogger::ShowLogCR(std::string message) {
  const auto isViewerThere = [] { return Orvane::Singleton::Service<LogReporter>() != nullptr; };
  co_await Until(isViewerThere);
  LogInfo(message);
}

}  // namespace NORQ
