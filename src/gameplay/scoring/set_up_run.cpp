/*
 * Prepares the field and the star logic for a song, and reports the first start of a song. The
 * field gets its setup before the star manager is told, and both are given the same note list.
 */
#include "gameplay/scoring/set_up_run.h"

#include "analytics/analytics_helper.h"
#include "audio/cantrel_native_audio.h"
#include "catalogue/songs/config_song_data_item.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

namespace {

float SoundLengthOf(const ConfigSongDataItem& song, const Ref<AudioClip>& clip) {
  // A song cut to a part lasts only as long as that part: from 30 to 75 makes 45, whatever the
  // clip's length.
  if (song.IsHaveStartEndTime()) return song.endTime - song.startTime;
  return clip ? float(clip->length()) : CantrelNativeAudio::Instance()->GetClipLength();
}

}  // namespace

void SetUpRun(ConfigSongDataItem& song, const Cantrel::NoteList& notes, const Ref<AudioClip>& clip) {
  PlaySetup setup = PlaySetup::Of(song, notes);
  setup.clip = clip;
  GamePlayCore::Instance()->Setup(std::move(setup));
  StarCrownManager::Instance()->OnGameSetUp(notes, song, SoundLengthOf(song, clip));
}

void TellFirstStart() {
  const std::shared_ptr<ConfigSongDataItem>& song = GlobalService::Instance()->CurrentSongPlay();
  PlayerDataService& player = *PlayerDataService::Instance();
  const std::string id = song ? std::to_string(song->id) : "";
  // The id is marked before the event is logged, so a later start of the same song ends here.
  if (player.IsTapStarted(id)) return;
  player.SetTapStarted(id);
  Orvane::Utils::AnalyticsHelper::Instance().LogSongTapStartUnique(song, "normal");
}
