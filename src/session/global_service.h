#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/bus/singletons.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/game_play_mode.h"
#include "session/song_location.h"

class ConfigSongDataItem;
class PlayTheme;
class Session;
struct GenreDataModel;
struct MoodChange;

namespace Orvane::Utils::MessageBus {
struct Message;
}

using SongRow = std::shared_ptr<ConfigSongDataItem>;

enum class HapticType : int32_t;

// What is played now, how the player got there, what time it is, and which song is today's. It lives for the
// whole run; every screen and the field ask it, and leave each other notes here.
class GlobalService : public SingletonMonoDontDestroy<GlobalService>, public CloudSync {
 public:
  static constexpr const char* LAST_SESSION_DAYDIFF = "PREF_LAST_SESSSION_DAYDIFF";
  static constexpr const char* UserFirstSessionTimeOfDay = "UserFirstSessionTimeOfDay";

  GlobalService();
  ~GlobalService() override;
  void Initial();  // once, when the game starts

  // ---- The song to play

  // Chooses the next song; the caller then opens the field. `themes` is an id, or "DEFAULT" or "" for the
  // theme of the game or the season; `from` says who chose it.
  void SetSongToPlay(SongRow song, std::string_view themes, GAME_PLAY_MODE mode, const std::string& from);
  // While none was chosen: today's song, else the one played last, else none.
  const SongRow& CurrentSongPlay() {
    if (!currentSongPlay_) FindCurrentSong();
    return currentSongPlay_;
  }
  void SetCurrentSongPlay(SongRow song) { currentSongPlay_ = std::move(song); }
  GAME_PLAY_MODE playmode = GAME_PLAY_MODE::NORMAL;
  GAME_PLAY_MODE PlayMode() const { return playmode; }
  void SetPlayMode(GAME_PLAY_MODE mode) { playmode = mode; }
  bool IsChallengeMode() const {
    return playmode >= GAME_PLAY_MODE::CHALLENGE_BEGINNER && playmode <= GAME_PLAY_MODE::CHALLENGE_MASTER;
  }
  std::string actionPhaseThemes = "NORMAL";  // the theme's id, in upper case
  std::string songPlayFrom;                  // who chose the song
  std::string CurrentSongPlayType;           // how it came to be played, for analytics
  // Forgets what was counted in the last play.
  void ResetDataForNewGame();
  Event<> OnResetDataForNewGame;
  static bool CheckConditionPlaySongWithJapan() { return false; }

  // Finding songs; none when there is no such song.
  static SongRow GetSongByQrdID(const std::string& qrdId);
  static SongRow GetSongByID(int id, const std::string& qrdId = {});
  static SongRow GetSongDataItemFromId(const std::string& qrdId, int id);

  // ---- The play

  const std::shared_ptr<Session>& CurrentSessionSongPlay() const { return currentSessionSongPlay_; }
  void SetCurrentSessionSongPlay(std::shared_ptr<Session> session);
  const std::shared_ptr<Session>& PreviousSessionSongPlay() const { return previousSessionSongPlay_; }
  bool IsPlayingScene() const { return isGamePlay; }
  void SetInGamePlay(bool isPlaying) { isGamePlay = isPlaying; }
  bool isGamePlay = false;  // the field is open
  bool isRestartSession = false;  // the last play ended with a restart
  static bool isPlayingANewSong();
  bool isBlockOnFreeRevive = false;  // a free revive is offered: no touch counts
  bool isInChartList = false;        // the song was chosen in the song chart
  std::string boosterUsed;  // names with "," between
  int boxEventInGame = 0;   // event boxes collected

  // What the chart says.
  static bool& checkOverlappedNotes();
  static std::vector<MoodChange>& moodMapListNew();
  static bool IsMoodChangeAvailable();
  static int& music_tut();  // the tutorial to show: 0 none, 1 slide, 2 companion, 3 big tile

  // The theme and its background.
  Ref<PlayTheme> currentThemes;
  bool OffStyleTile() const;  // the theme has no tiles of its own
  int bgIdxMoodChange = 0;    // the mood that the background shows
  void CalcSpeedAnimBG(int bpm);
  int SongBPM = 0;  // within the next two
  int MinBPM = 60, MaxBPM = 170;
  float speedChangeBG = 0;  // of the background's animation
  float MinSpeed = 0.62f, MaxSpeed = 0.075f;
  std::string themeForAnalytic;         // as it was asked for
  std::optional<bool> themeLoadStatus;  // whether that one came; unset while it loads
  int GetStylesTiles() const;
  void SetStylesTiles(int styles);

  // ---- Notes that screens leave for each other

  SongRow CurrentHighlightSong;             // by the effect of song cards
  bool isInRewardScreen = false;            // a song is being given
  SongRow rewardedSongData;                 // a video unlocks it
  bool isWatchAdSOTD = false;               // that was today's song
  bool isSkipCheckPointOnboarding = false;  // in progress
  LocalTime lastTimeShowedFSRevive;  // an ad that fills the screen

  // ---- What is counted

  static bool IsNewUser();
  static int GetSongStartUnique(bool addOne);
  static int GetSongStartTotal(bool addOne);
  static void AddSongPlayedInDay();
  float TimeInGame() const { return float(timeInGame_); }  // seconds in this run
  static void StoreUserFirstSessionTimeOfDay();
  static LocalTime GetUserFirstSessionTimeOfDay();

  static HapticType UserHapticSetting();
  static void SetUserHapticSetting(HapticType type);
  static bool IsFixedPerfectLine();

  // ---- The server's clock

  static void SaveCurrentTimeServer(int64_t milliseconds);
  static LocalTime GetCurrentTimeServer();
  static UtcTime GetCurrentUTCTime();
  static LocalTime GetTimeLocal() { return Time().LocalNow(); }
  static void AutoSyncTime();
  int64_t& secondCheatAdd;
  double& lastAutoSyncTime;

  // ---- The song of the day

  using SongId = std::pair<int, std::string>;  // number and content id
  static bool IsSongOfTheDay(std::string_view qrdId, int id);
  static Routine CheckSongOfTheDay();
  std::optional<SongId>& songOfTheDayID;
  LocalTime& endOfSOTD;
  int& sotdPosition;
  Event<const std::optional<SongId>&>& OnSetSOTD;

  // ---- Where a song is started, and what goes with it

  using DiscoveryRow = SongLocation::DiscoveryRow;
  static void SetDiscoverySubLoc(std::optional<DiscoveryRow> row, std::string sub, int pos);
  static void ResetDiscoveryCache();
  static void AddSuggestionItem(std::string_view name, int pos);
  static void RemoveSuggestionItem();
  static std::string GetDetailSongLoc(int tempPos, const std::string& location);
  bool& discoverySeeAllClicked;
  std::string& detailedSongLocation;
  std::string& createPlaylistLocation;
  std::vector<SongRow>& tollenRecommends;

  // ---- Files

  // Leads the address to the file on the device, if it is there or ships with the game.
  static void CheckCachedData(const std::string& fileName, int version, std::string& dataURL, bool& isLocal);
  void LoadGenreData();
  std::vector<GenreDataModel> genreData;  // in an order of chance
  bool isShowFSAdsEndGameMode() const;

  // ---- How things are shown (session_display.cpp)

  static constexpr float TabletScreenSizeThreshold = 6.5f;  // inches
  static bool IsLargeScreenDevice();
  static bool bIsIpadRatio() { return IsLargeScreenDevice(); }
  static float GetScaleOptimizedForPortrait();
  static std::string GetTimeText(double seconds);        // "2:03:04:05", without days "03:04:05"
  static std::string InterpolateRankToString(int rank);  // "200", then "TOP 25%"
  void RandomLoadingIcon();
  void CheckRandomLoadingIcon();
  int GetLoadingIcon(int pos) const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnQuit() override;

 private:
  void FindCurrentSong();
  void OnFinishInitThemes(Orvane::Utils::MessageBus::Message& message);
  void OnHighlightSongCard(Orvane::Utils::MessageBus::Message& message);

  SongRow currentSongPlay_;
  std::shared_ptr<Session> currentSessionSongPlay_, previousSessionSongPlay_;
  double timeInGame_ = 0, newTimeInGame_ = 0;  // seconds; the second not yet added to the stored sum
  bool isInitial_ = false;

  std::vector<int> listLoadingIconId_;
};
