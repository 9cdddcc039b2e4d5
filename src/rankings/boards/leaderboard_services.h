#pragma once

#include <vector>

#include "base/bus/singletons.h"
#include "engine/data/json.h"
#include "rankings/boards/repository.h"

// What a player has done in all songs together.
struct CustomInfo {
  int level = 0, star = 0, crown = 0, score = 0, uniqueSongPlayed = 0;
};

// One player on a board, as the server tells it.
struct LeaderboardItem {
  std::string firebaseId, name, avatar, region;
  CustomInfo customInfo;
  int rank = 0;              // from 1
  float rankPercentage = 0;  // 0.25: a quarter of the board stands above
};

// The boards on which all players stand: by stars, crowns, score, songs and level, for the world and for each
// country. What the player reaches is sent by itself.
class LeaderboardServices : public MonoSingleton<LeaderboardServices> {
 public:
  using Items = std::vector<LeaderboardItem>;
  using OnItems = std::function<void(const Items&)>;

  static constexpr const char* LeaderboardSubmittedKey = "LeaderboardSubmitted";
  static constexpr const char* kWorld = "global";
  static constexpr const char *MetricStar = "star_crown", *MetricCrown = "crown_star",
                              *MetricScore = "score_star", *MetricUniqueSong = "unique_song_star",
                              *MetricUserLevel = "user_level";

  void StartLeaderboardSync();  // sends the player's totals
  void RetryFailedLeaderboardSync();
  static bool HasLeaderboardSubmissionFailed();
  void Forget();  // the player has another id: all boards are out of date, and nothing was sent for it

  // One of the two is called, in this call when the board is known. With `isCurrentUser` the board is the
  // player's own entry, or empty.
  void GetLeaderboard(const std::string& metric, const std::string& region, bool isCurrentUser,
                      OnItems onSuccess, Orvane::FetchFailed onError);

  static std::string GenerateLeaderboardKey(std::string_view bundleId, std::string_view scope,
                                            std::string_view metric);
  // What StartLeaderboardSync sends; none when there is nothing to send.
  static std::optional<engine::Json> TotalsOfPlayer();
  static std::optional<Items> ReadBoard(const std::string& text);  // none for what is no board

 private:
  using Board = std::pair<std::string, std::string>;  // metric and region
  using BoardRepository = Orvane::Repository<Board, Items>;
  struct LeaderboardFetcher : Orvane::Fetcher<Board, Items> {
    explicit LeaderboardFetcher(bool isOfPlayer) : isCurrentUser(isOfPlayer) {}
    void Fetch(const Board& board, std::function<void(Items)> onSuccess,
               Orvane::FetchFailed onError) override;
    bool isCurrentUser;
  };

  static void MarkLeaderboardSubmitted(bool isDone);
  Routine SubmitLeaderboardAsync(engine::Json totals);

  LeaderboardFetcher _leaderboardFetcher{false}, _userLeaderboardFetcher{true};
  std::map<std::string, BoardRepository> _repositories;
  int submissions_ = 0;
};
