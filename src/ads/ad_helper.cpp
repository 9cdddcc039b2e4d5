#include "ads/ad_helper.h"

#include "ads/ads_v2.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

using orv::AdsEventType;

namespace {

constexpr double kPatience = 7;  // seconds without an answer

// The message that grants what was watched for, or none where that needs nobody else.
std::optional<MessageBusType> GrantOf(TypeReward type) {
  if (type == TypeReward::ContinueGame) return MessageBusType::RewardForContinueGame;
  if (type == TypeReward::ExtraRevivePackage) return MessageBusType::RewardForExtraRevivePackage;
  return std::nullopt;
}

}  // namespace

void AdHelper::StartCoroutine_ShowFullAds(Action showPromotion, const std::string& from,
                                          Action closeCallBack) {
  LogInfo("an ad is asked for at " + from);
  const auto isOver = std::make_shared<bool>(false);
  const auto end = [=, placement = rewardVideoPlacementId](AdsEventType type) {
    if (std::exchange(*isOver, true)) return;
    orv::AdsV2::eventHook()({type, placement});
    if (type == AdsEventType::INTER_SHOW_FAILED && showPromotion) showPromotion();
    if (closeCallBack) closeCallBack();
  };
  DelayedCall watch = CallLater(kPatience, [end] { end(AdsEventType::INTER_SHOW_FAILED); });
  adNetwork().ShowInterstitial([=](AdNews news) mutable {
    watch.Stop();
    if (news == AdNews::NotReady) end(AdsEventType::INTER_SHOW_NOTREADY);
    if (news == AdNews::Failed) end(AdsEventType::INTER_SHOW_FAILED);
    if (news == AdNews::Shown && !*isOver) orv::AdsV2::eventHook()({AdsEventType::INTER_SHOW_SUCCESS, ""});
    if (news == AdNews::Closed) end(AdsEventType::INTER_CLOSE);
  });
}

void AdHelper::ShowRewardedVideoAds(TypeReward type, const std::string& /*fromScene*/,
                                    const std::string& placementId, SongRow song, bool /*selectTheme*/) {
  GlobalService::Instance()->rewardedSongData = std::move(song);
  if (std::exchange(isClicked, true)) return;
  typeReward = type;
  rewardVideoPlacementId = placementId;
  routineTimeOutAds = CallLater(kPatience, [this] { EndRewarded(MessageBusType::ShowRewardTimeOut); });
  adNetwork().ShowRewarded([self = Ref(this)](AdNews news) {
    if (self) self->OnRewarded(news);
  });
}

void AdHelper::OnRewarded(AdNews news) {
  routineTimeOutAds.Stop();
  const auto tell = [this](AdsEventType event) { orv::AdsV2::eventHook()({event, rewardVideoPlacementId}); };
  switch (news) {
    case AdNews::NotReady:
      tell(AdsEventType::REWARD_ADS_SHOW_NOTREADY);
      return EndRewarded(MessageBusType::ShowRewardFail);
    case AdNews::Failed:
      tell(AdsEventType::REWARD_ADS_SHOW_FAILED);
      return EndRewarded(MessageBusType::ShowRewardFail);
    case AdNews::Shown:
      return tell(AdsEventType::REWARD_ADS_SHOW_SUCCESS);
    case AdNews::Rewarded:
      tell(AdsEventType::REWARD_ADS_REWARD_RECEIVED);
      if (typeReward == TypeReward::Ruby)
        PlayerDataService::Instance()->AddRuby(ConfigManager::Instance()->configs->videoAdsRewardRuby);
      if (const auto grant = GrantOf(typeReward)) MessageBus::Announce(Message(*grant));
      return MessageBus::Announce(Message(MessageBusType::VideoAdsRewarded, typeReward));
    case AdNews::Closed:
      tell(AdsEventType::REWARD_ADS_CLOSE);
      return EndRewarded(MessageBusType::RewardClose);
  }
}

void AdHelper::EndRewarded(MessageBusType outcome) {
  isClicked = false;
  MessageBus::Announce(Message(outcome));
}
