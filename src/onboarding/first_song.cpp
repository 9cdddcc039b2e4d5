#include "onboarding/first_song.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"

using Orvane::Utils::AnalyticsHelper;

void NoteFirstSongChosen() {
  preferences().SetInt(" onboading", 1);  // as older versions wrote it
  preferences().Save();
}

void StartFirstSong(const std::shared_ptr<ConfigSongDataItem>& song) {
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  GlobalService::Instance()->CurrentSongPlayType = "tutorial";
  StartPlay({.song = song, .themes = song->ActionPhase});
  events.LogSongClick(song, "normal");
  events.LogSongReplay3StarsMM(song);
  events.LogSongStartUnique(true, song);
  if (ConfigManager::Instance()->CurrentSceneType() == MergeSceneType::HOME)
    events.LogSongReplayMM(true, song->GetIndexSong(), song);

  PlayerDataService& player = *PlayerDataService::Instance();
  player.GetPlayerData().SyncLocalData().songFirstPlayed = {song->qrdID};
  player.ForceSave(true);
  const bool isNew = IsNewUser();
  if (isNew) events.LogNormalAnalytic("FN Permission End", "from", "onboarding");
  events.LogNormalAnalytic("Onboarding", "Onboarding", "Play Song");
  NoteFirstSongChosen();
  if (isNew) events.LogNormalAnalytic("FN Tutorial Call Move GP", "from", "onboarding");
}
