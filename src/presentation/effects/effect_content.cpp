/*
 * Shows and hides the pieces of feedback that need more than a switch: the streak's animation and
 * the number at the field's edge.
 */
#include "presentation/effects/effect_content.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

using namespace Orvane::EffectContents;

DESCRIBE(EffectContent) {}
DESCRIBE(EffectNormal) {
  base<EffectContent>();
}
DESCRIBE(ActiveEffect) {
  base<EffectNormal>();
}
DESCRIBE(ParticleEffect) {
  base<EffectContent>();
  field("_particleSystem", &ParticleEffect::_particleSystem).Required();
}
DESCRIBE(EffectPerfect) {
  base<EffectContent>();
  field("anm", &EffectPerfect::anm);
  field("perShow", &EffectPerfect::perShow);
}
DESCRIBE(EffectGreat) {
  base<EffectPerfect>();
}
DESCRIBE(EffectFever) {
  base<EffectPerfect>();
}
DESCRIBE(EffectCoin) {
  base<EffectContent>();
  field("phase_1", &EffectCoin::phase_1);
  field("mainRendr", &EffectCoin::mainRendr);
  field("anm", &EffectCoin::anm);
  field("addSprite", &EffectCoin::addSprite);
  field("posXWithRatio", &EffectCoin::posXWithRatio);
}

void EffectPerfect::OnShowEffect(int data) {
  if (perShow) perShow->ShowPerfect(data);
  object().SetActive(true);
  // A running animation is left to run, so quick touches do not restart it; EffectFever stops it
  // first to get the opposite.
  if (anm && !anm->IsPlaying()) anm->Play();
}

void EffectPerfect::OnHideEffect() {
  if (anm) anm->Stop();
  EffectContent::OnHideEffect();
}

void EffectCoin::OnShowEffect(int data) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!isSetup && field) {
    // Placed once, at the first call that finds a field, even if that call brings no number to
    // draw.
    OrvHelpers::SetX(object(), field->right->Position().x - posXWithRatio);
    isSetup = true;
  }
  if (data <= 0 || data > 999) return;
  // Peels off digits from the units up. With four renderers, 45 draws 5, 4, the sign and an empty
  // picture; with three, 250 fills them all and gets no sign.
  for (const Ref<SpriteRenderer>& digit : mainRendr) {
    const bool isSign = data == 0;
    if (digit) digit->sprite = data > 0 ? phase_1.at(size_t(data % 10)) : isSign ? addSprite : Ref<Sprite>();
    data = data > 0 ? data / 10 : -1;
  }
  if (anm) anm->Play();
}
