#pragma once

#include "engine/draw/animator.h"
#include "gameplay/scene/new_tile_cards.h"
#include "onboarding/cards/closable_card.h"
#include "ui/text/text_orv.h"

// The other tutorial of an experiment: a card before the first song and before the first slides, and hands
// that point at the tiles which were missed.
class TutorialImprov : public ClosableCard<ExperimentTutorial> {
 public:
  void ShowTut(int state, std::function<void()> closed) override;
  bool CheckShowHandTut() override;
  void OnCloseClick();
  void OnAudioResume();
  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample() { ShowTut(0, {}); }
  void ShowSampleLong() { ShowTut(1, {}); }

  Ref<Animator> _animator;                 // the card
  Ref<SceneObject> _leftHand, _rightHand;  // on the field
  Ref<SceneObject> _bg, _gotText;
  Ref<TextOrv> _tutText1, _tutText2, _tutRevive;
  float timeForClose = 1.5f;  // seconds
  // How the hands stand beside a tile, on a usual screen, a long phone and a tablet.
  float sizeNormal = 1, xNormal = 0.2f, yNormal = 2.2f;
  float sizeIphoneX = 1, xIphoneX = 0.2f, yIphoneX = 2.2f;
  float sizeIpad = 0.9f, xIpad = 0.2f, yIpad = 2.2f;

 private:
  int _tutState = 0;
};
