#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "base/bus/message_bus.h"
#include "engine/time/scheduler.h"
#include "services/ad_network.h"

class ConfigSongDataItem;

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

// Asks for ads, and always answers: on the ads' event stream, and for rewards on the message bus.
class AdHelper : public MonoSingleton<AdHelper> {
 public:
  using Action = std::function<void()>;
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  // An ad that fills the screen. `showPromotion` runs when it fails, `closeCallBack` once in every case.
  void StartCoroutine_ShowFullAds(Action showPromotion, const std::string& from, Action closeCallBack = {});
  // One at a time: until it is over others aren't shown.
  void ShowRewardedVideoAds(TypeReward type, const std::string& fromScene, const std::string& placementId,
                            SongRow song = {}, bool selectTheme = false);

  std::pair<int, std::string> songIdToUnlock;  // that the last ad was watched for: number and content id

 private:
  void OnRewarded(AdNews news);
  void EndRewarded(MessageBusType outcome);

  bool isClicked = false;  // a rewarded ad is in progress
  TypeReward typeReward = TypeReward::Ruby;
  std::string rewardVideoPlacementId;
  DelayedCall routineTimeOutAds;
};
