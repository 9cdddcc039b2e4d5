/*
 * Plays the light that a played tile leaves and reports through OnComplete when it is over. SetUp
 * makes a renderer look like the tile, PlayEffect resets the clock, and OnLateFrame pushes the two
 * light values into the material until the time is up. The material is made in OnCreated, so that
 * has to run before SetUp writes to it. The mood change effect has no clock and waits in a
 * routine.
 */
#include "presentation/effects/game_play_tap_effect.h"

#include "engine/data/describe.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(CopiedTileEffect) {
  field("_spriteRenderer", &CopiedTileEffect::_spriteRenderer).Required();
  field("_whiteIntensity", &CopiedTileEffect::_whiteIntensity);
  field("_overallAlpha", &CopiedTileEffect::_overallAlpha);
}
DESCRIBE(SimpleTapEffect) {
  base<CopiedTileEffect>();
}
DESCRIBE(SimpleFlickEffect) {
  base<CopiedTileEffect>();
  field("_skeletonAnimation", &SimpleFlickEffect::_skeletonAnimation).Required();
}
DESCRIBE(MoodChangeTapEffect) {}

void CopiedTileEffect::OnCreated() {
  _material = Material::Make(Shader::Flash);
  if (_spriteRenderer) _spriteRenderer->material = _material;
}

void CopiedTileEffect::SetUp(const SpriteRenderer& tile) {
  if (!_spriteRenderer) return;
  SpriteRendereExtensions::CopyProperties(*_spriteRenderer, tile);
  ++_spriteRenderer->sortingOrder;
  _spriteRenderer->SetAlpha(1);  // a played tile has faded already
  _whiteIntensity = _overallAlpha = 1;
  Write();
}

void CopiedTileEffect::PlayEffect(float duration) {
  elapsed_ = 0;
  duration_ = duration;
  isPlaying_ = isNew_ = true;
  // A clip of length 0.6 with a duration of 0.3 runs at speed 2, so both end together.
  if (Animator* const light = object().Get<Animator>(); light && duration > 0)
    light->speed = light->Length() / duration;
  // A negative duration ends the effect within this call; zero still lasts until a later frame.
  if (duration >= 0) return;
  isPlaying_ = false;
  OnComplete(*this);
}

void CopiedTileEffect::Write() {
  _material->SetFloat("_WhiteIntensity", _whiteIntensity);
  _material->SetFloat("_OverallAlpha", _overallAlpha);
}

// The frame of the press shows the full light.
void CopiedTileEffect::OnLateFrame() {
  if (!isPlaying_ || std::exchange(isNew_, false)) return;
  elapsed_ += Time().DeltaTime();
  Write();
  if (elapsed_ <= duration_) return;
  isPlaying_ = false;
  OnComplete(*this);
}

void SimpleFlickEffect::PlayEffect(float duration) {
  // The arrow goes first, because the base call may already complete the effect.
  if (_skeletonAnimation) _skeletonAnimation->Play(TileFlick::ToAnimationName(_direction));
  CopiedTileEffect::PlayEffect(duration);
}

void MoodChangeTapEffect::PlayEffect(float duration) {
  StartRoutine(WaitForEnd(duration));
}

Routine MoodChangeTapEffect::WaitForEnd(float duration) {
  co_await Seconds(duration);
  OnComplete(*this);
}
