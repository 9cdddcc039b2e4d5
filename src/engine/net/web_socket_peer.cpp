/*
 * Lets WebSocket clients in by path, over a port with libwebsockets or in memory as a SocketWire.
 * Either way the request becomes an Asked and goes to the handler of its path; an Answer with a
 * talk lets the client in, one without it refuses. On the network, Move drives everything: the
 * library's callbacks run inside it and find their talk by the connection. In memory the caller
 * holds the talk, and `talks` isn't used.
 */
#include "engine/net/web_socket_peer.h"

#include <libwebsockets.h>

#include "engine/data/text.h"
#include "engine/net/socket_frames.h"

namespace engine {

struct WebSocketPeer::Parts {
  int port = 0;
  std::map<std::string, std::function<Answer(const Asked&)>, std::less<>> byPath;
  lws_context* context = nullptr;
  std::map<lws*, detail::SocketFrames> talks;

  Answer Find(const Asked& asked) const {
    const auto found = byPath.find(asked.path);
    return found == byPath.end() ? Answer{} : found->second(asked);
  }

  static std::string Uri(lws* connection) {
    char text[2048];
    for (const lws_token_indexes kind : {WSI_TOKEN_GET_URI, WSI_TOKEN_POST_URI}) {
      if (lws_hdr_copy(connection, text, sizeof text, kind) > 0) return text;
    }
    return "";
  }
  static Asked Read(lws* connection, bool isSocket) {
    Asked asked{Uri(connection), "", isSocket};
    char text[2048];
    // The library hands out the query in pieces, split at '&', and they are joined again here:
    // "a=1" and "b=2" give "a=1&b=2".
    for (int i = 0; lws_hdr_copy_fragment(connection, text, sizeof text, WSI_TOKEN_HTTP_URI_ARGS, i) > 0;
         ++i) {
      asked.query += (i ? "&" : "") + std::string(text);
    }
    return asked;
  }

  // Tells why nobody may enter.
  static int Refuse(lws* connection, const Answer& answer) {
    // lws_write needs LWS_PRE free bytes in front of what it sends. The same buffer serves first
    // for the headers and then, once these are written, for the body.
    std::string bytes(LWS_PRE + 2048, '\0');
    unsigned char* const start = reinterpret_cast<unsigned char*>(bytes.data()) + LWS_PRE;
    unsigned char *place = start, *const end = start + 2048;
    if (lws_add_http_common_headers(connection, unsigned(answer.status), answer.contentType.c_str(),
                                    answer.body.size(), &place, end) ||
        lws_finalize_write_http_header(connection, start, &place, end)) {
      return -1;
    }
    bytes.replace(LWS_PRE, std::string::npos, answer.body);
    lws_write(connection, reinterpret_cast<unsigned char*>(bytes.data()) + LWS_PRE, answer.body.size(),
              LWS_WRITE_HTTP_FINAL);
    // Not zero, so that the upgrade is refused, and not negative, which the plain HTTP case takes
    // for a failure to answer.
    return 1;
  }

  int Hear(lws* connection, lws_callback_reasons reason, void* bytes, size_t size) {
    const auto found = talks.find(connection);
    switch (reason) {
      case LWS_CALLBACK_HTTP: {
        if (Refuse(connection, Find(Read(connection, false))) < 0) return -1;
        return lws_http_transaction_completed(connection) ? -1 : 0;
      }
      case LWS_CALLBACK_HTTP_CONFIRM_UPGRADE: {
        const Answer answer = Find(Read(connection, true));
        if (!answer.talk) return Refuse(connection, answer);
        // The talk is kept from here on but hears OnOpen only when the handshake is done. An old
        // entry under the same pointer is replaced.
        talks.insert_or_assign(connection, detail::SocketFrames(answer.talk));
        return 0;
      }
      case LWS_CALLBACK_ESTABLISHED:
        if (found == talks.end()) return -1;
        found->second.talk().OnOpen(detail::SocketTime());
        found->second.Announce(connection);
        return 0;
      case LWS_CALLBACK_RECEIVE:
        return found == talks.end() ? -1 : found->second.Receive(connection, bytes, size);
      case LWS_CALLBACK_SERVER_WRITEABLE: return found == talks.end() ? -1 : found->second.Write(connection);
      case LWS_CALLBACK_CLOSED:
      case LWS_CALLBACK_WSI_DESTROY: {
        // Both endings can come for one connection. The first takes the talk out of the map and
        // the second finds nothing, so OnGone is said once.
        const auto gone = talks.extract(connection);
        if (gone) gone.mapped().talk().OnGone("the client hung up");
        return 0;
      }
      default: return 0;
    }
  }

  static int OnNews(lws* connection, lws_callback_reasons reason, void*, void* bytes, size_t size) {
    // Some callbacks come without a connection, and they are passed over.
    lws_context* const context = connection ? lws_get_context(connection) : nullptr;
    Parts* const self = context ? static_cast<Parts*>(lws_context_user(context)) : nullptr;
    return self ? self->Hear(connection, reason, bytes, size) : 0;
  }
};

WebSocketPeer::WebSocketPeer(int port) : parts_(new Parts) {
  static int lastPort = 30'000;
  // Port 0 asks for one of its own: the first such peer gets 30001, the next 30002.
  parts_->port = port ? port : ++lastPort;
  detail::AddSocketWire(*this);
}

WebSocketPeer::~WebSocketPeer() {
  detail::RemoveSocketWire(*this);
  // Destroying the context still calls back into Parts, to tell the open talks that they are gone.
  // So it happens here, while parts_ is whole.
  if (parts_->context) lws_context_destroy(parts_->context);
}

int WebSocketPeer::port() const {
  return parts_->port;
}
std::string WebSocketPeer::Url(std::string_view path) const {
  return "ws://127.0.0.1:" + std::to_string(parts_->port) + std::string(path);
}

void WebSocketPeer::Answers(std::string_view path, std::function<Answer(const Asked&)> answer) {
  // Erased first because emplace leaves an existing entry as it is. An empty function therefore
  // just removes the path.
  parts_->byPath.erase(std::string(path));
  if (answer) parts_->byPath.emplace(path, std::move(answer));
}

bool WebSocketPeer::Listen(bool toNetwork) {
  static const lws_protocols protocols[] = {{"", &Parts::OnNews, 0, 4096, 0, nullptr, 0}, {}};
  lws_set_log_level(0, nullptr);
  lws_context_creation_info info{};
  info.port = parts_->port;
  info.iface = toNetwork ? nullptr : "127.0.0.1";
  info.protocols = protocols;
  info.gid = info.uid = -1;
  // With the second option a port that is taken makes the context fail, and Listen returns false.
  info.options = LWS_SERVER_OPTION_DISABLE_IPV6 | LWS_SERVER_OPTION_FAIL_UPON_UNABLE_TO_BIND;
  info.fd_limit_per_thread = 1024;
  info.user = parts_.get();
  parts_->context = lws_create_context(&info);
  return parts_->context;
}

void WebSocketPeer::Step() {
  if (onStep) onStep();
}

void WebSocketPeer::Move() {
  Step();
  const auto serve = [this] {
    // A negative timeout makes the library do what is ready and return without waiting.
    if (parts_->context) lws_service(parts_->context, -1);
  };
  serve();  // hears
  for (auto& [connection, frames] : parts_->talks) {
    frames.talk().Move(detail::SocketTime());
    frames.Announce(connection);
  }
  serve();  // and answers
}

std::shared_ptr<SocketTalk> WebSocketPeer::Enter(const std::string& path, std::string& why) {
  // "/p?a=1" is split into "/p" and "a=1". Without a '?' both minimums stop at the end, and the
  // query is empty.
  const size_t query = std::min(path.find('?'), path.size());
  const Answer answer = parts_->Find({path.substr(0, query), path.substr(std::min(query + 1, path.size()))});
  why = "HTTP " + std::to_string(answer.status);
  return answer.talk;
}

}  // namespace engine
