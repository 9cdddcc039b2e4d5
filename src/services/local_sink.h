#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "services/analytics_sinks.h"

// One call that a service got.
struct SinkRecord {
  int64_t seq = 0;
  int64_t time = 0;       // ms since 1970, universal time
  std::string_view sink;  // "analytics", "attribution", "installs", "crashes", "social"
  std::string_view kind;  // "event", "user_property", "segment", "revenue", "key", "exception", "start"
  std::string name;
  Params params;
};

// Stands for all services that count: keeps what they are told on this computer. The newest 2,000 records can
// be read here, all are lines of "analytics/events.jsonl" in the data folder.
class LocalSink {
 public:
  LocalSink();
  ~LocalSink();

  struct Filter {
    std::string_view name = {}, kind = {}, sink = {};  // an empty one fits all
    bool isPart = false;                               // of the record's name, in any letter case
  };
  std::vector<SinkRecord> records(const Filter& filter) const;  // the oldest first
  std::vector<SinkRecord> records() const { return records(Filter()); }
  // The newest event of that name that the mobile analytics got; an empty record without any.
  SinkRecord last(std::string_view name) const;
  std::string userProperty(std::string_view name) const;
  void clear();  // the file stays

  // For tests: whether the services are up.
  void setReady(bool isReady) { isReady_ = isReady; }
  void Flush();  // returns when all records are in the file

  AnalyticsSinks& sinks();

 private:
  struct Services;
  struct File;
  void Add(std::string_view sink, std::string_view kind, std::string name = {}, Params params = {});

  bool isReady_ = true;
  int64_t seq_ = 0;
  std::deque<std::shared_ptr<const SinkRecord>> newest_;
  std::map<std::string, std::string, std::less<>> userProperties_;
  std::shared_ptr<File> file_;
  std::unique_ptr<Services> services_;
};

// That of this run.
LocalSink& localSink();
