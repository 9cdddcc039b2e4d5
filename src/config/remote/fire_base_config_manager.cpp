/*
 * Puts a configuration record in force at start and replaces it when a fetch brings values.
 * InitialData takes the stored document or the built-in one, so that ConfigManager has a record
 * before anything else here uses it. A fetch then runs from Fetchdata through OnFetchComplete to
 * Merge in the background, and back to Apply and AfterFetch, which announces the end. A fetch that
 * fails leaves the earlier record in force. The last functions save the record by hand and preload
 * bundles.
 */
#include "config/remote/fire_base_config_manager.h"

#include "base/bus/message_bus.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/remote_config_manager.h"
#include "config/remote/secrets.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"

using Norq::Gdk::FeatureFlag::RemoteConfigManager;

namespace {

void LogRemoteConfig(const std::string& text) {
  LogV2::Log(LogV2Type::LOG_CONFIG, text);
}

std::string BuiltIn(const char* name) {
  const Ref<TextAsset> text = LoadResource<TextAsset>(name);
  return text ? text->text : "";
}

// The developer panel has set the experiments by hand: nothing may change them.
bool IsManualSetConfigFB() {
  return preferences().GetInt(PreferenceKey::kHasChosenOptions, -1) == 1;
}

void TakeInForce(std::shared_ptr<GameConfigFirebase> record) {
  // The record is asked for its log settings first, since the move on the next line leaves the
  // pointer empty.
  LogV2::SetTagHash(record->GetLogV2Config());
  ConfigManager::Instance()->configsFrb = std::move(record);
}

// One document of the source's texts. What looks like JSON is taken as such.
Json Gather(const RemoteSource::Values& values) {
  Json document = Json::Object();
  for (const auto& [key, text] : values) {
    // The trimmed view serves only for the test of the brackets. A text such as "5" or "true" has
    // none and goes in as a string.
    const std::string_view trimmed = Trim(text);
    const bool isJson = (trimmed.starts_with('{') && trimmed.ends_with('}')) ||
                        (trimmed.starts_with('[') && trimmed.ends_with(']'));
    if (!isJson) {
      document.members().emplace_back(key, text);
      continue;
    }
    Json::Parsed parsed = Json::Parse(text);
    if (parsed) {
      document.members().emplace_back(key, std::move(parsed.value));
      continue;
    }
    // Hiding has to come before the error is logged, because the message quotes the whole text.
    // The key is then left out of the document, so the built-in value outlives the merge.
    if (IsSecret(key)) HideInLog(text);
    HideSecretsOf(text);
    LogError("RemoteConfig => value of " + key + " is not a valid json [" + text + "]");
  }
  return document;
}

// Objects are merged member by member; all else is replaced, but for what is sent as null.
void MergeInto(Json& base, Json& sent) {
  // New members wait here until the loop ends, so Find looks only at what base had before. For
  // example, {"a":{"x":1,"y":2},"b":3} with {"a":{"y":5},"b":null,"c":7} gives
  // {"a":{"x":1,"y":5},"b":3,"c":7}. Arrays are replaced whole, and the values are moved out of
  // sent, which is spent afterwards.
  std::vector<Json::Member> added;
  for (auto& [name, value] : sent.members()) {
    Json* const known = base.Find(name);
    if (!known) {
      added.emplace_back(name, std::move(value));
    } else if (known->IsObject() && value.IsObject()) {
      MergeInto(*known, value);
    } else if (!value.IsNull()) {
      *known = std::move(value);
    }
  }
  for (Json::Member& member : added) base.members().push_back(std::move(member));
}

// The game's own tests in focus join the remote ones, unless those have one of that name.
void AddFocusTests(GameConfigFirebase& record) {
  AbTestList builtIn;
  // Both failures throw before the record is touched. InitialData goes on without these tests,
  // while Apply drops the whole fetched record.
  if (!ReadJsonText(BuiltIn("focusabtest"), builtIn)) throw std::runtime_error("focusabtest doesn't read");
  if (record.listAllAbtest_2019Jan2.empty()) throw std::runtime_error("listAllAbtest_2019Jan2 is empty");
  AbTestList& tests = *record.listAllAbtest_2019Jan2.back().data;
  // A copy from before the additions: the built-in tests are compared with the remote ones only,
  // not with each other.
  const AbTestList remote = tests;
  for (const std::shared_ptr<AbTestModel>& test : builtIn) {
    const bool isKnown = std::any_of(remote.begin(), remote.end(),
                                     [&test](const auto& other) { return other->abName == test->abName; });
    if (test->state == "FOCUS" && !isKnown) tests.push_back(test);
  }
}

}  // namespace

BundleWork& AskedByFireBaseConfigManager() {
  return PerRun<BundleWork>();
}

// What a worker thread makes of a fetch.
struct FireBaseConfigManager::Document {
  std::string text;  // at first the game's own
  // Stays null when Merge fails; error then says why, and Apply throws it on.
  std::shared_ptr<GameConfigFirebase> record;
  std::string error;
};

void FireBaseConfigManager::InitDefaultData() {
  if (!isInit) InitialData();
  // The flag says that a configuration can be used, not that a fetch succeeded: AfterFetch raises
  // it after a failure too.
  fetchCompleteOK = true;
}

void FireBaseConfigManager::InitialData() {
  LogInfo("InitialData");
  Preferences& kept = preferences();
  Json::Parsed document;
  if (kept.Has(CONFIG_FIREBASE_LOCAL) && kept.Has(GameConst::LAST_GAME_VERSION)) {
    const int64_t current = ParseInt(GameConst::BUILD_NUMBER()).value_or(0);
    // A stored version that is no number counts as -1, below a current one that at worst counts as
    // 0, so its document is passed over. Stored 120 with build 120 is kept; with build 121 it is
    // not, unless the options were set by hand.
    const int64_t stored = ParseInt(kept.GetText(GameConst::LAST_GAME_VERSION)).value_or(-1);
    if (stored >= current || IsManualSetConfigFB()) {
      const std::string text = kept.GetText(CONFIG_FIREBASE_LOCAL);
      HideSecretsOf(text);
      document = Json::Parse(text);
      if (!text.empty() && !document) LogError("CONFIG_FIREBASE_LOCAL: " + document.error);
    }
  }
  // Stored text that is broken or is no object ends here as well, and is overwritten with the
  // built-in one.
  if (!document.value.IsObject()) {  // a newer build begins again with its own
    const std::string text = BuiltIn("firebaseconfig");
    HideSecretsOf(text);
    document = Json::Parse(text);
    if (!document) LogError("firebaseconfig: " + document.error);
    kept.SetText(CONFIG_FIREBASE_LOCAL, text);
  }
  const std::shared_ptr<GameConfigFirebase> record = GameConfigFirebase::Read(std::move(document.value));
  try {
    AddFocusTests(*record);  // who has no network has them too
  } catch (const std::exception& error) {
    LogInfo(std::string("InitialData without the game's own tests: ") + error.what());
  }
  // Outside the try, because the lines that follow and the later fetch use configsFrb without a
  // check.
  TakeInForce(record);
  LogRemoteConfig("CONFIG FIREBASE: Get file config local: " +
                  ConfigManager::Instance()->configsFrb->checkversion_config);
  isInit = true;
}

void FireBaseConfigManager::InitializeFirebase() {
  if (!isInit) InitDefaultData();
  if (IsManualSetConfigFB()) {
    LogWarning("The configuration is set by hand: nothing from afar counts");
    fetchCompleteOK = true;
  } else if (!isRunning_) {
    Fetchdata();
  }
}

void FireBaseConfigManager::Fetchdata() {
  LogInfo("FB fetch data ....");
  // Stays down until Apply or AfterFetch raises it again; isRunning_ keeps InitializeFirebase from
  // starting a second fetch meanwhile.
  fetchCompleteOK = false;
  isRunning_ = true;
  started_ = Time().RealTime();
  RemoteConfigManager& source = *RemoteConfigManager::Instance();
  // The handler is set before the fetch begins, so that even an immediate end finds it.
  source.OnFetchComplete({this, &FireBaseConfigManager::OnFetchComplete});
  source.FetchConfig();
}

void FireBaseConfigManager::OnFetchComplete(bool) {
  LogInfo("OnFetchComplete ");
  // The outcome passed in is not looked at: what counts is whether there are values. Without them
  // the record in force stays, and the end is still announced.
  const std::shared_ptr<const RemoteSource::Values> values = remoteSource().ActiveValues();
  if (!values) {
    LogInfo("keys==null ");
    return AfterFetch();
  }
  const auto document = std::make_shared<Document>();
  // The base is the built-in document, not the stored one, so a key that is no longer sent falls
  // back to its built-in value.
  document->text = BuiltIn("firebaseconfig");
  // The worker's lambda doesn't capture this: it touches only the shared document and the values.
  // The manager's state changes in the second lambda, once the merge is done.
  RunInBackground([document, values] { Merge(*document, *values); },
                  [this, document] {
                    Apply(*document);
                    AfterFetch();
                  },
                  this);
}

void FireBaseConfigManager::Merge(Document& document, const RemoteSource::Values& values) {
  try {
    Json sent = Gather(values);
    Json merged = Json::Parse(document.text).value;
    if (!merged.IsObject()) merged = Json::Object();
    MergeInto(merged, sent);
    // The text is made before the move into Read, which takes the merged document away.
    document.text = merged.Dump(2);
    HideSecretsOf(document.text);
    document.record = GameConfigFirebase::Read(std::move(merged));
  } catch (const std::exception& error) {
    // The exception is carried as text, so that Apply can report it where it handles the other
    // failures.
    document.error = error.what();
  }
}

void FireBaseConfigManager::Apply(const Document& document) {
  try {
    if (!document.record) throw std::runtime_error(document.error);
    // This may throw, so it comes before the document is stored and the record put in force: a
    // failure leaves both as they were. The stored text lacks the added tests, and InitialData
    // adds them again at the next start.
    AddFocusTests(*document.record);
    preferences().SetText(CONFIG_FIREBASE_LOCAL, document.text);
    TakeInForce(document.record);
    LogRemoteConfig("CONFIG FIREBASE: Fetch file config is success: " + document.record->checkversion_config);
    fetchCompleteOK = true;
  } catch (const std::exception& error) {
    const std::string message =
        std::string("FirebaseConfigManager->OnFetchComplete->DecodeJsonfailed:") + error.what();
    configAnalytics().SendEvent("LogException", {{"Message", message}});
    LogRemoteConfig("CONFIG FIREBASE: Fetch file config is error: " + message);
  }
  // Done after success and failure alike: the record in force, new or old, builds its event set
  // afresh.
  ConfigManager::Instance()->configsFrb->globalConfig.setDirty();
  preferences().Save();
}

void FireBaseConfigManager::AfterFetch() {
  const bool isActive = ConfigManager::Instance()->configsFrb->isActiveCpro;
  const int segment = preferences().GetInt(CP_SEGMENT_USER);
  const bool isNewUser = IsNewUser();
  const auto text = [](bool value) { return value ? "True" : "False"; };
  LogInfo(std::string("FetchFirebaseDataResult:True,") + text(isActive) + "," + std::to_string(segment) +
          "," + text(isNewUser));
  // The segment is decided once, while it is still 0: a new user gets 1, another gets 2. Later
  // fetches find it set and leave both it and isActiveCPro alone.
  if (isActive && segment == 0) {
    preferences().SetInt(CP_SEGMENT_USER, isNewUser ? 1 : 2);
    isActiveCPro = isNewUser;
  }
  // Both flags are settled before the message goes out, so a listener sees the fetch as finished
  // and can begin another.
  fetchCompleteOK = true;
  isRunning_ = false;
  LogInfo("FIREBASE loading time ============================================== " +
          ToText(Time().RealTime() - started_) + " s");
  MessageBus::Announce(Message(MessageBusType::RemoteConfigFetched));
}

void FireBaseConfigManager::GM_SaveCurrentConfig() {
  GameConfigFirebase& record = *ConfigManager::Instance()->configsFrb;
  const std::shared_ptr<AbTestList> tests = record.GetListAllAbtest();
  Json document = WriteJson(record);
  // The first of the two lists has the tests of both by now.
  if (std::ranges::count(record.listAllAbtest_2019Jan2, tests, &AbtestVersionModel::data))
    document.Set("listAllAbtest", Json::Array());
  const std::string text = document.Dump();
  preferences().SetText(CONFIG_FIREBASE_LOCAL, text);
  // Stored along with the text, because InitialData takes the document only if a version is there
  // too and is not older than the build.
  preferences().SetText(GameConst::LAST_GAME_VERSION, GameConst::BUILD_NUMBER());
  LogInfo("Save s:: " + text);
}

void FireBaseConfigManager::PreloadSagaPromotePopup() {
  for (const char* scene : {"saga_promote_popup", "saga_promote_song_card0", "saga_chest_box"}) {
    AskedByFireBaseConfigManager().load(std::string("eventsaga/scenes/") + scene);
  }
}

Routine FireBaseConfigManager::CoPreloadResources2() {
  const auto isPastTheFirst = [] {
    const Scene* const scene = ActiveScene();
    // No active scene counts as not being past the first, so the wait goes on.
    return scene && scene->name() != App::Current()->options().firstScene;
  };
  co_await Until(isPastTheFirst);
  // Read after the wait, so a record fetched in the meantime counts.
  const AssetBundleConfig config = ConfigManager::Instance()->configsFrb->assetBundleConfig;
  const BundleWork& bundles = AskedByFireBaseConfigManager();
  // Has to precede the loads below, since they are what brings the manifest.
  bundles.setManifestTimeOut(config.manifestTimeout);
  if (config.preloadDefaultTheme) {
    bundles.load("themes/default");
  } else if (config.preloadManifest) {
    bundles.load("non_exist_asset");  // there is none, but asking brings the manifest
  }
}
