#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace orv {

enum class AdsEventType : int32_t {
  INIT_START = 0,
  INIT_END = 1,
  INTER_REQUEST = 2,
  INTER_LOAD_SUCCESS = 3,
  INTER_LOAD_FAILED = 4,
  INTER_SHOW_CALLED = 5,
  INTER_OPEN = 6,
  INTER_BEFORE_SHOW = 7,
  INTER_SHOW_SUCCESS = 8,
  INTER_SHOW_FAILED = 9,
  INTER_SHOW_EXPIRED = 10,
  INTER_SCHEDULE_CHECK_EXPIRED = 11,
  INTER_CLICK = 12,
  INTER_CLOSE = 13,
  INTER_REWARD_RECEIVED = 14,
  REWARD_ADS_REQUEST = 15,
  REWARD_ADS_LOAD_SUCCESS = 16,
  REWARD_ADS_LOAD_FAILED = 17,
  REWARD_ADS_SHOW_CALLED = 18,
  REWARD_ADS_OPEN = 19,
  REWARD_ADS_BEFORE_SHOW = 20,
  REWARD_ADS_SHOW_SUCCESS = 21,
  REWARD_ADS_SHOW_FAILED = 22,
  REWARD_ADS_VIDEO_START = 23,
  REWARD_ADS_VIDEO_END = 24,
  REWARD_ADS_CLICK = 25,
  REWARD_ADS_CLOSE = 26,
  REWARD_ADS_REWARD_RECEIVED = 27,
  INTER_SHOW_READY = 28,
  INTER_SHOW_NOTREADY = 29,
  REWARD_ADS_SHOW_READY = 30,
  REWARD_ADS_SHOW_NOTREADY = 31,
  BANNERADS_REQUEST = 32,
  BANNERADS_REQUEST_FAILED = 33,
  BANNERADS_REQUEST_SUCCESS = 34,
  BANNERADS_READY = 35,
  BANNERADS_NOT_READY = 36,
  BANNERADS_SHOW = 37,
  BANNERADS_HIDE = 38,
  BANNERADS_CLICK = 39,
};

// Times are in seconds. Most events leave most of it as it is.
struct AdsEvent {
  AdsEventType type = AdsEventType::INIT_START;
  std::string adsNetworkId;  // "" where no network is concerned
  float responseTime = 0;    // from the request to its answer
  int retryCount = 0;        // loads that failed in a row
  float initDuration = 0;
  std::string adSource;     // who served the ad
  std::string placementId;  // of the last rewarded ad that was asked for
  int errorCode = 0;        // -1 where the network gave none
  std::string errorMessage;
};
std::string ToText(const AdsEvent& event);

// What a network tells of an ad that it couldn't show.
struct AdsError {
  std::optional<int> error_code;
  std::string error_description;
};

}  // namespace orv
