/*
 * Follows the enciphered game configuration from the files shipped with the build, through the
 * saved copy, to a download when the versions file announces a newer one. Each test ships its
 * files first and then calls Start, because the app reads them from there. The versions are loaded
 * before the configuration, since they decide whether a copy or a download is due. HttpPeer plays
 * the server and records what was asked of it, and app.run lets the answers arrive.
 */
#include "base/files/file_utilities.h"
#include "config/config_manager.h"
#include "config/files/config_url_helper.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "services/device.h"
#include "shipped.h"

namespace {

using ConfigFiles = Shipped;

// Asked for anew at each check, so that a test sees the model the manager holds now and not one
// kept from before a load.
std::shared_ptr<GameConfigModel> Configs() {
  return ConfigManager::Instance()->configs;
}
// Counts over the whole log of the app, so a test that wants the errors of one load needs a fresh
// Start before it.
int Errors(const TestApp& app) {
  int errors = 0;
  for (const LogLine& line : app.log()) errors += line.level == LogLevel::Error;
  return errors;
}

TEST_F(ConfigFiles, KeepDefaultsForWhatTheyLeaveOut) {
  ShipEnciphered("34658328956", R"({"SCORE_GREAT": 4, "SCORE_PERFECT": 9, "unknown": 1,
                                    "coins_exchange_values": [], "tapStreamSDKSecret": "hush-hush"})");
  ShipEnciphered("54320958", R"({"localization": 3})");
  TestApp& app = Start(R"("cdnHost": "https://cdn/")");
  GameSettingInitial::Instance()->LoadLocalGameVersions();

  EXPECT_EQ(Configs()->SCORE_GREAT, 4);
  // The file says 9, yet 5 stays: this value is not taken from the file, and giving it is no
  // error.
  EXPECT_EQ(Configs()->SCORE_PERFECT, 5);
  // An empty list that is present replaces the default, unlike listABSmooth, which is left out and
  // keeps its four numbers.
  EXPECT_TRUE(Configs()->coins_exchange_values.empty());
  EXPECT_EQ(Configs()->listABSmooth, (std::vector{82, 6, 6, 6}));
  ASSERT_EQ(Configs()->localizeConfig.size(), 14u);
  EXPECT_EQ(Configs()->localizeConfig[9], "Chinese (Simplified)#https://cdn/icon/china.png");
  EXPECT_EQ(ConfigManager::Instance()->versionsData->localization, 3);
  EXPECT_EQ(ConfigManager::Instance()->versionsData->config, 1);
  // The value came in as a secret of the configuration, so from then on even an unrelated log line
  // must not show it.
  LogInfo("it is hush-hush");
  EXPECT_EQ(app.logged("hush-hush"), 0);
  EXPECT_TRUE(app.problems().empty());
}

TEST_F(ConfigFiles, DamagedOnesAreOneErrorAndLeaveTheDefaults) {
  const std::string good = Encryption::Encrypt(R"({"SCORE_GREAT": 4})", kPassPhrase);
  // A readable versions file, so that the one error counted below belongs to the damaged
  // configuration.
  ShipEnciphered("54320958", "{}");
  // In turn: first character missing, first character replaced, unclosed JSON in plain text, the
  // same enciphered, and an empty file.
  for (const std::string& text : {good.substr(1), "x" + good.substr(1), std::string("{\"SCORE_GREAT\": 4"),
                                  Encryption::Encrypt("{\"SCORE_GREAT\": 4", kPassPhrase), std::string()}) {
    Ship("34658328956.txt", text);
    const TestApp& app = Start();
    GameSettingInitial::Instance()->LoadLocalGameVersions();
    EXPECT_EQ(Configs()->SCORE_GREAT, 3) << text;
    EXPECT_EQ(Errors(app), 1) << text;
  }
}

TEST_F(ConfigFiles, AreCopiedWhenTheBuildHasNewerOnes) {
  ShipEnciphered("34658328956", R"({"SCORE_GREAT": 4})");
  ShipEnciphered("54320958", R"({"config": 2})");
  Start();
  const Ref<GameSettingInitial> settings = GameSettingInitial::Instance();
  // The shipped version 2 is above what a first start has stored, so the built-in file is copied
  // and 2 is remembered.
  settings->LoadLocalFirst();
  EXPECT_EQ(preferences().GetInt("PREF_CONFIG_GAME_MODEL"), 2);
  settings->LoadGameConfigDataFromLocal();
  EXPECT_EQ(Configs()->SCORE_GREAT, 4);

  // 7 differs from the shipped 4, so the last check can tell the saved copy from a fresh copy of
  // the built-in file.
  Configs()->SCORE_GREAT = 7;
  settings->SaveGameConfigData();
  settings->LoadLocalFirst();  // the copy is as new as the built-in file
  settings->LoadGameConfigDataFromLocal();
  EXPECT_EQ(Configs()->SCORE_GREAT, 7);
}

TEST_F(ConfigFiles, AreFetchedAnewWhenTheirVersionIsNewer) {
  HttpPeer peer;
  // The "setting:" values point to the settings given to Start, which is how the requests reach
  // the peer.
  Ship("buildsetting.json",
       R"({"configUrl": "setting:configUrl", "gameVersionUrl": "setting:gameVersionUrl"})");
  ShipEnciphered("34658328956", "{}");
  ShipEnciphered("54320958", "{}");
  TestApp& app = Start(R"("configUrl": ")" + peer.Url("/config") + R"(", "gameVersionUrl": ")" +
                       peer.Url("/versions") + "\"");
  const Ref<GameSettingInitial> settings = GameSettingInitial::Instance();
  settings->LoadLocalGameVersions();
  settings->LoadLocalFirst();
  int ended = 0;
  std::string answers;
  const auto refresh = [&] {
    settings->RefreshGameConfigData([&](bool isNew) { answers += isNew ? "new " : "old "; },
                                    [&](const std::string& error) { answers += error; });
    app.run(1);
  };
  refresh();  // of the same version: nothing is asked
  EXPECT_TRUE(peer.asked().empty());

  peer.Answers("/versions", {.body = R"({"config": 2})"});
  settings->RefreshGameVersionsData([&] { ++ended; }, {});
  app.run(1);
  EXPECT_EQ(ended, 2);  // on a first start it is told before the end too
  refresh();
  // One request for the versions and four tries for the configuration.
  EXPECT_EQ(peer.asked().size(), 5u);  // four times without an answer
  // The closing brace is missing, so the whole answer is refused and 3 stays; the secret in the
  // refused text must not reach the log either.
  peer.Answers("/config", {.body = R"({"SCORE_GREAT": 4, "tapStreamSDKSecret": "hush-hush")"});
  refresh();
  EXPECT_EQ(Configs()->SCORE_GREAT, 3);
  peer.Answers("/config", {.body = R"({"SCORE_GREAT": 4, "tapStreamSDKSecret": "hush-hush"})"});
  refresh();
  EXPECT_EQ(Configs()->SCORE_GREAT, 4);
  EXPECT_EQ(preferences().GetInt("PREF_CONFIG_GAME_MODEL"), 2);
  // "new" means that the configuration is up to date, so the first refresh, which asked for
  // nothing, says it too. The two "old" are the unanswered and the damaged download.
  EXPECT_EQ(answers, "new old old new ");
  EXPECT_EQ(app.logged("hush-hush"), 0);

  std::string asked;
  GameSettingInitial::ShowPrompt() = [&](const auto& prompt) { asked = prompt.title, prompt.onNo(); };
  device().freeMegabytes = [] { return 0; };
  // Back below the announced 2, so that a download is due again and the lack of space matters.
  preferences().SetInt("PREF_CONFIG_GAME_MODEL", 1);
  refresh();
  EXPECT_EQ(asked, "NOTICE");
  SetReachability(Reachability::None);
  answers.clear();
  refresh();
  // Without a network only the error callback is called; an answer from the other one would show
  // up in this text.
  EXPECT_EQ(answers, "Fail to load configuration file");
}

TEST_F(ConfigFiles, MayLieWhereAServiceSays) {
  HttpPeer peer;
  Ship("GameInfo.json", R"({"_bundleId": "a game"})");
  TestApp& app = Start(R"("VERSION": "1.0.3", "configUrlService": ")" + peer.Url("/api") + "\"");
  ConfigUrlHelper& helper = *ConfigUrlHelper::Instance();
  std::string heard;
  helper.OnRequestConfigCompleted.Add(
      [&](bool success, const ConfigUrl& config) { heard += success ? config.url : "failed "; });
  helper.RequestConfig();
  app.run(1);
  peer.Answers("/api/configUrl", {.body = R"({"url": "there ", "meta": "here"})"});
  helper.RequestConfig();
  // The request is pending until the app runs, and whoever needs the address has to wait that
  // long.
  EXPECT_TRUE(helper.ShouldWaitRequest());
  app.run(1);
  EXPECT_FALSE(helper.ShouldWaitRequest());
  helper.RequestConfig();
  app.run(1);
  // Three requests were made but the peer saw two: after a success the known address is given
  // again without asking. The failure was not kept.
  EXPECT_EQ(heard, "failed there there ");
  EXPECT_EQ(peer.asked().size(), 2u);
  EXPECT_EQ(peer.asked()[0].path, "/api/configUrl?package=a%20game&platform=android&version=1.0.3");
  app.restart();
  ConfigUrlHelper::Instance()->Init();
  // Nothing has run since Init, so this comes from what was stored before the restart.
  EXPECT_EQ(ConfigUrlHelper::Instance()->Current().meta, "here");
}

TEST(LinkConfig, FindsTheAddressForACountry) {
  LinkConfig links("all");
  links.listData.push_back({"vietnam", "vn"});
  EXPECT_EQ(links.GetDataWithCoutryCode("vn")->url, "vietnam");
  // Codes are compared with case, so "VN" misses "vn" and gets the general address. With no
  // general address the result is null.
  EXPECT_EQ(links.GetDataWithCoutryCode("VN")->url, "all");
  EXPECT_EQ(LinkConfig().GetDataWithCoutryCode("vn"), nullptr);
}

}  // namespace
