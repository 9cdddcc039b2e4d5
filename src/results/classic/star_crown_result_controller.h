#pragma once

#include "results/presentation/result_pieces.h"
#include "ui/text/move_text_box.h"

// A star that flies along a curve to its place, lands with a flash and shimmers.
class CurveMoveAnimation : public Component {
  DESCRIBED;

 public:
  void PlayAnimation(std::function<void()> onComplete = {}, float time = 0);  // 0: its own

  void OnCreated() override;

 private:
  Routine Fly();
  void Reset();

  Ref<SceneObject> controlPoint1, controlPoint2, targetPoint;
  Ref<SceneObject> picture, bigStarEffectStep1, starEffectStep2;
  float totalTime = 1;  // seconds
  int numSegments = 10;

  std::function<void()> OnComplete;
  Vec3 beginPos;
  Vec2 beginScale_;
  RoutineHandle startAnimation;
};

class StarEffectResultController : public Component {
  DESCRIBED;

 public:
  // For 1 to 3 stars, or 4 to 6 for as many crowns.
  void Play(int stars, std::function<void()> onComplete = {});

 private:
  Routine Launch(int stars, std::function<void()> onComplete);

  std::vector<Ref<CurveMoveAnimation>> listStarEffect, listCrownEffect;
  RoutineHandle starAnimation;
};

// The classic presentation of a result, which new players see first.
class StarCrownResultController : public Component {
  DESCRIBED;

 public:
  void UpdateInfo(std::shared_ptr<const RunResult> run);  // all dark and at zero
  bool Active();                                          // begins, unless it has
  // The flight of the stars, for 0 to 6.
  void SetStarCrown(int number);
  void RetryAnimation() { Start(numberStarCrown); }
  void SetHideAnim();  // as long as something lies over them
  void SetAnimScore();
  Event<> onComplete;

 private:
  void Start(int number);
  Routine Show(int number);

  Ref<MoveTextBox> txtSongName, txtArtist;
  std::vector<Ref<SceneObject>> listObjStar, listObjCrown;
  Ref<SceneObject> objStar, objCrown;  // their rows
  Ref<TextOrv> txtScore, txtHighScore;
  Ref<SceneObject> imgBestScore;
  Ref<StarEffectResultController> starEffect;
  Ref<ResultRoom> room;
  std::shared_ptr<const RunResult> run_;
  RoutineHandle showing_;
  int numberStarCrown = 0;
  bool hasBegun_ = false;
};
