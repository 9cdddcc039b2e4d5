/*
 * Answers the game's logins and profile uploads from three database tables, which OnOpen creates
 * before the rest uses them. OnFurnish gives a player's folder an account and puts its token into
 * the settings; a login trades that token for a session, and an upload is taken only with such a
 * session. An upload names the revision it builds on and replaces the stored data only if that is
 * still the current one, so that two devices don't overwrite each other unnoticed.
 */
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

using engine::Json;

constexpr const char *kLogin = "/cloud/functions/Login", *kUpdate = "/cloud/functions/UpdateUserData";
constexpr const char* kElsewhere = "-elsewhere";  // ends the folder of a player's other device

// Accounts of players and the copies of their profiles.
class AccountService : public Service {
 public:
  void OnOpen() override {
    house().playerFolders.push_back(std::string("one") + kElsewhere);
    house().Sql(
        "CREATE TABLE IF NOT EXISTS accounts(id PRIMARY KEY, name, token, device, revision INT, data)");
    house().Sql("CREATE TABLE IF NOT EXISTS sessions(session PRIMARY KEY, account)");
    house().Sql(
        "CREATE TABLE IF NOT EXISTS uploads(upload, account, revision INT, PRIMARY KEY(upload, account))");
  }

  void OnFurnish(PlayerFolder& player) override {
    // "one" and "one-elsewhere" both give the owner "one": without the ending, find returns npos
    // and substr takes the whole name. The two folders thus share one account, like two devices of
    // one player.
    const std::string owner = player.name.substr(0, player.name.find(kElsewhere));
    const std::string id = "arena-" + owner;
    const std::string name = "Player " + owner;
    // Added only if missing, so the token stays the same when a folder is furnished again.
    if (house().Sql("SELECT id FROM accounts WHERE id = ?", {id}).empty())
      house().Sql("INSERT INTO accounts VALUES(?, ?, ?, '', 0, '')", {id, name, NewSecret()});
    player.settings.Set("accountId", id);
    player.settings.Set("accountName", name);
    // Begins with the secrets already there, so that other entries are kept.
    Json secrets = player.settings["secrets"].IsObject() ? player.settings["secrets"] : Json::Object();
    secrets.Set("accountToken", house().Sql("SELECT token FROM accounts WHERE id = ?", {id})[0][0]);
    player.settings.Set("secrets", std::move(secrets));
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.Is("POST", kLogin)) return LogIn(request.ReadJson());
    if (request.Is("POST", kUpdate)) return Update(request.ReadJson());
    return std::nullopt;
  }

  std::vector<Command> Commands() override {
    return {{"logout", "ends all logins: everybody has to log in again"}};
  }
  std::optional<std::string> OnCommand(const Words&) override {
    // Accounts and tokens stay, so a new login works at once; an upload with an old session gets
    // result_code 3.
    house().Sql("DELETE FROM sessions");
    return "Everybody has to log in again.";
  }

 private:
  // The outer code is 0 for refusals too; how a request went is told by result_code inside.
  Answer Tell(Json result) {
    result.Set("server_time", UnixMilliseconds(house().Now()));
    return {.body = Json::Object({{"code", 0}, {"result", std::move(result)}}).Dump()};
  }

  Answer LogIn(const Json& asked) {
    const std::string &token = asked["token"].AsText(), &device = asked["device_id"].AsText();
    const auto found =
        house().Sql("SELECT id, name, revision, data, device FROM accounts WHERE token = ?", {token});
    if (token.empty() || found.empty()) return Tell(Json::Object({{"result_code", 0}}));
    const auto& account = found[0];
    // Older sessions stay valid, so two devices can be logged in at once.
    const std::string session = NewSecret();
    house().Sql("INSERT INTO sessions VALUES(?, ?)", {session, account[0]});
    // New until something is kept there, and only to the device that came first: the welcome is given once.
    if (account[4].empty()) house().Sql("UPDATE accounts SET device = ? WHERE id = ?", {device, account[0]});
    // The row was read before the UPDATE, so the first device still finds the field empty here. It
    // stays new until something is uploaded; a second device with another id isn't new even before
    // that.
    const bool isNew = account[3].empty() && (account[4].empty() || account[4] == device);
    return Tell(Json::Object({{"result_code", 1},
                              {"session", session},
                              {"is_new", isNew},
                              {"user_id", account[0]},
                              {"user_name", account[1]},
                              {"revision", engine::ParseInt(account[2]).value_or(0)},
                              {"data", account[3]}}));
  }

  // The same upload is answered as it was the first time.
  Answer Update(const Json& sent) {
    const std::string &upload = sent["upload"].AsText(), &data = sent["data"].AsText();
    if (upload.empty() || data.empty()) throw Unreadable("an upload has an id and data");
    const auto session =
        house().Sql("SELECT account FROM sessions WHERE session = ?", {sent["session"].AsText()});
    if (session.empty()) return Tell(Json::Object({{"result_code", 3}}));
    const std::string& id = session[0][0];
    const auto known =
        house().Sql("SELECT revision FROM uploads WHERE upload = ? AND account = ?", {upload, id});
    // Has to come before the check of the revision. An upload sent with revision 4 is stored as 5;
    // sent again with 4 it would be refused as outdated, but this way it is answered with 5 once
    // more.
    if (!known.empty()) return Stored(engine::ParseInt(known[0][0]).value_or(0));
    const auto account = house().Sql("SELECT revision, data FROM accounts WHERE id = ?", {id})[0];
    const int64_t revision = engine::ParseInt(account[0]).value_or(0);
    // Something else was stored in between. The answer carries the stored copy and its revision,
    // so the sender can go on from there.
    if (sent["revision"].AsInt() != revision)
      return Tell(Json::Object({{"result_code", 2}, {"revision", revision}, {"data", account[1]}}));
    house().Sql("UPDATE accounts SET revision = ?, data = ? WHERE id = ?", {revision + 1, data, id});
    house().Sql("INSERT INTO uploads VALUES(?, ?, ?)", {upload, id, revision + 1});
    return Stored(revision + 1);
  }
  Answer Stored(int64_t revision) { return Tell(Json::Object({{"result_code", 1}, {"revision", revision}})); }
};
ARENA_SERVICE(AccountService);

}  // namespace
}  // namespace arena
