#pragma once

#include <atomic>
#include <vector>

#include "engine/data/described.h"
#include "engine/sound/source.h"
#include "game.h"

namespace Orvane {

// Plays the clip of a source at another tempo: it fills the source's buffers itself, hop by hop.
class AudioScript : public Component {
  DESCRIBED;

 public:
  // Prepares the clip and starts. 2 plays it twice as fast, 0.25 is the slowest.
  void InitAndPlay(float speedScale);
  // Starts again without preparing.
  void PlaySong(float speedScale);
  void Restart() { idxFrame_ = 0; }
  void Pause(bool pause);
  // Silent until Pause(false); the source runs on.
  void Stop();

  // Seconds, as far as a hop is as long as a buffer.
  float length() const { return deltaTimeAudio_ * float(numFrame_); }
  float time() const { return deltaTimeAudio_ * float(idxFrame_); }
  void SetTime(float seconds);  // at the length or beyond it nothing changes
  void SetSourceTime(float seconds) { SetTime(seconds); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static constexpr int nFFT = 2048, Hop = 512;

  void FillBuffer(std::span<float> buffer, int channels);
  static void StopPlayOut(std::span<float> buffer) { std::fill(buffer.begin(), buffer.end(), 0.0f); }
  void StartSource();

  Ref<AudioSource> _audioSource;
  std::vector<float> audioData_;  // the whole clip at the rate of the output
  int numSamples_ = 0, numChannel_ = 1, numFrame_ = 1;
  float fs_ = 0, deltaTimeAudio_ = 0;
  int bufferLength_ = 0;

  // Shared with the audio thread.
  std::atomic<int> idxFrame_ = 0;
  std::atomic<float> speedScale_ = 1;
  std::atomic<bool> pause_ = false;

  // What a hop became, and what of it is still to be heard. The audio thread's own while the source plays.
  std::vector<float> dataOut_;
  int saveStart_ = 0, cntSave_ = 0;
};

}  // namespace Orvane
