#pragma once

#include "cards/open_shop_data.h"
#include "engine/ui/canvas.h"
#include "navigation/view_stack/sv_view.h"
#include "rewards/reward_flight.h"
#include "shop/tab_scroll.h"
#include "ui/use_currency_with_config.h"

// The shop: what the player has, why it opened, and a page for each kind of thing. Opened with an
// OpenShopData or a ShopItemType it begins at the first page; opened with nothing it stays where it was.
class ShopPopup : public SVView {
 public:
  static constexpr const char *LOCALIZE_NotEnoughDiamond = OpenShopData::LOCALIZE_NotEnoughDiamond,
                              *LOCALIZE_NotEnoughCoin = OpenShopData::LOCALIZE_NotEnoughCoin;
  // Seconds.
  static constexpr float TimeDelayBetween2Tab = 0.1f, TimeTweenShow = 0.5f, TimeDelayFadeOut = 5,
                         TimeFadeOut = 0.5f;

  Ref<TextOrv> txtNotEnough, txtCoin, txtRuby;
  Ref<RewardFlight> flight;  // to the counters
  Ref<CanvasGroup> notice;
  Ref<SceneObject> coinSign, diamondSign;  // of the notice
  Ref<UiRect> below;                       // makes room for the notice
  Ref<Image> imgScroll;                    // tells that more lies below
  std::vector<Ref<TabScrollBase>> tabs;    // in the order of their types
  std::vector<Ref<ButtonTabShop>> tabButtons;
  Ref<UseCurrencyWithConfig> useCurrencyWithConfig;

  static ShopPopup* Instance();  // while it is open

  TabShopType CurTabShopType() const { return curDisplayTab; }
  float CachePosScrollTabDisplay = 1;  // where the page that is shown is to scroll to; -1 once it is there
  void setShowTab(TabShopType typeWillDisplay, bool isForce);
  void showTabPackages() { setShowTab(TabShopType::Packages, false); }
  void showTabCurrentcies() { setShowTab(TabShopType::Currencies, false); }
  void showTabItems() { setShowTab(TabShopType::Items, false); }
  void showTabOffer() { setShowTab(TabShopType::Offer, false); }
  void showNotify(const std::string& notify, ShopItemType type = ShopItemType::Diamond);
  void setShow(bool isShow);  // the scroll hint
  // The coins that come next fly from there, and are counted when they land.
  void FlyCoins(const SceneObject& from, int amount) { coinsLandIn_ = flight->Fly(from, amount, 0); }

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnAfterHide() override;
  void ShowSample();
  void ShowSamplePoor();
  void ShowSampleCoins();
  void ShowSampleSongs();
  void ShowSampleToday();

 private:
  TabScrollBase& Page(TabShopType type) const { return *tabs[size_t(type) - 1]; }
  void SettlePages();
  void MarkButtons();
  void Count(int balance, TextOrv& label, int& shown, Tween& tween, float delay = 0);
  Routine MoveIn(TabShopType type, bool isLeft);
  void MakeRoom(bool isNeeded);

  TabShopType curDisplayTab = TabShopType::Packages;
  RoutineHandle delayMove;
  bool isTween = false;  // whether a change of a balance counts on
  int shownCoins_ = 0, shownDiamonds_ = 0;
  float coinsLandIn_ = 0;  // seconds
  Tween countCoins_, countDiamonds_, room_, scrollHint_, fadeHint_;
  Sequence fadeNotice_;
  std::optional<float> curPos;  // where the scroll hint rests
  bool hasScrolled_ = false, isHintShown_ = false;
};
