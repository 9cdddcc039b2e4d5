/*
 * Plays, clears and hides effects as their objects are shown, and resizes particle systems and
 * trails. Players that last for a set time start the shared HideAfter routine when they are
 * enabled, so it also runs when something other than Play shows the object. The scaling functions
 * multiply the present values and remember no original, so repeated calls add up: twice by 2 makes
 * 4.
 */
#include "ui/effects/effect_players.h"

#include "engine/data/describe.h"
#include "engine/draw/line_renderer.h"

using Orvane::EffectPlayer;
using Orvane::EnableEffectPlayer;
using Orvane::ParticleEffectPlayer;

DESCRIBE(EffectPlayer) {
  method("Play", &EffectPlayer::Play);
  method("Clear", &EffectPlayer::Clear);
}
DESCRIBE(EnableEffectPlayer) {
  base<EffectPlayer>();
  field("_duration", &EnableEffectPlayer::_duration);
}
DESCRIBE(ParticleEffectPlayer) {
  base<EffectPlayer>();
  field("_onPlay", &ParticleEffectPlayer::_onPlay);
}
DESCRIBE(ParticlePlayBox) {
  field("particle", &ParticlePlayBox::particle);
}
DESCRIBE(ParticleScale) {
  method("ScaleTrailRenderers", &ParticleScale::ScaleTrailRenderers);
}
DESCRIBE(AutoPlay) {
  field("particle", &AutoPlay::particle).Required();
}

namespace {

// Hides an object some seconds after it was shown, unless it was shown anew meanwhile.
Routine HideAfter(Ref<SceneObject> shown, float seconds) {
  co_await Seconds(seconds);
  // The object may be gone by the end of the wait.
  if (shown) shown->SetActive(false);
}

// A system and, if asked for, those below it.
std::vector<ParticleSystem*> Systems(ParticleSystem& first, bool withChildren) {
  // Without children the list holds just the given system, so the callers need one loop for both
  // cases.
  return withChildren ? first.object().GetAllInChildren<ParticleSystem>(true) : std::vector{&first};
}

}  // namespace

void EnableEffectPlayer::OnEnabled() {
  // With a duration of 0 or less no routine starts, and the object stays until it is cleared.
  if (_duration > 0) StartRoutine(HideAfter(object(), _duration));
}

void ParticleEffectPlayer::Play() {
  for (const Ref<ParticleSystem>& system : _onPlay) {
    // Empty entries in the list are skipped.
    if (system) system->Play();
  }
}

void ParticleEffectPlayer::Clear() {
  for (const Ref<ParticleSystem>& system : _onPlay) {
    if (system) system->Clear();
  }
}

void ParticlePlayBox::OnCreated() {
  // Looks for a system on its own object only if none was set; if there is none either, enabling
  // does nothing and the object stays shown.
  if (!particle) particle = object().Get<ParticleSystem>();
}

void ParticlePlayBox::OnEnabled() {
  if (!particle) return;
  particle->Play();
  // Hides this component's own object, even if the particle system sits elsewhere. The duration is
  // read once, here, so a later change doesn't move the end.
  StartRoutine(HideAfter(object(), particle->duration));
}

void AutoPlay::OnCreated() {
  // The system may sit on an object that is switched off. That one is switched on once here;
  // afterwards only playing starts and stops.
  if (particle) particle->object().SetActive(true);
}
void AutoPlay::OnEnabled() {
  if (particle) particle->Play();
}
void AutoPlay::OnDisabled() {
  if (particle) particle->Stop();
}

void ParticleScaler::Scale(ParticleSystem& particles, float scale, bool includeChildren, bool shape) {
  for (ParticleSystem* system : Systems(particles, includeChildren)) {
    system->startSize = system->startSize * scale;
    system->startSpeed = system->startSpeed * scale;
    system->gravity *= scale;
    // Without this the particles grow but still come from an area of the old size.
    if (shape) {
      system->radius *= scale;
      system->shapeScale = system->shapeScale * scale;
    }
    SceneObject& object = system->object();
    // The given system keeps its place, as that is where the whole effect stands. Those below move
    // apart with the scale: one at a distance of 3 goes to 6 for a scale of 2.
    if (system != &particles) object.SetLocalPosition(object.LocalPosition() * scale);
  }
}

void ParticleScaler::ScaleByTransform(ParticleSystem& particles, float scale, bool includeChildren) {
  for (ParticleSystem* system : Systems(particles, includeChildren)) {
    system->object().SetLocalScale(system->object().LocalScale() * scale);
    // Gravity is a number of the system, not of its object, so it is multiplied separately.
    system->gravity *= scale;
  }
}

void ParticleScale::ScaleTrailRenderers(float scaleFactor) {
  for (TrailRenderer* trail : object().GetAllInChildren<TrailRenderer>(true)) {
    // Both ends get the same factor, so the taper of the trail keeps its proportions.
    trail->style.startWidth *= scaleFactor;
    trail->style.endWidth *= scaleFactor;
  }
}
