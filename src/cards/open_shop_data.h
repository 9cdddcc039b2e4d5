#pragma once

#include <cstdint>
#include <string>

enum class ShopItemType : int32_t {
  Lives = 1,
  Key = 2,
  Coin = 3,
  Diamond = 4,
  UnlimitLife = 5,
  SongPack = 9,
  Song = 10
};

// What the shop is opened with.
struct OpenShopData {
  static constexpr const char *LOCALIZE_NotEnoughDiamond = "609", *LOCALIZE_NotEnoughCoin = "610";

  ShopItemType type = ShopItemType::Diamond;
  std::string notify;  // why it opens; empty: the player only looks

  static OpenShopData Create(ShopItemType type, std::string notify) { return {type, std::move(notify)}; }
};

// For the counters at the top of a screen.
void OpenShop(ShopItemType type);
// For whoever can't pay: the shop says what is missing, and where to get it.
void OpenShopForMore(ShopItemType missing);
