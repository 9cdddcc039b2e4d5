#pragma once

#include <memory>
#include <string>

class ConfigSongDataItem;
using SongRow = std::shared_ptr<ConfigSongDataItem>;

namespace Orvane::Utils {

// The part of AnalyticsHelper that tells of songs: on their way to the player, their play and their end.
// `mode` is "normal", "battle_mode" or "weekly-challenge".
class SongEvents {
 public:
  using Text = std::string;
  void LogSongImpression(int card, const SongRow& song, const Text& detailedLocation, const Text& mode);
  void LogSongClick(const SongRow& song, const Text& mode);
  void LogSongCardClick(const SongRow& song, const Text& mode);
  void LogEventSongAP(const SongRow& song, bool isPackageShown);
  void LogSongPreview(const SongRow& song);
  void LogNormalSongPurchase(const Text& songName, bool isDiscount, const Text& from, bool byRuby);
  void LogThemePreviewEvent(const Text& themeId, int order, const Text& unlockType, const Text& location,
                            bool success);
  void LogThemeUnlockedEvent(const Text& themeId, int order, const Text& unlockType, const Text& location,
                             bool success);
  // How a song opens: "ads" or "default".
  static Text ConvertSongUnlockType(const SongRow& song);

  void LogSongStart(const SongRow& song, const Text& mode);           // a new play is set up; sends nothing
  void LogSongTapStartUnique(const SongRow& song, const Text& mode);  // the player's first start of it
  void LogSongTapStart(const SongRow& song, const Text& mode);
  void Log_Me_Start(const SongRow& song, const Text& mode);  // the player stayed for a while
  void LogFeverEvent(double startRealTime);
  // The time for which the player plays; an end without a start does nothing.
  void AddFirebaseSegmentTimeStart();
  void AddFirebaseSegmentTimeEnd();
  void LogSongEndlessMode(const SongRow& song, const Text& what, const Text& mode);

  void LogSongFail(const SongRow& song, bool ableToRevive, const Text& obstacle, const Text& mode,
                   const Text& reviveType);
  void LogEventSongReviveImpression(const SongRow& song, const Text& mode, const Text& reviveType);
  void LogEventSongReviveImpressionSafetyNet(const SongRow& song, const Text& mode);
  void LogEventSongRevive(const SongRow& song, int continueCount, const Text& mode, const Text& reviveType);
  void LogEventSongReviveSafetyNet(const SongRow& song, int continueCount, const Text& mode);

  void LogSongEndUnique3Starts(const SongRow& song, const Text& mode);
  void LogSongEnd3Stars(const SongRow& song, const Text& mode);
  void LogSongResult(const SongRow& song, const Text& mode);
  void Log_Me_Result(const SongRow& song, int score, float percent, int coinReward, const Text& mode);
  void LogSongNextOnboarding(const SongRow& song);

  // A song that was started, or started again, from a list or from the result screen.
  void LogSongStartUnique(bool isNormal, const SongRow& song);
  void LogSongReplayMM(bool isNormal, int index, const SongRow& song);
  void LogSongReplay3StarsMM(const SongRow& song);
  void LogSongReplayResult(bool isNormal, int index, const SongRow& song);
  void LogSongReplay3StarsResult(const SongRow& song);
};

}  // namespace Orvane::Utils
