/*
 * Handles the buttons of the menu bar, which switch between the tabs of the older home screen. A
 * click has to pass the swap lock and the timer, then goes by the button's type to OpenOlderHome,
 * which opens the scene or a quick match and records the new tab. SetActive and ToggleBtn only
 * change how the button looks and whether it can be pressed.
 */
#include "home/menu/menu_btn_controll.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/session_questions.h"

DESCRIBE(TimerSwichBtnMenu) {
  field("deltaTime", &TimerSwichBtnMenu::deltaTime);
}
DESCRIBE(MenuBtnControll) {
  field("objActiveBar", &MenuBtnControll::objActiveBar).Required();
  field("objIcon", &MenuBtnControll::objIcon);
  field("type", &MenuBtnControll::type);
  field("myTimer", &MenuBtnControll::myTimer).Required();
  field("myTxt", &MenuBtnControll::myTxt);
  field("disableColor", &MenuBtnControll::disableColor);
  field("enableColor", &MenuBtnControll::enableColor);
  method("OnClick", &MenuBtnControll::OnClick);
}

namespace {

constexpr float kIconGrows = 1.15f, kIconTime = 0.2f;

bool StartsWithMatch() {
  return PlayerDataService::Instance()->GetTotalOnline() == 0 &&
         AbtestController::Instance()->GetOptionAb(ABName::AB_FORCE_BATTLE) >= 0 &&
         !AskedByHome().isBattleAccepted();
}

}  // namespace

bool TimerSwichBtnMenu::StartTimer() {
  // With a deltaTime of 0.5, a start at 0.2 is refused; on reaching 0.5 OnFrame sets the count
  // back to 0, and the next start is accepted.
  if (timelc > 0 && timelc < deltaTime) return false;
  timerState = true;
  timelc = 0;
  return true;
}
void TimerSwichBtnMenu::OnFrame() {
  if (!timerState) return;
  timelc += Time().SmoothDeltaTime();
  if (timelc < deltaTime) return;
  timelc = 0;
  timerState = false;
}

void MenuBtnControll::OnCreated() {
  if (!myBtnMenu) myBtnMenu = object().Get<Button>();
  MessageBus::Subscribe(MessageBusType::LockSwapMainMenu, this, &MenuBtnControll::OnLock);
}
void MenuBtnControll::OnLock(Message& message) {
  // A message without a fitting value leaves the lock as it is.
  lockSwap = message.data.Or(lockSwap);
}

void MenuBtnControll::OnClick() {
  // The lock is asked first, so a locked click doesn't start the timer.
  if (lockSwap || !myTimer->StartTimer()) return;
  AudioEffectManager::Instance()->PlayTabChange();
  // Away from the older home there is no tab, which equals no type, so the button then counts as
  // not shown.
  const bool isShown = AskedBySession().olderHomeTab() == type;
  switch (type) {
    case MergeSceneType::NONE: return ConfigManager::Instance()->SetCurrentSceneType(type);
    case MergeSceneType::SONGLIST: return isShown ? void() : OpenOlderHome("home");
    case MergeSceneType::SOCIAL: return isShown ? void() : OpenOlderHome("social");
    case MergeSceneType::SEARCH: return isShown ? void() : OpenOlderHome("search");
    case MergeSceneType::ONLINE:
      if (!isShown) return OpenOlderHome("onlinemode");
      return ConfigManager::Instance()->SetCurrentSceneType(type);
    default: return;
  }
}

// Only a change of its tabs is counted, not the way there.
void MenuBtnControll::OpenOlderHome(const char* placement) {
  // Asked before the scene is opened, since that may change the answer.
  const bool isThere = AskedBySession().olderHomeTab().has_value();
  if (type == MergeSceneType::ONLINE && StartsWithMatch()) {
    OnQuickMatch();
  } else {
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_1, type);
  }
  if (isThere)
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("bottom_click", "placement", placement);
  // Coming from elsewhere, only the online tab is recorded here.
  if (isThere || type == MergeSceneType::ONLINE) ConfigManager::Instance()->SetCurrentSceneType(type);
}

void MenuBtnControll::OnQuickMatch() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("onlinemode_typemode_click", "typemode",
                                                               "quickmatch");
  AskedByHome().openQuickMatch();
}

void MenuBtnControll::SetActive() {
  const Vec3 place = object().LocalPosition();
  objActiveBar->PlayAnim(place.x, place.y);
  if (!objIcon) return;
  KillTweens(*objIcon);
  // A tween cut short may leave the icon enlarged, and the next one would grow from there. The two
  // loops take it to 1.15 and back to 1.
  objIcon->SetLocalScale(1);
  TweenScale(*objIcon, kIconGrows, kIconTime).SetLoops(2, Loop::BackAndForth);
}

void MenuBtnControll::ToggleBtn(bool isOn) {
  // Looked up here too, so that the call also works before OnCreated.
  if (!myBtnMenu) myBtnMenu = object().Get<Button>();
  if (myBtnMenu) myBtnMenu->interactable = isOn;
  if (myTxt) myTxt->colour = isOn ? enableColor : disableColor;
}
