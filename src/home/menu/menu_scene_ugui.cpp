/*
 * Runs the menu's top and bottom bars, its balance labels and its tab buttons. SetMenuState moves
 * the bars, stores the state and then calls RefreshTopBar, which may itself ask for HideTopBar on
 * the result screen. Tabs have two ways in: SetMenuBtn only lights one, through MenuBarX on a
 * notched screen, while SwitchTab goes through the button's OnClick. The popup methods each open
 * the shop at one kind of item.
 */
#include "home/menu/menu_scene_ugui.h"

#include "cards/open_shop_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/balances.h"

DESCRIBE(MenuSceneUGUI) {
  base<MainMenu>();
  field("menuAnimator", &MenuSceneUGUI::menuAnimator);
  field("paneleffect", &MenuSceneUGUI::paneleffect);
  field("btnSonglistConl", &MenuSceneUGUI::btnSonglistConl);
  field("btnSocialConl", &MenuSceneUGUI::btnSocialConl);
  field("btnOnlineConl", &MenuSceneUGUI::btnOnlineConl);
  field("btnSearchConl", &MenuSceneUGUI::btnSearchConl);
  field("MenuBarX", &MenuSceneUGUI::MenuBarX);
  // The callbacks in OnEnabled write to both labels without a null check, so neither can be left
  // out.
  field("lbDiamond", &MenuSceneUGUI::lbDiamond).Required();
  field("lbCoin", &MenuSceneUGUI::lbCoin).Required();
  field("useCurrencyWithConfig", &MenuSceneUGUI::useCurrencyWithConfig);
  method("OpenLivePopup", &MenuSceneUGUI::OpenLivePopup);
  method("OpenCoinPopup", &MenuSceneUGUI::OpenCoinPopup);
  method("OpenDiamondPopup", &MenuSceneUGUI::OpenDiamondPopup);
}

void MenuSceneUGUI::OnEnabled() {
  MainMenu::OnEnabled();
  PlayerBalances().diamonds.Watch(this,
                                  [this](int diamonds) { lbDiamond->SetText(std::to_string(diamonds)); });
  PlayerBalances().coins.Watch(this, [this](int coins) { lbCoin->SetText(std::to_string(coins)); });
}

void MenuSceneUGUI::OnFirstFrame() {
  MainMenu::OnFirstFrame();
  RefreshTopBar();
}

// ---- Its bars

void MenuSceneUGUI::SetMenuState(MainMenuState next) {
  // This also ends the recursion with RefreshTopBar, which calls back with HideTopBar: the second
  // time round that is already the current state.
  if (next == currentState) return;
  const bool hasBar = next == MainMenuState::ShowTopBar || next == MainMenuState::ShowAll;
  if (paneleffect && hasBar) paneleffect->SetActive(true);
  // A state outside the four known ones, such as None, moves no bar, but it is still stored below.
  if (!hasBar && next != MainMenuState::HideAll && next != MainMenuState::HideTopBar) {
    LogInfo("???");
  } else if (menuAnimator) {
    menuAnimator->SetTop(hasBar);
    // Home has the same bar in the same place.
    if (!hasBar && Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::MergeSceneUI_3)
      menuAnimator->top->Place(false);
    // HideTopBar leaves the bottom bar as it was. Of the other three, ShowAll raises it, and
    // ShowTopBar and HideAll lower it.
    if (next != MainMenuState::HideTopBar) menuAnimator->SetBot(next == MainMenuState::ShowAll);
  }
  // The state must be stored before the refresh. On the result screen with song suggestions,
  // ShowAll raises both bars, and the refresh then asks for HideTopBar; stored any later, ShowAll
  // would overwrite that answer.
  currentState = next;
  RefreshTopBar();
}

void MenuSceneUGUI::RefreshTopBar() {
  // Who is shown more songs after one needs the room.
  if (ConfigManager::Instance()->SongSuggestionOption().isInAbtest &&
      Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI)
    SetMenuState(MainMenuState::HideTopBar);
  if (!useCurrencyWithConfig) return;
  // In kid mode the targets are switched off, before the refresh runs.
  useCurrencyWithConfig->SetActiveAllTargets(!ABTestManager::Instance()->IsInKidMode());
  useCurrencyWithConfig->Refresh();
}

void MenuSceneUGUI::SetMenuBtn(MergeSceneType type) {
  // On a notched screen the plain buttons aren't touched at all, and MenuBarX ignores a type that
  // it has no tab for.
  if (MenuBarX && MenuBarX->IsNotchScreen) return MenuBarX->SetTab(type);
  for (const auto* button : {&btnOnlineConl, &btnSocialConl, &btnSonglistConl, &btnSearchConl}) {
    if (*button && (*button)->type == type) (*button)->SetActive();
  }
}
void MenuSceneUGUI::SwitchTab(bool isSonglist) {
  SwitchTab(isSonglist ? MergeSceneType::SONGLIST : MergeSceneType::SOCIAL);
}
void MenuSceneUGUI::SwitchTab(MergeSceneType type) {
  // Whatever is neither ONLINE nor SOCIAL falls to the song list, SEARCH and NONE included.
  const Ref<MenuBtnControll>& button = type == MergeSceneType::ONLINE   ? btnOnlineConl
                                       : type == MergeSceneType::SOCIAL ? btnSocialConl
                                                                        : btnSonglistConl;
  if (button) button->OnClick();
}

void MenuSceneUGUI::OpenLivePopup() {
  OpenShop(ShopItemType::Lives);
}
void MenuSceneUGUI::OpenCoinPopup() {
  OpenShop(ShopItemType::Coin);
}
void MenuSceneUGUI::OpenDiamondPopup() {
  OpenShop(ShopItemType::Diamond);
}
