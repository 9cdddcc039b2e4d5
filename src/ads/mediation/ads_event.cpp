/*
 * Names the types of ad events and turns an event into one line of text. The text has three forms:
 * the type alone where no network is concerned, the error where there is one, and otherwise the
 * response time and the retries.
 */
#include "ads/mediation/ads_event.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"

using orv::AdsEventType;

// ToText prints a type by its name, so a type added to the enum needs its line here too. The names
// repeat the enumerators letter for letter.
DESCRIBE_ENUM(AdsEventType) {
  value("INIT_START", AdsEventType::INIT_START);
  value("INIT_END", AdsEventType::INIT_END);
  value("INTER_REQUEST", AdsEventType::INTER_REQUEST);
  value("INTER_LOAD_SUCCESS", AdsEventType::INTER_LOAD_SUCCESS);
  value("INTER_LOAD_FAILED", AdsEventType::INTER_LOAD_FAILED);
  value("INTER_SHOW_CALLED", AdsEventType::INTER_SHOW_CALLED);
  value("INTER_OPEN", AdsEventType::INTER_OPEN);
  value("INTER_BEFORE_SHOW", AdsEventType::INTER_BEFORE_SHOW);
  value("INTER_SHOW_SUCCESS", AdsEventType::INTER_SHOW_SUCCESS);
  value("INTER_SHOW_FAILED", AdsEventType::INTER_SHOW_FAILED);
  value("INTER_SHOW_EXPIRED", AdsEventType::INTER_SHOW_EXPIRED);
  value("INTER_SCHEDULE_CHECK_EXPIRED", AdsEventType::INTER_SCHEDULE_CHECK_EXPIRED);
  value("INTER_CLICK", AdsEventType::INTER_CLICK);
  value("INTER_CLOSE", AdsEventType::INTER_CLOSE);
  value("INTER_REWARD_RECEIVED", AdsEventType::INTER_REWARD_RECEIVED);
  value("REWARD_ADS_REQUEST", AdsEventType::REWARD_ADS_REQUEST);
  value("REWARD_ADS_LOAD_SUCCESS", AdsEventType::REWARD_ADS_LOAD_SUCCESS);
  value("REWARD_ADS_LOAD_FAILED", AdsEventType::REWARD_ADS_LOAD_FAILED);
  value("REWARD_ADS_SHOW_CALLED", AdsEventType::REWARD_ADS_SHOW_CALLED);
  value("REWARD_ADS_OPEN", AdsEventType::REWARD_ADS_OPEN);
  value("REWARD_ADS_BEFORE_SHOW", AdsEventType::REWARD_ADS_BEFORE_SHOW);
  value("REWARD_ADS_SHOW_SUCCESS", AdsEventType::REWARD_ADS_SHOW_SUCCESS);
  value("REWARD_ADS_SHOW_FAILED", AdsEventType::REWARD_ADS_SHOW_FAILED);
  value("REWARD_ADS_VIDEO_START", AdsEventType::REWARD_ADS_VIDEO_START);
  value("REWARD_ADS_VIDEO_END", AdsEventType::REWARD_ADS_VIDEO_END);
  value("REWARD_ADS_CLICK", AdsEventType::REWARD_ADS_CLICK);
  value("REWARD_ADS_CLOSE", AdsEventType::REWARD_ADS_CLOSE);
  value("REWARD_ADS_REWARD_RECEIVED", AdsEventType::REWARD_ADS_REWARD_RECEIVED);
  // These four stand apart from their groups because the enum numbers them 28 to 31, after the
  // reward events.
  value("INTER_SHOW_READY", AdsEventType::INTER_SHOW_READY);
  value("INTER_SHOW_NOTREADY", AdsEventType::INTER_SHOW_NOTREADY);
  value("REWARD_ADS_SHOW_READY", AdsEventType::REWARD_ADS_SHOW_READY);
  value("REWARD_ADS_SHOW_NOTREADY", AdsEventType::REWARD_ADS_SHOW_NOTREADY);
  value("BANNERADS_REQUEST", AdsEventType::BANNERADS_REQUEST);
  value("BANNERADS_REQUEST_FAILED", AdsEventType::BANNERADS_REQUEST_FAILED);
  value("BANNERADS_REQUEST_SUCCESS", AdsEventType::BANNERADS_REQUEST_SUCCESS);
  value("BANNERADS_READY", AdsEventType::BANNERADS_READY);
  value("BANNERADS_NOT_READY", AdsEventType::BANNERADS_NOT_READY);
  value("BANNERADS_SHOW", AdsEventType::BANNERADS_SHOW);
  value("BANNERADS_HIDE", AdsEventType::BANNERADS_HIDE);
  value("BANNERADS_CLICK", AdsEventType::BANNERADS_CLICK);
}

std::string orv::ToText(const AdsEvent& event) {
  const std::string type(engine::EnumName(event.type));
  // The other fields are dropped here, an error included: an INIT_START without a network reads
  // just "INIT_START".
  if (event.adsNetworkId.empty()) return type;
  const std::string start = event.adsNetworkId + " : " + type + " - ";
  // Either a code or a message is enough. Code 3 with "no fill" from a network "net" gives "net :
  // INTER_LOAD_FAILED - errorCode:3 errorMessage:no fill". A code of -1 without a message counts
  // as an error as well.
  if (event.errorCode != 0 || !event.errorMessage.empty())
    return start + "errorCode:" + std::to_string(event.errorCode) + " errorMessage:" + event.errorMessage;
  // Reached only without an error, so the line of a failed load that carries a code or message
  // doesn't show its retries. After two failures a success ends in "retryCount:2", if the event
  // was given that count.
  return start + "responseTime:" + engine::ToText(event.responseTime) +
         " retryCount:" + std::to_string(event.retryCount);
}
