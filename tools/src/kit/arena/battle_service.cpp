/*
 * Ties the battle rooms to the sockets, the clock, the database and the operator's commands. There
 * is one hall for each of two socket peers, with its own server, rooms and bots, while chat bans
 * go by account and hold for both. A request arrives in server.onEvent, goes through Battles::Ask
 * and comes back by the answer callback; what the battles need from outside they get through the
 * functions of OthersOf. OnOpen has to run first, as it makes the bans and the halls, and OnStep
 * keeps the time that the socket callbacks pass on.
 */
#include "engine/data/text.h"
#include "engine/net/socket_io_server.h"
#include "kit/arena/battles/battles.h"
#include "kit/arena/battles/bots.h"
#include "kit/arena/house.h"

using engine::Json;

namespace arena {
namespace {

// How long a ban lasts that comes from reports; the ban command brings its own number.
constexpr int kBanSeconds = 3600;

// Who may not chat, by what an account keeps.
class ChatBans {
 public:
  explicit ChatBans(House& house) : house_(house) {
    house_.Sql(
        "CREATE TABLE IF NOT EXISTS chatBans(account PRIMARY KEY, until);"
        "CREATE TABLE IF NOT EXISTS chatReports(account, reporter, PRIMARY KEY(account, reporter))");
  }
  // Seconds that are left, never below 0: a ban until 5000 gives 10 at 4990 and 0 at 5010. An
  // account without a row gives 0.
  int Left(const std::string& account) const {
    const House::Rows rows = house_.Sql("SELECT until FROM chatBans WHERE account = ?", {account});
    const int64_t until = rows.empty() ? 0 : engine::ParseInt(rows[0][0]).value_or(0);
    return int(std::max<int64_t>(until - engine::UnixSeconds(house_.Now()), 0));
  }
  // Replaces an earlier ban, even a longer one, so a ban of 0 seconds lifts it.
  void Ban(const std::string& account, int seconds) {
    house_.Sql("INSERT OR REPLACE INTO chatBans VALUES(?, ?)",
               {account, engine::UnixSeconds(house_.Now()) + seconds});
    // Without this the old reports would still be enough after the ban, and the next one would
    // bring another at once.
    house_.Sql("DELETE FROM chatReports WHERE account = ?", {account});
  }
  // Returns true if this report led to a ban. The primary key makes somebody's second report of
  // the same account count for nothing: with enough at 3, reports by two people, one of them
  // twice, are still two.
  bool Report(const std::string& account, const std::string& by, int enough) {
    house_.Sql("INSERT OR IGNORE INTO chatReports VALUES(?, ?)", {account, by});
    const House::Rows rows = house_.Sql("SELECT 1 FROM chatReports WHERE account = ?", {account});
    if (int(rows.size()) < enough) return false;
    Ban(account, kBanSeconds);
    return true;
  }

 private:
  House& house_;
};

class BattleService : public Service {
 public:
  void OnOpen() override {
    // Made before the halls, because a login asks banTime, which reads bans_.
    bans_.emplace(house());
    for (engine::WebSocketPeer* const peer : {&house().wires().sockets, &house().wires().developerSockets}) {
      halls_.push_back(std::make_unique<Hall>(*this, *peer));
    }
  }
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("newBattleUrl", house().SocketUrl("/socket.io/?EIO=4&transport=websocket"));
    player.remote.push_back("battle.json");
  }
  void OnStep(double now) override {
    constexpr double kStep = 0.1;
    // Kept even when the step ends early below, since requests between two moves are timed by it.
    now_ = now;
    // The rooms move at most every 0.1 s. movedAt_ begins at -1, so that a first step at time 0
    // isn't held back.
    if (now < movedAt_ + kStep) return;
    movedAt_ = now;
    for (const auto& hall : halls_) {
      hall->battles.Move(now);
      hall->bots.Move(now);
    }
  }
  std::vector<Command> Commands() override {
    return {{"bot ROOM", "lets one more join that room, if it is open and has a free seat"},
            {"die NAME", "lets that player lose"},
            {"score NAME POINTS", "gives that player so many points"},
            {"ban NAME SECONDS", "lets that player write nothing in the chat for so long"},
            {"maintenance", "closes the battles for maintenance, or opens them again"},
            {"refuse", "refuses every login to the battles, or takes them again"}};
  }
  std::optional<std::string> OnCommand(const Words& words) override;

 private:
  // Lives behind a unique_ptr and must not be moved: the callbacks of the server and of the
  // battles keep its address. The order of the members counts too, as the bots are built on the
  // battles.
  struct Hall {
    Hall(BattleService& service, engine::WebSocketPeer& peer);
    engine::SocketIoServer server;
    Battles battles;
    Bots bots;
  };
  Battles::Others OthersOf(Hall& hall);

  std::optional<ChatBans> bans_;
  std::vector<std::unique_ptr<Hall>> halls_;
  double now_ = 0, movedAt_ = -1;
};
ARENA_SERVICE(BattleService);

BattleService::Hall::Hall(BattleService& service, engine::WebSocketPeer& peer)
    : server(peer),
      battles(service.OthersOf(*this)),
      bots(battles, service.house().songs(), service.house().players(), service.house().dice()) {
  server.onEvent = [this, &service](Battles::Line line, const std::string& event, const Json& request,
                                    const auto& answer) {
    if (event != "request") return;
    // The name is looked up before and after Ask, since a login or a changed profile may set it
    // only there. No Player pointer is kept across the call, because a new login on the same line
    // replaces the object.
    const std::string before = battles.Find(line) ? battles.Find(line)->name : "";
    const Json result = battles.Ask(line, request, service.now_);
    const std::string name = battles.Find(line) ? battles.Find(line)->name : before;
    const Json& data = request["data"];
    service.house().Say(name + " asks for " +
                        std::string(engine::EnumName(RequestType(request["type"].AsInt()))) +
                        (data.IsNumber() ? " " + data.Dump() : ""));
    if (answer) answer(result);
  };
  server.onGone = [this, &service](Battles::Line line) {
    // Said before HangUp, which takes the player and the name away.
    if (battles.Find(line)) service.house().Say(battles.Find(line)->name + " is gone");
    battles.HangUp(line, service.now_);
  };
  bots.Open({.name = "Come in", .password = ""});
  bots.Open({.name = "Behind the curtain", .password = "ode"});
  bots.Open({.name = "Four at one piano", .password = "", .players = 4});
  bots.Open({.name = "The long night", .password = "", .players = 4, .isRestless = true});
}

// Called while the hall is still being built, so it may only store the reference; the battles
// behind it are first used when one of these functions runs.
Battles::Others BattleService::OthersOf(Hall& hall) {
  return {.push =
              [this, &hall](Battles::Line line, const Json& push) {
                const auto* const player = hall.battles.Find(line);
                house().Say((player ? player->name : "somebody") + " is told " +
                            std::string(engine::EnumName(Push(push["type"].AsInt()))));
                hall.server.Push(line, "message", push);
              },
          .chooseSong =
              [this](int64_t level) {
                // If no song fits the level, a null Json goes back, and the room then stays
                // without songData.
                const auto songs = house().songs().ForLevel(level);
                return songs.empty()
                           ? Json()
                           : Songs::Describe(*songs[size_t(house().dice().Range(0, int(songs.size())))]);
              },
          .tellEnd = [this](const BattleEnd& end) { house().TellBattleEnd(end); },
          .banTime = [this](const std::string& account) { return bans_->Left(account); },
          .report = [this](const std::string& account, const std::string& by,
                           int enough) { return bans_->Report(account, by, enough); },
          .say = [this](const std::string& line) { house().Say(line); },
          .mostPoints = [this](const Json& song,
                               double seconds) { return house().songs().MostPoints(song, seconds); }};
}

// An empty optional means that the command couldn't be carried out as written; any text is the
// answer to show.
std::optional<std::string> BattleService::OnCommand(const Words& words) {
  const std::string& word = words[0];
  if (word == "maintenance" || word == "refuse") {
    const Result closed = word == "refuse" ? Result::LogIn_Fail : Result::ServerMaintain;
    bool isClosed = false;
    for (const auto& hall : halls_) {
      // Works as a switch, but one of two: "refuse" during maintenance doesn't open the battles,
      // it changes the reason, and only saying it again opens them.
      hall->battles.loginResult = hall->battles.loginResult == closed ? Result::Ok : closed;
      isClosed = hall->battles.loginResult != Result::Ok;
      // Players who are already logged in stay; loginResult only stops new logins, so they are
      // told here.
      if (isClosed && closed == Result::ServerMaintain)
        hall->battles.TellAll(Json::Object({{"type", int(Push::OnServerMaintain)}}));
    }
    return isClosed ? "Nobody can log in until you say that again." : "Everybody can log in.";
  }
  if (word == "bot") {
    // Anything but one readable number after the word becomes room 0. Only the first hall's bots
    // can be sent.
    const int room = int(engine::ParseInt(words.size() == 2 ? words[1] : "").value_or(0));
    const std::string name = halls_[0]->bots.Join(room, now_);
    return name.empty() ? std::nullopt : std::optional(name + " joins.");
  }
  // Names may have blanks.
  const bool hasNumber = word != "die";
  std::string name;
  // hasNumber counts as 1 and leaves the last word out of the name: "ban Anna Lee 60" gives "Anna
  // Lee" and 60, "die Anna Lee" gives the same name and no number.
  for (size_t i = 1; i + hasNumber < words.size(); ++i) name += (i > 1 ? " " : "") + words[i];
  // An unreadable number becomes -1 and is turned down below, as is one that wouldn't fit the
  // casts to int.
  const int64_t number = hasNumber ? engine::ParseInt(words.back()).value_or(-1) : 0;
  if (name.empty() || number < 0 || number > INT32_MAX) return std::nullopt;
  for (const auto& hall : halls_) {
    const Battles::Player* const player = hall->battles.Find(name);
    if (!player) continue;
    if (word == "ban") {
      bans_->Ban(player->Account(), int(number));
      hall->battles.TellBan(player->Account(), int(number));
      return player->name + " can't chat for " + std::to_string(number) + " s.";
    }
    // Copied, so that the answer doesn't depend on the player any more after a call that may
    // finish the whole battle.
    const std::string its = player->name;
    const bool isDone = word == "die" ? hall->battles.EndPlay(*player, now_)
                                      : hall->battles.SetScore(*player, int(number), now_);
    if (isDone) return its + (word == "die" ? " has lost." : " has " + words.back() + " points.");
    return its + " isn't playing.";
  }
  return "There is no " + name + ".";
}

}  // namespace
}  // namespace arena
