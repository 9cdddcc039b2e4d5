#pragma once

#include <string>
#include <vector>

// How often each popup of an offer may come (`promotionConfig`).
struct PromotionConfig {
  struct Popup {
    std::string id;
    int count = 0;
  };
  bool isActive = true;
  std::vector<Popup> data;
};
