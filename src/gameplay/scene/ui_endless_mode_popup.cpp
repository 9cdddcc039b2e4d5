/*
 * Runs the popup that offers to go on after a song: Show stores three callbacks, places the
 * buttons and starts the countdown. A button or the end of the count leads to Answer, which closes
 * the popup and calls one of them.
 */
#include "gameplay/scene/ui_endless_mode_popup.h"

#include "audio/audio_effect_manager.h"
#include "config/config_manager.h"
#include "engine/app/focus.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"

DESCRIBE(UIEndLessModePopup) {
  field("countdownText", &UIEndLessModePopup::countdownText).Required();
  field("panelButton", &UIEndLessModePopup::panelButton);
  event("shown", &UIEndLessModePopup::onShown);
  method("OnPlay", &UIEndLessModePopup::OnPlay);
  method("OnCancel", &UIEndLessModePopup::OnCancel);
}

void UIEndLessModePopup::Show(Callback onPlayEndLess, Callback onCancelEndLess, Callback onTimeOut) {
  constexpr float kEntryTime = 0.25f;
  OnPlayEndLess = std::move(onPlayEndLess);
  OnCancelEndLess = std::move(onCancelEndLess);
  OnTimeOut = std::move(onTimeOut);
  // Full size while the buttons are placed; set at 0.6, they would drift off the line as the popup
  // grows.
  object().SetLocalScale(1);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false); field && panelButton) {
    const Vec3 place = panelButton->Position();
    panelButton->SetPosition({place.x, field->perfectLine->Position().y, place.z});
  }
  object().SetLocalScale(0.6f);
  TweenScale(object(), 1, kEntryTime).SetEase(Ease::OutBack);
  AudioEffectManager::Instance()->PlayEndlessCountDownSound();
  StopCountDown();
  counting_ = StartRoutine(CountDown(4));
  onShown();
}

Routine UIEndLessModePopup::CountDown(int duration) {
  // From 4 it shows 4, 3, 2, 1 and 0, a second each, so five seconds in all, and longer without
  // focus.
  for (int left = duration; left >= 0; --left) {
    countdownText->SetText(std::to_string(left));
    co_await Seconds(1);
    while (!IsFocused()) co_await EndOfFrame();  // nobody answers while another window has the keys
  }
  // With the setting off the popup stays open at 0 and waits for a button.
  if (ConfigManager::Instance()->spinoffConfig->backToResultScreenWhenTimeOutEndlessMode) Answer(OnTimeOut);
}

void UIEndLessModePopup::OnDisabled() {
  if (const auto sounds = AudioEffectManager::Instance()) sounds->StopEndlessCountDownSound();
}

void UIEndLessModePopup::Answer(Callback& chosen) {
  if (&chosen != &OnTimeOut) AudioEffectManager::Instance()->PlayButtonClickSound();
  // Moved out first, because chosen refers to one of the three members emptied next. The call
  // comes last, when the popup is already closed.
  const Callback callback = std::exchange(chosen, {});
  OnPlayEndLess = OnCancelEndLess = OnTimeOut = {};  // the second press of one who is in a hurry
  StopCountDown();
  object().SetActive(false);
  if (callback) callback();
}
