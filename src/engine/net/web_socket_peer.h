#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/net/web_socket.h"

namespace engine {

// A WebSocket server on this machine: for tests, and for playing by hand. In a TestApp it is there at once,
// and texts cross in memory, on the test's clock. Anywhere else it takes connections once it listens, and
// whoever made it calls Move again and again.
class WebSocketPeer : public detail::SocketWire {
 public:
  struct Asked {
    std::string path, query;  // "/socket.io/" and "EIO=4&transport=websocket"
    bool isSocket = true;     // false: by plain HTTP
  };
  // Somebody who talks with them, or a status and a text that say why not.
  struct Answer {
    std::shared_ptr<SocketTalk> talk = {};
    int status = 404;
    std::string body = "nothing there";
    std::string contentType = "text/plain";
  };

  explicit WebSocketPeer(int port = 0);  // 0: any that is free
  ~WebSocketPeer() override;

  int port() const override;
  std::string Url(std::string_view path) const;  // "ws://127.0.0.1:PORT" and the path

  // Who answers for a path; each other one is 404.
  void Answers(std::string_view path, std::function<Answer(const Asked&)> answer);

  // Called in each step, for what becomes due with time.
  std::function<void()> onStep;

  // Takes real connections from now on: of this machine alone, or of its whole network. False when the port
  // is taken.
  bool Listen(bool toNetwork = false);
  // Does what there is to do now, and never waits.
  void Move();

  void Step() override;
  std::shared_ptr<SocketTalk> Enter(const std::string& path, std::string& why) override;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
