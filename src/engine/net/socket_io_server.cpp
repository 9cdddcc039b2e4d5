/*
 * Puts a Socket.IO handler on one path of a WebSocket peer and keeps the host of each connection
 * in a map, under the client's number. A request arrives in Open, which checks it and makes the
 * host; what the host hears comes back through Hear, which hands it to the callbacks. The map
 * decides who still counts: news of a client that has left it are dropped.
 */
#include "engine/net/socket_io_server.h"

#include "engine/data/text.h"

namespace engine {
namespace {

constexpr std::string_view kPath = "/socket.io/";

WebSocketPeer::Answer Refuse(int code, const char* message) {
  return {.status = 400,
          .body = Json::Object({{"code", code}, {"message", message}}).Dump(),
          .contentType = "application/json"};
}

}  // namespace

SocketIoServer::SocketIoServer(WebSocketPeer& peer) : peer_(peer) {
  peer.Answers(kPath, [this](const WebSocketPeer::Asked& asked) { return Open(asked); });
}

// The path is given back first, so that no request reaches this object any more. The peer may hold
// the hosts longer, and their listeners capture `this`, so each is told to leave, after which it
// brings no news.
SocketIoServer::~SocketIoServer() {
  peer_.Answers(kPath, {});
  for (const auto& [client, host] : hosts_) host->Leave();
}

std::string SocketIoServer::Url() const {
  return peer_.Url(std::string(kPath) + "?EIO=4&transport=websocket");
}

WebSocketPeer::Answer SocketIoServer::Open(const WebSocketPeer::Asked& asked) {
  std::string version, transport;
  for (const std::string& part : Split(asked.query, '&')) {
    if (part.starts_with("EIO=")) version = part.substr(4);
    if (part.starts_with("transport=")) transport = part.substr(10);
  }
  if (transport != "websocket" || !asked.isSocket) return Refuse(0, "Transport unknown");
  if (version != "4") return Refuse(5, "Unsupported protocol version");
  const Client client = ++last_;
  const auto hear = [this, client](const SocketIoNews& news) { Hear(client, news); };
  return {.talk = hosts_[client] = std::make_shared<SocketIoHost>(hear, "c" + std::to_string(client))};
}

void SocketIoServer::Hear(Client client, const SocketIoNews& news) {
  const auto found = hosts_.find(client);
  if (found == hosts_.end()) return;
  // Keeps the host alive past the erase below, since IsOpen is asked afterwards. It stays true
  // once a connection has opened, so one that ended before its onCome gets no onGone either.
  const std::shared_ptr<SocketIoHost> host = found->second;
  if (news.kind == SocketIoNews::Kind::Open) {
    if (onCome) onCome(client);
  } else if (news.kind == SocketIoNews::Kind::Event) {
    Answer answer;
    if (news.id != SocketIoNews::kNone) {
      answer = [host, id = news.id](const Json& argument) { host->Answer(id, argument); };
    }
    if (onEvent) onEvent(client, news.name, news.arguments[0], answer);
  } else if (news.kind == SocketIoNews::Kind::Close) {
    hosts_.erase(client);
    if (onGone && host->IsOpen()) onGone(client);
  }
}

void SocketIoServer::Push(Client client, std::string_view event, const Json& argument) {
  if (const auto found = hosts_.find(client); found != hosts_.end()) found->second->Emit(event, argument);
}

void SocketIoServer::Close(Client client) {
  const auto found = hosts_.find(client);
  if (found == hosts_.end()) return;
  const std::shared_ptr<SocketIoHost> host = found->second;
  // Erased before Leave and onGone: a second Close from within the callback finds nothing, and
  // onGone comes once.
  hosts_.erase(found);
  host->Leave();
  if (onGone && host->IsOpen()) onGone(client);
}

}  // namespace engine
