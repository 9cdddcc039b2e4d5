/*
 * Plays and clears particle effects, and lets an effect clear itself some time after it is
 * enabled.
 */
#include "core/ui/effect_player.h"

#include "engine/data/describe.h"

DESCRIBE(Orvane::EffectPlayer) {}
DESCRIBE(Orvane::EnableEffectPlayer) {
  base<Orvane::EffectPlayer>();
  field("duration", &Orvane::EnableEffectPlayer::_duration);
}
DESCRIBE(Orvane::ParticleEffectPlayer) {
  base<Orvane::EffectPlayer>();
  field("onPlay", &Orvane::ParticleEffectPlayer::_onPlay);
}

namespace Orvane {

void EnableEffectPlayer::OnEnabled() {
  // With no positive duration no clearing is planned, and the effect stays until somebody clears
  // it.
  if (_duration <= 0) return;
  CallLater(
      _duration, [this] { Clear(); }, {.owner = this, .gameTime = true});
}

void ParticleEffectPlayer::Play() {
  for (const Ref<ParticleSystem>& particles : _onPlay) {
    // An entry of the list may be empty; it is passed over and the others still play.
    if (particles) particles->Play();
  }
}
void ParticleEffectPlayer::Clear() {
  for (const Ref<ParticleSystem>& particles : _onPlay) {
    if (particles) particles->Clear();
  }
}

}  // namespace Orvane
