#include "catalogue/catalogue_questions.h"

#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "game.h"

using Norq::GameConfig::GameConfigManager;

namespace {

// Read by the catalogue itself, until somebody holds them for the whole game.
struct ShippedConfig : GameConfigManager {
  ShippedConfig() { Init(); }
};

}  // namespace

CatalogueQuestions::CatalogueQuestions()
    : gameConfig([]() -> GameConfigManager& { return PerRun<ShippedConfig>(); }),
      showNotice([](std::string_view title, std::string_view text) {
        LogWarning(Localization::Get(title) + ": " + Localization::Get(text));
      }),
      showStorageFull([] { LogWarning("The device is full"); }) {}

CatalogueQuestions& AskedByCatalogue() {
  return PerRun<CatalogueQuestions>();
}
