#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/animator.h"
#include "presentation/hud/reach_point_effect.h"
#include "ui/visual_state/visual_state.h"

// Chooses how a play answers touches, and celebrates its stars and crowns.
class EffectGamePlayController : public Component {
  DESCRIBED;

 public:
  static constexpr int COMBO_EFFECT_MODE_CLASSIC_1 = 0, COMBO_EFFECT_MODE_CLASSIC_2 = 1,
                       COMBO_EFFECT_MODE_NEW = 2;

  void OnEnabled() override;

 private:
  void InitComboEffect();
  void OnChangeStar(Message& message);
  Routine PraiseSong();

  std::vector<Ref<SceneObject>> _comboEffects;  // one for each mode
  Ref<ReachPointEffect> reachPointEffect;
  Ref<Animator> endless;  // tells that an endless run is open now
  Ref<VisualState> stateUnlockEndlessMode;
  int _star = 0;
};
