/*
 * Opens the shop popup, either with a bare item type or with a notice of what is missing.
 */
#include "cards/open_shop_data.h"

#include "config/text/localization.h"
#include "navigation/scene_manager.h"

void OpenShop(ShopItemType type) {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, type);
}

void OpenShopForMore(ShopItemType missing) {
  // Any type but Coin, Lives for one, gets the notice about diamonds.
  const bool isCoin = missing == ShopItemType::Coin;
  const char* const key =
      isCoin ? OpenShopData::LOCALIZE_NotEnoughCoin : OpenShopData::LOCALIZE_NotEnoughDiamond;
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup,
                                                OpenShopData::Create(missing, Localization::Get(key)));
}
