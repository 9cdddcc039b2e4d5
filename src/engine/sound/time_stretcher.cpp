#include "engine/sound/time_stretcher.h"

#include <soundtouch/SoundTouch.h>

namespace engine {

TimeStretcher::TimeStretcher(int channels, int frequency, double tempo)
    : tempo_(tempo), stretcher_(std::make_unique<soundtouch::SoundTouch>()) {
  stretcher_->setChannels(channels);
  stretcher_->setSampleRate(frequency);
  // Short pieces keep the attacks, the long overlap keeps chords smooth: measured with clicks and with
  // chords, no other setting did better at both.
  stretcher_->setSetting(SETTING_SEQUENCE_MS, 30);
  stretcher_->setSetting(SETTING_SEEKWINDOW_MS, 20);
  stretcher_->setSetting(SETTING_OVERLAP_MS, 12);
  stretcher_->setSetting(SETTING_USE_AA_FILTER, 0);  // the rate stays, there is nothing to fold back
  stretcher_->setTempo(tempo);
}

TimeStretcher::~TimeStretcher() = default;

void TimeStretcher::SetTempo(double tempo) {
  stretcher_->setTempo(tempo_ = tempo);
}

void TimeStretcher::Reserve(int count) {
  const std::vector<float> silence(size_t(count) * stretcher_->numChannels());
  for (const double tempo : {0.25, 4.0}) {
    stretcher_->setTempo(tempo);
    for (int i = 0; i < 32; ++i) Put(silence.data(), count);
  }
  stretcher_->clear();
  stretcher_->setTempo(tempo_);
}

void TimeStretcher::Put(const float* frames, int count) {
  stretcher_->putSamples(frames, count);
}
int TimeStretcher::Take(float* frames, int most) {
  return int(stretcher_->receiveSamples(frames, most));
}
int TimeStretcher::Ready() const {
  return int(stretcher_->numSamples());
}
void TimeStretcher::Finish() {
  stretcher_->flush();
}

}  // namespace engine
