#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/data/json.h"
#include "engine/net/socket_io.h"
#include "engine/net/web_socket_peer.h"

namespace engine {

// The server's end of Socket.IO, at "/socket.io/" of a WebSocket server. Everything happens within that one's
// steps: in a TestApp before each frame, else while it moves.
class SocketIoServer {
 public:
  using Client = int64_t;                           // a number for each connection, never used twice
  using Answer = std::function<void(const Json&)>;  // can be called later, or never

  explicit SocketIoServer(WebSocketPeer& peer);  // which must outlive it
  ~SocketIoServer();

  std::function<void(Client)> onCome;
  // An event with its first argument; `answer` is empty where none is wanted.
  std::function<void(Client, const std::string& event, const Json& argument, const Answer& answer)> onEvent;
  std::function<void(Client)> onGone;  // within Close, too

  // To who is gone nothing is sent.
  void Push(Client client, std::string_view event, const Json& argument);
  void Close(Client client);
  // What a client calls.
  std::string Url() const;

 private:
  WebSocketPeer::Answer Open(const WebSocketPeer::Asked& asked);
  void Hear(Client client, const SocketIoNews& news);

  WebSocketPeer& peer_;
  std::map<Client, std::shared_ptr<SocketIoHost>> hosts_;
  Client last_ = 0;
};

}  // namespace engine
