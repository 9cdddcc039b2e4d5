#pragma once

#include "engine/draw/animator.h"
#include "gameplay/tiles/short/tile_flick.h"

// The light that a played tile leaves on its place. It is set up from the tile, played, and tells when it can
// be used again.
class GamePlayTapEffect : public Component {
 public:
  Event<GamePlayTapEffect&> OnComplete;

  virtual void PlayEffect(float duration) = 0;
  virtual void ResetState() {}
  virtual void SetUp(const SpriteRenderer&) {}
  virtual void SetUp(const Cantrel::NoteData&) {}
};

// Takes the tile's place, turns white and fades. What an animator beside it does to its two values takes as
// long as the effect.
class CopiedTileEffect : public GamePlayTapEffect {
  DESCRIBED;

 public:
  using GamePlayTapEffect::SetUp;
  void SetUp(const SpriteRenderer& tile) override;
  void PlayEffect(float duration) override;
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void Write();

  Ref<SpriteRenderer> _spriteRenderer;
  float _whiteIntensity = 1, _overallAlpha = 1;
  Ref<Material> _material;
  float elapsed_ = 0, duration_ = -1;
  bool isPlaying_ = false, isNew_ = false;
};

class SimpleTapEffect : public CopiedTileEffect {};

// The arrow of a flick tile goes with it.
class SimpleFlickEffect : public CopiedTileEffect {
  DESCRIBED;

 public:
  using CopiedTileEffect::SetUp;
  void SetUp(const Cantrel::NoteData& note) override { _direction = TileFlick::GetNoteDirection(note); }
  void PlayEffect(float duration) override;

 private:
  Ref<Animator> _skeletonAnimation;  // the arrow; it has a state for each direction
  TileFlick::Direction _direction = TileFlick::Direction::LEFT;
};

// Its template plays by itself while it is shown.
class MoodChangeTapEffect : public GamePlayTapEffect {
 public:
  void PlayEffect(float duration) override;

 private:
  Routine WaitForEnd(float duration);
};
