/*
 * Makes themes react to the field's tile events and to changes of mood. The themes that listen add
 * their handlers when enabled and remove the same ones when disabled, and do without them when
 * there is no field. A touch starts a short light routine or is passed on to the spectrum. Changes
 * of mood go to the base class first, then to the theme's own pictures.
 */
#include "presentation/themes/touch_themes.h"

#include "engine/data/describe.h"
#include "engine/time/routine.h"
#include "gameplay/field/game_play_core.h"

using Orvane::ThemeStage;
using Orvane::ThemeStageNew;

DESCRIBE(ThemeStageNew) {
  base<ThemeNormal>();
  field("backgroundLightVFX", &ThemeStageNew::backgroundLightVFX).Required();
}
DESCRIBE(ThemeStage) {
  base<ThemeNormal>();
  field("stageLight", &ThemeStage::stageLight).Required();
  field("modeChangeStageLights", &ThemeStage::modeChangeStageLights);
}
DESCRIBE(ThemeCircular) {
  base<ThemeStageNew>();
  field("girlSprite", &ThemeCircular::girlSprite).Required();
  field("modeChangeGirls", &ThemeCircular::modeChangeGirls);
}
DESCRIBE(ThemeGirl) {
  base<ThemeCircular>();
}
DESCRIBE(ThemeRock) {
  base<ThemeController>();
  field("fireUp", &ThemeRock::fireUp).Required();
  field("musicNote1", &ThemeRock::musicNote1).Required();
  field("musicNote2", &ThemeRock::musicNote2).Required();
  field("spectrum", &ThemeRock::spectrum).Required();
  field("effects", &ThemeRock::effects);
  field("effectColors", &ThemeRock::effectColors);
}

// ---- Stages

void ThemeStageNew::OnEnabled() {
  ThemeNormal::OnEnabled();
  // OnTileHit takes a lit light to mean that a flash is running. Left on here, it would make every
  // touch pass without effect.
  backgroundLightVFX->SetActive(false);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Add(this, &ThemeStageNew::OnTileHit);
}
void ThemeStageNew::OnDisabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Remove(this, &ThemeStageNew::OnTileHit);
}

void ThemeStageNew::OnTileHit(TileBase&, Vec3) {
  // The light itself serves as the flag, so touches during a flash neither restart nor lengthen
  // it. With touches at 0 and 0.1 seconds there is one flash, which ends about 0.2 seconds after
  // the first.
  if (!backgroundLightVFX->IsActive()) StartRoutine(hideBackgroundLightVFX());
}

Routine ThemeStageNew::hideBackgroundLightVFX() {
  backgroundLightVFX->SetActive(true);
  co_await Seconds(0.2);
  backgroundLightVFX->SetActive(false);
}

void ThemeStage::OnEnabled() {
  ThemeNormal::OnEnabled();
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Add(this, &ThemeStage::OnTileHit);
}
void ThemeStage::OnDisabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Remove(this, &ThemeStage::OnTileHit);
}

void ThemeStage::OnTileHit(TileBase&, Vec3) {
  // Unlike ThemeStageNew, this starts a routine for each touch, even while an earlier blink is
  // still going on.
  StartRoutine(blink());
}

Routine ThemeStage::blink() {
  constexpr float kBlink = 0.3f;
  // Ends the fade in progress, so that it doesn't pull the alpha against the new one. The lamp
  // then brightens to 1 in 0.3 seconds and falls to 0.5 in another 0.3, so it rests at half
  // strength and not dark.
  KillTweens(*stageLight);
  TweenAlpha(*stageLight, 1, kBlink);
  co_await Seconds(kBlink);
  TweenAlpha(*stageLight, 0.5f, kBlink);
}

void ThemeStage::ChangeBgMainSprite(int mood) {
  ThemeNormal::ChangeBgMainSprite(mood);
  ShowWithMood(*stageLight, modeChangeStageLights, mood);
}

void ThemeCircular::ChangeBgMainSprite(int mood) {
  // ThemeStageNew has no version of its own, so this reaches the one ThemeNormal provides.
  ThemeStageNew::ChangeBgMainSprite(mood);
  ShowWithMood(*girlSprite, modeChangeGirls, mood);
}

// ---- Rock

void ThemeRock::OnCreated() {
  ThemeController::OnCreated();
  // The audience is added in code and is handed the same pictures that ChangeBgMainSprite tints.
  object().Add<Audience>([this](Audience& audience) { audience.effects = effects; });
}
void ThemeRock::OnEnabled() {
  ThemeController::OnEnabled();
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  // A theme may be shown with no field about; the spectrum then simply gets no touches.
  if (!field) return;
  field->OnTileHit_PointerDown.Add(this, &ThemeRock::TileTouched);
  field->OnTileHit_PointerUp.Add(this, &ThemeRock::TileEnded);
  field->OnGameEndRound.Add(this, &ThemeRock::OnGameEndRound);
}
void ThemeRock::OnDisabled() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnTileHit_PointerDown.Remove(this, &ThemeRock::TileTouched);
  field->OnTileHit_PointerUp.Remove(this, &ThemeRock::TileEnded);
  field->OnGameEndRound.Remove(this, &ThemeRock::OnGameEndRound);
}
void ThemeRock::TileTouched(TileBase&, Vec3) {
  // The two flags tell the spectrum's three cases apart: true and false for a touch, true and true
  // for its end, false and false for the end of the round.
  spectrum->NoteTouch(true, false);
}
void ThemeRock::TileEnded(TileBase&, Vec3) {
  spectrum->NoteTouch(true, true);
}
void ThemeRock::OnGameEndRound(int) {
  spectrum->NoteTouch(false, false);
}

void ThemeRock::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  // A message that carries no int is ignored. Phase 1 lights the fire and phase 3 brings both
  // notes; other phases change nothing, and what was switched on stays on.
  if (!phase) return;
  if (*phase == 1) fireUp->SetActive(true);
  if (*phase != 3) return;
  musicNote1->SetActive(true);
  musicNote2->SetActive(true);
}

void ThemeRock::ChangeBgMainSprite(int mood) {
  ThemeController::ChangeBgMainSprite(mood);
  // There is no falling back to the first colour here: a mood without an entry leaves the pictures
  // as they are.
  if (mood < 0 || size_t(mood) >= effectColors.size()) return;
  for (const Ref<SpriteRenderer>& picture : effects) picture->colour = effectColors[size_t(mood)];
}
