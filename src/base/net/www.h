#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/texture.h"
#include "engine/net/http.h"
#include "engine/sound/clip.h"
#include "engine/time/routine.h"

namespace quillet::WebRequest {

enum class WWWType { Normal = 0, Texture = 1, Assetbundle = 2, AudioClip = 3, Bytes = 4 };

// One download, and what becomes of its body. It is sent when this is made; a routine waits for it with
// co_await. Copies share the download.
class WWW {
 public:
  WWW(std::shared_ptr<engine::HttpRequest> request, WWWType type);
  WWW(std::string url, WWWType type);
  // A POST of exactly this body with exactly these headers.
  WWW(std::string url, std::string postData, engine::HttpHeaders headers);
  // A bundle, fetched only if this version isn't in the cache folder yet. The file is that of the request.
  static WWW LoadFromCacheOrDownload(std::string url, std::string_view hash);
  static WWW LoadFromCacheOrDownload(std::string url, int version);

  const std::shared_ptr<engine::HttpRequest>& webRequest() const { return state_->request; }
  WWWType type() const { return state_->type; }
  int threadPriority = 0;  // changes nothing

  bool keepWaiting() const;
  bool isDone() const;  // its picture or sound is decoded too
  float progress() const;
  uint64_t size() const;  // as the answer tells it, else 0
  uint64_t bytesDownloaded() const;
  std::string url() const;
  std::string error() const;  // empty after success

  // Each fits some kinds of download; for the others it is empty, which is logged.
  std::string text() const;
  const std::string& bytes() const;
  engine::Ref<engine::Texture> texture() const;
  engine::Ref<engine::Asset> assetBundle() const;
  engine::Ref<engine::AudioClip> GetAudioClip() const;

  // Ends the download if it still runs, and lets go of all it brought.
  void Dispose();

  engine::Wait operator co_await() const;

  static std::string UnEscapeURL(std::string_view url) { return engine::UnescapeUrl(url); }
  static WWWType GetRequestType(const std::type_info& result);

 private:
  struct State {
    std::shared_ptr<engine::HttpRequest> request;
    WWWType type;
    bool isDecoding = false;
    std::string asked;  // the address, where a copy on the device stands in for it
    engine::Ref<engine::Texture> texture;
    engine::Ref<engine::AudioClip> clip;
  };
  bool Has(const char* what) const;
  bool Fits(bool kind, const char* what) const;

  std::shared_ptr<State> state_;
};

// Lets code wait for a request that is on its way.
class WebRequestAwaiter {
 public:
  explicit WebRequestAwaiter(std::shared_ptr<engine::HttpRequest> asyncOp);

  bool IsCompleted() const { return asyncOp_->IsDone(); }
  void GetResult() const {}
  void OnCompleted(std::function<void()> continuation) { *continuation_ = std::move(continuation); }

 private:
  std::shared_ptr<engine::HttpRequest> asyncOp_;
  std::shared_ptr<std::function<void()>> continuation_ = std::make_shared<std::function<void()>>();
};

}  // namespace quillet::WebRequest

struct ExtensionMethods {
  static quillet::WebRequest::WebRequestAwaiter GetAwaiter(std::shared_ptr<engine::HttpRequest> asyncOp) {
    return quillet::WebRequest::WebRequestAwaiter(std::move(asyncOp));
  }
};
