#pragma once

#include "base/bus/question.h"
#include "engine/draw/animator.h"
#include "engine/input/touch.h"
#include "engine/sound/source.h"
#include "engine/ui/graphic.h"

// What the earlier practice asks of the game that it leads into. Today's field answers, until there is
// another.
struct PracticeQuestions {
  Question<bool()> isChartParsed = [] { return true; };
  // How good a touch is: 3 perfect, 2 almost, 1 too far. The distance from the line is in heights of the
  // tile.
  Question<int(float distance)> GetModePerfect;
  Question<void()> OnStartGame;
  PracticeQuestions();
};
PracticeQuestions& AskedByPractice();

// The tile to practise on. It takes one touch, until it is reset.
class noteTutorialJun2 : public Component, public TouchTarget {
 public:
  void OnPressed(const Touch& touch) override;
  void ResetnoteTutorial();

  Event<const Touch&> onClickNote;
  Event<> onReset;
  Ref<Image> sprite;
  Ref<Sprite> pressNoteSimple, onNoteSimple;
  bool isTutorialClickAble = true;
};

// The earlier first lesson: one tile falls over a line until a touch on it is perfect. Then the game begins.
class TutorialJun2 : public Component {
 public:
  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void OnNoteTutorialClick(const Touch& touch);
  void OnNoteTutorialReset();
  void PlayAnimation(int grade);
  void OkStartGame();
  void Otions2() { anim1->SetTrigger("okay"); }
  void OkayFinish();  // the way past the practice is open

  Ref<SceneObject> noteStart, khungnote, lineCenter, letplay, araw, parentPanel;
  Ref<Animator> anim1, anim2, notesimple;  // who guides, what is said, and the tile
  Ref<noteTutorialJun2> noteTutorial;
  std::vector<Ref<AudioClip>> clip;
  Ref<AudioSource> audioSource;
  int good = 0, bad = 0;

 private:
  Routine stepAnim();
  Routine waitForStartGame();
  Routine waitForDisableTutorial();
  bool okdisablenoteTutorial = false;
};

// Lets others start what follows the practice.
class TutorialAb1 : public Component {
 public:
  void ActiveAraw() {
    if (araw) araw->SetActive(true);
  }
  void OnStartGame() {
    if (tutorialScript) tutorialScript->OkStartGame();
  }
  Ref<SceneObject> araw;
  Ref<TutorialJun2> tutorialScript;
};
