#pragma once

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/ui/graphic.h"
#include "home/badges/notifications_manager.h"

// A dot, as long as there is something new of its kind.
class NotifiControll : public Component {
 public:
  NotificationType type = NotificationType::SONG_LIST;
  Ref<SceneObject> notiObj;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnCounted(NotificationType changed, int count);
};

// The dot of all that has to do with others; it asks for them when it first comes.
class SocialNotifiControll : public NotifiControll {
 public:
  void OnFirstFrame() override;
};

// How many songs of a tab the player could play and never has.
int CountNewSongs(const ConfigSongData& songs, SongListTabType tab);

class NotificationController : public Component {
 public:
  Ref<Label> lblNotifications;  // its parent is the counter
  SongListTabType type = SongListTabType::SONGS;
  void UpdateNotifications(Message&) { Update(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Update();
};

// With ChangeNumberNotification.
struct SonglistNotificationNumber {
  SongListTabType songlistType = SongListTabType::NONE;
  int numberNotification = 0;
};

// A counter that is told its number.
class NotificationControllerUGUI : public Component {
 public:
  Ref<Label> lblNotifications;
  SongListTabType type = SongListTabType::SONGS;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnChanged(Message& message);
};
