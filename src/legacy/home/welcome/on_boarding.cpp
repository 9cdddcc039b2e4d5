/*
 * Greets a new player with a timed run of fades, names the first song of the catalogue and starts
 * it on request. The first frame picks the song, fills the label and then starts the greeting,
 * which runs apart from PlaySong, so a press works at any moment of it. Two small components serve
 * the same welcome: one fades in and then triggers its animator, the other picks between two panel
 * forms.
 */
#include "legacy/home/welcome/on_boarding.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "onboarding/first_song.h"
#include "ui/effects/fade_group.h"

DESCRIBE(OnBoarding) {
  base<SSController>();
  field("helloAlpha", &OnBoarding::helloAlpha).Required();
  field("wellcomeAnm", &OnBoarding::wellcomeAnm).Required();
  field("pcAlpha", &OnBoarding::pcAlpha).Required();
  field("wcAlpha", &OnBoarding::wcAlpha).Required();
  field("decorAlpha", &OnBoarding::decorAlpha).Required();
  field("lbNameSong", &OnBoarding::lbNameSong).Required();
  method("PlaySong", &OnBoarding::PlaySong);
  method("ShowSample", &OnBoarding::ShowSample);
  method("ShowSampleLong", &OnBoarding::ShowSampleLong);
}
DESCRIBE(OnboadingAnimation) {
  field("alphaTween", &OnboadingAnimation::alphaTween).Required();
  field("anm", &OnboadingAnimation::anm).Required();
  method("PlayAnimation", &OnboadingAnimation::PlayAnimation);
}
DESCRIBE(ABtutorialController) {
  field("ab0", &ABtutorialController::ab0).Required();
  field("ab1", &ABtutorialController::ab1).Required();
}

void OnBoarding::OnFirstFrame() {
  SSController::OnFirstFrame();
  Orvane::Utils::AnalyticsHelper::Instance().LogOnBoarding("Wellcome Scene");
  // With no catalogue or an empty one, m stays null and the label keeps the text it had.
  if (const auto songs = ConfigManager::Instance()->configSongData(); songs && !songs->isEmpty()) {
    m = songs->records.front();
    lbNameSong->SetPlainText(m->songName);
  }
  StartRoutine(AbOp0());
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
}

Routine OnBoarding::AbOp0() {
  // Counted from the start: hello comes at 1 s and gives way to wellcomeAnm at 2.5 s, pcAlpha
  // comes at 4.5 s and gives way to wcAlpha at 7.5 s, and decorAlpha follows at 9.5 s. The fades
  // aren't awaited, so a leaving and a coming group cross over within 0.35 s.
  constexpr float kComes = 0.35f;
  const auto fade = [](const Ref<CanvasGroup>& words, float to) { FadeGroup(*words, to, kComes); };
  co_await Seconds(1);
  fade(helloAlpha, 1);
  co_await Seconds(1.5);
  fade(helloAlpha, 0);
  fade(wellcomeAnm, 1);
  co_await Seconds(2);
  fade(pcAlpha, 1);
  co_await Seconds(3);
  fade(pcAlpha, 0);
  fade(wcAlpha, 1);
  co_await Seconds(2);
  fade(decorAlpha, 1);
}

void OnBoarding::PlaySong() {
  // The flag drops with the first press and nothing in this class raises it again, so a second
  // press can't start the song twice.
  if (std::exchange(canPlay, false)) PlayFirstSong(m, Welcome::Earlier);
}

void OnBoarding::OnKeyBack() {
  Cantrels::SceneManager::Instance()->QuitGame();
}

void OnBoarding::ShowSample() {
  lbNameSong->SetText("Ode to Joy");
  // A greeting still under way would go on to change the alphas set below.
  StopAllRoutines();
  for (const auto& words : {wellcomeAnm, wcAlpha, decorAlpha}) words->alpha = 1;
}
void OnBoarding::ShowSampleLong() {
  lbNameSong->SetText("Ah! vous dirai-je, maman, twelve variations for four hands");
}

void OnboadingAnimation::PlayAnimation() {
  FadeGroup(*alphaTween, 1, 0.25f).OnComplete([this] { TapEffect(); });
}

void ABtutorialController::OnEnabled() {
  ab1->SetActive(true);
  ab0->SetActive(false);
}
