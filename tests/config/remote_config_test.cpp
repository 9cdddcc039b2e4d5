/*
 * Plays the game's start against a simulated remote source and checks which values the record ends
 * up with. Begin() first fills the record from the stored or shipped document, then starts the
 * fetch; app.run() lets the answer arrive, after which the listener hears the message. Restart()
 * keeps the preferences, so a test can follow what one run leaves to the next. The cases cover bad
 * or late answers, stored values, tests in focus, feature flags and secrets in the log.
 */
#include "base/bus/message_bus.h"
#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/framework/feature.h"
#include "config/framework/feature_configs.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/remote_config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "shipped.h"

namespace {

using Norq::Gdk::FeatureFlag::RemoteConfigManager;

class RemoteConfig : public Shipped {
 protected:
  // The member app is initialised before this body runs, so these files are shipped after Start().
  // That is early enough because Begin() is what reads them.
  RemoteConfig() {
    Ship("firebaseconfig.json", R"({"enableStarCrownBar": true, "listAllAbtest_2019Jan2": [{"dataVersion": 2,
        "data": [{"abName": "AB_KVB", "focusOp": 1}]}]})");
    // One test repeats a name from the document above, one is new and in focus, and one has no
    // focus option. Only the second is to be added.
    Ship("focusabtest.json", R"([{"abName": "AB_KVB", "focusOp": 0}, {"abName": "AB_KVB2", "focusOp": 2},
                                 {"abName": "AB_ONBOARDING", "state": "RUN"}])");
    Ship("remoteconfig.json", R"({"feature_song_pack_reward": {"is_enabled": false, "config": {}}})");
  }
  TestApp& app = Start(R"("BUILD_NUMBER": "21", "newParseUrl": "plain-1",
                          "secrets": {"ironSourceAppKey": "hush-1"})");

  // As the game's start does it.
  void Begin() {
    // The order matters: the listener subscribes once the bus is set up and before the fetch
    // starts, so the message can't pass unheard. Each Begin() makes a new listener whose count
    // starts at 0.
    MessageBus::Instance()->Initialize();
    listener = SceneObject::Make("Listener").Add<Listener>();
    MessageBus::Subscribe(MessageBusType::RemoteConfigFetched, listener.Get(), &Listener::Hear);
    Manager().InitDefaultData();
    Manager().InitializeFirebase();
  }
  // The next run of the same build, or of another.
  void Restart(const char* lastBuild = "21") {
    // The build number in the settings is 21. The same number here lets the next start use the
    // stored document, and any other makes it look like an update.
    preferences().SetText(GameConst::LAST_GAME_VERSION, lastBuild);
    app.restart();
  }
  static FireBaseConfigManager& Manager() { return *FireBaseConfigManager::Instance(); }
  static GameConfigFirebase& Record() { return *ConfigManager::Instance()->configsFrb; }
  int Errors() const {
    int errors = 0;
    for (const LogLine& line : app.log()) errors += line.level == LogLevel::Error;
    return errors;
  }

  struct Listener : Component {
    int heard = 0;
    void Hear(Message&) { ++heard; }
  };
  Ref<Listener> listener;
};

// Values come as texts, even numbers and objects. The null and the padded list are deliberate:
// null leaves the default of 3 in place, and the spaces around [7] don't matter. TutorialFlow is
// cut short and must fail alone.
constexpr const char* kSent = R"({
    "maxContinuePerGame": "12", "useOfferWall": "false", "coinPerTile": "0.5",
    "globalConfig": "{\"timeoutLogin\": 5, \"waittingShowAds\": null}", "coins_exchange_prices": " [7] ",
    "TutorialFlow": "{\"phases\": }"})";

TEST_F(RemoteConfig, SetsWhatTheSourceSendsAndKeepsItForTheNextStart) {
  remoteSource().play.text = kSent;
  Begin();
  EXPECT_EQ(Record().maxContinuePerGame, 6);
  app.run(1);
  // Run after the fetch, after an offline restart and again once that start has ended, so the
  // values must survive being stored and read back.
  const auto check = [] {
    EXPECT_EQ(Record().maxContinuePerGame, 12);
    EXPECT_FALSE(Record().useOfferWall);
    EXPECT_EQ(Record().coinPerTile, 0.5f);
    EXPECT_EQ(Record().globalConfig.timeoutLogin, 5);
    EXPECT_EQ(Record().globalConfig.waittingShowAds, 3);
    EXPECT_EQ(Record().globalConfig.limit_time_show_ad_tutorial, 30);
    EXPECT_EQ(Record().coins_exchange_prices, std::vector{7});
    EXPECT_FALSE(Record().TutorialFlow);
    EXPECT_TRUE(Record().enableStarCrownBar);           // from the game's own document
    // One test from the shipped document plus AB_KVB2, the added one. If the addition were stored
    // as well, the count could grow with each start.
    EXPECT_EQ(Record().GetListAllAbtest()->size(), 2);  // with the game's own, in every start
  };
  check();
  EXPECT_EQ(Errors(), 1);
  EXPECT_EQ(app.logged("value of TutorialFlow is not a valid json"), 1);
  EXPECT_EQ(listener->heard, 1);

  Restart();
  // Offline, the values can only come from the store. They are there right after Begin(), and the
  // message is still sent at the end.
  SetReachability(Reachability::None);
  Begin();
  check();
  app.run(1);
  check();
  EXPECT_EQ(listener->heard, 1);

  Restart("20");  // the last start was an older build's: this one has its own document again
  SetReachability(Reachability::None);
  Begin();
  EXPECT_EQ(Record().maxContinuePerGame, 6);
  // The log spans the restarts, so 1 means that the later starts reported no error of their own.
  EXPECT_EQ(Errors(), 1);  // still that of the first start
}

TEST_F(RemoteConfig, LeavesTheGamePlayableWhateverComes) {
  // Whatever arrives, the start must end and announce itself once. An answer with an empty test
  // list is refused as a whole, so its valid "9" doesn't get through. In the last case the texts
  // can't be read as their types, and the record keeps 6 and 30.
  const struct {
    RemoteSource::Play play;
    double ends;  // seconds
  } cases[] = {{{.fails = true}, 1},
               {{.seconds = 20, .text = "{}"}, 21},
               {{.text = "{}"}, 1},
               {{.text = "<html>"}, 1},
               {{.text = "[1, 2]"}, 1},
               {{.text = R"({"listAllAbtest_2019Jan2": "[]", "maxContinuePerGame": "9"})"}, 1},
               {{.text = R"({"maxContinuePerGame": "lots", "globalConfig": "no"})"}, 1}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.play.text.value_or("none"));
    // The app and its preferences are shared by the cases, so a bad answer that got stored would
    // show up in a later one.
    app.restart();
    remoteSource().play = c.play;
    Begin();
    app.run(c.ends);
    EXPECT_TRUE(Manager().fetchCompleteOK);
    EXPECT_EQ(listener->heard, 1);
    EXPECT_EQ(Record().maxContinuePerGame, 6);
    EXPECT_EQ(Record().globalConfig.timeoutLogin, 30);
  }
}

TEST_F(RemoteConfig, JoinsAFetchThatIsUnderWay) {
  remoteSource().play.seconds = 3;
  Begin();
  app.run(1);
  // The second call comes one second into a fetch of three. It joins that fetch, so the message is
  // heard once and not twice.
  Manager().InitializeFirebase();
  EXPECT_FALSE(Manager().fetchCompleteOK);
  app.run(3);
  EXPECT_TRUE(Manager().fetchCompleteOK);
  EXPECT_EQ(listener->heard, 1);
}

TEST_F(RemoteConfig, DropsWhatComesAfterItsEnd) {
  remoteSource().play.text = kSent;
  Begin();
  // Taken after Begin(), so that whatever the start itself stores isn't mistaken for the late
  // answer.
  const std::string before = preferences().GetText("CONFIG_FIREBASE_LOCAL");
  // Destroys the manager as the fetch completes. The values that came must then reach neither the
  // record nor the store.
  RemoteConfigManager::Instance()->OnFetchComplete([](bool) { Destroy(Manager().object()); });
  app.run(1);
  EXPECT_EQ(Record().maxContinuePerGame, 6);
  EXPECT_EQ(preferences().GetText("CONFIG_FIREBASE_LOCAL"), before);
}

TEST_F(RemoteConfig, TakesTheGamesOwnDocumentForAStoredOneThatIsDamaged) {
  preferences().SetText("CONFIG_FIREBASE_LOCAL", R"({"maxContinuePerGame": 12)");
  // Names the current build, without which the stored text would be passed over and its damage
  // never met.
  Restart();
  Begin();
  EXPECT_EQ(Errors(), 1);
  EXPECT_EQ(Record().maxContinuePerGame, 6);
  EXPECT_TRUE(Record().enableStarCrownBar);
}

TEST_F(RemoteConfig, PutsThePlayerIntoASegmentOnce) {
  remoteSource().play.text = R"({"isActiveCpro": "true"})";
  Begin();
  app.run(1);
  EXPECT_TRUE(Manager().isActiveCPro);
  EXPECT_EQ(preferences().GetInt("CP_SEGMENT_USER"), 1);
  preferences().SetInt("IS_NEW_USER", 1);
  Restart();
  Begin();
  app.run(1);
  // The second run finds the segment already stored: the flag stays off and the stored 1 isn't
  // touched.
  EXPECT_FALSE(Manager().isActiveCPro);
  EXPECT_EQ(preferences().GetInt("CP_SEGMENT_USER"), 1);
}

TEST_F(RemoteConfig, StaysAsADeveloperLeftIt) {
  Begin();
  app.run(1);
  Record().maxContinuePerGame = 2;
  Manager().GM_SaveCurrentConfig();
  preferences().SetInt("Manual_set_config_ab_test", 1);
  // Another build number would normally bring back the shipped document. With the manual
  // preference set, the saved 2 stays, and no message is sent.
  Restart("3");
  Begin();
  app.run(1);
  EXPECT_EQ(Record().maxContinuePerGame, 2);
  // Fields that were absent must still be absent after being saved and read, not turned into empty
  // values.
  EXPECT_FALSE(Record().songlist_ota_url || Record().revive_package || Record().KvbConfig);
  EXPECT_EQ(listener->heard, 0);
}

TEST_F(RemoteConfig, WarmsUpTheBundlesThatComeNext) {
  std::string asked;
  BundleWork& bundles = AskedByFireBaseConfigManager();
  bundles.load.Anew() = [&](const std::string& bundle) { asked += bundle + " "; };
  bundles.setManifestTimeOut.Anew() = [&](float seconds) { asked += ToText(seconds) + " "; };
  Manager().PreloadResources2();
  app.run(1);
  // The request waits for a scene to be loaded: a second of running alone asks for nothing.
  // Afterwards the manifest timeout is set before the bundle is asked for.
  EXPECT_EQ(asked, "");
  Ship("scenes/Next.xml", "<Scene/>");
  LoadScene("Next");
  app.run(1);
  EXPECT_EQ(asked, "5 themes/default ");
}

TEST_F(RemoteConfig, SwitchesFeatures) {
  using Norq::GameConfig::SongPackRewardConfig;
  const Norq::Gdk::FeatureFlag::Feature<SongPackRewardConfig> flag("feature_song_pack_reward");
  Begin();
  EXPECT_FALSE(flag.IsEnabled());  // asked before the answer
  app.run(1);
  EXPECT_FALSE(flag.IsEnabled());  // the game's own source has it off
  // The shipped remoteconfig.json knows the key, so the flag is off by its value there and not
  // because it was missing.
  EXPECT_EQ(app.logged("is not found in remote config"), 0);

  app.restart();
  remoteSource().play.text = R"({"feature_song_pack_reward": {"is_enabled": true, "config": {}}})";
  Begin();
  app.run(1);
  EXPECT_TRUE(flag.IsEnabled());
}

TEST_F(RemoteConfig, AddsTheGamesOwnTestsInFocus) {
  Begin();
  app.run(1);
  const AbTestList& tests = *Record().GetListAllAbtest();
  ASSERT_EQ(tests.size(), 2u);
  // The shipped focus list has AB_KVB with 0, but a name already in the list keeps its own entry.
  EXPECT_EQ(tests[0]->focusOp, 1);  // of that name the remote list has one already
  EXPECT_EQ(tests[1]->abName, "AB_KVB2");
  // The addition is made in memory only; the stored text doesn't contain it.
  EXPECT_EQ(preferences().GetText("CONFIG_FIREBASE_LOCAL").find("AB_KVB2"), std::string::npos);
}

TEST_F(RemoteConfig, KeepsSecretsOutOfTheLog) {
  // The secrets sit in awkward places: one holds an escaped quote, and one is in a text without
  // its closing brace, so hiding it can't depend on the JSON being valid.
  remoteSource().play.text = R"({"CLEVERTAP_TOKEN": "hush-2", "newBattleUrl": "plain-2",
      "globalConfig": "{\"passwordGM\": \"hush-3\\\"x\"}", "defaultConfig": "{\"access_key_ranking\": \"hush-4\""})";
  Begin();
  app.run(1);
  EXPECT_EQ(Record().globalConfig.passwordGM, "hush-3\"x");
  EXPECT_EQ(Record().ironSourceAppKey, "hush-1");
  Manager().GM_SaveCurrentConfig();
  // The plain values prove that the configuration is logged at all; otherwise finding no "hush-"
  // would mean nothing.
  EXPECT_EQ(app.logged("plain-1"), 1);
  EXPECT_EQ(app.logged("plain-2"), 1);
  EXPECT_EQ(app.logged("hush-"), 0);
}

}  // namespace
