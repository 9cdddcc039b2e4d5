/*
 * Hides the listed scene objects when an experiment or the remote default config takes currencies
 * away, and never shows them again by itself.
 */
#include "ui/use_currency_with_config.h"

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"

DESCRIBE(UseCurrencyWithConfig) {
  field("refreshOnStart", &UseCurrencyWithConfig::refreshOnStart);
  field("targets", &UseCurrencyWithConfig::targets);
}

bool UseCurrencyWithConfig::IsRemoveCurrency() {
  // An option of 0 or more decides alone; the remote flag is read only when it is negative.
  return AbtestController::Instance()->GetOptionAb(ABName::AB_REMOVE_ALL_CURRENCY) >= 0 ||
         ConfigManager::Instance()->configsFrb->defaultConfig.removeAllCurrency;
}

void UseCurrencyWithConfig::Refresh() {
  if (IsRemoveCurrency()) SetActiveAllTargets(false);
}

void UseCurrencyWithConfig::SetActiveAllTargets(bool isShown) {
  for (const Ref<SceneObject>& target : targets) {
    if (target) target->SetActive(isShown);
  }
}
