#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"
#include "engine/time/event.h"

// A message that a server pushes to this device.
struct CloudMessage {
  std::string id, from, to, type, priority, collapseKey, rawData;
  int timeToLive = 0;
  bool opened = false;  // by the player, from outside the game
  engine::OrderedMap<std::string, std::string> data;
  bool hasNotification = false;
  std::string title, body;
};

// The cloud's messages. On a phone its own service brings them; here the server of the setting "pushUrl"
// does, over a WebSocket. All events come on the main thread, also while the game is minimised.
class CloudMessages {
 public:
  engine::Event<const std::string&> onToken;
  engine::Event<const CloudMessage&> onMessage;

  bool IsThere() const;  // somebody sends some
  // Answers in a later step: the device's token, or why there is none.
  void RequestToken(std::function<void(const std::string& token, const std::string& error)> done);
  void Subscribe(const std::string& topic);
  void Unsubscribe(const std::string& topic);
  void Step();  // brings what has come

 private:
  void Listen();
  std::vector<std::string> topics_;
  std::vector<std::function<void()>> answers_;
  std::shared_ptr<class SocketInbox> arrived_;
  double nextCall_ = 0;  // of real time
};

// Those of this run.
CloudMessages& cloudMessages();
