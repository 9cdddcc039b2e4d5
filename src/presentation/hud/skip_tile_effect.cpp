/*
 * Plays the film for a return to a checkpoint, in which tiles fall past while the score and the
 * star bar count up. Show starts it, and OnFrame moves the tiles and passes them between
 * activeTiles and poolTiles. Finish, reached by time or by touch, sets the final values and calls
 * back.
 */
#include "presentation/hud/skip_tile_effect.h"

#include "engine/app/focus.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(SkipTileEffect) {
  field("starCrownBar", &SkipTileEffect::starCrownBar);
  field("scoreInGame", &SkipTileEffect::scoreInGame);
  field("tile", &SkipTileEffect::tile).Required();
  field("particleEffect", &SkipTileEffect::particleEffect);
  field("screen", &SkipTileEffect::screen).Required();
  field("speed", &SkipTileEffect::speed);
  field("duration", &SkipTileEffect::duration);
  field("outroTime", &SkipTileEffect::outroTime);
}

namespace {
constexpr int kTiles = 10;
}

void SkipTileEffect::OnCreated() {
  tile->object().SetActive(false);
  screen->SetEnabled(false);
  for (int i = 0; i < kTiles; ++i)
    poolTiles.push_back(Instantiate(tile->object(), &object()).Get<SpriteRenderer>());
}

void SkipTileEffect::Show(int star, int score, std::function<void()> then) {
  star_ = star;
  score_ = score;
  OnCompleted = std::move(then);
  timer = 0;
  isPlaying = true;
  screen->SetEnabled(true);
  // By default 3 - 2 = 1 second: the numbers are given the same time as the spawning, and the rest
  // is left for the last tiles to fall.
  const float seconds = duration - outroTime;
  if (scoreInGame->animScoreDisplay) scoreInGame->animScoreDisplay->object().SetActive(true);
  scoreInGame->UpdateScore(0, score, seconds);
  if (starCrownBar) {
    starCrownBar->object().SetActive(true);
    starCrownBar->UpdateProgress(0, starCrownBar->GetPercentByStar(star), seconds);
  }
  if (particleEffect) particleEffect->Play();
}

void SkipTileEffect::Finish() {
  // Tests and clears the flag in one step, so a touch and the timer can't both call back.
  if (!std::exchange(isPlaying, false)) return;
  screen->SetEnabled(false);
  if (particleEffect) particleEffect->Stop();
  for (const Ref<SpriteRenderer>& each : activeTiles) {
    each->object().SetActive(false);
    poolTiles.push_back(each);
  }
  activeTiles.clear();
  // Who was in a hurry arrives with the same.
  scoreInGame->UpdateScore(score_, score_, 0);
  if (starCrownBar) {
    const float reached = starCrownBar->GetPercentByStar(star_);
    starCrownBar->UpdateProgress(reached, reached, 0);
  }
  // The callback is taken out before it runs, so it may call Show without its new one being wiped.
  std::exchange(OnCompleted, {})();
}

void SkipTileEffect::OnFrame() {
  if (!isPlaying) return;
  timer += Time().DeltaTime();
  // Without focus the film runs on past its duration and ends on the first frame that has it
  // again.
  if (timer >= duration && IsFocused()) return Finish();  // the song begins at once
  const GamePlayCore& field = *GamePlayCore::Instance();
  for (const Ref<SpriteRenderer>& each : activeTiles)
    each->object().SetPosition(each->object().Position() - Vec3(0, speed * Time().DeltaTime()));
  // New tiles join at the back and higher up, so the front one is the lowest and the loop can stop
  // at the first still in view.
  while (!activeTiles.empty() &&
         activeTiles.front()->object().Position().y + field.tileSizeY / 2 < field.bottom->Position().y) {
    activeTiles.front()->object().SetActive(false);
    poolTiles.push_back(activeTiles.front());
    activeTiles.erase(activeTiles.begin());
  }
  if (timer < duration - outroTime) return Spawn();
  if (particleEffect) particleEffect->Stop();
}

void SkipTileEffect::Spawn() {
  if (poolTiles.empty()) return;
  const GamePlayCore& field = *GamePlayCore::Instance();
  // Right above the last tile, but not below the top: with a height of 2 and a top of 4, a last
  // tile at 3 gives 5, and one at 1 gives 3, raised to 4.
  const float next = activeTiles.empty() ? 0 : activeTiles.back()->object().Position().y + field.tileSizeY;
  const Ref<SpriteRenderer> taken = poolTiles.front();
  poolTiles.erase(poolTiles.begin());
  taken->object().SetActive(true);
  OrvHelpers::SetSize(taken.Get(), {field.tileSizeX, field.tileSizeY});
  taken->object().SetPosition({field.LaneCentre(GetLaneForTile()), std::max(next, field.top->Position().y)});
  activeTiles.push_back(taken);
}

// Even and odd lanes take turns.
int SkipTileEffect::GetLaneForTile() {
  // After lane 0 a draw of 1 gives 1 * 2 + 1 = 3; after lane 3 the same draw gives 2.
  return previousLane = Dice().Range(0, 2) * 2 + (previousLane % 2 == 0 ? 1 : 0);
}
