#pragma once

#include "cards/price_tag.h"
#include "shop/tab_scroll.h"
#include "ui/visual_state/visual_state.h"

// The page that turns diamonds into coins.
class TabCurrenciesShop : public TabScrollBase {
 public:
  TabShopType type() const override { return TabShopType::Currencies; }
};

class CoinShopItem : public Component {
 public:
  Ref<TextOrv> txtCoin;
  Ref<PriceTag> txtRubyBuy;
  Ref<UiRect> imgCoin;
};

// Coins for diamonds, at the rates of the settings.
class CoinShopController : public Component {
 public:
  std::vector<Ref<CoinShopItem>> items;
  std::vector<int> opRuby, opCoin;  // prices, and what one gets

  void Op1Click() { OnBuyCoin(0); }
  void Op2Click() { OnBuyCoin(1); }
  void Op3Click() { OnBuyCoin(2); }
  void OnBuyCoin(int indexOp);
  void OnEnabled() override;
};

// Diamonds for watching an ad.
class RubyShopController : public Component {
 public:
  Ref<TextOrv> txtFreeRubyGet;
  Ref<VisualState> freeRubyVS;
  Ref<SceneObject> freeBtn;

  void ShowVideoAds();
  void RefreshFreeDiamondBtn();
  void OnFirstFrame() override;
  void OnEnabled() override { RefreshFreeDiamondBtn(); }
};

// Shines while the shop has free diamonds for who has spent theirs.
class FreeDiamondsLight : public Component {
 public:
  Ref<SceneObject> light;
  void OnEnabled() override;
};
