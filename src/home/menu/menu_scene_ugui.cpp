#include "home/menu/menu_scene_ugui.h"

#include "cards/open_shop_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/balances.h"

DESCRIBE(MenuSceneUGUI) {
  base<SSController>();
  field("menuAnimator", &MenuSceneUGUI::menuAnimator);
  field("paneleffect", &MenuSceneUGUI::paneleffect);
  field("smoothScene", &MenuSceneUGUI::smoothScene);
  field("btnSonglistConl", &MenuSceneUGUI::btnSonglistConl);
  field("btnSocialConl", &MenuSceneUGUI::btnSocialConl);
  field("btnOnlineConl", &MenuSceneUGUI::btnOnlineConl);
  field("MenuBarX", &MenuSceneUGUI::MenuBarX);
  field("lbDiamond", &MenuSceneUGUI::lbDiamond).Required();
  field("lbCoin", &MenuSceneUGUI::lbCoin).Required();
  field("useCurrencyWithConfig", &MenuSceneUGUI::useCurrencyWithConfig);
  method("ChangeToMainGame", &MenuSceneUGUI::ChangeToMainGame);
  method("ChangeToMainGameReplay", &MenuSceneUGUI::ChangeToMainGameReplay);
  method("OpenLivePopup", &MenuSceneUGUI::OpenLivePopup);
  method("OpenCoinPopup", &MenuSceneUGUI::OpenCoinPopup);
  method("OpenDiamondPopup", &MenuSceneUGUI::OpenDiamondPopup);
}

namespace {

constexpr float kSongCovered = 0.25f;  // seconds before it opens

}  // namespace

void MenuSceneUGUI::OnEnabled() {
  MainMenu::OnEnabled();
  PlayerBalances().diamonds.Watch(this, [this](int diamonds) { lbDiamond->SetText(std::to_string(diamonds)); });
  PlayerBalances().coins.Watch(this, [this](int coins) { lbCoin->SetText(std::to_string(coins)); });
}

void MenuSceneUGUI::OnFirstFrame() {
  MainMenu::OnFirstFrame();
  readyStart = true;
  RefreshTopBar();
}

void MenuSceneUGUI::OnEnableFS() {
  MainMenu::OnEnableFS();
  Cantrels::SceneManager::Instance()->RegisterMenu(*this);
}

// ---- The next screen

void MenuSceneUGUI::OnSet(const Any& data) {
  readyStart = false;
  MainMenu::OnSet(data);
  const Data* const next = data.As<Data>();
  if (!next) return;
  sceneNext = next->nextScene;
  StartRoutine(OpenNext(next->data));
}

Routine MenuSceneUGUI::OpenNext(Any data) {
  while (!readyStart) co_await EndOfFrame();
  // In this time the song's memory goes.
  co_await Seconds(ConfigManager::Instance()->configsFrb->TIME_WAIT_LOAD_MENU);
  Cantrels::SceneManager::Instance()->OpenSceneNormal(sceneNext, std::move(data));
}

Routine MenuSceneUGUI::EnterSong(Any data) {
  if (smoothScene) smoothScene->SetActive(true);
  co_await Seconds(kSongCovered);
  if (const auto scenes = Cantrels::SceneManager::Instance()) scenes->OpenScene(Scenes::GamePlay, std::move(data));
}

// ---- Its bars

void MenuSceneUGUI::SetMenuState(MainMenuState next) {
  if (next == currentState) return;
  const bool hasBar = next == MainMenuState::ShowTopBar || next == MainMenuState::ShowAll;
  if (paneleffect && hasBar) paneleffect->SetActive(true);
  if (!hasBar && next != MainMenuState::HideAll && next != MainMenuState::HideTopBar) {
    LogInfo("???");
  } else if (menuAnimator) {
    menuAnimator->SetTop(hasBar);
    // Home has the same bar in the same place.
    if (!hasBar && Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::MergeSceneUI_3)
      menuAnimator->top->Place(false);
    if (next != MainMenuState::HideTopBar) menuAnimator->SetBot(next == MainMenuState::ShowAll);
  }
  currentState = next;
  RefreshTopBar();
}

void MenuSceneUGUI::RefreshTopBar() {
  // Who is shown more songs after one needs the room.
  if (ConfigManager::Instance()->SongSuggestionOption().isInAbtest &&
      Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI)
    SetMenuState(MainMenuState::HideTopBar);
  if (!useCurrencyWithConfig) return;
  useCurrencyWithConfig->SetActiveAllTargets(!ABTestManager::Instance()->IsInKidMode());
  useCurrencyWithConfig->Refresh();
}

void MenuSceneUGUI::SetMenuBtn(MergeSceneType type) {
  if (MenuBarX && MenuBarX->IsNotchScreen) return MenuBarX->SetTab(type);
  for (const auto* button : {&btnOnlineConl, &btnSocialConl, &btnSonglistConl}) {
    if (*button && (*button)->type == type) (*button)->SetActive();
  }
}
void MenuSceneUGUI::SwitchTab(bool isSonglist) {
  SwitchTab(isSonglist ? MergeSceneType::SONGLIST : MergeSceneType::SOCIAL);
}
void MenuSceneUGUI::SwitchTab(MergeSceneType type) {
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
