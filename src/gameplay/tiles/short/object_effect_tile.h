#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"

// A look that a tile shows when it is hit. It is the first of the four that is set.
struct ObjectEffectTile {
  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::Animator> animator;
  std::string animationStateName;
  engine::Ref<engine::ParticleSystem> particle;
  engine::Ref<engine::SceneObject> sceneObject;
  bool defaultState = true;  // shown from the start
  bool hitState = false;     // shown after the hit
  bool isChildOfCamera = false;
  bool shouldSetPositionWhenHit = false;
  bool changeAlpha = false;
  float alpha = 0;  // after the hit

  void Setup(engine::SceneObject* camera);
  void Hit(engine::Vec3 place);

 private:
  engine::SceneObject* Carrier() const;
};
