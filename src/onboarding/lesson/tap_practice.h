#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/sound/source.h"
#include "engine/ui/graphic.h"
#include "gameplay/field/game_play_core.h"

// Falls through the first lane, again and again, to be tapped.
class TileTutorial : public Component, public TouchTarget {
 public:
  static Event<float>& OnTutorialHit();  // how high its middle was

  void Setup();  // above the field again
  void SetLane();
  void Play();
  void StopLoop() { isloop = false; }
  void Hide();
  void OnPressed(const Touch&) override { Hide(); }

  Ref<SpriteRenderer> sprite;
  float speedMove = 2;  // seconds of a fall

 private:
  void Loop();

  bool isHit = false, isloop = true;
};

// Before the lesson of a player who has asked for it: one tile to try the tap on. A figure tells how it was,
// and the first PERFECT starts the lesson.
class TutorialInGameManager : public Component {
 public:
  void SetupTutorial();
  void OnHit(float height);
  void ChangeHint();  // the figure has gone, and comes back with another face
  void OnOffObjectState(int state);
  void PlayGamePerfectTap();
  void SetupTapArea();
  void ShowEffectHint();
  void OnDisabled() override;

  void ShowSample();
  void ShowSampleLong();

  Ref<SpriteRenderer> tapArea;
  Ref<Image> tileHuman;
  Ref<Animator> anim;
  std::vector<Ref<Sprite>> stateSprite;    // by how good the last tap was: not yet, nearly, right
  std::vector<Ref<SceneObject>> stateObj;  // what it says
  Ref<SceneObject> arrow;
  Ref<AudioSource> au;
  std::vector<Ref<AudioClip>> clips;  // a tap, a perfect one
  Ref<TileTutorial> tileTur;
  HitPrecision hitStatus = HitPrecision::BAD;
};
