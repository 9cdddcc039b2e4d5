#pragma once

#include "game.h"

// Points a player at one button of home's bottom bar.
class OnboardingAction {
 public:
  virtual ~OnboardingAction() = default;
  virtual void Execute(const Ref<SceneObject>& rect) const = 0;
};

class OnboardingCosmeticShopBottom : public OnboardingAction {
 public:
  void Execute(const Ref<SceneObject>& rect) const override;
};
class OnboardingMissionBottom : public OnboardingAction {
 public:
  void Execute(const Ref<SceneObject>& rect) const override;
};
class OnboardingBattleBottom : public OnboardingAction {
 public:
  void Execute(const Ref<SceneObject>& rect) const override;
};
// The last one: after it the bar needs no more words.
class OnboardingDiscoverBottom : public OnboardingAction {
 public:
  void Execute(const Ref<SceneObject>& rect) const override;
};
