// What each kind of reward is, and how it is paid.

#include "ads/ad_helper.h"
#include "ads/policy/daily_videos.h"
#include "ads/policy/reward_request.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "base/logging/log_v2.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "playerdata/double_experience.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

namespace {

using Bus = MessageBusType;

const GameConfigFirebase& Remote() {
  return *ConfigManager::Instance()->configsFrb;
}
void Tell(MessageBusType type, Any data = {}) {
  MessageBus::Announce(Message(type, std::move(data)));
}

// Adds the diamonds and logs them as From_Video_Rewarded in one step, so that the kinds paid
// through it can't give the one without the other.
void GiveDiamonds(int amount) {
  PlayerDataService::Instance()->AddRuby(amount, false);
  LogActionService::Instance()->logRubyReceive(amount, RubyReceiveType::From_Video_Rewarded);
}

void PayRuby(const RewardRequest& request) {
  GiveDiamonds(DiamondsForVideo(request.placementId));
  // RewardRubyCount goes out only when Spend() returns true. LableLimitVideo hears it and rebuilds
  // its "(left/limit)" text, so the spending has to come first.
  if (DailyVideos::Spend()) Tell(Bus::RewardRubyCount);
}

void PayUnlockSong(const RewardRequest& request) {
  // For a song already owned nothing is announced here and the fields of AdHelper stay as they
  // were. PayReward still goes on to VideoAdsRewarded and the save.
  if (PlayerDataService::Instance()->IsSongPurchased(std::to_string(request.idSong))) return;
  AdHelper& ads = *AdHelper::Instance();
  ads.isWatchAdSOTD = request.placementId == "sotd_banner";
  // Who asks for a number alone plays the song itself: no card takes it.
  ads.songIdToUnlock = {};
  // Filled before UnlockSongWithVideo goes out, so that whoever hears it finds the ids of this
  // request and not those of an earlier one.
  if (request.song) ads.songIdToUnlock = {request.idSong, request.song->qrdID};
  Tell(Bus::UnlockSongWithVideo, request.idSong);
}

void PayDubbleCoin(const RewardRequest&) {
  const Counter& hits = counter();
  // The product is cut to a whole number before 1 is added: 101 hits at 0.5 a tile make 50.5, then
  // 50, then 51 coins. Without a hit the player still gets 1. The counter is read at payout, so
  // the hits must still stand in it.
  PlayerDataService::Instance()->AddCoin(
      int(Remote().coinPerTile * float(hits.perfect + hits.good + hits.bad)) + 1);
}

void PayDoubleExp(const RewardRequest&) {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("1st_VideoAdspopup_show");
  DoubleExperience::BeginFirst();
}

void PayDailyReward(const RewardRequest&) {
  const GameConfigFirebase::DailyAdOffer offer = Remote().dailyAdOffer();
  PlayerDataService& player = *PlayerDataService::Instance();
  player.UpdateStateDailyRewardAds(true);
  // Goes straight to AddRuby, so unlike GiveDiamonds it writes no From_Video_Rewarded entry.
  player.AddRuby(offer.diamonds, false);
  player.AddCoin(offer.coins);
}

void PaySongPack(const RewardRequest&) {
  PlayerDataService::Instance()->OnClaimSongPackReward();
  Tell(Bus::UnlockSongPackReward);
}

// It stays open also when whoever asked for it has gone.
void PayAvatar(const RewardRequest& request) {
  Profile().AddUnlockAvatar(request.target);
  Tell(Bus::UnlockAvatar, request.target);
}

// The message is a template argument so that each one yields a plain function of the type that
// RewardKind::pay holds. The next two work alike and add idSong, which is -1 if the request set
// none, or target, which may be empty.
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
// Each TypeReward needs a row here, as KindOf dereferences what the search finds without a test
// for the end. The order is free, since the search goes by type. The lambdas capture nothing,
// which lets them turn into function pointers, and they read their amounts from the config when
// they pay.
constexpr RewardKind kKinds[] = {
    {TypeReward::Life, "item", NothingElse},
    {TypeReward::Ruby, "currency", PayRuby},
    {TypeReward::UnlockSong, "song_unlock", PayUnlockSong},
    {TypeReward::GachaKey, "item", NothingElse},
    {TypeReward::ContinueGame, "revive", TellOnly<Bus::RewardForContinueGame>},
    {TypeReward::DubbleCoin, "currency_x2", PayDubbleCoin},
    {TypeReward::DoubleExp, "exp_x2", PayDoubleExp},
    {TypeReward::SpecialGiftRuby, "currency",
     [](const RewardRequest&) { GiveDiamonds(Remote().videoAdsSpecialGiftRuby); }},
    {TypeReward::DailyReward, "daily_reward", PayDailyReward},
    {TypeReward::AbLevelReward, "level_reward", TellOnly<Bus::ClaimLevelReward>},
    {TypeReward::AbTrialSong, "ab_trial_song", TellTarget<Bus::TrialSong>},
    {TypeReward::SongPlayCheckPoint, "play_checkpoint", NothingElse},
    {TypeReward::UnlockSpecialSong, "song_unlock", NothingElse},
    {TypeReward::ImportSong, "ImportSong", NothingElse},
    {TypeReward::WatchRewardAdsToPlayEndless, "play_endless", TellSong<Bus::WatchRewardAdsToPlayEndless>},
    {TypeReward::WatchRewardAdsToPlayWeeklyChallenge, "WatchRewardAdsToPlayWeeklyChallenge",
     TellSong<Bus::WatchRewardAdsToPlayWeeklyChallenge>},
    {TypeReward::X2GiftBox, "gift_x2", TellOnly<Bus::X2GiftBox>},
    {TypeReward::UnlockSelectionThemeV2, "theme_unlock", TellTarget<Bus::UnlockSelectionThemeV2>},
    {TypeReward::RubyOnceTime, "currency",
     [](const RewardRequest&) {
       GiveDiamonds(ConfigManager::Instance()->configs->videoAdsRewardRubyLimitTime);
     }},
    {TypeReward::RoomPasswordDay, "bm_room_password", TellOnly<Bus::RoomPasswordDay>},
    {TypeReward::SongChangeDay, "bm_song_search", TellOnly<Bus::SongChangeDay>},
    {TypeReward::ShopItem_Tile, "tile", TellOnly<Bus::ShopItem>},
    {TypeReward::ShopItem_Background, "background", TellOnly<Bus::ShopItem>},
    {TypeReward::unlock_theme, "unlock_theme", TellOnly<Bus::UnlockTheme>},
    {TypeReward::avatar_unlock, "avatar_unlock", PayAvatar},
    {TypeReward::SongPackReward, "song_pack_reward", PaySongPack},
    {TypeReward::ExtraRevivePackage, "multi_revive", TellOnly<Bus::RewardForExtraRevivePackage>},
};

const RewardKind& KindOf(TypeReward type) {
  return *std::ranges::find(kKinds, type, &RewardKind::type);
}

}  // namespace

// An empty placement takes the remote amount, any other the one from configs. Zero counts as not
// set: with both at 0, "diamond_songlist" brings 5 and an empty placement 10. PayRuby asks here
// too, so a caption that uses this function agrees with the payout as long as it passes the same
// placement.
int DiamondsForVideo(std::string_view placementId) {
  constexpr int kUsuallyHere = 5, kUsuallyAnywhere = 10;
  const int here = ConfigManager::Instance()->configs->videoAdsRewardRuby,
            anywhere = Remote().videoAdsRewardRuby;
  if (placementId.empty()) return anywhere == 0 ? kUsuallyAnywhere : anywhere;
  return here == 0 ? kUsuallyHere : here;
}

// Can't be turned back into a type: Ruby, SpecialGiftRuby and RubyOnceTime are all "currency", and
// Life and GachaKey are both "item".
std::string RewardName(TypeReward type) {
  return KindOf(type).name;
}

void PayReward(const RewardRequest& request) {
  const RewardKind& kind = KindOf(request.type);
  LogV2::Log(LogV2Type::ADS, std::string("AdsV2 - Event: VideoAds_RewardType ") + kind.name);
  // The kind pays first, then VideoAdsRewarded tells those who act on the type alone, and the save
  // comes last so that it takes in what was just paid.
  kind.pay(request);
  Tell(Bus::VideoAdsRewarded, request.type);
  PlayerDataService::Instance()->ForceSave(true);
}
