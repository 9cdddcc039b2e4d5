#pragma once

#include "ads/ads_v2.h"

// What the ads go by: the remote configuration, the player's country and their experiment.
orv::AdsV2Config PresentAdsConfig();

// Starts the ads, or gives those that run the present configuration.
void StartAds();
