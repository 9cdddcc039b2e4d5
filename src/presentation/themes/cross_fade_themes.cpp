/*
 * Answers phases and moods with the same list of effects. A phase lights one more effect, while a
 * mood swaps the background under a copy of the old picture that fades away, and only then cuts
 * the effects down to one. What the phases have lit therefore stays until that fade ends. A
 * trial's end fades the current background in on a renderer of its own and then calls EndTrial.
 */
#include "presentation/themes/cross_fade_themes.h"

#include "engine/data/describe.h"

DESCRIBE(CrossFadeTheme) {
  base<ThemeController>();
  field("_effectsPhase", &CrossFadeTheme::_effectsPhase);
  field("_blurRender", &CrossFadeTheme::_blurRender).Required();
  field("_bgTrial", &CrossFadeTheme::_bgTrial).Required();
}
DESCRIBE(ThemeChina) {
  base<CrossFadeTheme>();
}
DESCRIBE(LetItGoTheme) {
  base<CrossFadeTheme>();
}
DESCRIBE(XmasTheme) {
  base<CrossFadeTheme>();
}
DESCRIBE(ThemeBalladSong) {
  base<CrossFadeTheme>();
}
DESCRIBE(ThemeJapan) {
  base<CrossFadeTheme>();
  field("stateEffectFollowStar", &ThemeJapan::stateEffectFollowStar);
}

void CrossFadeTheme::OnEnabled() {
  _blurRender->SetEnabled(false);
  _bgTrial->SetEnabled(false);
  ThemeController::OnEnabled();
}

void CrossFadeTheme::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (phase && (*phase == 1 || *phase == 2)) ShowEffect(*phase);
}

void CrossFadeTheme::ShowEffect(int id) const {
  if (id >= 0 && size_t(id) < _effectsPhase.size()) _effectsPhase[size_t(id)]->SetActive(true);
}

void CrossFadeTheme::OnlyEffect(int id) const {
  // An id without an effect, such as 3 in a list of three, switches them all off.
  for (size_t i = 0; i < _effectsPhase.size(); ++i) _effectsPhase[i]->SetActive(int(i) == id);
}

void CrossFadeTheme::ChangeBgMainSprite(int mood) {
  // Taken before the base call, which may put the new sprite in its place.
  const Ref<Sprite> before = bgSprite ? bgSprite->sprite : nullptr;
  ThemeController::ChangeBgMainSprite(mood);
  fade_.Kill();
  const auto end = [this, mood] {
    OnlyEffect(mood);
    _blurRender->SetEnabled(false);
  };
  if (!before) return end();
  _blurRender->sprite = before;
  // The last fade left the alpha at 0, so the colour starts afresh.
  _blurRender->colour = {};
  _blurRender->SetEnabled(true);
  fade_ = TweenAlpha(*_blurRender, 0, FADE_DURATION);
  fade_.SetEase(Ease::Linear).OnComplete(end);
}

void CrossFadeTheme::ShowBlurBG(const std::function<void()>& completed) {
  if (bgSprite) _bgTrial->sprite = bgSprite->sprite;
  FadeIn(*_bgTrial, 1).OnComplete([this, completed] { EndTrial(completed); });
}

void ThemeJapan::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  // Without a visual state the effects lag one star: phase 2 lights effect 1, phase 3 effect 2.
  if (!stateEffectFollowStar) {
    if (*phase == 2 || *phase == 3) ShowEffect(*phase - 1);
  } else if (*phase <= 3) {
    stateEffectFollowStar->SetState(*phase);
  }
}
