/*
 * Lets a player try the tap on one falling tile before the lesson. The tile falls through lane 0
 * in a loop of Setup, Play and Loop. A press goes through Hide to the static hit event and on to
 * OnHit, which has the field judge the height and stores the verdict in hitStatus. ChangeHint
 * later turns that verdict into the figure's next face, and a right one starts the game.
 * SetupTutorial must come first, since it joins the event and places the tile before the fall.
 */
#include "onboarding/lesson/tap_practice.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"
#include "engine/time/tween.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(TileTutorial) {
  field("sprite", &TileTutorial::sprite).Required();
  field("speedMove", &TileTutorial::speedMove);
}

DESCRIBE(TutorialInGameManager) {
  using Practice = TutorialInGameManager;
  field("tapArea", &Practice::tapArea).Required();
  field("tileHuman", &Practice::tileHuman).Required();
  field("anim", &Practice::anim).Required();
  field("stateSprite", &Practice::stateSprite);
  field("stateObj", &Practice::stateObj);
  field("arrow", &Practice::arrow).Required();
  field("au", &Practice::au).Required();
  field("clips", &Practice::clips);
  field("tileTur", &Practice::tileTur).Required();
  method("ChangeHint", &Practice::ChangeHint);
  method("ShowSample", &Practice::ShowSample);
  method("ShowSampleLong", &Practice::ShowSampleLong);
}

// ---- The tile

namespace {
// It falls from well above the field to below it.
constexpr float kAboveField = 7;
// The distance from where SetLane puts the tile to where Play sends it; Hide's speed is wrong if
// one of the three changes alone. With top 5, bottom -5 and a tile 2 high, the way is from 12 to
// -7, so 19.
float WayOfFall(const GamePlayCore& field) {
  return field.top->Position().y + kAboveField - field.bottom->Position().y + field.tileSizeY;
}
}  // namespace

Event<float>& TileTutorial::OnTutorialHit() {
  struct News {
    Event<float> hit;
  };
  return PerRun<News>().hit;
}

void TileTutorial::Setup() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  OrvHelpers::SetSize(sprite.Get(), {field.tileSizeX, field.tileSizeY});
  sprite->SetAlpha(1);
  // Opens the tile for a press again; without this, Hide would ignore every fall after the first
  // tap.
  isHit = false;
  SetLane();
}

void TileTutorial::SetLane() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  object().SetPosition({field.LaneCentre(0), field.top->Position().y + kAboveField});
}

// The fall takes speedMove seconds from wherever the tile stands, so Setup has to come before it
// to give the speed that Hide reckons with.
void TileTutorial::Play() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  TweenPosition(object(), {object().Position().x, field.bottom->Position().y - field.tileSizeY}, speedMove)
      .SetEase(Ease::Linear)
      .OnComplete([this] { Loop(); });
}

void TileTutorial::Loop() {
  // Looked at only when a fall ends: after StopLoop the tile still finishes its way down.
  if (!isloop) return;
  Setup();
  Play();
}

void TileTutorial::Hide() {
  constexpr float kTapped = 0.2f;
  // A second press during the same fall counts for nothing.
  if (std::exchange(isHit, true)) return;
  sprite->SetAlpha(kTapped);
  const GamePlayCore& field = *GamePlayCore::Instance();
  // The press came between two frames, so the tile had fallen further than its position tells.
  // With a step of 0.020 s and a press 0.005 s old, 0.015 s are missing; at 19 units in 2 s that
  // is about 0.14 units. An unknown age gives 0.
  const double step = Time().DeltaTime(), sincePicture = step - PressAge().value_or(step);
  const float fallen = float(sincePicture) * WayOfFall(field) / speedMove;
  OnTutorialHit()(object().Position().y + field.tileSizeY / 2 - fallen);
}

// ---- The practice

void TutorialInGameManager::SetupTutorial() {
  constexpr double kBegins = 0.5;  // seconds
  object().SetActive(true);
  // Removed before it is added, so that a second call doesn't have each tap judged twice.
  TileTutorial::OnTutorialHit().Remove(this, &TutorialInGameManager::OnHit);
  TileTutorial::OnTutorialHit().Add(this, &TutorialInGameManager::OnHit);
  const auto begin = [this] {
    tileTur->Setup();
    SetupTapArea();
    ShowEffectHint();
  };
  CallLater(kBegins, begin, {.owner = this});
}

void TutorialInGameManager::OnDisabled() {
  TileTutorial::OnTutorialHit().Remove(this, &TutorialInGameManager::OnHit);
}

void TutorialInGameManager::SetupTapArea() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  // Half a tile below the line, as Hide adds half a tile to the tile's position: a tile lying
  // right on this area reports the height of the line.
  const Vec3 place{field.LaneCentre(0), field.perfectLine->Position().y - field.tileSizeY / 2};
  OrvHelpers::SetSize(tapArea.Get(), {field.tileSizeX, field.tileSizeY});
  tapArea->object().SetPosition(place);
  tapArea->object().SetActive(true);
  arrow->SetPosition(place + Vec3(field.tileSizeX / 2, field.tileSizeY / 2));
  CallLater(1, [this] { arrow->SetActive(true); }, {.owner = this});
}

void TutorialInGameManager::ShowEffectHint() {
  OnOffObjectState(1);
  anim->SetTrigger("phase1");
  CallLater(1, [this] { tileTur->Play(); }, {.owner = this});
}

void TutorialInGameManager::OnHit(float height) {
  hitStatus = GamePlayCore::Instance()->Judge(height);
  const bool isPerfect = hitStatus == HitPrecision::PERFECT;
  if (isPerfect) {
    tileTur->StopLoop();
    if (IsNewUser())
      Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("FN Tutorial_tap_successfully");
  }
  // The bool is the index: 0 for a plain tap, 1 for a perfect one, so clips needs two entries.
  au->PlayOneShot(clips[isPerfect]);
  anim->SetTrigger("phaseHide");
}

void TutorialInGameManager::ChangeHint() {
  constexpr int kRight = 3;
  const bool isFarOff = hitStatus == HitPrecision::GOOD || hitStatus == HitPrecision::BAD;
  // GOOD and BAD give 1, GREAT gives 2, and whatever is left counts as right and starts the game.
  const int state = isFarOff ? 1 : hitStatus == HitPrecision::GREAT ? 2 : kRight;
  OnOffObjectState(state);
  if (state == kRight) PlayGamePerfectTap();
}

void TutorialInGameManager::OnOffObjectState(int state) {
  // States count from 1: state 2 takes stateSprite[1] and leaves only stateObj[1] on. A state of 0
  // would index out of range.
  tileHuman->sprite = stateSprite[size_t(state - 1)];
  for (size_t i = 0; i < stateObj.size(); ++i) stateObj[i]->SetActive(int(i) + 1 == state);
}

void TutorialInGameManager::PlayGamePerfectTap() {
  constexpr double kJoy = 1.5;  // seconds
  const auto play = [this] {
    if (!object().IsActive()) return;  // it was skipped
    object().SetActive(false);
    GamePlayCore::Instance()->StartGame();
  };
  CallLater(kJoy, play, {.owner = this});
}

void TutorialInGameManager::ShowSample() {
  object().SetActive(true);
  OnOffObjectState(1);
  anim->SetTrigger("phase1");
}
void TutorialInGameManager::ShowSampleLong() {
  OnOffObjectState(3);
}
