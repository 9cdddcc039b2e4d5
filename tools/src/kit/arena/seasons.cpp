/*
 * Runs seasons of 28 days over three tables: the seasons begun, the players with their current
 * points, and the final ranks of past seasons. Points come from quick battles through OnBattleEnd
 * or from a posted score, and both ways store the player with Know before AddPoints. No timer ends
 * a season: MoveOn does it at the next quick battle or accepted request, so it has to run before
 * anything reads or changes the current season. Rewards are looked up in Bands from the stored
 * rank when somebody asks.
 */
#include <algorithm>
#include <set>

#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "kit/arena/house.h"
#include "rankings/seasons/ranking_records.h"

using engine::Json;

namespace arena {
namespace {

using BattleMode::ResultData, BattleMode::SeasonReward, BattleMode::UserRankingModel;

constexpr std::string_view kSeasonPath = "/season/api/";
constexpr const char* kSeasonKey = "the arena's own";
constexpr int kSeasonDays = 28;
constexpr double kSeasonSeconds = kSeasonDays * 86400.0;
constexpr size_t kTopRows = 100;

// The rank is the last one that a band covers, so the list has to stay in rising order: UserSeason
// takes the first band whose rank isn't below the player's. Rank 7 falls into the band of 10, rank
// 11 into that of 50, and rank 101 into none.
const std::vector<SeasonReward>& Bands() {
  static const std::vector<SeasonReward> bands = {
      {.rank = 1,
       .rank_frame = "Frame_1,Medal_1",
       .avatar = {"Legendary_Phoenix", "Epic_Moonlight"},
       .diamond = 1000},
      {.rank = 2, .rank_frame = "Frame_2,Medal_2", .avatar = {"Legendary_Phoenix"}, .diamond = 700},
      {.rank = 3, .rank_frame = "Frame_3,Medal_3", .avatar = {"Legendary_Phoenix"}, .diamond = 500},
      {.rank = 10, .rank_frame = "Frame_4", .avatar = {"Epic_Moonlight", "Rare_Violin"}, .diamond = 250},
      {.rank = 50, .rank_frame = "Frame_5", .avatar = {"Rare_Violin"}, .diamond = 100},
      {.rank = 100, .rank_frame = "Frame_6", .avatar = {"Common_Candle"}, .diamond = 50}};
  return bands;
}

// What the service says no to, with its code and the reason.
struct SeasonRefusal {
  int code;
  std::string why;
};

// Seasons of four weeks: points for quick matches, a board, and rewards for the best hundred.
class SeasonService : public Service {
 public:
  void OnOpen() override {
    house().Sql("CREATE TABLE IF NOT EXISTS seasons(season INTEGER PRIMARY KEY, begun)");
    house().Sql(
        "CREATE TABLE IF NOT EXISTS seasonPlayers(id PRIMARY KEY, name, country, level INT DEFAULT 1,"
        " avatar DEFAULT '', frame DEFAULT '', medal DEFAULT '', points INT DEFAULT 0, battles INT DEFAULT 0,"
        " wins INT DEFAULT 0)");
    house().Sql(
        "CREATE TABLE IF NOT EXISTS seasonEnds(season, id, rank, claimed DEFAULT 0, PRIMARY KEY(season, "
        "id))");
    // Now reads the newest row without checking that there is one, so an empty table gets its
    // first season here. A later opening goes on with the season it finds.
    if (house().Sql("SELECT season FROM seasons").empty())
      house().Sql("INSERT INTO seasons VALUES(1, ?)", {engine::UnixSeconds(house().Now())});
  }
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("newRankingUrl", house().Url("/season/"));
    Json secrets = player.settings["secrets"];
    secrets.Set("access_key_ranking", kSeasonKey);
    player.settings.Set("secrets", std::move(secrets));
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.method != "POST" || !request.path.starts_with(kSeasonPath)) return std::nullopt;
    Json reply;
    // A refusal becomes an ordinary reply with its code in the JSON. Since the exception doesn't
    // leave the call, the seasons that MoveOn has ended before it stay ended, whereas an
    // Unreadable would undo them.
    try {
      reply = Choose(request);
    } catch (const SeasonRefusal& refusal) {
      reply = Json::Object({{"result_code", refusal.code}, {"detail", refusal.why}});
    }
    return Answer{.body = reply.Dump()};
  }

  void OnBattleEnd(const BattleEnd& end) override {
    if (!end.isQuick) return;
    MoveOn();
    std::set<std::string> paid;  // an account may have sat there with two devices
    for (size_t place = 0; place < end.places.size(); ++place) {
      const BattleEnd::Place& player = end.places[place];
      // Places come best first, so an account with two devices is paid for the better one. Bots
      // and ids that begin with UserId_ are passed over but still hold their places: an account
      // behind one bot gets the points of second place.
      if (player.isBot || player.userId.starts_with("UserId_") || !paid.insert(player.userId).second)
        continue;
      const Json& about = player.about;
      const auto [name, country] = NameAndFlagAfterBattle(player);
      // Has to come before AddPoints, whose UPDATE would find no row for a newcomer. With a score
      // of 0 the player is stored, but no points and no battle are counted.
      Know(player.userId, name, country, about["level"].AsInt(1), about["avatarType"].AsText(),
           about["avatarFrameType"].AsText(), about["avatarFrameSubType"].AsText());
      if (player.score > 0) AddPoints(player.userId, place);
    }
  }

 private:
  Json Choose(const Request& request) {
    const Fields form = request.ReadForm();
    if (request.Header("accesskey") != kSeasonKey || form["accessKey"] != kSeasonKey)
      throw SeasonRefusal{ResultData::kDataError, "the access key is wrong"};
    const std::string path = request.path.substr(kSeasonPath.size());
    MoveOn();
    if (path == "fetchSeason") return DescribeSeason();
    if (path == "top") return Top();
    if (path == "getAllAvatar") return AllAvatars();

    const Json::Parsed parsed = Json::Parse(form["data"]);
    if (!parsed || !parsed.value.IsObject())
      throw SeasonRefusal{ResultData::kDataError, "the data can't be read"};
    const Json& data = parsed.value;
    const std::string& id = data["facebook_id"].AsText();
    if (id.empty()) throw SeasonRefusal{ResultData::kUserNotFound, "who is that?"};
    if (path == "postProfile") {
      Know(data);
      return Done();
    }
    if (path == "postScore") return TakeScore(data);
    if (path == "rankMe") return RankOf(id);
    if (path == "getUserSeason") return UserSeason(id, data["season"].AsInt());
    if (path == "setClaimed") return Claim(id, data["season"].AsInt());
    throw SeasonRefusal{ResultData::kDataError, "there is nothing like " + path};
  }

  static Json Done(Json reply = Json::Object()) {
    reply.Set("result_code", ResultData::kDone);
    return reply;
  }

  // ---- Time

  struct Season {
    int number;
    double begun;  // seconds since 1970
  };
  Season Now() {
    const auto rows = house().Sql("SELECT season, begun FROM seasons ORDER BY season DESC LIMIT 1");
    return {int(*engine::ParseInt(rows[0][0])), *engine::ParseNumber(rows[0][1])};
  }
  // Ends the seasons whose time has come: their ranks are fixed, and everybody begins anew.
  void MoveOn() {
    const double now = double(engine::UnixSeconds(house().Now()));
    // Catches up on each season that passed unnoticed. If season 1 began on day 0 and it is now
    // day 60, season 2 begins on day 28 and season 3 on day 56. A season starts at the end of the
    // last one and not at the present time, so the four-week steps don't drift.
    for (Season season = Now(); now >= season.begun + kSeasonSeconds; season = Now()) {
      const double end = season.begun + kSeasonSeconds;
      // The ranks have to be taken before the points are cleared and before the next season is
      // inserted, because Everybody counts its hours from the start that Now returns.
      const std::vector<UserRankingModel> all = Everybody(end);
      for (size_t i = 0; i < all.size(); ++i) {
        // Made players get no row, but their places count: an account behind two of them is stored
        // with rank 3. Accounts without points aren't in the list and so have no place in that
        // season.
        if (IsGuestOfOurs(all[i].facebook_id)) continue;
        house().Sql("INSERT INTO seasonEnds(season, id, rank) VALUES(?, ?, ?)",
                    {season.number, all[i].facebook_id, int(i) + 1});
      }
      // Battles and wins aren't cleared and go on counting across seasons.
      house().Sql("UPDATE seasonPlayers SET points = 0");
      house().Sql("INSERT INTO seasons VALUES(?, ?)", {season.number + 1, int64_t(end)});
      house().Say("Season " + std::to_string(season.number) + " is over.");
    }
  }

  // ---- Players

  bool IsGuestOfOurs(const std::string& id) const {
    // Means the made players of the house, not the guests of a battle.
    return std::ranges::any_of(house().players(), [&](const auto& player) { return player->id == id; });
  }
  void Know(const std::string& id, const std::string& name, const std::string& country, int64_t level,
            const std::string& avatar, const std::string& frame, const std::string& medal) {
    house().Sql("INSERT OR IGNORE INTO seasonPlayers(id) VALUES(?)", {id});
    house().Sql(
        "UPDATE seasonPlayers SET name = ?, country = ?, level = ?, avatar = ?, frame = ?, medal = ? WHERE "
        "id = ?",
        {name, country, level, avatar, frame, medal, id});
  }
  void Know(const Json& data) {
    const auto text = [&data](const char* name) { return data[name].AsText(); };
    Know(text("facebook_id"), text("facebook_name"), text("country"), data["level"].AsInt(1),
         text("avatarType"), text("avatarFrameType"), "");
  }
  // Battles take anybody's word for who they are: it changes no name and no flag that an account has.
  std::pair<std::string, std::string> NameAndFlagAfterBattle(const BattleEnd::Place& player) {
    const std::string& told = player.about["country"].AsText();
    const auto account = house().Sql("SELECT name FROM accounts WHERE id = ?", {player.userId});
    // Without an account, the battle's word is all there is. An account that is new to the seasons
    // brings its own name and takes the flag from the battle. After that the stored pair holds,
    // and the battle only fills in an empty flag.
    if (account.empty()) return {player.name, told};
    const auto known = house().Sql("SELECT name, country FROM seasonPlayers WHERE id = ?", {player.userId});
    if (known.empty()) return {account[0][0], told};
    return {known[0][0], known[0][1].empty() ? told : known[0][1]};
  }
  void AddPoints(const std::string& id, size_t place) {
    const std::vector<int> points = GameConfigFirebase().pointForRankBattle;
    // A place past the end of the table brings nothing, not even a counted battle.
    if (place >= points.size()) return;
    house().Sql(
        "UPDATE seasonPlayers SET points = points + ?, battles = battles + 1, wins = wins + ? WHERE id = ?",
        {points[place], place == 0 ? 1 : 0, id});
  }

  // The best first, at that moment. The made players win some points every hour.
  std::vector<UserRankingModel> Everybody(double now) {
    const int hours = int(std::clamp(now - Now().begun, 0.0, kSeasonSeconds) / 3600);
    std::vector<UserRankingModel> all;
    for (const auto& player : house().players()) {
      // With skill 50 a made player starts at 200 points and has 10 * 50 * 50 / 4000 = 6 more
      // after 10 hours; after all 672 hours it is 200 + 420. Nothing is stored: the points follow
      // from skill and time, so MoveOn can work them out for a moment long past.
      const int begun = player->skill * 4, won = hours * player->skill * player->skill / 4000;
      all.push_back({.facebook_id = player->id,
                     .facebook_name = player->name,
                     .country = player->country,
                     .level = player->level,
                     .battle_points = begun + won,
                     .total_battle = hours,
                     .total_win = hours / 3});
    }
    for (const auto& row :
         house().Sql("SELECT id, name, country, level, points, battles, wins, avatar, frame, medal"
                     " FROM seasonPlayers WHERE points > 0 ORDER BY id")) {
      const auto number = [&row](size_t column) { return int(engine::ParseInt(row[column]).value_or(0)); };
      // Filled by position, so the columns of the SELECT have to stand in the order of the fields
      // of UserRankingModel.
      all.push_back(
          {row[0], row[1], row[2], number(3), number(4), number(5), number(6), row[7], row[8], row[9]});
    }
    std::ranges::stable_sort(all, std::greater(), &UserRankingModel::battle_points);
    return all;
  }
  std::vector<UserRankingModel> Everybody() { return Everybody(double(engine::UnixSeconds(house().Now()))); }

  // ---- Answers

  Json DescribeSeason() {
    const Season season = Now();
    const double left = season.begun + kSeasonSeconds - double(engine::UnixSeconds(house().Now()));
    const auto milliseconds = [](double seconds) { return uint64_t(seconds * 1000); };
    const BattleMode::SeasonRanking told{.season = season.number,
                                         .status = "running",
                                         .total_players = int(Everybody().size()),
                                         .time_start = milliseconds(season.begun),
                                         .time_end = milliseconds(season.begun + kSeasonSeconds),
                                         .duration = kSeasonDays,
                                         .season_rewards = Bands()};
    return Done(Json::Object({{"time_left", int64_t(left * 1000)}, {"data", engine::WriteJson(told)}}));
  }

  Json Top() {
    std::vector<UserRankingModel> all = Everybody();
    // Without the minimum, resize would pad a shorter board with empty rows.
    all.resize(std::min(all.size(), kTopRows));
    return Done(Json::Object({{"data", engine::WriteJson(all)}}));
  }

  static Json AllAvatars() {
    // The set drops repeats, as Legendary_Phoenix stands in three bands, and sorts the ids.
    std::set<std::string> ids;
    for (const SeasonReward& band : Bands()) ids.insert(band.avatar.begin(), band.avatar.end());
    Json data = Json::Array();
    for (const std::string& id : ids) data.Add(id);
    return Done(Json::Object({{"data", std::move(data)}}));
  }

  Json RankOf(const std::string& id) {
    const std::vector<UserRankingModel> all = Everybody();
    const auto found = std::ranges::find(all, id, &UserRankingModel::facebook_id);
    const bool isRanked = found != all.end();
    // Somebody known but without points gets rank 0; only an id with neither a rank nor a row is
    // refused.
    if (!isRanked && house().Sql("SELECT id FROM seasonPlayers WHERE id = ?", {id}).empty())
      throw SeasonRefusal{ResultData::kUserNotFound, "has never played here"};
    return Done(Json::Object({{"rank_me", isRanked ? int(found - all.begin()) + 1 : 0},
                              {"battle_points", isRanked ? found->battle_points : 0}}));
  }

  // Who signs in after a match posts what it brought; who was signed in has it already, and posts nothing.
  Json TakeScore(const Json& data) {
    const std::vector<int> points = GameConfigFirebase().pointForRankBattle;
    const int64_t place = data["index"].AsInt(-1);
    // The index counts from 0, and a missing one reads as -1. The range is tested first, because
    // the place then picks the entry of the points table that the posted points must equal.
    if (place < 0 || place >= int64_t(points.size()) ||
        data["battle_points"].AsInt() != points[size_t(place)])
      throw SeasonRefusal{ResultData::kDataError, "no match brings that"};
    Know(data);
    AddPoints(data["facebook_id"].AsText(), size_t(place));
    return Done(Json::Object({{"season", Now().number}}));
  }

  Json UserSeason(const std::string& id, int64_t season) {
    const int now = Now().number;
    Json reply =
        Json::Object({{"result_code", ResultData::kDone}, {"season", season}, {"current_season", now}});
    // The running season has no final ranks yet, so the reply stays at kDone without a reward.
    if (season == now) return reply;
    const auto rows =
        house().Sql("SELECT rank, claimed FROM seasonEnds WHERE season = ? AND id = ?", {season, id});
    if (rows.empty()) throw SeasonRefusal{ResultData::kUserNotFound, "had no place in that season"};
    const int64_t rank = *engine::ParseInt(rows[0][0]);
    const auto band =
        std::ranges::find_if(Bands(), [rank](const SeasonReward& one) { return rank <= one.rank; });
    // Open means unclaimed and within the bands. An unclaimed rank 7 gets kRewardWaits and the
    // band of 10; rank 101 gets kAlreadyTaken with its final_rank and no data, whether claimed or
    // not.
    const bool isOpen = rows[0][1] == "0" && band != Bands().end();
    reply.Set("result_code", isOpen ? ResultData::kRewardWaits : ResultData::kAlreadyTaken);
    reply.Set("final_rank", rank);
    if (isOpen) reply.Set("data", engine::WriteJson(*band));
    return reply;
  }

  Json Claim(const std::string& id, int64_t season) {
    // Looks first, because an UPDATE that matches no row would pass in silence. The running season
    // has no rows yet, so it can't be claimed. Claiming again changes nothing and is answered with
    // kDone too.
    if (house().Sql("SELECT rank FROM seasonEnds WHERE season = ? AND id = ?", {season, id}).empty())
      throw SeasonRefusal{ResultData::kUserNotFound, "had no place in that season"};
    house().Sql("UPDATE seasonEnds SET claimed = 1 WHERE season = ? AND id = ?", {season, id});
    return Done();
  }
};
ARENA_SERVICE(SeasonService);

}  // namespace
}  // namespace arena
