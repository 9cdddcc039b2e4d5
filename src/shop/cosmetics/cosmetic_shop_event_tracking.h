#pragma once

#include "catalogue/config_cosmetics_shop.h"

// What the cosmetics shop reports. Each event carries how often it was sent.
struct CosmeticShopEventTracking {
  static constexpr const char* EVENT_ITEM_PREVIEW = "item_preview";
  static constexpr const char* EVENT_COSMETIC_REWARD_POPUP_SHOWN = "cosmetic_reward_popup_shown";
  static constexpr const char* EVENT_COSMETIC_REWARD_POPUP_RECEIVED = "cosmetic_reward_popup_received";

  static void LogBottomClickShopTab();
  static void LogShopItemPreview(const ConfigCosmeticsShopModel& item);  // while the player is in the shop
  static void LogPopupRewardCosmeticShown();
  static void LogPopupRewardCosmeticReceived();
};
