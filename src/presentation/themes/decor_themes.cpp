/*
 * Builds a theme's picture up as phase messages come in: each handler switches parts on at certain
 * numbers and none of them off. A message whose data holds no int is ignored. Two themes pass the
 * phase on to a sky struct, which decides for itself what the number means. ThemeWorldCup makes
 * its Goal in OnCreated and depends on it in its handler, so creation has to come before the first
 * phase.
 */
#include "presentation/themes/decor_themes.h"

#include "engine/data/describe.h"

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
  // The sky's members are described under plain names beside the theme's own, as if the theme held
  // them itself.
  field("clouds", &ThemeSummer::sky_, &SummerSky::clouds);
  field("ballAnm", &ThemeSummer::sky_, &SummerSky::ballAnm);
  field("speed_1_star_clouds", &ThemeSummer::sky_, &SummerSky::speed_1_star_clouds);
  field("colorClouds", &ThemeSummer::sky_, &SummerSky::colorClouds);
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
  field("fireworks", &ThemeIndependenceDay::sky_, &FestiveSky::fireworks);
  field("planes", &ThemeIndependenceDay::sky_, &FestiveSky::planes).Required();
  field("minRandomFirework", &ThemeIndependenceDay::sky_, &FestiveSky::minRandomFirework);
  field("maxRandomFirework", &ThemeIndependenceDay::sky_, &FestiveSky::maxRandomFirework);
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
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  // The sky gets each phase, and the theme itself as the component that runs its routines.
  sky_.Reach(*phase, *this);
  if (*phase == 2) chim->SetActive(true);
}

void ThemeWorldCup::OnCreated() {
  ThemeController::OnCreated();
  // Goal fades goalRend as soon as it is enabled, so its references are filled in within this
  // callback, not after Add has returned.
  goal_ = object().Add<Goal>([this](Goal& made) {
    made.goal = goal;
    made.goalRend = goalRend;
  });
}

void ThemeWorldCup::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  // Each phase scores, whatever its number, while the clouds wait for 1 and the smoke for 2.
  goal_->Score();
  for (const Ref<SceneObject>& smoke : {smoke1, smoke2}) {
    if (*phase == 2) smoke->SetActive(true);
  }
  for (const Ref<SceneObject>& cloud : {cloud1, cloud2}) {
    if (*phase == 1) cloud->SetActive(true);
  }
}

void ThemeIndependenceDay::OnChangeActionPhase(Message& message) {
  if (const int* const phase = message.data.As<int>()) sky_.Reach(*phase, *this);
}
