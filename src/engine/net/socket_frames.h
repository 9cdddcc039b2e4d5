#pragma once

#include <memory>
#include <string>

#include "engine/net/web_socket.h"

struct lws;

namespace engine::detail {

// Seconds of the clock by which talks over a real network go.
double SocketTime();

// Carries one talk over a connection of libwebsockets.
class SocketFrames {
 public:
  explicit SocketFrames(std::shared_ptr<SocketTalk> talk) : talk_(std::move(talk)) {}
  SocketTalk& talk() const { return *talk_; }

  // For the library's callbacks, which return what these do.
  int Receive(lws* connection, const void* bytes, size_t size);
  int Write(lws* connection);
  // Lets the library call Write, if there is anything to do.
  void Announce(lws* connection);

 private:
  std::shared_ptr<SocketTalk> talk_;
  std::string coming_;  // the beginning of a text
  bool isEnding_ = false;
};

}  // namespace engine::detail
