/*
 * Sends the shop's events to analytics. Nothing is kept here: each call builds its event and hands
 * it on at once.
 */
#include "shop/cosmetics/cosmetic_shop_event_tracking.h"

#include "analytics/analytics_helper.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::AnalyticsHelper;

void CosmeticShopEventTracking::LogBottomClickShopTab() {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate("bottom_click", {{"placement", "shop"}});
}

void CosmeticShopEventTracking::LogShopItemPreview(const ConfigCosmeticsShopModel& item) {
  // Previews made while the player's location is another one are dropped.
  if (Cantrels::SceneManager::Instance()->SceneLocation() != SceneLocationForAnalytics::shop) return;
  const ShopData& shop = Profile().ShopData();
  // Progress goes out as the plain count, not as a share: 3 of 10 is sent as 3, next to a cost of
  // 10.
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(
      EVENT_ITEM_PREVIEW, {{"cosmetic_id", item.id},
                           {"unlock_cost", item.amount},
                           {"unlock_progress", float(shop.GetItemProgress(item.id))}});
}

void CosmeticShopEventTracking::LogPopupRewardCosmeticShown() {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(EVENT_COSMETIC_REWARD_POPUP_SHOWN, {});
}

void CosmeticShopEventTracking::LogPopupRewardCosmeticReceived() {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(EVENT_COSMETIC_REWARD_POPUP_RECEIVED, {});
}
