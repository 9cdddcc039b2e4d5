#pragma once

#include <map>

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"

// What a red dot can stand for. The groups' totals come first; a name tells its kind's group.
enum class NotificationType : int32_t {
  SONG_LIST = 0,
  SOCIAL = 1,
  G1_playSong = 2,
  G2_dailyReward = 3,
  G1_levelUpReward = 4,
  G2_onlineMode = 5,
  G2_leaderBoard = 6,
  G2_treasureHunt = 7,
  quest_popular = 8,
};

// How much news waits for the player, by kind; kept for this run of the game.
class NotificationsManager {
 public:
  static NotificationsManager& Instance() { return PerRun<NotificationsManager>(); }

  Event<NotificationType, int> NotifiChange;  // of a kind, and then of its group's total
  int CountNotifi(NotificationType type) const;
  void SetNotifi(NotificationType type, int count);
  void CheckNotifi(NotificationType type);  // counts anew, where that can be counted

 private:
  int Total(std::string_view group) const;
  std::map<NotificationType, int> DataNotifi;
};

// A red dot, seen while there is news of its kind.
class NotifiControll : public Component {
 public:
  NotificationType type = NotificationType::SONG_LIST;
  Ref<SceneObject> notiObj;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnChange(NotificationType changed, int count);
};

// The one of the older home's social tab, which has its kinds counted.
class SocialNotifiControll : public NotifiControll {
 public:
  void OnFirstFrame() override;
};

// Counts the songs that are open to the player and were never played, on a tab of the song list.
class NotificationController : public Component {
 public:
  SongListTabType type = SongListTabType::NORMAL;
  Ref<Label> lblNotifications;  // in what is seen while there are some

  void UpdateNotifications();
  void OnEnabled() override;

 private:
  void OnNews(Message&) { UpdateNotifications(); }
};

// That of the favourites: a player knows them all, so there is never a number.
class FavoriteController : public NotificationController {
 public:
  FavoriteController() { type = SongListTabType::FARIVOTE; }
};

// How many of them are on a tab; the player's level counts.
int CountNewSongs(const ConfigSongData& songs, SongListTabType tab);

struct SonglistNotificationNumber {
  SongListTabType songlistType = SongListTabType::NORMAL;
  int numberNotification = 0;
};

// Shows a number that ChangeNumberNotification brings.
class NotificationControllerUGUI : public Component {
 public:
  SongListTabType type = SongListTabType::NORMAL;
  Ref<Label> lblNotifications;

  void OnEnabled() override;

 private:
  void OnNumber(Message& message);
};
