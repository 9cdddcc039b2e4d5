#pragma once

#include <memory>
#include <vector>

#include "base/bus/singletons.h"
#include "engine/time/event.h"
#include "services/remote_source.h"

namespace Norq::Gdk::FeatureFlag {

// Fetches the remote source's values, once a run: after a success nothing more is asked for.
class RemoteConfigManager : public Cantrel::Singleton<RemoteConfigManager> {
 public:
  // Calls back, with whether there are values, when the fetch under way or the next one has ended; at once
  // where they are known. A method that is waiting already isn't added again.
  void OnFetchComplete(engine::Handler<bool> callback);
  void FetchConfig();

  bool IsCompleted() const { return isCompleted_; }  // the last fetch came to its end
  const std::shared_ptr<const RemoteSource::Values>& Values() const { return values_; }  // or none
  bool HasCached() const { return isCompleted_ && values_; }

 private:
  void OnFetched();

  static constexpr double _firstFetchTimeOutInSeconds = 10;

  std::vector<engine::Handler<bool>> onFetchComplete_;
  std::shared_ptr<const RemoteSource::Values> values_;
  bool isFetching_ = false, isCompleted_ = false;
};

}  // namespace Norq::Gdk::FeatureFlag
