/*
 * Brings in a welcome one fade at a time. Enabling the component fades the logo group, and the end
 * of that fade starts the routine that fades the other three groups in turn. CloseTutorial hands
 * over to whoever set onShowMeStartGame; CancelTutorial only records the choice and the play mode.
 */
#include "legacy/home/welcome/menu_welcome.h"

#include "base/preference_keys.h"
#include "base/util/helpers.h"
#include "engine/files/preferences.h"
#include "navigation/main_menu.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"
#include "ui/effects/fade_group.h"

DESCRIBE(TutorialScreenShot) {
  field("logoFadeInTween", &TutorialScreenShot::logoFadeInTween).Required();
  field("lblHello", &TutorialScreenShot::lblHello).Required();
  field("lblcotans", &TutorialScreenShot::lblcotans).Required();
  field("groupBtn", &TutorialScreenShot::groupBtn).Required();
  field("timetmp", &TutorialScreenShot::timetmp);
  method("CloseTutorial", &TutorialScreenShot::CloseTutorial);
  method("CancelTutorial", &TutorialScreenShot::CancelTutorial);
  method("ShowSample", &TutorialScreenShot::ShowSample);
}

void TutorialScreenShot::OnFirstFrame() {
  Cantrels::SceneManager::Instance()->LoadMenu();
}

void TutorialScreenShot::OnEnabled() {
  FadeGroup(*logoFadeInTween, 1, 0.35f).OnComplete([this] { EffectOnBackGroundFinish(); });
}

Routine TutorialScreenShot::EffectHello() {
  // With timetmp at 2 the greeting fades from 0 to 1.5 s, the second line from 1.5 to 3.5 s and
  // the buttons from 3.5 s on. timetmp has to stay above 0.5, or the greeting has no time to fade.
  const float first = timetmp - 0.5f;
  FadeGroup(*lblHello, 1, first);
  co_await Seconds(first);
  FadeGroup(*lblcotans, 1, timetmp);
  co_await Seconds(timetmp);
  FadeGroup(*groupBtn, 1, timetmp);
}

void TutorialScreenShot::CloseTutorial() {
  if (MainMenu* const menu = FindOfType<MainMenu>()) menu->SetMenuState(MainMenuState::HideAll);
  // Goes off before the callback runs, so what the callback opens doesn't meet the welcome still
  // active.
  object().SetActive(false);
  Helpers::Callback(onShowMeStartGame);
}

void TutorialScreenShot::CancelTutorial() {
  // Skipping the practice counts as having done it.
  preferences().SetInt(PreferenceKey::kHasPractised, 1);
  preferences().Save();
  GlobalService::Instance()->SetPlayMode(GAME_PLAY_MODE::NORMAL);
}

void TutorialScreenShot::ShowSample() {
  for (const auto& part : {logoFadeInTween, lblHello, lblcotans, groupBtn}) part->alpha = 1;
}
