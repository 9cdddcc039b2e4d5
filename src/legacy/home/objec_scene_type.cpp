/*
 * Moves one tab sideways, either in a slide or at once.
 */
#include "legacy/home/objec_scene_type.h"

#include "engine/data/describe.h"

DESCRIBE(ObjecSceneType) {
  field("type", &ObjecSceneType::type);
  field("animSwich", &ObjecSceneType::animSwich);
}

void ObjecSceneType::OnChangeScene(MergeSceneType newTab, MergeSceneType lastTab, bool isActive) {
  constexpr float kBesideView = 1300;
  // From a larger type to a smaller one, the new tab slides to 0 and the old one to 1300, so both
  // move right.
  const bool isOnTheLeft = newTab < lastTab;
  SceneObject* const whole = isActive ? &object() : nullptr;
  const float to = isActive ? 0 : isOnTheLeft ? kBesideView : -kBesideView;
  isOnTheLeft ? animSwich->SwichAnimRight(to, whole) : animSwich->SwichAnim(to, whole);
}

void ObjecSceneType::Place(float x) {
  animSwich->PutInView();
  object().SetLocalPosition({x, object().LocalPosition().y, 0});
  animSwich->activeInScene = x == 0;
  if (SceneObject* const drag = animSwich->GetDragObj()) drag->SetActive(x == 0);
}
