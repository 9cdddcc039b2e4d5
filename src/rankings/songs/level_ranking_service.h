#pragma once

#include "base/bus/message_bus.h"
#include "base/bus/singletons.h"
#include "engine/data/json.h"
#include "engine/time/routine.h"
#include "rankings/songs/ranking_tables.h"

class ConfigSongDataItem;
struct RunResult;

enum class StateRequestServer : int32_t { WAIT_FOR_START = 0, PROGRESS = 1, DONE = 2, ERROR = 3 };

// The boards of songs and the one by crowns, as the game's back end tells them, and the friends of who has an
// account: what they have reached in each song, on the device too.
class LevelRankingService : public SingletonMonoDontDestroy<LevelRankingService> {
 public:
  // Whether the game has such boards: not without its back end, and not for children.
  static bool IsOpen();
  static bool HasAccount();
  static std::string OwnName();  // as boards show it
  // With multipliers in use, boards can be of those alone who play with the player's own.
  static bool& isCurrentMultiplierOnly();

  // ---- The board of a song

  // Which board is meant, and the player's best, by which it tells their place.
  struct SongBoard {
    int id = 0;
    std::string qrdId;
    int score = 0;
    bool byCurMult = true;
    std::string Key() const;  // the song's
  };
  static SongBoard BoardOf(const ConfigSongDataItem& song);
  // `done` gets the board, or none. The same question within a minute has the same answer, except `again`.
  using SongAnswer = std::function<void(const SongRankingGlobal* board)>;
  void AskSongBoard(const SongBoard& board, bool again, SongAnswer done);
  void FetchGlobalLeaderboard(int id, const std::string& qrdid, int score);
  // The last answer for that very board and score, or none.
  const SongRankingGlobal* KnownBoard(const SongBoard& board) const;
  Event<const std::string&> onSongBoard;  // one has come for the song with that key

  // ---- The board by crowns

  // `isUpdateNew` asks even if there is one, `again` even if that was a moment ago.
  using GlobalAnswer = std::function<void(const GlobalRankingData* board)>;
  void GetGlobalRankingData(bool isUpdateNew, int limit, int skipIndex, GlobalAnswer callback = {},
                            bool again = false);
  const std::optional<GlobalRankingData>& globalRankingData() const { return globalRankingData_; }

  // ---- Friends

  void Begin();  // once for each account: their friends as the device knows them, then as the server does
  bool IsInit() const { return playerMe_.has_value(); }
  bool IsSyncFinish() const { return isSyncFinish_ && IsOpen(); }
  bool dataNotMatch() const { return dataNotMatch_; }  // the last query failed
  void RetryInitFriendData(std::function<void(bool)> onComplete = {});
  const AllSongRanking& infoAllSong() const { return table_; }
  const std::optional<OnePlayerRankingData>& playerMe() const { return playerMe_; }
  int GetRankMeBySong(const std::string& songId) const;  // from 0; -1: none
  std::optional<InfoPlayerInSong> GetYouBeatPlayerBySong(
      const std::string& songId) const;  // with the last result
  void AddorUpdateMeScore(const std::string& songId, int crown, int star, int scoreMult);

  void TakeRun(const RunResult& run);  // once it is booked

  void OnCreated() override;

 private:
  using Json = engine::Json;
  static constexpr int MAX_PROCESS_PER_FRAME = 100;

  void OnAccount(Message&);
  void Forget();
  void LoadPlayerMe();
  Routine Initial();
  Routine QueryLevelRankFriendsInParse();
  Routine IEUpdateNewRankingData();
  void FinishParseUpdate();
  void FailParseUpdate(const std::string& why);
  void SaveToLocal();

  struct KnownSong {
    int score = 0;
    SongRankingGlobal board;
  };
  std::map<std::string, KnownSong> songs_;  // by song and filter
  std::map<std::string, int> asked_;        // the latest question for each
  std::optional<GlobalRankingData> globalRankingData_;

  std::string account_;  // whose friends these are
  AllSongRanking table_;
  std::optional<OnePlayerRankingData> playerMe_;
  bool usingLocalData_ = false, isSyncFinish_ = false, dataNotMatch_ = false;
  RoutineHandle syncing_;
  std::vector<std::function<void(bool)>> waiting_;
};
