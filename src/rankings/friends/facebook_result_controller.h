#pragma once

#include "engine/ui/controls.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/songs/ranking_tables.h"
#include "ui/text/text_orv.h"

class ConfigSongDataItem;

// After a song: the player's place among their friends, or whom they have just passed.
class FacebookResultController : public Component {
 public:
  Ref<TextOrv> lbLevelRanking, youBeatPlayerName;
  Ref<SceneObject> youBeat;  // slides in
  Ref<PlayerPortrait> youBeatPlayerAvatar;
  Ref<SceneObject> btnSendNotify;

  // False when there is nothing to tell.
  bool ShowRankingInfo(const ConfigSongDataItem& song);
  void SendNotificationForFriend();
  void OpenFriend();  // beside the player

  void ShowSample() { Tell(2); }
  void ShowSampleLong();

  static std::string PlaceText(int rank);  // from 0
  static std::string ShortName(const std::string& name);

 private:
  void Tell(int rank);
  void Tell(const InfoPlayerInSong& passed);
  std::optional<InfoPlayerInSong> youBeatPlayer_;
};
