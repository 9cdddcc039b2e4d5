/*
 * Wraps the game's analytics, remote values, attribution and ads as service components with a
 * common way to report that they are ready. MakeServiceModules puts one of each on an object and
 * enters them in the list of OrvSDK. From its first frame each module waits until its service is
 * ready and then fires OnInitComplete. Calls go straight on to the game's own services, and what
 * those report comes back as events of the modules.
 */
#include "devtools/samples/sdk_services.h"

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "services/analytics_sinks.h"
#include "services/remote_source.h"

using orv::AdsEventType;

namespace Orvane::OrvSDK {

template <class Service>
class ServiceModule : public Component, public Service {
 public:
  // The base is a template parameter, so its members are found only through this->. The waiting is
  // owned by the component, as both functions hold its bare pointer.
  void OnFirstFrame() override {
    CallWhen([this] { return this->IsInitialized(); }, [this] { this->OnInitComplete(this, ""); }, 0,
             {.owner = this});
  }
};

class AnalyticsModule : public ServiceModule<IFirebaseAnalytics> {
 public:
  bool IsInitialized() const override { return analyticsSinks().mobile.isReady(); }
  void LogEvent(const std::string& name) override { analyticsSinks().mobile.logEvent(name, {}); }
};

class RemoteConfigModule : public ServiceModule<IFirebaseRemoteConfig> {
 public:
  // Ready means that there are active values to read, whether or not a fetch was made through this
  // module.
  bool IsInitialized() const override { return remoteSource().ActiveValues() != nullptr; }
  void FetchRemoteData() override {
    // The answer may come after the page has closed, so the callback holds a Ref and does nothing
    // once the module is gone.
    remoteSource().Fetch([self = Ref(this)] {
      if (!self) return;
      if (!remoteSource().LastFetchSucceeded()) return self->OnFetchFail();
      // Activation comes before the event, so that listeners to OnFetchComplete already read the
      // new values. After a failed fetch the active ones stay.
      remoteSource().Activate();
      self->OnFetchComplete();
    });
  }
  // A missing key, or no active values at all, fires OnGetValueError and gives an empty text.
  std::string GetString(const std::string& key) override {
    const auto values = remoteSource().ActiveValues();
    const std::string* const value = values ? values->Find(key) : nullptr;
    if (!value) OnGetValueError(key, "there is no such value");
    return value ? *value : "";
  }
  double GetDouble(const std::string& key) override {
    const std::string text = GetString(key);
    const std::optional<double> number = ParseNumber(text);
    // An empty text isn't reported here, since GetString has already told of a missing key. So
    // "abc" gives an error and 0, while a value that is there but empty gives 0 without an error.
    if (!number && !text.empty()) OnGetValueError(key, "it is no number");
    return number.value_or(0);
  }
  // Case doesn't matter: "TRUE" is true and "False" is false. "1" is false too, but with an error.
  bool GetBool(const std::string& key) override {
    const std::string text = GetString(key);
    const bool isTrue = EqualsIgnoreCase(text, "true");
    if (!isTrue && !text.empty() && !EqualsIgnoreCase(text, "false"))
      OnGetValueError(key, "it is neither true nor false");
    return isTrue;
  }
};

class AttributionModule : public ServiceModule<IAppsFlyer> {
 public:
  void OnCreated() override {
    // The pairs are joined to one text, like "a: 1, b: 2"; the comma is put before each pair but
    // the first.
    analyticsSinks().attribution.onConversionData.Add(this, [this](const TextMap& data) {
      std::string text;
      for (const auto& [key, value] : data) text += (text.empty() ? "" : ", ") + key + ": " + value;
      OnConversionData(text);
    });
  }
  bool IsInitialized() const override { return analyticsSinks().attribution.isReady(); }
  std::string InstallSource() const override { return analyticsSinks().attribution.installSource(); }
  std::string GetAppsFlyerId() const override { return analyticsSinks().attribution.deviceId(); }
};

class AdsModule : public ServiceModule<IAds> {
 public:
  void OnCreated() override {
    AdHelper::Instance();  // starts them
    orv::AdsV2::eventHook().Add(this, &AdsModule::OnEvent);
  }
  bool IsInitialized() const override { return orv::AdsV2::Api()->isInited(); }
  void ShowFullAds() override { orv::AdsV2::Api()->Inter_Show({}); }
  void ShowVideoAds() override { orv::AdsV2::Api()->RewardAds_Show(""); }
  void ShowBanner() override { orv::AdsV2::Api()->Banner_Show(); }

 private:
  // Gives the events of the ads their names for listeners to OnAd. Interstitials are "full_ads"
  // and rewarded ones "video_ads"; a type that isn't in the table is passed over.
  void OnEvent(orv::AdsEvent event) {
    static const std::map<AdsEventType, const char*> kNames = {
        {AdsEventType::INTER_CLOSE, "full_ads_close"},
        {AdsEventType::INTER_SHOW_FAILED, "full_ads_show_fail"},
        {AdsEventType::INTER_SHOW_SUCCESS, "full_ads_show_succeed"},
        {AdsEventType::INTER_OPEN, "full_ads_open"},
        {AdsEventType::INTER_SHOW_READY, "full_ads_ready"},
        {AdsEventType::INTER_LOAD_FAILED, "full_ads_request_fail"},
        {AdsEventType::INTER_LOAD_SUCCESS, "full_ads_request_success"},
        {AdsEventType::INTER_CLICK, "full_ads_click"},
        {AdsEventType::REWARD_ADS_REWARD_RECEIVED, "video_ads_earn"},
        {AdsEventType::REWARD_ADS_CLOSE, "video_ads_close"},
        {AdsEventType::REWARD_ADS_SHOW_FAILED, "video_ads_show_failed"},
        {AdsEventType::REWARD_ADS_OPEN, "video_ads_open"},
        {AdsEventType::REWARD_ADS_CLICK, "video_ads_click"},
        {AdsEventType::REWARD_ADS_SHOW_NOTREADY, "video_ads_not_ready"},
        {AdsEventType::REWARD_ADS_SHOW_READY, "video_ads_ready"},
        {AdsEventType::BANNERADS_CLICK, "banner_click"},
        {AdsEventType::BANNERADS_SHOW, "banner_show"},
        {AdsEventType::BANNERADS_REQUEST_FAILED, "banner_request_failed"},
        {AdsEventType::BANNERADS_REQUEST_SUCCESS, "banner_request_succeed"}};
    if (const auto name = kNames.find(event.type); name != kNames.end()) OnAd(name->second);
  }
};

void MakeServiceModules(SceneObject& object) {
  if (!OrvSDK::Instance()) OrvSDK::AutoStart();
  std::vector<Ref<Component>>& services = OrvSDK::Instance()->services;
  // Modules go with their page but their entries stay in this list, so the dead ones are cleared
  // before the new ones are added.
  std::erase_if(services, [](const Ref<Component>& service) { return !service; });  // of a page before
  for (Component* const service :
       std::initializer_list<Component*>{&object.Add<AnalyticsModule>(), &object.Add<RemoteConfigModule>(),
                                         &object.Add<AttributionModule>(), &object.Add<AdsModule>()})
    services.emplace_back(service);
}

}  // namespace Orvane::OrvSDK
