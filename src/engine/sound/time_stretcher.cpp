#include "engine/sound/time_stretcher.h"

#include <soundtouch/SoundTouch.h>

namespace engine {

TimeStretcher::TimeStretcher(int channels, int frequency, double tempo)
    : stretcher_(std::make_unique<soundtouch::SoundTouch>()) {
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
  stretcher_->setTempo(tempo);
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
