/*
 * Carries each event through a fixed order: ids are added, queries cut and the log line written,
 * then it goes to the mobile analytics, the attribution service, the local table and the
 * listeners. Tell decides for each service whether a call is made, kept in that service's waiting
 * list or dropped. The lists are emptied by the next call once the service is ready, or by the
 * frame step at the end. Everything shares the lists and switches without locks, which is why it
 * belongs to the main thread.
 */
#include "analytics/dispatch.h"

#include <deque>

#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "base/sdk/orv_sdk_service.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/database/sqlite_tables.h"

namespace {

bool Has(const Params& params, std::string_view name) {
  return std::any_of(params.begin(), params.end(), [&](const auto& param) { return param.name == name; });
}

void AddIds(Params& params) {
  // A caller's own id is left alone. Else the stored one is used, and the system's while none is
  // stored; a missing player id is simply left out.
  if (!Has(params, "orv_device_id")) {
    std::string id = preferences().GetText(PreferenceKey::kDeviceId);
    if (id.empty()) id = Orvane::OrvSDK::SystemHelper::deviceUniqueID();
    params.push_back({"orv_device_id", std::move(id)});
  }
  if (Has(params, "orv_id")) return;
  if (std::string id = preferences().GetText(PreferenceKey::kPlayerId); !id.empty())
    params.push_back({"orv_id", std::move(id)});
}

// What follows the "?" of an address may hold a key.
void CutQueries(Params& params) {
  for (auto& [name, value] : params) {
    if (name != "url" && name != "content_URL" && name != "Message" && name != "info") continue;
    // Values that aren't texts can't hold an address and are passed over.
    std::string* const text = std::get_if<std::string>(&value);
    if (!text) continue;
    for (size_t at = text->find("://"); at != text->npos; at = text->find("://", at + 3)) {
      // An address ends at the first blank, quote or angle bracket, or with the text. A question
      // mark beyond that end belongs to the text around it and stays. The search then goes on, as
      // one text may hold several addresses.
      const size_t end = std::min(text->find_first_of(" \t\r\n\"'<>", at), text->size());
      const size_t query = text->find('?', at);
      if (query < end) text->erase(query, end - query);
    }
  }
}

void WriteLine(const std::string& event, const Params& params) {
  // Answers are personal.
  if (event.find("survey") != event.npos) return LogV2::Log(LogV2Type::EVENT_ANALYTICS, event);
  std::string line = event;
  for (const auto& [name, value] : params) line.append(" ").append(name).append("=").append(value.ToText());
  LogV2::Log(LogV2Type::EVENT_ANALYTICS, line);
}

bool IsKept(const std::string& event) {
  const Ref<ConfigManager> config = ConfigManager::Instance();
  // Before the configuration is there, nothing is known to be unwanted, so events are kept; the
  // attribution check below answers no in the same case.
  if (!config) return true;
  const std::vector<Json>& unwanted = config->configsFrb->eventBlacklist2.items();
  return std::none_of(unwanted.begin(), unwanted.end(),
                      [&](const Json& name) { return name.AsText() == event; });
}

bool IsForAttribution(const std::string& event) {
  const Ref<ConfigManager> config = ConfigManager::Instance();
  return config && config->configsFrb->globalConfig.hashAFEvent().contains(event);
}

}  // namespace

// Calls for a service that isn't up yet; the oldest go when there are too many.
class AnalyticsDispatch::Waiting {
 public:
  explicit Waiting(const char* service) : service_(service) {}

  void Add(std::function<void()> call) {
    // After 502 early calls the first two are gone, 500 wait and lost_ is 2, which Run reports
    // once and resets.
    if (calls_.size() == kMost) {
      calls_.pop_front();
      ++lost_;
    }
    calls_.push_back(std::move(call));
  }
  void Run() {
    // The list is emptied before the calls are made, so one that adds a new call doesn't change
    // the deque being walked.
    for (const auto& call : std::exchange(calls_, {})) call();
    if (lost_ > 0) {
      LogV2::LogWarning(LogV2Type::EVENT_ANALYTICS,
                        std::to_string(lost_) + " events came too early for " + service_);
    }
    lost_ = 0;
  }
  void Clear() {
    calls_.clear();
    lost_ = 0;
  }
  bool empty() const { return calls_.empty(); }

 private:
  static constexpr size_t kMost = 500;
  const char* service_;
  std::deque<std::function<void()>> calls_;
  int lost_ = 0;
};

AnalyticsDispatch::AnalyticsDispatch()
    : forMobile_(std::make_unique<Waiting>("the mobile analytics")),
      forAttribution_(std::make_unique<Waiting>("the attribution service")) {}
AnalyticsDispatch::~AnalyticsDispatch() = default;

// At the very end of a run the configuration is gone, and its last word holds.
const AnalyticsDispatch::Switches& AnalyticsDispatch::InUse() {
  const Ref<ConfigManager> config = ConfigManager::Instance();
  if (config) {
    // Read afresh on each call, so a changed configuration counts from the next event on. For
    // attribution the remote value goes first, and the local one fills in when it isn't set.
    inUse_ = {.mobile = config->configs->ENABLE_LOG_ANALYTICS,
              .attribution = config->configsFrb->ENABLE_APPFLYER.value_or(config->configs->ENABLE_APPFLYER)};
  }
  return inUse_;
}

template <class Service, class Call>
void AnalyticsDispatch::Tell(bool isInUse, Service& service, Waiting& waiting, const Call& call) {
  if (!isInUse) {
    // Switching a service off also forgets what waited for it, so nothing old is sent when it
    // comes back on.
    waiting.Clear();
  } else if (service.isReady()) {
    // Older calls go first, so the service gets them in the order in which they were made.
    waiting.Run();
    call();
  } else {
    waiting.Add(call);
  }
}

void AnalyticsDispatch::Send(const std::string& name, Params params) {
  // Ids and cuts come before everything else, so the log, the services, the table and the
  // listeners see the same params.
  AddIds(params);
  CutQueries(params);
  WriteLine(name, params);

  // Shared and constant, because a waiting call may need the params long after Send has returned.
  const auto all = std::make_shared<const Params>(std::move(params));
  IMobileAnalytics& mobile = analyticsSinks().mobile;
  if (InUse().mobile) {
    Tell(true, mobile, *forMobile_, [&mobile, name, all] { mobile.logEvent(name, *all); });
    // Raised as soon as the service is switched on, even if the call itself still waits.
    onSent(name, *all);
  }
  if (InUse().attribution && IsForAttribution(name)) {
    TextMap texts;
    for (const auto& [key, value] : *all) texts.emplace_back(key, value.ToText());
    SendToAttribution(name, std::move(texts));
  }
  // The list of unwanted events concerns the local table alone; the services and listeners get
  // such an event all the same.
  if (IsKept(name)) SQLiteTableEvent::Insert(name, all);
  outlets(name, *all, UnixMilliseconds(Time().UtcNow()));
}

void AnalyticsDispatch::SendToAttribution(const std::string& name, TextMap values) {
  IAttribution& attribution = analyticsSinks().attribution;
  Tell(InUse().attribution, attribution, *forAttribution_,
       [&attribution, name, values = std::move(values)] { attribution.logEvent(name, values); });
}

void AnalyticsDispatch::SetUserProperty(const std::string& name, const std::string& value) {
  IMobileAnalytics& mobile = analyticsSinks().mobile;
  Tell(InUse().mobile, mobile, *forMobile_, [&mobile, name, value] { mobile.setUserProperty(name, value); });
}

void AnalyticsDispatch::AddSegment(const std::string& name, double seconds) {
  IMobileAnalytics& mobile = analyticsSinks().mobile;
  Tell(InUse().mobile, mobile, *forMobile_, [&mobile, name, seconds] { mobile.segment(name, seconds); });
}

void AnalyticsDispatch::SendWaiting() {
  // Without this, calls made early would stay until the next event came along.
  if (!forMobile_->empty() && analyticsSinks().mobile.isReady()) forMobile_->Run();
  if (!forAttribution_->empty() && analyticsSinks().attribution.isReady()) forAttribution_->Run();
}

AnalyticsDispatch& analyticsDispatch() {
  return PerRun<AnalyticsDispatch>();
}

namespace {
[[maybe_unused]] const bool sends =
    AddFrameStep(FrameStep::MainQueue, [] { analyticsDispatch().SendWaiting(); });
}  // namespace
