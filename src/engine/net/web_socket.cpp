/*
 * Carries the game's WebSocket talks, over libwebsockets on a thread of its own or, for a test's
 * app, in memory between frames. Begin reads the address and posts the call to the inbox. On the
 * thread, Carry runs the posted jobs and MoveCalls dials as soon as a lookup has brought
 * addresses; OnNews then turns the library's callbacks into what the talk hears. In a test,
 * StepByHand passes texts between the talk and its partner from a registered SocketWire. Calls
 * under way belong to the carrying side alone, and other threads reach them through the inbox.
 */
#include "engine/net/web_socket.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <libwebsockets.h>
#include <netdb.h>

#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/net/http.h"
#include "engine/net/socket_frames.h"

namespace engine {
namespace {

std::vector<detail::SocketWire*>& socketWires() {
  static std::vector<detail::SocketWire*> wires;
  return wires;
}
// Compares pointers without following them, so it may be asked about a wire that is already
// destroyed, provided that one was removed from the list.
bool IsThere(const detail::SocketWire* wire) {
  return std::find(socketWires().begin(), socketWires().end(), wire) != socketWires().end();
}

struct Place {
  bool isSecure = false;
  std::string host, path;  // the path with its query
  int port = 0;
};

std::optional<Place> ReadPlace(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
  // The flag lets the parser accept "ws" and "wss" even where curl itself can't speak them; the
  // scheme is checked below.
  if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME)) return std::nullopt;
  const auto part = [&](CURLUPart which) {
    char* text = nullptr;
    curl_url_get(parsed.get(), which, &text, 0);
    std::string copy = text ? text : "";
    curl_free(text);
    return copy;
  };
  const std::string scheme = part(CURLUPART_SCHEME), port = part(CURLUPART_PORT),
                    query = part(CURLUPART_QUERY);
  if (scheme != "ws" && scheme != "wss") return std::nullopt;
  Place place{scheme == "wss", part(CURLUPART_HOST),
              part(CURLUPART_PATH) + (query.empty() ? "" : "?" + query)};
  // Without a port in the address, "wss" gets 443 and "ws" gets 80. Path "/x" with query "y=1" has
  // become "/x?y=1" above.
  place.port = !port.empty() ? std::atoi(port.c_str()) : place.isSecure ? 443 : 80;
  if (place.host.empty()) return std::nullopt;
  return place;
}

// What other threads leave for the one that carries the talks. A search for a name may outlive the run.
struct Inbox {
  std::mutex lock;
  std::vector<std::function<void()>> jobs;
  lws_context* context = nullptr;

  // May be called from any thread. Before the context is set, jobs just wait for the first round
  // of Carry; afterwards the cancel wakes the service loop. The lock also keeps the context from
  // being withdrawn and destroyed in the middle of this.
  void Post(std::function<void()> job) {
    const std::lock_guard guard(lock);
    jobs.push_back(std::move(job));
    if (context) lws_cancel_service(context);
  }
  // Empties the list under the lock but lets the caller run the jobs outside it, so that a job may
  // post another without a deadlock.
  std::vector<std::function<void()>> Take() {
    const std::lock_guard guard(lock);
    return std::exchange(jobs, {});
  }
  void SetContext(lws_context* now) {
    const std::lock_guard guard(lock);
    context = now;
  }
};

// The numeric addresses of a host. Nobody waits for it: a name server may be silent for long.
void FindAddresses(std::string host, std::function<void(std::vector<std::string>)> found) {
  // An IPv6 host stands in brackets in an address, but the lookup wants it bare: "[::1]" becomes
  // "::1".
  if (host.starts_with('[')) host = host.substr(1, host.size() - 2);
  std::thread([host = std::move(host), found = std::move(found)] {
    std::vector<std::string> addresses;
    addrinfo hints{}, *all = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    if (!getaddrinfo(host.c_str(), nullptr, &hints, &all)) {
      for (const addrinfo* one = all; one; one = one->ai_next) {
        char text[NI_MAXHOST];
        if (getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST))
          continue;
        addresses.emplace_back(text);
      }
      freeaddrinfo(all);
    }
    // Called with an empty list too when the lookup fails. Otherwise the call would never count as
    // found and would wait for ever.
    found(std::move(addresses));
  }).detach();
}

// First waits for isFound, then has a connection while an address is tried, then isOpen. isOver
// lets MoveCalls drop it. The initial `why` is what the talk hears when the lookup found no
// address.
struct SocketCall {
  Place place;
  detail::SocketFrames frames;
  std::vector<std::string> addresses = {};  // still to be tried, the next one last
  lws* connection = nullptr;
  bool isFound = false, isOpen = false, isOver = false;
  std::string why = "the server's name is unknown";
};

// A call in a test, and the server's side of it.
struct CallInMemory {
  std::shared_ptr<SocketTalk> ours, theirs;
  detail::SocketWire* wire;
};
// What a run that has ended leaves behind: the servers hear of it in the next one.
std::vector<CallInMemory>& abandoned() {
  static std::vector<CallInMemory> calls;
  return calls;
}

}  // namespace

// All talks of a run, and the one thread that carries them. A test's app has none: their texts cross between
// its frames.
class SocketCarrier {
 public:
  ~SocketCarrier() {
    if (thread_.joinable()) {
      // Set before the empty job is posted: that job only wakes the service loop, which then sees
      // the flag and ends.
      isClosing_ = true;
      inbox_->Post([] {});
      thread_.join();
    }
    std::move(inMemory_.begin(), inMemory_.end(), std::back_inserter(abandoned()));
  }

  void Begin(std::string url, std::shared_ptr<SocketTalk> talk);
  void Post(std::function<void()> action) { inbox_->Post(std::move(action)); }
  void StepByHand();

 private:
  void BeginInMemory(const Place& place, const std::shared_ptr<SocketTalk>& talk);
  static bool MoveInMemory(CallInMemory& call);

  // On the thread.
  void Carry();
  void Dial(SocketCall& call);
  double MoveCalls();
  static int OnNews(lws* connection, lws_callback_reasons reason, void* user, void* bytes, size_t size);

  // Shared with the detached lookup threads, which may post after the carrier is gone. Their jobs
  // are then never run.
  const std::shared_ptr<Inbox> inbox_ = std::make_shared<Inbox>();
  std::atomic<bool> isClosing_ = false;
  std::thread thread_;
  std::vector<std::shared_ptr<SocketCall>> calls_;  // the thread's own
  lws_context* context_ = nullptr;

  bool byHand_ = false;
  std::vector<CallInMemory> inMemory_;
};

// Where the address can't be used, the talk hears OnGone at once, on the caller's thread.
// Otherwise everything it hears comes later, from the carrying thread or from StepByHand.
void SocketCarrier::Begin(std::string url, std::shared_ptr<SocketTalk> talk) {
  const std::optional<Place> place = ReadPlace(url);
  if (!place || IsNetworkForbidden()) {
    return talk->OnGone(place ? "there is no network" : "the address can't be read");
  }
  if (byHand_) return Post([this, place, talk] { BeginInMemory(*place, talk); });
  if (!thread_.joinable()) thread_ = std::thread([this] { Carry(); });
  const auto call = std::make_shared<SocketCall>(SocketCall{*place, detail::SocketFrames(talk)});
  Post([this, call] { calls_.push_back(call); });
  FindAddresses(place->host, [inbox = inbox_, call](std::vector<std::string> addresses) {
    // Dial takes addresses from the back, so turning the list round keeps the lookup's order: a, b
    // is stored as b, a, and a is tried first.
    std::reverse(addresses.begin(), addresses.end());
    inbox->Post([call, addresses = std::move(addresses)] {
      call->addresses = addresses;
      call->isFound = true;
    });
  });
}

void SocketCarrier::Carry() {
  lws_set_log_level(0, nullptr);
  const lws_protocols protocols[] = {{"", &SocketCarrier::OnNews, 0, 4096, 0, nullptr, 0}, {}};
  lws_context_creation_info info{};
  info.port = CONTEXT_PORT_NO_LISTEN;
  info.protocols = protocols;
  info.gid = info.uid = -1;
  info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
  info.fd_limit_per_thread = 64;  // else it makes room for as many as the system allows
  context_ = lws_create_context(&info);
  if (!context_) return LogError("WebSockets can't be used");
  inbox_->SetContext(context_);
  lws_sorted_usec_list_t alarm{};
  while (!isClosing_) {
    for (const auto& job : inbox_->Take()) job();
    // MoveCalls gives a point in time, and this makes it a wait. What is overdue gives 0, and
    // kNever is cut to an hour, since it wouldn't fit into microseconds. Something due in 2.5
    // seconds sets the alarm to 2500001 microseconds. The alarm does nothing but end the wait in
    // lws_service.
    const double wait = std::clamp(MoveCalls() - detail::SocketTime(), 0.0, 3600.0);
    lws_sul_schedule(
        context_, 0, &alarm, [](lws_sorted_usec_list_t*) {}, lws_usec_t(wait * 1e6) + 1);
    lws_service(context_, 0);
  }
  // The alarm is a local that hangs in the context's list, so it is taken out first. The inbox
  // then forgets the context before it is destroyed, or a Post from another thread could still use
  // it.
  lws_sul_cancel(&alarm);
  inbox_->SetContext(nullptr);
  lws_context_destroy(context_);
}

// Gives each call its turn and returns the earliest time at which an open talk wants to move.
// Talks that start new calls from here only post them, so calls_ doesn't change under the loop.
double SocketCarrier::MoveCalls() {
  double next = SocketTalk::kNever;
  for (const std::shared_ptr<SocketCall>& call : calls_) {
    SocketTalk& talk = call->frames.talk();
    if (call->isOpen) {
      if (!talk.HangsUp()) next = std::min(next, talk.Move(detail::SocketTime()));
      call->frames.Announce(call->connection);
    } else if (talk.HangsUp()) {
      // The talk gave up before the line opened. A connection being made is told to die, and
      // OnNews clears the pointer when it has; only a later round then marks the call as over. The
      // talk hears no OnGone this way.
      if (call->connection) lws_set_timeout(call->connection, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_ASYNC);
      call->isOver = !call->connection;
    } else if (call->isFound && !call->connection) {
      Dial(*call);
    }
  }
  std::erase_if(calls_, [](const std::shared_ptr<SocketCall>& call) { return call->isOver; });
  return next;
}

void SocketCarrier::Dial(SocketCall& call) {
  const std::string host = call.place.host + ":" + std::to_string(call.place.port);
  // A null result means that the try failed at once, so the next address follows. One that fails
  // later comes back here through MoveCalls, with the addresses that are left.
  while (!call.connection && !call.addresses.empty()) {
    const std::string address = std::move(call.addresses.back());
    call.addresses.pop_back();
    lws_client_connect_info info{};
    info.context = context_;
    info.address = address.c_str();
    info.port = call.place.port;
    info.path = call.place.path.c_str();
    // The connection goes to the numeric address, but the server is still told the name and port
    // that were asked for.
    info.host = host.c_str();
    info.ssl_connection = call.place.isSecure ? LCCSCF_USE_SSL : 0;
    info.alpn = "http/1.1";
    info.local_protocol_name = "";
    // A bare pointer. It holds because a call leaves calls_ only after its connection has been
    // cleared, and OnNews takes the pointer from the connection at the same moment.
    info.userdata = &call;
    info.pwsi = &call.connection;
    call.connection = lws_client_connect_via_info(&info);
  }
  if (call.connection) return;
  // No address is left. The talk hears the reason of the last failure that OnNews noted.
  call.isOver = true;
  call.frames.talk().OnGone(call.why);
}

int SocketCarrier::OnNews(lws* connection, lws_callback_reasons reason, void* user, void* bytes,
                          size_t size) {
  // Null for callbacks that belong to no call, and for a connection whose end has been dealt with.
  // So a destroy that follows an error or a close isn't counted twice.
  SocketCall* const call = static_cast<SocketCall*>(user);
  if (!call) return 0;
  switch (reason) {
    case LWS_CALLBACK_CLIENT_ESTABLISHED:
      call->isOpen = true;
      call->frames.talk().OnOpen(detail::SocketTime());
      call->frames.Announce(connection);
      return 0;
    case LWS_CALLBACK_CLIENT_RECEIVE: return call->frames.Receive(connection, bytes, size);
    case LWS_CALLBACK_CLIENT_WRITEABLE: return call->frames.Write(connection);
    case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
      call->why = bytes ? std::string(static_cast<const char*>(bytes), size) : "no connection";
      [[fallthrough]];
    case LWS_CALLBACK_CLIENT_CLOSED:
    case LWS_CALLBACK_WSI_DESTROY:
      lws_set_wsi_user(connection, nullptr);  // whatever it still says is no news of this call
      call->connection = nullptr;
      if (!std::exchange(call->isOpen, false)) return 0;  // perhaps the next address does better
      call->isOver = true;
      call->frames.talk().OnGone("the server hung up");
      return 0;
    default: return 0;
  }
}

// Only the port picks the server; the host's name isn't looked at. The first wire with that port
// decides, even if it refuses.
void SocketCarrier::BeginInMemory(const Place& place, const std::shared_ptr<SocketTalk>& talk) {
  if (talk->HangsUp()) return;
  for (detail::SocketWire* wire : socketWires()) {
    if (wire->port() != place.port) continue;
    std::string why;
    const std::shared_ptr<SocketTalk> theirs = wire->Enter(place.path, why);
    if (!theirs) return talk->OnGone(why);
    inMemory_.push_back({talk, theirs, wire});
    theirs->OnOpen(Time().RealTime());
    talk->OnOpen(Time().RealTime());
    return;
  }
  talk->OnGone("nobody answers");
}

bool SocketCarrier::MoveInMemory(CallInMemory& call) {
  // Copies the pointers, so both talks live on after call.theirs is reset. That reset is the mark
  // by which StepByHand removes the call.
  const auto [ours, theirs, wire] = call;
  const double now = Time().RealTime();
  if (!IsThere(wire)) {
    call.theirs.reset();
    ours->OnGone("the server is gone");
    return true;
  }
  ours->Move(now);
  theirs->Move(now);
  bool moved = false;
  std::string text;
  for (; ours->TakeSaid(text); moved = true) theirs->Hear(text, now);
  for (; theirs->TakeSaid(text); moved = true) ours->Hear(text, now);
  // A hang-up counts only in a round in which no text crossed, so the last words arrive before
  // OnGone. The result tells StepByHand whether another round is needed.
  if (moved || !(ours->HangsUp() || theirs->HangsUp())) return moved;
  call.theirs.reset();
  ours->OnGone("the server hung up");
  theirs->OnGone("the client hung up");
  return true;
}

void SocketCarrier::StepByHand() {
  byHand_ = true;
  if (!App::Current()) return;
  for (const CallInMemory& call : std::exchange(abandoned(), {})) {
    if (IsThere(call.wire)) call.theirs->OnGone("the client is gone");
  }
  // Goes by index, because an iterator would break if a step added or removed a wire.
  for (size_t i = 0; i < socketWires().size(); ++i) socketWires()[i]->Step();
  // Goes on until a round has neither jobs nor texts, so a question, its answer and what follows
  // from it can all cross before one frame. Two ends that answer each other without end would keep
  // it here.
  for (bool moved = true; moved;) {
    const std::vector<std::function<void()>> jobs = inbox_->Take();
    moved = !jobs.empty();
    for (const auto& job : jobs) job();
    for (size_t i = 0; i < inMemory_.size(); ++i) moved |= MoveInMemory(inMemory_[i]);
    std::erase_if(inMemory_, [](const CallInMemory& call) { return !call.theirs; });
  }
}

void CallSocket(std::string url, std::shared_ptr<SocketTalk> talk) {
  PerRun<SocketCarrier>().Begin(std::move(url), std::move(talk));
}
void OnSocketThread(std::function<void()> action) {
  PerRun<SocketCarrier>().Post(std::move(action));
}

namespace detail {
void AddSocketWire(SocketWire& wire) {
  socketWires().push_back(&wire);
}
void RemoveSocketWire(SocketWire& wire) {
  std::erase(socketWires(), &wire);
}
void StepSockets() {
  PerRun<SocketCarrier>().StepByHand();
}
}  // namespace detail

}  // namespace engine
