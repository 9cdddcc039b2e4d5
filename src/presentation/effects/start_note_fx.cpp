/*
 * Runs the effects around the start tile: the waiting effect with its sound hint, the light when
 * the game starts, and the explosion. The controller readies the current start tile when the game
 * is set up or the tile changes, and keeps it locked while a song presentation has yet to be
 * shown. Then the tile is unlocked and the waiting effect may play. Game start clears that effect
 * and leaves a short light made from the tile's sprite.
 */
#include "presentation/effects/start_note_fx.h"

#include "audio/audio_effect_manager.h"
#include "config/framework/offload_features_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "navigation/service_holder.h"

DESCRIBE(StartNoteIdleFX) {
  field("_mainSystem", &StartNoteIdleFX::_mainSystem).Required();
  field("_startTextSystem", &StartNoteIdleFX::_startTextSystem).Required();
  field("_defaultStartTextSprite", &StartNoteIdleFX::_defaultStartTextSprite);
}
DESCRIBE(StartingSceneFXController) {
  using Controller = StartingSceneFXController;
  field("_startNoteIdleFX", &Controller::_startNoteIdleFX).Required();
  field("_simpleTapEffectPrefab", &Controller::_simpleTapEffectPrefab).Required();
  field("_songPresentation", &Controller::_songPresentation);
  method("OnThemeLoaded", &Controller::OnThemeLoaded);
}
DESCRIBE(StartNoteExplosionFX) {
  field("_buildUpExplosionFX", &StartNoteExplosionFX::_buildUpExplosionFX).Required();
  field("_instantExplosionFX", &StartNoteExplosionFX::_instantExplosionFX).Required();
}

// ---- The waiting tile

void StartNoteIdleFX::Play() {
  // A call while it is playing is ignored, which keeps a second hint routine from starting.
  if (!_mainSystem->IsPlaying()) _fxPlayingRoutine = StartRoutine(Hint());
}

Routine StartNoteIdleFX::Hint() {
  constexpr float kFirst = 5.3f, kNext = 4;  // seconds
  _mainSystem->Play();
  co_await Seconds(kFirst);
  // With these times the hint sounds after 5.3, 9.3 and 13.3 seconds, as long as the system plays.
  while (_mainSystem->IsPlaying()) {
    AudioEffectManager::Instance()->PlayActionPhaseHandHint();
    co_await Seconds(kNext);
  }
}

void StartNoteIdleFX::StopAndClear() {
  _mainSystem->Stop();
  _mainSystem->Clear();
  // Ends the hint too, so the next Play counts its 5.3 seconds from the start.
  StopRoutine(_fxPlayingRoutine);
}

void StartNoteIdleFX::SetStartTextSprite(const Ref<Sprite>& label) {
  _startTextSystem->sprites = {label};
}

// ---- Its turn

void StartingSceneFXController::OnEnabled() {
  // This must sit below a GamePlaySceneController, which the methods here rely on.
  _gameplaySceneController = object().GetInParents<GamePlaySceneController>();
  _gameplaySceneController->OnStartTileChanged.Add(this, &StartingSceneFXController::OnThemeLoaded);
  GamePlayCore& field = *GamePlayCore::Instance();
  field.OnGameSetUp.Add(this, &StartingSceneFXController::OnGameSetUp);
  field.OnGameStart.Add(this, &StartingSceneFXController::OnGameStart);
  ActionPhaseVFXHandler::OnVisualShown().Add(this, &StartingSceneFXController::OnVisualShown);
  if (field.CanStart()) OnGameSetUp();  // this has come later
}

void StartingSceneFXController::OnDisabled() {
  ActionPhaseVFXHandler::OnVisualShown().Remove(this, &StartingSceneFXController::OnVisualShown);
  if (_gameplaySceneController)
    _gameplaySceneController->OnStartTileChanged.Remove(this, &StartingSceneFXController::OnThemeLoaded);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameSetUp.Remove(this, &StartingSceneFXController::OnGameSetUp);
  field->OnGameStart.Remove(this, &StartingSceneFXController::OnGameStart);
}

void StartingSceneFXController::OnGameSetUp() {
  // Read afresh each time, as the start tile may have changed since the last set-up.
  _currentTileStart = _gameplaySceneController->StartTile();
  if (ActionPhaseVFXHandler::CanAlbumVFXBeShown()) {
    // Stopped first, so that the Play in OnVisualShown begins anew and is not ignored for a
    // running effect.
    _startNoteIdleFX->StopAndClear();
    _currentTileStart->InitIdleFx(*_startNoteIdleFX);
  }
  // With no presentation to wait for, the tile opens at once; otherwise it stays locked until
  // OnVisualShown.
  if (!_songPresentation || _songPresentation->IsVisualShown()) return OnVisualShown();
  _currentTileStart->ToggleInteractableState(false);
}

void StartingSceneFXController::OnVisualShown() {
  _currentTileStart->ToggleInteractableState(true);
  if (ActionPhaseVFXHandler::CanAlbumVFXBeShown()) _startNoteIdleFX->Play();
}

void StartingSceneFXController::OnThemeLoaded() {
  _startNoteIdleFX->ResetIdleStartingText();
  OnGameSetUp();
}

void StartingSceneFXController::OnGameStart(int) {
  constexpr float kTime = 0.3f;
  if (!ActionPhaseVFXHandler::CanAlbumVFXBeShown()) return;
  _startNoteIdleFX->StopAndClear();
  // This light is made for one use, outside the tap effect pool, so it is destroyed after the same
  // 0.3 seconds that it plays.
  SceneObject& light = Instantiate(*_simpleTapEffectPrefab, &_gameplaySceneController->object());
  GamePlayTapEffect& effect = *light.Get<GamePlayTapEffect>();
  effect.SetUp(*_currentTileStart->sprite);
  effect.PlayEffect(kTime);
  Destroy(light, kTime);
}

// ---- The bang

void StartNoteExplosionFX::OnEnabled() {
  GamePlayCore::Instance()->OnGameStart.Add(this, &StartNoteExplosionFX::OnGameStart);
}
void StartNoteExplosionFX::OnDisabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameStart.Remove(this, &StartNoteExplosionFX::OnGameStart);
}

Routine StartNoteExplosionFX::Explode() {
  constexpr float kBeforeBuildUp = 0.2f, kBuildUp = 0.8f;  // seconds
  const bool isInUse =
      OffloadFeaturesManager::Instance()->IsIncludedAndEnabled(OffloadFeatureType::StartNoteExplosionVFX);
  // Nothing plays, not even the sound, unless the feature is both included and enabled.
  if (!isInUse) co_return;
  const auto config = Orvane::Singleton::FeatureConfig()->StartExplode.Config();
  // The default type waits 0.2 seconds, builds up for 0.8 and so explodes 1 second after the call;
  // another type explodes at once.
  if (config->ExplosionType == Norq::GameConfig::StartExplosionType::Default) {
    co_await Seconds(kBeforeBuildUp);
    AudioEffectManager::Instance()->PlayActionPhaseExplosionBuildup();
    _buildUpExplosionFX->Play();
    co_await Seconds(kBuildUp);
  } else {
    _instantExplosionFX->Play();
  }
  AudioEffectManager::Instance()->PlayActionPhaseExplosionExplode();
}
