#pragma once

#include <string>
#include <string_view>

#include "base/bus/singletons.h"
#include "playerdata/local_rank_bm_data.h"

// The player in the battle's seasons.
class APIRankingController : public MonoSingleton<APIRankingController> {
 public:
  static constexpr const char* AVATAR_NOTIFICATION_PLAYER_PREFS = "AVATAR_NOTIFICATION_PLAYER_PREFS";

  LocalRankBMData& RankingData() const;
  int Rank() const { return RankingData().curRank; }
  int Point() const { return RankingData().curPoints; }
  int UserSeason() const { return RankingData().curSeason; }
  const std::string& Avatar() const { return RankingData().curAvatarType; }
  const std::string& Frame();
  const std::string& SubFrame();  // the medal on it

  void SetAvatar(const std::string& id);
  void SetFrame(const std::string& id);
  void SetLastTimePlayed();  // now; nobody is invited to the battle any more

  int GetLastRank() const;                 // of the season before, once this one has one
  int CheckIfLastSeasonGetReward() const;  // the newest season with an unclaimed reward, or -1

  static std::string GetUrlAvatar(std::string_view id);
  static std::string GetStorageAvatar(std::string_view id);

 private:
  void SplitFrame();
  std::string splitText_, cacheFrame, cacheSubFrame;
};
