/*
 * Keeps players' profiles and the best figures they have reached, and answers the board requests
 * over HTTP. Registering makes a row in profiles, and the first submission makes one in reached;
 * only with both does a player join the made players on the boards. No ranking is stored: for each
 * request Everybody gathers all entries, and Show filters, sorts and numbers them. Input that
 * can't be read is thrown as Unreadable, while a clash with stored profiles comes back from
 * Refuse.
 */
#include <algorithm>
#include <cmath>

#include "engine/data/text.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

using engine::Json, engine::Split;

constexpr const char *kBase = "/boards/", *kUsers = "/boards/spin-off/users",
                     *kBoards = "/boards/spin-off/leaderboards";
constexpr const char* kBundle = "brasswick";

// What each board is sorted by: the first figure, then the second.
struct Totals {
  // Everybody fills this by position from its SELECT, so a new or moved field has to move in that
  // column list too.
  int64_t level = 1, experience = 0, star = 0, crown = 0, score = 0, songs = 0;
};
struct BoardKind {
  std::string_view metric;
  int64_t Totals::*first;
  int64_t Totals::*second;
  const char *field, *column;  // in the metrics of a submission, and in the table
};
// Submit pastes the column into its SQL, since a column name can't be bound like a value; it has
// to come from this table and not from a request. In the last row the names differ: a sent xp
// lands in experience.
constexpr BoardKind kKinds[] = {
    {"star_crown", &Totals::star, &Totals::crown, "star", "star"},
    {"crown_star", &Totals::crown, &Totals::star, "crown", "crown"},
    {"score_star", &Totals::score, &Totals::star, "score", "score"},
    {"unique_song_star", &Totals::songs, &Totals::star, "uniqueSongPlayed", "songs"},
    {"user_level", &Totals::level, &Totals::experience, "xp", "experience"}};

struct Entry {
  std::string id, name, avatar, region;
  Totals totals;
};

// "leaderboard:brasswick:global:highest:star_crown"
struct Board {
  const BoardKind* kind;
  std::string region;  // "global" for all
  // Reads a key or throws Unreadable. "leaderboard:brasswick:DE:highest:star_crown" gives the
  // first row of kKinds and the region DE. Another bundle or an unlisted metric leaves kind at the
  // end of kKinds, which is refused before parts[2] is read.
  explicit Board(const std::string& key) {
    const std::vector<std::string> parts = Split(key, ':');
    const bool isWhole =
        parts.size() == 5 && parts[0] == "leaderboard" && parts[1] == kBundle && parts[3] == "highest";
    kind = isWhole ? std::ranges::find(kKinds, parts[4], &BoardKind::metric) : std::end(kKinds);
    if (kind == std::end(kKinds) || (parts[2] != "global" && parts[2].size() != 2))
      throw Unreadable("there is no board \"" + key + "\"");
    region = parts[2];
  }
};

Answer Refuse(int status, const std::string& why) {
  return {.status = status,
          .body = Json::Object({{"error", "refused"}, {"message", why}, {"statusCode", status}}).Dump()};
}

// The result is a reference, so the JSON has to outlive it; the handlers' JSON is a temporary that
// lives until they return.
const std::string& Needed(const Json& json, const char* name) {
  const std::string& text = json[name].AsText();
  if (text.empty()) throw Unreadable(std::string(name) + " is missing");
  return text;
}

// Who the players are, and the boards on which all of them stand.
class ProfileService : public Service {
 public:
  void OnOpen() override {
    // NOCASE makes the comparison in IsTaken ignore the case of ASCII letters, so Ann and ann are
    // one name.
    house().Sql("CREATE TABLE IF NOT EXISTS profiles(id PRIMARY KEY, name COLLATE NOCASE, avatar, region)");
    house().Sql(
        "CREATE TABLE IF NOT EXISTS reached(id PRIMARY KEY, level INT DEFAULT 1, experience INT DEFAULT 0,"
        " star INT DEFAULT 0, crown INT DEFAULT 0, score INT DEFAULT 0, songs INT DEFAULT 0)");
  }
  void OnFurnish(PlayerFolder& player) override { player.settings.Set("leaderboardUrl", house().Url(kBase)); }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.Is("POST", kUsers)) return Register(request.ReadJson());
    if (request.Is("PUT", kUsers)) return Change(request.ReadJson());
    if (request.Is("POST", kBoards)) return Submit(request.ReadJson());
    if (request.Is("GET", kBoards)) return Show(Board(request.query["key"]), request.query);
    return std::nullopt;
  }

 private:
  bool IsKnown(const std::string& id) {
    return !house().Sql("SELECT id FROM profiles WHERE id = ?", {id}).empty();
  }
  // A made player's name is taken for everybody, but a stored one isn't held against byOther
  // itself, so players can keep their name or change only its case.
  bool IsTaken(const std::string& name, const std::string& byOther) {
    const auto isSame = [&](const auto& player) {
      return engine::ToLower(player->name) == engine::ToLower(name);
    };
    return std::ranges::any_of(house().players(), isSame) ||
           !house().Sql("SELECT id FROM profiles WHERE name = ? AND id != ?", {name, byOther}).empty();
  }

  Answer Register(const Json& user) {
    const std::string& id = Needed(user, "firebaseId");
    if (IsKnown(id)) return Refuse(409, "this player is registered");
    std::string name = Needed(user, "name");
    // The number is added to the name as sent, not to the last attempt: if Ann and Ann2 are taken,
    // the result is Ann3. The reply tells the player which name was kept.
    for (int number = 2; IsTaken(name, id); ++number) name = Needed(user, "name") + std::to_string(number);
    house().Sql("INSERT INTO profiles VALUES(?, ?, ?, ?)",
                {id, name, Needed(user, "avatar"), user["region"].AsText()});
    Json kept = user;
    kept.Set("name", name);
    return {.body = Json::Object({{"body", kept}}).Dump()};
  }

  Answer Change(const Json& user) {
    const std::string &id = Needed(user, "firebaseId"), &name = Needed(user, "name");
    if (!IsKnown(id)) return Refuse(404, "nobody has that id");
    if (IsTaken(name, id)) return Refuse(400, "duplicate key: this name is taken");
    house().Sql("UPDATE profiles SET name = ?, avatar = ?, region = ? WHERE id = ?",
                {name, Needed(user, "avatar"), user["region"].AsText(), id});
    return {.body = "{}"};
  }

  // The highest figure counts.
  Answer Submit(const Json& sent) {
    const std::string& id = Needed(sent, "firebaseId");
    if (!IsKnown(id)) return Refuse(404, "nobody has that id");
    if (!sent["data"].IsArray()) throw Unreadable("data is missing");
    house().Sql("INSERT OR IGNORE INTO reached(id) VALUES(?)", {id});
    for (const Json& item : sent["data"].items()) {
      const Json& metrics = item["metrics"];
      if (item["keys"].empty()) throw Unreadable("keys are missing");
      const Board board(item["keys"][0].AsText());
      // Only the first key chooses the figure to store; the others are built just so that a bad
      // one throws. Regions play no part, since a player has one set of totals for all boards.
      for (const Json& key : item["keys"].items()) Board(key.AsText());
      const std::string column = board.kind->column;
      // Experience begins anew with each level.
      const std::string change =
          column == "experience" ? "experience = CASE WHEN ?2 > level THEN ?1 ELSE MAX(experience, ?1) END"
                                 : column + " = MAX(" + column + ", ?1)";
      // SQL reads level on the right-hand sides as it was before the UPDATE. From level 3 with
      // experience 80, sending level 4 and xp 10 stores 4 and 10; sending level 4 and xp 5 after
      // that leaves the 10.
      house().Sql("UPDATE reached SET " + change + ", level = MAX(level, ?2) WHERE id = ?3",
                  {metrics[board.kind->field].AsInt(), metrics["level"].AsInt(), id});
    }
    return {.body = "{}"};
  }

  Answer Show(const Board& board, const Fields& query) {
    std::vector<Entry> entries = Everybody();
    if (board.region != "global")
      std::erase_if(entries, [&](const Entry& one) { return one.region != board.region; });
    // Greatest first, by the pair of totals. The sort is stable, so full ties keep the order of
    // Everybody: made players, then stored ones by id.
    std::ranges::stable_sort(entries, std::greater(), [&](const Entry& one) {
      return std::pair(one.totals.*board.kind->first, one.totals.*board.kind->second);
    });
    const std::string& id = query["firebaseId"];
    const size_t offset = size_t(std::max<int64_t>(engine::ParseInt(query["offset"]).value_or(0), 0));
    const size_t limit = size_t(std::clamp<int64_t>(engine::ParseInt(query["limit"]).value_or(100), 0, 100));
    Json body = Json::Array();
    for (size_t i = 0; i < entries.size(); ++i) {
      // With a firebaseId the answer is that player's row alone, and offset and limit don't
      // matter; without one it is a page. The rank counts within the filtered region.
      const bool isAsked = id.empty() ? i >= offset && body.size() < limit : entries[i].id == id;
      if (isAsked) body.Add(ToJson(entries[i], int(i) + 1, entries.size()));
    }
    return {.body = Json::Object({{"body", std::move(body)}}).Dump()};
  }

  // The percentage is a fraction: rank 3 of 200 gives 0.015. The count can't be 0, as the entry
  // itself is in it.
  static Json ToJson(const Entry& entry, int rank, size_t count) {
    const Totals& totals = entry.totals;
    return Json::Object({{"firebaseId", entry.id},
                         {"name", entry.name},
                         {"avatar", entry.avatar},
                         {"region", entry.region},
                         {"customInfo", Json::Object({{"level", totals.level},
                                                      {"star", totals.star},
                                                      {"crown", totals.crown},
                                                      {"score", totals.score},
                                                      {"uniqueSongPlayed", totals.songs}})},
                         {"rank", rank},
                         {"rankPercentage", float(rank) / float(count)}});
  }

  std::vector<Entry> Everybody() {
    std::vector<Entry> entries;
    for (const auto& player : house().players()) {
      // Level 5, 12 crowns and skill 50 give 1 + 5 + 4 = 10 songs, 12 + 10 = 22 stars and a score
      // of 10 * (900 + 3000) = 39000. The division drops the rest, so 14 crowns count like 12
      // here.
      const int64_t songs = 1 + player->level + player->crowns / 3;  // a beginner knows two, and hardly
      entries.push_back({player->id,
                         player->name,
                         player->picture,
                         player->country,
                         {.level = player->level,
                          .experience = player->skill,
                          .star = player->crowns + 2 * player->level,
                          .crown = player->crowns,
                          .score = songs * (900 + 60 * player->skill),
                          .songs = songs}});
    }
    for (const auto& row :
         house().Sql("SELECT id, name, avatar, region, level, experience, star, crown, score, songs"
                     " FROM profiles JOIN reached USING(id) ORDER BY id")) {
      const auto number = [&row](size_t column) { return engine::ParseInt(row[column]).value_or(0); };
      entries.push_back({row[0],
                         row[1],
                         row[2],
                         row[3],
                         {number(4), number(5), number(6), number(7), number(8), number(9)}});
    }
    return entries;
  }
};
ARENA_SERVICE(ProfileService);

}  // namespace
}  // namespace arena
