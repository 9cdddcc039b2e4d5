/*
 * Opens the shop popup for the given type, without a reason to show.
 */
#include "shop/open_shop_data.h"

#include "navigation/scene_manager.h"

void OpenShop(ShopItemType type) {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, OpenShopData{type, ""});
}
