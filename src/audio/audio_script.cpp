/*
 * Plays a clip at a changed tempo by filling its source's buffers with samples of its own.
 * InitAndPlay copies the clip, brings it to the output's rate, sets up the time stretch and hangs
 * FillBuffer on the source as a filter. The audio thread then stretches one hop after another into
 * dataOut_ and hands each out over as many buffers as it lasts. The game steers this through the
 * atomics idxFrame_, speedScale_ and pause_; the plain fields FillBuffer uses may change only
 * while the source is stopped.
 */
#include "audio/audio_script.h"

#include "audio/time_stretch.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"

DESCRIBE(Orvane::AudioScript) {
  field("_audioSource", &Orvane::AudioScript::_audioSource);
}

namespace Orvane {

void AudioScript::OnCreated() {
  bufferLength_ = mixer().bufferFrames();
  if (!_audioSource) _audioSource = object().Get<AudioSource>();
}

void AudioScript::OnDestroyed() {
  // The filter holds this object's address, so it must go before the object does.
  if (_audioSource) _audioSource->SetFilter({});
}

void AudioScript::InitAndPlay(float speedScale) {
  if (!_audioSource || !_audioSource->clip()) return;
  // From here on the audio thread is out of everything below.
  _audioSource->Stop();
  const AudioClip& clip = *_audioSource->clip();
  idxFrame_ = 0;
  speedScale_ = speedScale;
  numSamples_ = clip.samples();
  numChannel_ = clip.channels();
  fs_ = float(clip.frequency());
  audioData_.resize(size_t(numSamples_) * numChannel_);
  clip.GetData(audioData_);
  FreeMemory();
  if (const float rate = float(mixer().rate()); fs_ != rate) {
    std::span<const float> resampled;
    numSamples_ = ResampleMulti(audioData_, resampled, fs_, rate, numChannel_) / numChannel_;
    // The span only views the samples, so they are copied before FreeMemory is called.
    audioData_.assign(resampled.begin(), resampled.end());
    FreeMemory();
    fs_ = rate;
  }
  // 48000 samples give (48000 - 2048) / 512 = 89 hops, and the last ends at 2048 + 89 * 512 =
  // 47616, within the data. A clip shorter than nFFT gives 0 or less, which FillBuffer takes for
  // the end.
  numFrame_ = (numSamples_ - nFFT) / Hop;
  TSM_Init(audioData_, speedScale, fs_, numChannel_, nFFT, Hop);
  // At the slowest speed, 0.25, a hop of 512 frames grows to 2048, which is four hops.
  dataOut_.assign(size_t(4) * Hop * numChannel_, 0);
  saveStart_ = cntSave_ = 0;
  deltaTimeAudio_ = float(bufferLength_) / fs_;
  _audioSource->SetFilter([this](std::span<float> buffer, int channels) { FillBuffer(buffer, channels); });
  StartSource();
}

void AudioScript::PlaySong(float speedScale) {
  if (!_audioSource) return;
  idxFrame_ = 0;
  speedScale_ = speedScale;
  StartSource();
}

void AudioScript::StartSource() {
  // It only keeps the buffers coming, for longer than the clip itself lasts.
  _audioSource->SetLoop(true);
  _audioSource->Play();
  const float clipLength = _audioSource->clip() ? _audioSource->clip()->length() : 0;
  LogInfo("[AudioScript] timing:\n audio source time: " + ToText(clipLength) +
          " | audioscript song array time: " + ToText(length()));
}

void AudioScript::Pause(bool pause) {
  pause_ = pause;
  if (!_audioSource) return;
  if (pause) {
    _audioSource->Pause();
  } else {
    _audioSource->UnPause();
  }
}

void AudioScript::Stop() {
  idxFrame_ = 0;
  pause_ = true;
}

void AudioScript::SetTime(float seconds) {
  if (seconds < length()) idxFrame_ = std::max(0, int(seconds / length() * float(numFrame_)));
}

void AudioScript::FillBuffer(std::span<float> buffer, int channels) {
  if (pause_ || channels != numChannel_ || (idxFrame_ >= numFrame_ && cntSave_ == 0)) {
    StopPlayOut(buffer);
    return;
  }
  while (!buffer.empty()) {
    if (cntSave_ == 0) {
      // Read once, as the game may move idxFrame_ while this hop is being stretched.
      int frame = idxFrame_;
      if (frame >= numFrame_) return;
      const std::span<const float> hop(audioData_.data() + size_t(nFFT + frame * Hop) * numChannel_,
                                       size_t(Hop) * numChannel_);
      cntSave_ = TSM_Processing(hop, dataOut_, speedScale_);
      saveStart_ = 0;
      // Unless it was moved meanwhile.
      idxFrame_.compare_exchange_strong(frame, frame + 1);
      continue;
    }
    const size_t count = std::min<size_t>(buffer.size(), cntSave_);
    std::copy_n(dataOut_.begin() + saveStart_, count, buffer.begin());
    buffer = buffer.subspan(count);
    saveStart_ += int(count);
    cntSave_ -= int(count);
  }
}

}  // namespace Orvane
