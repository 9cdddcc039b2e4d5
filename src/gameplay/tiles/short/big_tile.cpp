/*
 * Makes a short tile larger and lets it take several taps, counting them and showing how many are
 * left. Setup enlarges the layout before TileShort sees it, then starts the count anew. A touch
 * goes from OnHit to Hit and, if it is accepted, on to DoHitEffect, where the count moves.
 */
#include "gameplay/tiles/short/big_tile.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"

DESCRIBE(BigTile) {
  base<TileShort>();
  field("fillSprite", &BigTile::fillSprite);
  field("particle", &BigTile::particle);
  field("textTapCount", &BigTile::textTapCount);
}

namespace {
constexpr float kLanes = 2, kRows = 1.5f;
constexpr float kTappedAlpha = 0.2f;  // of its look in a fever
}  // namespace

void BigTile::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileSetup own = setup;
  // Half a lane sideways goes with the doubled width: a tile 2 wide around 1 covers 0 to 2, and 4
  // wide around 2 it covers 0 to 4.
  own.startX += setup.sizeX / 2;
  own.sizeX *= kLanes;
  own.sizeY *= kRows;
  // A row of 4 becomes 6 high, so the start goes down by 1.
  own.startY -= (own.sizeY - setup.sizeY) / 2;  // its middle is on the line at its time
  TileShort::Setup(std::move(note), own);
  // This comes after the base's Setup, as ShowTaps reads noteData.
  tapTime = 0;
  ShowTaps();
}

// Every tap counts.
void BigTile::OnHit(const Touch& touch) {
  if (effFeverMode && Field() && Field()->IsInFeverMode()) effFeverMode->SetActive(true);
  Hit(touch.World());
}

void BigTile::Hit(Vec3 worldPosition) {
  if (isShieldHit) return;
  const bool wasHit = isHit;
  if (!TakeHit(worldPosition)) {
    // A refused hit must not change whether the tile counts as hit.
    isHit = wasHit;
    return;
  }
  DoHitEffect(worldPosition);
  if (OnTileHit_PointerDown) OnTileHit_PointerDown(*this, worldPosition);
  Haptic();
  OnHitCompleted();
}

void BigTile::DoHitEffect(Vec3) {
  if (feverSprite) feverSprite->SetAlpha(kTappedAlpha);
  // The cap keeps the number shown from falling below 0 and the fill from growing past the tile.
  tapTime = std::min(tapTime + 1, noteData->numberOfTap);
  ShowTaps();
  if (particle) particle->Play();
}

void BigTile::ShowTaps() {
  const int taps = noteData->numberOfTap;
  if (textTapCount) textTapCount->text = std::to_string(taps - tapTime);
  if (!fillSprite) return;
  fillSprite->SetEnabled(tapTime > 0);
  // One tap of four fills a quarter of the height. The count can't pass the note's number, so a
  // count above 0 also means that the divisor isn't 0.
  if (tapTime > 0) fillSprite->size = GetSizeRender() * Vec2{1, float(tapTime) / float(taps)};
}
