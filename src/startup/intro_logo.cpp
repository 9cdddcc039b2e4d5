/*
 * Shows the logo and loads the main scene behind it, holding the scene back until
 * HandleEndAnimation lets it in. Open drives the usual path and releases the scene after a fixed
 * wait; SkipIntro and the end of the animated logo reach the same release. The times taken on the
 * way go to IntroAnalytics for a later report.
 */
#include "startup/intro_logo.h"

#include "analytics/scene_popup_tracking.h"
#include "engine/data/describe.h"
#include "navigation/service_holder.h"

DESCRIBE(IntroLogoImage) {
  field("logo", &IntroLogoImage::logo).Required();
  method("HandleEndAnimation", &IntroLogoImage::HandleEndAnimation);
}
DESCRIBE(IntroLogo) {
  method("SkipIntro", &IntroLogo::SkipIntro);
  method("ShowSplashScreenAnimation", &IntroLogo::ShowSplashScreenAnimation);
}

namespace {

constexpr const char* kMainScene = "ScenesManager";
constexpr float kShortest = 1.5;  // seconds for which the logo is seen

}  // namespace

void IntroLogo::OnFirstFrame() {
  StartRoutine(Open());
}

Routine IntroLogo::Open() {
  ScenePopupTracking::StoreCurrentScene("introscene");
  ShowSplashScreenImage();
  timeStart = Time().RealTime();
  IntroAnalytics::SaveSplashScreenType(SplashScreenType::Image);
  co_await NextFrame();
  asyncMainScene = LoadSceneOverFrames(kMainScene);
  // Without this the scene could take over as soon as it is loaded, before the logo has had its
  // time.
  asyncMainScene->allowActivation = false;
  co_await Seconds(kShortest);
  HandleEndAnimation();
}

// Calls back at the end of its animation.
void IntroLogo::ShowLogo(std::string_view original, void (IntroLogo::*atEnd)()) {
  const Ref<Template> made = LoadResource<Template>(original);
  auto* const shown = made ? Instantiate(*made, &object()).Get<IntroLogoImage>() : nullptr;
  if (!shown) return;
  const auto info = Orvane::Singleton::GameConfigManager()->GameInfo;
  // With neither sprite set, the template keeps its own picture.
  const Ref<Sprite> own = info->LogoSprite ? info->LogoSprite : info->SplashLogoSprite;
  if (shown->logo && own) shown->logo->sprite = own;
  // The Ref is tested when the animation ends, in case this component is gone by then.
  shown->SetHandleEndAnimation([self = Ref<IntroLogo>(this), atEnd] {
    if (self) (*self.*atEnd)();
  });
}

void IntroLogo::ShowSplashScreenImage() {
  ShowLogo("templates/IntroLogoImage", &IntroLogo::NoteEnd);
}

void IntroLogo::ShowSplashScreenAnimation() {
  ShowLogo("templates/IntroLogoAnimation", &IntroLogo::AnimationState_Complete);
  if (AudioSource* const sound = object().Get<AudioSource>()) sound->Play();
}

void IntroLogo::AnimationState_Complete() {
  NoteEnd();
  HandleEndAnimation();
}

void IntroLogo::HandleEndAnimation() {
  // Until NoteEnd has run timeEnd is 0: a timeStart of 0.4 gives -0.4, which
  // LogEventSplashScreenInfo doesn't report.
  IntroAnalytics::SaveEndSplashScreenTime(float(timeEnd - timeStart));
  if (asyncMainScene) asyncMainScene->allowActivation = true;
}

void IntroLogo::SkipIntro() {
  StartRoutine(Skip());
}

Routine IntroLogo::Skip() {
  LogInfo("C_SkipIntro");
  const auto hasBegun = [this] { return asyncMainScene != nullptr; };
  // Open creates the load a frame after it begins; an earlier skip would find nothing to release.
  co_await Until(hasBegun);
  HandleEndAnimation();
}

void IntroLogo::OnDestroyed() {
  if (SceneObject* const preinitializer = FindObject("GamePreinitializer")) Destroy(*preinitializer);
}
