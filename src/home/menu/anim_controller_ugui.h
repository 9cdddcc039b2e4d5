#pragma once

#include "home/menu/anim_horizontal.h"

// Keeps the four panels of an older home screen where its tab wants them.
class AnimControllerUGUI : public Component {
 public:
  Event<AnimHorizontal&> OnUpdateAnim;  // a panel came
  Ref<AnimHorizontal> animSonglist, animSocial, animOnline, animSearch;
  MergeSceneType currentType = MergeSceneType::SONGLIST;

  void SetDefault(MergeSceneType type);  // at once
  void SetAnimSearch(AnimHorizontal& anim) { Take(animSearch, anim); }
  void SetAnimSocial(AnimHorizontal& anim) { Take(animSocial, anim); }
  void SetAnimOnline(AnimHorizontal& anim) { Take(animOnline, anim); }
  void SetAnimSong(AnimHorizontal& anim) { Take(animSonglist, anim); }
  void SetAnimSong2(AnimHorizontal& anim);  // which stays where it is

  void OnChangeScene(MergeSceneType type);
  void StartAnim(AnimHorizontal* songlist = nullptr, AnimHorizontal* social = nullptr);
  MergeSceneType CurrentTab() const { return currentType; }

 private:
  void Take(Ref<AnimHorizontal>& place, AnimHorizontal& anim);
  void Place(bool slides);
};

// The settings of a panel that stands above or below the others. It doesn't move.
class AnimVertical : public Component {
 public:
  PosCache posCacheType = PosCache::CENTER;
  Ref<SceneObject> objActive, nextPos;
  float duration = 0.25f, delayStep = 0.03f;
  Ref<SceneObject> centerPos, rightPos, leftPos, topPos, bottomPos;
  PosCache swichType = PosCache::RIGHT, posNextType = PosCache::RIGHT;
  std::vector<Ref<SceneObject>> lBaseTrans;
  void SetDefaultPos() {}
};
