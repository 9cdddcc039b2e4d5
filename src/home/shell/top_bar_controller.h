#pragma once

#include "base/bus/message_bus.h"
#include "game.h"
#include "home/kids/kid_mode_controller.h"
#include "ui/use_currency_with_config.h"
#include "ui/visual_state/visual_state.h"

// Home's top bar: the player with the balances, or the child who plays.
class TopBarController : public Component {
 public:
  // Which of them are seen.
  struct TopBarState {
    bool userProfiler = false, kidModeProfiler = false, name = false, coin = false, diamond = false,
         currency = false, kidMode = false;
  };
  Ref<SceneObject> objSearch;  // the way to discovery, which those have who have tabs
  Ref<SceneObject> DiscoveryRedDot;
  Ref<VisualState> searchState;  // lit while discovery is open
  Ref<SceneObject> objUserProfiler, objKidModeProfiler, objName, objCoin, objDiamond, objCurrency, objKidMode;
  Ref<UseCurrencyWithConfig> useCurrencyWithConfig;
  Ref<KidModeController> kidModeController;

  void RefreshIcon(Message& message);
  void SetState(const TopBarState& state);

  void OpenCoinPopup();
  void OpenDiamondPopup();
  void OpenDiscovery();  // and there the search

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Refresh();
  void OnTabChanged(Message& message);
};
