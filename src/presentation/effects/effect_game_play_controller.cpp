/*
 * Switches on one combo effect for the play and celebrates the stars as they come. The choice is
 * made on enabling, from the feature settings. After that each new star arrives as an
 * ActionPhaseBG message, shows its effect and sound, and the third one also starts PraiseSong,
 * which waits for the field to empty.
 */
#include "presentation/effects/effect_game_play_controller.h"

#include "audio/audio_effect_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/offload_features_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"
#include "session/global_service.h"

DESCRIBE(EffectGamePlayController) {
  field("_comboEffects", &EffectGamePlayController::_comboEffects);
  field("reachPointEffect", &EffectGamePlayController::reachPointEffect).Required();
  field("endless", &EffectGamePlayController::endless);
  field("stateUnlockEndlessMode", &EffectGamePlayController::stateUnlockEndlessMode);
}

void EffectGamePlayController::OnEnabled() {
  InitComboEffect();
  // Reads its words' pictures.
  if (stateUnlockEndlessMode) stateUnlockEndlessMode->SetStateWithoutTransition(0);
  MessageBus::Hear(MessageBusType::ActionPhaseBG, this, &EffectGamePlayController::OnChangeStar);
}

void EffectGamePlayController::InitComboEffect() {
  const auto& features = *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  size_t mode =
      features.DefaultTextEffect.IsEnabled() ? COMBO_EFFECT_MODE_CLASSIC_1 : COMBO_EFFECT_MODE_CLASSIC_2;
  const bool isIncluded = OffloadFeaturesManager::Instance()->IsIncluded(OffloadFeatureType::AccuracyTextVFX);
  // The new text needs both its pictures included and its feature on; otherwise one of the classic
  // modes stays. If the list has no entry for the mode, as with two entries and mode 2, none is
  // active.
  if (isIncluded && features.HasNewAccuracyText()) mode = COMBO_EFFECT_MODE_NEW;
  for (size_t i = 0; i < _comboEffects.size(); ++i) {
    if (_comboEffects[i]) _comboEffects[i]->SetActive(i == mode);
  }
}

// A word as wide as the field waits for the last tile; who gives up on it reads none.
Routine EffectGamePlayController::PraiseSong() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  const auto isFieldFree = [field] { return !field || field->activeTiles.empty(); };
  co_await Until(isFieldFree);
  // The run may have ended during the wait, so this is asked after it and not before.
  if (field && field->isEnded) co_return;
  if (stateUnlockEndlessMode) stateUnlockEndlessMode->SetState(counter().GetTextStateWhenFinishSong());
  endless->Play();
}

void EffectGamePlayController::OnChangeStar(Message& message) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (field && field->IsSkipping) return;
  const int* const star = message.data.As<int>();
  if (!star || *star == _star) return;
  // Stored before the rules are asked, so a repeated message is dropped even in a play without
  // stars. While the field is skipping, nothing is stored.
  _star = *star;
  if (!GlobalService::Instance()->Rules().showsStars || _star <= 0) return;

  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  // Reset before PraiseSong starts, so that it cannot overwrite the text which that routine sets.
  if (stateUnlockEndlessMode) stateUnlockEndlessMode->SetState(0);
  if (_star == 3) {
    if (endless) StartRoutine(PraiseSong());
    sounds.PlaySongFinishSound();
  }
  if (reachPointEffect) reachPointEffect->Show(_star);
  sounds.PlayStarCrownShow();
}
