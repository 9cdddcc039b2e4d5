/*
 * Measures one band of the running song every few frames and passes the result to the AudioReact
 * pieces. Begin gathers these unless a list was given, and Step then counts frames and sends to
 * those active in the scene. When nothing plays it sends 0, which lets them sink back to rest.
 */
#include "presentation/themes/music_power.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"

DESCRIBE(VisualEffectGamePlay) {
  field("auReacts", &VisualEffectGamePlay::music_, &MusicPower::auReacts);
  field("frame2Visual", &VisualEffectGamePlay::music_, &MusicPower::frame2Visual);
  field("powerFFT", &VisualEffectGamePlay::music_, &MusicPower::powerFFT);
}

void MusicPower::Begin() {
  if (!auReacts.empty()) return;
  for (AudioReact* const decor : FindAllOfType<AudioReact>(true)) auReacts.emplace_back(decor);
}

void MusicPower::Step() {
  if (++currFrame < frame2Visual) return;
  currFrame = 0;
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  const std::shared_ptr<const SoundData> sound = field && field->isPlaying ? field->SongSound() : nullptr;
  const double second = sound ? field->GetAudioTime() * field->CurrentScale() : 0;
  const float power = sound ? HighBand(*sound, second) * 10 * float(powerFFT) : 0;
  for (const Ref<AudioReact>& decor : auReacts) {
    if (decor && decor->object().IsActiveInHierarchy()) decor->UpdatePower(power);
  }
}

// Of the 256 bands between silence and half the rate this is the middle one, where each sample is a quarter
// turn: the transform comes down to sums.
float MusicPower::HighBand(const SoundData& sound, double second) {
  constexpr int kSamples = 512;
  float planes[SoundData::kMaxChannels][kSamples];
  sound.ReadPlanes(int64_t(second * sound.frequency()), kSamples, false, planes[0], kSamples);
  float real = 0, imaginary = 0;
  for (int i = 0; i < kSamples; i += 4) {
    // A full cosine runs 1, 0, -1, 0, so each group of four adds 2. The 128 groups make 256, and
    // 256 * 2 / 512 gives 1. A sine gathers in the other sum, so the phase doesn't matter.
    real += planes[0][i] - planes[0][i + 2];
    imaginary += planes[0][i + 1] - planes[0][i + 3];
  }
  return std::hypot(real, imaginary) * 2 / kSamples;
}
