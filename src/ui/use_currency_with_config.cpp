#include "ui/use_currency_with_config.h"

#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"

DESCRIBE(UseCurrencyWithConfig) {
  field("objs", &UseCurrencyWithConfig::objs);
}

bool UseCurrencyWithConfig::IsRemoveCurrency() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_REMOVE_ALL_CURRENCY) >= 0 ||
         ConfigManager::Instance()->configsFrb->defaultConfig.removeAllCurrency;
}

void UseCurrencyWithConfig::Refresh() {
  const bool hasNone = IsRemoveCurrency() || ABTestManager::Instance()->IsInKidMode();
  for (const Ref<SceneObject>& object : objs) {
    if (object) object->SetActive(!hasNone);
  }
}
