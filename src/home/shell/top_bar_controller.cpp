/*
 * Decides what home's top bar shows and where its buttons lead. Refresh works everything out anew
 * from the kid mode test, the player data and the discovery state, so each event that matters
 * simply calls it and no state is kept here. Only the look of the search button follows the tab,
 * through OnTabChanged. The buttons announce messages or open the shop.
 */
#include "home/shell/top_bar_controller.h"

#include "cards/open_shop_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "discovery/search/search_layout.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

DESCRIBE(TopBarController) {
  field("objSearch", &TopBarController::objSearch);
  field("DiscoveryRedDot", &TopBarController::DiscoveryRedDot);
  field("searchState", &TopBarController::searchState);
  field("objUserProfiler", &TopBarController::objUserProfiler);
  field("objKidModeProfiler", &TopBarController::objKidModeProfiler);
  field("objName", &TopBarController::objName);
  field("objCoin", &TopBarController::objCoin);
  field("objDiamond", &TopBarController::objDiamond);
  field("objCurrency", &TopBarController::objCurrency);
  field("objKidMode", &TopBarController::objKidMode);
  field("kidModeController", &TopBarController::kidModeController);
  field("useCurrencyWithConfig", &TopBarController::useCurrencyWithConfig);
  method("OpenCoinPopup", &TopBarController::OpenCoinPopup);
  method("OpenDiamondPopup", &TopBarController::OpenDiamondPopup);
  method("OpenDiscovery", &TopBarController::OpenDiscovery);
}

void TopBarController::OnCreated() {
  // Added at creation, which happens once, whereas OnEnabled may run many times.
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { Refresh(); });
}

void TopBarController::OnEnabled() {
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &TopBarController::RefreshIcon);
  MessageBus::Hear(MessageBusType::UserDataChanged, this, &TopBarController::RefreshIcon);
  MessageBus::Hear(MessageBusType::SongShardNotiEnable, this, &TopBarController::RefreshIcon);
  MessageBus::Hear(MessageBusType::OnChangeSceneType, this, &TopBarController::OnTabChanged);
  // Catches up with what changed before the bar was enabled.
  Refresh();
}

void TopBarController::RefreshIcon(Message&) {
  Refresh();
}

void TopBarController::OnTabChanged(Message& message) {
  const bool isOpen = message.data.Or(MergeSceneType::NONE) == MergeSceneType::DISCOVERY;
  // A message without a tab counts as NONE and gives state 0.
  if (searchState) searchState->SetState(isOpen ? 1 : 0);
}

void TopBarController::Refresh() {
  const ABTestManager& tests = *ABTestManager::Instance();
  const bool isChild = tests.IsInKidMode();
  // Fields not named here stay false, so coin, diamond and currency are hidden at every refresh.
  // kidMode depends on the test alone, not on who is playing: with the test on and a grown-up
  // playing, userProfiler and kidMode are seen.
  SetState({.userProfiler = !isChild,
            .kidModeProfiler = isChild,
            .name = isChild,
            .kidMode = tests.IsABTestKidMode()});
  if (objSearch) objSearch->SetActive(!PlayerDataService::Instance()->IsHideBottomBar());
  if (DiscoveryRedDot) DiscoveryRedDot->SetActive(LayoutDiscovery::AreShardsNew());
  if (kidModeController && tests.IsABTestKidMode()) kidModeController->Refresh();
  if (!useCurrencyWithConfig) return;
  // Comes after SetState, which has just hidden the balances; the other way round it would hide
  // again any of them that are among these targets.
  useCurrencyWithConfig->SetActiveAllTargets(!isChild);
  useCurrencyWithConfig->Refresh();
}

void TopBarController::SetState(const TopBarState& state) {
  const auto show = [](const Ref<SceneObject>& object, bool isSeen) {
    // None of the fields is required, so a layout may leave some out.
    if (object) object->SetActive(isSeen);
  };
  show(objUserProfiler, state.userProfiler);
  show(objKidModeProfiler, state.kidModeProfiler);
  show(objName, state.name);
  show(objCoin, state.coin);
  show(objDiamond, state.diamond);
  show(objCurrency, state.currency);
  show(objKidMode, state.kidMode);
}

void TopBarController::OpenDiscovery() {
  // A press while discovery is open asks for its search; from elsewhere the first press only goes
  // there.
  if (ConfigManager::Instance()->CurrentSceneType() == MergeSceneType::DISCOVERY)
    return MessageBus::Announce(Message(MessageBusType::OnDiscoverySearch));
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::DISCOVERY));
}

void TopBarController::OpenCoinPopup() {
  // The search is logged as finished before the shop opens over it.
  SearchLayout::LogSongSearch(SearchLayout::SearchFinishAction::close_search_bar_or_navigate_away);
  OpenShop(ShopItemType::Coin);
}
void TopBarController::OpenDiamondPopup() {
  SearchLayout::LogSongSearch(SearchLayout::SearchFinishAction::close_search_bar_or_navigate_away);
  OpenShop(ShopItemType::Diamond);
}
