/*
 * Runs tournaments one after another and answers the game's POSTs about them. OnRequest hands a
 * request to Choose, which checks the key and the data and picks a method by the path; a refusal
 * thrown below it comes back as a result code. The calendar is worked out from the clock and one
 * stored start, so a tournament needs no row of its own. Entrants live in the database, made
 * players are computed on each reading, and Everybody merges both into the ranking that Describe
 * shows and Claim pays by. Enter has to come first, since scores and names need its row.
 */
#include <algorithm>
#include <cctype>

#include "engine/data/text.h"
#include "kit/arena/house.h"
#include "rankings/seasons/ranking_records.h"

using engine::Json;

namespace arena {
namespace {

using namespace APITournamentResponse;
using BattleMode::ResultData;

constexpr std::string_view kTournamentPath = "/tournament/api/";
constexpr const char* kTournamentKey = "the arena's own";  // of seasons, too: the game knows one key for both
constexpr int kRuns = 2, kIsOver = 3;
constexpr int64_t kLasts = 3 * 86400, kEvery = 4 * 86400;  // seconds: a day of rest lies between two
constexpr size_t kMadePlayers = 19;
constexpr const char* kNames[] = {"Winter_Serenade", "Candlelight_Cup", "Moonlit_Keys", "Golden_Metronome"};

// Thrown by the methods under Choose and caught in OnRequest, where data becomes the rawdata of
// the reply.
struct TournamentRefusal {
  int code;
  std::string why;
  Json data = {};
};

// Three days for better scores among twenty players, with gifts for stars and a chest for the place.
class TournamentService : public Service {
 public:
  // The tables outlive a restart. The start of the first tournament is written once: a second row
  // or a later start would shift the number and dates of those already played.
  void OnOpen() override {
    house().Sql("CREATE TABLE IF NOT EXISTS tournaments(first INT)");
    house().Sql(
        "CREATE TABLE IF NOT EXISTS entrants(tournament INT, id, name DEFAULT '', account DEFAULT '',"
        " score INT DEFAULT 0, claimed INT DEFAULT 0, PRIMARY KEY(tournament, id))");
    // For each id, the highest first-day score that has been counted so far.
    house().Sql("CREATE TABLE IF NOT EXISTS first_days(id PRIMARY KEY, score INT)");
    house().Sql("CREATE TABLE IF NOT EXISTS account_entrants(account PRIMARY KEY, id)");
    if (house().Sql("SELECT first FROM tournaments").empty())
      house().Sql("INSERT INTO tournaments VALUES(?)", {engine::UnixSeconds(house().Now())});
  }
  void OnFurnish(PlayerFolder& player) override {
    // OnRequest listens below this address with "api/" added, so the two change together.
    player.settings.Set("tournamentUrl", house().Url("/tournament/"));
    player.preferences.Set("GM_isUsingTournament", 1);
    player.remote.push_back("tournaments.json");
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.method != "POST" || !request.path.starts_with(kTournamentPath)) return std::nullopt;
    Json reply = Json::Object({{"result_code", ResultData::kDone}});
    try {
      // The result is dumped to text first: rawdata is a string that holds JSON, not a nested
      // object.
      reply.Set("rawdata", Choose(request).Dump());
    } catch (const TournamentRefusal& refusal) {
      reply = Json::Object(
          {{"result_code", refusal.code}, {"detail", refusal.why}, {"rawdata", refusal.data.Dump()}});
    }
    return Answer{.body = reply.Dump()};
  }

 private:
  Json Choose(const Request& request) {
    const Fields form = request.ReadForm();
    if (request.Header("accesskey") != kTournamentKey || form["accessKey"] != kTournamentKey)
      throw TournamentRefusal{ResultData::kDataError, "the access key is wrong"};
    const Json::Parsed parsed = Json::Parse(form["data"]);
    if (!parsed || !parsed.value.IsObject())
      throw TournamentRefusal{ResultData::kDataError, "the data can't be read"};
    const std::string path = request.path.substr(kTournamentPath.size());
    // The rewards are the same for everybody, so this comes before an id is asked for.
    if (path == "getRewards") return Rewards();

    const Json& data = parsed.value;
    const std::string& id = data["appsflyer_id"].AsText();
    if (id.empty()) throw TournamentRefusal{ResultData::kUserNotFound, "who is that?"};
    // Joining an account is tried first. Where it did its work the name in the request is left
    // alone; otherwise the request is a plain change of name.
    if (path == "updateName")
      return JoinAccount(id, data["facebook_id"].AsText()) ? Json::Object() : Name(id, data);
    const std::string& written = data["tournament_id"].AsText();
    if (path == "checkRank" && written.empty()) return TellOfNext();
    // Throws on a bad number, so below here it lies between 1 and the one after the present.
    const int64_t number = ReadId(written);
    if (path == "checkTournament") return Enter(number, id, data);
    if (path == "checkRank") return Describe(number, id);
    if (path == "updateScore") return AddScore(number, id, data["score"].AsInt());
    if (path == "claimReward") return Claim(number, id);
    throw TournamentRefusal{ResultData::kDataError, "there is nothing like " + path};
  }

  // ---- Time

  int64_t Seconds() { return engine::UnixSeconds(house().Now()); }
  // Numbers count from 1, so Start(1) is the stored second and Start(3) lies 8 days, 691200
  // seconds, after it.
  int64_t Start(int64_t number) {
    return *engine::ParseInt(house().Sql("SELECT first FROM tournaments")[0][0]) + (number - 1) * kEvery;
  }
  // The division rounds down, so a rest still belongs to the tournament before it: 302400 seconds
  // (3.5 days) after the first start this gives 1, and 400000 seconds after it 2.
  int64_t Present() { return (Seconds() - Start(1)) / kEvery + 1; }  // the one that began last, from 1
  // The end itself is outside: at exactly Start + 259200 seconds it is over.
  bool IsOver(int64_t number) { return Seconds() >= Start(number) + kLasts; }
  // Drops the fraction of a second and what follows it. Without a dot, find gives npos and the
  // text stays whole.
  static std::string Written(int64_t seconds) {
    std::string text = ToText(
        engine::WrittenDate{engine::FromUnixSeconds(seconds).ticks, engine::WrittenDate::Zone::Utc, 0});
    return text.substr(0, text.find('.')) + "Z";
  }
  static std::string WriteId(int64_t number) { return "arena|" + std::to_string(number); }
  // Reads back what WriteId wrote. One number past the present is let through, because TellOfNext
  // names the next tournament before it starts: during number 3, "arena|4" passes and "arena|5" is
  // refused.
  int64_t ReadId(const std::string& id) {
    const auto number = id.starts_with("arena|") ? engine::ParseInt(id.substr(6)) : std::nullopt;
    if (!number || *number < 1 || *number > Present() + 1)
      throw TournamentRefusal{ResultData::kUserNotFound, "there is no such tournament"};
    return *number;
  }

  // ---- Players

  std::optional<int64_t> Number(const char* column, int64_t tournament, const std::string& id) {
    // A placeholder can stand only for a value, so the column goes into the statement as text. It
    // has to be a literal of the code, not a word from a request.
    const auto rows = house().Sql(
        std::string("SELECT ") + column + " FROM entrants WHERE tournament = ? AND id = ?", {tournament, id});
    // None means there is no such entrant. A score of 0 is a value, and Need and Enter rely on
    // that difference.
    return rows.empty() ? std::nullopt : std::optional(engine::ParseInt(rows[0][0]).value_or(0));
  }
  void Need(int64_t tournament, const std::string& id) {
    if (!Number("score", tournament, id)) throw TournamentRefusal{ResultData::kUserNotFound, "isn't in it"};
  }

  // The best first. Who hasn't said a name isn't shown. The made players win points all the time.
  std::vector<TournamentPlayerRank> Everybody(int64_t tournament) {
    // Held at the full length after the end, so the made players' scores stand still once prizes
    // are claimed.
    const int64_t passed = std::clamp(Seconds() - Start(tournament), int64_t(0), kLasts);
    std::vector<TournamentPlayerRank> all;
    const auto& made = house().players();
    for (size_t i = 0; i < std::min(kMadePlayers, made.size()); ++i) {
      // Each tournament takes the next 19 of the made players and wraps round. With 50 of them,
      // number 2 begins at index 38 and comes to index 0 at i = 12. The loop's limit keeps a
      // player from coming twice when there are fewer than 19.
      const MadePlayer& player = *made[(i + size_t(tournament) * kMadePlayers) % made.size()];
      // The score grows evenly with time. A skill of 60 starts at 1200, has 1200 + 86400 * 60 /
      // 600 = 9840 after a day and ends at 27120.
      all.push_back({.appsflyer_id = player.id,
                     .facebook_id = player.id,
                     .name = player.name,
                     .score = int(player.skill * 20 + passed * player.skill / 600)});
    }
    for (const auto& row : house().Sql(
             "SELECT id, account, name, score FROM entrants WHERE tournament = ? AND name != '' ORDER BY id",
             {tournament}))
      all.push_back({row[0], row[1], row[2], int(engine::ParseInt(row[3]).value_or(0))});
    // Stable, so that equal scores keep one order on each call: made players first, then entrants
    // by id.
    std::ranges::stable_sort(all, std::greater(), &TournamentPlayerRank::score);
    return all;
  }

  // As the game checks them: those of an account come as they are.
  static bool IsGoodName(const std::string& name, bool isOfAccount) {
    // The cast and the test for 128 come before isalnum, which is undefined for negative
    // characters and depends on the locale above ASCII. Without an account "Anna" passes, while
    // "Ann" is too short and "Anna Lee" has a space.
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char c) { return c < 128 && std::isalnum(c); });
    return isOfAccount ? !name.empty() : isPlain && name.size() >= 4 && name.size() <= 15;
  }

  // ---- Answers

  // During a rest there is only a date.
  Json TellOfNext() {
    // Adds 1 during a rest. While number 2 runs this is 2, whose start is past, so its id is told;
    // in the rest after it this is 3, whose start is ahead, so the answer is a refusal with the
    // date.
    const int64_t number = Present() + IsOver(Present());
    const std::string begins = Written(Start(number));
    if (Seconds() < Start(number))
      throw TournamentRefusal{ResultData::kNoTournament, "there is none now",
                              Json::Object({{"next_tournament_date", begins}})};
    return Json::Object({{"next_tournament_id", WriteId(number)}, {"next_tournament_date", begins}});
  }

  Json Describe(int64_t number, const std::string& id) {
    Need(number, id);
    const bool isOver = IsOver(number);
    TournamentResponseData told{.tournament_id = WriteId(number),
                                .is_claimed = Number("claimed", number, id) == 1,
                                .season_name = kNames[size_t(number - 1) % std::size(kNames)],
                                .start_time = Written(Start(number)),
                                .end_time = Written(Start(number) + kLasts),
                                .status = isOver ? kIsOver : kRuns,
                                .players = Everybody(number)};
    if (isOver) {
      // The one after it, or the present one if that is later: asked about number 2 while 5 runs,
      // it tells of 5.
      const int64_t next = std::max(Present(), number + 1);
      told.next_tournament_id = WriteId(next);
      told.next_tournament_date = Written(Start(next));
    }
    return engine::WriteJson(told);
  }

  Json Enter(int64_t number, const std::string& id, const Json& data) {
    // ReadId also lets the coming tournament through, so a start ahead has to be caught here.
    if (Seconds() < Start(number) || IsOver(number)) return TellOfNext();
    // A second joining keeps the row and its score, and doesn't touch the first-day points.
    const bool isNew = !Number("score", number, id);
    if (isNew)
      house().Sql("INSERT INTO entrants(tournament, id, score) VALUES(?, ?, ?)",
                  {number, id, TakeFirstDay(id, data["first_score"].AsInt())});
    // Name works on Present(), which is this number, since the check above let only a running one
    // through.
    if (!data["name"].AsText().empty()) Name(id, data);
    return Describe(number, id);
  }

  // The game tells the points of its first day on each joining. Each of them counts in one tournament.
  int64_t TakeFirstDay(const std::string& id, int64_t score) {
    // Only what goes beyond the counted score is given out. Told 500 on the first joining it
    // returns 500; told 500 again in a later tournament it returns 0, and told 650 it returns 150.
    const auto rows = house().Sql("SELECT score FROM first_days WHERE id = ?", {id});
    const int64_t counted = rows.empty() ? 0 : engine::ParseInt(rows[0][0]).value_or(0);
    if (score <= counted) return 0;
    house().Sql("INSERT OR REPLACE INTO first_days VALUES(?, ?)", {id, score});
    return score - counted;
  }

  Json Name(const std::string& id, const Json& data) {
    const std::string& name = data["name"].AsText();
    const std::string& account = data["facebook_id"].AsText();
    if (!IsGoodName(name, !account.empty()))
      throw TournamentRefusal{ResultData::kDataError, "that is no name"};
    // There is no check for the end, so an entrant can still take a name during the rest. Claim
    // finds only entrants with a name.
    Need(Present(), id);
    house().Sql("UPDATE entrants SET name = ?, account = ? WHERE tournament = ? AND id = ?",
                {name, account, Present(), id});
    return Json::Object();
  }

  // An account has one place: that of the first id that came with it. Where a guest joins it, their points
  // are added.
  bool JoinAccount(const std::string& guest, const std::string& account) {
    if (account.empty()) return false;
    // The key on the account makes this do nothing from the second time on, so the row read next
    // holds the first id.
    house().Sql("INSERT OR IGNORE INTO account_entrants VALUES(?, ?)", {account, guest});
    const std::string own = house().Sql("SELECT id FROM account_entrants WHERE account = ?", {account})[0][0];
    // Only a row without an account counts as a guest's, so one that is already tied to an account
    // isn't merged again.
    const auto left = house().Sql(
        "SELECT score FROM entrants WHERE tournament = ? AND id = ? AND account = ''", {Present(), guest});
    if (own == guest || left.empty() || IsOver(Present())) return false;
    // The primary key allows one row for each id in a tournament. If the account's id has one, the
    // points move over (300 and 120 make 420) and the guest's row goes; if not, the guest's row
    // itself takes the account's id and keeps its score.
    if (Number("score", Present(), own)) {
      house().Sql("UPDATE entrants SET score = score + ? WHERE tournament = ? AND id = ?",
                  {*engine::ParseInt(left[0][0]), Present(), own});
      house().Sql("DELETE FROM entrants WHERE tournament = ? AND id = ?", {Present(), guest});
    } else {
      house().Sql("UPDATE entrants SET id = ?, account = ? WHERE tournament = ? AND id = ?",
                  {own, account, Present(), guest});
    }
    return true;
  }

  Json AddScore(int64_t number, const std::string& id, int64_t gain) {
    Need(number, id);
    constexpr int64_t kMost = 10'000'000;
    // The gain is added to the score, so it isn't a total. A tournament that hasn't begun has no
    // entrants and is refused by Need.
    if (IsOver(number) || gain <= 0 || gain > kMost)
      throw TournamentRefusal{ResultData::kDataError, "that doesn't count"};
    house().Sql("UPDATE entrants SET score = score + ? WHERE tournament = ? AND id = ?", {gain, number, id});
    return Json::Object();
  }

  // Each band reaches from the one before it down to its own rank. They must stay in rising order,
  // since Claim takes the first that fits: rank 7 passes over 1, 2 and 3 and gets the band of 10.
  static std::vector<TournamentReward> Bands() {
    using enum QuestRewardType;
    return {{1, {{SHIELD, 10}, {SONGS, 3}}},
            {2, {{SHIELD, 7}, {SONGS, 2}}},
            {3, {{SHIELD, 5}, {SONGS, 2}}},
            {10, {{SHIELD, 3}, {SONGS, 1}}},
            {20, {{SHIELD, 2}}}};
  }
  static Json Rewards() {
    using enum QuestRewardType;
    // Shows the same Bands() that Claim pays by, so the promise and the prize can't drift apart.
    const TournamentResponseData told{.personal_reward = {{1, 10, {{SHIELD, 1}}},
                                                          {2, 30, {{SHIELD, 3}}},
                                                          {3, 60, {{SHIELD, 3}, {SONGS, 1}}}},
                                      .tour_reward = Bands()};
    return engine::WriteJson(told);
  }

  // To who took part. Who asks again gets the same answer: the first may never have arrived.
  Json Claim(int64_t number, const std::string& id) {
    // A rank of -1 is a normal reply, not a refusal. It is given before the end, to an id that
    // isn't in the ranking, and to a rank past the last band.
    const auto none = Json::Object({{"rank", -1}});
    if (!IsOver(number)) return none;
    const auto all = Everybody(number);
    const auto own = std::ranges::find(all, id, &TournamentPlayerRank::appsflyer_id);
    if (own == all.end()) return none;
    const int rank = int(own - all.begin()) + 1;
    const auto bands = Bands();
    const auto band =
        std::ranges::find_if(bands, [rank](const TournamentReward& one) { return rank <= one.rank; });
    if (band == bands.end()) return none;
    // The mark doesn't stop a second claim; Describe reports it as is_claimed.
    house().Sql("UPDATE entrants SET claimed = 1 WHERE tournament = ? AND id = ?", {number, id});
    return Json::Object({{"rank", rank}, {"reward", engine::WriteJson(band->reward)}});
  }
};
ARENA_SERVICE(TournamentService);

}  // namespace
}  // namespace arena
