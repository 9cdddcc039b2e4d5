#pragma once

#include <memory>
#include <string>

#include "base/bus/singletons.h"
#include "engine/net/http.h"
#include "engine/time/event.h"

// Where a remote configuration document and the file about it lie.
struct ConfigUrl {
  ConfigUrl();

  std::string url, meta;
};

// Asks a service for them, and remembers its answer.
class ConfigUrlHelper : public Cantrel::Singleton<ConfigUrlHelper> {
 public:
  void Init();  // takes up the last answer
  void RequestConfig();
  bool ShouldWaitRequest() const { return !isRequested_ || isRequesting_; }
  const ConfigUrl& Current() const { return current_; }
  engine::Event<bool, ConfigUrl> OnRequestConfigCompleted;

  static std::string CreateRequestConfigUrl();
  static engine::HttpCall CreateRequest();

 private:
  bool Take(const std::string& answer);
  void TriggerComplete(bool success) { OnRequestConfigCompleted(success, current_); }

  ConfigUrl current_;
  bool isRequested_ = false, isRequesting_ = false;
};
