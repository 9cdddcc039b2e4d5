#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "game.h"

namespace Orvane {

// Shows the effects of a change one at a time, in turn.
class MoodChangeTransition : public Component {
  DESCRIBED;

 public:
  void RunTransitionEffect();

 private:
  std::vector<Ref<SceneObject>> _effects;
  size_t _effectIndex = 0;  // the next one's
};

}  // namespace Orvane

// What lies in the air of a song, by its mood: nothing of its own while that is 0. It keeps away during a
// fever and moves as fast as the song goes.
class MoodChangeController : public Component {
  DESCRIBED;

 public:
  static constexpr const char* ANIM_TRANS = "effect";  // the transition's trigger

  void ChangeMood(int idx);
  void PlayTransitionEffect(bool isPlayAnimation);

  void OnCreated() override;

 private:
  static constexpr int kNoEffect = -1;

  void OnMoodChange(Message& message);
  void OnFeverModeActivate(Message& message);
  void OnChangeGameSpeed(float speed);
  void onStarChange(int star, bool manualPlay);
  void ShowOnly(int effect);
  static bool IsInFever();
  bool IsHeldBack() const { return !ignoreFeverMess && IsInFever(); }

  Ref<Animator> anim;
  std::vector<Ref<SceneObject>> moodEffect;  // from mood 1 on; the last one is for all that follow
  std::vector<Ref<SceneObject>> starEffect;  // from star 1 on
  Ref<ParticleSystem> particleTransition;
  Ref<Orvane::MoodChangeTransition> moodChangeTransition;
  int idxBck = 0;  // the effect to show, now or after the fever
  bool firstTimePlay = true;
  bool ignoreFeverMess = false;
};
