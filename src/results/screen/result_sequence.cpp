// Adverts and popups around a result. Whatever they do, the presentation comes, once.

#include "actions/home_questions.h"
#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "ads/policy/ad_after_loss.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/framework/game_config_manager.h"
#include "config/holder/small_records.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "missions/quest_manager.h"
#include "navigation/view_stack/sv_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "results/screen/result_scene_controller.h"
#include "rewards/ads/progression_fs_reward.h"
#include "rewards/ads/reward_song_ui.h"
#include "rewards/box_collect_controller.h"
#include "rewards/level/level_up_vfx_popup.h"
#include "session/global_service.h"

using orv::AdsEventType;
using Orvane::LevelUpVFXPopup;

namespace {

// How long a run has to be for an advert after it, in seconds. Later experiments go first.
int ShortestRunForAd() {
  const AbtestController& tests = *AbtestController::Instance();
  // Text that isn't a number counts as 0, and then no run is too short.
  const auto read = [](std::string_view text) { return int(ParseInt(text).value_or(0)); };
  constexpr int kPaced = 2;  // the options before it change nothing
  if (tests.GetOptionAb(ABName::AB_FS_PACING) >= kPaced)
    return read(tests.GetDataOptionAb(ABName::AB_FS_PACING));
  const std::vector<std::string> revive =
      Split(tests.GetDataOptionAb(ABName::AB_NO_AD_FREE_REVIVE_SONG_START), ',');
  // Only a list of exactly two parts counts, and its first is the length: "30,1" would give 30.
  // Anything else falls through to the oldest setting below.
  if (revive.size() == 2) return read(revive[0]);
  return read(tests.GetDataOptionAb(ABName::AB_NO_AD_SONG_START3));
}

bool MayShowAd(const RunResult& run) {
  // The limit itself is enough: with 30 seconds, a run of 29.5 gets no advert and one of 30 may.
  if (run.isEndlessRefused || run.seconds < float(ShortestRunForAd())) return false;
  return !IsAdAfterLossTooSoon() && AdHelper::HasStartedEnough();
}

// Whoever has played enough songs of a level is invited to the weekly challenge, once.
bool IsChallengePromoteDue() {
  const auto& feature = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->ChallengePromoteConfig;
  // The cheap questions come first, so the player's songs are gone through only while the
  // invitation is still possible.
  if (!feature.IsEnabled() || preferences().GetInt("CHALLENGE_PROMOTE_SHOW_KEY") == 1 ||
      !AskedByHome().isWeeklyChallengeNew())
    return false;
  std::map<std::string, int> plays;  // of songs of each level
  for (const auto& [key, record] : Profile().PlayerSongs()) {
    // Songs never played, and those that can't be found any more, add nothing.
    const SongRow song = record->playedCount > 0 ? AskedByProfile().findSong(key) : nullptr;
    // Levels are counted in lower case: 3 plays under "Easy" and 4 under "easy" make 7.
    if (song) plays[ToLower(song->typeSong)] += record->playedCount;
  }
  const auto isReached = [&](const auto& filter) {
    // A level nobody has played reads as 0 plays. Reaching the amount for one level is enough.
    return plays[ToLower(filter.DifficultyTag)] >= filter.Amount;
  };
  return std::ranges::any_of(feature.Config()->SongDifficultyHistory, isReached);
}

}  // namespace

namespace Orvane::Cantrels {

void ResultSceneController::AskForAd() {
  constexpr const char* kHadResult = "OFF_ADS_TUTORIAL";
  // Has to be read before the next line writes the key, or no result would count as the first.
  const bool isFirst = !preferences().Has(kHadResult);
  preferences().SetInt(kHadResult, 1);
  const bool mayShow = MayShowAd(*run_);
  if (ConfigManager::Instance()->configsFrb->GetFSCommercialBreakType() == FSCommercialBreakType::NEW) {
    // The screen may be gone when this is called, so the reference is tested before use.
    const auto goOn = [self = Ref(this)] {
      if (self) self->LoadResultPopups();
    };
    // Called even when no advert may show; mayShow tells it so, and going on to the popups is left
    // to goOn.
    return ProgressionFSReward::ShowProgressionFS({mayShow, true, "fs_progression_result", "result", goOn});
  }
  // The first result gets its popups only after an advert that was really shown, so without one
  // there are none.
  if (!mayShow) return isFirst ? void() : LoadResultPopups();
  const char* const placement =
      GlobalService::Instance()->IsChallengeMode() ? "result_challenge" : "result_normal";
  AdHelper::Instance()->StartCoroutine_ShowFullAds({}, placement, [self = Ref(this), isFirst] {
    // On the first result wasAdShown_ decides, which OnAdEvent sets when an advert has come up.
    if (self && (!isFirst || self->wasAdShown_)) self->LoadResultPopups();
  });
}

void ResultSceneController::OnAdEvent(const orv::AdsEvent& event) {
  if (event.type == AdsEventType::INTER_SHOW_SUCCESS) wasAdShown_ = isAdOpen_ = true;
  const bool isClosed = event.type == AdsEventType::INTER_CLOSE;
  // A failed advert frees the screen just as a closed one does; otherwise IsUndisturbed would stay
  // false and Present would wait on.
  if (isClosed || event.type == AdsEventType::INTER_SHOW_FAILED) isAdOpen_ = false;
  if (isClosed && AbtestController::Instance()->GetOptionAb(ABName::AB_REPLACE_BG_MUSIC) >= 0)
    AudioEffectManager::Instance()->ResetBGMusic();
  // Stars that it came over ring again.
  if (!isPresenting_ || _isUsingNewScreen) return;
  // Only the classic result, and only while it is being presented, is hidden as the advert opens
  // and played again once it closes.
  if (event.type == AdsEventType::INTER_OPEN) classicResult->SetHideAnim();
  if (isClosed) classicResult->RetryAnimation();
}

// Those that come while the result is being presented wait for its end.
void ResultSceneController::LoadResultPopups() {
  // Keeps the request for OnPresented. When that calls again isPresenting_ is false, so the same
  // line also clears it.
  arePopupsDue_ = isPresenting_;
  if (isPresenting_ || isLeaving_) return;
  // A new player's tutorial isn't interrupted by the offer of a song.
  if (!isTutorialUI && IsRewardSongDue())
    SV_Root::Instance()->LoadPopup("RewardAdUIPopup", Ref(object()), true);
  if (AskedByHome().isRatingDueAfterResult()) SV_Root::Instance()->LoadPopup("RateMessagePopup", {}, true);
  LevelUpVFXPopup::ShowNews();
  if (const int boxes = Profile().boxes; boxes > 0 && whoPlays().IsGrownUp())
    SV_Root::Instance()->LoadPopup("BoxEventCollecting", BoxCollectController::BoxCollectData{boxes, {}},
                                   true);
}

void ResultSceneController::InviteToChallenge() {
  if (IsChallengePromoteDue()) SV_Root::Instance()->LoadPopup("ChallengePromotePopup", {}, true);
}

// How far they have come, once nothing lies over the result. After boxes home tells it.
Routine ResultSceneController::ShowMissions() {
  const auto isUndisturbed = [this] { return IsUndisturbed(); };
  // OnPresented asks for its popups before it starts this routine, so they are waited for here.
  co_await Until(isUndisturbed);
  AudioEffectManager::Instance()->CheckAudioSession();
  // Asked after the wait, as the player may have pressed a button in the meantime.
  if (isLeaving_ || run_->boxes != 0) co_return;
  QuestManager& missions = *QuestManager::Instance();
  missions.isChanged ? missions.ShowNews() : AskedByHome().showFoundWord();
}

bool ResultSceneController::IsUndisturbed() const {
  // The advert isn't one of the views asked below, so it needs a flag of its own.
  if (isAdOpen_) return false;
  if (!SV_Root::IsInstanceValid()) return true;
  const SV_Root& views = *SV_Root::Instance();
  const auto popups = views.DictManager.find(quillet::sv2::TypeView::POPUP);
  // Popups on show, loading or queued all disturb. Without a manager for popups there is no queue,
  // which counts as an empty one.
  return !views.HavePopup() && !views.LoadingPopup() &&
         (popups == views.DictManager.end() || popups->second->GetViewQueueCount() == 0);
}

}  // namespace Orvane::Cantrels
