/*
 * Fills the coin packages with prices and amounts from the settings, trades diamonds for coins,
 * and starts the video that pays out diamonds. The three click methods end in OnBuyCoin with
 * indices 0 to 2, which index the two lists that OnEnabled has loaded. A purchase moves both
 * balances through PlayerDataService. The counters in the shop follow those balances by
 * themselves, so nothing here writes to them.
 */
#include "shop/currencies_page.h"

#include "ads/ad_helper.h"
#include "ads/policy/diamond_offers.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "cards/open_shop_data.h"
#include "cards/song_purchase.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "shop/shop_popup.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(TabCurrenciesShop) {
  base<TabScrollBase>();
}
DESCRIBE(CoinShopItem) {
  field("txtCoin", &CoinShopItem::txtCoin).Required();
  field("txtRubyBuy", &CoinShopItem::txtRubyBuy).Required();
  field("imgCoin", &CoinShopItem::imgCoin).Required();
}
DESCRIBE(CoinShopController) {
  field("items", &CoinShopController::items);
  method("Op1Click", &CoinShopController::Op1Click);
  method("Op2Click", &CoinShopController::Op2Click);
  method("Op3Click", &CoinShopController::Op3Click);
}
DESCRIBE(RubyShopController) {
  field("txtFreeRubyGet", &RubyShopController::txtFreeRubyGet).Required();
  field("freeRubyVS", &RubyShopController::freeRubyVS);
  field("freeBtn", &RubyShopController::freeBtn);
  method("ShowVideoAds", &RubyShopController::ShowVideoAds);
}
DESCRIBE(FreeDiamondsLight) {
  field("light", &FreeDiamondsLight::light).Required();
}

namespace {

constexpr std::array kExchangeNames{"small", "medium", "large"};  // as they are counted

}  // namespace

// ---- Coins

void CoinShopController::OnEnabled() {
  const ConfigManager& config = *ConfigManager::Instance();
  opRuby = config.configsFrb->coins_exchange_prices;
  opCoin = config.configs->coins_exchange_values;
  // The lists are matched by position, so unless all three have the same length no label is
  // written and the texts stay as they were.
  if (items.empty() || items.size() != opCoin.size() || items.size() != opRuby.size()) return;
  for (size_t i = 0; i < items.size(); ++i) {
    items[i]->txtCoin->SetText("+" + std::to_string(opCoin[i]));
    items[i]->txtRubyBuy->Show(opRuby[i]);
  }
}

void CoinShopController::OnBuyCoin(int indexOp) {
  const size_t i = size_t(indexOp);
  // A negative index turns into a huge size_t and fails the same range test as one that is too
  // large. A price or amount of zero or less is refused too, since it would give coins away or
  // take them.
  if (i >= opRuby.size() || i >= opCoin.size() || opRuby[i] <= 0 || opCoin[i] <= 0)
    return LogError("OnBuyCoin err");
  if (ArePricesAtRest()) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.GetRuby() < opRuby[i]) return OpenShopForMore(ShopItemType::Diamond);
  // This has to come before AddCoin: it stores the flight time that the coin counter uses up at
  // the next change of the balance. Called afterwards, the counter would run at once and the delay
  // would be left for some later change.
  if (ShopPopup* const shop = ShopPopup::Instance(); shop && i < items.size())
    shop->FlyCoins(items[i]->imgCoin->object(), opCoin[i]);
  // With a price of 20 for 500 coins, a player with 50 diamonds is left with 30 and has 500 more
  // coins. The test above keeps the diamonds from going below zero.
  player.AddRuby(-opRuby[i]);
  player.AddCoin(opCoin[i]);
  LetPricesRest();
  AudioEffectManager::Instance()->PlayRubyEffect();
  // A package beyond the third can still be bought, but it has no name here and isn't counted.
  if (i < kExchangeNames.size())
    AnalyticsHelper::Instance().LogNormalAnalytic("Coin_exchange_Diamond", "Package", kExchangeNames[i]);
}

// ---- Diamonds

void RubyShopController::OnFirstFrame() {
  const int reward = ConfigManager::Instance()->configsFrb->videoAdsRewardRuby;
  // With a reward of 0 the label keeps the text it already has.
  if (reward != 0) txtFreeRubyGet->SetText("+" + std::to_string(reward));
}

void RubyShopController::RefreshFreeDiamondBtn() {
  if (freeRubyVS) freeRubyVS->SetState(0);
}

void FreeDiamondsLight::OnEnabled() {
  MyOfferWall::Instance()->isLit.Watch(this, [this](bool isLit) { light->SetActive(isLit); });
}

void RubyShopController::ShowVideoAds() {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "BuyDiamondPopUp", "diamond_shop");
}
