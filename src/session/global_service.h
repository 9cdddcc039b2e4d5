#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "base/bus/singletons.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/play_rules.h"

class ConfigSongDataItem;
class Session;

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// What is played now, and how the player got there. It lives for the whole run. The small services of this
// folder know the rest: which song is today's, from where a song is started, which theme it gets.
class GlobalService : public SingletonMonoDontDestroy<GlobalService>, public CloudSync {
 public:
  static constexpr const char* LAST_SESSION_DAYDIFF = "PREF_LAST_SESSSION_DAYDIFF";
  static constexpr const char* UserFirstSessionTimeOfDay = "UserFirstSessionTimeOfDay";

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
  const PlayRules& Rules() const { return RulesOf(playmode); }
  bool IsChallengeMode() const { return IsChallenge(playmode); }
  std::string actionPhaseThemes = "NORMAL";  // the id of the theme to play in, in upper case
  std::string songsOwnTheme;                 // the song's, also while the player has chosen another one
  std::string songPlayFrom;                  // who chose the song
  std::string CurrentSongPlayType;           // how it came to be played, for analytics
  std::string boosterUsed;                   // names, with commas between them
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
  void SetInGamePlay(bool isPlaying) { isGamePlay = isPlaying; }
  bool isGamePlay = false;     // the field is open
  bool isInChartList = false;  // the song was chosen in the song chart

  static bool IsMoodChangeAvailable();  // the chart has moods
  int bgIdxMoodChange = 0;              // the one that the background shows
  int GetStylesTiles() const;

  // ---- What several screens heed

  bool isInRewardScreen = false;            // a song is being given
  bool isSkipCheckPointOnboarding = false;  // in progress

  // Leads the address to the song's file on the device, if it is there or ships with the game.
  static void CheckCachedData(const std::string& fileName, int version, std::string& dataURL, bool& isLocal);

  // ---- Signing in

  static void LoadingScreen(bool isActive);  // for as long as a sign-in may take
  static void ProcessNewUser();              // an account has signed in for the first time
  static void AddOldUserForDoubleExp();      // no time of double experience comes along with a sign-in
  Event<> OnConflictDataWhenLogin;           // the player is asked which of two copies they want

  // ---- What is counted

  float TimeInGame() const { return float(timeInGame_); }  // seconds in this run
  static void StoreUserFirstSessionTimeOfDay();
  static LocalTime GetUserFirstSessionTimeOfDay();

  // ---- How things are shown (session_display.cpp)

  static constexpr float TabletScreenSizeThreshold = 6.5f;  // inches
  static bool IsLargeScreenDevice();
  static bool bIsIpadRatio() { return IsLargeScreenDevice(); }
  static float GetScaleOptimizedForPortrait();
  static std::string GetTimeText(double seconds);        // "2:03:04:05", without days "03:04:05"
  static std::string InterpolateRankToString(int rank);  // "200", then "TOP 25%"

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnQuit() override;

 private:
  void FindCurrentSong();

  SongRow currentSongPlay_;
  std::shared_ptr<Session> currentSessionSongPlay_, previousSessionSongPlay_;
  double timeInGame_ = 0, newTimeInGame_ = 0;  // seconds; the second not yet added to the stored sum
  bool isInitial_ = false;
};
