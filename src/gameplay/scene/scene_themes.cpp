#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/theme_list.h"

// The theme of the play, and those that the player may choose before the first tap.

// One that nobody knows gives way to the usual one.
void GamePlaySceneController::CheckTheme() {
  const auto& game = Norq::GameConfig::GameConfigManager::Shared();
  const auto& seasonal = game.FeatureConfig->SeasonalUIConfig;
  if (seasonal.IsEnabled() && seasonal.Config()->EnableSeasonalUI) return;
  std::string& theme = GlobalService::Instance()->actionPhaseThemes;
  if (!ThemeList::HasTheme(theme)) theme = game.GameInfo->DefaultTheme();
}

void GamePlaySceneController::ShowThemeShop() {
  const ThemeShopConfig& config = ConfigManager::Instance()->configsFrb->themeShopConfig;
  if (!themeShop || !config.themeShopEnable || !PlayerDataService::Instance()->isTutorialDone()) return;
  themeShop->object().SetActive(true);
  if (!config.useTapToStartTile || !themeShop->startTile) return;
  const Colour colour = startTile->textStart ? startTile->textStart->style.colour : Colour{1, 1, 1, 1};
  ReplaceStartTile(*themeShop->startTile);
  startTile->SetTextColor(colour);
}

void GamePlaySceneController::ReplaceStartTile(TileStart& next) {
  const Ref<TileStart> before = std::exchange(startTile, Ref(next));
  const bool isVisible = before->object().IsActive();
  next.TakeOver(*before);
  next.object().SetActive(isVisible);
  OnStartTileChanged();
  Destroy(before->object());
}

void GamePlaySceneController::ReloadTileSet() {
  const TileSet set = _Cosmetic->GetTileSet();
  if (!ConfigManager::Instance()->configsFrb->themeShopConfig.useTapToStartTile) {
    ReplaceStartTile(Instantiate(set.tileStart ? *set.tileStart : *startTile, &object()));
  } else if (set.tileStart && set.tileStart->textStart) {
    startTile->SetTextColor(set.tileStart->textStart->style.colour);
  }
  coreGamePlay->SetTileTemplates(set.tiles);
  if (set.tileLose) GamePlayLoseLogic::Instance()->SetSpriteLose(Instantiate(*set.tileLose));
}
