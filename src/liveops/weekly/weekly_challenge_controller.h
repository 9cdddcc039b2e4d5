#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/bus/message_bus.h"
#include "playerdata/reward_items.h"
#include "playerdata/weekly_challenge_info.h"
#include "playerdata/who_plays.h"
#include "rankings/boards/leaderboard_item.h"
#include "session/play_request.h"

namespace Norq::GameConfig {
struct WeeklyChallengeConfig;
}
class ConfigSongDataItem;
struct RunResult;

namespace Orvane {

struct WeeklyChallengeSongData {
  SongRow SongData;
  bool Locked = false;
};

// What the reward popup tells.
struct WeeklyChallengeRewardData {
  std::vector<SongRow> Songs;
  int PlayerRank = 0;
  int Diamonds = 0;  // for songs that the player has already
  std::string Season;
};

// The pictures of the challenge, which ship as a settings asset.
struct WeeklyChallengeAssetsConfig {
  std::vector<Ref<Sprite>> RewardChestSprites;       // the smallest first
  std::vector<Ref<Sprite>> DifficultyBorderSprites;  // unknown, then from Easy to Hell
};

// The weekly challenge: from Monday to Sunday a few songs, in which each best score counts. Their sum is a
// place among made opponents, and that place wins songs. A season ends at home, never during a song.
class WeeklyChallengeController : public MonoSingleton<WeeklyChallengeController> {
 public:
  static constexpr const char* FirstTimeOpenCheck = "WEEKLY_CHALLENGE_FIRST_TIME_OPEN";
  static constexpr const char* kFrom = "weekly-challenge";
  using OnReady = std::function<void(const WeeklyChallengeInfo&)>;

  static std::shared_ptr<const Norq::GameConfig::WeeklyChallengeConfig> Config();
  static const WeeklyChallengeAssetsConfig& AssetConfig();
  static bool IsOpenToPlayer();  // switched on, from a level on, and not for children
  static bool HasCard();         // and there are songs for a week
  static bool CheckFirstOpen();  // the player hasn't looked at it yet

  // ---- The season

  // Goes on with the kept season, or makes one. Calls back once it is there.
  void Init(OnReady callback = {});
  bool Initialized() const { return isReady_; }
  const WeeklyChallengeData* GetCurrentWeeklyChallengeData() const;  // or none
  bool IsChallengeEnded() const;                                     // also without a season
  // For home, again and again: ends a season that is over.
  bool EndIfOver();
  // Shows what a season has brought, once nothing else is shown. Answers whether there was anything.
  bool TellReward();
  void ForgetReward(const std::string& season);  // the player has seen it

  // ---- Its songs

  std::vector<WeeklyChallengeSongData> GetWeeklyChallengeSongListData() const;
  std::shared_ptr<PlayerSongModel> GetPlayerSongData(int songId) const;  // none before the first play
  bool IsSongPlayed(int songId) const { return GetPlayerSongData(songId) != nullptr; }
  bool IsSongReplayAds(int songId) const;  // another try comes after a video
  SongRow NextUnplayed() const;            // or none
  // Answers whether that is a new best.
  bool UpdateSongDataScore(int id, int crown, int star, int score, bool isWatchRewarded,
                           const std::string& qrdId);
  static PlayRequest RequestFor(const SongRow& song);
  // What a video for another try has paid for, or none.
  std::optional<PlayRequest> RequestAfterVideo(const Message& message) const;

  // ---- The board (weekly_leader_board.cpp)

  Event<> OnOpponentsCome;
  // The place and the share of the board above it; -1 without a season or opponents.
  std::pair<int, float> GetPlayerRank() const;
  int RankBeforeLastPlay() const { return rankBefore_; }
  std::vector<LeaderboardItemViewModel> GetLeaderboardItemViewModels(bool isWeeklyChallenge) const;
  LeaderboardItemViewModel GetSelfLeaderBoardItemViewModel(bool isWeeklyChallenge) const;
  LeaderboardItemViewModel CreateMyLeaderboardItemViewModel(int rank, float fraction,
                                                            bool isWeeklyChallenge) const;
  static Ref<Sprite> GetRewardChestIcon(int rank);
  bool IsRankAShare(int rank) const;  // is too far down to be told as a number, or nothing was played yet

  void OnCreated() override;

 private:
  Routine Start();
  Routine AskTime();
  void InitFakeData();
  std::vector<int> InitSongIds() const;
  void InitFakeLeaderBoardData();
  static void SaveData();
  void GetRewardItems();
  void EndSeason();
  void EndEvent(Message& message);
  void OnAnother(AnotherPlays news);
  void OnShowInfo(Message& message);
  static WeeklyChallengeInfo* Season();  // the player's, or none
  static bool HasPlayed() { return Season() && !Season()->PlayerInfo.PlayerSongData.empty(); }
  static int TotalScore() { return Season() ? Season()->Progress() : 0; }

  std::vector<OnReady> waiting_;
  bool isReady_ = false, isStarting_ = false, isTimeKnown_ = false, areOpponentsComing_ = false;
  int rankBefore_ = 0;
};

}  // namespace Orvane
