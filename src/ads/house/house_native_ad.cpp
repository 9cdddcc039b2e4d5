// The house's ad inside a list: a piece, and something about it.

#include "ads/house/house_card.h"
#include "ads/house/house_plan.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "services/native_ads.h"
#include "ui/fitting/orv_helpers.h"

class HouseNativeAd : public NativeAdsHolder {
 public:
  Ref<HouseCard> card;

  // It takes no room until it has something to show.
  void OnCreated() override {
    height_ = RectOf(object()).Height();
    RectOf(object()).SetHeight(0);
  }
  void FetchAd() override {
    requested();
    const auto answer = [this] {
      if (FailsByPlan(housePlan().failedLoads)) return failed();
      card->TakeNext();
      card->look->alpha = 1;
      RectOf(object()).SetHeight(height_);
      isSeen_ = false;
      loaded();
    };
    CallLater(0, answer, {.owner = this});
  }
  void OnFrame() override {
    if (isSeen_ || !RectTransformExtension::IsVisible(RectOf(object()))) return;
    isSeen_ = true;
    seen();
  }
  void Click() { clicked(); }

 private:
  bool isSeen_ = true;
  float height_ = 0;
};

DESCRIBE(HouseNativeAd) {
  field("card", &HouseNativeAd::card).Required();
  method("Click", &HouseNativeAd::Click);
}
