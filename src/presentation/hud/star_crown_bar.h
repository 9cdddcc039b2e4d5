#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/time/tween.h"
#include "ui/visual_state/visual_state.h"

// A flag at a point of the bar from which the song can be started again.
class CheckpointUI : public Component {
  DESCRIBED;

 public:
  void Setup(std::string_view type);  // "checkpoint" for the one to start from, or "normal"
  void PlayReachEffect();
  void SetScaleInstant(Vec2 scale);
  void SetScaleLerp(float endValue, float duration);
  void PlayFlagEffect();

 private:
  Ref<VisualState> checkpointVS;  // normal, checkpoint
  Ref<ParticleSystem> particle, flagEffect;
  Ref<Animator> animator;  // disabled until the flag is reached
  Ref<SceneObject> flag;
};

// Shows how far the next star is: equal pieces for three stars and three crowns, filled by the tiles played.
class StarCrownBar : public Component {
  DESCRIBED;

 public:
  float GetPercentByStar(int star) const;
  void UpdateProgress(float value, bool tween);
  // Runs there evenly and takes the stars on its way.
  void UpdateProgress(float from, float to, float duration);
  // The flags of a new play that begins with so many stars.
  void CheckAndInitCheckpoints(int star, bool playReach);
  void SetFullBarColor(Colour colour);
  void SetFullBarColor(Colour colour, float duration);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Init();
  void LayOut();
  void StoreSpriteRenderers(const SceneObject& object);
  void checkAndShowStarCrownBar();
  void OnGameSetUp();
  void OnProgressChange();
  void OnTileRemovedForSync() { --totalRemovedTiles; }
  void OnStarChange(int star, bool manual);
  Routine ShowReachEffect(Ref<ParticleSystem> effect);
  void LightPoints();
  void HideReachEffects();
  void HideRemainEffects();
  void OnLoseGame();
  void OnContinueGame();
  void OnEndGame() { object().SetActive(false); }
  void OnEndTrialTheme();
  Routine DoAnimOnboarding();
  void OnSkipCheckPointOnboardingDone(Message& message);

  Ref<SpriteRenderer> FillProgress, BackgroundProgress;
  std::vector<Ref<SpriteRenderer>> StarPoints;  // three stars, then three crowns
  std::vector<Ref<ParticleSystem>> RemainEffects;
  Ref<ParticleSystem> ReachStarEffect, ReachCrownEffect;
  Ref<SceneObject> HeadProgressEffect, TrailProgressEffect;
  Ref<Camera> TargetCamera;  // one that draws only the bar
  Ref<SceneObject> checkpointGO;
  std::vector<Ref<CheckpointUI>> checkpoints;  // at three stars, two crowns, three crowns
  Ref<Sprite> NormalStar, ActiveStar, NormalCrown, ActiveCrown;

  int currentStar = 0;
  int totalRemovedTiles = 0;           // since the last star
  std::vector<float> percentSegments;  // where each point sits
  float segmentPercent = 1;
  std::vector<Ref<SpriteRenderer>> spriteRenderers;  // all of the bar
  Tween updateProgressTween, sequence;               // the second shows the flags to who is new to them
  RoutineHandle reaching_;
};
