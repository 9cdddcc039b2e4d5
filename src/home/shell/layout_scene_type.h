#pragma once

#include "home/menu/anim_horizontal.h"
#include "ui/prefab_loader.h"

// Stands on the root of a tab's content, whose direct children slide in and out.
class ObjectSceneRoot : public Component {
 public:
  MergeSceneType mySceneType = MergeSceneType::NONE;
  Ref<AnimHorizontal> myAnimHorizontal;
};

// Where the contents of tabs stand, and where they slide to.
struct TabAnchors {
  Ref<SceneObject> center, top, bot, left, right;
};

// The place of one tab. What stands in it is built when the player first comes.
class LayoutSceneType : public Component {
 public:
  MergeSceneType mySceneType = MergeSceneType::NONE;
  int MyOrder = 0;                     // among the tabs, from the left
  Ref<AnimHorizontal> animScrollview;  // none until the content is built
  Ref<SceneObject> noContent;          // a pattern, shown in place of a content that can't be loaded
  bool isInit = false;                 // the content is built

  // Calls back once it is built, in this call if it was. A content that can't be loaded counts as built.
  void BuildContent(std::function<void()> OnLoadFinish);
  void ChangeAnimScrollview(AnimHorizontal& newAnim) { animScrollview = newAnim; }

  // Puts it in the middle if that is its order, else at the side on which it lies.
  void InitAnimStatus(int currentOrder, const TabAnchors& anchors);
  void StartAnim(int currentOrder);  // slides there

 private:
  friend class MissingTab;
  PosCache PlaceFor(int currentOrder) const;
  void TakeContent(SceneObject* content);
  void LoadAgain();

  TabAnchors anchors_;
  Ref<SceneObject> missing_;
};

// Says that a tab's content didn't load, and tries again.
class MissingTab : public Component {
 public:
  void Retry();
};
