/*
 * Finds out whether the device is online by sending one request to an address from the settings.
 * Both routines wait until the request is over and call back once with the answer.
 */
#include "base/net/web_utils.h"

#include "engine/files/settings.h"
#include "engine/net/http.h"

namespace {
constexpr HttpLimits kPatience{.whole = 10};
constexpr int kTooManyRequests = 429;  // the peer is there, and tired of us
}  // namespace

Routine WebUtils::CheckInternet(std::function<void(bool)> callback) {
  const std::string address = Setting("internetCheckUrl");
  const bool isReachable = NetworkReachability() != Reachability::None;
  // No network means no at once. A network without a configured address means yes, with no request
  // sent.
  if (!isReachable || address.empty()) {
    callback(isReachable);
    co_return;
  }
  const auto request = SendHttp({.url = address, .limits = kPatience});
  co_await Until(request);
  callback(request->error() == HttpError::None || request->status() == kTooManyRequests);
}

// Unlike WebUtils::CheckInternet, it sends its request without asking for the reachability first,
// and makes no exception for status 429.
Routine PingInternetConnected::CheckInternetConnection(std::function<void(bool)> callback) {
  const auto request = SendHttp({.url = Setting("internetPageUrl"), .limits = kPatience});
  co_await Until(request);
  callback(request->error() == HttpError::None);
}
