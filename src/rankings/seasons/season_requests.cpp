// What the service of seasons is asked, and what its answers change.

#include "config/country/geo_location_manager.h"
#include "engine/time/clock.h"
#include "engine/time/time_passed.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/ranking_requests.h"
#include "rankings/seasons/season_rules.h"
#include "ui/text/fill_text.h"

using namespace BattleMode;

namespace {

// Each code other than the three named failures gets the "Unexpected" text. That includes kDone,
// which arrives here when the season or the top list came without data. The detail is put in
// brackets only if there is one.
void LogRankingError(const ResultData& reply, const std::string& asked) {
  const int code = reply.result_code;
  const char* const kind = code == ResultData::kNetworkError      ? "Ranking Api network error: "
                           : code == ResultData::kErrorInCallback ? "Ranking Api error in callback: "
                           : code == ResultData::kDataError       ? "Ranking Api data error: "
                                                                  : "Ranking Api Unexpected error: ";
  LogError(kind + asked + (reply.detail.empty() ? "" : " (" + reply.detail + ")"));
}

// The id is read from the profile at the moment of the call, so a body that a handler keeps still
// names the player who asked.
Json OfPlayer(std::initializer_list<Json::Member> more = {}) {
  Json body = Json::Object({{"facebook_id", Profile().facebook_id}});
  for (const auto& [name, value] : more) body.Set(name, value);
  return body;
}

// Calling an empty std::function throws, so the test lets callers pass {} when they want no
// answer, as TakeReward does.
template <class Reply>
void CallBack(const std::function<void(const Reply&)>& callback, const Reply& reply) {
  if (callback) callback(reply);
}

}  // namespace

// The body decides how an answer is handled: with one, the handler first goes through
// ForThisPlayer; the season, the top list and the avatars are asked without one and keep their
// handler as it is.
template <class Reply>
void APIRankingController::Ask(const char* path, std::optional<Json> body,
                               std::function<void(const Reply&)> handle) {
  if (body) handle = ForThisPlayer(std::move(handle));
  client_->SendRequest<Reply>(RankingAddress(path), body, std::move(handle));
}

// Seconds become milliseconds: an end at 500.25 with 498 passed gives 2250. Once the end has
// passed, the answer stays at 0.
int64_t APIRankingController::TimeLeft() const {
  return int64_t(std::max(0.0, seasonEnds_ - TimePassed()) * 1000);
}

void APIRankingController::FetchSeasonRanking(Callback<ResultDataSession> callback) {
  constexpr const char* kPath = "api/fetchSeason";
  Ask<ResultDataSession>(kPath, {}, [this, callback](const ResultDataSession& reply) {
    // An answer that is done but has no data counts as failed too. Leaving here keeps the season,
    // its rewards and its end as they were.
    if (reply.result_code != ResultData::kDone || !reply.data) {
      LogRankingError(reply, RankingAddress(kPath));
      return CallBack(callback, reply);
    }
    serverSeason = reply.data->season;
    SeasonDuration = reply.data->duration;
    seasonRewards = reply.data->season_rewards;
    // The bands shown to players list neither diamonds nor coins, as RewardLines leaves out
    // amounts of 0. What is paid comes from the separate answer that TakeReward gets.
    for (SeasonReward& reward : seasonRewards) reward.diamond = reward.coin = 0;
    // The time left arrives in milliseconds and is kept as a point on the TimePassed clock: 90000
    // means 90 seconds from now. TimeLeft can then count down without asking again.
    seasonEnds_ = TimePassed() + double(reply.time_left) / 1000;
    RankingData().UpdateSeason(serverSeason);
    // A filled list is left alone. With too few bands it stays empty, so the next answer tries
    // again.
    if (promotions.empty()) SetupPromotion();
    // With serverSeason 7, a last entry claimed for season 5 takes the frame off, while one for
    // season 6 keeps it on.
    const auto& history = RankingData().history;
    // A frame is worn for one season.
    if (!history.empty() && history.back().claimed && history.back().season < serverSeason - 1) SetFrame("");
    // Announced after all of the above is set, so that a listener reading the controller finds the
    // new season.
    MessageBus::Announce(Message(MessageBusType::GetSeasonData, reply.time_left));
    CallBack(callback, reply);
  });
}

// Bands have to come in rising order, as each one begins right after the one before. Ranks 1, 2,
// 3, 10, 50, 100 give three entries: 1 to 10, 11 to 50, and a last one from 51 whose title names
// only 50.
void APIRankingController::SetupPromotion() {
  constexpr size_t kFirst = 3;  // those before it share its gift
  // Leaves before the clear, so with three bands or fewer an earlier list survives.
  if (seasonRewards.size() <= kFirst) return;
  promotions.clear();
  for (size_t i = kFirst; i < seasonRewards.size(); ++i) {
    const SeasonReward& band = seasonRewards[i];
    const bool isLast = i + 1 == seasonRewards.size();
    const int before = seasonRewards[i - 1].rank;
    constexpr int kTop = 10;
    // The index is taken before the entry is added, so it counts from 0 and picks the chest in a
    // player's row.
    PromotionText text{.rank = band.rank <= kTop && !isLast ? 1 : before + 1,
                       .rewardIdx = int(promotions.size())};
    text.title = isLast ? FillText("918", {std::to_string(before)})
                        : FillText("913", {std::to_string(text.rank), std::to_string(band.rank)});
    text.content = RewardLines(band, SeasonDuration);
    promotions.push_back(std::move(text));
  }
}

void APIRankingController::GetTop100(Callback<ResultDataTop100> callback) {
  constexpr const char* kPath = "api/top";
  Ask<ResultDataTop100>(kPath, {}, [this, callback](const ResultDataTop100& reply) {
    if (reply.result_code == ResultData::kDone && reply.data) {
      // The list is replaced whole, and before the message goes out. A failed answer leaves the
      // previous list standing.
      listTopUser = *reply.data;
      MessageBus::Announce(Message(MessageBusType::GetTop100));
    } else {
      LogRankingError(reply, RankingAddress(kPath));
    }
    CallBack(callback, reply);
  });
}

void APIRankingController::GetRankMe(Callback<ResultDataIndexMe> callback) {
  const Json body = OfPlayer();
  Ask<ResultDataIndexMe>("api/rankMe", body, [this, callback, body](const ResultDataIndexMe& reply) {
    if (reply.result_code == ResultData::kDone) {
      RankingData().curPoints = reply.battle_points;
      RankingData().UpdateRank(reply.rank_me);
      MessageBus::Announce(Message(MessageBusType::GetUserRank));
    } else {
      LogRankingError(reply, body.Dump());
    }
    // Runs after a failed answer as well, when rank and points are unchanged.
    PlayerDataService::Instance()->ForceSave(true);
    CallBack(callback, reply);
  });
}

// ---- A season is over

void APIRankingController::GetUserSeason(int season, Callback<ResultDataUserSeason> callback) {
  // Season 0 is not asked about. Listeners still get their message, but the callback is not
  // called.
  if (season == 0) return MessageBus::Announce(Message(MessageBusType::GetUserSeason));
  const Json body = OfPlayer({{"season", season}});
  Ask<ResultDataUserSeason>("api/getUserSeason", body,
                            [this, callback, body, season](const ResultDataUserSeason& reply) {
                              // Only codes without a case of their own are logged as errors here.
                              // Whatever the code, the message and the callback follow after the
                              // switch.
                              switch (reply.result_code) {
                                case ResultData::kRewardWaits:
                                  if (!TakeReward(reply))
                                    LogError("Ranking Api: no reward in the answer to " + body.Dump());
                                  break;
                                case ResultData::kAlreadyTaken:
                                  // The answer only says that the reward is gone, so -1 stands
                                  // where TakeReward passes the final rank.
                                  RankingData().ClaimReward(season, -1);
                                  PlayerDataService::Instance()->ForceSave(true);
                                  break;
                                case ResultData::kUserNotFound: withoutPlace_ = season; break;
                                case ResultData::kDone: break;  // it still runs
                                case -1: break;
                                default: LogRankingError(reply, body.Dump());
                              }
                              MessageBus::Announce(Message(MessageBusType::GetUserSeason));
                              CallBack(callback, reply);
                            });
}

// The server hears of it once the prize is on the disk. One that was given before is only reported again:
// that report got lost.
bool APIRankingController::TakeReward(const ResultDataUserSeason& reply) {
  // False makes GetUserSeason log that the answer held no reward; nothing has been given or
  // reported by then.
  if (!reply.data || reply.season <= 0) return false;
  const SeasonReward& reward = *reply.data;
  LocalRankBMData& mine = RankingData();
  // Has to be worked out before GiveOnce: giving marks the season as claimed, and a later look
  // could no longer tell an old claim from this one.
  const bool wasClaimed = std::ranges::any_of(mine.history, [&](const RankingMatchHistory& one) {
    return one.season == reply.season && one.claimed;
  });
  // Holds the locals by reference, so it may run only while TakeReward does. The report below has
  // its own body and a Ref that it tests, and can run later.
  const auto give = [&] {
    if (wasClaimed) return;  // by an older version
    for (const std::string& id : reward.avatar) mine.AddAvatar(id);
    // The frame belongs to the season right after the one it was won in: won in season 6, it is
    // put on while 7 runs, but not once 8 has begun. The other rewards are given regardless.
    if (reply.current_season == reply.season + 1 && !reward.rank_frame.empty()) SetFrame(reward.rank_frame);
    // Coins are paid in diamonds, too.
    for (const int diamonds : {reward.diamond, reward.coin}) {
      if (diamonds > 0) PlayerDataService::Instance()->AddRuby(diamonds);
    }
    mine.ClaimReward(reply.season, reply.final_rank);
    // The whole answer is kept in the profile, so TakeUntoldReward can still show the prize if it
    // was not told at once.
    Profile().untoldSeason = WriteJson(reply);
  };
  const auto report = [self = Ref(this), body = OfPlayer({{"season", reply.season}})] {
    if (self) self->ReportClaimed(body, {});
  };
  // The key names the season, "battle season 6" for example, so each season has a gift of its own.
  const bool isNew =
      PlayerDataService::Instance()->GiveOnce("battle season " + std::to_string(reply.season), give, report);
  // A season already claimed in the history passes through GiveOnce without a prize, so there is
  // nothing to announce. The result is true all the same, since the answer did hold a reward.
  if (isNew && !wasClaimed) MessageBus::Announce(Message(MessageBusType::GetUserSeasonReward, reply));
  return true;
}

// Hands out a kept reward once: the first call for season 6 notes 6 in toldSeason_ and returns the
// answer, the second finds 6 there and returns nothing. The profile keeps its copy until
// EndTelling.
std::optional<ResultDataUserSeason> APIRankingController::TakeUntoldReward() {
  ResultDataUserSeason reply;
  const Json& kept = Profile().untoldSeason;
  if (!kept.IsObject() || !ReadJson(kept, reply)) return std::nullopt;
  return std::exchange(toldSeason_, reply.season) == reply.season ? std::nullopt : std::optional(reply);
}

void APIRankingController::EndTelling(int season) {
  // Another season's reward may have been kept in the meantime; ending season 6 must not erase an
  // untold 7.
  if (Profile().untoldSeason["season"].AsInt() != season) return;
  Profile().untoldSeason = {};
  Profile().NeedSaveOnly();
  PlayerDataService::Instance()->Save();
}

void APIRankingController::ReportClaimedToServer(int season, Callback<ResultData> callback) {
  ReportClaimed(OfPlayer({{"season", season}}), std::move(callback));
}
// Shared by the report after a gift, which passes no callback, and by ReportClaimedToServer. The
// caller builds the body, so it can fix the player and season before the sending.
void APIRankingController::ReportClaimed(const Json& body, Callback<ResultData> callback) {
  Ask<ResultData>("api/setClaimed", body, [callback, body](const ResultData& reply) {
    if (reply.result_code != ResultData::kDone) LogRankingError(reply, body.Dump());
    CallBack(callback, reply);
  });
}

// ---- What the player tells

void APIRankingController::PostScore(int points, int place, Callback<ResultDataScore> callback) {
  constexpr int kShutOut = 200;  // only a profile from afar says so
  const PlayerDataModel& player = Profile();
  // Nothing is sent then, and the callback is not called.
  if (player.status == kShutOut) return;
  const Json body = OfPlayer({{"facebook_name", player.facebook_name},
                              {"battle_points", points},
                              {"index", place},
                              {"level", player.Level()},
                              {"country", GeoLocationManager::GetCountryCode()},
                              {"avatarType", Avatar()},
                              {"avatarFrameType", Frame()}});
  Ask<ResultDataScore>("api/postScore", body, [callback, body](const ResultDataScore& reply) {
    // kNotPosted is taken as an ordinary answer: it is not logged, but the callback still sees it.
    if (reply.result_code != ResultData::kDone && reply.result_code != ResultData::kNotPosted)
      LogRankingError(reply, body.Dump());
    CallBack(callback, reply);
  });
}

// Level, country, avatar and frame come from the caller here, while PostScore reads them itself;
// only the name and id are taken from the profile.
void APIRankingController::UpdateProfileFull(int level, const std::string& country, const std::string& avatar,
                                             const std::string& frame, Callback<ResultData> callback) {
  const Json body = OfPlayer({{"facebook_name", Profile().facebook_name},
                              {"level", level},
                              {"country", country},
                              {"avatarType", avatar},
                              {"avatarFrameType", frame}});
  Ask<ResultData>("api/postProfile", body, [callback, body](const ResultData& reply) {
    if (reply.result_code != ResultData::kDone) LogRankingError(reply, body.Dump());
    CallBack(callback, reply);
  });
}

void APIRankingController::GetAllAvatarID(
    const std::function<void(const std::vector<std::string>&)>& callback) {
  Ask<ResultAllAvatarId>("api/getAllAvatar", {},
                         [callback](const ResultAllAvatarId& reply) { callback(reply.data); });
}

// Sets up a season without the server, with `left` in seconds. Rewards and duration must be in
// place before SetupPromotion, which reads both; the six ranks yield three promotions.
void APIRankingController::ShowForSample(double left) {
  serverSeason = 7;
  SeasonDuration = 28;
  seasonEnds_ = TimePassed() + left;
  seasonRewards.clear();
  for (const int rank : {1, 2, 3, 10, 50, 100})
    seasonRewards.push_back({.rank = rank, .rank_frame = "Frame_1", .avatar = {"Epic_Owl", "Rare_Fox"}});
  SetupPromotion();
}
