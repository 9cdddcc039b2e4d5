/*
 * Keeps interstitials loaded by a polling routine and shows interstitials, rewarded ads and
 * banners from the first network in a queue that can. The networks answer through HandleEvent,
 * which keeps the shared state (requests on their way, whether an ad is showing, the pending
 * retry) and passes the news to eventHook. An interstitial show that found nothing leaves its
 * validator behind, and a later successful load uses it to try again. InitAdsNetworks comes first:
 * until then the queues and the map of networks are empty.
 */
#include "ads/ads_v2.h"

#include <set>

#include "ads/mediation/ad_provider.h"
#include "base/logging/log_v2.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/random.h"
#include "engine/net/http.h"
#include "services/device.h"

namespace orv {
namespace {

using Names = std::vector<std::string>;

// Problems are logged and skipped. Of two entries with one id the first counts, which agrees with
// GetConfig.
std::set<std::string> ConfiguredIds(const std::vector<AdsNetworkConfig>& networks) {
  std::set<std::string> ids;
  for (size_t i = 0; i < networks.size(); ++i) {
    const std::string& id = networks[i].id;
    const std::string start = "AdsNetworkConfig[" + std::to_string(i) + "] error - ";
    if (id.empty()) {
      LogV2::LogWarning(start + ".id should not be null or empty!");
    } else if (!ids.insert(id).second) {
      LogV2::LogWarning(start + "duplicated id <" + id + ">");
    }
  }
  return ids;
}

// An id may stand in several queues; the set takes it once, without a warning.
std::set<std::string> QueuedIds(const AdsV2Config& config) {
  std::set<std::string> ids;
  for (const Names* queue : {&config.interQueue, &config.rewardQueue, &config.bannerQueue}) {
    for (size_t i = 0; i < queue->size(); ++i) {
      if ((*queue)[i].empty()) {
        LogV2::LogWarning("ToHash[" + std::to_string(i) + "] error - .id should not be null or empty!");
      } else {
        ids.insert((*queue)[i]);
      }
    }
  }
  return ids;
}

}  // namespace

std::optional<AdsNetworkConfig> AdsV2Config::GetConfig(std::string_view id) const {
  for (const AdsNetworkConfig& network : adNetworkConfigs) {
    if (network.id == id) return network;
  }
  return std::nullopt;
}

// minCache wins over the other limits. With maxCache 3, minCache 1, two networks and 2048 MB the
// result is min(3, 2, 4) = 2; with 400 MB the division gives 0, and minCache lifts it to 1.
int AdsV2Config::targetNAdsCache() const {
  constexpr int kMegabytesForEach = 512;
  return std::max(minCache, std::min({maxCache, int(adNetworkConfigs.size()),
                                      device().memoryMegabytes / kMegabytesForEach}));
}

// Null also for a player in the experiment whose option has no text; UpdateRoutine then falls back
// on the interval in config_.
const ABAdsConfig* AdsV2::ABCheckAdsInterval() {
  struct Tested {
    std::optional<ABAdsConfig> config;
  };
  const AbtestController& tests = *AbtestController::Instance();
  if (tests.GetOptionAb(ABName::AB_CHECK_ADS_INTERVAL) < 0) return nullptr;
  std::optional<ABAdsConfig>& config = PerRun<Tested>().config;
  if (!config) {
    const std::string text = tests.GetDataOptionAb(ABName::AB_CHECK_ADS_INTERVAL);
    if (text.empty()) return nullptr;
    // From here on the value counts as known, whatever the read gives, so the text is parsed at
    // most once a run.
    ReadJsonText(text, config.emplace());
  }
  return &*config;
}

// ---- The start

void AdsV2::InitAdsNetworks(AdsV2Config config) {
  // The configuration has to be in place before the networks start, since they get this object as
  // their listener, and before the routine, which works out its target from it.
  config_ = std::move(config);
  adsNetworkMap_.clear();
  isInited_ = true;
  AddNetworks(config_, true);
  StartRoutine(UpdateRoutine());
}

// The limits, the intervals and the stored network list stay those of the first start. A network
// that has left the queues keeps its place in the map, but the walks through the queues no longer
// reach it.
void AdsV2::RefreshAdsNetworks(const AdsV2Config& config) {
  config_.interQueue = config.interQueue;
  config_.rewardQueue = config.rewardQueue;
  config_.bannerQueue = config.bannerQueue;
  AddNetworks(config, false);
}

// Takes the networks that are components of this object, plus the provider's at the first start.
// Each must be both configured and named in a queue.
void AdsV2::AddNetworks(const AdsV2Config& config, bool withProvider) {
  const std::set<std::string> configured = ConfiguredIds(config.adNetworkConfigs), queued = QueuedIds(config);
  std::vector<AdsNetworkBase*> candidates;
  for (const auto& component : object().components()) {
    if (auto* network = dynamic_cast<AdsNetworkBase*>(component.get())) candidates.push_back(network);
  }
  AdsNetworkBase* const provided = withProvider ? Norq::AdConfig::AdProvider().AdsNetwork() : nullptr;
  if (provided) candidates.push_back(provided);
  for (AdsNetworkBase* network : candidates) {
    const std::string id = network->id();
    // The check of the map keeps a refresh from starting a running network twice. It also lets a
    // component win over a provided network of the same id, because components come first.
    if (!configured.contains(id) || !queued.contains(id) || adsNetworkMap_.contains(id)) continue;
    // Entered before Init, so that GetAdsNetwork finds a network that reports back while it
    // starts.
    adsNetworkMap_[id] = network;
    network->Init(config.GetConfig(id), *this);
  }
}

AdsNetworkBase* AdsV2::GetAdsNetwork(const std::string& id) const {
  const auto found = adsNetworkMap_.find(id);
  return found == adsNetworkMap_.end() ? nullptr : found->second.Get();
}

// The order is that of an unordered map, not of any queue.
Names AdsV2::GetActiveAdsNetworks() const {
  Names ids;
  for (const auto& [id, network] : adsNetworkMap_) ids.push_back(id);
  return ids;
}

// ---- Keeping ads loaded

Routine AdsV2::UpdateRoutine() {
  // Period and target are fixed here for as long as the routine runs; the queues are read anew at
  // each request.
  const ABAdsConfig* tested = ABCheckAdsInterval();
  const float period = tested ? tested->checkAdsInterval : config_.checkAdsInterval;
  const int target = config_.targetNAdsCache();
  float sinceCheck = 0;
  while (true) {
    co_await RealSeconds(period);
    const bool mayRequest = config_.ignoreRequestValidator || !canRequestValidater || canRequestValidater();
    // Skipped rounds don't count towards the expiry check either, so that clock stands still while
    // an ad is showing or requests are barred.
    if (!allowCacheAds || showingAds || !mayRequest) continue;
    sinceCheck += period;
    // Time moves in whole periods: with a period of 2 and a limit of 5 the sum goes 2, 4, 6, and
    // the check comes in the third round.
    if (sinceCheck >= config_.scheduleCheckExpire) {
      CheckExpired();
      sinceCheck = 0;
    }
    // Requests on their way count like loaded ads; otherwise a slow answer would bring a further
    // request in each round. With a target of 2, one loaded and one on its way are enough.
    if (NetworkReachability() != Reachability::None && nAdsRequest_ + nAdsCached() < target) RequestOne();
  }
}

// A queue may name an id that was not added, so the network can be null here, as in the other
// walks.
void AdsV2::CheckExpired() {
  for (const std::string& id : config_.interQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    if (network && network->Inter_CheckResetIfExpire())
      TriggerHook(AdsEventType::INTER_SCHEDULE_CHECK_EXPIRED, id);
  }
}

void AdsV2::RequestOne() {
  for (const std::string& id : config_.interQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    if (!network || !network->Inter_CanRequest()) continue;
    // Counted before the request goes out, so that an answer from inside Inter_Request finds it
    // already counted.
    ++nAdsRequest_;
    TriggerHook(AdsEventType::INTER_REQUEST, id, {.retryCount = network->retryCount});
    network->Inter_Request();
    return;
  }
}

// Counts networks with a loaded interstitial, not single ads.
int AdsV2::nAdsCached() const {
  return int(std::ranges::count_if(adsNetworkMap_, [](const auto& entry) {
    return entry.second && entry.second->Inter_isRequestSucceed;
  }));
}

// ---- News

void AdsV2::TriggerHook(AdsEventType type, const std::string& network, AdsEvent event) {
  event.type = type;
  event.adsNetworkId = network;
  event.placementId = cachePlacementId_;
  LogV2::Log(LogV2Type::ADS, ToText(event));
  eventHook()(event);
}

// Names the network that was asked last.
void AdsV2::TriggerNotReady(AdsEventType type, const Names& queue) {
  const AdsNetworkBase* const last = queue.empty() ? nullptr : GetAdsNetwork(queue.back());
  // With an empty queue or an unknown last id the event goes out without a network.
  if (!last) return TriggerHook(type);
  const bool isReward = type == AdsEventType::REWARD_ADS_SHOW_NOTREADY;
  TriggerHook(type, queue.back(), {.adSource = isReward ? last->videoAdSource : last->fullAdSource});
}

// Fills in what belongs to the event, updates the state, then tells the listeners, who thus see
// showingAds already cleared when an ad is over. The retry comes last, so the news of a load
// precedes the show that it sets off.
void AdsV2::HandleEvent(AdsNetworkBase& target, AdsEventType evt, const Any& data) {
  using enum AdsEventType;
  const double now = Time().RealTime();
  AdsEvent event;
  switch (evt) {
    case INIT_END: event.initDuration = float(now - target.startTimeInit); break;
    case INTER_LOAD_SUCCESS:
    case INTER_LOAD_FAILED:
      // Pairs with the increment in RequestOne. The count holds only if each request ends in one
      // report of success or failure; a missing one would take up a place in the target for good.
      --nAdsRequest_;
      event.responseTime = float(now - target.lastRequestTS);
      event.retryCount = target.retryCount;
      event.adSource = target.fullAdSource;
      break;
    case INTER_SHOW_SUCCESS:
    // The wish to show is fulfilled, so a later load must not bring up another ad. A failed show
    // keeps the validator, and the next loaded ad can take its place.
    case INTER_CLOSE: canRetryShowAds_ = nullptr; [[fallthrough]];
    case INTER_OPEN:
    case INTER_BEFORE_SHOW:
    case INTER_SHOW_FAILED:
    case INTER_CLICK: event.adSource = target.fullAdSource; break;
    case REWARD_ADS_REQUEST:
    case REWARD_ADS_LOAD_SUCCESS:
    case REWARD_ADS_LOAD_FAILED:
      event.responseTime = float(now - target.lastRequestRewardTS);
      [[fallthrough]];
    case REWARD_ADS_OPEN:
    case REWARD_ADS_BEFORE_SHOW:
    case REWARD_ADS_SHOW_SUCCESS:
    case REWARD_ADS_SHOW_FAILED:
    case REWARD_ADS_VIDEO_START:
    case REWARD_ADS_VIDEO_END:
    case REWARD_ADS_CLICK:
    case REWARD_ADS_CLOSE:
    case REWARD_ADS_REWARD_RECEIVED: event.adSource = target.videoAdSource; break;
    case BANNERADS_REQUEST_FAILED:
    case BANNERADS_REQUEST_SUCCESS: event.responseTime = float(now - target.lastRequestBannerTS); break;
    case INIT_START:
    case BANNERADS_REQUEST:
    case BANNERADS_READY:
    case BANNERADS_NOT_READY:
    case BANNERADS_SHOW:
    case BANNERADS_HIDE:
    case BANNERADS_CLICK: break;
    default: return;  // those are the game's own
  }
  // A failed show ends it too; if showingAds stayed set, UpdateRoutine would stop requesting.
  const bool isOver = evt == INTER_CLOSE || evt == INTER_SHOW_FAILED || evt == REWARD_ADS_CLOSE ||
                      evt == REWARD_ADS_SHOW_FAILED;
  if (isOver) showingAds = false;
  // Errors are looked for only in the events that end a show; -1 stands for an error without a
  // code.
  if (const AdsError* error = isOver ? data.As<AdsError>() : nullptr) {
    event.errorCode = error->error_code.value_or(-1);
    event.errorMessage = error->error_description;
  }
  TriggerHook(evt, target.id(), std::move(event));
  if (evt == INTER_LOAD_SUCCESS && !showingAds) RetryShow();
}

// ---- Ads that fill the screen

bool AdsV2::IsSecondDrawn() const {
  // A rate of 0 is never met and one of 100 always is, as the draw lies between 0 and 99.
  return Dice().Range(0, 99) < config_.doubleAdsRate;
}

// The validator is stored even when an ad is shown at once, and stays until that ad reports
// success or closes.
bool AdsV2::Inter_Show(Validator retryShowValidator) {
  canRetryShowAds_ = std::move(retryShowValidator);
  TriggerHook(AdsEventType::INTER_SHOW_CALLED);
  return ShowNow();
}

// False means either that a single ad is shown or that there was none; the events tell which. A
// network that refuses to show passes the turn to the next.
bool AdsV2::ShowNow() {
  for (const std::string& id : config_.interQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    if (!network || !network->Inter_HasCached() || !network->Inter_Show()) continue;
    showingAds = true;
    TriggerHook(AdsEventType::INTER_SHOW_READY, id, {.adSource = network->fullAdSource});
    if (!IsSecondDrawn()) return false;
    network->Inter_Show();
    return true;
  }
  TriggerNotReady(AdsEventType::INTER_SHOW_NOTREADY, config_.interQueue);
  return false;
}

void AdsV2::RetryShow() {
  if (!canRetryShowAds_) return;
  // Five loads may each set off a show, with the count going from 0 to 5. The sixth gives up and
  // resets the count, as does a validator that says no.
  if (interRetryCount_ < MAX_RETRY_COUNT && canRetryShowAds_()) {
    ++interRetryCount_;
    ShowNow();
  } else {
    interRetryCount_ = 0;
    canRetryShowAds_ = nullptr;
  }
}

// Sends the two events of a show that finds nothing, without trying the queue or leaving a
// validator.
void AdsV2::TriggerHookInterShowNotReady() {
  TriggerHook(AdsEventType::INTER_SHOW_CALLED);
  TriggerHook(AdsEventType::INTER_SHOW_NOTREADY);
}

// ---- Ads for a reward

bool AdsV2::HasRewardAd(const std::string& id) const {
  const AdsNetworkBase* const network = GetAdsNetwork(id);
  return network && network->RewardAds_IsSupported() && network->RewardAds_HasCached();
}

// The polling requests interstitials alone; for rewarded ads the networks are just asked what they
// have.
bool AdsV2::RewardAds_HasCached() const {
  return std::ranges::any_of(config_.rewardQueue, [this](const std::string& id) { return HasRewardAd(id); });
}

bool AdsV2::RewardAds_Show(const std::string& placementId) {
  // Stored before the first event, which then already carries the new placement.
  cachePlacementId_ = placementId;
  TriggerHook(AdsEventType::REWARD_ADS_SHOW_CALLED);
  for (const std::string& id : config_.rewardQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    // HasRewardAd is false for a missing network, so the pointer is used only when there is one.
    if (!HasRewardAd(id) || !network->RewardAds_Show(placementId)) continue;
    showingAds = true;
    MessageBus::Announce(Message(MessageBusType::WaitingAdsCallback, true));
    TriggerHook(AdsEventType::REWARD_ADS_SHOW_READY, id, {.adSource = network->videoAdSource});
    // Asked again, because the first show may have used up the loaded ad.
    if (IsSecondDrawn() && network->RewardAds_HasCached()) network->RewardAds_Show(placementId);
    return true;
  }
  TriggerNotReady(AdsEventType::REWARD_ADS_SHOW_NOTREADY, config_.rewardQueue);
  return false;
}

// ---- Banners

bool AdsV2::Banner_Request() {
  // Stops at the first network that accepts. Those that hold a banner are passed over, so false
  // can also mean that nothing needed fetching.
  return std::ranges::any_of(config_.bannerQueue, [this](const std::string& id) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    return network && network->BannerAd_IsSupported() && !network->BannerAd_HasCached() &&
           network->BannerAd_Request(false);
  });
}

bool AdsV2::Banner_Show() {
  if (isShowingBanner) return true;
  for (const std::string& id : config_.bannerQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    if (!network || !network->BannerAd_IsSupported()) continue;
    // The first supported network without a banner ends the walk, even if a later one has one
    // loaded. isShowingBanner stays false, so the next call walks the queue again.
    if (!network->BannerAd_HasCached()) {
      network->BannerAd_Request(true);
      return true;
    }
    if (!network->BannerAd_Show()) continue;
    TriggerHook(AdsEventType::BANNERADS_READY, id);
    return isShowingBanner = true;
  }
  TriggerHook(AdsEventType::BANNERADS_NOT_READY);
  return false;
}

// Which network shows the banner isn't remembered, so each supported one in the queue is told to
// hide.
void AdsV2::Banner_Hide() {
  for (const std::string& id : config_.bannerQueue) {
    AdsNetworkBase* const network = GetAdsNetwork(id);
    if (network && network->BannerAd_IsSupported()) network->BannerAd_Hide();
  }
  isShowingBanner = false;
}

}  // namespace orv
