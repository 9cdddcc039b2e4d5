/*
 * Holds small independent parts of the home and menu screens. The largest lets several play
 * buttons take turns: OnEnabled shows a random one, Rotate empties its bar step by step, and
 * FadeTo crosses over to the next, for as long as the component is enabled. The others show a
 * count of waiting messages, switch scenes from a menu tab, and open the settings.
 */
#include "home/entries/home_entries.h"

#include "audio/audio_effect_manager.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/holder/home_tab.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"

using Orvane::Cantrels::SceneNavigationButton;

DESCRIBE(SliderHomeButton) {
  // objActive, objSwich and objslider go by the same index. Loops run over the length of
  // objActive, so the other two must be at least as long.
  field("objActive", &SliderHomeButton::objActive);
  field("objSwich", &SliderHomeButton::objSwich);
  field("objslider", &SliderHomeButton::objslider);
  field("groupSwich", &SliderHomeButton::groupSwich);
  field("timeWaiting", &SliderHomeButton::timeWaiting);
}
DESCRIBE(InboxController) {
  field("notification", &InboxController::notification).Required();
  field("lblCountNotifi", &InboxController::lblCountNotifi).Required();
  method("OnClickInbox", &InboxController::OnClickInbox);
}
DESCRIBE(SceneNavigationButton) {
  field("navigateTo", &SceneNavigationButton::navigateTo);
  field("effectClickMenu", &SceneNavigationButton::effectClickMenu);
  field("toggleMenu", &SceneNavigationButton::toggleMenu);
  method("OnClick", &SceneNavigationButton::OnClick);
}
DESCRIBE(BtnController) {
  method("GotoSetting", &BtnController::GotoSetting);
}
DESCRIBE(CrownBtn) {
  method("OpenLeaderBoard", &CrownBtn::OpenLeaderBoard);
}

namespace {

// With the usual 8 seconds a step lasts about 0.27. Steps run from 30 down to 0, which makes 31
// waits, so a turn takes nearly 8.3 seconds.
constexpr int kTurnSteps = 30;
constexpr float kTurnFades = 0.35f;  // seconds

}  // namespace

// ---- Play buttons that take turns

void SliderHomeButton::OnEnabled() {
  if (!ConfigManager::Instance()->configs->enableSwichPlayBtnHome) return;
  // An empty list must stop here: Show would reach for a missing element, and Rotate would divide
  // by zero.
  if (preferences().GetInt(PreferenceKey::kPlayButtonOption) != 1 || objActive.empty()) return;
  if (groupSwich) groupSwich->SetActive(true);
  // Two rotations at once would both move currentIndexObj and the bars.
  StopRoutine(rotation_);
  Show(Dice().Range(0, int(objActive.size())));
  rotation_ = StartRoutine(Rotate());
}
void SliderHomeButton::OnDisabled() {
  StopRoutine(rotation_);
}

void SliderHomeButton::Show(int index) {
  currentIndexObj = index;
  for (int i = 0; i < int(objActive.size()); ++i) {
    const bool isShown = i == index;
    objActive[size_t(i)]->object().SetActive(isShown);
    // A fade that was cut off may have left the button half transparent.
    if (isShown) objActive[size_t(i)]->colour.a = 1;
    objSwich[size_t(i)]->SetActive(isShown);
  }
  objslider[size_t(index)]->SetValue(1);
}

// Never ends by itself; OnDisabled stops it through rotation_.
Routine SliderHomeButton::Rotate() {
  while (true) {
    for (int step = kTurnSteps; step >= 0; --step) {
      objslider[size_t(currentIndexObj)]->SetValue(float(step) / kTurnSteps);
      co_await Seconds(timeWaiting / kTurnSteps);
    }
    // Wraps round at the end: of three buttons, 2 is followed by 0.
    FadeTo((currentIndexObj + 1) % int(objActive.size()));
  }
}

void SliderHomeButton::FadeTo(int index) {
  // Set at once and not after the fade, since Rotate goes straight on to empty the bar of the new
  // button.
  currentIndexObj = index;
  for (int i = 0; i < int(objActive.size()); ++i) {
    Image& button = *objActive[size_t(i)];
    const bool isNext = i == index;
    objSwich[size_t(i)]->SetActive(isNext);
    // Only the next button and those still visible take part; the rest stay off.
    if (!isNext && !button.object().IsActive()) continue;
    button.object().SetActive(true);
    // An earlier fade of this button would otherwise go on writing the same alpha against the new
    // one.
    KillTweens(button);
    // The next button starts from nothing, a leaving one from whatever alpha it has, so a fade
    // that is interrupted doesn't jump. Only at the end is the leaving one switched off.
    TweenNumber(button, isNext ? 0 : button.colour.a, isNext ? 1 : 0, kTurnFades, [&button](float alpha) {
      button.colour.a = alpha;
    }).OnComplete([&button, isNext] { button.object().SetActive(isNext); });
  }
  objslider[size_t(index)]->SetValue(1);
}

// ---- The others

void InboxController::OnEnabled() {
  // Both preferences count as 1 until they are written, so a new player sees 1, or 2 with the
  // online challenge on.
  int waiting = preferences().GetInt("ChallengeWeeklyReward", 1);
  if (ConfigManager::Instance()->configsFrb->onlineChallenge)
    waiting += preferences().GetInt("BattleMode", 1);
  notification->SetActive(waiting >= 1);
  if (waiting >= 1) lblCountNotifi->SetText(std::to_string(waiting));
}

void SceneNavigationButton::OnClick() {
  const auto scenes = ::Cantrels::SceneManager::Instance();
  const Scenes present = scenes->CurrentScene();
  // On the result screen, or in a scene that holds the field, the tab does nothing, not even play
  // its sound.
  if (present == Scenes::ResultUI || HoldsField(present)) return;
  AudioEffectManager::Instance()->PlayTabChange();
  scenes->OpenScene(navigateTo, {}, true);
  timeStart = Time().GameTime();
}

void SceneNavigationButton::OnFrame() {
  // The effect waits until timeShowEffect has passed since the last tap or the last effect, and
  // only the chosen tab plays it.
  if (!toggleMenu || !toggleMenu->IsOn() || Time().GameTime() - timeStart <= timeShowEffect) return;
  if (effectClickMenu) effectClickMenu->Play();
  timeStart = Time().GameTime();
}

void BtnController::GotoSetting() {
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_1, MergeSceneType::SETTING);
}
