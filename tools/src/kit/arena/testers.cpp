/*
 * Gives testers sheets to load, a way to steer devices and a place for logs. OnFurnish tells a
 * player the addresses and lists the known devices; a device signs in over a socket, and Hear ties
 * its line to one node. A typed command goes through Write into the SQL table and on to the lines
 * of that node, while a log brought to the storage is what the log command prints. The id from
 * DeviceOf joins these, as it names both the node and the log.
 */
#include <filesystem>

#include "base/sdk/orv_sdk_service.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/arena/house.h"

using engine::Json;

namespace arena {
namespace {

// OnFurnish hands out addresses made of these, and the service answers at the same ones. The node
// of a device is kNodes followed by its id from DeviceOf.
constexpr const char *kScript = "/macros/s/arena-makes-its-own-sheets-for-those-who-try-their-words/exec",
                     *kShared = "/spreadsheets/d/", *kDatabase = "/database", *kStorage = "/storage",
                     *kNodes = "remoteLogviewerUsers/", *kCommandOfDevice = "cmd";

// A table of texts as a spreadsheet hands it out.
std::string AsCsv(const std::string& table) {
  std::string csv;
  for (const std::string& line : engine::Split(table, '\n')) {
    if (line.empty()) continue;
    std::string row;
    for (const std::string& cell : engine::Split(line, '\t')) {
      std::string quoted = "\"";
      for (const char c : cell) quoted += c == '"' ? std::string("\"\"") : std::string(1, c);
      // Even an empty cell has added its two quotes, so row is empty before the first cell alone
      // and no comma gets lost.
      row += (row.empty() ? "" : ",") + quoted + "\"";
    }
    csv += row + "\n";
  }
  return csv;
}

// What testers of the game need: tables in sheets, commands for their devices, and the logs of these.
class TesterService : public Service {
 public:
  void OnOpen() override {
    house().Sql(
        "CREATE TABLE IF NOT EXISTS databaseAccounts(account PRIMARY KEY, node);"
        "CREATE TABLE IF NOT EXISTS databaseNodes(node, child, value, PRIMARY KEY(node, child));"
        "CREATE TABLE IF NOT EXISTS stored(name PRIMARY KEY, bytes)");
    MakeSheets();
    house().wires().sockets.Answers(kDatabase, [this](const engine::WebSocketPeer::Asked& asked) {
      if (!asked.isSocket) return engine::WebSocketPeer::Answer{};
      const auto line = std::make_shared<Line>(*this);
      // The weak pointer doesn't keep a line alive after its connection; Write clears out those
      // that have expired.
      lines_.push_back(line);
      return engine::WebSocketPeer::Answer{.talk = line};
    });
  }
  void OnFurnish(PlayerFolder& player) override;
  std::optional<Answer> OnRequest(const Request& request) override;
  std::vector<Command> Commands() override {
    return {
        {"cmd PLAYER CODE",
         "steers the device of \"one\" or \"two\" from afar: \"c\" gives it coins, \"l\" asks for its log"},
        {"log PLAYER", "prints the log that came"}};
  }
  std::optional<std::string> OnCommand(const Words& words) override;

 private:
  // One device at the database.
  class Line : public engine::SocketTalk {
   public:
    explicit Line(TesterService& service) : service_(service) {}
    void OnText(std::string_view text, double) override { service_.Hear(*this, Json::Parse(text).value); }
    // Write picks lines by their node, so one without a node gets no more news.
    void OnGone(std::string_view) override { node = ""; }
    std::string node;  // that it may read

   private:
    TesterService& service_;
  };

  std::string Sheets() const { return house().options().folder + "/sheets"; }
  void MakeSheets() const;
  std::vector<std::string> SheetNames() const;
  std::string DeviceOf(const std::string& player) const;
  void Hear(Line& line, const Json& said);
  void Refuse(Line& line, const std::string& why);
  void Write(const std::string& node, const std::string& child, const std::string& value);
  Json ValuesOf(const std::string& node) const;

  std::vector<std::weak_ptr<Line>> lines_;
};
ARENA_SERVICE(TesterService);

// ---- Sheets

void TesterService::MakeSheets() const {
  const std::string content = house().options().project + "/build/content/";
  const auto make = [&](const char* name, const std::string& text) {
    const std::string file = Sheets() + "/" + name;
    // A sheet that exists is left alone, so edits outlive a restart. Without its source no file is
    // made, and a later start tries again.
    if (!engine::FileExists(file) && !text.empty()) engine::WriteFile(file, text);
  };
  const auto read = [&content](const char* name) { return engine::ReadFile(content + name).value_or(""); };
  make("demo_songdata", read("main_song_list/songs.txt"));
  make("demo_songpack", read("albums.txt"));
  make("demo_localize", AsCsv(read("localization.txt")));
}

std::vector<std::string> TesterService::SheetNames() const {
  std::vector<std::string> names = engine::ListFolder(Sheets());
  std::ranges::sort(names);
  return names;
}

std::optional<Answer> TesterService::OnRequest(const Request& request) {
  if (request.Is("GET", kScript)) {
    if (request.query.Has("s")) {
      const auto sheet = engine::ReadFileIn(Sheets(), "/" + request.query["s"]);
      return sheet ? Answer{.body = *sheet} : Answer{.status = 404};
    }
    Json names = Json::Array();
    for (const std::string& name : SheetNames()) names.Add(name);
    return Answer{.body = names.Dump()};
  }
  if (request.method == "GET" && request.path.starts_with(kShared)) {
    const std::vector<std::string> parts =
        engine::Split(request.path.substr(std::string_view(kShared).size()), '/');
    const auto sheet = engine::ReadFileIn(Sheets(), "/" + parts[0]);
    // The path needs two parts, as in demo_songdata/export: the sheet and what to do with it. More
    // or fewer give 404, and whatever isn't a tsv export gets the page below.
    if (!sheet || parts.size() != 2) return Answer{.status = 404};
    if (parts[1] == "export" && request.query["format"] == "tsv") return Answer{.body = *sheet};
    return Answer{.body = "<!doctype html><title>" + parts[0] + "</title><p>Edit the file itself.</p>",
                  .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
  }
  // Playlists are for everybody; a log can be brought, and is read here alone.
  if (!request.path.starts_with(std::string(kStorage) + "/")) return std::nullopt;
  // The slash stays in front, so /storage/playlists/a is stored as /playlists/a. OnCommand has to
  // build a log's name in the same form.
  const std::string name = request.path.substr(std::string_view(kStorage).size());
  const bool isPlaylist = name.starts_with("/playlists/");
  if (!isPlaylist && (!name.starts_with("/remoteGmtool/") || request.method != "PUT"))
    return Answer{.status = 403};
  if (request.method == "PUT") {
    // The bytes are kept as hex, and both places that read them turn them back. A second PUT of a
    // name replaces the first.
    house().Sql("INSERT OR REPLACE INTO stored VALUES(?, ?)", {name, engine::ToHex(request.body)});
    return Answer{};
  }
  const House::Rows found = house().Sql("SELECT bytes FROM stored WHERE name = ?", {name});
  return found.empty() ? Answer{.status = 404} : Answer{.body = engine::FromHex(found[0][0]).value_or("")};
}

// ---- Devices

std::string TesterService::DeviceOf(const std::string& player) const {
  const std::string file = house().options().folder + "/" + player + "/device-id";
  std::string id = engine::ReadFile(file).value_or("");
  // The secret is made once and kept in the player's folder. If the file were lost the player
  // would get a new device id, and with it another node and another log name.
  if (id.empty()) engine::WriteFile(file, id = NewSecret());
  return Orvane::OrvSDK::SystemHelper::DeviceIdOf(id);
}

void TesterService::OnFurnish(PlayerFolder& player) {
  player.settings.Set("storageBaseUrl", house().Url(kStorage));
  player.settings.Set("testSongSheetUrl",
                      house().Url(std::string(kShared) + "demo_songdata/edit?usp=sharing"));
  player.settings.Set("realtimeDatabaseUrl", house().SocketUrl(kDatabase));
  // Starts from the secrets already in the settings, so that they stay when the address is added.
  Json secrets = player.settings["secrets"].IsObject() ? player.settings["secrets"] : Json::Object();
  secrets.Set("productSheetUrl", house().Url(kScript));
  player.settings.Set("secrets", std::move(secrets));

  Json devices = Json::Array();
  // The list has the devices of all player folders and not just this one, so each call writes the
  // same whole file anew.
  for (const std::string& name : house().playerFolders) devices.Add(DeviceOf(name));
  const std::string file = std::filesystem::absolute(house().options().folder).string() + "/devices.json";
  if (!engine::WriteFile(file, Json::Object({{"remoteLogviewerWhiteList", std::move(devices)}}).Dump(2)))
    throw std::runtime_error("can't write " + file);
  player.remote.push_back(file);
}

// An account without a name owns the node of the device that it named first. It may read that one, and take
// back the command in it.
void TesterService::Hear(Line& line, const Json& said) {
  if (const Json* const signIn = said.Find("signIn")) {
    std::string account = signIn->AsText();
    const std::string node = said["hear"].AsText();
    House::Rows known = house().Sql("SELECT node FROM databaseAccounts WHERE account = ?", {account});
    // An account that isn't known is replaced by a new secret, even if the device named one. The
    // new row then goes into known, so that both cases pass through the same check below.
    if (known.empty()) {
      if (!node.starts_with(kNodes)) return Refuse(line, "this isn't the node of a device");
      account = NewSecret();
      house().Sql("INSERT INTO databaseAccounts VALUES(?, ?)", {account, node});
      known = {{node}};
    }
    if (known[0][0] != node) return Refuse(line, "this device is another's");
    // From here on Write tells this line the news of the node. The answer carries the present
    // values, so a command written while the device was away reaches it now.
    line.node = node;
    line.Say(Json::Object({{"account", account}, {"values", ValuesOf(node)}}).Dump());
    return;
  }
  const Json* const child = said.Find("write");
  if (!child || line.node.empty() || child->AsText() != kCommandOfDevice || !said["value"].AsText().empty())
    return Refuse(line, "only an empty command can be written");
  // The line that clears the command is told of it too, as its node is the one written to.
  Write(line.node, kCommandOfDevice, "");
}

void TesterService::Refuse(Line& line, const std::string& why) {
  // The reason has to go out before the line is closed.
  line.Say(Json::Object({{"refused", why}}).Dump());
  line.HangUp();
}

Json TesterService::ValuesOf(const std::string& node) const {
  Json values = Json::Object();
  for (const auto& row : house().Sql("SELECT child, value FROM databaseNodes WHERE node = ?", {node}))
    values.Set(row[0], row[1]);
  return values;
}

void TesterService::Write(const std::string& node, const std::string& child, const std::string& value) {
  house().Sql("INSERT OR REPLACE INTO databaseNodes VALUES(?, ?, ?)", {node, child, value});
  // Must come before the loop: there the result of lock() is used without a check, and an expired
  // line would give null.
  std::erase_if(lines_, [](const std::weak_ptr<Line>& line) { return line.expired(); });
  const std::string news = Json::Object({{"values", Json::Object({{child, value}})}}).Dump();
  for (const std::weak_ptr<Line>& one : lines_) {
    if (const auto line = one.lock(); line->node == node) line->Say(news);
  }
}

std::optional<std::string> TesterService::OnCommand(const Words& words) {
  const std::string word = words.empty() ? "" : words[0], player = words.size() > 1 ? words[1] : "";
  // A command needs three words, as in "cmd one c", and asking for the log two. Unknown players
  // are turned away before DeviceOf could write a file for them.
  if (std::ranges::count(house().playerFolders, player) == 0 || words.size() != (word == "cmd" ? 3 : 2))
    return std::nullopt;
  const std::string device = DeviceOf(player);
  if (word == "cmd") {
    Write(kNodes + device, kCommandOfDevice, words[2]);
    return "written for " + player;
  }
  const House::Rows found =
      house().Sql("SELECT bytes FROM stored WHERE name = ?", {"/remoteGmtool/" + device + ".json"});
  if (found.empty()) return "There is no log of " + player + ": \"cmd " + player + " l\" asks for it.";
  // The hex that the storage added comes off first, then the LZMA packing that the log came with.
  return engine::Unpack(engine::FromHex(found[0][0]).value_or(""), engine::Packing::Lzma)
      .value_or("It can't be unpacked.");
}

}  // namespace
}  // namespace arena
