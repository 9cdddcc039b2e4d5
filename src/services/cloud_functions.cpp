/*
 * Posts a JSON text to a named function of the back end and turns the outcome into a CloudAnswer.
 * The run remembers its latest request, so that WaitForCloud can hold up a closing app for it.
 */
#include "services/cloud_functions.h"

#include "engine/app/app.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/time/scheduler.h"

using namespace engine;

namespace {
struct LastCloudCall {
  // Weak, so that remembering a request does not keep it alive.
  std::weak_ptr<HttpRequest> request;
};
}  // namespace

void CallCloudFunction(const std::string& name, std::string json,
                       std::function<void(const CloudAnswer&)> done) {
  constexpr double kPatience = 30;  // seconds
  const std::string address = Setting("cloudBaseUrl");
  if (address.empty()) {
    // Goes through the scheduler, so that `done` does not run inside the caller's own call.
    CallLater(0, [done = std::move(done)] { done({.error = "there is no back end"}); });
    return;
  }
  HttpCall call = PostJson(address + "/functions/" + EscapeUrl(name), std::move(json));
  call.limits.whole = kPatience;
  PerRun<LastCloudCall>().request = SendHttp(std::move(call), [done = std::move(done)](HttpRequest& request) {
    // The back end tells of its own failures in a body too.
    const bool hasAnswered = request.error() == HttpError::None || request.error() == HttpError::Status;
    done(hasAnswered ? CloudAnswer{request.TakeBody()} : CloudAnswer{.error = request.errorText()});
  });
}

void WaitForCloud(double seconds) {
  // Does nothing if no call was made or the request is gone already.
  if (const auto request = PerRun<LastCloudCall>().request.lock()) request->WaitForAnswer(seconds);
}
