/*
 * Drives one look, which may be a renderer, an animator, particles or a scene object, between a
 * state at rest and a state after a hit. Setup brings back the state at rest and can hang the look
 * under the camera; Hit switches it over and can move it to the place of the hit. Carrier, Setup
 * and Hit test the four in the same order, and must go on doing so, or one would move an object
 * that another doesn't switch.
 */
#include "gameplay/tiles/short/object_effect_tile.h"

#include "engine/data/describe.h"

using namespace engine;

DESCRIBE(ObjectEffectTile) {
  field("spriteRenderer", &ObjectEffectTile::spriteRenderer);
  field("animator", &ObjectEffectTile::animator);
  field("animationStateName", &ObjectEffectTile::animationStateName);
  field("particle", &ObjectEffectTile::particle);
  field("sceneObject", &ObjectEffectTile::sceneObject);
  field("defaultState", &ObjectEffectTile::defaultState);
  field("hitState", &ObjectEffectTile::hitState);
  field("isChildOfCamera", &ObjectEffectTile::isChildOfCamera);
  field("shouldSetPositionWhenHit", &ObjectEffectTile::shouldSetPositionWhenHit);
  field("changeAlpha", &ObjectEffectTile::changeAlpha);
  field("alpha", &ObjectEffectTile::alpha);
}

// The object that is moved or given a new parent. It is null when none of the four is set, so
// callers check it.
SceneObject* ObjectEffectTile::Carrier() const {
  if (spriteRenderer) return &spriteRenderer->object();
  if (animator) return &animator->object();
  if (particle) return &particle->object();
  return sceneObject.Get();
}

void ObjectEffectTile::Setup(SceneObject* camera) {
  if (spriteRenderer) {
    spriteRenderer->SetEnabled(defaultState);
    // Takes back the alpha that an earlier Hit may have left.
    if (changeAlpha) spriteRenderer->SetAlpha(1);
  } else if (animator) {
    animator->SetEnabled(defaultState);
  } else if (particle) {
    // Particles have no use for defaultState and hitState: they stop here and play on a hit.
    particle->Stop();
  } else if (sceneObject) {
    sceneObject->SetActive(defaultState);
  }
  SceneObject* const carrier = Carrier();
  // Under the camera the look no longer moves with its tile. The parent is compared first, so that
  // a repeated Setup doesn't attach it again.
  if (isChildOfCamera && carrier && camera && carrier->parent() != camera) carrier->SetParent(camera);
}

void ObjectEffectTile::Hit(Vec3 place) {
  if (spriteRenderer) {
    spriteRenderer->SetEnabled(hitState);
    // This shows only if hitState leaves the renderer enabled.
    if (changeAlpha) spriteRenderer->SetAlpha(alpha);
  } else if (animator) {
    animator->SetEnabled(hitState);
    if (!animationStateName.empty()) animator->Play(animationStateName);
  } else if (particle) {
    particle->Play();
  } else if (sceneObject) {
    sceneObject->SetActive(hitState);
  }
  if (shouldSetPositionWhenHit && Carrier()) Carrier()->SetPosition(place);
}
