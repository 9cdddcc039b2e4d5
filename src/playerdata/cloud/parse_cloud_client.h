#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/describe.h"
#include "engine/data/json.h"

struct CloudAnswer;

template <class T>
struct CloudResultData {
  int code = 0;  // 0: success
  std::string error;
  T result{};
};

// A call of a cloud function under way. It faults when there is no answer; what the back end refused is an
// answer with a code. A routine can wait for it with Until.
class CloudTaskBase {
 public:
  virtual ~CloudTaskBase() = default;
  bool IsDone() const { return done_; }
  bool IsFaulted() const { return !fault_.empty(); }
  const std::string& Fault() const { return fault_; }

 protected:
  friend class ParseCloudClient;
  virtual void TakeAnswer(const engine::Json& answer) = 0;
  virtual void Tell() = 0;

  bool done_ = false;
  std::string fault_;
};

template <class T>
class CloudTask : public CloudTaskBase {
 public:
  const CloudResultData<T>& Result() const { return result_; }
  // Calls it in the frame in which the task is done; at once if it is.
  void ContinueWith(std::function<void(const CloudTask&)> callback) {
    if (done_) return callback(*this);
    callbacks_.push_back(std::move(callback));
  }

 private:
  void TakeAnswer(const engine::Json& answer) override {
    result_.code = int(answer["code"].AsInt(-1));
    result_.error = answer["error"].AsText();
    if (const engine::Json* result = answer.Find("result")) engine::ReadJson(*result, result_.result);
  }
  void Tell() override {
    for (const auto& callback : std::exchange(callbacks_, {})) callback(*this);
  }

  CloudResultData<T> result_;
  std::vector<std::function<void(const CloudTask&)>> callbacks_;
};

// Calls functions of the game's back end. T is what the function's result reads as: a described record, a
// list or map, or Json.
class ParseCloudClient {
 public:
  template <class T>
  static std::shared_ptr<CloudTask<T>> CallCloudFunctionAsync(const std::string& name,
                                                              const engine::Json& parameters) {
    auto task = std::make_shared<CloudTask<T>>();
    Send(name, parameters, task);
    return task;
  }
  template <class T>
  static std::shared_ptr<CloudTask<T>> CallCloudFunctionConvertAsync(const std::string& name,
                                                                     const engine::Json& parameters) {
    return CallCloudFunctionAsync<T>(name, parameters);
  }

 private:
  static void Send(const std::string& name, const engine::Json& parameters,
                   std::shared_ptr<CloudTaskBase> task);
  static void Read(CloudTaskBase& task, const CloudAnswer& answer);
};

// Gives the same task to all who ask for the same thing within a minute.
class CloudCallCache {
 public:
  // What follows a "|" in the name tells calls of one function apart.
  template <class T>
  static std::shared_ptr<CloudTask<T>> CallFunctionAsync(std::string_view name,
                                                         const engine::Json& parameters, bool force = false) {
    const size_t bar = name.find('|');
    const std::string function(name.substr(0, bar));
    const std::string key(bar == name.npos ? name : name.substr(bar + 1));
    if (!IsValid(function)) return nullptr;
    if (!force) {
      if (auto known = std::dynamic_pointer_cast<CloudTask<T>>(Recent(key))) return known;
    }
    auto task = ParseCloudClient::CallCloudFunctionAsync<T>(function, parameters);
    Keep(key, task);
    return task;
  }

 private:
  static bool IsValid(std::string_view function);
  static std::shared_ptr<CloudTaskBase> Recent(const std::string& key);
  static void Keep(const std::string& key, std::shared_ptr<CloudTaskBase> task);
};
