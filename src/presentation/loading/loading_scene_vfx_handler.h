#pragma once

#include "base/bus/message_bus.h"
#include "config/framework/feature_config.h"
#include "engine/draw/animator.h"
#include "presentation/loading/loading_info_panel.h"
#include "presentation/loading/unique_small_surround_covers.h"
#include "session/global_service.h"

// What the player sees from the choice of a song until it can be played: its cover, with small ones around
// it. There is one for the whole run, if the game has it switched on.
class LoadingSceneVFXHandler : public Component {
  DESCRIBED;

 public:
  static Event<>& OnLoadingVFXCompleted();
  static bool IsRunning();  // that news is still to come

  void Show();  // for the song that was chosen

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool IsHiddenOnTutorialSession() const;
  void MessageBus_OnMergeSceneShowLoading(Message&);
  void OnChangeScene(Message& message);
  void ActivateBackgroundByDifficulty();
  Routine PlayMainSystem();
  void DisposeMainSystem();
  void StopMainSystemRoutine();
  void Restart();
  void Leave();

  Ref<SceneObject> _vfxRoot, _albumMask;
  Ref<ParticleSystem> _albumArtSystem;
  Ref<UniqueSmallSurroundCovers> _smallCovers;
  std::vector<Ref<SceneObject>> _backgrounds;  // from easy songs to hard ones
  Ref<LoadingInfoPanel> _loadingInfoPanel;
  Ref<ParticleSystem> _mainSystem;
  Ref<Animator> _mainAnimator;
  float _loadingSnoozeDuration = 0, _completeLoadingAnimationDuration = 0;  // seconds

  SongRow _currentSongData;
  std::shared_ptr<const Norq::GameConfig::LoadingScreenVFXConfig> _loadingScreenVFXFeature;
  RoutineHandle _mainSystemPlayRoutine;
  bool _isTutorialDone = false;
};
