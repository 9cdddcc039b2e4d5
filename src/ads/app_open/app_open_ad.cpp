/*
 * Loads the ads for the opening of the game and shows them on request or when the player returns
 * from a hidden window. AppOpenAdController picks one source, or a first choice with a fallback,
 * and talks to it through IAppOpenAd. SecondServiceAd holds one ad at a time and fetches the next
 * when that one closes or fails to show. Until the controller's Init has picked a source, its
 * other calls find no ad and show nothing.
 */
#include "ads/app_open/app_open_ad.h"

#include "ads/ads_helper_v2.h"
#include "ads/mediation/ad_provider.h"
#include "ads/reports/impression_reports.h"
#include "analytics/analytics_helper.h"
#include "base/bus/async.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/settings.h"

DESCRIBE(AdMobAppOpenAd) {}
DESCRIBE(InterstitialImageAppOpenAd) {}
DESCRIBE(AppOpenAdController) {}

namespace {

const Norq::GameConfig::GameInfo& AppOpenAccounts() {
  return *Norq::GameConfig::GameConfigManager::Shared().GameInfo;
}

const char* Answered(bool is) {
  return is ? "True" : "False";
}

// Links the paused step below with OnPaused, which clears the flag as a pause begins and reads it
// as the pause ends.
struct Absence {
  bool isHidden = false;
};
// Nobody reads the constant; it exists so that its initializer registers the step at program
// start.
[[maybe_unused]] const bool seesHiddenWindow = AddPausedStep([] { PerRun<Absence>().isHidden = true; });

}  // namespace

// ---- The two kinds

const SecondServiceAd::Kind& AdMobAppOpenAd::kind() const {
  static const Kind kind{SecondAds::Format::AppOpen, "openads", "open_app", "open_ads", true};
  return kind;
}
std::string AdMobAppOpenAd::UnitId() const {
  return AppOpenAccounts().IsAdMobTestModeEnabled ? Setting("openAdTestUnitId")
                                                  : AppOpenAccounts().AppOpenAdKey;
}

// Not being of the open format, it sends no "_show_ready", isn't counted for ten ads, and doesn't
// load again when a show finds nothing.
const SecondServiceAd::Kind& InterstitialImageAppOpenAd::kind() const {
  static const Kind kind{SecondAds::Format::Interstitial, "fullads_img", "interstitial_image", "app_open",
                         false};
  return kind;
}
std::string InterstitialImageAppOpenAd::UnitId() const {
  return AppOpenAccounts().IsAdMobTestModeEnabled ? Setting("interstitialTestUnitId")
                                                  : AppOpenAccounts().InterstitialAdKey;
}

// The name is the kind's prefix plus the step: "openads" and "_request" give "openads_request".
void SecondServiceAd::LogEvent(const char* step) const {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(kind().event + step, {});
}

void SecondServiceAd::Init() {
  if (!secondAds()) return;
  if (!kind().isOpenFormat) LogInfo("[AppOpenAd][InterstitialImageAppOpenAd] Init called");
  // The answer may come after the component is gone, hence the check of the reference.
  secondAds()->Init([self = Ref(this)](const std::string& status) {
    if (self) self->Load(status);
  });
}

void SecondServiceAd::Load(const std::string& status) {
  LogInfo(kind().isOpenFormat
              ? "[AppOpenAd][AdMobAppOpenAd] => LoadAppOpenAd called with initStatus = " + status
              : "[AppOpenAd][InterstitialImageAppOpenAd] LoadInterstitialAd");
  // Until the new ad arrives, IsAdAvailable says no.
  held_ = nullptr;
  LogEvent("_request");
  secondAds()->Load(
      kind().format, UnitId(),
      [self = Ref(this)](std::shared_ptr<FullScreenAd> ad, const std::string& error) {
        if (!self) return;
        // No ad means that the load failed. held_ stays empty and nothing is tried again from
        // here.
        if (!ad) {
          if (self->kind().isOpenFormat) LogError("App open ad failed to load with error : " + error);
          else
            LogInfo("[AppOpenAd][InterstitialImageAppOpenAd] Failed to load interstitial ad with error: " +
                    error);
          return self->LogEvent("_request_failed");
        }
        // Stored first, because Listen attaches its handlers to held_.
        self->held_ = std::move(ad);
        self->Listen();
        self->LogEvent("_request_success");
        if (self->kind().isOpenFormat) self->LogEvent("_show_ready");
      });
}

// The handlers belong to one ad object, so each newly loaded ad needs this call again.
void SecondServiceAd::Listen() {
  held_->paid.Add(this, [this](int64_t micros, const std::string& currency) {
    if (kind().isOpenFormat) LogInfo("App open ad paid " + std::to_string(micros) + " " + currency + ".");
    ReportPaidAd(
        {.format = kind().reported, .placement = kind().placement, .countsForTenAds = kind().isOpenFormat},
        micros, currency);
  });
  held_->clicked.Add(this, [this] {
    if (kind().isOpenFormat) LogInfo("App open ad was clicked.");
    LogEvent("_click");
  });
  held_->opened.Add(this, [this] { LogEvent("_show"); });
  held_->closed.Add(this, [this] {
    // Time runs from the closing, not the opening; a failed show leaves it as it was.
    lastTimeShow_ = Time().RealTime();
    OnGone("_finish");
  });
  held_->failed.Add(this, [this] { OnGone("_show_failed"); });
}

// The next one is fetched at once. The old one is still telling, and lives until it has.
void SecondServiceAd::OnGone(const char* event) {
  const std::shared_ptr<FullScreenAd> old = held_;
  // The empty task owns a share of the old ad until the main thread has run it. Without that, Load
  // would drop the last share held here while the ad's own event is still being handled.
  gc::MainThread::Do([old] {});
  Load();
  // Cleared after a failure as well as after a close; otherwise Show would refuse from then on.
  isAdsShowing_ = false;
  LogEvent(event);
}

void SecondServiceAd::Show() {
  if (!kind().isOpenFormat)
    LogInfo(std::string("[AppOpenAd][InterstitialImageAppOpenAd] ShowAppOpenAd called with isAdsShowing: ") +
            Answered(isAdsShowing_) + " and isAvailable: " + Answered(held_ && held_->CanShow()));
  if (isAdsShowing_ || !secondAds()) return;
  if (held_ && held_->CanShow()) {
    // Set before the call, so that a failure reported from inside it can clear the flag again.
    isAdsShowing_ = true;
    return held_->Show();
  }
  LogEvent("_show_notready");
  // An ad that is held but can no longer be shown ends up here too, and Load replaces it.
  if (kind().isOpenFormat) Load();
}

// They are asked in every frame, and logged when the answer is another.
bool AppOpenAdComposition::IsAdAvailable() const {
  // Both are asked before the answers are combined, since the log line names the two of them.
  const bool first = primary_.IsAdAvailable(), second = fallback_.IsAdAvailable();
  const std::string line =
      std::string(
          "[AppOpenAd][AppOpenAdComposition] => IsAdAvailable called with _primary.IsAdAvailable() = ") +
      Answered(first) + " _fallback.IsAdAvailable() = " + Answered(second);
  // The new line is stored and compared with the one before it; the first answer is logged because
  // the stored text starts empty.
  if (std::exchange(available_, line) != line) LogInfo(line);
  return first || second;
}
bool AppOpenAdComposition::IsAdShowing() const {
  const bool first = primary_.IsAdShowing(), second = fallback_.IsAdShowing();
  const std::string line =
      std::string("[AppOpenAd][AppOpenAdComposition] => IsAdShowing called with _primary.IsAdShowing() = ") +
      Answered(first) + " _fallback.IsAdShowing() = " + Answered(second);
  if (std::exchange(showing_, line) != line) LogInfo(line);
  return first || second;
}

void AppOpenAdComposition::Show() {
  const bool isAvailable = IsAdAvailable(), isShowing = IsAdShowing();
  LogInfo(std::string("[AppOpenAd][AppOpenAdComposition] => Show called with IsAdAvailable() = ") +
          Answered(isAvailable) + " IsAdShowing() = " + Answered(isShowing));
  // One showing ad of either source blocks both, so the two can't overlap.
  if (!isAvailable || isShowing) return;
  // Taken as the show begins, unlike in SecondServiceAd, where it is the closing that counts.
  lastTimeShow_ = Time().RealTime();
  (primary_.IsAdAvailable() ? primary_ : fallback_).Show();
}

// ---- The one of this run

void AppOpenAdController::Init() {
  const OpenAppAdModel& rules = ConfigManager::Instance()->configsFrb->open_app_ad;
  // Once a source is chosen, further calls change nothing. While the ads are switched off nothing
  // is chosen, so a later call can still do it.
  if (!rules.bIsEnableAdOpenApp || appOpenAd_) return;
  auto* const open = object().Get<AdMobAppOpenAd>();
  auto* const interstitial = object().Get<InterstitialImageAppOpenAd>();
  // Both components are required, even where just one of them will be used.
  if (!open || !interstitial) return LogError("No IAppOpenAd found in this game object.");
  const bool isInterstitial = rules.GetOpenAppAdType() == OpenAppAdType::interstitial;
  LogInfo(std::string("[AppOpenAd][AppOpenAdController] Init isShowFs: ") + Answered(isInterstitial) +
          ", open_app_ad.GetOpenAppAdType(): " + std::string(EnumName(rules.GetOpenAppAdType())));
  IAppOpenAd* const provided = Norq::AdConfig::AdProvider().AppOpenAd();
  // For the interstitial type the interstitial goes first, with the provided ad or else the open
  // one behind it. Otherwise the provided ad goes first with the open one behind it, or the open
  // one stands alone. appOpenAd_ may point into composition_, which therefore must not be replaced
  // while it is in use.
  if (isInterstitial) appOpenAd_ = &composition_.emplace(*interstitial, provided ? *provided : *open);
  else appOpenAd_ = provided ? &composition_.emplace(*provided, *open) : static_cast<IAppOpenAd*>(open);
  appOpenAd_->Init();
}

void AppOpenAdController::ShowAppOpenAd() {
  if (appOpenAd_) appOpenAd_->Show();
}

double AppOpenAdController::TimeDiffFromLastShow() const {
  // Without a source the answer is a fixed 99 seconds. A source that has shown nothing yet gives
  // about a billion, as its time starts at -1e9.
  return appOpenAd_ ? appOpenAd_->TimeDiffFromLastShow() : 99;
}

// Only a hidden window counts. Losing the keyboard doesn't, nor does a time without frames while it was seen:
// that is told once it is over.
void AppOpenAdController::OnPaused(bool paused) {
  if (paused) {
    PerRun<Absence>().isHidden = false;
    // Noted on leaving, because the other ad may be over, and showingAds cleared, by the time the
    // player is back.
    isBackgroundWhenShowingAds_ = orv::AdsV2::IsInstanceValid() && orv::AdsV2::Api()->showingAds;
    return;
  }
  if (!PerRun<Absence>().isHidden) return void(isBackgroundWhenShowingAds_ = false);
  // Put off to the main thread's queue, so the controller may be gone by then. The flag is cleared
  // last and can still be read while CanShowAppOpenAds decides.
  gc::MainThread::Do([self = Ref(this)] {
    if (!self) return;
    if (AdsHelperV2::Instance()->CanShowAppOpenAds()) self->ShowAppOpenAd();
    self->isBackgroundWhenShowingAds_ = false;
  });
}

// For a pair, Release reaches both sources.
void AppOpenAdController::OnDestroyed() {
  if (appOpenAd_) appOpenAd_->Release();
}
