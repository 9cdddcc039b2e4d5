#pragma once

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/net/socket_io_server.h"
#include "online/net/client_handler.h"

// A battle server that keeps what the game says and answers as it is told.
struct BattleServer {
  WebSocketPeer peer;
  SocketIoServer server{peer};
  std::vector<std::string> requests;  // the latest are the last
  std::map<int, Json> replies;        // by the request's type; without one it stays silent
  int64_t client = 0;

  BattleServer() {
    server.onCome = [this](int64_t came) { client = came; };
    server.onEvent = [this](int64_t, const std::string& event, const Json& request, const auto& answer) {
      EXPECT_EQ(event, "request");
      requests.push_back((answer ? "? " : "") + request.Dump());
      const auto reply = replies.find(int(request["type"].AsInt()));
      if (answer && reply != replies.end()) answer(reply->second);
    };
    ConfigManager::Instance()->configsFrb->newBattleUrl = server.Url();
  }
  void Push(std::string_view json) { server.Push(client, "message", Json::Parse(json).value); }
  std::vector<std::string> Take() { return std::exchange(requests, {}); }
  // The numbers of all requests of that kind since the last question.
  std::vector<int> Sent(Mutiplayer::RequestType type) {
    std::vector<int> numbers;
    for (const std::string& request : Take()) {
      const Json json = Json::Parse(request.substr(request.find('{'))).value;
      if (json["type"].AsInt() == int(type)) numbers.push_back(int(json["data"].AsInt()));
    }
    return numbers;
  }
};
