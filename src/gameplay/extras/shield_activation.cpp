/*
 * Keeps count of the shields of a play and runs the one in use. Setup and SetupShieldOneTime both
 * go through Fill, which sets the count and how long a shield lasts. A fault then comes to
 * ActivateShield, which spends a shield through ShowShield unless one is still running.
 * CountDownShield has to be fed the passing seconds until invicibleTimer is used up and HideShield
 * ends it. Apart from that, QuitGameplay pauses the field and asks before it leaves the song.
 */
#include "gameplay/extras/shield_activation.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/continue_popup.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/counter.h"
#include "session/global_service.h"

namespace {

// What an experiment says about shields.
struct ShieldTestData {
  bool isShowQuitBtn = false, newGameplay = false;
  float countdown = 5;
};

constexpr float bufferAnim = 0.65f;  // seconds in which it comes and goes
constexpr float kLongestShield = 9;

}  // namespace

DESCRIBE(ShieldTestData) {
  field("isShowQuitBtn", &ShieldTestData::isShowQuitBtn);
  field("newGameplay", &ShieldTestData::newGameplay);
  field("countdown", &ShieldTestData::countdown);
}
DESCRIBE(ShieldActivation) {
  field("uiShield", &ShieldActivation::uiShield).Required();
  field("exitBtn", &ShieldActivation::exitBtn).Required();
  field("animator", &ShieldActivation::animator).Required();
  field("numberItem", &ShieldActivation::numberItem).Required();
  field("ring", &ShieldActivation::ring).Required();
  field("textRemain", &ShieldActivation::textRemain).Required();
  field("missTextVisualState", &ShieldActivation::missTextVisualState).Required();
  field("defaultMaxTime", &ShieldActivation::defaultMaxTime);
}
DESCRIBE(ShieldExit) {
  field("shield", &ShieldExit::shield);
}

void ShieldActivation::OnCreated() {
  const auto& features = *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  missTextVisualState->SetState(features.HasNewAccuracyText() ? 1 : 0);
}

void ShieldActivation::OnFirstFrame() {
  // The field is optional here; without one, Setup is not called by this signal.
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnGameSetUp.Add(this, &ShieldActivation::Setup);
}

void ShieldActivation::CheckShieldData() {
  // The flag is set before anything is read, so missing or unreadable data is not asked for again.
  if (std::exchange(isRead_, true)) return;
  const std::string data = AbtestController::Instance()->GetDataOptionAb(ABName::AB_GAMEPLAY_SHIELD_V2);
  ShieldTestData test;
  if (data.empty() || !ReadJsonText(data, test)) return;
  isShowQuit = test.isShowQuitBtn;
  newGameplay = test.newGameplay;
  // A countdown of zero or less leaves the time from the scene's description in force.
  if (test.countdown > 0) defaultMaxTime = test.countdown;
}

int ShieldActivation::GetMaxRevive() const {
  const GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  // Comes first, so that during the tutorial even shields the player has chosen don't count.
  if (ContinuePopUpAB_Apr1::IsLedThroughTutorial()) return 0;
  const bool isEndless = whoPlays().IsGrownUp() && Profile().Inventory().infShield > 0;
  // With 1 boosted shield and maxContinuePerGame at 3, an endless player gets 4 and another one 1.
  return BoostedShields + (isEndless ? config.maxContinuePerGame : 0);
}

void ShieldActivation::Fill(int shields, float buffer) {
  // Must come before the time is worked out, as the first call may replace defaultMaxTime.
  CheckShieldData();
  const float base = std::min(defaultMaxTime, kLongestShield);
  realremainShield = maxShield = shields;
  maxTimerShown = int(base);
  // The buffer adds time for the animation that the number doesn't show: 5 seconds and a buffer of
  // 0.65 last 5.65, while maxTimerShown stays 5.
  maxTimeInvicible = base + buffer;
  invicibleTimer = 0;
  shieldActive = false;
}

void ShieldActivation::Setup() {
  tapQuit = isOneTime = false;
  // Goes before the exit button is set, because the first Fill also reads isShowQuit.
  Fill(GetMaxRevive(), bufferAnim);
  uiShield->SetActive(realremainShield > 0);
  exitBtn->SetActive(isShowQuit);
  SetShieldRemain(realremainShield);
}

void ShieldActivation::SetupShieldOneTime() {
  // Shields that are left are kept and one is added; the buffer is halved, so 5 seconds last
  // 5.325.
  Fill(realremainShield + 1, bufferAnim * 0.5f);
  isOneTime = true;
  uiShield->SetActive(false);
  exitBtn->SetActive(false);
}

bool ShieldActivation::ActivateShield() {
  // While a shield runs, further faults are taken without spending another or starting the time
  // anew.
  if (invicibleTimer > 0) return true;
  if (realremainShield <= 0) return false;
  ShowShield();
  return true;
}

void ShieldActivation::ShowShield() {
  ++counter().continue_count;
  shieldActive = true;
  invicibleTimer = maxTimeInvicible;
  SetTimer(invicibleTimer);
  // Lowered before it is shown, so SetShieldRemain finds fewer than maxShield and plays the pulse.
  SetShieldRemain(--realremainShield);
  animator->SetTrigger(isOneTime ? APPEAR_NO_MISS : APPEAR);
}

void ShieldActivation::CountDownShield(float seconds) {
  if (invicibleTimer <= 0) return;
  invicibleTimer -= seconds;
  SetTimer(invicibleTimer);
  if (invicibleTimer <= 0) HideShield();
}

void ShieldActivation::HideShield() {
  // HideShield can also be called from outside, so the animation is triggered only if a shield was
  // showing.
  if (shieldActive) animator->SetTrigger(DISAPPEAR);
  shieldActive = false;
  invicibleTimer = 0;
}

void ShieldActivation::SetTimer(float seconds) {
  animator->SetFloat(TIMER, seconds);
  // Divides by the time that Fill has set, so a Fill must have come before the first shield.
  ring->fillAmount = std::max(seconds, 0.0f) / maxTimeInvicible;
  // Rounded up, then capped: 5.65 would give 6 but shows 5, and 4 appears once 4.0 is reached.
  // Just above zero it still shows 1.
  numberItem->text = std::to_string(std::min(maxTimerShown, int(std::ceil(std::max(seconds, 0.0f)))));
}

void ShieldActivation::SetShieldRemain(int shields) {
  textRemain->text = "x" + std::to_string(shields);
  // A fresh count equals maxShield and is only written; the pulse is for a shield that was spent.
  if (shields >= maxShield) return;
  const auto pulse = [text = textRemain, calm = *ParseColour("ivory"),
                      spent = *ParseColour("rose")](float share) {
    text->object().SetLocalScale(1 + 0.15f * share);
    text->style.colour = Lerp(calm, spent, share);
  };
  // A pulse still running from the last shield would set the same scale and colour as the new one.
  KillTweens(*textRemain);
  TweenNumber(*textRemain, 0, 1, 0.25f, pulse);
  // Grows for 0.25 seconds, holds until 0.4 and is back at 0.65. The count is read only then, so
  // shields filled up meanwhile keep the display.
  TweenNumber(*textRemain, 1, 0, 0.25f, pulse).SetDelay(0.4f).OnComplete([this] {
    if (realremainShield > 0) return;
    uiShield->SetActive(false);
    exitBtn->SetActive(false);
  });
}

void ShieldActivation::DeActiveBtnExit() {
  exitBtn->SetActive(false);
}

// ---- Leaving

void ShieldActivation::QuitGameplay() {
  // tapQuit stays true while the box is open, so a second tap neither pauses again nor opens
  // another box. With the onboarding flag set, the exchange isn't reached and tapQuit is left as
  // it was.
  if (GlobalService::Instance()->isSkipCheckPointOnboarding || std::exchange(tapQuit, true)) return;
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  field->Pause();
  const auto goOn = [this] {
    // If leave has run before, it has cleared tapQuit, and the play that was quit is not resumed
    // here.
    if (!std::exchange(tapQuit, false)) return;
    if (const Ref<GamePlayCore> play = GamePlayCore::GetInstance(false)) play->Resume();
  };
  const bool isForced = PlayerDataService::Instance()->forceTutorial;
  const auto leave = [this, isForced] {
    tapQuit = false;
    if (isForced) Orvane::Utils::AnalyticsHelper::Instance().LogNormal("tutorial_exit");
    // The field is looked up again and may be gone, since time has passed while the box was open.
    if (const Ref<GamePlayCore> play = GamePlayCore::GetInstance(false)) play->QuitGame();
  };
  MessageBoxDataModel box(Localization::Get(isForced ? "1285" : "873"), Localization::Get("StayInSong"), {},
                          Localization::Get("LeaveSong"), leave, Localization::Get("325"));
  box.OnYesButtonComplete = box.OnNoButtonComplete = goOn;  // also when it is only closed
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}
