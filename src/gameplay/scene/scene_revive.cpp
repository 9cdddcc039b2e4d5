/*
 * Decides what a loss leads to. ProgressWhenGameLose tries its cases in order and the first that
 * fits wins: tutorial and explanation, then free revives and hearts, then the offer while
 * numContinue is below its limit, and at last EndGame. ShowReviveBtn opens the offer and
 * OnCallBackWhenContinueGame takes its answer; GoOn then continues the field, and OnGameResumed
 * logs the revive at the touch that follows. Free revives and failed songs are counted in
 * preferences and outlast the run, while the hearts and numContinue belong to the controller.
 */
#include "ads/ads_helper_v2.h"
#include "ads/policy/ad_after_loss.h"
#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"
#include "gameplay/scene/continue_popup.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/ads/progression_fs_reward.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/run_news.h"
#include "ui/fitting/orv_helpers.h"

// What follows a loss: it is forgiven, or the player is offered to go on, or the run ends.

using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr const char* kFreeRevives = "first_free_revive_count";  // -1: the free one was told of, too
constexpr const char* kPackageAvailable = "is_extra_revive_package_available";
constexpr const char* kSongsFailed = "song_failed_count";
constexpr const char* kTutorialRevives = "free-revive-amount";
constexpr const char* kOffers = PreferenceKey::kReviveOffers;

const GameConfigFirebase& ReviveConfig() {
  return *ConfigManager::Instance()->configsFrb;
}

// 1 when nothing is stored, 0 once taken, and -1 after OnGameResumed has logged it. Sums that use
// it therefore clamp it at 0.
int FreeRevives() {
  return preferences().GetInt(kFreeRevives, 1);
}

// At 0 and -1 nothing is taken and the stored value stays, so the mark for "logged" isn't lost.
bool TakeFreeRevive() {
  const int left = FreeRevives();
  if (left > 0) preferences().SetInt(kFreeRevives, left - 1);
  return left > 0;
}

void Count(const char* key) {
  preferences().SetInt(key, preferences().GetInt(key) + 1);
}

void LogFail(bool canContinue, const char* reviveType) {
  AnalyticsHelper::Instance().LogSongFail(GlobalService::Instance()->CurrentSongPlay(), canContinue,
                                          GamePlayCore::Instance()->reasonGameLose, "normal", reviveType);
}

// After so many failed songs more revives are offered.
bool HasFailedOften() {
  // With a SongFailCount of 3 it takes 5 failures, as 4 isn't more than 3 + 1. Where a package
  // variant is on, ProgressWhenGameLose has counted the present loss before it asks.
  return preferences().GetInt(kSongsFailed) > ReviveConfig().SongFailCount() + 1;
}

bool IsForgivenInTutorial() {
  // With enable set there is no limit and nothing is counted. Otherwise a freeReviveAmount of 2
  // forgives at counts 0 and 1 and refuses at 2.
  if (ReviveConfig().revive_tutorial.enable) return true;
  if (preferences().GetInt(kTutorialRevives) >= ReviveConfig().revive_tutorial.freeReviveAmount) return false;
  Count(kTutorialRevives);
  return true;
}

}  // namespace

// ---- Hearts

bool GamePlaySceneController::SetUpRevive() {
  // Removed first, so that a second call can't add the handler twice and pay the reward double.
  extraRevivePackageManager->OnRewarded.Remove(this, &GamePlaySceneController::OnExtraRevivePackageRewarded);
  if (ReviveConfig().RevivePackageVariant() != 2 || !PlayerDataService::Instance()->isTutorialDone())
    return false;
  extraRevivePackageManager->OnRewarded.Add(this, &GamePlaySceneController::OnExtraRevivePackageRewarded);
  // One heart, and one more while the free revive is unused: 2 for a new player, 1 when the stored
  // count is 0 or -1.
  SetHearts(1 + std::max(FreeRevives(), 0));
  const int failsNeeded = ReviveConfig().SongFailCount();
  // A SongFailCount of 0 shows the package whatever the preferences say. With 3, more than three
  // failures are needed and kPackageAvailable must not have been cleared.
  const bool isPackageShown = failsNeeded == 0 || (preferences().GetInt(kPackageAvailable, 1) != 0 &&
                                                   preferences().GetInt(kSongsFailed) > failsNeeded);
  extraRevivePackageManager->object().SetActive(isPackageShown);
  return isPackageShown;
}

void GamePlaySceneController::SetHearts(int count) {
  _freeReviveCount = count;
  heartGroup->object().SetActive(true);
  heartGroup->SetMax(count);
}

void GamePlaySceneController::OnExtraRevivePackageRewarded() {
  extraRevivePackageManager->object().SetActive(false);
  // Set anew and not added to what is there: a FreeReviveCount of 3 with the free revive unused
  // makes 1 + 3 + 1 = 5 hearts.
  SetHearts(1 + ReviveConfig().FreeReviveCount() + std::max(FreeRevives(), 0));
}

// Tells whether a heart is left, not whether one was taken: from 2 to 1 the loss is forgiven,
// while the last heart goes from 1 to 0 and the answer is false.
bool GamePlaySceneController::TakeHeart() {
  if (_freeReviveCount < 1) return false;
  heartGroup->SetValue(--_freeReviveCount);
  return _freeReviveCount > 0;
}

// Once for nothing, which is shown to the player; then for the hearts that an offer has brought.
bool GamePlaySceneController::HandleRevivePackageVariant1() {
  if (!TakeFreeRevive()) return TakeHeart();
  freeReviveTile->Show();
  return true;
}

// For hearts, of which there is one more until the first was spent.
bool GamePlaySceneController::HandleRevivePackageVariant2() {
  if (_freeReviveCount < 1) return false;
  // The heart is taken in a step of its own, because inside the || below it could be skipped. With
  // 2 hearts and the free revive, the first loss leaves 1 heart and is forgiven; the second leaves
  // 0 and isn't.
  const bool hasMore = TakeHeart();
  return TakeFreeRevive() || hasMore;
}

// ---- The decision

void GamePlaySceneController::ProgressWhenGameLose() {
  if (isOver_) return;
  if (coreGamePlay->IsInTutorial()) return GoOnLater();
  // A true answer means that the explanation is on screen and will call GoOn itself, so nothing
  // more may be started here.
  if (ExplainsLoss()) return;
  const bool isImproved = IsTutorialImproved();
  if (isImproved && !PlayerDataService::Instance()->isTutorialDone() && tutImprov->CheckShowHandTut())
    return GoOnLater();
  if (!isImproved && ContinuePopUpAB_Apr1::IsLedThroughTutorial()) {
    if (IsForgivenInTutorial()) {
      LogFail(true, "free");
      if (ReviveConfig().revive_tutorial.enable) {
        AnalyticsHelper::Instance().LogEventSongReviveImpressionSafetyNet(songItem, "normal");
        // Kept until the next touch, when OnGameResumed logs the revive as one of the safety net.
        isInSafetyNet = true;
      } else {
        AnalyticsHelper::Instance().LogEventSongReviveImpression(songItem, "normal", "free");
      }
      return GoOnLater();
    }
    LogFail(true, "single");
    // Counted for the offer, but not held against maxContinuePerGame: a loss in this branch leads
    // to the offer and not straight to EndGame.
    ++numContinue;
    return ShowReviveBtn();
  }
  const int variant = ReviveConfig().RevivePackageVariant();
  if (variant != 0) Count(kSongsFailed);
  // Read before the two handlers below, since they use up the free revive and the loss would then
  // be logged as "heart".
  const char* const type = FreeRevives() > 0 ? "free" : "heart";
  if ((variant == 1 && HandleRevivePackageVariant1()) || (variant == 2 && HandleRevivePackageVariant2())) {
    AnalyticsHelper::Instance().LogEventSongReviveImpression(songItem, "normal", type);
    LogFail(true, type);
    return GoOnLater();
  }
  // Counting from 0 with a maxContinuePerGame of 3, the losses that make it 1 and 2 bring an
  // offer, and the one that makes it 3 ends the run.
  const bool canContinue = ++numContinue < ReviveConfig().maxContinuePerGame;
  LogFail(canContinue, ShouldShowExtraReviveTile() ? "multi_revive" : "single");
  if (!canContinue) return EndGame("saga_failed");
  if (HasAdAfterLoss()) {
    // By the end of the ad the controller may be gone or the run over, so both are tested before
    // the offer opens.
    const auto goOn = [self = Ref(this)] {
      NoteAdAfterLoss();
      if (self && !self->isOver_) self->ShowReviveBtn();
    };
    hasShownAdAfterLoss_ = true;
    return ProgressionFSReward::ShowProgressionFS({true, false, "fs_progression_song_fail", "fail", goOn});
  }
  ShowReviveBtn();
  AnalyticsHelper::Instance().LogEventSongReviveImpression(songItem, "normal", "ads");
}

bool GamePlaySceneController::HasAdAfterLoss() const {
  const AdSongFail& ad = ReviveConfig().ad_song_fail;
  // The seconds are cut to a whole number and must exceed the limit: with an interval_start of 30,
  // a loss at 30.9 seconds brings no ad and one at 31 does.
  return ad.isFSAdType() && int(Time().RealTime() - _startPlayTime) > ad.interval_start &&
         !(ad.first_fail_only && hasShownAdAfterLoss_);
}

bool GamePlaySceneController::ExplainsLoss() {
  if (!musicTut || !coreGamePlay->CheckCorrectLoseTileMusicTut(nullptr)) return false;
  // Takes the kind out and leaves 0 behind, so that the next loss doesn't find the same one again.
  const int kind = std::exchange(MidiGeneratorNew::played().music_tut, 0);
  musicTut->ShowActionTut(kind, [self = Ref(this)] {
    if (self && !self->isOver_) self->GoOn();
  });
  return true;
}

void GamePlaySceneController::GoOn() {
  ++timesContinued_;
  // Marks the next resume as one after a revive, since OnGameResumed also hears of others. Set
  // before Continue, so that it is there when the field reports.
  isRevived_ = true;
  coreGamePlay->Continue();
}

// The touch that went on was on that tile already.
void GamePlaySceneController::PlayMissed() {
  // Both tiles of a pair are hit, each at a point half its height above its position.
  for (const Ref<TileBase>& tile : GamePlayLoseLogic::Instance()->GetDualLowestTile())
    tile->Hit(tile->object().Position() + Vec3(0, tile->tileSizeY / 2));
}

// Leaves the loss on screen for one second of game time. The run may end meanwhile, so isOver_ is
// tested again; taps are let through after the field has been continued. The lambda holds a bare
// this and relies on the owner named in CallLater.
void GamePlaySceneController::GoOnLater() {
  constexpr double kLossShown = 1;  // seconds
  const auto goOn = [this] {
    if (isOver_) return;
    GoOn();
    coreGamePlay->lockTap = false;
  };
  CallLater(kLossShown, goOn, {.owner = this, .gameTime = true});
}

bool GamePlaySceneController::ShouldShowExtraReviveTile() const {
  return ReviveConfig().RevivePackageVariant() == 1 && !isExtraReviveClaimed &&
         preferences().GetInt(kPackageAvailable, 1) != 0 && HasFailedOften();
}

// ---- The offer

void GamePlaySceneController::ShowReviveBtn() {
  const bool hasTile = ContinuePopUpAB_Apr1::IsActiveABReviveTile();
  Count(kOffers);
  // Must be set before UpdateReviveTile, because the tile decides by continue_count whether to
  // show its restart button.
  counter().continue_count = numContinue;
  const auto answer = [self = Ref(this)](bool isContinue) {
    if (self) self->OnCallBackWhenContinueGame(isContinue);
  };
  const ProgressLose lose{answer, numContinue, hasTile ? reviveTile : nullptr};
  Cantrels::SceneManager& scenes = *Cantrels::SceneManager::Instance();
  if (hasTile) {
    // Comes before the popup, since it puts the tile in the place that OnShowPopup passes on.
    UpdateReviveTile();
    scenes.OpenPopupNoShield(Scenes::ContinuePopupABApr1, lose);
    ContinuePopUpAB_Apr1::OnShowPopup()(reviveTile->object().Position().XY(),
                                        coreGamePlay->cam->object().Position().XY());
  } else {
    scenes.OpenPopup(Scenes::ContinuePopupABApr1, lose);
  }
  if (PlayerDataService::Instance()->isTutorialDone()) AdsHelperV2::ShowBanner("", "", true);
}

void GamePlaySceneController::UpdateReviveTile() {
  const TileBase* const missed = GamePlayLoseLogic::Instance()->GetLowestTile();
  if (!missed) return;
  reviveParent->SetActive(true);
  runNews().isReviveShown = true;
  ShowNextScore();
  // Tested from the top: an early loss is free even if the extra revives could be offered as well.
  const ReviveType type = counter().time_played < GamePlayCore::FreeReviveTime() ? ReviveType::Free
                          : ShouldShowExtraReviveTile()                          ? ReviveType::ExtraRevive
                                                                                 : ReviveType::Normal;
  reviveTile->Refresh(type, LaneToRevive(*missed), ReviveConfig().FreeReviveCount());
  if (type == ReviveType::Free)
    AnalyticsHelper::Instance().LogEventSongReviveImpressionSafetyNet(songItem, "normal");
}

void GamePlaySceneController::ShowNextScore() {
  nextRank->Show(songItem.get());
  // In the half of the view that the line isn't in.
  SceneObject& card = nextRank->object();
  const bool isLineLow = coreGamePlay->perfectLine->LocalPosition().y < 0;
  const Vec3 place = card.LocalPosition();
  // The absolute value makes the result the same however often this runs: a card at 300 or -300
  // goes to 300 for a low line and to -300 for a high one.
  OrvHelpers::SetLocalPosition(card, place.x, isLineLow ? std::abs(place.y) : -std::abs(place.y));
}

void GamePlaySceneController::OnCallBackWhenContinueGame(bool isContinue) {
  reviveParent->SetActive(false);
  runNews().isReviveShown = false;
  AdsHelperV2::HideBanner(true);
  if (!isContinue) return EndGame("user_failed");
  GoOn();
  // IsFree still knows the look from the last Refresh, though the tile is hidden by now. GoOn
  // comes first so that the missed tiles are hit in a field that is running again.
  if (ContinuePopUpAB_Apr1::IsActiveABReviveTile() && reviveTile->IsFree()) PlayMissed();
  const int variant = ReviveConfig().RevivePackageVariant();
  if (variant == 0) return;
  // Going on through the offer before HasFailedOften holds clears the mark that SetUpRevive and
  // ShouldShowExtraReviveTile read, unless ForReviveUser is set.
  if (!ReviveConfig().ForReviveUser() && !HasFailedOften()) preferences().SetInt(kPackageAvailable, 0);
  if (variant == 2) {
    // One heart is shown again, yet it doesn't forgive: with no free revive left, the next loss
    // takes it from 1 to 0 and leads to the next offer.
    _freeReviveCount = 1;
    heartGroup->SetValue(1);
  } else if (reviveTile->IsExtraRevivesState()) {
    // Keeps ShouldShowExtraReviveTile from offering the hearts a second time.
    isExtraReviveClaimed = true;
    SetHearts(ReviveConfig().FreeReviveCount());
  } else {
    heartGroup->object().SetActive(false);
  }
}

// The touch after a revive.
void GamePlaySceneController::OnGameResumed() {
  if (!std::exchange(isRevived_, false)) return;
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  if (std::exchange(isInSafetyNet, false))
    events.LogEventSongReviveSafetyNet(songItem, numContinue, "normal");
  // 0 means taken but not logged yet. Storing -1 makes this event go out once, and later revives
  // reach the branch for hearts.
  if (FreeRevives() == 0) {
    preferences().SetInt(kFreeRevives, -1);
    events.LogEventSongRevive(songItem, counter().continue_count, "normal", "free");
  } else if (_freeReviveCount >= 0) {
    events.LogEventSongRevive(songItem, counter().continue_count, "normal", "heart");
  }
}
