/*
 * Plays an interstitial network with dice and timers. A request and a show each draw their outcome
 * at once and report it later through After; a successful show then plans its own closing. hasAd_
 * links the two: the answer to a request sets it, a show spends it.
 */
#include "ads/mediation/test_networks.h"

#include "base/bus/async.h"
#include "engine/data/random.h"

namespace orv {

void AdsV2_Mockup::After(float seconds, std::function<void()> action) {
  gc::Async::Call(std::move(action), seconds).SetOwner(this);
}

void AdsV2_Mockup::SetShown(bool isShown) {
  if (mockupUI) mockupUI->SetActive(isShown);
}

void AdsV2_Mockup::DoInit() {
  After(0, [this] { OnSDKInitCompleted(); });
}

bool AdsV2_Mockup::Inter_Request() {
  if (!AdsNetworkBase::Inter_Request()) return false;
  const bool isLoaded = Dice().Chance(cacheSuccessProbability);
  After(Dice().Range(minResponseTime, maxResponseTime), [this, isLoaded] {
    hasAd_ = isLoaded;
    isLoaded ? Inter_OnRequestSuccess() : Inter_OnRequestFail({});
  });
  return true;
}

bool AdsV2_Mockup::Inter_Show() {
  constexpr float kOpening = 0.1f;  // seconds
  if (!AdsNetworkBase::Inter_Show()) return false;
  // The ad is spent even if the show then fails, so a new request has to follow.
  hasAd_ = false;
  const bool isShown = Dice().Chance(showSuccessProbability);
  After(kOpening, [this, isShown] { isShown ? Inter_OnShowSucess() : Inter_OnShowFail({}); });
  return true;
}

void AdsV2_Mockup::Inter_OnShowSucess() {
  SetShown(true);
  AdsNetworkBase::Inter_OnShowSucess();
  if (Dice().Chance(clickProbability)) Inter_OnAdsClick();
  // Planned only here, so a failed show is never closed.
  After(Dice().Range(minCloseTime, maxCloseTime), [this] { Inter_OnAdsClosed(); });
}

void AdsV2_Mockup::Inter_OnAdsClosed() {
  SetShown(false);
  AdsNetworkBase::Inter_OnAdsClosed();
}

}  // namespace orv
