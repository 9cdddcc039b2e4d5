// What each kind of reward is, and how it is paid.

#include "ads/policy/daily_videos.h"
#include "ads/policy/reward_request.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "gameplay/scoring/counter.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

namespace {

using enum MessageBusType;

const GameConfigFirebase& Remote() {
  return *ConfigManager::Instance()->configsFrb;
}
void Tell(MessageBusType type, Any data = {}) {
  MessageBus::Announce(Message(type, std::move(data)));
}

void GiveDiamonds(int amount) {
  PlayerDataService::Instance()->AddRuby(amount, false);
  LogActionService::Instance()->logRubyReceive(amount, RubyReceiveType::From_Video_Rewarded);
}

void PayRuby(const RewardRequest& request) {
  const int here = ConfigManager::Instance()->configs->videoAdsRewardRuby,
            anywhere = Remote().videoAdsRewardRuby;
  if (request.placementId.empty()) {
    GiveDiamonds(anywhere == 0 ? 10 : anywhere);
  } else {
    GiveDiamonds(here == 0 ? 5 : here);
  }
  if (DailyVideos::Spend()) Tell(RewardRubyCount);
}

void PayUnlockSong(const RewardRequest& request) {
  if (!PlayerDataService::Instance()->IsSongPurchased(std::to_string(request.idSong)))
    Tell(UnlockSongWithVideo, request.idSong);
}

void PayDubbleCoin(const RewardRequest&) {
  const Counter& hits = counter();
  PlayerDataService::Instance()->AddCoin(
      int(Remote().coinPerTile * float(hits.perfect + hits.good + hits.bad)) + 1);
}

void PayDoubleExp(const RewardRequest&) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("1st_VideoAdspopup_show");
  preferences().SetText(PreferenceKey::kDoubleExperienceBegan,
                        std::to_string(GlobalService::GetCurrentUTCTime().ticks));
  preferences().Save();
}

void PayDailyReward(const RewardRequest&) {
  const std::vector<int>& offer = Remote().DailyAdOfferReward;
  PlayerDataService& player = *PlayerDataService::Instance();
  player.UpdateStateDailyRewardAds(true);
  player.AddRuby(offer.empty() ? 5 : offer[0], false);
  player.AddCoin(offer.size() < 2 ? 500 : offer[1]);
}

void PaySongPack(const RewardRequest&) {
  PlayerDataService::Instance()->OnClaimSongPackReward();
  Tell(UnlockSongPackReward);
}

template <MessageBusType kMessage>
void TellOnly(const RewardRequest&) {
  Tell(kMessage);
}
template <MessageBusType kMessage>
void TellSong(const RewardRequest& request) {
  Tell(kMessage, request.idSong);
}
template <MessageBusType kMessage>
void TellTarget(const RewardRequest& request) {
  Tell(kMessage, request.target);
}

// Who asked acts on VideoAdsRewarded.
void NothingElse(const RewardRequest&) {}

struct RewardKind {
  TypeReward type;
  const char* name;  // in the reports
  void (*pay)(const RewardRequest&);
};
constexpr RewardKind kKinds[] = {
    {TypeReward::Life, "item", NothingElse},
    {TypeReward::Ruby, "currency", PayRuby},
    {TypeReward::UnlockSong, "song_unlock", PayUnlockSong},
    {TypeReward::GachaKey, "item", NothingElse},
    {TypeReward::ContinueGame, "revive", TellOnly<RewardForContinueGame>},
    {TypeReward::DubbleCoin, "currency_x2", PayDubbleCoin},
    {TypeReward::DoubleExp, "exp_x2", PayDoubleExp},
    {TypeReward::SpecialGiftRuby, "currency",
     [](const RewardRequest&) { GiveDiamonds(Remote().videoAdsSpecialGiftRuby); }},
    {TypeReward::DailyReward, "daily_reward", PayDailyReward},
    {TypeReward::AbLevelReward, "level_reward", TellOnly<ClaimLevelReward>},
    {TypeReward::AbTrialSong, "ab_trial_song", TellTarget<TrialSong>},
    {TypeReward::SongPlayCheckPoint, "play_checkpoint", NothingElse},
    {TypeReward::UnlockSpecialSong, "song_unlock", NothingElse},
    {TypeReward::ImportSong, "ImportSong", NothingElse},
    {TypeReward::WatchRewardAdsToPlayEndless, "play_endless", TellSong<WatchRewardAdsToPlayEndless>},
    {TypeReward::WatchRewardAdsToPlayWeeklyChallenge, "WatchRewardAdsToPlayWeeklyChallenge",
     TellSong<WatchRewardAdsToPlayWeeklyChallenge>},
    {TypeReward::X2GiftBox, "gift_x2", TellOnly<X2GiftBox>},
    {TypeReward::UnlockSelectionThemeV2, "theme_unlock", TellTarget<UnlockSelectionThemeV2>},
    {TypeReward::RubyOnceTime, "currency",
     [](const RewardRequest&) {
       GiveDiamonds(ConfigManager::Instance()->configs->videoAdsRewardRubyLimitTime);
     }},
    {TypeReward::RoomPasswordDay, "bm_room_password", TellOnly<RoomPasswordDay>},
    {TypeReward::SongChangeDay, "bm_song_search", TellOnly<SongChangeDay>},
    {TypeReward::ShopItem_Tile, "tile", TellOnly<ShopItem>},
    {TypeReward::ShopItem_Background, "background", TellOnly<ShopItem>},
    {TypeReward::unlock_theme, "unlock_theme", TellOnly<UnlockTheme>},
    {TypeReward::avatar_unlock, "avatar_unlock", TellOnly<UnlockAvatar>},
    {TypeReward::SongPackReward, "song_pack_reward", PaySongPack},
    {TypeReward::ExtraRevivePackage, "multi_revive", TellOnly<RewardForExtraRevivePackage>},
};

const RewardKind& KindOf(TypeReward type) {
  return *std::ranges::find(kKinds, type, &RewardKind::type);
}

}  // namespace

std::string RewardName(TypeReward type) {
  return KindOf(type).name;
}

void PayReward(const RewardRequest& request) {
  const RewardKind& kind = KindOf(request.type);
  LogV2::Log(LogV2Type::ADS, std::string("AdsV2 - Event: VideoAds_RewardType ") + kind.name);
  kind.pay(request);
  Tell(VideoAdsRewarded, request.type);
}
