#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>

namespace Orvane {

using FetchFailed = std::function<void(const std::string& error)>;

// Brings an answer from afar. It calls back once.
template <class T, class R>
class Fetcher {
 public:
  virtual ~Fetcher() = default;
  virtual void Fetch(const T& parameter, std::function<void(R)> onSuccess, FetchFailed onError) = 0;
};

// Keeps the last good answer for each parameter, and asks again once that may be out of date. Where that
// fails, the old answer serves. It outlives its fetches.
template <class T, class R>
class Repository {
 public:
  explicit Repository(Fetcher<T, R>& fetcher) : _fetcher(fetcher) {}

  bool IsCacheDirty() const { return _isCacheDirty; }
  void SetCacheDirty() { _isCacheDirty = true, ++changes_; }
  // Nothing that is known or on its way holds any more.
  void Forget() { _cache.clear(), SetCacheDirty(), forgotten_ = changes_; }

  void Get(const T& parameter, std::function<void(const R&)> onSuccess, FetchFailed onError) {
    const auto known = _cache.find(parameter);
    if (known != _cache.end() && !_isCacheDirty) return onSuccess(known->second);
    _fetcher.Fetch(
        parameter,
        [this, parameter, onSuccess, onError, asked = changes_](R answer) {
          if (asked < forgotten_) return onError("The answer is of before.");
          const R& kept = _cache.insert_or_assign(parameter, std::move(answer)).first->second;
          if (asked == changes_) _isCacheDirty = false;  // else it tells of what was before
          onSuccess(kept);
        },
        [this, parameter, onSuccess, onError](const std::string& error) {
          const auto old = _cache.find(parameter);
          old == _cache.end() ? onError(error) : onSuccess(old->second);
        });
  }

 private:
  Fetcher<T, R>& _fetcher;
  std::map<T, R> _cache;
  bool _isCacheDirty = false;
  int changes_ = 0, forgotten_ = 0;
};

}  // namespace Orvane
