/*
 * Ties the NativeAdsHolder of the same object to the analytics while the component is enabled, and
 * fetches a new ad whenever its countdown runs out. OnFirstFrame makes the first fetch, OnFrame
 * the later ones. Each event of the holder goes out as a report with placement as the name of the
 * place.
 */
#include "ads/native/native_ads_holder_call_back.h"

#include "ads/reports/impression_reports.h"
#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(NativeAdsHolderCallBack) {
  field("placement", &NativeAdsHolderCallBack::placement);
}

void NativeAdsHolderCallBack::OnEnabled() {
  // Drops handlers that may still be there, so that enabling twice does not report each event
  // twice.
  OnDisabled();
  if (!nativeAdsHolder_) nativeAdsHolder_ = object().Get<NativeAdsHolder>();
  if (!nativeAdsHolder_) return;
  nativeAdsHolder_->requested.Add(this, &NativeAdsHolderCallBack::OnRequested);
  nativeAdsHolder_->loaded.Add(this, &NativeAdsHolderCallBack::OnLoaded);
  nativeAdsHolder_->failed.Add(this, &NativeAdsHolderCallBack::OnFailed);
  nativeAdsHolder_->seen.Add(this, &NativeAdsHolderCallBack::OnSeen);
  nativeAdsHolder_->clicked.Add(this, &NativeAdsHolderCallBack::OnClicked);
  nativeAdsHolder_->paid.Add(this, &NativeAdsHolderCallBack::OnPaid);
}

void NativeAdsHolderCallBack::OnDisabled() {
  if (!nativeAdsHolder_) return;
  nativeAdsHolder_->requested.Remove(this, &NativeAdsHolderCallBack::OnRequested);
  nativeAdsHolder_->loaded.Remove(this, &NativeAdsHolderCallBack::OnLoaded);
  nativeAdsHolder_->failed.Remove(this, &NativeAdsHolderCallBack::OnFailed);
  nativeAdsHolder_->seen.Remove(this, &NativeAdsHolderCallBack::OnSeen);
  nativeAdsHolder_->clicked.Remove(this, &NativeAdsHolderCallBack::OnClicked);
  nativeAdsHolder_->paid.Remove(this, &NativeAdsHolderCallBack::OnPaid);
}

void NativeAdsHolderCallBack::Fetch() {
  // Restarted before the fetch, so the next frames do not fetch again while the holder is still
  // loading.
  timeFetchAds_ = TIME_FETCH_ADS;
  if (nativeAdsHolder_) nativeAdsHolder_->FetchAd();
}

void NativeAdsHolderCallBack::OnFirstFrame() {
  Fetch();
}

void NativeAdsHolderCallBack::OnFrame() {
  if (timeFetchAds_ < 0) Fetch();
  timeFetchAds_ -= Time().DeltaTime();
}

void NativeAdsHolderCallBack::OnLoaded() {
  // The ad gets its full 15 seconds from here: if loading took 3, the next fetch comes 18 after
  // the last. A failure does not restart the clock.
  timeFetchAds_ = TIME_FETCH_ADS;
  AnalyticsHelper::Instance().NativeAds_RequestSuccess("nativeads_request_success", placement);
  OnNativeAdsShowing();
}
void NativeAdsHolderCallBack::OnRequested() {
  AnalyticsHelper::Instance().NativeAds_Request("nativeads_request", placement);
}
void NativeAdsHolderCallBack::OnFailed() {
  AnalyticsHelper::Instance().NativeAds_RequestFail("nativeads_request_failed", placement);
}
void NativeAdsHolderCallBack::OnSeen() {
  AnalyticsHelper::Instance().NativeAds_Impression("nativeads_show", placement);
}
void NativeAdsHolderCallBack::OnClicked() {
  AnalyticsHelper::Instance().NativeAds_Clicked("nativeads_click", placement);
}
void NativeAdsHolderCallBack::OnPaid(int64_t micros, std::string currency) {
  // The amount goes on in micros as it came; the place in the game is the location here, not the
  // placement.
  ReportPaidAd({.format = "native_ads", .placement = "native_ads", .location = placement}, micros, currency);
}
