#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/describe.h"
#include "engine/net/http_peer.h"

// What the game finds online when it plays against the arena comes from services. Each is one class in one
// file of this folder, and nothing else names it:
//
//   class Almanac : public arena::Service {
//     void OnOpen() override { house().Sql("CREATE TABLE IF NOT EXISTS wishes(who, wish)"); }
//     void OnFurnish(arena::PlayerFolder& player) override {
//       player.settings.Set("almanacUrl", house().Url("/almanac"));
//     }
//     std::optional<arena::Answer> OnRequest(const arena::Request& request) override {
//       if (!request.Is("POST", "/almanac")) return std::nullopt;
//       const std::string wish = request.ReadJson()["wish"].AsText();
//       house().Sql("INSERT INTO wishes VALUES(?, ?)", {request.query["id"], wish});
//       return arena::Answer{.body = "noted"};
//     }
//   };
//   ARENA_SERVICE(Almanac);
namespace arena {

class House;

using Answer = engine::HttpPeer::Answer;
using Words = std::vector<std::string>;

// What a request says that nobody can read. The arena answers it with 400 and the reason.
class Unreadable : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The fields of a form or of an address; those that aren't there are "".
class Fields {
 public:
  static Fields Read(std::string_view text);  // "name=value&other=value"
  const std::string& operator[](std::string_view name) const;
  bool Has(std::string_view name) const { return values_.contains(name); }

 private:
  std::map<std::string, std::string, std::less<>> values_;
};

struct Request {
  std::string method, path;  // the path without its query
  Fields query;
  engine::HttpHeaders headers;
  std::string body;

  bool Is(std::string_view itsMethod, std::string_view itsPath) const {
    return method == itsMethod && path == itsPath;
  }
  const std::string& Header(std::string_view name) const { return engine::FindHeader(headers, name); }
  engine::Json ReadJson() const;  // the object in the body
  Fields ReadForm() const;
};

// How a battle ended: the first place first. Guests have another `userId` in each, and keep their `deviceId`.
struct BattleEnd {
  struct Place {
    std::string userId, deviceId, name;
    int score = 0;
    bool isBot = false;
    engine::Json about;  // what the others see: level, country, picture and so on
  };
  bool isQuick = false;  // among players whom the arena put together
  std::string song;      // its id, or that of the content service
  std::vector<Place> places;
};

// What `tools/arena do WORDS` can ask for, or `tools/arena --WORDS` as it opens: the first of its words is
// its name.
struct Command {
  std::string words, does;
};

// The folder of somebody who plays in the arena, `./play --data FOLDER`.
struct PlayerFolder {
  std::string name;
  engine::Json settings;     // as they are; with "secrets"
  engine::Json preferences;  // only a new folder gets them
  std::vector<std::string>
      remote;  // what is set from afar: files of tools/remote/, or others by their whole path
};

// All that one call changes in the tables is one transaction: it holds when the call returns, and an
// exception undoes it.
class Service {
 public:
  virtual ~Service() = default;

  virtual void OnOpen() {}  // once, before all else
  // By HTTP. What it answers none to is another's.
  virtual std::optional<Answer> OnRequest(const Request&) { return std::nullopt; }
  virtual void OnBattleEnd(const BattleEnd&) {}
  // For each player's folder, when the arena opens and whenever somebody calls `House::Furnish`.
  virtual void OnFurnish(PlayerFolder&) {}
  virtual std::vector<Command> Commands() { return {}; }
  // Does one of them and answers what it did; none where the other words don't go with it.
  virtual std::optional<std::string> OnCommand(const Words&) { return std::nullopt; }
  // Many times a second; the seconds of a clock that nobody moves.
  virtual void OnStep(double /*now*/) {}

 protected:
  House& house() const { return *house_; }

 private:
  friend class House;
  House* house_ = nullptr;
};

using MakeService = std::unique_ptr<Service> (*)();
bool ListService(MakeService make);

}  // namespace arena

#define ARENA_SERVICE(Type)                                             \
  [[maybe_unused]] static const bool ENGINE_JOIN(listed, __COUNTER__) = \
      arena::ListService([]() -> std::unique_ptr<arena::Service> { return std::make_unique<Type>(); })
