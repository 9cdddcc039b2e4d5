#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "ads/mediation/ads_event.h"
#include "ads/policy/reward_request.h"
#include "base/bus/message_bus.h"
#include "engine/time/routine.h"

// Asks for ads by the game's rules, and always answers: on the ads' event stream, and for rewards to who
// asked. The message bus tells everybody of them, too.
class AdHelper : public MonoSingleton<AdHelper> {
 public:
  using Action = std::function<void()>;
  using SongRow = RewardRequest::SongRow;

  // ---- Ads that fill the screen

  // `closeCallBack` runs once in every case, in a later frame: when there is no ad, or when it is over.
  void StartCoroutine_ShowFullAds(Action showPromotion, const std::string& from, Action closeCallBack = {});
  // The same on the way to a reward: `showPromotion` runs when no ad is shown. The end of one that is shown
  // is told on the event stream.
  void ShowFSAdsForReward(const Action& showPromotion, const std::string& from);
  bool isAdUncounted = false;           // one was seen, and its note isn't lit yet
  std::string fullads_call_from_scene;  // who asked for the last one that was shown

  bool CheckHasPassISAdsInterval() const;  // since the last ad
  void CheckAndResetLastTimeAdsShown(std::string_view type);
  static bool CheckShowFullAdsUniqueSong();  // enough songs are known
  static bool IsActiveABShowFullAdsUniqueSong();
  static int UniqueSongShowFullAds();
  static int AdsIntervalOption();
  static bool CanRetryShowAds();
  static bool HasStartedEnough();  // songs, for ads that fill the screen
  static void FireEventCountImpTotal(bool isReward);

  // ---- Ads for a reward. One at a time: until it is over, others aren't shown and change nothing.

  static constexpr const char* kSpecialSong = "Special song";  // the place of who names none
  void Ask(RewardRequest request);
  const RewardRequest& Asked() const { return asked_->request; }  // the last one
  void ShowRewardedVideoAds(TypeReward type, const std::string& fromScene, const std::string& placementId,
                            SongRow song = {}, bool selectTheme = false);
  // Whether one would come at once: for who offers it unasked.
  static bool HasRewardedVideo(TypeReward type);
  // Where they come from is of no interest to most.
  void UnlockSongsWithVideo(int id, const std::string& /*fromScene*/) {
    Ask({TypeReward::UnlockSong, kSpecialSong, {}, id});
  }
  void UnlockSongsWithVideo(const SongRow& song, const std::string& fromScene,
                            const std::string& placementId);
  void UnlockSpecialSongsWithVideo(int id, const std::string& /*fromScene*/, const std::string& placementId) {
    Ask({TypeReward::UnlockSpecialSong, placementId, {}, id});
  }
  void TrialSongWithVideo(const std::string& songId, const std::string& fromScene) {
    const char* const placement = fromScene == "Album" ? "trial_albumtab" : "trial_songlist";
    Ask({TypeReward::AbTrialSong, placement, {}, -1, songId});
  }
  void WatchRewardAdsToPlayEndless(int id, const std::string& /*fromScene*/, const std::string& placementId) {
    Ask({TypeReward::WatchRewardAdsToPlayEndless, placementId, {}, id});
  }
  void WatchRewardAdsToPlayWeeklyChallenge(int id, const std::string& /*fromScene*/,
                                           const std::string& placementId) {
    Ask({TypeReward::WatchRewardAdsToPlayWeeklyChallenge, placementId, {}, id});
  }
  void UnlockSongPackRewardVideo(const std::string& /*fromScene*/, const std::string& placementId) {
    Ask({TypeReward::SongPackReward, placementId});
  }
  void WatchRWToX2GiftBox(const std::string& /*fromScene*/, const std::string& placementId) {
    Ask({TypeReward::X2GiftBox, placementId});
  }
  void WatchAdsSelectionThemeV2(const std::string& nameTheme, const std::string& /*fromScene*/,
                                const std::string& placementId) {
    Ask({TypeReward::UnlockSelectionThemeV2, placementId, {}, -1, nameTheme, true});
  }

  bool IsLookingForVideo() const;  // for the last request; it has neither begun nor failed yet
  TypeReward GetTypeReward() const { return Asked().type; }
  std::string CurrentVideoAdReward() const { return RewardName(Asked().type); }
  std::pair<int, std::string> songIdToUnlock;  // that the last ad has won: number and content id
  bool isWatchAdSOTD = false;                  // that was today's song
  SongRow rewardedSongData;                    // of the last request, until its video is over

  // ---- For testers: at once, whatever the rules say

  void GMAds();  // tries again later
  void GMIronAds();
  void GMIronVideoAds();

  // ---- Offers of other makers

  void ShowOfferWall(const std::string& fromSrc);

  void OnCreated() override;

 private:
  Routine ShowFullAds(std::string from, Action closeCallBack);
  bool MayShowFullAds() const;
  bool HasFullAd();
  bool ShowFullAd(const std::string& from);
  // What comes after an ad that fills the screen.
  struct ShownAd {
    Action closed, failed;
  };
  void EndFullAds(Action ShownAd::*end);

  static bool IsCapReached(TypeReward type);
  void AskForVideo();
  Routine TimeOutAds();
  Routine WaitForAds();
  void StopTimeOut() { StopRoutine(routineTimeOutAds_); }
  // A request, and what was told last to who made it.
  struct Video {
    RewardRequest request;
    RewardVideoResult told = RewardVideoResult::BEGIN_SHOW;
  };
  using VideoRef = std::shared_ptr<Video>;
  static bool Tell(Video& video, RewardVideoResult result);  // whether it is news
  void OnVideoRewardResult(const VideoRef& video, RewardVideoResult result);
  void OnWaitingAdsCancel(Message&);
  void HandleEvent(const orv::AdsEvent& event);
  void HandleRewardEvent(orv::AdsEventType type);

  double lastTimeISAdsShown_ = 0;  // real time since the start
  bool isFullAdAccepted_ = false;  // by a network, in the present call
  std::vector<ShownAd> shownAds_;

  // The last one, the last that a network took, and the last whose video opened. A video can be late, and a
  // reward come after the close, while another request is under way.
  VideoRef asked_ = std::make_shared<Video>(), accepted_ = asked_, opened_ = asked_;
  bool isClicked_ = false;                     // a request is under way
  bool isAllowShowReward_ = false;             // its failure is told to the player
  bool isRetryAllShowRewardAdsError_ = false;  // no network had a video
  RoutineHandle routineTimeOutAds_;
  DelayedCall offerWallWatch_;
};
