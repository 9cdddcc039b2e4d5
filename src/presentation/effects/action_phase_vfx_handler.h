#pragma once

#include "engine/draw/animator.h"
#include "engine/ui/canvas.h"
#include "presentation/effects/previous_result.h"
#include "session/global_service.h"

// Presents a song between its loading and the first tap: its disc, and what the player has reached in it.
class ActionPhaseVFXHandler : public Component {
  DESCRIBED;

 public:
  // The start tile's turn has come.
  static Event<>& OnVisualShown();
  bool IsVisualShown() const { return isVisualShown_; }
  // Else a new player is shown something else in its place.
  static bool CanAlbumVFXBeShown();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGameSetUp();
  void OnLoadingVFXCompleted() { Present(true); }
  void Present(bool isAfterLoadingVFX);
  void ActivateBorderByDifficulty();
  Routine PlayMainSystem(bool isAfterLoadingVFX);
  Routine AnimateLastPlayedResult();
  void TellVisualShown();
  void OnGameStart(int loop);
  void OnStartInCheckpoint(int, int) { OnGameStart(0); }

  Ref<ParticleSystem> _mainSystem, _albumArtSystem;
  std::vector<Ref<SceneObject>> _shownInPlay;  // and hidden until then
  Ref<SceneObject> _oldAlbumUI;                // where the presentation is switched off
  Ref<CanvasGroup> _previousResultContent;
  std::vector<Ref<SceneObject>> _borderObjects;  // from easy songs to hard ones
  Ref<PreviousScoreCounter> _previousScoreCounter;
  std::vector<Ref<PreviousStarItemFX>> _starsAndCrowns;
  float _starItemInterval = 0.2f;        // seconds
  Ref<Animator> _overlayLayersAnimator;  // not below this object: it slides out while the song begins

  SongRow _currentSongData;
  bool isVisualShown_ = false;
};
