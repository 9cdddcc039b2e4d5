/*
 * Decides at each press whether the song runs on or jumps, and how long the new slice lasts.
 * PlaySound computes timeEnd and sets timePass to zero; ProcessUpdate then adds frame time and
 * clears isPlay once the slice and its grace time are over. The end of a slice doesn't itself stop
 * the player; ForceStopSound does that. A jump is also forced through cacheForContinue, a flag
 * shared with the in-game controller. Setup comes first, as it takes the clip's length and forgets
 * the last speed.
 */
#include "legacy/notes/cantrel_sound_control.h"

#include "audio/cantrel_native_audio.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "session/global_service.h"

using Orvane::Cantrels::CantrelSoundControlSyncOp3;

DESCRIBE(CantrelSoundControlSyncOp3) {}

namespace Orvane::Cantrels {
namespace {

constexpr float kHighestSpeed = 3;

const GameConfigModel& SoundConfig() {
  return *ConfigManager::Instance()->configs;
}

// A slower slice has a wider window.
float SmoothWindow(float seconds, float sliceSpeed) {
  // With 0.2 seconds, a speed of 0.5 gives 0.4, while a speed of 2 still gives 0.2 because the
  // window doesn't shrink. A speed of zero or less, such as the -1 set by Setup, leaves the
  // seconds as they are.
  return sliceSpeed > 0 ? std::max(seconds / sliceSpeed, seconds) : seconds;
}

}  // namespace

void CantrelSoundControlSyncOp3::Setup() {
  noteSpeed = -1;
  ResetOnStart();
  timeClip = CantrelNativeAudio::Instance()->GetClipLength();
}

void CantrelSoundControlSyncOp3::ResetOnStart() {
  isPlay = false;
  CantrelNativeAudio::Instance()->PlayMuteAtStart();
}

// Adds up the clip time of the sections already passed and the part of the current one. With
// starts 0, 10, 20 and speeds 1, 2, 1, second 25 gives 5 + 10 + 5 = 20. Speeds are divisors and
// must not be zero.
float CantrelSoundControlSyncOp3::ClipPosition(const ConfigSongDataItem* song, float seconds) {
  if (!song) return seconds;
  const std::vector<float>&starts = song->SongTrackClip(), &speeds = song->SongTrackSpeed();
  // The shorter list decides, so surplus starts or speeds are ignored.
  const size_t sections = std::min(starts.size(), speeds.size());
  if (sections == 0) return seconds;
  size_t section = 0;
  for (size_t i = 0; i < sections; ++i) {
    // The last start that isn't later than the given second wins, which relies on starts in
    // ascending order.
    if (starts[i] <= seconds) section = i;
  }
  float position = (seconds - starts[section]) / speeds[section];
  for (size_t i = 1; i <= section; ++i) position += (starts[i] - starts[i - 1]) / speeds[i - 1];
  return position;
}

void CantrelSoundControlSyncOp3::PlaySound(const Cantrel::NoteData& data, float fromTime, float timeKeepSong,
                                           float _speed) {
  isLastNote_ = data.isLastNote;
  const Ref<CantrelNativeAudio> player = CantrelNativeAudio::Instance();
  const float position = ClipPosition(GlobalService::Instance()->CurrentSongPlay().get(), fromTime);
  const float playSpeed = std::min(_speed, kHighestSpeed), sliceSpeed = data.speedBegin * playSpeed;
  // Compares the old slice with its end and the clip with the wanted place. It has to come before
  // timeEnd, timePass and noteSpeed are overwritten below.
  const bool isSmooth = isPlay && std::abs(timeEnd - timePass) < GetTimeSmoothBegin() &&
                        std::abs(GetTimeInPlayNow() - position) <= SoundConfig().TIME_DELAY_INTERRUPT;
  // Reads and clears the flag in one step, so a pause forces one jump and not one at each later
  // press.
  const bool isAfterPause = std::exchange(InGameUIControllerSyncOp3::Instance()->cacheForContinue, false);
  if (!isAfterPause && (data.noteOrder != 0 || isSmooth)) {
    player->PlayChangeSpeedAndVolume(1, playSpeed);
    // What was left of the old slice goes back into chart seconds and is added to the new one.
    // With 0.2 left at speed 1.5, a note of 0.6 and a slice speed of 1.5, that is (0.6 + 0.3) /
    // 1.5 = 0.6. A late press has a negative rest, which shortens the slice.
    timeEnd = (timeKeepSong + (timeEnd - timePass) * noteSpeed) / sliceSpeed;
  } else {
    timeEnd = timeKeepSong / sliceSpeed;
    noteSpeed = sliceSpeed;
    LogInfo("PlayAtPostion: time: " + ToText(position) + "\t_speed: " + ToText(playSpeed));
    player->PlayAtPostion(position, 1, playSpeed);
  }
  timePass = 0;
  isPlay = true;
}

void CantrelSoundControlSyncOp3::ProcessUpdate(float deltaTime) {
  if (!isPlay) return;
  timePass += deltaTime;
  // The last note has no grace time, so its slice closes right at timeEnd.
  if (timePass >= timeEnd + GetTimeSmoothEnd()) isPlay = false;
}

float CantrelSoundControlSyncOp3::GetTimeSmoothBegin() const {
  return SmoothWindow(SoundConfig().TIME_SMOOTH_BEGIN, noteSpeed);
}
float CantrelSoundControlSyncOp3::GetTimeSmoothEnd() const {
  return isLastNote_ ? 0 : SmoothWindow(SoundConfig().TIME_SMOOTH_END, noteSpeed);
}
float CantrelSoundControlSyncOp3::GetTimeInPlayNow() const {
  return CantrelNativeAudio::Instance()->GetCurrentTimeInClip();
}

void CantrelSoundControlSyncOp3::ForceStopSound() {
  // Cleared before the player is looked for, so the slice ends even if there is no player.
  isPlay = false;
  timePass = 0;
  // As the game closes the player may be gone first.
  const Ref<CantrelNativeAudio> player = CantrelNativeAudio::Instance();
  if (!player) return;
  player->SetPlayOrPause(false);
  player->SetVolume(0);
}

void CantrelSoundControlSyncOp3::FadeOutMusic() {
  constexpr float kFades = 10;  // seconds
  TweenNumber(*this, 1, 0, kFades, [](float volume) { CantrelNativeAudio::Instance()->SetVolume(volume); });
}

// The flag makes the next press jump even when its noteOrder isn't 0; without it that press would
// just run on.
void CantrelSoundControlSyncOp3::PauseForTutorial() {
  ResetOnStart();
  InGameUIControllerSyncOp3::Instance()->cacheForContinue = true;
}

}  // namespace Orvane::Cantrels
