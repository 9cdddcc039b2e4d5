#pragma once

#include "engine/data/random.h"
#include "engine/files/database.h"
#include "engine/net/web_socket_peer.h"
#include "engine/time/clock.h"
#include "kit/arena/players.h"
#include "kit/arena/service.h"
#include "kit/arena/songs.h"

namespace arena {

// What all services share, and who calls them.
class House {
 public:
  static constexpr const char* kThisMachine = "127.0.0.1";
  struct Wires {
    engine::HttpPeer& http;
    engine::WebSocketPeer& sockets;           // of battles and of services
    engine::WebSocketPeer& developerSockets;  // battles of their own for who has "gm_battle_mode"
  };
  struct Options {
    std::string folder;               // of what lasts
    std::string project;              // with assets/ and build/
    std::string host = kThisMachine;  // as the players call it
    engine::Clock::Source clock = engine::Clock::SystemSource();
    std::function<void(const std::string&)> say = {};  // takes a line for each thing that happens
    std::vector<Words> commands = {};                  // done before the players' folders are written
    uint64_t seed = 1;
  };
  House(const Wires& wires, Options options);
  ~House();

  // ---- For services

  std::string Url(std::string_view path) const;        // of the arena, by HTTP
  std::string SocketUrl(std::string_view path) const;  // by WebSocket
  engine::UtcTime Now() const;                         // `tools/arena do clock` moves it

  using Rows = std::vector<engine::Database::Row>;
  Rows Sql(std::string_view sql, const std::vector<engine::Database::Value>& values = {});

  // Whoever calls that path by WebSocket hears what is pushed there. Push answers how many do.
  void OpenSocket(const std::string& path);
  int Push(const std::string& path, const std::string& text);

  void Furnish();  // writes the players' folders anew
  void TellBattleEnd(BattleEnd end) { ends_.push_back(std::move(end)); }
  void Say(const std::string& line) const;

  const std::vector<std::shared_ptr<MadePlayer>>& players() const { return players_.records; }
  Songs& songs() { return songs_; }
  engine::Random& dice() { return dice_; }
  const Wires& wires() const { return wires_; }
  const Options& options() const { return options_; }
  bool IsOpenToHome() const { return options_.host != kThisMachine; }  // to the home's network, that is
  std::vector<std::string> playerFolders = {"one", "two"};

  // ---- For who runs it

  // Answers what was done, or what could be.
  std::string Do(const Words& words);

 private:
  class Listener;
  void Step();  // with each of the sockets
  Answer AnswerTo(const engine::HttpPeer::Asked& asked);
  Answer Find(const Request& request);
  std::optional<std::string> DoOwn(const Words& words);
  // Calls a service, with all that it changes in one transaction.
  template <class Call>
  std::invoke_result_t<Call> Whole(const Call& call);

  Wires wires_;
  Options options_;
  engine::Database database_;
  MadePlayers players_;
  Songs songs_;
  engine::Random dice_;
  std::vector<std::unique_ptr<Service>> services_;
  std::map<std::string, std::vector<std::weak_ptr<Listener>>> listeners_;
  std::vector<BattleEnd> ends_;         // not told yet
  int depth_ = 0;                       // of calls in calls
  bool hasBegun_ = false;               // the transaction
  double clockAhead_ = 0;               // seconds
  double delay_ = 0;                    // before each answer
  std::map<std::string, int> failing_;  // statuses by the beginnings of paths
};

// "90s", "+3d", "-10m", "2h": seconds; none for what is no span of time.
std::optional<double> ReadSpan(std::string_view text);
// 32 letters that nobody guesses.
std::string NewSecret();

}  // namespace arena
