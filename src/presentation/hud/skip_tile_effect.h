#pragma once

#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/touch.h"
#include "gameplay/field/boosters.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "presentation/hud/star_crown_bar.h"

// The way back to a checkpoint: tiles rush past while the score and the stars run up to where the player left
// off. A touch ends it at once.
class SkipTileEffect : public PlayFilm, public TouchTarget {
  DESCRIBED;

 public:
  float speed = 150;  // units in a second
  float duration = 3, outroTime = 2;

  void Show(int star, int score, std::function<void()> then) override;
  bool IsShown() const { return isPlaying; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void OnPressed(const Touch&) override { Finish(); }
  void Finish();
  void Spawn();
  int GetLaneForTile();

  Ref<StarCrownBar> starCrownBar;
  Ref<IncreaseScoreInGame> scoreInGame;
  Ref<SpriteRenderer> tile;  // what each is a copy of
  Ref<ParticleSystem> particleEffect;
  Ref<HitArea> screen;

  std::vector<Ref<SpriteRenderer>> poolTiles, activeTiles;
  std::function<void()> OnCompleted;
  int star_ = 0, score_ = 0, previousLane = 0;
  float timer = 0;
  bool isPlaying = false;
};
