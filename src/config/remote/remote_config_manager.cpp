/*
 * Runs one fetch of remote values at a time and tells the waiting callbacks how it ended.
 * FetchConfig starts it, OnFetched stores the values on success and then empties the waiting list.
 * A failure leaves values_ null, so HasCached stays false and a later FetchConfig tries again.
 * OnFetchComplete only registers; it starts no fetch itself.
 */
#include "config/remote/remote_config_manager.h"

#include "engine/net/http.h"

namespace Norq::Gdk::FeatureFlag {

namespace {
void TellRemote(const std::string& line) {
  LogInfo("[RemoteConfigManager] " + line);
}
const char* Text(bool value) {
  return value ? "True" : "False";
}
}  // namespace

void RemoteConfigManager::OnFetchComplete(Handler<bool> callback) {
  if (HasCached()) return callback.Call("remote values", true);
  const bool isWaiting = std::any_of(onFetchComplete_.begin(), onFetchComplete_.end(),
                                     [&](const Handler<bool>& known) { return known.IsSame(callback); });
  if (!isWaiting) onFetchComplete_.push_back(std::move(callback));
}

void RemoteConfigManager::FetchConfig() {
  TellRemote(std::string("FetchConfig with _isFetching: ") + Text(isFetching_) +
             " HasCached: " + Text(HasCached()));
  // A second call during a fetch does nothing; its caller is served by the callbacks of the
  // running one.
  if (isFetching_ || HasCached()) return;
  values_ = nullptr;
  isCompleted_ = false;
  isFetching_ = true;
  TellRemote("Start fetch");
  remoteSource().SetFetchTimeout(_firstFetchTimeOutInSeconds);
  remoteSource().Fetch([this] { OnFetched(); });
}

void RemoteConfigManager::OnFetched() {
  isCompleted_ = true;
  if (remoteSource().LastFetchSucceeded()) {
    TellRemote("Fetch is successful");
    // Activate comes before ActiveValues, so that the values taken are those just fetched.
    remoteSource().Activate();
    values_ = remoteSource().ActiveValues();
    TellRemote("Activate completed");
  } else {
    // Who has no network knows it.
    const bool isOffline = NetworkReachability() == Reachability::None;
    Log({isOffline ? LogLevel::Info : LogLevel::Warning,
         "[RemoteConfigManager] Fetch is canceled or failed"});
  }
  // Cleared before the callbacks run, so that one of them can call FetchConfig after a failure
  // without being turned away.
  isFetching_ = false;
  // One that asks for the next fetch waits for that one.
  for (const Handler<bool>& callback : std::exchange(onFetchComplete_, {})) {
    callback.Call("remote values", values_ != nullptr);
  }
  TellRemote(std::string("Callback completed HasCached: ") + Text(HasCached()) +
             ", _isFetching: " + Text(isFetching_));
}

}  // namespace Norq::Gdk::FeatureFlag
