// Ads for a reward: one at a time, and each ends with a message.

#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "ads/ads_v2.h"
#include "ads/policy/daily_videos.h"
#include "ads/policy/diamond_offers.h"
#include "analytics/analytics_helper.h"
#include "audio/play_song_preview_manager.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/discovery_state.h"
#include "session/global_service.h"
#include "session/theme_choice.h"

using Cantrels::SceneManager;
using orv::AdsV2;
using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr const char* kNoVideo = "1226";

// Who is in that experiment waits for a video in a popup, others under the loading overlay.
bool HasWaitingPopup() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_WAITING_ADS_POPUP) >= 0;
}

// Takes the key of a text, not the text itself.
void ShowAdNotice(const char* text) {
  MessageBoxDataModel box(Localization::Get(text), Localization::Get("254"), {});
  SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopup, std::move(box));
}

void Announce(MessageBusType type, Any data = {}) {
  MessageBus::Announce(Message(type, std::move(data)));
}

void LetMusicGoOn() {
  if (const auto previews = PlaySongPreviewManager::Instance()) previews->EndVideo();
}

// Some of the player's requests are reported, by their number.
void CountVideoClick(const std::string& placementId) {
  const auto& reported = GameConst::LOG_VIDEOADS_CLICK_LIST;
  Orvane::Utils::Params params{{"from", placementId}};
  const std::string& section = discoveryState().DiscoverySection;
  if (!section.empty()) params.push_back({"category", section});
  AnalyticsHelper::Instance().LogEventWithNumber("videoads_click", "pref_videoads_click_counter",
                                                 std::vector<int>(reported.begin(), reported.end()),
                                                 std::move(params));
}

}  // namespace

// ---- A request

void AdHelper::ShowRewardedVideoAds(TypeReward type, const std::string& /*fromScene*/,
                                    const std::string& placementId, SongRow song, bool selectTheme) {
  // The id is read before the song is moved into the request. Without a song it is -1.
  const int id = song ? song->id : -1;
  Ask({type, placementId, std::move(song), id, {}, selectTheme});
}

void AdHelper::UnlockSongsWithVideo(const SongRow& song, const std::string& /*fromScene*/,
                                    const std::string& placementId) {
  if (!song) return;
  Ask({TypeReward::UnlockSong, placementId.empty() ? kSpecialSong : placementId, song, song->id});
}

bool AdHelper::IsCapReached(TypeReward type) {
  // A limit of 0 means no cap, and only Ruby requests have one. With a limit of 5 the cap is
  // reached when none are left.
  return type == TypeReward::Ruby && DailyVideos::Limit() > 0 && DailyVideos::Left() < 1;
}

bool AdHelper::HasRewardedVideo(TypeReward type) {
  // A player without ads counts as having a video, since Ask pays such a request without showing
  // one.
  return !IsCapReached(type) && (!AdsHelperV2::HasAds() || AdsV2::Api()->RewardAds_HasCached());
}

// Every request gets a Video of its own, which the timers and events then refer to, so that a late
// result reaches the one who asked for it. The early exits stand before isClicked_ is set, so none
// of them blocks the next request.
void AdHelper::Ask(RewardRequest request) {
  CountVideoClick(request.placementId);
  if (request.type == TypeReward::Ruby) MyOfferWall::Instance()->isLit.Set(false);
  const auto video = std::make_shared<Video>(Video{std::move(request)});
  // The newcomer is cancelled before asked_ is touched, so the request under way keeps its place,
  // its song and its theme.
  if (isClicked_) return void(Tell(*video, RewardVideoResult::CANCEL));
  asked_ = video;
  rewardedSongData = Asked().song;
  EventFromTheme() = Asked().selectTheme ? Asked().placementId : "";
  LogV2::Log(LogV2Type::ADS, "AdsV2 - Event: VideoAds_Click");
  if (IsCapReached(Asked().type)) {
    ShowAdNotice("529");
    Tell(*video, RewardVideoResult::FAILED);
    return Announce(MessageBusType::ShowRewardFail);
  }
  if (!AdsHelperV2::HasAds()) {  // what others watch a video for is a child's at once
    // Holds this request itself, so the right one is paid even if another has been asked for by
    // the time it runs.
    const auto pay = [=, this] { OnVideoRewardResult(video, RewardVideoResult::FINISH_REWARD_ADS); };
    CallLater(0, pay, {.owner = this});
    return;
  }
  PlaySongPreviewManager::Instance()->BeginVideo();
  LogInfo("ShowRewardedVideoAds:" + RewardName(Asked().type));
  // The flags and the timer have to be ready before AskForVideo. An event that arrives within that
  // call may already stop the timer or clear isClicked_, and setting them afterwards would undo
  // that.
  isAllowShowReward_ = isClicked_ = true;
  isRetryAllShowRewardAdsError_ = false;
  StopTimeOut();
  routineTimeOutAds_ = StartRoutine(HasWaitingPopup() ? WaitForAds() : TimeOutAds());
  if (!HasWaitingPopup()) {
    // The callback checks that the helper still exists, and it holds the request it was made for,
    // so a later request isn't told of this one's end.
    SceneManager::Instance()->SetLoadingVisible("video", true, 0, [self = Ref(this), video] {
      if (self) self->isClicked_ = false;
      LetMusicGoOn();
      Tell(*video, RewardVideoResult::TIME_OUT);
    });
  }
  AskForVideo();
}

void AdHelper::GMIronVideoAds() {
  // A blank request takes the place of the last one, whose asker would otherwise be told of this
  // video.
  asked_ = std::make_shared<Video>();
  isRetryAllShowRewardAdsError_ = false;
  isAllowShowReward_ = isClicked_ = true;
  SceneManager::Instance()->SetLoadingVisible("video", true);
  AskForVideo();
  StartRoutine(TimeOutAds());
}

void AdHelper::AskForVideo() {
  // True means that no network took the request. Both waiting routines read it to decide whether
  // to ask again.
  isRetryAllShowRewardAdsError_ = !AdsV2::Api()->RewardAds_Show(Asked().placementId);
}

bool AdHelper::IsLookingForVideo() const {
  return isClicked_ && !AdsV2::Api()->showingAds;
}

// ---- Patience

// Only who hears nothing at all waits for so long.
Routine AdHelper::TimeOutAds() {
  // Seven seconds in all. After six, a request that no network took is asked for once more, and
  // that attempt has the last second.
  co_await RealSeconds(6);
  if (isRetryAllShowRewardAdsError_) AskForVideo();
  co_await RealSeconds(1);
  LogWarning(std::string("TimeOutVideoReward:") + (isClicked_ ? "True" : "False"));
  isClicked_ = false;
  LetMusicGoOn();
  SceneManager::Instance()->SetLoadingVisible("video", false);
  if (isRetryAllShowRewardAdsError_) {
    // The notice below is the only one the player should see, so a failure that arrives later ends
    // quietly in OnVideoRewardResult.
    isAllowShowReward_ = false;
    ShowAdNotice(kNoVideo);
  }
  Tell(*asked_, RewardVideoResult::TIME_OUT);
  Announce(MessageBusType::ShowRewardTimeOut);
}

// Asks once a second. A video that comes ends this.
Routine AdHelper::WaitForAds() {
  const float patience = ConfigManager::Instance()->configsFrb->TotalWaitingAds;
  SceneManager::Instance()->SetLoadingVisible("video", false);
  SV_Root::Instance()->LoadPopup("WaitingAdsPopup");
  LogError("WaitingAds Still need to waiting for ads");
  // The first attempt is made by Ask. With a patience of 5 this makes four more, after 1, 2, 3 and
  // 4 seconds, and the wait below completes the fifth. A patience of 1 or less means no further
  // attempt.
  for (float waited = 1; waited < patience; ++waited) {
    co_await RealSeconds(1);
    LogError("WaitingAds Begin call retry");
    AskForVideo();
    // A network has taken the request, so its events decide the end from here on, and no time-out
    // follows.
    if (!isRetryAllShowRewardAdsError_) co_return LogError("WaitingAds Call Break Here");
  }
  co_await RealSeconds(1);
  OnVideoRewardResult(asked_, RewardVideoResult::TIME_OUT);
}

void AdHelper::OnWaitingAdsCancel(Message&) {
  // Goes the way of any other end, which stops the repeated asking and lets the next request in.
  OnVideoRewardResult(asked_, RewardVideoResult::CANCEL);
}

// ---- The end

void AdHelper::HandleRewardEvent(orv::AdsEventType type) {
  using enum orv::AdsEventType;
  switch (type) {
    // Later events of this video belong to this request even if asked_ has moved on by then. The
    // timer stops because a video that was taken is no longer given up.
    case REWARD_ADS_SHOW_READY: accepted_ = asked_; return StopTimeOut();
    case REWARD_ADS_SHOW_NOTREADY:
      // Under the popup this is no end, since WaitForAds asks again. Under the overlay the request
      // fails at once.
      if (!HasWaitingPopup()) OnVideoRewardResult(asked_, RewardVideoResult::FAILED);
      return;
    case REWARD_ADS_SHOW_FAILED: return OnVideoRewardResult(accepted_, RewardVideoResult::FAILED);
    case REWARD_ADS_OPEN:
    case REWARD_ADS_SHOW_SUCCESS:
      // The reward and the close are matched to this one, and no longer to whatever was accepted
      // since.
      opened_ = accepted_;
      SceneManager::Instance()->SetLoadingVisible("video", false);  // it would lie over the video
      Tell(*opened_, RewardVideoResult::BEGIN_SHOW);
      return;
    case REWARD_ADS_REWARD_RECEIVED:
      return OnVideoRewardResult(opened_, RewardVideoResult::FINISH_REWARD_ADS);
    case REWARD_ADS_CLOSE:
      OnVideoRewardResult(opened_, RewardVideoResult::JUST_CLOSE);
      return Announce(MessageBusType::RewardClose);
    default: return;
  }
}

// Each opening has one end, and nothing follows a reward.
bool AdHelper::Tell(Video& video, RewardVideoResult result) {
  using enum RewardVideoResult;
  const bool isEnd = result != BEGIN_SHOW && result != FINISH_REWARD_ADS;
  // After a TIME_OUT a second end is dropped, but a BEGIN_SHOW still passes and makes room for a
  // new end. A reward passes even after JUST_CLOSE, while a JUST_CLOSE after the reward is
  // dropped.
  if (video.told == FINISH_REWARD_ADS || (isEnd && video.told != BEGIN_SHOW)) return false;
  video.told = result;
  // The answer is copied, so it can still be called if the request is gone by the time the posted
  // call runs. Saving comes after the answer, which may have changed the player's data.
  const auto tell = [answer = video.request.answer, result] {
    answer.Call("answer to a request", result);
    if (result == FINISH_REWARD_ADS) PlayerDataService::Instance()->ForceSave(false);  // what it gave
  };
  // An opening is told at once: the game may stand still under the video. None opens inside the request.
  result == BEGIN_SHOW ? tell() : PostToMain(tell);
  return true;
}

void AdHelper::OnVideoRewardResult(const VideoRef& video, RewardVideoResult result) {
  // A late result must leave the timer, the overlay and isClicked_ alone, as they belong to the
  // newer request.
  const bool isLast = video == asked_;  // else it is late, and another may be under way
  if (isLast) {
    StopTimeOut();
    isClicked_ = false;
    SceneManager::Instance()->SetLoadingVisible("video", false);
    // A video that has brought its reward is still to be closed.
    if (result != RewardVideoResult::FINISH_REWARD_ADS) LetMusicGoOn();
  }
  const bool isNews = Tell(*video, result);
  switch (result) {
    case RewardVideoResult::FINISH_REWARD_ADS:
      // A reward reported twice for one request is paid once, because Tell finds the second no
      // news.
      if (isNews) PayReward(video->request);
      return;
    case RewardVideoResult::JUST_CLOSE:
    case RewardVideoResult::BEGIN_SHOW:
      LogWarning("Video function extra");
      // True tells the popup that a video came. The failures below send false.
      if (isLast && HasWaitingPopup()) Announce(MessageBusType::WaitingAdsCallback, true);
      return;
    // Who cancels gets no notice, only the message.
    case RewardVideoResult::CANCEL: return Announce(MessageBusType::ShowRewardFail);
    default: break;
  }
  if (!isAllowShowReward_) return;
  if (HasWaitingPopup()) {
    Announce(MessageBusType::WaitingAdsCallback, false);
  } else {
    ShowAdNotice(kNoVideo);
  }
  Announce(MessageBusType::ShowRewardFail);
}

// ---- Offers of other makers. None opens, which the player is told.

void AdHelper::ShowOfferWall(const std::string& fromSrc) {
  constexpr double kPatience = 8;  // seconds
  if (!ConfigManager::Instance()->configs->ENABLE_OFFERWALL) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("OW_launch", "From", fromSrc);
  SceneManager::Instance()->SetLoadingVisible("video", true);
  // A second launch starts the eight seconds afresh. The older watch would otherwise take the
  // overlay away too early.
  offerWallWatch_.Stop();
  const auto giveUp = [] {
    SceneManager::Instance()->SetLoadingVisible("video", false);
    ShowAdNotice(kNoVideo);
  };
  offerWallWatch_ = CallLater(kPatience, giveUp, {.owner = this});
}
