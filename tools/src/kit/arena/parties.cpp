/*
 * Stages a party at a chosen time: a command takes a shipped party file, gives it a new id, begin
 * and end, and stores it in the database. Furnish then writes the party's address into a remote
 * file for the players, who fetch the party and its pictures from OnRequest. At most one party is
 * kept, since each command clears the table first.
 */
#include <filesystem>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/arena/house.h"

using engine::Json;

namespace arena {
namespace {

constexpr std::string_view kParties = "/parties/", kOfTheGame = "jar:";

// Gives parties, by its own clock: `party lanterns +90s 10m` begins in 90 s and lasts 10 minutes, `party
// none` ends all. The files are those of the game, served with their pictures.
class PartyService : public Service {
 public:
  void OnOpen() override { house().Sql("CREATE TABLE IF NOT EXISTS parties(file PRIMARY KEY, json)"); }

  void OnFurnish(PlayerFolder& player) override {
    Json urls = Json::Array();
    for (const auto& row : house().Sql("SELECT file FROM parties"))
      urls.Add(house().Url(std::string(kParties) + row[0]));
    // Absolute, because Furnish looks for any other name in the project's tools/remote.
    const std::string file = std::filesystem::absolute(house().options().folder).string() + "/parties.json";
    // Written without a party, too: the empty list is what takes an ended one away.
    if (!engine::WriteFile(file, Json::Object({{"PARTY_EVENT", std::move(urls)}}).Dump(2)))
      throw std::runtime_error("can't write " + file);
    player.remote.push_back(file);
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.method != "GET" || !request.path.starts_with(kParties)) return std::nullopt;
    const std::string name = request.path.substr(kParties.size());
    const auto rows = house().Sql("SELECT json FROM parties WHERE file = ?", {name});
    // A stored party goes out as it is, for its addresses were replaced before it was stored.
    // Other names are files of the built content, of which just the .txt ones have addresses to
    // replace.
    if (!rows.empty()) return Answer{.body = rows[0][0]};
    const auto file = engine::ReadFileIn(Content(), name);
    if (!file) return Answer{.status = 404};
    return Answer{.body = name.ends_with(".txt") ? Served(*file) : *file};
  }

  std::vector<Command> Commands() override {
    return {{"party NAME +90s 10m", "begins so soon and lasts so long. " + Names()},
            {"party none", "ends it"}};
  }
  std::optional<std::string> OnCommand(const Words& words) override {
    if (words.size() == 2 && words[1] == "none") {
      house().Sql("DELETE FROM parties");
      house().Furnish();
      return "There is no party.";
    }
    const auto wait = words.size() == 4 ? ReadSpan(words[2]) : std::nullopt;
    const auto length = words.size() == 4 ? ReadSpan(words[3]) : std::nullopt;
    // The wait may be negative, the length may not: "party lanterns -5m 10m" began five minutes
    // ago and has five left.
    if (!wait || !length || *length <= 0) return std::nullopt;
    const auto shipped = engine::ReadFileIn(Folder(), words[1] + ".json");
    if (!shipped) return "There is no party " + words[1] + ". " + Names();

    // The house's clock, so "clock +3d" moves a party nearer, too.
    const engine::UtcTime begin = house().Now().AddSeconds(*wait);
    const auto written = [](engine::UtcTime time) {
      return ToText(engine::WrittenDate{time.ticks, engine::WrittenDate::Zone::Offset, 0});
    };
    // The time makes the id new with each command, so the same party can be given again as another
    // one.
    const std::string id = words[1] + "-" + std::to_string(UnixMilliseconds(house().Now()));
    Json party = Json::Parse(Served(*shipped)).value;
    party.Set("partyID", id);
    party.Set("startAt", written(begin));
    party.Set("endAt", written(begin.AddSeconds(*length)));
    house().Sql("DELETE FROM parties");
    house().Sql("INSERT INTO parties VALUES(?, ?)", {id + ".json", party.Dump(2)});
    // Runs within the command's transaction and so sees the new row. If it throws, the change to
    // the table is rolled back with it.
    house().Furnish();
    return id + " begins at " + written(begin);
  }

 private:
  std::string Content() const { return house().options().project + "/build/content"; }
  std::string Folder() const { return house().options().project + "/assets/parties"; }
  std::string Names() const {
    std::string names;
    for (const auto& file : std::filesystem::directory_iterator(Folder())) {
      if (file.path().extension() == ".json") names += " " + file.path().stem().string();
    }
    return "There are:" + names;
  }
  // With the arena's addresses in place of the game's own.
  std::string Served(std::string text) const {
    const std::string own = house().Url(kParties);
    // Goes on behind the address just put in, so that is never searched again.
    for (size_t at = 0; (at = text.find(kOfTheGame, at)) != text.npos; at += own.size())
      text.replace(at, kOfTheGame.size(), own);
    return text;
  }
};
ARENA_SERVICE(PartyService);

}  // namespace
}  // namespace arena
