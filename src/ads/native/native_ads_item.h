#pragma once

#include "ads/cross_promotion/cross_promotion.h"

// Another game of ours where an ad would stand among songs: one of the house's list, else any that we
// promote.
class NativeAdsItem : public ItemInSongList {
 public:
  Ref<SceneObject> house;  // what shows one of the house's list
  Ref<LoadWebImage> iconImage;
  Ref<TextOrv> txtTitle, txtSubTitle, txtSocialContext, txtCall2Action;
  Ref<ItemCrossPromotionSongList_UI> crossObj;

  static bool HasAny();
  void OnInit();
  void OnInhouseNativeAdClicked();
  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void ShowHouseEntry();
  std::string link_;  // of the one that is shown
  TapRest wait_;
};
