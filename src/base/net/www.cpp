/*
 * Wraps an HTTP request together with the picture or sound decoded from its body. The constructors
 * send the request or take one over, and for a texture or a clip they add a handler that starts
 * the decoder when the body is there. Copies of a WWW and the routines that wait for it share one
 * State, so a Dispose through one copy is seen by the rest. A State whose request is null stands
 * for a download that was disposed of or never given, and the getters test for that before they
 * read.
 */
#include "base/net/www.h"

#include "engine/app/log.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

using namespace engine;

namespace quillet::WebRequest {
namespace {

// The cast to size_t turns a negative value into a huge one, so a single comparison catches both
// ends. A value outside the table is given as its number: 7 becomes "7".
std::string NameOf(WWWType type) {
  constexpr const char* kNames[] = {"Normal", "Texture", "Assetbundle", "AudioClip", "Bytes"};
  return size_t(type) < std::size(kNames) ? kNames[size_t(type)] : std::to_string(int(type));
}

std::shared_ptr<HttpRequest> Get(std::string url, WWWType type) {
  if (size_t(type) > size_t(WWWType::Bytes)) LogWarning("not supported type: " + NameOf(type));
  return SendHttp({.url = std::move(url)});
}

}  // namespace

WWW::WWW(std::shared_ptr<HttpRequest> request, WWWType type)
    : state_(std::make_shared<State>(State{std::move(request), type})) {
  // state_ is set even when the request is null, so the getters need to test only state_->request.
  if (!state_->request) {
    LogWarning("request should not null");
    return;
  }
  if (type != WWWType::Texture && type != WWWType::AudioClip) return;
  // Set now and not when the body arrives: otherwise isDone could say yes between the end of the
  // request and the start of the decoder.
  state_->isDecoding = true;
  // The state has the request: it is held weakly here, or neither would go when the game ends on the way.
  state_->request->OnDone([known = std::weak_ptr(state_)](HttpRequest& done) {
    const std::shared_ptr<State> state = known.lock();
    if (!state) return;
    // From here on the state is held strongly, so it lasts until the decoder has called back, even
    // if the last WWW is gone by then.
    const auto end = [state](auto&& keep) {
      state->isDecoding = false;
      if (state->request) keep();  // else it was disposed of meanwhile
    };
    if (done.error() != HttpError::None) {
      state->isDecoding = false;
    } else if (state->type == WWWType::Texture) {
      Texture::DecodeLater(done.body(),
                           [=](Ref<Texture> texture) { end([&] { state->texture = texture; }); });
    } else {
      DecodeClipLater(done.call().url, done.body(),
                      [=](Ref<AudioClip> clip) { end([&] { state->clip = clip; }); });
    }
  });
}

WWW::WWW(std::string url, WWWType type) : WWW(Get(std::move(url), type), type) {}

WWW::WWW(std::string url, std::string postData, HttpHeaders headers)
    : WWW(SendHttp({.url = std::move(url),
                    .method = "POST",
                    .body = std::move(postData),
                    .headers = std::move(headers)}),
          WWWType::Normal) {}

WWW WWW::LoadFromCacheOrDownload(std::string url, std::string_view hash) {
  // The name comes from address and hash together, so a new hash leads to another file and a new
  // download. The line break keeps the two apart: without it "ab" with "c" and "a" with "bc" would
  // share a file.
  const std::string file = CacheFolder() + "/bundles/" + ToHex(Sha1(url + "\n" + std::string(hash)));
  const std::string from = FileExists(file) ? "file://" + file : url;
  const WWW www(SendHttp({.url = from, .toFile = file}), WWWType::Assetbundle);
  // The state is shared, so this reaches the returned copy although www is const. The address is
  // moved only now because both lines above still read it.
  www.state_->asked = std::move(url);
  return www;
}

WWW WWW::LoadFromCacheOrDownload(std::string url, int version) {
  return LoadFromCacheOrDownload(std::move(url), std::to_string(version));
}

// Lets a getter fall back to an empty value when there is no request, and logs which value was
// asked for.
bool WWW::Has(const char* what) const {
  if (!state_->request) LogWarning(std::string("WebRequest null while ") + what);
  return state_->request != nullptr;
}

bool WWW::Fits(bool kind, const char* what) const {
  if (!kind) LogWarning("Error: Request type: " + NameOf(type()) + " not match with getting value: " + what);
  return kind;
}

// Not simply the opposite of isDone: without a request both are false, so a loop on keepWaiting
// ends after Dispose.
bool WWW::keepWaiting() const {
  return Has("keepWaiting") && !isDone();
}
bool WWW::isDone() const {
  return state_->request && state_->request->IsDone() && !state_->isDecoding;
}
float WWW::progress() const {
  return Has("get progress") ? state_->request->Progress() : 0;
}

// A negative length is raised to 0 before the cast, which would otherwise turn -1 into the largest
// uint64_t.
uint64_t WWW::size() const {
  if (!state_->request) return 0;
  return uint64_t(
      std::max<int64_t>(ParseInt(FindHeader(state_->request->headers(), "Content-Length")).value_or(0), 0));
}

uint64_t WWW::bytesDownloaded() const {
  return Has("get bytesDownloaded") ? uint64_t(state_->request->BytesReceived()) : 0;
}
std::string WWW::url() const {
  if (!Has("get url")) return "";
  return state_->asked.empty() ? state_->request->call().url : state_->asked;
}
std::string WWW::error() const {
  return Has("get error") ? state_->request->errorText() : "";
}

std::string WWW::text() const {
  if (!Fits(type() == WWWType::Normal || type() == WWWType::Bytes, "text") || !Has("get text")) return "";
  return state_->request->body();
}

const std::string& WWW::bytes() const {
  // Static because a reference is returned: a local string would be gone by the time the caller
  // reads it.
  static const std::string none;
  return Has("get bytes") ? state_->request->body() : none;
}

Ref<Texture> WWW::texture() const {
  if (!Fits(type() == WWWType::Texture, "texture") || !Has("get texture")) return {};
  return state_->texture;
}

Ref<Asset> WWW::assetBundle() const {
  if (Fits(type() == WWWType::Assetbundle, "assetbundle")) Has("get assetbundle");
  return {};
}

Ref<AudioClip> WWW::GetAudioClip() const {
  return Has("get audio") ? state_->clip : Ref<AudioClip>();
}

void WWW::Dispose() {
  if (!Has("dispose")) return;
  // The request is taken out of the state before Abort runs, so whatever Abort sets off already
  // finds the download disposed of. The temporary pointer keeps the request alive during the call.
  std::exchange(state_->request, nullptr)->Abort();
  state_->texture = nullptr;
  state_->clip = nullptr;
}

Wait WWW::operator co_await() const {
  // Captures the state and not this WWW, which may be gone before the wait is over. A missing
  // request counts as over here, unlike in isDone, so Dispose releases a waiting routine.
  const auto isOver = [state = state_] {
    return !state->request || (state->request->IsDone() && !state->isDecoding);
  };
  return Until(isOver);
}

// Compares exact types, so a class derived from Texture gets Normal, as does any type not listed.
WWWType WWW::GetRequestType(const std::type_info& result) {
  if (result == typeid(AudioClip)) return WWWType::AudioClip;
  if (result == typeid(engine::Texture)) return WWWType::Texture;
  if (result == typeid(std::vector<uint8_t>)) return WWWType::Bytes;
  return WWWType::Normal;
}

WebRequestAwaiter::WebRequestAwaiter(std::shared_ptr<HttpRequest> asyncOp) : asyncOp_(std::move(asyncOp)) {
  // The handler is added before any continuation is known, so it shares a slot that OnCompleted
  // fills later; an empty slot is skipped. OnCompleted itself calls nothing, so ask IsCompleted
  // first.
  asyncOp_->OnDone([continuation = continuation_](HttpRequest&) {
    if (*continuation) (*continuation)();
  });
}

}  // namespace quillet::WebRequest
