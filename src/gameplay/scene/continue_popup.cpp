/*
 * Offers a player who has lost the chance to go on, for an ad, for diamonds or free on a revive
 * tile, while a countdown runs. OnSet takes the ProgressLose, prices the offer, starts the time
 * and picks the layout. endGame tells that the answer is given, continueTap that an ad has been
 * asked for; the ways to answer check both, so one answer wins. An ad reports its course to
 * OnVideo, but its reward comes as a message to ShowVideoRewardSuccess. Giving up and going on
 * both end in Close, which passes the answer to progress.callback.
 */
#include "gameplay/scene/continue_popup.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "cards/open_shop_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/app/focus.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/scheduler.h"
#include "gameplay/field/game_play_core.h"
#include "navigation/scene_manager.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ContinuePopUpAB_Apr1) {
  using Popup = ContinuePopUpAB_Apr1;
  base<SSController>();
  field("visualState", &Popup::visualState).Required();
  field("continueVState", &Popup::continueVState).Required();
  field("backgroundBtnVState", &Popup::backgroundBtnVState);
  field("fillImg", &Popup::fillImg).Required();
  field("AB_fillAmount", &Popup::AB_fillAmount).Required();
  field("AB_flare", &Popup::AB_flare).Required();
  field("countText", &Popup::countText).Required();
  field("lbDiamond", &Popup::lbDiamond).Required();
  field("balance", &Popup::balance).Required();
  field("content", &Popup::content).Required();
  field("videoContinueObj", &Popup::videoContinueObj).Required();
  field("chartcontinueObj", &Popup::chartcontinueObj).Required();
  field("xBtn", &Popup::xBtn).Required();
  field("noThanksBtn", &Popup::noThanksBtn).Required();
  method("ShowVideoReward", &Popup::ShowVideoReward);
  method("ContinueGame", &Popup::ContinueGame);
  method("OnClose_Click", &Popup::OnClose_Click);
  method("BackgroundTap", &Popup::BackgroundTap);
  method("FinishGame", &Popup::FinishGame);
  method("ShowSample", &Popup::ShowSample);
}

namespace {

// Shared by the popups of a run, so numClickAds counts the asks for an ad since the game started,
// not those of one song.
struct PopupNews {
  Event<Vec2, Vec2> shown;
  Event<> continuedFree;
  int numClickAds = 0;
};

const GameConfigFirebase& ContinueConfig() {
  return *ConfigManager::Instance()->configsFrb;
}
int OptionOf(ABName test) {
  return AbtestController::Instance()->GetOptionAb(test);
}

// A press that shall let the song go on; and that it does.
void LogRevive(const char* type, int numContinue) {
  AnalyticsHelper::Instance().LogEventSongRevive(GlobalService::Instance()->CurrentSongPlay(), numContinue,
                                                 "normal", type);
}
void LogContinueClick(const char* by, int numContinue) {
  const std::vector<int> counted{9, 12};
  LogRevive("single", numContinue);
  AnalyticsHelper::Instance().LogEventWithNumber("song_revive", "pref_continue_click_counter", counted,
                                                 {{"by", by}, {"count", numContinue + 1}});
}
// Counts as LogContinueClick does, one above numContinue, so a click and its success carry the
// same number.
void LogContinueSuccess(const char* by, int numContinue) {
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("continue_success",
                                                                {{"by", by}, {"count", numContinue + 1}});
}

}  // namespace

Event<Vec2, Vec2>& ContinuePopUpAB_Apr1::OnShowPopup() {
  return PerRun<PopupNews>().shown;
}
Event<>& ContinuePopUpAB_Apr1::OnContinueFree() {
  return PerRun<PopupNews>().continuedFree;
}

bool ContinuePopUpAB_Apr1::IsActiveABReviveTile() {
  return OptionOf(ABName::AB_CONTINUE_TILE) >= 0;
}

// ShowVideoReward raises the number before it asks, so during the first such ad of the run it is
// 1.
bool ContinuePopUpAB_Apr1::ConditionEventContinueShow() {
  return PlayerDataService::Instance()->IsLearning() && PerRun<PopupNews>().numClickAds == 1;
}

// ---- Opening

void ContinuePopUpAB_Apr1::OnEnabled() {
  SSController::OnEnabled();
  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::revive);
  PlayerBalances().diamonds.Watch(this, [this](int) { ShowBalance(); });
  using enum MessageBusType;
  // One for each type of reward that ShowVideoReward asks for; both let the song go on.
  for (const MessageBusType reward : {RewardForContinueGame, RewardForExtraRevivePackage})
    MessageBus::Hear(reward, this, &ContinuePopUpAB_Apr1::ShowVideoRewardSuccess);
}

void ContinuePopUpAB_Apr1::OnDisabled() {
  SSController::OnDisabled();
  StopCountDown();
}

void ContinuePopUpAB_Apr1::OnSet(const Any& data) {
  SSController::OnSet(data);
  progress = data.Or(ProgressLose());
  // Prices first: SetLayout hides buttons that InitPriceForContinue may just have shown.
  InitPriceForContinue();
  SetLayout();
}

void ContinuePopUpAB_Apr1::InitPriceForContinue() {
  constexpr float kSeen = 0.2f;  // seconds before it counts
  // Clears what an earlier showing left; endGame, for one, would block the answers.
  rewardShowFailedCount = 0;
  endGame = continueTap = isHeld = false;
  addTimeReduce = 0;
  content->alpha = 1;
  // With a starting price of 10, the first revive costs 10, the second 20 and the third 30.
  priceToContinue = ContinueConfig().startingPriceToContinue * (progress.numContinue + 1);
  lbDiamond->SetText(std::to_string(priceToContinue));
  ShowBalance();
  const auto [hasAd, hasDiamonds] = GetOptionShowBtn();
  videoContinueObj->SetActive(hasAd);
  chartcontinueObj->SetActive(hasDiamonds);
  noThanksBtn->SetActive(false);
  xBtn->SetActive(false);
  AudioEffectManager::Instance()->PlayReviveCountDownSound();
  // CountDownTime starts from the share that SetFill keeps, so that must be full first.
  SetFill(1);
  CountDownTime(ContinueConfig().countdownTimeContinue, kSeen);
}

void ContinuePopUpAB_Apr1::ShowBalance() {
  constexpr float kTooLittle = 0.55f;
  const int diamonds = PlayerDataService::Instance()->GetRuby();
  balance->SetText(FillText("YouHave", {std::to_string(diamonds)}));
  // The dim button still works: ContinueGame then opens the shop. The watch on the diamonds calls
  // this again, so it brightens once there are enough.
  chartcontinueObj->GetOrAdd<CanvasGroup>().alpha = diamonds < priceToContinue ? kTooLittle : 1;
}

// Whether to show the ad and the diamonds, in that order. Outside the test, the ad shows after 0
// or 1 earlier revives and diamonds throughout. Option 0 gives the ad after 0 or 1 and diamonds
// from 2 on. Option 1 gives the ad alone after 0, both after 1, and diamonds alone from 2 on.
std::array<bool, 2> ContinuePopUpAB_Apr1::GetOptionShowBtn() const {
  const int option = OptionOf(ABName::AB_CONTINUE_OCT3), before = progress.numContinue;
  if (option == 2 || !whoPlays().IsGrownUp()) return {true, false};  // a child pays nothing
  if (option > 2) return {true, true};
  return {before < 2, option < 0 || before >= (option == 0 ? 2 : 1)};
}

void ContinuePopUpAB_Apr1::SetLayout() {
  const int second = OptionOf(ABName::AB_CONTINUE_V2);
  // These two options give the bar even where the tile test is on.
  const bool isBar = second == 0 || second == 1;
  visualState->SetState(isBar ? "Bar" : IsActiveABReviveTile() ? "Tile" : "Circle");
  const bool isOnTile = !isBar && progress.reviveTile, isFree = isOnTile && progress.reviveTile->IsFree();
  if (isOnTile) {
    videoContinueObj->SetActive(false);  // the tile plays it
    if (isFree) chartcontinueObj->SetActive(false);
    PlaceAboveTile();
  }
  // numContinue counts the revives before this one, so more than 1 means the third or a later one.
  const bool isLate = OptionOf(ABName::AB_CONTINUE_CIRCLE2) == 1 && progress.numContinue > 1;
  continueVState->SetState(IsHighValueUser() || isLate ? "Diamond" : "Rewarded");
  const int colour = OptionOf(ABName::AB_COLOR_REVIVE_BTN);
  if (backgroundBtnVState && colour >= 0) backgroundBtnVState->SetState(colour + 1, true);
  // InitPriceForContinue has hidden the close button; here it comes back after a while, but not
  // beside a free revive.
  if ((second == 1 || second == 3) && !isFree) {
    const auto showClose = [this] { xBtn->SetActive(true); };
    CallLater(ContinueConfig().globalConfig.ContinueCloseBtnShowAfterTime, showClose,
              {.owner = this, .id = "continue_close"});
  }

  // Holds for the bar layout as well, where the tile still takes touches. IsFree is asked again at
  // the tap rather than kept from the layout.
  if (!progress.reviveTile) return;
  progress.reviveTile->OnBGClicked = [this] { BackgroundTap(); };
  progress.reviveTile->OnClicked = [this] {
    progress.reviveTile->IsFree() ? ContinueGameFree() : ShowVideoReward();
  };
}

void ContinuePopUpAB_Apr1::PlaceAboveTile() {
  constexpr float kGap = 20, kMargin = 16;  // layout units
  const GamePlayCore& field = *GamePlayCore::Instance();
  content->object().Get<Canvas>()->Fit();
  const UiRect& view = RectOf(content->object());
  // The camera's size is half the height it sees. With a view 1280 units high and a size of 5, one
  // unit of the field is 128 on the layout.
  const float perUnit = view.Height() / (2 * field.cam->size);
  const Vec3 tile = progress.reviveTile->object().Position() - field.cam->object().Position();
  const Vec2 half = RectOf(*chartcontinueObj).Size() * 0.5f;
  // How far from the middle the button may go: a view 720 wide and a button 300 wide leave 360 -
  // 150 - 16 = 194. Not below 0, as clamp needs bounds in order.
  const float room = std::max(view.Width() / 2 - half.x - kMargin, 0.0f);
  RectOf(*chartcontinueObj->parent()).position = {std::clamp(tile.x * perUnit, -room, room),
                                                  (tile.y + field.tileSizeY / 2) * perUnit + half.y + kGap};
}

bool ContinuePopUpAB_Apr1::IsHighValueUser() {
  const HighValueUserConfig& config = ContinueConfig().highValueUserContinueConfig;
  return config.isActive && PlayerDataService::Instance()->GetRuby() >= config.minDiamond;
}

// ---- The time that is left

void ContinuePopUpAB_Apr1::CountDownTime(float seconds, float delay) {
  // One countdown at a time, since taps and a returning focus start it anew. It runs from the kept
  // share down to 0, so the seconds must fit that share: 2.5 for half of 5.
  tween.Kill();
  tween = TweenNumber(*this, cacheTimeCountdown, 0, seconds, [this](float left) { SetFill(left); })
              .SetEase(Ease::Linear)
              .SetDelay(delay)
              .OnComplete([this] { CheckFinishGame(); });
  // Where the focus was lost before the start, no loss is going to be told, so the time is held at
  // once.
  if (!IsFocused()) OnFocused(false);
}

void ContinuePopUpAB_Apr1::StopCountDown() {
  tween.Kill();
  // With the time stopped the player needs a way out, for instance after a failed ad. Close sets
  // endGame beforehand, so it doesn't bring up the button.
  if (!endGame) xBtn->SetActive(true);
  if (const auto sounds = AudioEffectManager::Instance()) sounds->StopReviveCountDownSound();
}

// Nobody answers while another window has the keys.
void ContinuePopUpAB_Apr1::OnFocused(bool focused) {
  if (!focused && tween.IsRunning()) {
    // Set only where time was running, so a countdown that is over or stopped doesn't start again
    // with the focus. StopCountDown would be wrong here, as it shows the close button.
    isHeld = true;
    tween.Kill();
    AudioEffectManager::Instance()->StopReviveCountDownSound();
  } else if (focused && std::exchange(isHeld, false) && !endGame && !continueTap) {
    AudioEffectManager::Instance()->PlayReviveCountDownSound();
    CountDownTime(ContinueConfig().countdownTimeContinue * cacheTimeCountdown);
  }
}

void ContinuePopUpAB_Apr1::SetFill(float fill) {
  cacheTimeCountdown = fill;
  // Rounded up, so that 0 shows only at the end: half of 5 seconds is 2.5 and reads 3.
  const int seconds = int(std::ceil(ContinueConfig().countdownTimeContinue * fill));
  countText->SetText(std::to_string(seconds));
  fillImg->style.fillAmount = AB_fillAmount->style.fillAmount = fill;
  AB_flare->SetActive(fill > 0);
  AB_flare->SetLocalRotation(-360 * fill);
  AudioEffectManager::Instance()->UpdateReviveCountDownPitch(1.4f - 0.4f * fill);
  if (!progress.reviveTile) return;
  progress.reviveTile->SetCountDown(seconds);
  progress.reviveTile->UpdateProgress(fill);
}

void ContinuePopUpAB_Apr1::CheckFinishGame() {
  // Outside this test the end of the time gives up for the player; within it the popup stays and
  // waits for a tap.
  OptionOf(ABName::AB_CONTINUE_NO_THANKS) < 0 ? FinishGame() : noThanksBtn->SetActive(true);
}

// ---- Giving up

bool ContinuePopUpAB_Apr1::CanForceShowReward() const {
  // One failed ad ends the forcing, or a player who gets no ads could not leave.
  if (OptionOf(ABName::AB_FORCE_WATCH_RW_CONTINUE) < 0 || rewardShowFailedCount > 0) return false;
  const int offers = preferences().GetInt(PreferenceKey::kReviveOffers);
  // With "2, 5" as the data, the ad is forced when the stored number of offers is 2 or 5.
  for (const std::string& forced :
       Split(AbtestController::Instance()->GetDataOptionAb(ABName::AB_FORCE_WATCH_RW_CONTINUE), ',')) {
    if (ParseInt(Trim(forced)) == offers) return true;
  }
  return false;
}

bool ContinuePopUpAB_Apr1::IsLedThroughTutorial() {
  return !PlayerDataService::Instance()->isTutorialDone() && ContinueConfig().tutorialFlow().freeRevive;
}

void ContinuePopUpAB_Apr1::BackgroundTap() {
  if (endGame || continueTap || IsLedThroughTutorial()) return;
  if (CanForceShowReward()) return ShowVideoReward();
  const float all = ContinueConfig().countdownTimeContinue;
  // The reduction grows with each tap: of 5 seconds, with steps of 1, quick taps leave 4, then 2,
  // then 0. At 0 the countdown ends through CheckFinishGame.
  addTimeReduce += ContinueConfig().reduceTimeContinue;
  const float left = std::max(all * cacheTimeCountdown - addTimeReduce, 0.0f);
  SetFill(left / all);
  CountDownTime(left);
}

void ContinuePopUpAB_Apr1::OnClose_Click() {
  AudioEffectManager::Instance()->PlayButtonClickSound();
  OptionOf(ABName::AB_CONTINUE_V2) == 0 ? BackgroundTap() : FinishGame();
}

void ContinuePopUpAB_Apr1::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) BackgroundTap();
}

void ContinuePopUpAB_Apr1::FinishGame() {
  if (endGame || continueTap) return;
  // Giving up can turn into an ad here, also when the time has run out.
  if (CanForceShowReward()) return ShowVideoReward();
  AnalyticsHelper::Instance().LogNormalAnalytic("Continue_Close");
  Close(false);
}

void ContinuePopUpAB_Apr1::Close(bool isContinue) {
  // Set first, so that StopCountDown leaves the close button alone and a late reward is ignored.
  endGame = true;
  StopCountDown();
  Cantrels::SceneManager::Instance()->CloseScene();
  if (progress.callback) progress.callback(isContinue);
}

// ---- Going on

void ContinuePopUpAB_Apr1::ShowVideoReward() {
  if (endGame || continueTap) return;
  AudioEffectManager::Instance()->PlayButtonClickSound();
  // Blocks the other answers until OnVideo takes it back.
  continueTap = true;
  StopCountDown();
  AdHelper& ads = *AdHelper::Instance();
  if (progress.reviveTile && progress.reviveTile->IsExtraRevivesState()) {
    LogRevive("multi_revive", progress.numContinue);
    return ads.Ask({.type = TypeReward::ExtraRevivePackage,
                    .placementId = "death_screen",
                    .answer = {this, &ContinuePopUpAB_Apr1::OnVideo}});
  }
  const bool isFirst = PerRun<PopupNews>().numClickAds++ == 0;
  if (isFirst && PlayerDataService::Instance()->IsLearning())
    AnalyticsHelper::Instance().LogNormalAnalytic("FN_Continue_Click");
  LogContinueClick("reward_ads", progress.numContinue);
  ads.Ask({.type = TypeReward::ContinueGame,
           .placementId = "reborn",
           .answer = {this, &ContinuePopUpAB_Apr1::OnVideo}});
}

// May come after the ad has closed.
void ContinuePopUpAB_Apr1::ShowVideoRewardSuccess(Message&) {
  // continueTap isn't asked, since OnVideo may have cleared it by then.
  if (endGame) return;
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false)) field->JustFinishRewardAd();
  ++counter().cache_ads_continue;
  LogContinueSuccess("reward_ads", progress.numContinue);
  content->alpha = 0;  // it doesn't come back when the ad goes
  Close(true);
}

void ContinuePopUpAB_Apr1::OnVideo(RewardVideoResult result) {
  if (result == RewardVideoResult::BEGIN_SHOW) {
    if (AdHelper::Instance()->GetTypeReward() == TypeReward::ContinueGame && ConditionEventContinueShow())
      AnalyticsHelper::Instance().LogNormalAnalytic("FN_Continue_Show");
  } else if (result != RewardVideoResult::FINISH_REWARD_ADS) {
    // Adds 1 where an ask was open, and frees the buttons. A second such result for the same ask
    // finds false and adds 0.
    rewardShowFailedCount += std::exchange(continueTap, false);
  }
}

void ContinuePopUpAB_Apr1::ContinueGame() {
  if (endGame || continueTap) return;
  AudioEffectManager::Instance()->PlayButtonClickSound();
  // The time doesn't go on after a visit to the shop: the close button is there, and the player
  // can tap again with more diamonds.
  StopCountDown();
  LogContinueClick("diamond", progress.numContinue);
  PlayerDataService& player = *PlayerDataService::Instance();
  if (player.GetRuby() < priceToContinue) return OpenShopForMore(ShopItemType::Diamond);
  player.AddRuby(-priceToContinue);
  LogActionService::Instance()->logRubySpent(priceToContinue, RubySpendType::To_Continue_Game);
  LogContinueSuccess("diamond", progress.numContinue);
  Close(true);
}

void ContinuePopUpAB_Apr1::ContinueGameFree() {
  if (endGame || continueTap) return;
  AnalyticsHelper::Instance().LogEventSongReviveSafetyNet(GlobalService::Instance()->CurrentSongPlay(),
                                                          progress.numContinue, "normal");
  // The first call gets the event and the second raises it, so listeners hear of it before the
  // callback in Close.
  OnContinueFree()();
  Close(true);
}
