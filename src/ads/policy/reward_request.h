#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/time/event.h"

class ConfigSongDataItem;
struct ConfigCosmeticsShopModel;

// What the player gets for watching.
enum class TypeReward : int32_t {
  Life = 0,
  Ruby = 1,
  UnlockSong = 2,
  GachaKey = 3,
  ContinueGame = 4,
  DubbleCoin = 5,
  DoubleExp = 6,
  SpecialGiftRuby = 7,
  DailyReward = 8,
  AbLevelReward = 9,
  AbTrialSong = 10,
  SongPlayCheckPoint = 11,
  UnlockSpecialSong = 12,
  ImportSong = 13,
  WatchRewardAdsToPlayEndless = 14,
  WatchRewardAdsToPlayWeeklyChallenge = 15,
  X2GiftBox = 16,
  UnlockSelectionThemeV2 = 17,
  RubyOnceTime = 18,
  RoomPasswordDay = 20,
  SongChangeDay = 21,
  ShopItem_Tile = 22,
  ShopItem_Background = 23,
  unlock_theme = 24,
  avatar_unlock = 25,
  SongPackReward = 26,
  ExtraRevivePackage = 27,
};

// What becomes of a request.
enum class RewardVideoResult : int32_t {
  FINISH_REWARD_ADS = 1,
  JUST_CLOSE = 2,
  BEGIN_SHOW = 3,
  CANCEL = 4,
  FAILED = -101,
  TIME_OUT = -102,
  ERROR = -103,
};

// A rewarded ad that is asked for.
struct RewardRequest {
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  TypeReward type = TypeReward::Ruby;
  std::string placementId;
  SongRow song = {};        // that the reports name
  int idSong = -1;          // that it opens
  std::string target = {};  // of other kinds: the trial's song, the theme
  bool selectTheme = false;
  std::shared_ptr<const ConfigCosmeticsShopModel> cosmetic = {};
  // Hears that the video opens, then how it ended, in a later frame than the request. After any end but the
  // reward a late video may still open, and a late reward come. A child is rewarded without a video.
  engine::Handler<RewardVideoResult> answer = [](RewardVideoResult) {};
};

// What the reports call the reward.
std::string RewardName(TypeReward type);
// What a video for diamonds brings at that place.
int DiamondsForVideo(std::string_view placementId);
// Gives it, or tells those who do.
void PayReward(const RewardRequest& request);
