#pragma once

#include <string>

#include "services/ad_mediation.h"

// What an ad earned, for the analytics and for the attribution service.

// Of an ad that the mediation brought; nothing without a revenue.
void ImpressionDataReadyEvent(const AdImpression& impression);

// Of one of the second service, in millionths of the currency.
struct PaidAd {
  std::string format, placement;
  std::string location = {};     // of a native ad: the place of its row
  bool countsForTenAds = false;  // every tenth is an event of its own
};
void ReportPaidAd(const PaidAd& ad, int64_t micros, const std::string& currency);
