/*
 * Takes the player from the press on PLAY into the first song. PlayFirstSong asks the needed
 * questions and passes StartFirstSong on as the continuation, which starts the play, keeps the
 * song in the profile and sets the mark that onboarding was left for a song. The Welcome value
 * goes along the whole way and decides what is counted and kept.
 */
#include "onboarding/first_song.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "services/permissions.h"
#include "session/global_service.h"
#include "session/play_request.h"

using Orvane::Utils::AnalyticsHelper;

void NoteFirstSongChosen() {
  // The leading space is part of the key; without it this would be a different entry.
  preferences().SetInt(" onboading", 1);  // as older versions wrote it
  preferences().Save();
}

namespace {

void TellFirstSong(const char* event, Welcome from) {
  // The usual welcome counts new players only.
  if (from == Welcome::Earlier || IsNewUser())
    AnalyticsHelper::Instance().LogNormalAnalytic(event, "from", "onboarding");
}

void KeepFirstSong(const std::shared_ptr<ConfigSongDataItem>& song) {
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  events.LogSongClick(song, "normal");
  events.LogSongReplay3StarsMM(song);
  events.LogSongStartUnique(true, song);
  if (ConfigManager::Instance()->CurrentSceneType() == MergeSceneType::HOME)
    events.LogSongReplayMM(true, song->GetIndexSong(), song);
  PlayerDataService& player = *PlayerDataService::Instance();
  // The lesson's own table may know it by another content id.
  const auto songs = ConfigManager::Instance()->configSongData();
  const auto known = songs ? songs->GetSongDataItemById(song->id) : nullptr;
  auto& first = Profile().SyncLocalData().songFirstPlayed;
  // Cleared even when the catalogue doesn't know the song, so afterwards the list holds one id or
  // none.
  first.clear();
  if (known) first.push_back(known->qrdID);
  player.ForceSave(true);
}

}  // namespace

void PlayFirstSong(const std::shared_ptr<ConfigSongDataItem>& song, Welcome from) {
  TellFirstSong("FN Tutorial Play Click", from);
  if (!permissions().isAnswered) TellFirstSong("FN Permission Start", from);
  // The song is captured by value, so it stays alive until the answer comes.
  AskToKeepSongs([song, from] { StartFirstSong(song, from); });
}

void StartFirstSong(const std::shared_ptr<ConfigSongDataItem>& song, Welcome from) {
  if (!song) return LogError("There is no song for somebody new");
  // Set before StartPlay, so that the play already begins as a tutorial.
  if (from == Welcome::Usual) GlobalService::Instance()->CurrentSongPlayType = "tutorial";
  StartPlay({.song = song, .themes = song->ActionPhase, .right = PlayRight::Makers});
  if (from == Welcome::Usual) KeepFirstSong(song);
  TellFirstSong("FN Permission End", from);
  AnalyticsHelper::Instance().LogOnBoarding("Play Song");
  NoteFirstSongChosen();
  TellFirstSong("FN Tutorial Call Move GP", from);
}
