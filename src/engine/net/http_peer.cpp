/*
 * Serves HTTP/1.1 over non-blocking sockets with no thread of its own: all work happens in Move,
 * which has to be called again and again, as Serve does. Sockets come from Accept, which queues
 * them in Parts::coming, or from the listeners that Listen opens. What is accepted becomes a
 * Connection, which gathers bytes in in_, cuts one request out of them, asks Parts::Find for the
 * answer and sends it from out_ once it is due. Due times go by PeerTime, so under an app they
 * follow its clock.
 */
#include "engine/net/http_peer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/app/app.h"
#include "engine/data/text.h"

namespace engine {
namespace {

// Under an app delays follow its real time, which a test may steer; without one the system's clock
// is fetched once and kept.
double PeerTime() {
  if (App::Current()) return Time().RealTime();
  static const auto seconds = Clock::SystemSource().seconds;
  return seconds();
}

using TlsContext = std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)>;

// With a fresh key and a certificate that vouches for itself.
TlsContext MakeTls() {
  TlsContext context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 24 * 3600);
  X509_set_pubkey(certificate.get(), key.get());
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"),
                             -1, -1, 0);
  // Issuer and subject are one name and the key signs its own certificate, so a client that checks
  // the chain refuses it. Signing comes last, as it covers the fields set before.
  X509_set_issuer_name(certificate.get(), name);
  X509_sign(certificate.get(), key.get(), EVP_sha256());
  SSL_CTX_use_certificate(context.get(), certificate.get());
  SSL_CTX_use_PrivateKey(context.get(), key.get());
  return context;
}

// Owns its socket and SSL object. Only one answer is under way: answer_ stays set from the request
// until the last byte is out, and later requests wait in in_ meanwhile.
class Connection {
 public:
  Connection(int socket, SSL_CTX* tls) : socket_(socket) {
    if (!tls) return;
    tls_ = SSL_new(tls);
    SSL_set_fd(tls_, socket);
    SSL_set_accept_state(tls_);
  }
  Connection(Connection&& other) noexcept { *this = std::move(other); }
  // The source is left with what this one had, so each socket is closed once, also when the vector
  // grows or erases. A new field has to be swapped here too, or it is lost on the way.
  Connection& operator=(Connection&& other) noexcept {
    std::swap(socket_, other.socket_);
    std::swap(tls_, other.tls_);
    std::swap(in_, other.in_);
    std::swap(out_, other.out_);
    std::swap(rest_, other.rest_);
    std::swap(sent_, other.sent_);
    std::swap(answer_, other.answer_);
    std::swap(isOpen_, other.isOpen_);
    return *this;
  }
  ~Connection() {
    SSL_free(tls_);
    if (socket_ >= 0) close(socket_);
  }

  int socket() const { return socket_; }
  bool IsOpen() const { return isOpen_; }
  bool HasToWrite() const { return !out_.empty(); }
  // When the next answer is due, in seconds of the clock.
  double DueAt() const { return answer_ ? answer_->second : 1e300; }

  // One round of reading, answering and sending. Answers whether anything changed, because Serve
  // repeats it until nothing does.
  template <class Handler>
  bool Move(const Handler& handler) {
    bool moved = Read();
    if (!answer_ && out_.empty()) {
      if (in_.size() > kLargestRequest) {
        in_.clear();
        // What is left of such a request would be taken for the next one, so closeAfter 0 hangs up
        // as soon as the head is out.
        answer_.emplace(HttpPeer::Answer{.status = 413, .closeAfter = 0}, PeerTime());
        moved = true;
      } else if (std::optional<HttpPeer::Asked> asked = TakeRequest()) {
        HttpPeer::Answer answer = handler(*asked);
        const double due = PeerTime() + answer.delay;
        answer_.emplace(std::move(answer), due);
        moved = true;
      }
    }
    if (answer_ && out_.empty() && PeerTime() >= answer_->second) {
      // The first turn writes the head, with the body unless that comes byte by byte. Later turns
      // send one byte: of "abc" in rest_, "a" goes out and "bc" stays.
      out_ = rest_.empty() ? Write(answer_->first) : std::exchange(rest_, rest_.substr(1)).substr(0, 1);
      moved = true;
    }
    return Send() || moved;
  }

 private:
  // With what stands before the body.
  static constexpr size_t kLargestRequest = HttpPeer::kLargestBody + 65'536;

  bool Read() {
    char bytes[16384];
    bool moved = false;
    // Ends at most one buffer above the limit, so a client that sends without end can't fill the
    // memory.
    while (isOpen_ && in_.size() <= kLargestRequest) {
      const ssize_t count = tls_ ? SSL_read(tls_, bytes, sizeof bytes) : read(socket_, bytes, sizeof bytes);
      if (count > 0) {
        in_.append(bytes, size_t(count));
        moved = true;
      } else {
        // Having nothing to read for now keeps it open; the end of the stream or another error
        // closes it, which counts as a change.
        isOpen_ = tls_ ? WantsMore(int(count)) : count < 0 && (errno == EAGAIN || errno == EINTR);
        return moved || !isOpen_;
      }
    }
    return moved;
  }

  bool Send() {
    bool moved = false;
    while (isOpen_ && !out_.empty()) {
      const ssize_t count = tls_ ? SSL_write(tls_, out_.data() + sent_, int(out_.size() - sent_))
                                 : send(socket_, out_.data() + sent_, out_.size() - sent_, MSG_NOSIGNAL);
      if (count <= 0) {
        isOpen_ = tls_ ? WantsMore(int(count)) : errno == EAGAIN || errno == EINTR;
        return moved;
      }
      moved = true;
      sent_ += size_t(count);
      if (sent_ < out_.size()) continue;
      out_.clear();
      sent_ = 0;
      // All of out_ has gone. A stalled answer gets a due time out of reach but stays in answer_,
      // so the client waits on an open connection. With bytes left, the next time counts from the
      // last due time, not from now, so lateness doesn't add up.
      if (answer_->first.closeAfter >= 0) isOpen_ = false;
      if (answer_->first.stallAfter >= 0) {
        answer_->second = 1e300;
      } else if (!rest_.empty()) {
        answer_->second += answer_->first.byteEvery;
      } else {
        answer_.reset();
      }
    }
    return moved;
  }

  // Whether OpenSSL just waits for the socket, as it also does during the handshake, which runs
  // inside SSL_read and SSL_write. Any other error ends the connection.
  bool WantsMore(int result) const {
    const int error = SSL_get_error(tls_, result);
    return error == SSL_ERROR_WANT_READ || error == SSL_ERROR_WANT_WRITE;
  }

  // Takes the first request off in_, or nothing until its whole body is there. With "POST /a
  // HTTP/1.1", "Content-Length: 2" and the body "hi", end is 35, the body begins at 39 and 41
  // bytes are erased; what follows belongs to the next request.
  std::optional<HttpPeer::Asked> TakeRequest() {
    const size_t end = in_.find("\r\n\r\n");
    if (end == in_.npos) return std::nullopt;
    HttpPeer::Asked asked;
    const std::vector<std::string> lines = Split(std::string_view(in_).substr(0, end), '\n');
    for (size_t i = 1; i < lines.size(); ++i) {
      const size_t colon = lines[i].find(':');
      if (colon == std::string::npos) continue;
      asked.headers.emplace_back(Trim(lines[i].substr(0, colon)), Trim(lines[i].substr(colon + 1)));
    }
    const size_t size = size_t(ParseInt(FindHeader(asked.headers, "Content-Length")).value_or(0));
    if (in_.size() - end - 4 < size) return std::nullopt;
    std::vector<std::string> words = Split(Trim(lines[0]), ' ');
    // A broken first line may have fewer words; words[0] and words[1] have to exist.
    words.resize(3);
    asked.method = std::move(words[0]);
    asked.path = std::move(words[1]);
    asked.body = in_.substr(end + 4, size);
    in_.erase(0, end + 4 + size);
    return asked;
  }

  std::string Write(const HttpPeer::Answer& answer) {
    std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Answer\r\n";
    if (FindHeader(answer.headers, "Content-Length").empty()) {
      text += "Content-Length: " + std::to_string(answer.body.size()) + "\r\n";
    }
    for (const auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
    text += "\r\n";
    if (answer.byteEvery > 0) {
      rest_ = answer.body;
      return text;
    }
    // An unset one is -1, so the larger is the one that was set. The length still names the whole
    // body: "hello" with closeAfter 2 promises 5 bytes, sends "he" and hangs up.
    const int64_t cut = std::max(answer.stallAfter, answer.closeAfter);
    return text + answer.body.substr(0, cut < 0 ? std::string::npos : size_t(cut));
  }

  int socket_ = -1;
  SSL* tls_ = nullptr;
  std::string in_, out_;
  std::string rest_;                                           // of a body that comes byte by byte
  size_t sent_ = 0;                                            // of what goes out
  std::optional<std::pair<HttpPeer::Answer, double>> answer_;  // the one under way, and when it is due
  bool isOpen_ = true;
};

}  // namespace

struct HttpPeer::Parts {
  int ports[2] = {};  // of http and of https
  // -1 until Listen; Find records requests only while it is so.
  int listeners[2] = {-1, -1};
  TlsContext tls{nullptr, SSL_CTX_free};
  std::map<std::string, Answer, std::less<>> byPath;
  std::function<Answer(const Asked&)> byFunction;
  std::vector<Asked> asked;
  std::vector<std::pair<int, bool>> coming;  // sockets to take one from, and whether it is https
  std::vector<Connection> connections;

  Answer Find(const Asked& question) {
    if (listeners[0] < 0) asked.push_back(question);
    // "/a?x=1" is looked up as "/a"; without a '?' the whole path counts. A fixed path goes before
    // the function.
    const auto found = byPath.find(std::string_view(question.path).substr(0, question.path.find('?')));
    if (found != byPath.end()) return found->second;
    return byFunction ? byFunction(question) : Answer{.status = 404, .body = "nothing there"};
  }
  void Take(int listener, bool isSecure) {
    const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
    if (socket < 0) return;
    if (isSecure && !tls) tls = MakeTls();
    connections.emplace_back(socket, isSecure ? tls.get() : nullptr);
  }
};

HttpPeer::HttpPeer() : parts_(new Parts) {
  signal(SIGPIPE, SIG_IGN);  // a client may hang up in the middle of TLS
  // Nothing is bound to these ports: until Listen they only let Accept recognize its own. The
  // first peer has 20001 and 20002, the next 20003 and 20004.
  static int lastPort = 20'000;
  for (int& port : parts_->ports) port = ++lastPort;
  detail::AddHttpWire(*this);
}

HttpPeer::~HttpPeer() {
  detail::RemoveHttpWire(*this);
  for (const int listener : parts_->listeners) {
    if (listener >= 0) close(listener);
  }
}

std::string HttpPeer::Url(std::string_view path) const {
  return "http://127.0.0.1:" + std::to_string(parts_->ports[0]) + std::string(path);
}
std::string HttpPeer::UnsignedUrl(std::string_view path) const {
  return "https://127.0.0.1:" + std::to_string(parts_->ports[1]) + std::string(path);
}

void HttpPeer::Answers(std::string_view path, Answer answer) {
  parts_->byPath.insert_or_assign(std::string(path), std::move(answer));
}
void HttpPeer::Answers(std::function<Answer(const Asked&)> answer) {
  parts_->byFunction = std::move(answer);
}
const std::vector<HttpPeer::Asked>& HttpPeer::asked() const {
  return parts_->asked;
}

bool HttpPeer::Accept(int port, int listener) {
  for (int i = 0; i < 2; ++i) {
    if (port != parts_->ports[i]) continue;
    parts_->coming.emplace_back(listener, i == 1);
    return true;
  }
  return false;
}

bool HttpPeer::Move() {
  bool moved = !parts_->coming.empty();
  // Accept made these listeners the peer's own; each gives one connection and is closed.
  for (const auto& [listener, isSecure] : std::exchange(parts_->coming, {})) {
    parts_->Take(listener, isSecure);
    close(listener);
  }
  for (Connection& connection : parts_->connections) {
    moved |= connection.Move([this](const Asked& asked) { return parts_->Find(asked); });
  }
  std::erase_if(parts_->connections, [](const Connection& connection) { return !connection.IsOpen(); });
  return moved;
}

std::string HttpPeer::Listen(int port, bool toNetwork) {
  for (int i = 0; i < 2; ++i) {
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    // Kept before anything can fail, so that the destructor closes it after an error too.
    parts_->listeners[i] = listener;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // 8080 gives http 8080 and https 8081. With 0 the system chooses, and getsockname below finds
    // out what Url has to name.
    address.sin_port = htons(uint16_t(port ? port + i : 0));
    address.sin_addr.s_addr = htonl(toNetwork ? INADDR_ANY : INADDR_LOOPBACK);
    const int yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) || listen(listener, 64)) {
      return "Port " + std::to_string(port + i) + " is taken.";
    }
    socklen_t length = sizeof address;
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    parts_->ports[i] = ntohs(address.sin_port);
  }
  return "";
}

// Moves all that can move, then sleeps in poll until something comes or is due. It returns when
// the time is up and no answer is due before the end; hasLooked ensures one look at the sockets
// even with 0 seconds.
void HttpPeer::Serve(double seconds) {
  const double end = PeerTime() + seconds;
  for (bool hasLooked = false;; hasLooked = true) {
    while (Move()) {
    }
    double wake = end;
    std::vector<pollfd> sockets;
    for (const int listener : parts_->listeners) sockets.push_back({listener, POLLIN, 0});
    for (const Connection& connection : parts_->connections) {
      // A socket can usually be written to, so asking for POLLOUT with nothing to send would end
      // every poll at once.
      sockets.push_back({connection.socket(), short(POLLIN | (connection.HasToWrite() ? POLLOUT : 0)), 0});
      wake = std::min(wake, connection.DueAt());
    }
    const double wait = wake - PeerTime();
    if (wait <= 0 && wake == end && hasLooked) return;
    // Rounded up, so that it doesn't spin just before an answer is due: 0.4 ms becomes 1.
    poll(sockets.data(), sockets.size(), int(std::clamp(std::ceil(wait * 1000), 0.0, 1000.0)));
    for (int i = 0; i < 2; ++i) parts_->Take(parts_->listeners[i], i == 1);
  }
}

}  // namespace engine
