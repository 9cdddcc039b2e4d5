/*
 * Carries HTTP requests with libcurl on one thread of its own and gives the answers out on the
 * main thread. Send checks a call and queues a Transfer in begun_; Turn runs it on the network's
 * thread and puts it into finished_; Step copies the result into the request and calls its
 * callbacks. Stops travel through stopped_ in the same way, and the three queues share one lock.
 * Addresses of local files are read in the background without a Transfer. When stepped by hand
 * there is no thread: StepByHand calls Turn itself, and sockets lead to registered wires.
 */
#include "engine/net/http.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <set>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

// For calls that set no maxBytes of their own: 64 MiB in memory, 256 MiB into a file.
constexpr int64_t kMemoryLimit = int64_t(64) << 20, kFileLimit = int64_t(256) << 20;
// In seconds. CheckLimits falls back on it where the call's own limits would let a dead transfer
// wait forever.
constexpr double kSilenceLimit = 60;

const char* TextOf(HttpError error) {
  // Indexed by the enum's value, so the texts must stay in the order of HttpError, and a new error
  // needs its text here.
  constexpr const char* kTexts[] = {
      "",        "Malformed address",       "No connection",        "Failed",          "Timed out",
      "Aborted", "The answer is too large", "Can't write the file", "The disk is full"};
  return kTexts[int(error)];
}

int64_t MostBytes(const HttpCall& call, bool toFile) {
  return call.maxBytes > 0 ? call.maxBytes : toFile ? kFileLimit : kMemoryLimit;
}

// Bare pointers that nobody here owns: a wire has to be removed before it is destroyed, since
// OpenWire and StepByHand call through them.
std::vector<detail::HttpWire*>& wires() {
  static std::vector<detail::HttpWire*> wires;
  return wires;
}

// Opens a socket that leads to the wire of the address's port instead of the network. Such sockets pass on
// what is written at once, so that nothing is ever on its way between two steps of a test.
curl_socket_t OpenWire(curl_sockaddr& address) {
  // Prepare sends every host to an IPv4 address of this machine and keeps the port, so the port
  // alone tells the wires apart.
  const int port = ntohs(reinterpret_cast<const sockaddr_in&>(address.addr).sin_port);
  const int listener = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  sockaddr_un name{};
  name.sun_family = AF_UNIX;
  socklen_t length = sizeof name.sun_family;  // the system chooses a name
  if (!bind(listener, reinterpret_cast<const sockaddr*>(&name), length) && !listen(listener, 1)) {
    length = sizeof name;
    // Asks for the name that was chosen, since curl's socket has to connect to it.
    getsockname(listener, reinterpret_cast<sockaddr*>(&name), &length);
    for (detail::HttpWire* wire : wires()) {
      // The listener is offered to one wire after the other. The first that accepts keeps it,
      // which is why it is closed below only when none did.
      if (!wire->Accept(port, listener)) continue;
      address.family = AF_UNIX;
      address.addrlen = length;
      // Curl connects to whatever stands in this address afterwards, so overwriting it is what
      // turns the connection away from the network.
      std::memcpy(static_cast<void*>(&address.addr), &name, length);
      return socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    }
  }
  close(listener);
  return CURL_SOCKET_BAD;
}

}  // namespace

// What the network's thread does for one request. The atomic part can be read while it runs; the rest is that
// thread's own until it hands the transfer back.
struct HttpRequest::Transfer {
  // Counts signs of life: header lines, pieces of the body, progress in sending. CheckLimits looks
  // only at whether it changed, so it may wrap around.
  std::atomic<uint32_t> moves = 0;
  std::atomic<bool> connected = false, answered = false;
  // The length stays -1 while it is unknown, and also for a body that curl unpacks.
  std::atomic<int64_t> received = 0, whole = -1;

  // Weak, since the request holds the transfer. Network's active_ keeps the request alive until
  // its answer is given out.
  std::weak_ptr<HttpRequest> request;
  HttpCall call;
  CURL* curl = nullptr;
  curl_slist *headerList = nullptr, *connectTo = nullptr;
  std::unique_ptr<FileWriter> file;
  // What curl reported last, to notice when more has been sent.
  int64_t uploaded = 0;

  HttpError error = HttpError::None;
  std::string errorText;
  long status = 0;
  HttpHeaders headers;
  std::string body;

  ~Transfer() {
    // The handle goes first because it still refers to the two lists.
    curl_easy_cleanup(curl);
    curl_slist_free_all(headerList);
    curl_slist_free_all(connectTo);
  }

  void Prepare(bool byHand);
  void Finish(CURLcode result);

  // Gets one line at a time, the status line and the closing blank one included. It splits at the
  // first colon, so a value may hold more of them, as an address does. A status line is never
  // split, since its text may contain a colon. Repeated headers stay separate entries, of which
  // FindHeader takes the last.
  size_t TakeHeader(std::string_view line) {
    ++moves;
    answered = true;
    if (line.starts_with("HTTP/")) headers.clear();  // the one before was a redirect
    if (const size_t colon = line.find(':'); colon != line.npos && !line.starts_with("HTTP/")) {
      headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    }
    return line.size();
  }

  // Answers how much it took: anything else than all ends the transfer.
  size_t TakeBody(std::string_view bytes) {
    ++moves;
    // At the first piece of the body all headers are in. The status has to be fetched before
    // GoesToFile is asked, or the body would go to memory.
    if (received == 0) {
      curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
      curl_off_t length = -1;
      curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
      // Content-Length counts packed bytes but received counts unpacked ones, so for a packed body
      // the two can't be compared.
      if (!call.unpack || FindHeader(headers, "Content-Encoding").empty()) whole = length;
    }
    const bool toFile = GoesToFile();
    // The announced length counts too: with a limit of 64 MiB, an answer that announces 100 MiB
    // ends at its first piece. Without a length, the sum of what came decides.
    if (std::max(received + int64_t(bytes.size()), whole.load()) > MostBytes(call, toFile)) {
      // Set before curl is told to stop: curl then reports a write error, and Finish keeps the
      // reason found here.
      error = HttpError::TooLarge;
      return 0;
    }
    if (!toFile) {
      body += bytes;
    } else if (!OpenFile().Write(bytes)) {
      error = WhyNotWritten();
      return 0;
    }
    received += int64_t(bytes.size());
    return bytes.size();
  }

  // "Not modified" and the like leave the file as it is.
  bool GoesToFile() const { return !call.toFile.empty() && status / 100 == 2; }
  // Opened at the first write, so a failed request never touches the file. Finish opens it as
  // well, so that an empty but successful answer still makes a file.
  FileWriter& OpenFile() {
    if (!file) file = std::make_unique<FileWriter>(call.toFile);
    return *file;
  }
  // Needs the writer, so it may only be asked after OpenFile.
  HttpError WhyNotWritten() const { return file->IsDiskFull() ? HttpError::DiskFull : HttpError::NotWritten; }
};

// Sets up the handle on the thread that runs Turn. Curl keeps pointers to this object and to the
// bytes of call.body without copying them, so the transfer must neither move nor change its body
// while it runs.
void HttpRequest::Transfer::Prepare(bool byHand) {
  curl = curl_easy_init();
  if (!curl) throw std::bad_alloc();
  // The option's value goes through a variadic function that can't convert it, so numbers must be
  // passed as long or curl_off_t, exactly as curl expects.
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_URL, call.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, call.redirects ? 1L : 0L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);                     // no wait for a name server when the app closes
  set(CURLOPT_CONNECTTIMEOUT_MS, 24L * 3600'000);  // the game's clock counts
  // Also makes curl unpack the answer. Without it the body arrives as it was sent.
  if (call.unpack) set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");

  // HEAD sends no body, even if the call has one. In the other branch curl takes any request with
  // fields for a POST, so a GET with a body, a PUT or a DELETE needs its name put back.
  if (call.method == "HEAD") {
    set(CURLOPT_NOBODY, 1L);
  } else if (call.method != "GET" || !call.body.empty()) {
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(call.body.size()));
    set(CURLOPT_POSTFIELDS, call.body.data());
    if (call.method != "POST") set(CURLOPT_CUSTOMREQUEST, call.method.c_str());
  }
  for (const auto& [name, value] : call.headers) {
    // Curl reads "Name:" without a value as an order to leave that header out; "Name;" is its way
    // to send an empty one.
    headerList = curl_slist_append(headerList, (name + (value.empty() ? ";" : ": " + value)).c_str());
  }
  // An empty one keeps the library from adding its own.
  for (const char* name : {"Content-Type", "Expect"}) {
    const auto isIt = [name](const auto& header) { return EqualsIgnoreCase(header.first, name); };
    if (std::any_of(call.headers.begin(), call.headers.end(), isIt)) continue;
    headerList = curl_slist_append(headerList, (name + std::string(":")).c_str());
  }
  set(CURLOPT_HTTPHEADER, headerList);

  set(CURLOPT_HEADERDATA, this);
  set(
      CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* self) {
        // Curl passes the size of an element, which is 1 here, and then their number, so the
        // second alone is the length.
        return static_cast<Transfer*>(self)->TakeHeader({data, size});
      });
  set(CURLOPT_WRITEDATA, this);
  set(
      CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* self) {
        return static_cast<Transfer*>(self)->TakeBody({data, size});
      });
  set(CURLOPT_PREREQDATA, this);
  set(
      CURLOPT_PREREQFUNCTION, +[](void* self, char*, char*, int, int) {
        // Curl calls this once the connection stands and before the request is sent, on a reused
        // connection too. From then on the limit for connecting no longer applies.
        static_cast<Transfer*>(self)->connected = true;
        return int(CURL_PREREQFUNC_OK);
      });
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFODATA, this);
  set(
      CURLOPT_XFERINFOFUNCTION, +[](void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t uploaded) {
        Transfer& self = *static_cast<Transfer*>(data);
        // Only sending is counted here, since TakeHeader and TakeBody count what arrives. Without
        // it a long upload would look like silence.
        if (std::exchange(self.uploaded, uploaded) != uploaded) ++self.moves;
        return 0;
      });

  if (!byHand) return;
  set(CURLOPT_PROXY, "");
  // Matches any host and port and leaves the port as it was: a request for port 8080 reaches
  // OpenWire with 8080.
  connectTo = curl_slist_append(nullptr, "::127.0.0.1:");  // no name is looked up
  set(CURLOPT_CONNECT_TO, connectTo);
  set(
      CURLOPT_OPENSOCKETFUNCTION,
      +[](void*, curlsocktype, curl_sockaddr* address) { return OpenWire(*address); });
}

// The order of the cases decides which error wins. A stop beats all, then comes what TakeBody
// found, then curl's own failure, then a status from 400 up. The file is committed only if none of
// these applied. A 304 is no error and leaves the file alone.
void HttpRequest::Transfer::Finish(CURLcode result) {
  // Asked again, since an answer without a body never went through TakeBody.
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  if (result == CURLE_ABORTED_BY_CALLBACK) {
    error = HttpError::Aborted;
  } else if (error == HttpError::None && result != CURLE_OK) {
    error = HttpError::Connection;
    errorText = curl_easy_strerror(result);
  } else if (error == HttpError::None && status >= 400) {
    error = HttpError::Status;
    errorText = "HTTP " + std::to_string(status);
  } else if (error == HttpError::None && GoesToFile() && !OpenFile().Commit()) {
    error = WhyNotWritten();
  }
  file.reset();
}

// All requests of a run, and the one thread that carries them. A test's app has none: it moves the transfers
// itself between its frames.
class Network {
 public:
  using Transfer = HttpRequest::Transfer;
  using Request = std::shared_ptr<HttpRequest>;

  // The thread has to end first, as nobody else may use multi_ while it runs. Handles then leave
  // multi_ before it is cleaned up. Requests still under way end as aborted, even those that had
  // finished but weren't given out, and their callbacks are not called.
  ~Network() {
    if (thread_.joinable()) {
      closing_ = true;
      curl_multi_wakeup(multi_);
      thread_.join();
    }
    for (const auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->curl);
    running_.clear();
    for (const Request& request : active_) End(*request, HttpError::Aborted);
    begun_.clear();
    finished_.clear();
    curl_multi_cleanup(multi_);
  }

  Request Send(HttpCall call);
  static void End(HttpRequest& request, HttpError error, std::string text = "");
  static void Tell(HttpRequest& request);
  void Abort(HttpRequest& request) { Stop(request, HttpError::Aborted); }
  void Step();        // each frame
  void StepByHand();  // in place of the thread
  void WaitForAnswer(const Transfer& transfer, double seconds);

  // What was set or asked for at the start; none: the device knows.
  std::optional<Reachability> reachability = [] {
    // Any other text leaves the value unset, and the device's interfaces are asked instead.
    const std::string option = App::Current() ? App::Current()->options().network : "";
    return option == "none"      ? std::optional(Reachability::None)
           : option == "carrier" ? std::optional(Reachability::Carrier)
           : option == "local"   ? std::optional(Reachability::LocalNetwork)
                                 : std::nullopt;
  }();

 private:
  void ReadLocal(const Request& request, std::string path);
  void Stop(HttpRequest& request, HttpError reason);
  void CheckLimits(HttpRequest& request);
  void Open();
  bool Turn();  // takes what is new and moves all transfers; answers whether there was something new

  std::vector<Request> active_;         // those with a transfer, in the order of sending
  std::set<std::string> badAddresses_;  // logged in this run
  // Set by the first StepByHand and never taken back. That call has to come before the first
  // request, or the thread would be using multi_ as well.
  bool byHand_ = false;

  std::mutex lock_;  // for the three below
  std::vector<std::shared_ptr<Transfer>> begun_, stopped_, finished_;
  std::atomic<bool> closing_ = false;
  std::thread thread_;

  // The thread's own.
  CURLM* multi_ = nullptr;
  std::vector<std::shared_ptr<Transfer>> running_;
};

namespace {

Network& network() {
  return PerRun<Network>();
}

// The address as it can be sent, or "" for one that can't. Blanks and letters beyond ASCII are escaped, since
// many an address is put together from names.
std::string CheckAddress(std::string_view url) {
  const size_t scheme = url.find("://");
  if (scheme == url.npos) return "";
  const std::string name = ToLower(url.substr(0, scheme));
  if (name != "http" && name != "https") return "";
  const size_t path = std::min(url.find_first_of("/?#", scheme + 3), url.size());
  std::string checked(url.substr(0, path));
  for (const unsigned char c : url.substr(path)) {
    // Escapes byte by byte, so a letter of two bytes such as "é" becomes "%C3%A9". A "%" is left
    // as it is, so that what was escaped before isn't escaped twice: "a b%20c" becomes
    // "a%20b%20c".
    if (c == ' ' || c >= 0x7F) {
      checked += EscapeUrl(std::string_view(reinterpret_cast<const char*>(&c), 1));
    } else {
      checked += char(c);
    }
  }
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
  // Curl's parser has the last word, on the host above all; it answers 0 when it accepts.
  return curl_url_set(parsed.get(), CURLUPART_URL, checked.c_str(), 0) ? "" : checked;
}

// Name and value are put into one line as they are, so a line break in either would begin another
// header. Tabs may stand in a value but not in a name. The bytes are compared unsigned, or letters
// beyond ASCII would count as control characters.
bool IsSafeHeader(const std::pair<std::string, std::string>& header) {
  const auto isBroken = [](unsigned char c) { return c < ' ' && c != '\t'; };
  return !header.first.empty() && header.first.find_first_of(": \t") == std::string::npos &&
         std::none_of(header.first.begin(), header.first.end(), isBroken) &&
         std::none_of(header.second.begin(), header.second.end(), isBroken);
}

// The file that an address of the game's own files means, or "".
std::string ContentPath(std::string_view url) {
  constexpr std::string_view kScheme = "jar:", kInside = "!/assets/";
  const size_t inside = url.find(kInside);
  const std::string_view path = url.substr(inside == url.npos ? kScheme.size() : inside + kInside.size());
  for (const std::string& segment : Split(path, '/')) {
    // A step upwards could lead out of the content folder. Names that merely contain two dots are
    // allowed.
    if (segment == "..") return "";
  }
  return ContentFolder() + "/" + std::string(path);
}

}  // namespace

// Always answers a request, even for a call that can't be sent. Its callbacks are attached only
// after this returns, so nothing here may tell them at once: they would be missed.
Network::Request Network::Send(HttpCall call) {
  auto request = std::make_shared<HttpRequest>();
  request->call_ = std::move(call);
  request->begun_ = request->lastMove_ = Time().GameTime();
  if (!IsPlaying()) {
    End(*request, HttpError::Aborted);
    return request;
  }
  const std::string& url = request->call_.url;
  if (url.starts_with("file://")) {
    ReadLocal(request, url.substr(7));
    return request;
  }
  if (url.starts_with("jar:")) {
    ReadLocal(request, ContentPath(url));
    return request;
  }
  const std::string address = CheckAddress(url);
  const bool isBad = address.empty() ||
                     !std::all_of(request->call_.headers.begin(), request->call_.headers.end(), IsSafeHeader);
  // Stands after the local addresses, so files can still be read when the network is forbidden.
  if (isBad || IsNetworkForbidden()) {
    // Each such address is logged once in a run, however often it is asked for.
    if (isBad && badAddresses_.insert(url).second) LogWarning("Malformed address \"" + url + "\"");
    // Posted, so that the caller has its request and its callback in place before the failure is
    // told.
    PostToMain([request, isBad] {
      End(*request, isBad ? HttpError::BadAddress : HttpError::Connection);
      Tell(*request);
    });
    return request;
  }

  if (!multi_) Open();
  auto transfer = std::make_shared<Transfer>();
  transfer->request = request;
  // The thread works on a copy of its own. Only that copy gets the escaped address; the request
  // keeps the one it was given.
  transfer->call = request->call_;
  transfer->call.url = address;
  request->transfer_ = transfer;
  // Keeps the request alive until Step gives out its answer, even if the caller dropped it.
  active_.push_back(request);
  {
    const std::lock_guard guard(lock_);
    begun_.push_back(std::move(transfer));
  }
  if (byHand_) return request;
  if (!thread_.joinable()) {
    thread_ = std::thread([this] {
      while (!closing_) {
        Turn();
        // Sleeps until a socket or one of curl's timers needs work, or for a minute at most. A
        // wakeup that comes between Turn and this call isn't lost: curl then ends the next poll at
        // once.
        curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
      }
    });
  }
  curl_multi_wakeup(multi_);
  return request;
}

void Network::Open() {
  // Once for the whole process, while multi_ belongs to one Network.
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  multi_ = ready == CURLE_OK ? curl_multi_init() : nullptr;
  if (!multi_) throw std::runtime_error("the network can't be used");
  // CURLOPT_NOSIGNAL leaves this signal to the program, which it would end by default.
  signal(SIGPIPE, SIG_IGN);  // a peer may hang up while it is written to
  // Further transfers wait inside curl for a free connection. Their limits run meanwhile, since
  // these count from the sending.
  curl_multi_setopt(multi_, CURLMOPT_MAX_TOTAL_CONNECTIONS, 64L);
}

void Network::ReadLocal(const Request& request, std::string path) {
  struct Found {
    HttpError error = HttpError::None;
    std::string body;
  };
  const auto found = std::make_shared<Found>();
  // Works on copies and writes only into found; the request itself is touched in the second
  // function, when the work is over.
  const auto work = [found, path, call = request->call_] {
    const std::optional<int64_t> size = FileSize(path);
    const bool toFile = !call.toFile.empty();
    std::optional<std::string> bytes;
    // The size is asked first, so that a file that is too large is never read into memory.
    if (size && *size > MostBytes(call, toFile)) {
      found->error = HttpError::TooLarge;
    } else if (!size || !(bytes = ReadFile(path))) {
      found->error = HttpError::Connection;
    } else if (toFile) {
      // A file that is to be copied onto itself is left as it is, and that counts as success.
      if (call.toFile != path && !WriteFile(call.toFile, *bytes)) found->error = HttpError::NotWritten;
    } else {
      found->body = std::move(*bytes);
    }
  };
  RunInBackground(work, [request, found] {
    // Without a transfer Stop can only leave its mark, so the reading runs to its end and the mark
    // replaces its result here.
    const HttpError error = request->stopped_ != HttpError::None ? request->stopped_ : found->error;
    request->body_ = std::move(found->body);
    // Lets callers treat a local file like an answer from a server.
    if (error == HttpError::None) request->status_ = 200;
    End(*request, error, error == HttpError::Connection ? "No such file" : "");
    Tell(*request);
  });
}

// Only records the result; Tell must follow if callbacks are waiting. An empty text is replaced by
// the usual one for the error.
void Network::End(HttpRequest& request, HttpError error, std::string text) {
  request.done_ = true;
  request.error_ = error;
  request.errorText_ = text.empty() ? TextOf(error) : std::move(text);
}

void Network::Tell(HttpRequest& request) {
  // The list is emptied before the first call, so no callback runs twice, and one that adds
  // another doesn't disturb the loop. That other one gets a Tell of its own from OnDone.
  for (const auto& callback : std::exchange(request.callbacks_, {})) {
    try {
      callback(request);
    } catch (...) {
      LogCurrentException("answer to a request");
    }
  }
}

// Only asks for the end: the request is done when Turn has finished the transfer and a later Step
// picks it up. The first reason stays, so an abort can't turn into a time-out.
void Network::Stop(HttpRequest& request, HttpError reason) {
  if (request.done_ || request.stopped_ != HttpError::None) return;
  request.stopped_ = reason;
  if (!request.transfer_) return;
  const std::lock_guard guard(lock_);
  stopped_.push_back(request.transfer_);
  // Otherwise the thread might sleep on for up to a minute.
  if (thread_.joinable()) curl_multi_wakeup(multi_);
}

void Network::CheckLimits(HttpRequest& request) {
  const Transfer& transfer = *request.transfer_;
  const double now = Time().GameTime();
  // Read once, so that the number compared is also the one kept. The time of the last move is thus
  // that of the frame that noticed it.
  if (const uint32_t moves = transfer.moves; moves != request.moves_) {
    request.moves_ = moves;
    request.lastMove_ = now;
  }
  const HttpLimits& limits = request.call_.limits;
  // A limit of 0 or less is none.
  const auto isOver = [now](double limit, double since) { return limit > 0 && now - since >= limit; };
  double silence = limits.silence;
  // Without limits of its own a call may be silent for 60 seconds. If only firstByte is set, say
  // to 90, that alone counts until the answer begins, and the 60 seconds of silence after it. A
  // limit on the whole makes this one needless.
  if (silence <= 0 && limits.whole <= 0 && (transfer.answered || limits.firstByte <= 0))
    silence = kSilenceLimit;
  // The limits for connecting and for the first byte count from the sending and lapse once that
  // point is reached. Silence counts from the last move.
  if ((!transfer.connected && isOver(limits.connect, request.begun_)) ||
      (!transfer.answered && isOver(limits.firstByte, request.begun_)) ||
      isOver(silence, request.lastMove_) || isOver(limits.whole, request.begun_)) {
    Stop(request, HttpError::TimedOut);
  }
}

void Network::Step() {
  if (active_.empty()) return;
  std::vector<std::shared_ptr<Transfer>> finished;
  {
    const std::lock_guard guard(lock_);
    // Taken out under the lock and told without it: a callback may send or abort a request, which
    // takes the same lock.
    finished.swap(finished_);
  }
  for (const std::shared_ptr<Transfer>& transfer : finished) {
    // Can't be empty, as active_ still holds the request. This pointer then keeps it alive while
    // its callbacks run.
    const Request request = transfer->request.lock();
    std::erase(active_, request);
    request->status_ = int(transfer->status);
    request->headers_ = std::move(transfer->headers);
    request->body_ = std::move(transfer->body);
    // One that was complete before its time-out reached it is complete; an abort stays one.
    const bool isStopped = request->stopped_ == HttpError::Aborted ||
                           (request->stopped_ != HttpError::None && transfer->error == HttpError::Aborted);
    // Finish calls every stopped transfer aborted. Only the reason kept by Stop tells a time-out
    // from an abort.
    End(*request, isStopped ? request->stopped_ : transfer->error, isStopped ? "" : transfer->errorText);
    Tell(*request);
  }
  // What has just been given out is no longer in active_, so a long frame can't time out an answer
  // that was already there.
  for (size_t i = 0; i < active_.size(); ++i) CheckLimits(*active_[i]);
}

// New transfers start before stops are handled, so one that was sent and aborted between two turns
// is found in running_ and ends as aborted.
bool Network::Turn() {
  std::vector<std::shared_ptr<Transfer>> begun, stopped, finished;
  {
    const std::lock_guard guard(lock_);
    begun.swap(begun_);
    stopped.swap(stopped_);
  }
  for (auto& transfer : begun) {
    transfer->Prepare(byHand_);
    curl_multi_add_handle(multi_, transfer->curl);
    running_.push_back(std::move(transfer));
  }
  const auto finish = [&](const Transfer* transfer, CURLcode result) {
    const auto place =
        std::find_if(running_.begin(), running_.end(), [&](const auto& t) { return t.get() == transfer; });
    if (place == running_.end()) return;  // it had ended before it was stopped
    (*place)->Finish(result);
    curl_multi_remove_handle(multi_, (*place)->curl);
    finished.push_back(std::move(*place));
    running_.erase(place);
  };
  int count = 0;
  curl_multi_perform(multi_, &count);
  while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
    if (message->msg != CURLMSG_DONE) continue;
    Transfer* transfer = nullptr;
    // Copied now, because the message is no longer valid once finish has removed the handle.
    const CURLcode result = message->data.result;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    finish(transfer, result);
  }
  // Comes after the completed ones, so a transfer that completed in this very turn keeps its
  // result. No callback here makes curl return this code, so in Finish it always means a stop.
  for (const auto& transfer : stopped) finish(transfer.get(), CURLE_ABORTED_BY_CALLBACK);
  const bool isNew = !begun.empty() || !stopped.empty() || !finished.empty();
  if (!finished.empty()) {
    // From here on the main thread may read the transfer's plain fields; the lock makes them
    // visible to it.
    const std::lock_guard guard(lock_);
    finished_.insert(finished_.end(), std::make_move_iterator(finished.begin()),
                     std::make_move_iterator(finished.end()));
  }
  return isNew;
}

// Blocks the caller until headers arrive, the transfer ends or the time is up. The end has to be
// checked too, since a failed connection never counts as answered. The request isn't done by this:
// its result still comes with the next Step. By hand it makes one step and ignores the seconds.
void Network::WaitForAnswer(const Transfer& transfer, double seconds) {
  if (byHand_) return StepByHand();
  using Moments = std::chrono::steady_clock;
  const auto end = Moments::now() + std::chrono::duration<double>(seconds);
  const auto isFinished = [&] {
    const std::lock_guard guard(lock_);
    return std::ranges::any_of(finished_, [&](const auto& each) { return each.get() == &transfer; });
  };
  while (!transfer.answered && !isFinished() && Moments::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

void Network::StepByHand() {
  // Only the first step sets this, so a later SetReachability lasts.
  if (!std::exchange(byHand_, true)) reachability = Reachability::LocalNetwork;
  if (active_.empty()) return;
  // Goes on until neither curl nor a wire has anything left to do, so an exchange gets as far as
  // it can within one step.
  for (bool moved = true; moved;) {
    moved = Turn();
    for (size_t i = 0; i < wires().size(); ++i) moved |= wires()[i]->Move();
    int ready = 0;
    long wait = -1;
    curl_multi_poll(multi_, nullptr, 0, 0, &ready);
    curl_multi_timeout(multi_, &wait);
    // A wait of 0 is a timer that is due now; -1 means there is none.
    moved |= ready > 0 || wait == 0;
  }
}

// Searches from the end, so the last of several equal names wins. The result points into the given
// headers, or to a lasting empty text, and must not outlive them.
const std::string& FindHeader(const HttpHeaders& headers, std::string_view name) {
  static const std::string none;
  for (size_t i = headers.size(); i-- > 0;) {
    if (EqualsIgnoreCase(headers[i].first, name)) return headers[i].second;
  }
  return none;
}

HttpCall PostForm(std::string url, const HttpHeaders& fields) {
  std::string body;
  for (const auto& [name, value] : fields) {
    // The fields a = "1 2" and b = "x&y" give "a=1%202&b=x%26y". After the first field the body is
    // never empty, as it holds at least the "=".
    body += (body.empty() ? "" : "&") + EscapeUrl(name) + "=" + EscapeUrl(value);
  }
  return {.url = std::move(url),
          .method = "POST",
          .body = std::move(body),
          .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}};
}

HttpCall PostJson(std::string url, std::string json) {
  return {.url = std::move(url),
          .method = "POST",
          .body = std::move(json),
          .headers = {{"Content-Type", "application/json"}}};
}

int64_t HttpRequest::BytesReceived() const {
  // Local files have no transfer. For the others the count stays readable after the end, and it
  // counts unpacked bytes where curl unpacks.
  return transfer_ ? transfer_->received.load() : int64_t(body_.size());
}

bool HttpRequest::HasReachedPeer() const {
  return transfer_ && transfer_->connected;
}

// 50 of 200 bytes give 0.25. While the length is unknown it is 0 and jumps to 1 at the end. A
// failed request stays where it was.
float HttpRequest::Progress() const {
  if (done_ && error_ == HttpError::None) return 1;
  const int64_t whole = transfer_ ? transfer_->whole.load() : 0;
  return whole > 0 ? float(double(transfer_->received) / double(whole)) : 0;
}

void HttpRequest::Abort() {
  if (!done_) network().Abort(*this);
}

void HttpRequest::OnDone(std::function<void(HttpRequest&)> callback, Ref<Tracked> owner) {
  // Whether there is an owner is decided now, whether it still exists only when the answer comes.
  // A callback whose owner has gone by then is skipped.
  if (owner.Identity()) {
    callback = [owner = std::move(owner), callback = std::move(callback)](HttpRequest& request) {
      if (owner) callback(request);
    };
  }
  callbacks_.push_back(std::move(callback));
  // Even for a finished request the callback comes later, never from within this call. The posted
  // function holds the request until then. If several are added, the first Tell calls them all and
  // the others find nothing.
  if (done_) PostToMain([self = shared_from_this()] { Network::Tell(*self); });
}

std::shared_ptr<HttpRequest> SendHttp(HttpCall call, std::function<void(HttpRequest&)> done,
                                      Ref<Tracked> owner) {
  std::shared_ptr<HttpRequest> request = network().Send(std::move(call));
  if (done) request->OnDone(std::move(done), std::move(owner));
  return request;
}

// Meant for one part of an address, not for a whole one, since it escapes the separators too: "/"
// is 0x2F and becomes "%2F".
std::string EscapeUrl(std::string_view text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string escaped;
  for (const unsigned char c : text) {
    if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
        std::string_view("-_.~").find(char(c)) != std::string_view::npos) {
      escaped += char(c);
    } else {
      escaped += {'%', kDigits[c >> 4], kDigits[c & 15]};
    }
  }
  return escaped;
}

std::string UnescapeUrl(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const std::optional<std::string> byte =
        text[i] == '%' && i + 2 < text.size() ? FromHex(text.substr(i + 1, 2)) : std::nullopt;
    plain += byte ? *byte : std::string(1, text[i]);
    if (byte) i += 2;
  }
  return plain;
}

// A value that was set beats the device. Otherwise the highest kind among the running interfaces
// counts, which relies on the order of the enum. It tells that an interface is up, not that any
// server can be reached.
Reachability NetworkReachability() {
  if (network().reachability) return *network().reachability;
  ifaddrs* all = nullptr;
  Reachability found = Reachability::None;
  if (getifaddrs(&all)) return found;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    // An interface may come without an address.
    if (!one->ifa_addr || !(one->ifa_flags & IFF_RUNNING) || (one->ifa_flags & IFF_LOOPBACK)) continue;
    if (one->ifa_addr->sa_family != AF_INET && one->ifa_addr->sa_family != AF_INET6) continue;
    const std::string_view name = one->ifa_name;
    const bool isCarrier = name.starts_with("wwan") || name.starts_with("rmnet") || name.starts_with("ppp");
    found = std::max(found, isCarrier ? Reachability::Carrier : Reachability::LocalNetwork);
  }
  freeifaddrs(all);
  return found;
}

void SetReachability(Reachability reachability) {
  network().reachability = reachability;
}
bool IsNetworkForbidden() {
  // An unset value isn't None, so a device that is merely offline still tries, and the request
  // fails in curl.
  return network().reachability == Reachability::None;
}

void HttpRequest::WaitForAnswer(double seconds) {
  if (!done_ && transfer_) network().WaitForAnswer(*transfer_, seconds);
}

namespace detail {
void AddHttpWire(HttpWire& wire) {
  wires().push_back(&wire);
}
void RemoveHttpWire(HttpWire& wire) {
  std::erase(wires(), &wire);
}
void StepHttp() {
  network().StepByHand();
}
}  // namespace detail

namespace {
// Gives out answers and checks limits once a frame. StepByHand only moves the transfers, so tests
// need this step as well.
[[maybe_unused]] const bool httpRegistered = AddFrameStep(FrameStep::MainQueue, [] { network().Step(); });
}  // namespace

}  // namespace engine
