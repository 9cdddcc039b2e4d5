#include "services/second_ads.h"

#include "engine/app/app.h"

namespace {
struct PresentSecondAds {
  SecondAds* service = nullptr;
};
}  // namespace

SecondAds* secondAds() {
  return engine::PerRun<PresentSecondAds>().service;
}
void SetSecondAds(SecondAds& service) {
  engine::PerRun<PresentSecondAds>().service = &service;
}
