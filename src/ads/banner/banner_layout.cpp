/*
 * Works out whether a banner strip may stand on the present screen, and moves the layouts to make
 * place for it. Events, bus messages and a check on each frame lead to RefreshBannerZQ, which asks
 * MayShow and then calls Show or ForceTurnOffBanner. When isShowingBanner_ changes, OnRefreshUI
 * tells the layouts that follow it, and they move their upper edge. The layouts in turn enter
 * themselves in rooms_, and with none there no strip is shown. Until the network reports a first
 * banner, a placeholder fills the strip.
 */
#include "ads/banner/banner_layout.h"

#include "ads/ads_helper_v2.h"
#include "ads/house/house_card.h"
#include "ads/mediation/ad_provider.h"
#include "analytics/analytics_helper.h"
#include "config/abtest/abtest_controller.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/run_news.h"
#include "ui/fitting/safe_area.h"

DESCRIBE(BannerLayout) {
  field("isOfMenu", &BannerLayout::isOfMenu);
  field("deactiveObjects", &BannerLayout::deactiveObjects);
}

namespace {

bool IsHome(Scenes scene) {
  return scene == Scenes::MergeSceneUI_1 || scene == Scenes::MergeSceneUI_3;
}

// Views that lie over others and have a place of their own for a banner.
bool IsSubScreen(const std::string& view) {
  return view == "UserProfilerPopup" || view == "ShopPopup";
}

}  // namespace

bool TopBanner::CheckTopBannerShown() {
  return IsInstanceValid() && Instance()->IsShowing() &&
         AbtestController::Instance()->GetOptionAb(ABName::AB_TOPBANNER_ADS) >= 0;
}

bool TopBanner::IsReviveTileShowing() {
  return runNews().isReviveShown;
}

float TopBanner::BannerHeight() {
  const Vec2 screen = ScreenSize();
  // The larger ratio of layout units to pixels counts. With a layout of 1000 by 2000 and a screen
  // of 500 by 1250 the ratios are 2 and 1.6, so 51 pixels become 102 units.
  return PixelHeight() * std::max(kLayoutSize.x / screen.x, kLayoutSize.y / screen.y);
}

float TopBanner::PixelHeight() {
  constexpr float kDensityWidth = 360;  // of any window, in density units
  constexpr float kTall = 830, kMargin = 1;
  const Vec2 screen = ScreenSize();
  const float density = screen.x / kDensityWidth, provided = Norq::AdConfig::AdProvider().GetBannerHeight();
  // A height that the provider knows wins over the estimate. On 1080 by 2400 pixels the density is
  // 3 and the window 800 units tall, which gives 3 * 50 + 1 = 151; on 1080 by 2520 it is 840 tall,
  // which gives 3 * 90 + 1 = 271.
  return kMargin + (provided > 0 ? provided : density * (screen.y / density > kTall ? 90 : 50));
}

void TopBanner::OnCreated() {
  SV_Root& views = *SV_Root::Instance();
  views.OnPopupLoaded.Add(this, &TopBanner::RefreshBannerZQ);
  views.OnSceneLoaded.Add(this, &TopBanner::RefreshBannerZQ);
  for (const MessageBusType type : {MessageBusType::OnPopupClose, MessageBusType::RefreshBannerZQ,
                                    MessageBusType::StackViewController_Create})
    MessageBus::Subscribe(type, this, &TopBanner::OnRefresh);
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { RefreshBannerZQ(); });
  for (const MessageBusType type : {MessageBusType::SplashSceneInited, MessageBusType::SplashSceneClose})
    MessageBus::Subscribe(type, this, &TopBanner::OnSplash);
  orv::AdsV2::eventHook().Add(this, &TopBanner::HandleEvent);
  runNews().startsFromTile.Add(this, &TopBanner::OnStartNormal);
}

// Screens come some time after they were asked for, and windows change their size.
void TopBanner::OnFrame() {
  const Scenes scene = Cantrels::SceneManager::Instance()->CurrentScene();
  if (scene == scene_ && screen_ == ScreenSize()) return;
  // A mere change of size mustn't clear this, or the strip would come back in the middle of a
  // song.
  if (scene != scene_) isTileStart_ = false;
  scene_ = scene;
  screen_ = ScreenSize();
  RefreshBannerZQ();
  // Raised here as well because RefreshBannerZQ raises it just when the strip comes or goes, while
  // a new window size changes the height of one that stays.
  OnRefreshUI();
}

// ---- The rule

bool TopBanner::MayShow(const std::string& view) const {
  const auto isOpenTo = [](const char* location) { return AdsHelperV2::CheckShowBanner(location); };
  const Scenes scene = Cantrels::SceneManager::Instance()->CurrentScene();
  if (rooms_.empty() || isCovered_ || !AdsHelperV2::HasAds()) return false;
  if (scene == Scenes::SplashScreen) return isSplash_;
  if (IsHome(scene)) return isOpenTo("mainmenu") || (IsSubScreen(view) && isOpenTo("subscreen"));
  if (scene == Scenes::GamePlay)
    return (isOpenTo("gameplayall") || isOpenTo("gameplaynotstart")) && CanShowOnField();
  if (scene == Scenes::Lobby || scene == Scenes::RoomPlayer) return true;
  return isOpenTo("subscreen");  // in a match only its result has room for one
}

// Before the first tap, and while a lost song can go on.
bool TopBanner::CanShowOnField() const {
  return PlayerDataService::Instance()->isTutorialDone() && (!isTileStart_ || IsReviveTileShowing());
}

void TopBanner::RefreshBannerZQ(const std::string& view) {
  const Scenes scene = Cantrels::SceneManager::Instance()->CurrentScene();
  // Here the strip is left as the last screen had it: neither shown, hidden nor announced.
  if (scene == Scenes::OnBoarding || scene == Scenes::AB_Intro4) return;
  MayShow(view) ? Show() : ForceTurnOffBanner();
  MessageBus::Announce(Message(MessageBusType::TopBannerStatus, isShowingBanner_));
}

void TopBanner::Show() {
  const std::string location(EnumName(Cantrels::SceneManager::Instance()->CurrentScene()));
  if (!bannerShowed_) {
    if (!placeholder_) {
      const Ref<Template> strip = LoadResource<Template>("templates/ads/HouseBanner");
      SceneObject& made = Instantiate(*strip);
      made.SetActive(false);
      KeepAcrossScenes(made);
      placeholder_ = made.Get<HouseCard>();
    }
    // Counted on arrival at another location, and not if the strip is still standing from the last
    // one. location_ is overwritten below, so the comparison has to come first.
    if (location != location_ && !placeholder_->object().IsActive())
      Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("backfill_banner_show");
    placeholder_->OpenStrip();
  }
  location_ = location;
  // Set before OnRefreshUI is raised, as the layouts ask IsShowing() while they handle it.
  const bool isNew = !std::exchange(isShowingBanner_, true);
  AdsHelperV2::ShowBanner("", "", true);
  if (isNew) OnRefreshUI();
}

void TopBanner::ForceTurnOffBanner() {
  if (placeholder_) placeholder_->object().SetActive(false);
  if (bannerShowed_) AdsHelperV2::HideBanner(true);
  if (std::exchange(isShowingBanner_, false)) OnRefreshUI();
}

void TopBanner::SetCovered(bool isCovered) {
  isCovered_ = isCovered;
  RefreshBannerZQ();
}

void TopBanner::OnStartNormal() {
  isTileStart_ = true;
  RefreshBannerZQ();
}

void TopBanner::OnSplash(Message& message) {
  isSplash_ = message.messageType == MessageBusType::SplashSceneInited;
  RefreshBannerZQ();
}

void TopBanner::HandleEvent(const orv::AdsEvent& event) {
  using enum orv::AdsEventType;
  switch (event.type) {
    case BANNERADS_REQUEST_SUCCESS:
    case BANNERADS_SHOW:
      bannerShowed_ = true;
      if (!isShowingBanner_) {  // nobody wants one here, but the network is about to show it
        // The delay lets the network's own showing run first; a hide at this point would come too
        // early.
        CallLater(0, [this] { RefreshBannerZQ(); }, {.owner = this});
        return;
      }
      // A strip that comes late is shown where the screen wants one; else our own stays.
      if (event.type == BANNERADS_REQUEST_SUCCESS) return AdsHelperV2::ShowBanner("", "", true);
      // The placeholder goes at the show event, not at the successful request, so that the strip
      // isn't empty in between.
      if (placeholder_) placeholder_->object().SetActive(false);
      return;
    case BANNERADS_REQUEST_FAILED:
      LogInfo("Banner Ads Request Failed: BANNERADS_NOT_READY");
      return RefreshBannerZQ();
    default: return;
  }
}

// ---- The room

// The game may learn only later whether it has banners.
void BannerLayout::OnEnabled() {
  AdsHelperV2& ads = *AdsHelperV2::Instance();
  ads.OnEnableBannerChanged.Add(this, &BannerLayout::Follow);
  Follow(ads.EnableBanner());
}

void BannerLayout::OnDisabled() {
  if (!IsPlaying()) return;
  AdsHelperV2::Instance()->OnEnableBannerChanged.Remove(this, &BannerLayout::Follow);
  Follow(false);
}

void BannerLayout::Follow(bool hasBanners) {
  // Ignores a repeat, so the listener isn't added twice and OnDisabled can call this whether or
  // not there were banners.
  if (std::exchange(isFollowing_, hasBanners) == hasBanners) return;
  TopBanner& banner = *TopBanner::Instance();
  if (hasBanners) {
    banner.OnRefreshUI.Add(this, &BannerLayout::Refresh);
    // rooms_ holds bare pointers, so a layout has to be taken out before it is destroyed, which
    // OnDisabled does through Follow(false). One of a menu listens but doesn't count as room.
    if (!isOfMenu) banner.rooms_.insert(this);
  } else {
    banner.OnRefreshUI.Remove(this, &BannerLayout::Refresh);
    banner.rooms_.erase(this);
  }
  if (!isOfMenu) banner.RefreshBannerZQ();
  // Needed by hand: the strip may not have changed, and a layout that has just stopped following
  // no longer hears OnRefreshUI.
  Refresh();
}

void BannerLayout::Refresh() {
  const bool hasStrip = TopBanner::Instance()->IsShowing();
  UiRect& rect = RectOf(object());
  // A negative offset lowers the upper edge: a strip of 102 units gives -102. Without a strip it
  // becomes 0, whatever the scene had set.
  rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, hasStrip ? -TopBanner::BannerHeight() : 0});
  for (const Ref<SceneObject>& hidden : deactiveObjects) {
    if (hasStrip && hidden) hidden->SetActive(false);
  }
}

[[maybe_unused]] static const bool isTopBannerKnown = AddStartStep(StartStage::TypesDescribed, [] {
  AskedBySafeArea().CheckTopBannerShown = TopBanner::CheckTopBannerShown;
  AskedBySafeArea().StripHeight = [] {
    return TopBanner::IsInstanceValid() && TopBanner::Instance()->IsShowing() ? TopBanner::PixelHeight()
                                                                              : 0.0f;
  };
});
