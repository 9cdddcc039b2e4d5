/*
 * Breaks a tile when it is touched, and takes it out of play while a fever lasts. Fever messages
 * and each new setup both end in SetCorrectState, which derives the picture and the hitbox from
 * isFeverMode and isHit. The long variant changes only the size: its length comes from the note
 * and its touch box covers all of it.
 */
#include "gameplay/tiles/tile_red.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/long/tile_long.h"

DESCRIBE(TileShortRed) {
  base<TileShort>();
  field("particle", &TileShortRed::particle);
}
DESCRIBE(TileLongRed) {
  base<TileShortRed>();
}

namespace {
constexpr float kBrokenAlpha = 0.2f;
}

void TileShortRed::OnCreated() {
  TileShort::OnCreated();
  // A tile made in the middle of a fever has missed the message that began it, so it asks the
  // field.
  isFeverMode = !ignoreFeverMess && Field() && Field()->IsInFeverMode();
  MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &TileShortRed::OnFeverModeActivate);
}

void TileShortRed::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileShort::Setup(std::move(note), setup);
  if (particle) particle->SetActive(false);
  SetCorrectState();
}

void TileShortRed::OnFeverModeActivate(Message& message) {
  if (ignoreFeverMess) return;
  isFeverMode = IsFever(message);
  SetCorrectState();
}

void TileShortRed::SetCorrectState() {
  if (sprite) sprite->SetEnabled(!isFeverMode);
  // A broken tile stays untouchable when the fever ends, although its picture is enabled again.
  SetEnableHitbox(!isFeverMode && !isHit);
}

// Whatever is still to be played below it.
void TileShortRed::Hit(Vec3 worldPosition) {
  if (isHit || (Field() && (Field()->isEnded || Field()->isBlockOnFreeRevive))) return;
  isHit = true;
  isShieldHit = false;
  DoHitEffect(worldPosition);
  if (OnTileHit_PointerDown) OnTileHit_PointerDown(*this, worldPosition);
  haptics().Play(HapticType::MediumImpact);
  if (const auto sounds = AudioEffectManager::Instance()) sounds->PlayBreakNote();
  SetEnableHitbox(false);
  OnHitCompleted();
}

void TileShortRed::ShieldHit(Vec3 worldPos) {
  DoHitEffect(worldPos);
  TileShort::ShieldHit(worldPos);
}

void TileShortRed::DoHitEffect(Vec3) {
  if (particle) particle->SetActive(true);
  if (sprite) sprite->SetAlpha(kBrokenAlpha);
}

void TileLongRed::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  // The length has to be read first, because the next line moves the note away.
  const float length = TileLong::LengthOf(*note, setup);
  TileShortRed::Setup(std::move(note), setup);
  SetNewLength(length);
}

void TileLongRed::SetNewLength(float length) {
  // SetBoxSize takes its height from contentSize and not from its arguments, so this must be set
  // before it is called. A length of 6 gives a box 6 high with an offset of 3.
  contentSize = {tileSizeX, length};
  SetHeight(length);
  SetBoxSize(GamePlayCore::DEFAULT_X_SIZE, length, length / 2);
}

// All of it can be touched, whatever is usual.
void TileLongRed::SetBoxSize(float sizeX, float, float) {
  TileShortRed::SetBoxSize(sizeX, contentSize.y, contentSize.y / 2);
}
