#pragma once

#include <string>
#include <vector>

struct OrvNotificationData;

// The door for what the player opened outside the game: a notification or a link. Until the game has started
// its action is held; then the first screen follows it, or the next visit at home. Later ones act at once,
// but never in a song.
struct NotificationDeepLink {
  static void ProcessNotificationJsonData(const std::string& json, const std::string& actionFrom);
  static void ProcessNotificationData(const OrvNotificationData& data, const std::string& actionFrom);
  static void ProcessDeeplinkAction(const std::string& actionData);

  static void Activate();  // the game has started

  // ---- What is held: one at a time, the first

  static bool HasDeepLinkAction();
  // Whether it led to a song, or to a part of home. What can't be played is dropped.
  static bool CheckPlaySong();
  static bool CheckStartupScene();
  static void HandleDeeplink();  // follows it, whatever it is
  static void RunAndClearDeeplinkAction();

  // ---- What links have brought in this run

  static bool HasDeeplinkSong(), OpenFromDeepLink();
  // Ids, in place of those before.
  static void AddDeeplinkSuggestSongs(const std::vector<std::string>& songs);
  static const std::vector<std::string>& songIds();
};
