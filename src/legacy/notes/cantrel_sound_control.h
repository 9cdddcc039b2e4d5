#pragma once

#include "charts/note_data.h"
#include "engine/time/tween.h"
#include "game.h"

class ConfigSongDataItem;

namespace Orvane::Cantrels {

// Lets the song sound as notes are pressed: each press is good for the time until the next note, its slice.
// Only the first press of a round, or after a pause, looks for the place in the song. From then on it runs.
class CantrelSoundControlSyncOp3 : public Component {
 public:
  void Setup();
  void ResetOnStart();
  // `fromTime` and `timeKeepSong` are seconds of the chart.
  void PlaySound(const Cantrel::NoteData& data, float fromTime, float timeKeepSong, float _speed);
  void ProcessUpdate(float deltaTime);
  void ForceStopSound();
  void FadeOutMusic();
  void PauseForTutorial();

  float GetTimeInPlayNow() const;
  float GetCurrentClipTime() const { return timeClip; }
  bool IsPlay() const { return isPlay; }

  // Where the song's sound has what the chart has at that second. Each section has a speed of its own.
  static float ClipPosition(const ConfigSongDataItem* song, float seconds);

 private:
  float GetTimeSmoothBegin() const;
  float GetTimeSmoothEnd() const;

  bool isPlay = false;
  float timePass = 0, timeEnd = 0;  // seconds of the slice
  float noteSpeed = -1;             // that of the section times that of the play, at the last jump
  float timeClip = 0;
  bool isLastNote_ = false;
};

}  // namespace Orvane::Cantrels
