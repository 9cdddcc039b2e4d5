#pragma once

#include <vector>

#include "config/holder/home_tab.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "game.h"

// Where a panel is, or goes to.
enum class PosCache : int32_t { LEFT = 0, CENTER = 1, RIGHT = 2, TOP = 3, BOTTOM = 4 };

// Slides a panel between the middle and the sides of the view, one part after the other, the top one first.
// Its parts are its active children and the base items, as far as they lie below the upper marker.
class AnimHorizontal : public Component {
 public:
  PosCache posCacheType = PosCache::CENTER;
  Ref<SceneObject> objActive;  // seen only while the panel is
  Ref<ScrollView> scrollView;
  float duration = 0.25f, delayStep = 0.03f;  // seconds for a part, and from one to the next
  float distanDown = 1500, timeAnim = 0.25f;  // of the way down and up
  // Parts go to the place of a marker across the view. Unset ones are found by their names, "LeftPos" and so
  // on.
  Ref<SceneObject> centerPos, rightPos, leftPos, topPos, bottomPos;
  PosCache swichType = PosCache::RIGHT;  // the side of the toggle
  PosCache posNextType = PosCache::RIGHT;
  std::vector<Ref<SceneObject>> lBaseTrans;
  std::vector<Ref<SceneObject>> baseUpdown;  // what goes down and up
  MergeSceneType tabType = MergeSceneType::NONE;
  bool activeInScene = false;  // it has come to rest in the middle

  void SwitchTo(PosCache posType);
  void SwitchTo() { SwitchTo(GetNext()); }  // to the side, and back
  virtual void init(PosCache defaultPos);   // at once

  void SwitchDown(bool down);
  void SetDefaltPos(bool down);  // the same at once
  void PutUp();                  // at once, wherever a way has led it
  bool IsSliding() const { return slide_.IsRunning() || way_.IsRunning(); }

  void SetActiveTarget(SceneObject& target, SceneObject& tab);
  void SetTarget(SceneObject& target) { objActive = target; }
  void SetRef();
  MergeSceneType GetTabType() const { return tabType; }
  PosCache GetNext();
  float GetPosNext(PosCache next) const;  // in the world

  void OnCreated() override { SetRef(); }

 private:
  float Way(size_t item, bool down);
  void Collect();
  void MoveParts(float seconds);
  void Settle();

  std::vector<Ref<SceneObject>> parts_;  // of the present slide, the top one first
  float from_ = 0, to_ = 0;
  Tween slide_, way_;
  std::vector<float> up_;  // where the base items belong that are down, or on their way; none: all are up
};
