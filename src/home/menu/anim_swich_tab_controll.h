#pragma once

#include <vector>

#include "config/holder/home_tab.h"
#include "engine/draw/animator.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "game.h"

// Slides the content of an older home screen in and out, one item after the other: sideways to another tab,
// down and up under an overlay.
class AnimSwichTabControll : public Component {
 public:
  Ref<ScrollView> scrollView;                 // none: the parent's
  Ref<SceneObject> objTop, objBot;            // what lies between them is seen
  float duration = 0.25f, delayStep = 0.03f;  // seconds for an item, and from one to the next
  MergeSceneType tabtype = MergeSceneType::NONE;
  Ref<SceneObject> objTest;  // goes along with the social tab
  Ref<SceneObject> dragObj;  // there only while the content is at rest in view
  std::function<void()> finishActiveInScene;
  std::vector<Ref<SceneObject>> lObjAnim;      // what moves in the present slide
  std::vector<Ref<SceneObject>> lObjAnimBase;  // what always does
  bool activeInScene = false;                  // at rest in view
  bool running = false;

  // Into view with 0, else out of it to that place. The second one comes from the left, its last item first.
  void SwichAnim(float xNext, SceneObject* tranParent = nullptr);
  void SwichAnimRight(float xNext, SceneObject* tranParent = nullptr);
  virtual void SwichAnimDown();
  virtual void SwichAnimUP(std::function<void()> callbackChange);
  void OpenSetting() { SwichAnimDown(); }
  void PutInView();  // at once, wherever a slide has left it

  SceneObject* GetDragObj() const { return dragObj.Get(); }
  MergeSceneType GetTabType() const { return tabtype; }

  void OnCreated() override;
  void OnFirstFrame() override;

 protected:
  void CollectBelow();  // those that wait below the view, when nothing is known of them

 private:
  struct Slide {
    bool isUpright = false, entersOrRises = false, isReversed = false;
    float to = 0;  // across; upright it is the way
    std::function<void()> callback;
  };
  void Prepare(const Slide& slide, bool staysActive);
  Routine Begin(Slide slide, SceneObject* tranParent);
  void CollectForSide(const Slide& slide);
  void CollectForWayDown();
  void SortFromTop(size_t first);
  float PlaceAbove(const SceneObject& item) const;
  void Move(const Slide& slide, const std::vector<float>& from, const std::vector<float>& to, float seconds);
  void Finish(const Slide& slide);

  struct Sunk {
    Ref<SceneObject> item;
    float y = 0;  // where it was
  };
  std::vector<Sunk> sunk_;
  RoutineHandle beginning_;
  Tween slide_;
};

class AnimSwichChallenge : public AnimSwichTabControll {
 public:
  Ref<Animator> animator;
  void SwichAnimUP(std::function<void()> callbackChange) override;
  void SwichAnimDown() override;
};

class AnimSwichLeaderBoard : public AnimSwichTabControll {
 public:
  Ref<Animator> animator;
  Ref<SceneObject> leaderBoard;  // its rows stand in it
  void SwichForceAnimUP();       // with a fresh list of what moves
  void SwichAnimUP(std::function<void()> callbackChange) override;
  void SwichAnimDown() override;
};

class AnimSwichLvRanking : public AnimSwichTabControll {
 public:
  void SwichAnimUP(std::function<void()> callbackChange) override;
};

class AnimSwichSetting : public AnimSwichTabControll {
 public:
  Ref<Animator> animator;
  std::vector<Ref<SceneObject>> lDefaultObj;
  void SwichAnimUP(std::function<void()> callbackChange) override;
  void SwichAnimDown() override;
};
