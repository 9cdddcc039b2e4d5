/*
 * Measures how long a battle server takes to answer a score while 200 players are connected. Arena
 * opens its ports, forks and serves from the child, while the parent holds one Player per seat,
 * each a small WebSocket client. Battle logs them in and seats them in rooms; then Play sends
 * scores on a schedule and looks for each one in what comes back. The waits queue up in answers_,
 * and ScoreAnswer takes one per round as its manual time.
 */
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "kit/arena/battles/battles.h"
#include "kit/arena/house.h"

using arena::RequestType;

namespace {

// 200 players at four a room make 50 rooms, and a score from each every 0.35 s is about 570 a
// second.
constexpr int kPlayers = 200, kInRoom = 4;
constexpr double kEvery = 0.35;  // seconds from score to score, as the game sends them

double Now() {
  static const auto seconds = engine::Clock::SystemSource().seconds;
  return seconds();
}

// The process of tools/arena: the same house, called in the same way.
struct Arena {
  std::string folder = "/tmp/arena-XXXXXX";
  engine::HttpPeer http;
  engine::WebSocketPeer battles, developerBattles;
  pid_t process = -1;

  Arena() {
    // The ports open before the fork, so the parent knows their numbers and its players can
    // connect even before the child begins to serve.
    const bool isOpen =
        mkdtemp(folder.data()) && http.Listen(0).empty() && battles.Listen() && developerBattles.Listen();
    if (!isOpen) throw std::runtime_error("the arena can't open");
    process = fork();
    if (process == 0) Run();
  }
  ~Arena() {
    if (process > 0) kill(process, SIGKILL), waitpid(process, nullptr, 0);
    DeleteFolder(folder);
  }
  // The child must not get back into its copy of the benchmark: the loop has no end, and noexcept
  // turns a throw into the end of the process.
  [[noreturn]] void Run() noexcept {
    arena::House house({http, battles, developerBattles},
                       {.folder = folder, .project = SourceAssetsFolder() + "/.."});
    while (true) {
      http.Serve(0.01);
      battles.Move();
      developerBattles.Move();
    }
  }
};

// A game reduced to its line: it reads no more than it must, so that the arena is what takes the time.
class Player {
 public:
  explicit Player(int port) : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {}, .sin_zero = {}};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int yes = 1;
    // Without this the system may hold back a small frame until earlier bytes are acknowledged,
    // and that delay would count as the arena's.
    setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    if (connect(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address))
      throw std::runtime_error("no connection");
    Send(
        "GET /socket.io/?EIO=4&transport=websocket HTTP/1.1\r\nHost: 127.0.0.1\r\nUpgrade: websocket\r\n"
        "Connection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
        "Sec-WebSocket-Key: MDEyMzQ1Njc4OWFiY2RlZg==\r\n\r\n");
    while (coming_.find("\r\n\r\n") == coming_.npos) Wait();
    // Only the HTTP answer is cut off; bytes after the blank line may already belong to the first
    // frame.
    coming_.erase(0, coming_.find("\r\n\r\n") + 4);
    Say("40");
    WaitFor("40");
  }
  Player(const Player&) = delete;
  ~Player() { close(socket_); }

  int socket() const { return socket_; }

  void Ask(RequestType type, const Json& data, const char* sign = "42") {
    Say(sign + Json::Array({"request", Json::Object({{"type", int(type)}, {"data", data}})}).Dump());
  }
  // For what comes before the play: waits for the answer.
  Json Do(RequestType type, const Json& data = {}) {
    // 421 is an event that asks for an acknowledgement with id 1, and 431 is that acknowledgement.
    // One id is enough because Do waits before the next request; substr(3) leaves the JSON array
    // that holds the answer.
    Ask(type, data, "421");
    const Json answer = Json::Parse(WaitFor("431").substr(3)).value[0];
    if (answer["result_code"].AsInt() != int(arena::Result::Ok)) throw std::runtime_error(answer.Dump());
    return answer;
  }

  // Takes what has come; false when the line is gone.
  bool Read() {
    char bytes[65'536];
    const ssize_t count = recv(socket_, bytes, sizeof bytes, 0);
    if (count > 0) coming_.append(bytes, size_t(count));
    return count > 0;
  }
  // The next whole text of what was read.
  std::optional<std::string> Next() {
    const auto byte = [this](size_t i) { return size_t(uint8_t(coming_[i])); };
    if (coming_.size() < 4) return std::nullopt;
    const bool isLong = byte(1) == 126;
    // A length byte of 126 says that the next two bytes hold the size, high byte first: 1 and 44
    // give 256 + 44 = 300, and the text starts at 4 instead of 2.
    const size_t start = isLong ? 4 : 2, size = isLong ? byte(2) << 8 | byte(3) : byte(1);
    if (coming_.size() < start + size) return std::nullopt;
    std::string text = coming_.substr(start, size);
    coming_.erase(0, start + size);
    if (text == "2") Say("3");  // is it still there?
    return text;
  }

 private:
  void Send(const std::string& bytes) const {
    // MSG_NOSIGNAL makes a closed line an error here instead of a SIGPIPE that ends the process; a
    // partial send counts as a failure too.
    if (send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) != ssize_t(bytes.size()))
      throw std::runtime_error("the arena takes nothing");
  }
  void Say(const std::string& text) const {
    std::string frame = "\x81";
    // 0x80 marks the frame as masked and the low bits hold the length: 5 characters give 0x85.
    // From 126 on, two length bytes follow 0xFE, enough for 65,535.
    if (text.size() < 126) frame += char(0x80 | text.size());
    else frame += {char(0xFE), char(text.size() >> 8), char(text.size())};
    Send(frame + std::string(4, '\0') + text);  // masked with zeros
  }
  void Wait() {
    pollfd one{socket_, POLLIN, 0};
    if (poll(&one, 1, 20'000) < 1 || !Read()) throw std::runtime_error("the arena is silent");
  }
  std::string WaitFor(std::string_view beginning) {
    for (;; Wait()) {
      // Texts already read are looked through before the socket is waited for again; those that
      // don't match are dropped.
      while (const auto text = Next()) {
        if (text->starts_with(beginning)) return *text;
      }
    }
  }

  int socket_;
  std::string coming_;
};

// All players in battle, each with a new score every moment.
class Battle {
 public:
  explicit Battle(int port) {
    for (int i = 0; i < kPlayers; ++i) {
      seats_.push_back({.player = std::make_unique<Player>(port)});
      const std::string id = std::to_string(i);
      seats_[i].player->Do(RequestType::Login,
                           Json::Object({{"user_id", "UserId_" + id},
                                         {"user_name", "Player " + id},
                                         {"level", 10},
                                         {"country", "vn"},
                                         {"avatarType", "Common_12"},
                                         {"device_id", "63dc3989-cfb3-41d2-a0d1-" + id}}));
    }
    for (int host = 0; host < kPlayers; host += kInRoom) {
      const Json room = seats_[host].player->Do(RequestType::CreateRoom,
                                                Json::Object({{"room_name", "Room"}, {"password", ""}}));
      for (int i = 1; i < kInRoom; ++i)
        seats_[host + i].player->Do(RequestType::JoinRoom, Json::Object({{"unique_id", room["unique_id"]}}));
      seats_[host].player->Do(RequestType::Move2GamePlay);
      for (int i = 0; i < kInRoom; ++i) seats_[host + i].player->Do(RequestType::Ready2Play);
    }
    const double start = Now();
    for (int i = 0; i < kPlayers; ++i) {
      // The remainder by four stays with the seat: seat 1 sends 5, 9, 13 and seat 2 sends 6, 10,
      // 14, so a score names its sender within the room.
      seats_[i].score = i % kInRoom;
      // The starts are spread over one interval to keep the load even: seat 100 begins 0.175 s
      // after seat 0.
      seats_[i].due = start + kEvery * i / kPlayers;
    }
  }

  // Plays on until somebody hears of a score of their own; the seconds that it took.
  double NextAnswer() {
    while (answers_.empty()) Play();
    const double seconds = answers_.front();
    answers_.pop_front();
    return seconds;
  }

 private:
  struct Seat {
    std::unique_ptr<Player> player;
    int score = 0;  // no two of a room ever have the same
    double due = 0, sentAt = 0;
    std::string awaited = {};
  };

  void Play() {
    std::vector<pollfd> sockets;
    for (Seat& seat : seats_) {
      if (seat.awaited.empty() && Now() >= seat.due) {
        seat.score += kInRoom;
        // The key before and the comma after keep 9 from matching 19 or 95.
        seat.awaited = "\"score\":" + std::to_string(seat.score) + ",";
        // Counted from the last due time, not from now, so a late seat catches up. It still has
        // one score under way at most.
        seat.due += kEvery;
        seat.sentAt = Now();
        seat.player->Ask(RequestType::SyncScore, seat.score);
      }
      if (!seat.awaited.empty() && Now() > seat.sentAt + 20) throw std::runtime_error("a score was lost");
      sockets.push_back({seat.player->socket(), POLLIN, 0});
    }
    poll(sockets.data(), sockets.size(), 1);
    for (size_t i = 0; i < seats_.size(); ++i) {
      if (!sockets[i].revents) continue;
      Seat& seat = seats_[i];
      if (!seat.player->Read()) throw std::runtime_error("the arena hung up");
      const double now = Now();
      while (const auto text = seat.player->Next()) {
        if (seat.awaited.empty() || text->find(seat.awaited) == text->npos) continue;
        answers_.push_back(now - seat.sentAt);
        seat.awaited.clear();
      }
    }
  }

  std::vector<Seat> seats_;
  std::deque<double> answers_;
};

// 200 players battle in rooms of four: how long each waits until the arena tells the room of their score.
void ScoreAnswer(benchmark::State& state) {
  std::vector<double> all;
  try {
    // Made first and so destroyed last: the players hang up before the arena is killed.
    const Arena arena;
    Battle battle(arena.battles.port());
    for (auto _ : state) {
      all.push_back(battle.NextAnswer());
      // Waits of different players overlap, so their sum can be longer than the time that really
      // passed.
      state.SetIterationTime(all.back());
    }
  } catch (const std::exception& fault) {
    return state.SkipWithError(fault.what());
  }
  std::ranges::sort(all);
  state.counters["median (ms)"] = all[all.size() / 2] * 1000;
  state.counters["95% within (ms)"] = all[all.size() * 95 / 100] * 1000;
}
BENCHMARK(ScoreAnswer)->Iterations(10'000)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
