/*
 * Opens the theme choice before the play and swaps the start tile when a theme brings another.
 * Both ways of swapping go through ReplaceStartTile, which hands over the state of the old tile
 * and then destroys it.
 */
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"

// The theme of the play, and those that the player may choose before the first tap.

void GamePlaySceneController::ShowThemeShop() {
  const ThemeShopConfig& config = ConfigManager::Instance()->configsFrb->themeShopConfig;
  if (!themeShop || !config.themeShopEnable || !PlayerDataService::Instance()->isTutorialDone()) return;
  themeShop->object().SetActive(true);
  // Asked before the play begins; once the strip is gone it no longer holds the start back.
  coreGamePlay->mayBegin = [strip = themeShop] { return !strip || strip->MayStart(); };
  if (!config.useTapToStartTile || !themeShop->startTile) return;
  // Read before the swap, because the tile that holds this colour is destroyed there.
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
  const TileSet set = loading->_Cosmetic->GetTileSet();
  if (!ConfigManager::Instance()->configsFrb->themeShopConfig.useTapToStartTile) {
    // A set without a start tile gets a copy of the standing one, so startTile never ends up
    // empty.
    ReplaceStartTile(Instantiate(set.tileStart ? *set.tileStart : *startTile, &object()));
  } else if (set.tileStart && set.tileStart->textStart) {
    startTile->SetTextColor(set.tileStart->textStart->style.colour);
  }
  PlayLoading::TakeTiles(set);
  if (_previousTileSet) ShowTileSetSelection();  // it begins with the theme's own
}
