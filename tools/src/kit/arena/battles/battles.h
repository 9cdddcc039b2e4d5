#pragma once

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "kit/arena/service.h"
#include "online/net/battle_codes.h"

namespace arena {

using Mutiplayer::RequestType, Mutiplayer::ReasonKickOut;
using Push = Mutiplayer::MessageTypeFromServer;
using Result = Mutiplayer::ResponseType;

// The rules of battles: requests of connections come in, answers and pushes go out, and time is as told.
class Battles {
 public:
  // A connection. Below 0 it is a bot's, which is told nothing: it looks around.
  using Line = int64_t;

  // What the rules leave to others.
  struct Others {
    std::function<void(Line, const engine::Json& push)> push;
    std::function<engine::Json(int64_t level)> chooseSong;  // that the lowest player of a room can play
    std::function<void(const BattleEnd&)> tellEnd;
    // Chat bans, by what an account keeps: the seconds that are left, and a report, which answers whether it
    // was the last that was missing.
    std::function<int(const std::string& account)> banTime;
    std::function<bool(const std::string& account, const std::string& by, int enough)> report;
    std::function<void(const std::string&)> say;
    // That a song can have given after so many seconds of a battle.
    std::function<int64_t(const engine::Json& song, double seconds)> mostPoints = [](auto&, double) {
      return std::numeric_limits<int64_t>::max();
    };
  };
  explicit Battles(Others others) : others_(std::move(others)) {}

  struct Player {
    Line line = 0;
    std::string sid;     // a new one for each login
    engine::Json about;  // what the others see of the player, beside place, score and state
    std::string userId, deviceId, name;
    int maxReport = 3;
    int room = 0;
    double saidUntil = 0;  // when the others will have read all that this one said
    // What stays the same from login to login: a guest's `userId` doesn't.
    const std::string& Account() const { return userId.starts_with("UserId_") ? deviceId : userId; }
  };
  using Play = Mutiplayer::PLAYER_VIEW_STATUS;
  struct Seat {
    std::shared_ptr<Player> player;
    int64_t came = 0;  // counts all who ever took a seat
    Play play = Play::WAIT;
    int score = 0;
    double scoredAt = 0, heardAt = 0;
    bool isReading = false;  // the result of a battle, and hears nothing of the room
    bool IsThere() const { return play != Play::OUT_ROOM && !isReading; }
  };
  using State = Mutiplayer::ROOM_STATUS;
  struct Room {
    int id = 0;
    bool isQuick = false;
    std::string name, password;
    State state = State::OPEN;
    std::vector<Seat> seats;  // the host first, in a battle by score
    std::string host;         // whose sid
    engine::Json song;
    double since = 0;     // that state; while it loads, since the first is ready
    double startsAt = 0;  // by itself; 0: it doesn't
    const Seat* Find(const std::string& sid) const;
    Seat* Find(const std::string& sid) { return const_cast<Seat*>(std::as_const(*this).Find(sid)); }
  };
  static constexpr size_t kSeats = 4;

  // The answer to a request, also where none is wanted.
  engine::Json Ask(Line line, const engine::Json& request, double now);
  void HangUp(Line line, double now);
  void Move(double now);

  const std::map<int, Room>& rooms() const { return rooms_; }
  const Player* Find(Line line) const;
  const Player* Find(std::string_view name) const;

  // For who watches over the arena. False where that player isn't in a battle.
  bool SetScore(const Player& player, int score, double now);
  bool EndPlay(const Player& player, double now);
  void TellAll(const engine::Json& push) const;
  void TellBan(const std::string& account, int seconds) const;
  Result loginResult = Result::Ok;  // what each login gets

 private:
  engine::Json Choose(Line line, RequestType type, const engine::Json& data);
  engine::Json Login(Line line, const engine::Json& data);
  static void TakeAbout(Player& player, const engine::Json& data);
  engine::Json ListRooms() const;
  engine::Json Create(Player& player, const engine::Json& data);
  engine::Json Join(Player& player, const engine::Json& data);
  engine::Json Fetch(Player& player);
  engine::Json SetAuto(Player& player, const engine::Json& data);
  void Search(Player& player);
  void KickOut(Player& player, const engine::Json& data);
  void ChooseSong(Player& player, const engine::Json& data);
  void Start(Room& room);
  void TakeReady(Player& player);
  void TakeScore(Player& player, const engine::Json& data, bool isLast);
  void Score(Player& player, int score, bool isLast);
  void TakeReport(const Player& player, const engine::Json& data);
  void Speak(Player& player, const engine::Json& push);
  void TakeTurn(Player& player) const;  // throws for who says more than the others can follow

  // Both throw where there is none; a host has one only before the battle.
  Room& RoomOf(const Player& player);
  Room& HostedBy(const Player& player);
  Room& Open(bool isQuick);
  static int64_t LowestLevel(const Room& room);  // of people
  void Sit(Player& player, Room& room);
  void GetUp(Player& player);
  void SendAway(Player& player, ReasonKickOut reason);
  // After each change of a room: puts its players in order, tells them, and sees whether a battle begins or
  // ends. The room may be gone afterwards.
  void Settle(Room& room, const Player* asked = nullptr);
  void Finish(Room& room);
  void Close(Room& room);

  engine::Json Describe(const Room& room, bool isWhole) const;
  void Tell(const Room& room, const engine::Json& push, const Player* but = nullptr) const;
  void TellRoom(const Room& room, Push type, const Player* but = nullptr) const;

  Others others_;
  std::map<Line, std::shared_ptr<Player>> players_;
  std::map<int, Room> rooms_;
  int lastRoom_ = 1000;
  int64_t lastSeat_ = 0, lastLogin_ = 0;
  double now_ = 0;
};

}  // namespace arena
