#pragma once

#include "engine/draw/particles.h"
#include "engine/time/tween.h"
#include "ui/text/text_orv.h"

// Counts up to the best score that the player has in a song.
class PreviousScoreCounter : public Component {
  DESCRIBED;

 public:
  void StartCountingUp(int targetScore);
  void OnFirstFrame() override { Show(0); }
  void OnDisabled() override;

 private:
  void Show(int score);
  Routine CountUp(int targetScore);

  Ref<TextOrv> _mainText, _borderText;  // the same figures, one behind the other
  float _duration = 1;                  // seconds
  float _fps = 30;
};

// A star or crown that the player has in a song. It pops in with a bell of its own.
class PreviousStarItemFX : public Component {
  DESCRIBED;

 public:
  void ActivateAndTween(bool isLastItem);
  void OnFirstFrame() override;

 private:
  Routine PlaySound();

  Ref<Image> _activeImage, _backgroundImage;
  Ref<Sprite> _activeSprite, _backgroundSprite;
  Ref<ParticleSystem> _shockwave;
  float _duration = 0.3f;  // seconds
  float _initialScale = 2;
  Ease _easeType = Ease::OutBack;
  bool _isLastItem = false;
};
