/*
 * Shows a chest closed, shakes it, then swaps in the open picture with light and particles. Open
 * goes through Close twice: first for a known starting pose, then to end the shake and straighten
 * the chest.
 */
#include "rewards/gift_chest.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(GiftChest) {
  field("closed", &GiftChest::closed).Required();
  field("open", &GiftChest::open).Required();
  field("picture", &GiftChest::picture).Required();
  field("light", &GiftChest::light).Required();
  field("burst", &GiftChest::burst).Required();
  field("shakeTime", &GiftChest::shakeTime);
}

void GiftChest::Close(int step) {
  KillTweens(picture->object());
  picture->object().SetLocalRotation(0);
  picture->object().SetLocalScale(1);
  picture->sprite = closed.at(size_t(Step(step)));
  light->SetActive(false);
}

Routine GiftChest::Open(int step, std::function<void()> sound) {
  constexpr int kSwings = 6;
  constexpr float kSwing = 7, kSpring = 1.15f, kSpringTime = 0.2f;
  Close(step);
  SceneObject& chest = picture->object();
  chest.SetLocalRotation(-kSwing);
  // At a shakeTime of 0.5 each of the 6 swings lasts about 0.083 seconds.
  TweenRotation(chest, kSwing, shakeTime / kSwings).SetLoops(kSwings, Loop::BackAndForth);
  co_await Seconds(shakeTime);
  Close(step);
  // Step limits the index by the size of closed, so open needs at least as many pictures, or at()
  // throws.
  picture->sprite = open.at(size_t(Step(step)));
  light->SetActive(true);
  burst->Play();
  chest.SetLocalScale(kSpring);
  TweenScale(chest, 1, kSpringTime);
  if (sound) sound();
}
