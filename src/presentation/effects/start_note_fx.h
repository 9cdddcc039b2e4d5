#pragma once

#include "engine/draw/particles.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "presentation/effects/action_phase_vfx_handler.h"
#include "presentation/effects/game_play_tap_effect.h"

// The start tile calls for a finger: its sign beats, rings open, and for one who waits there is a sound.
class StartNoteIdleFX : public StartTileIdle {
  DESCRIBED;

 public:
  void Play() override;
  void StopAndClear();
  void SetStartTextSprite(const Ref<Sprite>& label) override;
  void ResetIdleStartingText() { SetStartTextSprite(_defaultStartTextSprite); }
  void OnCreated() override { ResetIdleStartingText(); }

 private:
  Routine Hint();

  Ref<ParticleSystem> _mainSystem, _startTextSystem;  // the second draws the label
  Ref<Sprite> _defaultStartTextSprite;
  RoutineHandle _fxPlayingRoutine;
};

// Dresses the start tile, and lets it be tapped once the song has been presented.
class StartingSceneFXController : public Component {
  DESCRIBED;

 public:
  // The field got another theme, and with it maybe another start tile.
  void OnThemeLoaded();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGameSetUp();
  void OnVisualShown();
  void OnGameStart(int loop);

  Ref<StartNoteIdleFX> _startNoteIdleFX;
  Ref<Template> _simpleTapEffectPrefab;
  Ref<ActionPhaseVFXHandler> _songPresentation;
  Ref<GamePlaySceneController> _gameplaySceneController;
  Ref<TileStart> _currentTileStart;
};

// The song begins with a bang. Its light is gone before the first tile reaches the line.
class StartNoteExplosionFX : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGameStart(int) { StartRoutine(Explode()); }
  Routine Explode();

  Ref<ParticleSystem> _buildUpExplosionFX, _instantExplosionFX;
};
