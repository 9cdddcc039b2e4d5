#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/ref.h"

namespace engine {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;
// The value of the last header of that name, in any letter case; "" without one.
const std::string& FindHeader(const HttpHeaders& headers, std::string_view name);

enum class HttpError : uint8_t {
  None,
  BadAddress,  // empty, malformed, or of a kind that isn't fetched
  Connection,  // no way to the peer, a certificate that doesn't hold, an answer cut short
  Status,      // an answer of status 400 or above
  TimedOut,
  Aborted,
  TooLarge,
  NotWritten,  // to the file it should go to
  DiskFull,    // so that it isn't written
};

// In seconds of real time; 0 is no limit. Where none holds for the wait, it ends after 60 s without a byte.
struct HttpLimits {
  double connect = 0;    // until it is connected
  double firstByte = 0;  // until the answer begins
  double silence = 0;    // between two bytes
  double whole = 0;      // until the end
};

struct HttpCall {
  // "http://", "https://", "file://" + a path as it is, or "jar:" + a file of the game
  // ("jar:file://...!/assets/" before it may stay).
  std::string url;
  std::string method = "GET";
  std::string body = {};
  HttpHeaders headers = {};  // sent as they are
  std::string toFile = {};   // a path: the body goes there, whole or not at all
  int64_t maxBytes = 0;      // of the body; 0: 64 MiB, on the way to a file 256
  bool unpack = false;       // asks for gzip or deflate and unpacks it
  bool redirects = true;     // follows them; else they are answers
  HttpLimits limits = {};
};

HttpCall PostForm(std::string url, const HttpHeaders& fields);
HttpCall PostJson(std::string url, std::string json);

// A request under way. What it answers arrives with a frame, on the main thread. It goes on when nobody
// holds it.
class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
 public:
  bool IsDone() const { return done_; }
  const HttpCall& call() const { return call_; }

  // Body bytes so far, and their share of the whole: 0 while that isn't known, 1 after success.
  int64_t BytesReceived() const;
  float Progress() const;

  void SetLimits(const HttpLimits& limits) { call_.limits = limits; }
  void Abort();
  // For an app that closes: holds it up until the answer begins to come, or it is clear that none will.
  void WaitForAnswer(double seconds);

  // What came, also when it failed; empty until it is done.
  HttpError error() const { return error_; }
  const std::string& errorText() const { return errorText_; }  // "" exactly after success
  int status() const { return status_; }                       // 0 without an answer
  bool HasReachedPeer() const;  // who may have acted on it, also when no answer came
  const HttpHeaders& headers() const { return headers_; }
  const std::string& body() const { return body_; }  // "" where it went to a file
  std::string TakeBody() { return std::move(body_); }

  // Called when it is done, in a later frame if it is so already. An owner that dies takes it along.
  void OnDone(std::function<void(HttpRequest&)> callback, Ref<Tracked> owner = {});

 private:
  friend class Network;
  struct Transfer;

  HttpCall call_;
  std::shared_ptr<Transfer> transfer_;  // none for what needs no network
  std::vector<std::function<void(HttpRequest&)>> callbacks_;
  double begun_ = 0, lastMove_ = 0;
  uint32_t moves_ = 0;
  HttpError stopped_ = HttpError::None;

  bool done_ = false;
  HttpError error_ = HttpError::None;
  std::string errorText_;
  int status_ = 0;
  HttpHeaders headers_;
  std::string body_;
};

std::shared_ptr<HttpRequest> SendHttp(HttpCall call, std::function<void(HttpRequest&)> done = {},
                                      Ref<Tracked> owner = {});

// Texts inside an address: all but letters, digits and "-_.~" become "%XX".
std::string EscapeUrl(std::string_view text);
std::string UnescapeUrl(std::string_view text);

enum class Reachability : uint8_t { None, Carrier, LocalNetwork };
Reachability NetworkReachability();
// In place of what the device and the program's options say. With None every request over the network fails.
void SetReachability(Reachability reachability);
// Whether that forbids the network.
bool IsNetworkForbidden();

namespace detail {
// The other end of the wire in tests. What goes to its port of this machine is handed to it.
class HttpWire {
 public:
  virtual ~HttpWire() = default;
  virtual bool Accept(int port, int listener) = 0;  // takes the listening socket over, if it is its port
  virtual bool Move() = 0;  // does all it can now; answers whether there was something
};
void AddHttpWire(HttpWire& wire);
void RemoveHttpWire(HttpWire& wire);
// For a test's app, before each of its frames: lets all that is due cross the wire. From the first time on
// there is no network in this run but those wires, and no thread.
void StepHttp();
}  // namespace detail

}  // namespace engine
