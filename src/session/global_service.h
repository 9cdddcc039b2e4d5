#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "analytics/song_starts.h"
#include "base/bus/singletons.h"
#include "base/preference_keys.h"
#include "charts/play_questions.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/cloud/server_clock.h"
#include "services/haptics.h"
#include "session/recommendations.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"
#include "session/theme_choice.h"

class ConfigSongDataItem;
class CrossPromotionsManager;
class PlayTheme;
class Session;
struct GenreDataModel;
struct MoodChange;
struct QuestReward;

namespace Orvane::Utils::MessageBus {
struct Message;
}

using SongRow = std::shared_ptr<ConfigSongDataItem>;

enum class GameDifficulty : int32_t { Easy = 0, Normal = 1, Hard = 2 };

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
  void CacheWithPlayTutorialAlbum();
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
  GameDifficulty currentGameDifficulty = GameDifficulty::Normal;
  bool isRestartSession = false;  // the last play ended with a restart
  static bool isPlayingANewSong() { return songStarts().isPlayingANewSong; }
  bool isBlockOnFreeRevive = false;  // a free revive is offered: no touch counts
  bool isInChartList = false;        // the song was chosen in the song chart
  bool isInTutorialNewUser = false;
  bool IsInTutorialForNewUser() const { return isInTutorialNewUser; }
  SongRow tutorialSongDataItem;
  std::string boosterUsed;  // names with "," between
  int boxEventInGame = 0;   // event boxes collected
  int lastHighscore = 0;
  int lastFriendRank = -1;  // or none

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
  int GetStylesTiles() const { return TileStyle(actionPhaseThemes); }
  void SetStylesTiles(int styles) { SetTileStyle(actionPhaseThemes, styles); }

  // ---- Notes that screens leave for each other

  SongRow CurrentHighlightSong;     // by the effect of song cards
  bool isInRewardScreen = false;    // a song is being given
  SongRow rewardedSongData;         // a video unlocks it
  bool isWatchAdSOTD = false;       // that was today's song
  SongRow SongShardPlayCache;       // chosen on the result screen ...
  bool isPlayNewSongShard = false;  // ... and to be started by the home screen
  bool isSkipCheckPointOnboarding = false, isPrivateRoomOnboarding = false;  // in progress
  bool cacheIsTutorialDone = false;                                          // as the result screen opened
  int onBoardingStep = 0;
  int CountSongStart = 0;    // read from the preference of that name when a play begins
  int AccumulatedCount = 0;  // of rating events
  int starRate = 0;
  int tournamentRank = 0;
  std::vector<std::shared_ptr<QuestReward>> tournamentReward;  // to be claimed
  bool isCurrentMultiplierOnly = false;                        // a filter of the song ranking
  bool bCanShowPopupAfterPlaySong = false;
  bool cheatt = false;                              // the reward of level 3 was seen
  std::shared_ptr<CrossPromotionsManager> crossPM;  // none until the promotions make it
  Ref<Component> playVC;                            // the open playlist screen
  LocalTime lastTimeShowedFSRevive;                 // an ad that fills the screen
  Event<> OnConflictDataWhenLogin;

  // ---- What is counted

  static bool IsNewUser() { return ::IsNewUser(); }
  static bool IsOldUserLogin();
  static int GetSongStartUnique(bool addOne) { return SongStarts::Unique(addOne); }
  static int GetSongStartTotal(bool addOne) { return SongStarts::Total(addOne); }
  static void AddSongPlayedInDay() { SongStarts::AddPlayedInDay(); }
  static int GetTotalShowPopupSuggestOnline();
  static void SetTotalShowPopupSuggestOnline();
  float TimeInGame() const { return float(timeInGame_); }  // seconds in this run
  static void StoreUserFirstSessionTimeOfDay();
  static LocalTime GetUserFirstSessionTimeOfDay();

  static HapticType UserHapticSetting() { return Haptics::UserHapticSetting(); }
  static void SetUserHapticSetting(HapticType type) { Haptics::SetUserHapticSetting(type); }
  static bool IsFixedPerfectLine();

  // ---- Signing in

  static void LoadingScreen(bool isActive);
  static void ProcessNewUser();
  static void AddOldUserForDoubleExp();

  // ---- The server's clock

  static void SaveCurrentTimeServer(int64_t milliseconds) {
    serverClock().SaveCurrentTimeServer(milliseconds);
  }
  static LocalTime GetCurrentTimeServer() { return serverClock().GetCurrentTimeServer(); }
  static UtcTime GetCurrentUTCTime() { return serverClock().GetCurrentUTCTime(); }
  static LocalTime GetTimeLocal() { return Time().LocalNow(); }
  static void AutoSyncTime() { serverClock().AutoSyncTime(); }
  int64_t& secondCheatAdd = serverClock().secondCheatAdd;
  double& lastAutoSyncTime = serverClock().lastAutoSyncTime;

  // ---- The song of the day

  static bool IsSongOfTheDay(std::string_view qrdId, int id) {
    return SongOfTheDay::Instance()->IsSongOfTheDay(qrdId, id);
  }
  static Routine CheckSongOfTheDay() { return SongOfTheDay::Instance()->CheckSongOfTheDay(); }
  std::optional<SongOfTheDay::SongId>& songOfTheDayID = SongOfTheDay::Instance()->songOfTheDayID;
  LocalTime& endOfSOTD = SongOfTheDay::Instance()->endOfSOTD;
  int& sotdPosition = SongOfTheDay::Instance()->sotdPosition;
  Event<const std::optional<SongOfTheDay::SongId>&>& OnSetSOTD = SongOfTheDay::Instance()->OnSetSOTD;

  // ---- Where a song is started, and what goes with it

  using DiscoveryRow = SongLocation::DiscoveryRow;
  static void SetDiscoverySubLoc(std::optional<DiscoveryRow> row, std::string sub, int pos) {
    songLocation().SetDiscoverySubLoc(std::move(row), std::move(sub), pos);
  }
  static void ResetDiscoveryCache() { songLocation().ResetDiscoveryCache(); }
  static void AddSuggestionItem(std::string_view name, int pos) {
    songLocation().AddSuggestionItem(name, pos);
  }
  static void RemoveSuggestionItem() { songLocation().RemoveSuggestionItem(); }
  static std::string GetDetailSongLoc(int tempPos, const std::string& location) {
    return songLocation().GetDetailSongLoc(tempPos, location);
  }
  bool& discoverySeeAllClicked = songLocation().discoverySeeAllClicked;
  std::string& detailedSongLocation = songLocation().detailedSongLocation;
  std::string& createPlaylistLocation = songLocation().createPlaylistLocation;
  std::vector<SongRow>& tollenRecommends = recommendations().tollenRecommends;

  // ---- Files, and how things are shown (session_helpers.cpp)

  // Leads the address to the file on the device, if it is there or ships with the game.
  static void CheckCachedData(const std::string& fileName, int version, std::string& dataURL, bool& isLocal);
  void LoadGenreData();
  std::vector<GenreDataModel> genreData;  // in an order of chance
  bool isShowFSAdsEndGameMode() const;
  static void UpdateBestScore(int /*songid*/, const std::string& /*qrdid*/, int /*score*/) {}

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
