#pragma once

#include "engine/sound/sound_data.h"
#include "presentation/themes/decor.h"

// Hears one high band of the song where it plays now, and tells decor how loud that is.
struct MusicPower {
  int frame2Visual = 5;  // frames between two looks
  int powerFFT = 700;
  std::vector<Ref<AudioReact>> auReacts;  // none: all there are

  void Begin();
  void Step();  // each frame

  // How loud the left channel is at a quarter of its sampling rate around that second, 1 for a full tone.
  static float HighBand(const SoundData& sound, double second);

 private:
  int currFrame = 0;
};

// The same for any scene of a play.
class VisualEffectGamePlay : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override { music_.Begin(); }
  void OnFrame() override { music_.Step(); }

 private:
  MusicPower music_;
};
