/*
 * Switches the older shop between songs and items, and shows one of two groups by experiment.
 */
#include "legacy/home/shop/shop_tab_controller.h"

#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"

DESCRIBE(ShopTabController) {
  base<ObjecSceneType>();
  field("tabSongsObj", &ShopTabController::tabSongsObj).Required();
  field("tabItemsObj", &ShopTabController::tabItemsObj).Required();
  field("songsTab", &ShopTabController::songsTab).Required();
  method("TabSong", &ShopTabController::TabSong);
  method("TabItems", &ShopTabController::TabItems);
}
DESCRIBE(HandleShopShowHideController) {
  field("groupCurrent", &HandleShopShowHideController::groupCurrent).Required();
  field("groupShop", &HandleShopShowHideController::groupShop).Required();
}

void ShopTabController::OnSet(const Any& page) {
  songsTab->SetSilently(true);
  SwitchTab(page.Or(0));
}

void ShopTabController::SwitchTab(int page) {
  // currTab starts at -1, so the first call with page 0 gets through and sets both pages;
  // repeating a page does nothing.
  if (page == currTab) return;
  currTab = page;
  tabSongsObj->SetActive(page == 0);
  // Any page but 0 means the items.
  tabItemsObj->SetActive(page != 0);
}

void HandleShopShowHideController::OnFirstFrame() {
  // Option 0 keeps groupCurrent; other values show groupShop.
  const bool isTested = ABTestManager::Instance()->OptionABShop() != 0;
  groupCurrent->SetActive(!isTested);
  groupShop->SetActive(isTested);
}
