#include "presentation/themes/decor_themes.h"

#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/routine.h"

DESCRIBE(ThemeBlueSky) {
  base<ThemeController>();
  field("chim", &ThemeBlueSky::chim).Required();
  field("song", &ThemeBlueSky::song).Required();
  field("botbien", &ThemeBlueSky::botbien).Required();
}
DESCRIBE(ThemeValley) {
  base<ThemeController>();
  field("effectLacay", &ThemeValley::effectLacay).Required();
  field("effectChim", &ThemeValley::effectChim).Required();
}
DESCRIBE(ThemeSummer) {
  base<ThemeController>();
  field("chim", &ThemeSummer::chim).Required();
  field("clouds", &ThemeSummer::clouds);
  field("ballAnm", &ThemeSummer::ballAnm);
  field("speed_1_star_clouds", &ThemeSummer::speed_1_star_clouds);
  field("colorClouds", &ThemeSummer::colorClouds);
}
DESCRIBE(ThemeWorldCup) {
  base<ThemeController>();
  field("smoke1", &ThemeWorldCup::smoke1).Required();
  field("smoke2", &ThemeWorldCup::smoke2).Required();
  field("cloud1", &ThemeWorldCup::cloud1).Required();
  field("cloud2", &ThemeWorldCup::cloud2).Required();
  field("goal", &ThemeWorldCup::goal).Required();
  field("goalRend", &ThemeWorldCup::goalRend).Required();
}
DESCRIBE(ThemeIndependenceDay) {
  base<ThemeController>();
  field("fireworks", &ThemeIndependenceDay::fireworks);
  field("planes", &ThemeIndependenceDay::planes).Required();
  field("minRandomFirework", &ThemeIndependenceDay::minRandomFirework);
  field("maxRandomFirework", &ThemeIndependenceDay::maxRandomFirework);
}
DESCRIBE(GlimburrowTheme) {
  base<ThemeController>();
}
DESCRIBE(ThemeFizora) {
  base<ThemeController>();
}
using Orvane::ThemeVlarmik;
DESCRIBE(ThemeVlarmik) {
  base<ThemeNormal>();
}

void ThemeBlueSky::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) chim->SetActive(true);
  if (*phase == 3) {
    song->SetActive(true);
    botbien->SetActive(true);
  }
}

void ThemeValley::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) effectLacay->SetActive(true);
  if (*phase == 3) effectChim->SetActive(true);
}

void ThemeSummer::OnChangeActionPhase(Message& message) {
  constexpr float kLatestCloud = 5;  // seconds before the one ahead has crossed
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) {
    StartRoutine(LoopBall());
    for (const Ref<CloudsMove>& cloud : clouds) {
      cloud->speed = speed_1_star_clouds;
      cloud->randomDelay = speed_1_star_clouds - kLatestCloud;
    }
  }
  if (*phase == 2) chim->SetActive(true);
  if (*phase != 3) return;
  for (const Ref<CloudsMove>& cloud : clouds) cloud->rend->colour = colorClouds;
}

Routine ThemeSummer::LoopBall() {
  while (ballAnm) {
    co_await RealSeconds(Dice().Range(8.0f, 20.0f));
    if (ballAnm) ballAnm->Play();
  }
}

// ---- A stadium: each star is a goal

void ThemeWorldCup::OnEnabled() {
  ThemeController::OnEnabled();
  FadeGoal();
}

void ThemeWorldCup::FadeGoal() const {
  TweenAlpha(*goalRend, 0.1f, 0.1f);
}

void ThemeWorldCup::OnChangeActionPhase(Message& message) {
  constexpr float kGoalTime = 5;
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  goal->Play();
  const auto end = [this] {
    goal->Stop();
    FadeGoal();
  };
  CallLater(kGoalTime, end, {.owner = this, .id = "goal"});
  for (const Ref<SceneObject>& smoke : {smoke1, smoke2}) {
    if (*phase == 2) smoke->SetActive(true);
  }
  for (const Ref<SceneObject>& cloud : {cloud1, cloud2}) {
    if (*phase == 1) cloud->SetActive(true);
  }
}

// ---- Fireworks

void ThemeIndependenceDay::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) StartRoutine(RandomPlayPlanes());
  if (*phase != 2) return;
  for (const Ref<FireworkShow>& show : fireworks) show->ActiveEffect(minRandomFirework, maxRandomFirework);
}

Routine ThemeIndependenceDay::RandomPlayPlanes() {
  while (true) {
    co_await RealSeconds(Dice().Range(5.0f, 14.0f));
    planes->Play();
  }
}
