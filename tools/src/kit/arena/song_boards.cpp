/*
 * Ranks players by song score, by crowns and by challenge. Made players' scores are worked out
 * anew at each request, while the bests of people are kept in SQL. SongBoard and CrownBoard first
 * store what the asker brings, then read the table back, sort and answer, so the newest result
 * already counts. CrownBoard takes names from the song table, as crowns are stored without them.
 * The answer about friends and the challenge board list made players alone.
 */
#include <algorithm>

#include "engine/data/text.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

using engine::Json;

constexpr const char* kFunctions = "/cloud/functions/";
constexpr int kPointsOfPerfect = 5;  // points
constexpr int kShownRows = 100, kFriends = 12, kChallengers = 10;

Answer Result(Json result) {
  return {.body = Json::Object({{"code", 0}, {"result", std::move(result)}}).Dump()};
}

// The boards of songs, the one by crowns and that of a challenge. The made players have a share of each
// song's full score, by their skill; of who plays here the best counts.
class SongBoardService : public Service {
 public:
  void OnOpen() override {
    // The key of id and song is what the ON CONFLICT in SongBoard relies on: one row for a player
    // and a song, updated in place.
    house().Sql(
        "CREATE TABLE IF NOT EXISTS bests(id, song, name, country, level INT, score INT, multiplier INT,"
        " PRIMARY KEY(id, song))");
    house().Sql("CREATE TABLE IF NOT EXISTS crowned(id PRIMARY KEY, crowns INT)");
  }

  void OnFurnish(PlayerFolder& player) override {
    std::string ids;
    for (const MadePlayer* one : Friends()) ids += (ids.empty() ? "" : ",") + one->id;
    player.settings.Set("friendIds", ids);
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    const auto is = [&request](const char* name) {
      return request.Is("POST", std::string(kFunctions) + name);
    };
    // Both names lead to one board, but only the path ending in Mult lets the asker narrow it to
    // one multiplier.
    if (is("GetSongLeadMult") || is("GetEachSongTop100"))
      return SongBoard(request.ReadJson(), request.path.ends_with("Mult"));
    if (is("GetGlobalRanking")) return CrownBoard(request.ReadJson());
    if (is("QueryLevelRankFriendsInParse")) return TellFriends(request.ReadJson());
    if (is("GetChallengeLeader")) return ChallengeBoard(request.ReadJson());
    return std::nullopt;
  }

 private:
  // CrownBoard puts crowns into score, so one type serves all the boards. Made players keep the
  // multiplier of 1.
  struct Entry {
    std::string id, name, country;
    int64_t level = 0, score = 0, multiplier = 1;
  };

  // From the weakest to the strongest.
  std::vector<const MadePlayer*> Friends() const {
    std::vector<const MadePlayer*> all;
    for (const auto& player : house().players()) all.push_back(player.get());
    std::ranges::sort(all, {}, [](const MadePlayer* one) { return std::pair(one->skill, one->id); });
    std::vector<const MadePlayer*> friends;
    // Steps evenly through the sorted list: of 36 players it takes numbers 0, 3, 6 and so on up to
    // 33. The check for an empty list keeps the index in range.
    for (int i = 0; i < kFriends && !all.empty(); ++i)
      friends.push_back(all[all.size() * size_t(i) / kFriends]);
    return friends;
  }

  // The last moment of TilesOf is the song's end and no tile, so one is taken off. An unknown song
  // gets the plain rhythm of 121 moments, which makes 120 tiles and 600 points.
  int FullScore(const Songs::Song& song) {
    return kPointsOfPerfect * int(house().songs().TilesOf(song).size() - 1);
  }
  // Always the same for a song; the better ones play on after its end.
  static int ScoreOf(const MadePlayer& player, const std::string& song, int full) {
    // The hash picks a mood from 0.85 to just below 1.15. With a full score of 1000 and a mood of
    // 1, a skill of 50 gives about 750 and a skill of 100 about 1400.
    const double mood = 0.85 + 0.3 * double(std::hash<std::string>()(player.id + song) % 1000) / 1000;
    return int(full * (0.1 + 1.3 * player.skill / 100) * mood);
  }
  // A number above 0 wins over the text id. SongBoard and TellFriends must build the key alike, as
  // ScoreOf hashes it: otherwise a friend's score would differ from the one on the board.
  static std::string KeyOf(int64_t id, const std::string& qrdId) {
    return id > 0 ? std::to_string(id) : qrdId;
  }

  Answer SongBoard(const Json& asked, bool countsMultiplier) {
    const std::string key = KeyOf(asked["song_id"].AsInt(), asked["qrd_id"].AsText());
    if (key.empty()) throw Unreadable("a song has an id");
    const std::string& id = asked["user_id"].AsText();
    const int64_t multiplier = std::max<int64_t>(asked["multiplier"].AsInt(1), 1);
    int64_t score = asked["score"].AsInt();
    // A request without a user or a score only reads. The score keeps its maximum while the other
    // columns follow the last upload: 900, then 700 at multiplier 3, leaves 900 and 3.
    if (!id.empty() && score > 0)
      house().Sql(
          "INSERT INTO bests VALUES(?1, ?2, ?3, ?4, ?5, ?6, ?7) ON CONFLICT(id, song) DO UPDATE SET name = "
          "?3,"
          " country = ?4, level = ?5, multiplier = ?7, score = MAX(score, ?6)",
          {id, key, asked["user_name"].AsText(), asked["country"].AsText(), asked["level"].AsInt(), score,
           multiplier});

    const int full = FullScore(house().songs().Find(
        Json::Object({{"songId", asked["song_id"].AsInt()}, {"qrdId", asked["qrd_id"].AsText()}})));
    std::vector<Entry> entries;
    for (const auto& player : house().players()) {
      if (entries.size() < size_t(kShownRows))
        entries.push_back(
            {player->id, player->name, player->country, player->level, ScoreOf(*player, key, full)});
    }
    for (const auto& row :
         house().Sql("SELECT id, name, country, level, score, multiplier FROM bests WHERE song = ?", {key})) {
      const auto number = [&row](size_t column) { return engine::ParseInt(row[column]).value_or(0); };
      entries.push_back({row[0], row[1], row[2], number(3), number(4), number(5)});
      // The stored best replaces the score that was sent, so whoever asks without a score, or with
      // a worse one, is still placed by the best.
      if (row[0] == id) score = number(4);
    }
    if (countsMultiplier && asked["byCurMult"].AsBool())
      std::erase_if(entries, [multiplier](const Entry& one) { return one.multiplier != multiplier; });
    std::ranges::stable_sort(entries, std::greater(), &Entry::score);

    Json data = Json::Array();
    int64_t place = score > 0 ? 1 : -1;
    for (const Entry& one : entries) {
      // Counts better entries past the hundred shown rows too, which is why the next line goes on
      // instead of stopping. With 900, 800 and 700 on the board, 750 gets place 3; without a score
      // the place stays -1.
      if (score > 0 && one.score > score) ++place;
      if (data.size() == size_t(kShownRows)) continue;
      data.Add(Json::Object({{"facebook_id", one.id},
                             {"facebook_name", one.name},
                             {"level", one.level},
                             {"score", one.score},
                             {"rank", int64_t(data.size()) + 1},
                             {"multiplier", one.multiplier},
                             {"country", one.country}}));
    }
    // Of equal ones the row says which place it is.
    for (const Json& row : data.items()) {
      // With 900, 800 and the asker's own 800 below them, the count above gives 2, but the row has
      // rank 3.
      if (!id.empty() && row["facebook_id"].AsText() == id) place = row["rank"].AsInt();
    }
    return Result(Json::Object({{"result_code", 1}, {"index_me", place}, {"data", std::move(data)}}));
  }

  Answer CrownBoard(const Json& asked) {
    constexpr int64_t kEachCrown = 10000;
    const std::string& id = asked["user_id"].AsText();
    // Crowns arrive multiplied by 10000: 70000 is stored as 7, and a remainder is dropped. A
    // smaller number later on doesn't lower what is stored.
    if (!id.empty())
      house().Sql("INSERT INTO crowned VALUES(?1, ?2) ON CONFLICT(id) DO UPDATE SET crowns = MAX(crowns, ?2)",
                  {id, asked["total_ranking"].AsInt() / kEachCrown});
    std::vector<Entry> entries;
    for (const auto& player : house().players())
      entries.push_back({player->id, player->name, player->country, player->level, player->crowns});
    // The left join keeps players who have crowns but no song score, and grouping folds the rows
    // of several songs into one. Whoever has no name there appears as Somebody, and a level that
    // can't be read counts as 1.
    for (const auto& row :
         house().Sql("SELECT crowned.id, MAX(name), MAX(country), MAX(level), crowns FROM crowned"
                     " LEFT JOIN bests USING(id) GROUP BY crowned.id"))
      entries.push_back({row[0], row[1].empty() ? "Somebody" : row[1], row[2],
                         engine::ParseInt(row[3]).value_or(1), engine::ParseInt(row[4]).value_or(0)});
    std::ranges::stable_sort(entries, std::greater(),
                             [](const Entry& one) { return std::pair(one.score, one.level); });
    const int64_t skipped = std::max<int64_t>(asked["skip_index"].AsInt(), 0);
    const size_t limit = size_t(std::clamp<int64_t>(asked["limit"].AsInt(kShownRows), 0, kShownRows));
    Json data = Json::Array();
    int place = -1;
    // Runs on when the page is full, so that the asker's place is found outside it too. Skipping
    // 20 with a limit of 10 shows places 21 to 30.
    for (int i = 0; i < int(entries.size()); ++i) {
      const Entry& one = entries[size_t(i)];
      if (!id.empty() && one.id == id) place = i + 1;
      if (i < skipped || data.size() == limit) continue;
      data.Add(Json::Object({{"user_id", one.id},
                             {"user_name", one.name},
                             {"country", one.country},
                             {"level", one.level},
                             {"total_crown", one.score},
                             {"total_ranking", one.score * kEachCrown}}));
    }
    return Result(Json::Object({{"result_code", 1},
                                {"index_me", place},
                                {"server_time", UnixMilliseconds(house().Now())},
                                {"data", std::move(data)}}));
  }

  Answer TellFriends(const Json& asked) {
    Json data = Json::Object();
    for (const auto& player : house().players()) {
      if (std::ranges::none_of(asked["friends_id"].items(),
                               [&](const Json& id) { return id.AsText() == player->id; }))
        continue;
      Json songs = Json::Object();
      int stars = 0;
      for (const Songs::Song& song : house().songs().all) {
        const std::string key = KeyOf(song->id, song->qrdID);
        const int full = FullScore(song), score = ScoreOf(*player, key, full);
        // Each third of the full score is one step, six at most: the first three are stars, the
        // next three crowns. With a full score of 600, 840 gives 2520 / 600 = 4, so three stars
        // and one crown.
        const int reached = std::clamp(score * 3 / std::max(full, 1), 0, 6);
        stars += std::min(reached, 3);
        songs.Set(key, Json::Object({{"star", std::min(reached, 3)},
                                     {"crown", std::max(reached - 3, 0)},
                                     {"score", score},
                                     {"scoreMult", score}}));
      }
      // totalCrown is the made player's own number, as on the crown board, and not the sum of the
      // crowns worked out above.
      data.Set(player->id, Json::Object({{"id", player->id},
                                         {"name", player->name},
                                         {"level", player->level},
                                         {"totalStar", stars},
                                         {"totalCrown", player->crowns},
                                         {"multiplier", 1},
                                         {"country", player->country},
                                         {"new_rank", std::move(songs)}}));
    }
    return Result(Json::Object(
        {{"result_code", 1}, {"server_time", UnixMilliseconds(house().Now())}, {"data", std::move(data)}}));
  }

  Answer ChallengeBoard(const Json& asked) {
    const std::string& challenge = asked["challengeTypes"][0].AsText();
    if (challenge.empty()) throw Unreadable("which challenge?");
    std::vector<Entry> entries;
    // No song is behind a challenge, so 2000 is taken as the full score and the challenge's name
    // goes into the hash, which lets the order differ between challenges.
    for (const auto& player : house().players())
      entries.push_back({player->id, player->name, "", 0, ScoreOf(*player, challenge, 2000)});
    std::ranges::stable_sort(entries, std::greater(), &Entry::score);
    Json rows = Json::Array();
    for (const Entry& one : entries) {
      if (rows.size() < size_t(kChallengers))
        rows.Add(Json::Object({{"fbUsername", one.name},
                               {"facebook_id", one.id},
                               {"fbAvatar", house().Url("/players/" + one.id + "/picture")},
                               {"score", std::to_string(one.score)}}));
    }
    return Result(Json::Object({{"leftDay", "3-7"}, {challenge, std::move(rows)}}));
  }
};
ARENA_SERVICE(SongBoardService);

}  // namespace
}  // namespace arena
