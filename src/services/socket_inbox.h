#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "engine/net/web_socket.h"

// A talk whose texts wait until the game takes them in a step of its own.
class SocketInbox : public engine::SocketTalk {
 public:
  explicit SocketInbox(size_t longestText) { longest = longestText; }
  std::vector<std::string> Take();
  bool IsOpen() const;  // or on its way; the last texts may still be here

  void OnText(std::string_view text, double) override;
  void OnGone(std::string_view) override;

 private:
  mutable std::mutex lock_;
  std::vector<std::string> texts_;
  bool isOpen_ = true;
};
