#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "game.h"
#include "ui/touch_cover.h"

// The lights of a theme: a short one where a note is tapped, and one that stays at each note that is held.
class EffectTouchPopularController : public Component {
  DESCRIBED;

 public:
  float AddYNoMulti = 0;  // how far above the touch lights of held notes stand

  void ShowEffectTouch(Vec3 vPos, int tileIndex, bool isLongNote);
  void EndedEffectLong(int index);
  const std::vector<Ref<SceneObject>>& getListMulti() const { return effectMultiNotes; }

  void OnCreated() override { dicLong.assign(effectMultiNotes.size(), kFree); }

 private:
  static constexpr int kFree = -1;
  void SimpleEffect(Vec3 vec);
  void LongEffect(Vec3 wPos, int tileIndex);

  std::vector<Ref<SceneObject>> effectSimpleNotes, effectMultiNotes;
  std::vector<int> dicLong;  // the note of each long one
};

// The light under a finger that holds a note. Its place is on the screen: notes pass below it.
class NoteTouchEffect : public Component {
  DESCRIBED;

 public:
  void OnTouchDown(Vec2 position);
  void OnTouchUp() { animator->SetBool("show", false); }
  NoteTouchEffect& Instantiate() const;
  void OnAnimationShowStart() { spriteRenderer->SetEnabled(true); }
  void OnAnimationHideComplete() { spriteRenderer->SetEnabled(false); }

 private:
  Ref<SpriteRenderer> spriteRenderer;
  Ref<Animator> animator;
};

// Those lights, one for each note that is held.
class NoteTouchEffectManagement {
 public:
  NoteTouchEffectManagement(Camera& camera, NoteTouchEffect& base);

  void OnTouchDown(const SceneObject& note, const TouchCover& touch);
  void OnTouchUp(const SceneObject& note);
  void OnGameReset();  // free ones wait beside the view

 private:
  Ref<Camera> noteCamera;
  Ref<NoteTouchEffect> baseEffectScript;
  std::vector<Ref<NoteTouchEffect>> queEffect;
  std::vector<std::pair<const SceneObject*, Ref<NoteTouchEffect>>> dicEffect;
};
