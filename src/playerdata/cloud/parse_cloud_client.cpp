/*
 * Turns calls of server functions into tasks that end with either a parsed answer or a fault text.
 * Send starts the call, Read fills the task, and only then is it marked done and its listeners
 * told. The cache keeps tasks by key, so that a recent one can be handed out again, finished or
 * not.
 */
#include "playerdata/cloud/parse_cloud_client.h"

#include "engine/time/scheduler.h"
#include "game.h"
#include "services/cloud_functions.h"

// May run in the background, so it writes only to the task, which nobody has been told of yet.
void ParseCloudClient::Read(CloudTaskBase& task, const CloudAnswer& answer) {
  const Json::Parsed parsed = Json::Parse(answer.text.value_or(""));
  if (!answer.text) {
    task.fault_ = answer.error.empty() ? "no answer" : answer.error;
  } else if (!parsed || !parsed.value.IsObject()) {
    task.fault_ = "the answer is no object";
  } else {
    task.TakeAnswer(parsed.value);
  }
}

void ParseCloudClient::Send(const std::string& name, const Json& parameters,
                            std::shared_ptr<CloudTaskBase> task) {
  constexpr size_t kLarge = 100'000;  // bytes that would hold up a frame
  const auto tell = [task] {
    task->done_ = true;
    task->Tell();
  };
  CallCloudFunction(name, parameters.IsObject() ? parameters.Dump() : "{}",
                    [task, tell](const CloudAnswer& answer) {
                      // Parsing more than 100,000 bytes is moved off the frame; tell still follows
                      // after Read.
                      if (answer.text && answer.text->size() > kLarge)
                        return RunInBackground([task, answer] { Read(*task, answer); }, tell);
                      Read(*task, answer);
                      tell();
                    });
}

namespace {

constexpr double kRecent = 60;  // seconds

struct SentCalls {
  struct Sent {
    std::shared_ptr<CloudTaskBase> task;
    double time = 0;
  };
  std::unordered_map<std::string, Sent> byKey;
};

}  // namespace

bool CloudCallCache::IsValid(std::string_view function) {
  if (function.empty()) LogWarning("CallFunctionAsync: name invalid");
  return !function.empty();
}
std::shared_ptr<CloudTaskBase> CloudCallCache::Recent(const std::string& key) {
  const auto found = PerRun<SentCalls>().byKey.find(key);
  // A task kept 59 seconds ago is given out; from 60 on the caller gets null.
  if (found == PerRun<SentCalls>().byKey.end() || Time().RealTime() - found->second.time >= kRecent)
    return nullptr;
  return found->second.task;
}
void CloudCallCache::Keep(const std::string& key, std::shared_ptr<CloudTaskBase> task) {
  // A newer task under the same key replaces the old one and starts its time afresh.
  PerRun<SentCalls>().byKey[key] = {std::move(task), Time().RealTime()};
}
