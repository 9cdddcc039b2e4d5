#pragma once

#include <string>
#include <string_view>

#include "base/bus/singletons.h"
#include "playerdata/local_rank_bm_data.h"
#include "rankings/seasons/api_ranking_client.h"

// What a band of places wins, as a text.
struct PromotionText {
  int rank = 0;  // the band's first; -1: there is none
  int rewardIdx = 0;
  std::string title, content;  // one line for each reward
};

// The player in the battle's seasons, and the way to the services of seasons and tournaments. Every operation
// ends in its callback, after 20 seconds at the latest, unless another plays by then. What it changes
// here is changed and announced before that.
class APIRankingController : public MonoSingleton<APIRankingController> {
 public:
  static constexpr const char* AVATAR_NOTIFICATION_PLAYER_PREFS = "AVATAR_NOTIFICATION_PLAYER_PREFS";

  LocalRankBMData& RankingData() const;
  int Rank() const { return RankingData().curRank; }
  int Point() const { return RankingData().curPoints; }
  int UserSeason() const { return RankingData().curSeason; }
  const std::string& Avatar() const { return RankingData().curAvatarType; }
  std::string Frame() const { return PartOfFrame(0); }
  std::string SubFrame() const { return PartOfFrame(1); }  // the medal on it

  void SetAvatar(const std::string& id);
  void SetFrame(const std::string& id);
  void SetLastTimePlayed();  // now; nobody is invited to the battle any more

  int GetLastRank() const;                 // of the season before, once this one has one
  int CheckIfLastSeasonGetReward() const;  // the newest season with an unclaimed reward, or -1
  // The newest one that is over and may have something for the player, or -1.
  int SeasonToClaim() const;

  static std::string GetUrlAvatar(std::string_view id);
  static std::string GetStorageAvatar(std::string_view id);

  // ---- The season, as last fetched

  std::vector<BattleMode::UserRankingModel> listTopUser;
  std::vector<BattleMode::SeasonReward> seasonRewards;  // their diamonds and coins aren't told in advance
  std::vector<PromotionText> promotions;                // from the fourth band on, made once a run
  int SeasonDuration = 0;                               // days
  int serverSeason = 0;                                 // 0: none is known
  int64_t TimeLeft() const;                             // milliseconds, from 0 on
  void SetupPromotion();

  // ---- Seasons

  template <class Reply>
  using Callback = std::function<void(const Reply&)>;

  void FetchSeasonRanking(Callback<BattleMode::ResultDataSession> callback = {});
  void GetTop100(Callback<BattleMode::ResultDataTop100> callback = {});
  void GetRankMe(Callback<BattleMode::ResultDataIndexMe> callback = {});
  // Of one that is over: its reward is given, once. Season 0 is never asked for.
  void GetUserSeason(int season, Callback<BattleMode::ResultDataUserSeason> callback = {});
  void ReportClaimedToServer(int season, Callback<BattleMode::ResultData> callback = {});
  void PostScore(int points, int place, Callback<BattleMode::ResultDataScore> callback = {});  // from 0
  void UpdateProfileFull(int level, const std::string& country, const std::string& avatar,
                         const std::string& frame, Callback<BattleMode::ResultData> callback = {});
  void GetAllAvatarID(const std::function<void(const std::vector<std::string>&)>& callback);

  // The reward that was given last, if nobody tells or has told the player yet. Who takes it does, and ends
  // it once the player sees what it is: in a game that closes before, the next start tells it.
  std::optional<BattleMode::ResultDataUserSeason> TakeUntoldReward();
  void EndTelling(int season);

  // ---- Tournaments. One of the two is called: with what the service says of the tournament, or with what
  // went wrong.

  using TextCallback = std::function<void(const std::string&)>;
  using FaultCallback = std::function<void(const BattleMode::ResultData&)>;
  void CheckTournament(const std::string& name, const std::string& id, TextCallback success,
                       FaultCallback error);
  void CheckCurRank(const std::string& id, TextCallback success, FaultCallback error);  // "": nothing new
  void UpdateScore(const std::string& id, int gain);
  void ClaimReward(const std::string& id, TextCallback success, FaultCallback error);
  void UpdateName(const std::string& name, TextCallback success, FaultCallback error = {});
  // The place of a guest who has joined the account becomes the account's; without one it calls at once.
  void TakeGuestsPlace(std::function<void()> then);
  void GetRewardConfig(TextCallback success, FaultCallback error = {});

  void OnCreated() override;

  // A season with three bands, of which so many seconds are left.
  void ShowForSample(double left);

 private:
  template <class Reply>
  void Ask(const char* path, std::optional<Json> body, std::function<void(const Reply&)> handle);
  void SendName(const std::string& name, const std::string& entrant, TextCallback success,
                FaultCallback error);
  // `always` hears of it also when another plays by then.
  void ProcessDataTour(const char* path, const Json& body, TextCallback success, FaultCallback error,
                       FaultCallback always = {});
  bool TakeReward(const BattleMode::ResultDataUserSeason& reply);
  void ReportClaimed(const Json& body, Callback<BattleMode::ResultData> callback);
  std::string PartOfFrame(size_t part) const;

  Ref<BattleMode::APIRankingClient> client_;
  double seasonEnds_ = 0;  // in real time
  int withoutPlace_ = 0;   // the latest season in which the player had none
  int toldSeason_ = 0;     // whose reward is being told
  double timeCheckCurTour = -35;
};
