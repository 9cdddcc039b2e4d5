#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/time/tween.h"
#include "gameplay/scene/play_cosmetics.h"
#include "presentation/cosmetics/scale_to_fill.h"

class TileBase;

// The room behind the default theme. Each star brings its next picture: squares of it appear one after the
// other, a wave from the perfect line outwards, and at its end the whole picture stands there. A fever comes
// and goes the same way.
class SliceAnim : public PlayBackground {
  DESCRIBED;

 public:
  static constexpr int kRows = 16, kColumns = 9;

  void Init() override;
  void RunPhase(int phase) override;  // 0 to 4
  void RunBgFeverMode(bool isOn) override;
  void FillView(Camera& camera) override;

  // For templates that drive it themselves.
  void RunNewMood(int phase);                        // a phase, also the one that is there
  void ChangeBgMainSprite(int mood);                 // without a wave
  void DelayChangeBG(float seconds, int mood);       // the same, later
  void ChangeBackgroundColor(Colour colour);         // tints the squares
  void CaclFakeDis(const TileBase& tile);            // the next wave begins there
  static float CalcSpeedAnimBG(int beatsPerMinute);  // seconds that it takes for a square, there

  float Distance(int row, int column) const { return distances_[size_t(row)][size_t(column)]; }

  void OnCreated() override;

 private:
  void RunWave(Ref<Sprite> picture, float factor, float seconds, bool showsSquares);
  void ShowPhase(int phase, int behind);
  void DrawSquares(float time);
  float Longest() const;

  Ref<SpriteRenderer> mainSpr;
  Ref<MeshRenderer> groupSlice;          // draws the squares
  std::vector<Ref<Sprite>> listMainSpr;  // a picture for each phase
  Ref<Sprite> feverBg;
  Ref<ScaleToFill> scaleToFill;
  float delay = 0;                 // of every square, seconds
  float SquareAnimDuratrion = 1;   // until it is all there
  float decay = 10;                // distance that the wave runs in a second
  bool SquareScalingAnim = false;  // squares grow, else they fade in
  bool ElasticEasing = true;
  float timeShowBgAgain = 2.85f;                  // of a wave, until the whole picture stands there
  std::vector<int> mapIndexForBg{0, 0, 1, 2, 4};  // the phase for each mood
  float timeChangeBg = 4;                         // of a tint

  std::array<std::array<float, kColumns>, kRows> distances_{};
  int curPhase = -1;
  bool isFever_ = false;
  Tween wave_;
  Ref<Sprite> picture_;  // that the wave brings
  float factor_ = 1;     // of all its times
};
