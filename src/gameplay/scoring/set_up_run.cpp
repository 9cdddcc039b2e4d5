#include "gameplay/scoring/set_up_run.h"

#include "audio/cantrel_native_audio.h"
#include "catalogue/songs/config_song_data_item.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"

namespace {

float SoundLengthOf(const ConfigSongDataItem& song, const Ref<AudioClip>& clip) {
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
