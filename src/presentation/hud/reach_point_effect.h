#pragma once

#include "engine/draw/particles.h"
#include "engine/time/tween.h"

// Celebrates a new star or crown with a row of all that are held.
class ReachPointEffect : public Component {
  DESCRIBED;

 public:
  void Show(int point);  // 1 to 3 are stars, 4 to 6 crowns
  void HideAll();
  void OnEnabled() override { HideAll(); }

 private:
  void ShowRow(int point, const std::vector<Ref<SceneObject>>& icons);
  static void SetActiveForAll(const std::vector<Ref<SceneObject>>& objects, bool isActive);

  float _range = 1;          // from one to the next
  float _delayPhase = 0.3f;  // seconds between them
  std::vector<Ref<SceneObject>> _stars, _crowns;
  std::vector<Tween> _showEffectTweens;
};

// The same for players in an experiment: one large star turns, bursts, and jumps onto its point of the bar.
class StarCrown3DController : public Component {
  DESCRIBED;

 public:
  static bool IsAnimStarCrown3D();
  static Event<>& OnRunEffectComplete();  // it has arrived, or was cut short

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnStarChange(int star, bool manual);
  void OnLoseGame();
  Routine Run();
  void Grow(float from, float to, const Curve& ease);
  void Spin(const Curve& ease);
  void Draw();
  void HideTarget();

  Ref<SceneObject> star, crown, target, targetJump;
  std::vector<Ref<SceneObject>> listTargetSprite;  // the six points of the bar
  Ref<ParticleSystem> effect;
  float vecStart = 0.3f;  // scale at the start and the end
  Vec3 vecPosStart;
  float vecRotateStart = 180;                 // degrees about the upright axis
  float TIME_ANIM = 1, TIME_DELAY_JUMP1 = 1;  // seconds
  float power = 1;                            // the jump's height
  int num = 1;
  Curve rotate = Curve::Line(0, 0, 1, 1), jump = Curve::Line(0, 0, 1, 1);
  int currentStar = 0;
  float size_ = 1, turn_ = 0;  // of the flying one now
  RoutineHandle running_;
};
