#pragma once

#include <cstdint>
#include <string>

enum class ShopItemType : int32_t { Lives = 1, Coin = 3, Diamond = 4 };

// What the shop is opened with.
struct OpenShopData {
  ShopItemType type = ShopItemType::Diamond;
  std::string notify;  // why it opens; empty: the player only looks
};

// For the counters at the top of a screen.
void OpenShop(ShopItemType type);
