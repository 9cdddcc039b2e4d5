#include "services/local_sink.h"

#include <cstdio>
#include <filesystem>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/net/uri_extensions.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"

using namespace engine;

namespace {

constexpr size_t kNewest = 2000;
constexpr int64_t kFullFile = 5 << 20;
constexpr const char* kAttributionId = "attribution_device_id";
constexpr const char* kAppInstanceId = "app_instance_id";

// Made once for this install.
std::string KeptId(const char* preference) {
  std::string id = preferences().GetText(preference);
  if (id.empty()) preferences().SetText(preference, id = NewGuid());
  return id;
}

std::string ToLine(const SinkRecord& record) {
  return Json::Object({{"seq", record.seq},
                       {"time", record.time},
                       {"sink", record.sink},
                       {"kind", record.kind},
                       {"name", record.name},
                       {"params", ToJson(record.params)}})
             .Dump() +
         "\n";
}

Params ToParams(const TextMap& values) {
  Params params;
  for (const auto& [name, value] : values) params.push_back({name, value});
  return params;
}

}  // namespace

struct LocalSink::File {
  const std::string folder = PersistentFolder() + "/analytics";
  std::mutex lock;  // of `waiting`
  std::vector<std::shared_ptr<const SinkRecord>> waiting;
  std::mutex writing;

  // Answers whether it is the first that waits.
  bool Add(std::shared_ptr<const SinkRecord> record) {
    const std::scoped_lock hold(lock);
    waiting.push_back(std::move(record));
    return waiting.size() == 1;
  }

  void Write() {
    const std::scoped_lock mine(writing);
    std::string lines;
    {
      std::vector<std::shared_ptr<const SinkRecord>> records;
      {
        const std::scoped_lock hold(lock);
        records.swap(waiting);
      }
      for (const auto& record : records) lines += ToLine(*record);
    }
    if (lines.empty()) return;

    const std::string path = folder + "/events.jsonl";
    std::error_code failed;
    std::filesystem::create_directories(folder, failed);
    if (FileSize(path).value_or(0) + int64_t(lines.size()) > kFullFile)
      std::filesystem::rename(path, folder + "/events.old.jsonl", failed);
    std::FILE* const file = std::fopen(path.c_str(), "ab");
    const bool written = file && std::fwrite(lines.data(), 1, lines.size(), file) == lines.size();
    if ((file && std::fclose(file) != 0) || !written) LogUnwritten(path);
  }
};

struct LocalSink::Services {
  explicit Services(LocalSink& sink)
      : mobile(sink), attribution(sink), installs(sink), crashes(sink), social(sink) {}

  struct Mobile : IMobileAnalytics {
    explicit Mobile(LocalSink& sink) : sink(sink) {}
    bool isReady() const override { return sink.isReady_; }
    void start() override { sink.Add("analytics", "start"); }
    void logEvent(const std::string& name, const Params& params) override {
      sink.Add("analytics", "event", name, params);
    }
    void setUserProperty(const std::string& name, const std::string& value) override {
      sink.userProperties_[name] = value;
      sink.Add("analytics", "user_property", name, {{"value", value}});
    }
    void segment(const std::string& name, double seconds) override {
      sink.Add("analytics", "segment", name, {{"seconds", seconds}});
    }
    void appInstanceId(std::function<void(const std::string&)> callback) override {
      CallLater(0, [callback = std::move(callback), id = KeptId(kAppInstanceId)] { callback(id); });
    }
    LocalSink& sink;
  };

  struct Attribution : IAttribution {
    explicit Attribution(LocalSink& sink) : sink(sink) {}
    bool isReady() const override { return sink.isReady_; }
    void start() override {
      sink.Add("attribution", "start");
      TextMap link;
      for (const auto& [name, value] : UriExtensions::ParseQueryString(Setting("deeplink"))
                                           .value_or(std::map<std::string, std::string>()))
        link.emplace_back(name, UnescapeUrl(value));
      if (!link.empty()) CallLater(0, [this, link] { onDeepLink(link); });
    }
    std::string deviceId() override { return KeptId(kAttributionId); }
    std::string version() const override { return "local"; }
    std::string installSource() const override { return ""; }
    void logEvent(const std::string& name, const TextMap& values) override {
      sink.Add("attribution", "event", name, ToParams(values));
    }
    void logAdRevenue(const std::string& network, const std::string& mediation, double revenue,
                      const std::string& currency, const TextMap& values) override {
      Params params{{"mediation", mediation}, {"revenue", revenue}, {"currency", currency}};
      for (const auto& [name, value] : values) params.push_back({name, value});
      sink.Add("attribution", "revenue", network, std::move(params));
    }
    LocalSink& sink;
  };

  struct Installs : IInstallTracker {
    explicit Installs(LocalSink& sink) : sink(sink) {}
    // The account stays with the settings.
    void start(const std::string&, const std::string&) override { sink.Add("installs", "start"); }
    LocalSink& sink;
  };

  struct Crashes : ICrashReporter {
    explicit Crashes(LocalSink& sink) : sink(sink) {}
    bool isReady() const override { return sink.isReady_; }
    void setKey(const std::string& key, const std::string& value) override {
      sink.Add("crashes", "key", key, {{"value", value}});
    }
    void recordException(const std::string& text) override { sink.Add("crashes", "exception", text); }
    LocalSink& sink;
  };

  struct Social : ISocialSdk {
    explicit Social(LocalSink& sink) : sink(sink) {}
    bool isReady() const override { return isStarted; }
    void start() override {
      isStarted = true;
      sink.Add("social", "start");
    }
    void activate() override { sink.Add("social", "event", "activate"); }
    LocalSink& sink;
    bool isStarted = false;
  };

  Mobile mobile;
  Attribution attribution;
  Installs installs;
  Crashes crashes;
  Social social;
  AnalyticsSinks all{mobile, attribution, installs, crashes, social};
};

LocalSink::LocalSink() : file_(std::make_shared<File>()), services_(std::make_unique<Services>(*this)) {}

LocalSink::~LocalSink() {
  Flush();
}

AnalyticsSinks& LocalSink::sinks() {
  return services_->all;
}

void LocalSink::Add(std::string_view sink, std::string_view kind, std::string name, Params params) {
  auto record = std::make_shared<const SinkRecord>(
      SinkRecord{++seq_, UnixMilliseconds(Time().UtcNow()), sink, kind, std::move(name), std::move(params)});
  if (newest_.size() == kNewest) newest_.pop_front();
  newest_.push_back(record);
  if (file_->Add(std::move(record))) RunInBackground([file = file_] { file->Write(); });
}

std::vector<SinkRecord> LocalSink::records(const Filter& filter) const {
  const std::string part = filter.isPart ? ToLower(filter.name) : "";
  std::vector<SinkRecord> fitting;
  for (const auto& record : newest_) {
    const bool fitsName = filter.isPart ? ToLower(record->name).find(part) != std::string::npos
                                        : filter.name.empty() || record->name == filter.name;
    if (fitsName && (filter.kind.empty() || record->kind == filter.kind) &&
        (filter.sink.empty() || record->sink == filter.sink)) {
      fitting.push_back(*record);
    }
  }
  return fitting;
}

SinkRecord LocalSink::last(std::string_view name) const {
  for (auto record = newest_.rbegin(); record != newest_.rend(); ++record) {
    if ((*record)->name == name && (*record)->kind == "event" && (*record)->sink == "analytics")
      return **record;
  }
  return {};
}

std::string LocalSink::userProperty(std::string_view name) const {
  const auto found = userProperties_.find(name);
  return found == userProperties_.end() ? "" : found->second;
}

void LocalSink::clear() {
  newest_.clear();
  userProperties_.clear();
}

void LocalSink::Flush() {
  file_->Write();
}

LocalSink& localSink() {
  return PerRun<LocalSink>();
}

AnalyticsSinks& analyticsSinks() {
  return localSink().sinks();
}

namespace {
// The system may end a hidden game without a word.
[[maybe_unused]] const bool flushes = AddPauseStep([](bool paused) {
  if (paused) localSink().Flush();
});
}  // namespace
