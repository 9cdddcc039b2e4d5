#pragma once

#include <string_view>

// Banners and ads inside screens, and the consent to be shown some. The game has none, and asks for none.
struct AdsHelperV2 {
  static bool enableBanner() { return false; }
  static bool IsConsentNeeded() { return false; }
  static bool CanShowNativeAds() { return false; }
  static bool CheckShowBanner(std::string_view /*location*/) { return false; }
  static void ShowBanner(std::string_view /*from*/, std::string_view /*location*/, bool /*force*/) {}
  static void HideBanner(bool /*force*/) {}
};
