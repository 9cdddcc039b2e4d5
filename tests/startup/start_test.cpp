// From the program's start to the first screen.

#include "base/files/file_utilities.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data.h"
#include "config/files/game_config_model.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/draw/screen.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "navigation/messages/message_invite_friends.h"
#include "playerdata/player_data_service.h"
#include "rewards/level/config_user_level.h"
#include "services/device.h"
#include "services/remote_source.h"
#include "session/global_service.h"
#include "startup/started_game.h"

using testing::ElementsAreArray;

namespace {

// With "FN_" the list runs "FN After Splash Screen", FN_loading_step1 to 12, "FN Loading Start",
// steps 13 to 15 and the closing step, 18 names in all. The phrases take "FN " with a space where
// the step names take the underscore.
std::vector<std::string> ExpectedFunnel(const std::string& prefix) {
  const std::string words = prefix.empty() ? "" : "FN ";
  std::vector<std::string> names = {words + "After Splash Screen"};
  for (int step = 1; step <= 15; ++step) {
    names.push_back(prefix + "loading_step" + std::to_string(step));
    if (step == 12) names.push_back(words + "Loading Start");
  }
  names.push_back(prefix + "loading_step_enterGame");
  return names;
}

}  // namespace

// Three starts share one player's data: a first one, one after leaving in mid-song, and one with
// the tutorial done. The first reports its steps with the FN prefix, the second without it.
TEST(Start, LeadsIntoTheFirstSongUntilItIsDoneAndThenHome) {
  StartedGame game;
  SetReachability(Reachability::None);
  ASSERT_TRUE(game.app.runUntil(game.CanBegin, 15));
  EXPECT_FALSE(SplashSceneUGUI::me());
  EXPECT_THAT(game.Funnel(), ElementsAreArray(ExpectedFunnel("FN_")));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->songName, "Ode to Joy");
  game.app.run(2);  // the menu doesn't come over the field
  EXPECT_TRUE(game.CanBegin());
  EXPECT_FALSE(game.IsShown("MainMenu_OP3"));
  for (const LogLine& line : game.app.log()) EXPECT_FALSE(line.exception) << line.text;

  game.app.restart();  // in mid-song
  SetReachability(Reachability::None);
  ASSERT_TRUE(game.app.runUntil(game.CanBegin, 15));
  EXPECT_FALSE(PlayerDataService::Instance()->isTutorialDone());
  EXPECT_THAT(game.Funnel(), ElementsAreArray(ExpectedFunnel("")));
  EXPECT_EQ(localSink().last("loading_step1").params[0], (Orvane::Utils::Param{"session_id", 2}));
  PlayerDataService::Instance()->SetIsTutorialDone(true);

  game.app.restart();
  SetReachability(Reachability::None);
  const double begun = Time().RealTime();
  ASSERT_TRUE(game.Shows("MergeSceneUI_3"));
  EXPECT_LT(Time().RealTime() - begun, 4);
  const std::string& install = Profile().appsflyer_id;
  EXPECT_FALSE(install.empty());
  EXPECT_EQ(localSink().userProperty("appsflyerid"), install);
  game.app.run(1);
  EXPECT_FALSE(SplashSceneUGUI::me());
}

// Each step fails once, and once never answers. Retry leads on, until the next fault.
TEST(Start, SaysThatAStepFailedAndOffersRetry) {
  StartedGame game;
  const std::vector<StartupStep> sound = StartupSteps();
  const auto fail = [](GameInitializer&) -> Routine {
    co_await NextFrame();
    throw std::runtime_error("broken");
  };
  const auto neverAnswer = [](GameInitializer&) -> Routine {
    const auto never = [] { return false; };
    co_await Until(never);
  };
  size_t first = 0;
  while (sound[first].event != "FN_loading_step3") ++first;
  // Goes from step3 up to and including step12, because the condition looks at the step before.
  // The index place - 1 holds as long as step3 isn't the first entry.
  for (size_t place = first; sound[place - 1].event != "FN_loading_step12"; ++place) {
    for (const auto& fault : {std::function<Routine(GameInitializer&)>(fail),
                              std::function<Routine(GameInitializer&)>(neverAnswer)}) {
      // The list is restored first, so that one step at a time is broken and the retry below gets
      // past the step that failed before.
      StartupSteps() = sound;
      StartupSteps()[place].work = fault;
      if (game.OffersRetry()) game.app.tap(*SplashSceneUGUI::me()->retryButton);
      // A step that never answers brings up the retry button only after a time limit, hence the
      // long 40 seconds.
      ASSERT_TRUE(game.app.runUntil(game.OffersRetry, 40)) << sound[place].event;
      EXPECT_TRUE(SplashSceneUGUI::me()->lbMessage->object().IsActiveInHierarchy());
      EXPECT_EQ(localSink().last("FN_open_game_error").params[1].value,
                Orvane::Utils::ParamValue(sound[place].event));
    }
  }
  StartupSteps() = sound;
  game.app.tap(*SplashSceneUGUI::me()->retryButton);
  EXPECT_TRUE(game.Shows("GamePlay"));
  EXPECT_EQ(localSink().records({.name = "FN New User"}).size(), 1u);
}

TEST(Start, AppliesTheExperimentWithSongTablesOnce) {
  StartedGame game;
  // The shares are 0 for the first group and 101 for the second, so the outcome doesn't depend on
  // chance: the second address is taken and the file name ends in _b, like the second event name.
  remoteSource().play.text = R"({"listAllAbtest_2019Jan2": [{"dataVersion": 2, "data": [{
    "abName": "AB_TEST_SONGDATA", "state": "RUN", "percentUserAb": 101, "percentOps": [0, 101],
    "eventName": ["a", "b"],
    "dataJsonStr": "[{\"songDataUrl\": \"first\"}, {\"songDataUrl\": \"second\"}]"}]}]})";
  const auto sound = StartupSteps();
  // Breaks the last step so that the start halts after the experiment was applied. The retry then
  // runs with the settings already changed and must leave the file name as it is.
  StartupSteps().back().work = [](GameInitializer&) -> Routine {
    co_await NextFrame();
    throw std::runtime_error("broken");
  };
  ASSERT_TRUE(game.app.runUntil(game.OffersRetry));
  const auto& config = ConfigManager::Instance()->configs;
  EXPECT_EQ(config->ConfigSongData_Link, "second");
  EXPECT_EQ(config->FILE_LOCAL_CONFIG_SONGDATA, "SongData_b");
  StartupSteps() = sound;
  game.app.tap(*SplashSceneUGUI::me()->retryButton);
  ASSERT_TRUE(game.Shows("GamePlay"));
  EXPECT_EQ(config->FILE_LOCAL_CONFIG_SONGDATA, "SongData_b");
}

TEST(Start, TakesTheContentServicesModeFromTheNewestSettings) {
  // Set before the game is built and removed after the inner block has destroyed it, so that no
  // later test starts with this address.
  setenv("BRASSWICK_contentUrl", "http://127.0.0.1/v4", 1);
  {
    StartedGame game;
    remoteSource().play.text = R"({"KvbConfig": {"enable": true}})";
    EXPECT_TRUE(game.Shows("GamePlay"));
    EXPECT_TRUE(QRDHelper::Instance()->UseKVB);
  }
  unsetenv("BRASSWICK_contentUrl");
}

TEST(Start, SaysWhyTheSettingsItNeedsDidntCome) {
  for (const Reachability network : {Reachability::LocalNetwork, Reachability::None}) {
    StartedGame game;
    SetReachability(network);
    Norq::GameConfig::GameConfigManager::Shared().GameInfo->ForceRemoteConfig = true;
    remoteSource().play.fails = true;
    ASSERT_TRUE(game.app.runUntil(game.OffersRetry, 40));
    // The message follows the network state: the same failed request is put down to the connection
    // only where there is none.
    EXPECT_EQ(SplashSceneUGUI::me()->lbMessage->Text(), network == Reachability::None
                                                            ? GameInitializer::kNoConnection
                                                            : GameInitializer::kFailedToLoad);
    SetReachability(Reachability::LocalNetwork);
    remoteSource().play.fails = false;
    game.app.tap(*SplashSceneUGUI::me()->retryButton);
    EXPECT_TRUE(game.Shows("GamePlay"));
  }
}

// With the songs kept alone, and with all.
TEST(Start, WorksAfterOneThatWasKilled) {
  for (const char* const step : {"FN_loading_step8", "FN_loading_step15"}) {
    StartedGame game;
    bool isThere = false;
    // The step list holds the lambda while its routine is suspended, which the captured reference
    // to isThere needs. The routine signals its arrival and then hangs, so that the kill falls
    // inside this step.
    std::ranges::find(StartupSteps(), step, &StartupStep::event)->work = [&](GameInitializer&) -> Routine {
      isThere = true;
      const auto never = [] { return false; };
      co_await Until(never);
    };
    ASSERT_TRUE(game.app.runUntil([&] { return isThere; })) << step;
    game.app.kill();
    EXPECT_TRUE(game.Shows("GamePlay")) << step;
  }
}

// With one it begins at once, from several the player chooses.
TEST(Start, BeginsWithWhatTutorialSongsThereAre) {
  for (const auto& [songs, screen] : {std::pair(0, "MergeSceneUI_3"), {1, "GamePlay"}, {2, "OnBoarding"}}) {
    StartedGame game;
    // Goes in just before the last step, when the song table is loaded and the choice of the first
    // screen is still to come.
    StartupSteps().insert(StartupSteps().end() - 1, {"", [songs = songs](GameInitializer&) -> Routine {
                                                       ConfigManager& config = *ConfigManager::Instance();
                                                       const auto all = config.configSongData()->records;
                                                       config.configTutorialSongData->records.assign(
                                                           all.begin(), all.begin() + songs);
                                                       co_return;
                                                     }});
    EXPECT_TRUE(game.Shows(screen)) << songs;
  }
}

TEST(Start, MendsADamagedTableOfLevels) {
  StartedGame game;
  ASSERT_TRUE(game.Shows("GamePlay"));
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // An empty file, and one with a heading but no valid row. After either, the table must again
  // hold more than 50 levels.
  for (const char* damage : {"", "level\nnonsense"}) {
    FileUtilities::SaveFile(damage, "Cantrel_level_2018_Mar1");
    game.app.restart();
    ASSERT_TRUE(game.Shows("MergeSceneUI_3"));
    EXPECT_GT(ConfigManager::Instance()->configUserLevel->GetMaxLevelInConfig(), 50);
  }
}

// Measures the game time between step1 and step2. An answer after 1 second is waited for, one
// after 100 seconds is given up at 5, and without a network there is no wait at all.
TEST(Start, WaitsForTheRemoteConfigurationButNotLong) {
  struct Case {
    double answersAfter, waits;
    bool isOnline;
  };
  for (const Case& c : {Case{1, 1, true}, Case{100, 5, true}, Case{100, 0, false}}) {
    StartedGame game;
    remoteSource().play.seconds = c.answersAfter;
    if (!c.isOnline) SetReachability(Reachability::None);
    const auto isAt = [&game](const char* step) {
      return game.app.runUntil([step] { return !localSink().records({.name = step}).empty(); });
    };
    ASSERT_TRUE(isAt("FN_loading_step1"));
    const double begun = Time().GameTime();
    ASSERT_TRUE(isAt("FN_loading_step2"));
    EXPECT_NEAR(Time().GameTime() - begun, c.waits, 0.1);
  }
}

TEST(Start, AnOldBuildEndsAtTheUpdate) {
  StartedGame game;
  remoteSource().play.text =
      R"({"versionCodeForceUpdate": "1000000", "linkUpdateGame": "https://game.example/new"})";
  std::vector<std::string> opened;
  device().openAddress = [&opened](const std::string& address) {
    opened.push_back(address);
    return true;
  };
  ASSERT_TRUE(game.Shows("MessageInviteFriends"));
  game.app.run(40);
  EXPECT_TRUE(localSink().records({.name = "FN_loading_step15"}).empty());
  EXPECT_FALSE(game.OffersRetry());
  auto* const box =
      dynamic_cast<MessageInviteFriends*>(SSSceneManager::Instance()->GetController("MessageInviteFriends"));
  // Closing the box asks for the address to be opened. Of these three the web address alone
  // reaches the device, so the list ends with one entry.
  for (const char* address : {"https://game.example/new", "file:///etc/passwd", "xterm -e ls"}) {
    ConfigManager::Instance()->configsFrb->linkUpdateGame = address;
    box->Close();
  }
  EXPECT_THAT(opened, testing::ElementsAre("https://game.example/new"));
}

// A player's starts in their order.
TEST(Start, CountsSessionsAndDays) {
  struct Day {
    double minutes;  // since the start before
    bool isNewSession, hasReturned;
    int sessions;
  };
  StartedGame game;
  UtcTime now = UtcTime::Of(2026, 1, 15, 12);
  // Every start adds to the session count, but a start 5 minutes after the last one isn't reported
  // as new, while one after 31 minutes is. RR1 comes with the first start a day later and not with
  // the one on the day after that.
  for (const Day& day : {Day{0, true, false, 1}, Day{5, false, false, 2}, Day{31, true, false, 3},
                         Day{24 * 60, true, true, 4}, Day{24 * 60, true, false, 5}}) {
    now = now.AddSeconds(day.minutes * 60);
    if (day.minutes > 0) game.app.restart();
    game.app.setDate(now);
    ASSERT_TRUE(game.app.runUntil([] { return GameInitializer::accessGame(); }));
    EXPECT_EQ(!localSink().records({.name = "game started"}).empty(), day.isNewSession) << day.minutes;
    EXPECT_EQ(!localSink().records({.name = "RR1"}).empty(), day.hasReturned) << day.minutes;
    EXPECT_EQ(preferences().GetInt("GAME_OPEN_SESSION_COUNT"), day.sessions);
  }
  preferences().Delete("GAME_OPEN_SESSION_COUNT");  // as of an install from before it was counted
  game.app.restart();
  ASSERT_TRUE(game.app.runUntil([] { return GameInitializer::accessGame(); }));
  // Not 1, as for a new player, and not 6, as the kept count would have given.
  EXPECT_EQ(preferences().GetInt("GAME_OPEN_SESSION_COUNT"), 5);
}

TEST(Start, SpeaksTheDevicesLanguageOnceAndThenThePlayers) {
  // An unknown language falls back to English. The player's own choice outlasts a restart although
  // the device still reports its language.
  for (const auto& [spoken, language] : {std::pair("Vietnamese", "Vietnamese"), {"Klingon", "English"}}) {
    StartedGame game;
    device().language = spoken;
    ASSERT_TRUE(game.Shows("GamePlay"));
    EXPECT_EQ(Localization::language(), language);
    Localization::SetLanguage("Japanese");
    game.app.restart();
    device().language = spoken;
    ASSERT_TRUE(game.Shows("GamePlay"));
    EXPECT_EQ(Localization::language(), "Japanese");
  }
}

TEST(Start, GoesOnAfterTheWindowWasHidden) {
  StartedGame game;
  ASSERT_TRUE(game.app.runUntil([] { return !localSink().records({.name = "FN_loading_step7"}).empty(); }));
  SetPaused(true);
  // A hidden window lets 100 seconds pass at once. The report names step7, the last one waited for
  // above, yet the start goes on afterwards.
  game.app.hitch(100);
  SetPaused(false);
  EXPECT_EQ(localSink().last("loading_stuck").params[0].value, Orvane::Utils::ParamValue("FN_loading_step7"));
  EXPECT_TRUE(game.Shows("GamePlay"));
}

TEST(Start, AsksForRoomOnTheDevice) {
  StartedGame game;
  int free = 25;
  device().freeMegabytes = [&free] { return free; };
  const auto tap = [&game](const char* text) {
    // Taps the first visible label with exactly this text and lets a second pass for the screen to
    // react. False means that there is none, which is how the missing SKIP is checked.
    for (Label* label : FindAllOfType<Label>()) {
      if (label->Text() != text || !label->object().IsActiveInHierarchy()) continue;
      game.app.tap(label->object());
      game.app.run(1);
      return true;
    }
    return false;
  };
  const auto says = [](const std::string& part) {
    const auto labels = FindAllOfType<Label>();
    return std::any_of(labels.begin(), labels.end(),
                       [&](Label* label) { return label->Text().find(part) != std::string::npos; });
  };
  ASSERT_TRUE(game.app.runUntil([&] { return says("Free space: 25 MB"); }));
  game.app.run(1);
  // The limit lies between these values: at 19 MB there is no SKIP, at 20 MB there is. Even then
  // the start stays at data step 0 until it is tapped.
  free = 19;
  ASSERT_TRUE(tap("CHECK AGAIN"));
  EXPECT_TRUE(says("Free space: 19 MB"));
  EXPECT_FALSE(tap("SKIP"));
  free = 20;
  ASSERT_TRUE(tap("CHECK AGAIN"));
  EXPECT_TRUE(GameInitializer::dataStep() == 0);
  ASSERT_TRUE(tap("SKIP"));
  EXPECT_TRUE(game.Shows("GamePlay"));
}

TEST(Start, DrawsNoMorePixelsThanAPhoneNeeds) {
  // Wider screens are brought down to 640 across. For 720 by 1600 the height becomes 1600 * 640 /
  // 720, which is 1422 without its fraction; a screen already 640 wide stays as it is.
  for (const auto& [screen, drawn] : {std::pair(Vec2{1080, 1920}, Vec2{640, 1136}),
                                      {Vec2{720, 1600}, Vec2{640, 1422}},
                                      {Vec2{640, 1000}, Vec2{640, 1000}}}) {
    StartedGame game({.screen = screen});
    ASSERT_TRUE(game.app.runUntil([] { return GameInitializer::dataStep() > 0; }));
    EXPECT_EQ(ScreenSize(), drawn);
  }
}

TEST(Start, CountsUpTo100) {
  StartedGame game;
  ASSERT_TRUE(game.app.runUntil([] { return SplashSceneUGUI::me() && GameInitializer::dataStep() > 0; }));
  // Halves go to the even neighbour: 12.5 is shown as 12 and 37.5 as 38. The shares are exact in
  // binary, so no rounding error decides.
  for (const auto& [share, shown] : {std::pair(0.125f, 12), {0.375f, 38}, {0.5f, 50}}) {
    SplashSceneUGUI::me()->UpdateLoadingPercent(share);
    EXPECT_EQ(SplashSceneUGUI::me()->currentPercent, shown);
  }
  int last = 0;
  game.app.runUntil([&last] {
    // The condition doubles as a check in every frame. It stops before touching the splash once
    // that is gone, and the percentage may stand still but not fall.
    if (!SplashSceneUGUI::me() || GameInitializer::accessGame()) return true;
    SplashSceneUGUI::me()->CalculateLoadingProgress();
    EXPECT_GE(SplashSceneUGUI::me()->currentPercent, last);
    last = SplashSceneUGUI::me()->currentPercent;
    return false;
  });
  EXPECT_GE(last, 98);
}
