/*
 * Draws the start screen: event pictures, season, logo and the state of loading. OnCreated begins
 * to load the event pictures, and OnShow sets up the rest. isUsingNewLoading, read from the
 * feature's flag, picks the plain view or the bar, and the message and progress methods branch on
 * it. currentMessage and currentPercent hold what the bar's single line joins, so a change to
 * either redraws both.
 */
#include "startup/splash_scene_ugui.h"

#include "base/preference_keys.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/math.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "liveops/party/party_veil.h"
#include "navigation/smooth_swich_scene.h"
#include "startup/game_initializer.h"

using Norq::GameConfig::GameConfigManager;

DESCRIBE(SplashSceneUGUI) {
  base<SSController>();
  field("oldLoading", &SplashSceneUGUI::oldLoading);
  field("loadingAnimation", &SplashSceneUGUI::loadingAnimation);
  field("lbPercent", &SplashSceneUGUI::lbPercent);
  field("lbMessage", &SplashSceneUGUI::lbMessage);
  field("newLoading", &SplashSceneUGUI::newLoading);
  field("newLoadingText", &SplashSceneUGUI::newLoadingText);
  field("newLoadingSLider", &SplashSceneUGUI::newLoadingSLider);
  field("retryButton", &SplashSceneUGUI::retryButton);
  field("canvasLayer", &SplashSceneUGUI::canvasLayer);
  field("snowParticle", &SplashSceneUGUI::snowParticle);
  field("hatObj", &SplashSceneUGUI::hatObj);
  field("loadingVFX", &SplashSceneUGUI::loadingVFX);
  field("loadingBg", &SplashSceneUGUI::loadingBg);
  field("eventVeil", &SplashSceneUGUI::eventVeil);
  field("loadingImage", &SplashSceneUGUI::loadingImage);
  field("logo", &SplashSceneUGUI::logo);
  field("background", &SplashSceneUGUI::background);
  field("arrObjectHideDefault", &SplashSceneUGUI::arrObjectHideDefault);
}

namespace {

constexpr float kRoomComes = 0.6f, kPictureComes = 0.25f;  // seconds

struct Splash {
  Ref<SplashSceneUGUI> me;
  Event<> finished;
};

void Show(const Ref<SceneObject>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}

}  // namespace

Ref<SplashSceneUGUI>& SplashSceneUGUI::me() {
  return PerRun<Splash>().me;
}
Event<>& SplashSceneUGUI::OnGameFinishedLoading() {
  return PerRun<Splash>().finished;
}

// ---- Life

void SplashSceneUGUI::OnCreated() {
  StartScreen::OnCreated();
  me() = this;
  ShowEventPicture("Party_LoadingUrl", &SplashSceneUGUI::loadingBg);
  ShowEventPicture("Party_IndicatorUrl", &SplashSceneUGUI::loadingImage);
}

// The place is a pointer to a member, so the image is looked up when the texture has come and not
// when the load starts. One that has gone by then is noticed.
void SplashSceneUGUI::ShowEventPicture(const char* preference, Ref<Image> SplashSceneUGUI::*place) {
  const std::string address = preferences().GetText(preference);
  if (address.empty()) return;
  const double begun = Time().RealTime();
  const auto show = [this, place, address, begun](const Ref<Texture>& texture) {
    if (!texture) return;
    LogInfo("The event's picture took " + ToText(Time().RealTime() - begun) + " s");
    const Ref<Image> image = this->*place;
    // No sprite takes the texture over in this case, so it is released at once.
    if (!image) return DestroyAsset(*texture);
    image->sprite = ImageFactory::TryGetSprite(address, *texture);
    image->object().SetActive(true);
    TweenNumber(*image, 0, 1, kPictureComes, [image](float alpha) { image->colour.a = alpha; });
    using namespace LiveOp::PartySystem;
    const float shade = VeilOver(*image->sprite, Letters::IvoryAlone);
    // The veil belongs to the background alone, so loadingImage stops here. A shade of 0.3 would
    // fade the veil from 0 to 0.3 in 0.25 seconds, along with the picture.
    if (image != loadingBg || !eventVeil || shade <= 0) return;
    TweenNumber(*eventVeil, 0, shade, kPictureComes,
                [veil = eventVeil](float alpha) { veil->colour.a = alpha; });
  };
  // Nobody waits for one that isn't there.
  const auto from = address.starts_with("jar:") ? R2_AssetLocation::WebCache : R2_AssetLocation::Local;
  Resources2::Load<Texture>(address, from).Set_OnComplete(this, show);
}

void SplashSceneUGUI::OnShow() {
  SSController::OnShow();
  ShowSeason();
  if (const auto cover = SmoothSwichScene::GetInstance(false)) cover->OffBG();
  // OnHide removes this again. The two must stay a pair, or a hidden screen would still be called.
  Localization::onLocalize().Add(this, &SplashSceneUGUI::OnLocalize);
  // ShowGameInfo reads the flag, so it must be set first.
  isUsingNewLoading = GameConfigManager::Shared().FeatureConfig->SplashScreenConfig.IsEnabled();
  ShowGameInfo();
  // The room comes to light behind the logo, which was there before.
  if (background) {
    const auto show = [room = background](float alpha) {
      // The tween runs on the screen rather than on the image, so the image may vanish before the
      // 0.6 seconds are over.
      if (room) room->colour.a = alpha;
    };
    TweenNumber(*this, 0, 1, kRoomComes, show);
  }
}

void SplashSceneUGUI::OnHide() {
  StartScreen::OnHide();
  Localization::onLocalize().Remove(this, &SplashSceneUGUI::OnLocalize);
}

void SplashSceneUGUI::ShowSeason() {
  const GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  if (remote.showXmasSnow2 && canvasLayer) {
    canvasLayer->SetEnabled(true);
    // Below zero, the snow is drawn behind a canvas of order 0.
    canvasLayer->sortingOrder = -1;
    Show(snowParticle, true);
  }
  if (remote.showXmasHat2) Show(hatObj, true);
}

void SplashSceneUGUI::ShowGameInfo() {
  const auto& info = *GameConfigManager::Shared().GameInfo;
  if (!isUsingNewLoading && background && info.SplashBackgroundSprite)
    background->sprite = info.SplashBackgroundSprite;
  Show(loadingVFX, isUsingNewLoading);
  if (!logo) return;
  // The logo made for the start goes first, then the general one. With neither, or with the bar in
  // use, the logo is hidden.
  const Ref<Sprite> picture = info.SplashLogoSprite ? info.SplashLogoSprite : info.LogoSprite;
  if (picture) logo->sprite = picture;
  logo->object().SetActive(!isUsingNewLoading && picture);
}

// ---- The loading views

void SplashSceneUGUI::Initialize() {
  HideMessage();
  Show(retryButton, false);
  Show(loadingAnimation, false);
  // 0 means that no language is chosen yet: the parts are hidden until OnLocalize finds a 1.
  if (preferences().GetInt(PreferenceKey::kIsLanguageChosen) != 0) return;
  for (const auto& part : arrObjectHideDefault) Show(part, false);
}

void SplashSceneUGUI::OnLocalize() {
  if (preferences().GetInt(PreferenceKey::kIsLanguageChosen) != 1) return;
  for (const auto& part : arrObjectHideDefault) Show(part, true);
}

void SplashSceneUGUI::ShowLoading() {
  // Read again here, so the view is right even if this runs before OnShow.
  isUsingNewLoading = GameConfigManager::Shared().FeatureConfig->SplashScreenConfig.IsEnabled();
  Show(newLoading, isUsingNewLoading);
  Show(oldLoading, !isUsingNewLoading);
  Show(loadingAnimation, !isUsingNewLoading);
}

void SplashSceneUGUI::HideLoading() {
  Show(loadingAnimation, false);
  Show(oldLoading, false);
  // With the bar in use, newLoading stays visible and just the plain view is hidden.
  if (!isUsingNewLoading) Show(newLoading, false);
}

void SplashSceneUGUI::ShowMessage(std::string_view text) {
  currentMessage = text;
  // In the bar a message takes the place of the loading word and is followed by the percentage, as
  // in "text...43%".
  if (isUsingNewLoading) return UpdateNewLoadingMessage();
  if (lbMessage) {
    lbMessage->SetText(text);
    lbMessage->object().SetActive(true);
  }
  // HideMessage doesn't bring the animation back; ShowLoading or HideRetryButton does, in the
  // plain view.
  Show(loadingAnimation, false);
}

void SplashSceneUGUI::HideMessage() {
  if (lbMessage) lbMessage->object().SetActive(false);
}

void SplashSceneUGUI::ShowRetryButton() {
  Show(retryButton, true);
  Show(loadingAnimation, false);
}

void SplashSceneUGUI::HideRetryButton() {
  Show(retryButton, false);
  if (!isUsingNewLoading) Show(loadingAnimation, true);
}

void SplashSceneUGUI::CalculateLoadingProgress() {
  // Progress outside the range is cut: 1.2 counts as 1 and shows as 100%.
  UpdateLoadingPercent(std::clamp(GameInitializer::dataProgress(), 0.0f, 1.0f));
}

void SplashSceneUGUI::UpdateLoadingPercent(float share) {
  // A share of 0.426 becomes 43, the whole percent that both views show.
  currentPercent = int(Round(share * 100));
  // Progress takes the line back from a message: what ShowMessage put in the bar lasts until the
  // next call.
  currentMessage = Localization::Get("Loading");
  if (isUsingNewLoading) return UpdateNewLoadingMessage();
  if (lbPercent) lbPercent->SetText(std::to_string(currentPercent) + "%");
}

void SplashSceneUGUI::UpdateNewLoadingMessage() {
  if (currentMessage.empty()) currentMessage = Localization::Get("Loading");
  if (newLoadingText) newLoadingText->SetText(currentMessage + "..." + std::to_string(currentPercent) + "%");
  if (!newLoadingSLider) return;
  newLoadingSLider->max = 100;
  newLoadingSLider->SetValue(float(currentPercent));
}
