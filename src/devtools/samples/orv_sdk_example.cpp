// Asks each of the game's services whether it is there, and for what it can do.

#include "devtools/samples/sample_desk.h"
#include "devtools/samples/sdk_services.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "playerdata/cloud/orv_passport.h"

using namespace Orvane::OrvSDK;

// Find fills the pointers once, and the buttons then use them for as long as the page lives. A
// null pointer means that the service wasn't there when Find ran.
class OrvSDKExample : public Component {
 public:
  void Find();

  IOrvPassport* orvPassport = nullptr;
  IEventGateway* eg = nullptr;
  IFirebaseAnalytics* firebaseAnalytics = nullptr;
  IFirebaseRemoteConfig* firebaseRemoteConfig = nullptr;
  IAppsFlyer* appsFlyer = nullptr;
  IAds* ads = nullptr;

  void SendImpression();
  void GetValue(InputField& inputKey, int valueType);
};
DESCRIBE(OrvSDKExample) {}

// Starts the identity as soon as there is one, and says who plays.
class TestOrvPassport : public Component {
 public:
  void OnFirstFrame() override { StartRoutine(Test()); }

 private:
  // Waits twice, because a service can exist before it is ready: first until it can be found, so
  // that Init can be called, then until it is initialized, so that it has an identifier to tell.
  // The conditions are named locals, which live in the routine as long as the waits do.
  Routine Test() {
    const auto isThere = [] { return OrvSDK::GetService<IOrvPassport>() != nullptr; };
    co_await Until(isThere);
    IOrvPassport* const passport = OrvSDK::GetService<IOrvPassport>();
    passport->Init();
    const auto isReady = [passport] { return passport->IsInitialized(); };
    co_await Until(isReady);
    SampleLog(passport->ORV_ID());
  }
};
DESCRIBE(TestOrvPassport) {}

namespace {

// Fixed spelling for the log. It is never empty, which GetValue relies on to tell an answer from a
// missing one.
std::string TrueOrFalse(bool value) {
  return value ? "True" : "False";
}
// "" without the service.
std::string Initialized(const IOrvSDKService* service) {
  return service ? TrueOrFalse(service->IsInitialized()) : "";
}

// Tells when the service is ready, and what went wrong.
void Follow(Component& owner, IOrvSDKService* service, const std::string& name) {
  if (!service) return;
  service->OnInitComplete.Add(&owner, [service, name](IOrvSDKService*, const std::string& error) {
    // Asked anew when the event comes, since completion can also bring an error; the line shows
    // the state at that moment.
    SampleLog("[" + name + "] initialized: " + Initialized(service));
    if (!error.empty()) SampleLog("[" + name + "]: " + error, LogLevel::Error);
  });
}

}  // namespace

// Looks each service up and listens to it. The handlers are added at every call, so a second call
// on the same component would subscribe again. What a service reports goes through SampleLog to
// the answers.
void OrvSDKExample::Find() {
  orvPassport = OrvSDK::GetService<IOrvPassport>();
  eg = OrvSDK::GetService<IEventGateway>();
  firebaseAnalytics = OrvSDK::GetService<IFirebaseAnalytics>();
  firebaseRemoteConfig = OrvSDK::GetService<IFirebaseRemoteConfig>();
  appsFlyer = OrvSDK::GetService<IAppsFlyer>();
  ads = OrvSDK::GetService<IAds>();

  Follow(*this, orvPassport, "OrvPassport");
  Follow(*this, eg, "EventGateway");
  Follow(*this, firebaseAnalytics, "Firebase Analytics");
  Follow(*this, firebaseRemoteConfig, "Firebase Remote Config");
  Follow(*this, appsFlyer, "Appsflyer");
  Follow(*this, ads, "Ironsource");

  if (orvPassport) {
    // A second handler beside the one from Follow. It reads the device's identifier at completion,
    // not now, when the service may not be ready.
    orvPassport->OnInitComplete.Add(this, [this](IOrvSDKService*, const std::string&) {
      SampleLog("[OrvPassport] orv_device_id: " + orvPassport->ORV_DEVICE_ID());
    });
    orvPassport->OnIdChanged.Add(this, [](const std::string& id, const std::string&) {
      SampleLog("[OrvPassport] update orv_id: " + id);
    });
  }
  if (firebaseRemoteConfig) {
    firebaseRemoteConfig->OnFetchComplete.Add(
        this, [] { SampleLog("[Firebase Remote Config] Fetch successfully"); });
    firebaseRemoteConfig->OnFetchFail.Add(this, [] { SampleLog("[Firebase Remote Config] Fetch failed"); });
    firebaseRemoteConfig->OnGetValueError.Add(this, [](const std::string& key, const std::string& error) {
      SampleLog("[Firebase Remote Config] " + key + " has error: " + error, LogLevel::Error);
    });
  }
  if (appsFlyer) {
    appsFlyer->OnInitComplete.Add(this, [this](IOrvSDKService*, const std::string&) {
      SampleLog("[Appsflyer] Appflyer Id: " + appsFlyer->GetAppsFlyerId());
    });
    // The source is read inside the handler, so it is the one the service holds when the
    // conversion data arrives.
    appsFlyer->OnConversionData.Add(this, [this](const std::string& text) {
      SampleLog("[Appsflyer] conversion: " + text);
      SampleLog("[Appsflyer] install_source: " + appsFlyer->InstallSource());
    });
  }
  if (ads) ads->OnAd.Add(this, [](const std::string& what) { SampleLog("[IS] " + what); });
}

// Sends one fixed song with made-up values, so the event is easy to find on the receiving side.
// Without the gateway it warns and sends nothing.
void OrvSDKExample::SendImpression() {
  if (!eg) return SampleLog("[EG] there is no event gateway", LogLevel::Warning);
  eg->LogSongImpression({.songId = "1",
                         .songName = "Ode to Joy",
                         .mode = "normal",
                         .unlockType = "default",
                         .playType = "home",
                         .connection = NetworkReachability() == Reachability::None ? "false" : "true",
                         .location = "home",
                         .count = 1});
  SampleLog("[EG] send a test event");
}

// `valueType` is the place of the choice in the list that LayServices offers: 0 for text, 1 for a
// number, anything else for true or false. A new choice has to be added in both places.
void OrvSDKExample::GetValue(InputField& inputKey, int valueType) {
  const std::string key(Trim(inputKey.Text()));
  if (key.empty()) {
    // A key of blanks alone is empty after trimming. Emptying the field removes those unseen
    // blanks.
    inputKey.SetText("");
    return SampleLog("[Firebase Remote Config] Please input key", LogLevel::Warning);
  }
  IFirebaseRemoteConfig& config = *firebaseRemoteConfig;
  // An empty result is taken as not found. That can happen for text, but a truth value is always
  // written as "True" or "False", so a missing key of that kind shows whatever the service gives
  // for it.
  const std::string value = valueType == 0   ? config.GetString(key)
                            : valueType == 1 ? ToText(config.GetDouble(key))
                                             : TrueOrFalse(config.GetBool(key));
  SampleLog("[Firebase Remote Config] " + key + " : " + (value.empty() ? "not found or has error" : value),
            value.empty() ? LogLevel::Error : LogLevel::Info);
}

// The order counts: the modules are made first, then Find looks them up, and the buttons below
// copy or use the pointers it found.
void LayServices(SampleDesk& desk) {
  OrvSDKExample& example = desk.Add<OrvSDKExample>();
  MakeServiceModules(example.object());
  example.Find();
  desk.Add<TestOrvPassport>();

  // The three parameters are copied into the press, as they end with this call. The service's
  // address is fixed when the button is made, but its state is asked at each press.
  const auto asks = [&](const char* button, const char* name, const IOrvSDKService* service) {
    desk.Press(button, [name, service] {
      SampleLog(std::string("[") + name + "] initialized: " + Initialized(service));
    });
  };
  // `key` and `type` refer to the page's own controls, so the press below can still read them
  // after this function has returned.
  InputField& key = desk.Type("A remote key");
  DropDown& type = desk.Choose({"Text", "Number", "True or false"});
  desk.Press("Get its value", [&] { example.GetValue(key, type.Value()); });
  desk.Press("Fetch", [&] { example.firebaseRemoteConfig->FetchRemoteData(); });
  asks("Identity?", "OrvPassport", example.orvPassport);
  asks("Event gateway?", "EG", example.eg);
  asks("Analytics?", "Firebase Analytics", example.firebaseAnalytics);
  asks("Remote values?", "Firebase Remote Config", example.firebaseRemoteConfig);
  asks("Attribution?", "AppsFlyer", example.appsFlyer);
  asks("Ads?", "IS", example.ads);
  desk.Press("This device's id", [&] {
    // The device's and the player's identifiers are shown as empty text when there is no identity
    // service.
    SampleLog("[OrvPassport] orv_device_id: " +
              (example.orvPassport ? example.orvPassport->ORV_DEVICE_ID() : ""));
  });
  desk.Press("This player's id", [&] {
    SampleLog("[OrvPassport] orv_id: " + (example.orvPassport ? example.orvPassport->ORV_ID() : ""));
  });
  desk.Press("A gateway event", [&] { example.SendImpression(); });
  desk.Press("An analytics event", [&] {
    example.firebaseAnalytics->LogEvent("Test OrvSDK");
    SampleLog("[Firebase Analytics] sent a test event");
  });
  desk.Press("Install source",
             [&] { SampleLog("[AppsFlyer] install source: " + example.appsFlyer->InstallSource()); });
  desk.Press("An ad", [&] { example.ads->ShowFullAds(); });
  desk.Press("A video", [&] { example.ads->ShowVideoAds(); });
  desk.Press("A banner", [&] { example.ads->ShowBanner(); });
  // The desk is copied here, unlike in the other captures. Samples::Open makes it as a local, so a
  // reference to it would dangle once the page is laid.
  desk.Press("Clear the answers", [desk] { desk.ClearAnswers(); });
}
