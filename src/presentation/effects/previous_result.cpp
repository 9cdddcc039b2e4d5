/*
 * Shows a player's earlier result: a score that counts up, and stars that change size as they
 * land. StartCountingUp runs a routine that raises the shown number in equal steps, with a
 * counting sound that stops at the end. ActivateAndTween drives a star's scale by a tween, and the
 * first moment it is no larger than its own size sets off the shockwave and the sound.
 */
#include "presentation/effects/previous_result.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"

DESCRIBE(PreviousScoreCounter) {
  field("_mainText", &PreviousScoreCounter::_mainText).Required();
  field("_borderText", &PreviousScoreCounter::_borderText);
  field("_duration", &PreviousScoreCounter::_duration);
  field("_fps", &PreviousScoreCounter::_fps);
}
DESCRIBE(PreviousStarItemFX) {
  field("_activeImage", &PreviousStarItemFX::_activeImage).Required();
  field("_backgroundImage", &PreviousStarItemFX::_backgroundImage).Required();
  field("_activeSprite", &PreviousStarItemFX::_activeSprite);
  field("_backgroundSprite", &PreviousStarItemFX::_backgroundSprite);
  field("_shockwave", &PreviousStarItemFX::_shockwave);
  field("_duration", &PreviousStarItemFX::_duration);
  field("_initialScale", &PreviousStarItemFX::_initialScale);
  field("_easeType", &PreviousStarItemFX::_easeType);
}

namespace {

// One that swings beyond its end does so far more than usual.
float SwingWide(Ease ease, float time) {
  constexpr float kOvershoot = 4;
  const float left = time - 1;
  // The OutBack curve goes from 0 to 1, but first reaches 1 at time 0.2 and peaks at about 1.38
  // near 0.47.
  return ease == Ease::OutBack ? 1 + left * left * ((kOvershoot + 1) * left + kOvershoot) : Apply(ease, time);
}

}  // namespace

// ---- The score

void PreviousScoreCounter::Show(int score) {
  for (const Ref<TextOrv>& text : {_mainText, _borderText}) {
    if (text) text->SetText(std::to_string(score));
  }
}

void PreviousScoreCounter::StartCountingUp(int targetScore) {
  if (targetScore <= 0) return;
  StartRoutine(CountUp(targetScore));
  AudioEffectManager::Instance()->PlayActionPhaseScoreCounter();
}

Routine PreviousScoreCounter::CountUp(int targetScore) {
  // Rounding up keeps the step at 1 or more, without which the loop would not end. A score of 1000
  // at 30 steps in 1 second gives 34, and the thirtieth step is cut from 1020 to 1000.
  const int step = int(std::ceil(float(targetScore) / (_fps * _duration)));
  for (int score = 0; score < targetScore;) {
    score = std::min(score + step, targetScore);
    Show(score);
    co_await Seconds(1 / _fps);
  }
  AudioEffectManager::Instance()->StopActionPhaseScoreCounter();
}

// The song may begin before the end.
void PreviousScoreCounter::OnDisabled() {
  // Covers a count that was cut short before CountUp reached its own stop.
  if (const Ref<AudioEffectManager> sounds = AudioEffectManager::Instance())
    sounds->StopActionPhaseScoreCounter();
}

// ---- Stars and crowns

void PreviousStarItemFX::OnFirstFrame() {
  _activeImage->sprite = _activeSprite;
  _backgroundImage->sprite = _backgroundSprite;
}

void PreviousStarItemFX::ActivateAndTween(bool isLastItem) {
  _isLastItem = isLastItem;
  SceneObject& star = _activeImage->object();
  star.SetActive(true);
  star.SetLocalScale(_initialScale);
  // It lands where it first passes its own size, and springs back from there.
  const auto come = [this, &star, hasLanded = false](float time) mutable {
    star.SetLocalScale(Lerp(_initialScale, 1, SwingWide(_easeType, time)));
    // A scale above 1 is still on its way in; once it is not, the flag lets the rest run a single
    // time.
    if (star.LocalScale().x > 1 || std::exchange(hasLanded, true)) return;
    if (_shockwave) _shockwave->Play();
    StartRoutine(PlaySound());
  };
  // Linear, because SwingWide already applies the easing.
  TweenNumber(star, 0, 1, _duration, come).SetEase(Ease::Linear);
}

Routine PreviousStarItemFX::PlaySound() {
  constexpr float kTime = 0.3f;  // then it makes room for the next
  const int index = object().SiblingIndex();
  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  sounds.PlayActionPhaseStarsCrowns(index);
  // The sound of the last item is not cut off here.
  if (_isLastItem) co_return;
  co_await Seconds(kTime);
  AudioEffectManager::Instance()->StopActionPhaseStarsCrowns(index);
}
