/*
 * Runs JSON actions through ActionSystem in a small app and checks their answer, the scene they
 * lead to and the song that is chosen. Begin has to come first in the fixture's tests: it puts the
 * given home into MergeSceneUI_3, starts the scene manager and fills the song catalogue. Run then
 * hands over one action, lets time pass and returns the callbacks that came as a string.
 * SampleHome records the navigation it receives, so that a test can compare it. The tests outside
 * the fixture cover parsing and the opening of addresses.
 */
#include "actions/actions.h"

#include <sys/stat.h>

#include <fstream>
#include <sstream>

#include "actions/action_questions.h"
#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "navigation/sample_scenes.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "services/device.h"
#include "session/global_service.h"
#include "session/play_request.h"

using namespace Orvane::ActionSystem;

// A home that writes down where it was sent.
class SampleHome : public SSController, public HomeShell {
 public:
  void Navigate(const NavigateData& data) override {
    // The scene is written as its number and the remaining path after it: DISCOVERY/ALBUM/46 gives
    // "10/ALBUM/46", HOME alone gives "11".
    went = std::to_string(int(data.mergeScene));
    for (const std::string& part : data.paths) went += "/" + part;
    data.onSuccess();
  }
  void OnShow() override { MessageBus::Announce(Message(MessageBusType::OnMergeSceneOpened)); }
  std::string went;
};
DESCRIBE(SampleHome) {
  base<SSController>();
}

namespace {

class Actions : public SampleScenes {
 protected:
  Actions() {
    Write("GamePlay");
    Write("ThanksPopUp");
  }
  void Begin(const char* home) {
    Write("MergeSceneUI_3", "", home);
    LoadScene("ScenesManager");
    app_.step(10);
    MessageBus::Instance()->Initialize();
    scenes().Initialize();
    auto songs = std::make_shared<ConfigSongData>();
    // The order matters: records[0] is song 4, records[1] is song 5, and a later test picks them
    // by index. Song 5 alone has a phase.
    for (const int id : {4, 5}) {
      songs->records.push_back(std::make_shared<ConfigSongDataItem>());
      songs->records.back()->id = id;
      songs->records.back()->ActionPhase = id == 5 ? "garden" : "";
    }
    songs->OnDataLoaded();
    ConfigManager::Instance()->SetConfigSongData(songs);
  }
  static Cantrels::SceneManager& scenes() { return *Cantrels::SceneManager::Instance(); }

  // "+" for success, "-" for failure.
  std::string Run(const std::string& json, double seconds = 0) {
    // Shared with both callbacks, since an action can answer after Run has returned. An empty
    // result means no answer yet, and a second answer would show as a second sign.
    const auto answer = std::make_shared<std::string>();
    ActionSystem::ExecuteAction(
        json, [answer] { *answer += "+"; }, [answer] { *answer += "-"; });
    if (seconds > 0) app_.run(seconds);
    return *answer;
  }

  TestApp app_{{.contentFolder = folder_}};
};

constexpr const char* kSong5 = R"({"type":"PlaySong","param":{"songID":"5"}})";
constexpr const char* kAlbum46 = R"({"type":"Navigate","param":{"path":"DISCOVERY/ALBUM/46"}})";

TEST_F(Actions, PlayASongInItsOwnTheme) {
  Begin("<SampleHome/>");
  EXPECT_EQ(Run(R"({"type":"PlaySong","param":{"songID":"99"}})"), "-");
  EXPECT_EQ(Run(R"({"type":"PlaySong"})"), "-");
  EXPECT_EQ(Run(kSong5, 2), "+");
  EXPECT_EQ(scenes().CurrentScene(), Scenes::GamePlay);
  GlobalService& session = *GlobalService::Instance();
  EXPECT_EQ(session.CurrentSongPlay()->id, 5);
  // The phase stands in the record as "garden"; the session keeps it in capitals.
  EXPECT_EQ(session.actionPhaseThemes, "GARDEN");

  // In the middle of a song nothing changes, save that it may be the player's.
  EXPECT_EQ(Run(R"({"type":"PlaySong","param":{"songID":"4"}})", 2), "-");
  EXPECT_EQ(Run(R"({"type":"PlaySongAndUnlock","param":{"songID":"4"}})", 2), "-");
  EXPECT_EQ(session.CurrentSongPlay()->id, 5);
  const auto record = Profile().GetPlayerSongData(4, "");
  ASSERT_TRUE(record);
  // The play of song 4 was refused, yet its unlocking has been kept.
  EXPECT_EQ(record->unlockMethod, UNLOCK_METHOD::ACTION_REWARD_SONG);
}

TEST_F(Actions, ReachTheHomeAlsoWhileItLoads) {
  Begin("<SampleHome/>");
  scenes().OpenScene(Scenes::MergeSceneUI_3);
  // No time has passed since the scene was asked for, so the home can't have answered.
  EXPECT_EQ(Run(kAlbum46), "");
  EXPECT_TRUE(ANavigate::isNavigating());
  app_.run(0.5);
  SampleHome* const home = FindOfType<SampleHome>();
  ASSERT_TRUE(home);
  EXPECT_EQ(home->went, "10/ALBUM/46");
  // 0.5 + 1.4 = 1.9 s after the action the flag is still up, and at 2.2 s it is down, which puts
  // its end at about two seconds.
  app_.run(1.4);
  EXPECT_TRUE(ANavigate::isNavigating());
  app_.run(0.3);
  EXPECT_FALSE(ANavigate::isNavigating());

  EXPECT_EQ(Run(R"({"type":"navigate","param":{"path":"HOME"}})", 1.5), "+");
  EXPECT_EQ(home->went, "11");
  // Starts 1.5 s after the navigation to HOME. One second later the two seconds of that one are
  // over, but not those of this one, so the flag has to be up still.
  EXPECT_EQ(Run(kAlbum46, 1), "+");
  EXPECT_TRUE(ANavigate::isNavigating()) << "that of the first navigation ended the second";
}

TEST_F(Actions, ReachTheHomeOutOfASong) {
  Begin("<SampleHome/>");
  scenes().OpenScene(Scenes::MergeSceneUI_3);
  app_.run(1);
  scenes().OpenScene(Scenes::GamePlay);
  app_.run(1);
  SSSceneManager::Instance()->DestroyInactiveScenes({"GamePlay"});  // as the field does
  // The home's scene has to come back before it can be told where to go, hence the longer run.
  EXPECT_EQ(Run(kAlbum46, 4), "+");
  SampleHome* const home = FindOfType<SampleHome>();
  ASSERT_TRUE(home);
  EXPECT_EQ(home->went, "10/ALBUM/46");
  EXPECT_EQ(scenes().CurrentScene(), Scenes::MergeSceneUI_3);
}

TEST_F(Actions, OfTwoSongsTheFirstIsPlayed) {
  Begin("<SampleHome/>");
  scenes().OpenScene(Scenes::MergeSceneUI_3);
  app_.run(1);
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  EXPECT_TRUE(StartPlay({.song = songs[1], .themes = "garden", .right = PlayRight::Makers}));
  // The second song is refused both at once and a moment later, while the first is still on its
  // way.
  for (const double pause : {0.0, 0.1}) {
    app_.run(pause);
    EXPECT_FALSE(StartPlay({.song = songs[0], .themes = "hall", .right = PlayRight::Makers}));
  }
  app_.run(1);
  EXPECT_EQ(GlobalService::Instance()->actionPhaseThemes, "GARDEN");
  EXPECT_EQ(scenes().CurrentScene(), Scenes::GamePlay);
}

TEST_F(Actions, FailWithoutAHome) {
  Begin("<SSController/>");
  EXPECT_EQ(Run(kAlbum46, 1), "-");
  app_.run(2.1);
  EXPECT_FALSE(ANavigate::isNavigating());
  // Every Run has an answer string of its own, so a late failure of this action can't slip into
  // the next result. Silence after 9 s and a failure within 10.5 s enclose the limit of the wait.
  EXPECT_EQ(Run(kAlbum46, 9), "") << "it might still be loading";
  EXPECT_EQ(Run(kAlbum46, 10.5), "-");
  // Fails without a wait: the type may be written in any case, as "navigate" shows above, but the
  // path has to be in capitals.
  EXPECT_EQ(Run(R"({"type":"Navigate","param":{"path":"home"}})"), "-");
  app_.run(2);
  EXPECT_FALSE(ANavigate::isNavigating());
}

TEST(ActionSystem, ReadsItsDocuments) {
  TestApp app;
  // The type is also accepted as a number, "0" for Navigate. A path that isn't known still gives
  // an action, only with an empty description.
  const std::pair<const char*, const char*> descriptions[] = {
      {R"({"type":"navigate","param":{"path":"HOME"}})", "home"},
      {R"({"type":"0","param":{"path":"HOME/SONG/5"}})", "home.song"},
      {R"({"type":"Navigate","param":{"path":"home"}})", ""},
      {R"({"type":"Navigate","param":{"path":"QUEST/1"}})", "mission"},
      {R"({"type":"Navigate","param":{"path":"ONLINE"}})", "battle"},
      {R"({"type":"Navigate","param":{"path":"ONLINE/CUSTOM_MATCH"}})", "battle.cm"},
      {R"({"type":"Navigate","param":{"path":"DISCOVERY/ALBUM"}})", "discover.album_all"},
      {kAlbum46, "discover.album_single"},
      {R"({"type":"Navigate","param":{"path":"DISCOVERY/PLAYLIST/a"}})", "discover.playlists_single"},
      {kSong5, "ap"},
      {R"({"type":"OpenStore"})", "store"},
      {R"({"type":"OPENURL"})", "web"}};
  int id = 0;
  for (const auto& [json, description] : descriptions) {
    const auto action = ActionSystem::GenerateAction(json);
    ASSERT_TRUE(action) << json;
    EXPECT_EQ(action->GetDescription(), description) << json;
    // Numbers are handed out in order from 0, so an action made earlier in this test would shift
    // them all.
    EXPECT_EQ(action->GetID(), std::to_string(id++));
  }
  for (const char* json :
       {"", "{", "[]", "{}", R"({"type":"Dance"})", R"({"type":"RewardNextSong"})", R"({"type":"4"})"})
    EXPECT_FALSE(ActionSystem::GenerateAction(json)) << json;
  EXPECT_EQ(app.logged("[AS] Cant get action for type: RewardNextSong"), 1);

  const auto placement = [](const std::string& type) {
    const auto action = ActionSystem::GenerateAction(R"({"type":")" + type + "\"}", "ln");
    return static_cast<AnyAction&>(*action).placement;
  };
  EXPECT_EQ(placement("PlaySong"), "trial.ln");
  EXPECT_EQ(placement("PlaySongAndUnlock"), "ln");
  // The app's clock stands still at its starting time here, as no frame has been run.
  EXPECT_NE(
      ActionSystemLogs::CurrentLogs().find("\n\n2026-01-15 12:00:00:   Generate Data From: ln\n   Data:"),
      std::string::npos);
}

// The system's own opener, as a script that writes its arguments down.
TEST(ActionSystem, HandsAnAddressOverAsOneArgument) {
  TestApp app;
  const std::string script = app.dataFolder() + "/xdg-open", written = app.dataFolder() + "/arguments";
  // Each argument gets a line and brackets of its own, so an address that was split or changed on
  // the way would show.
  WriteFile(script, "#!/bin/sh\nfor a in \"$@\"; do echo \"<$a>\"; done > '" + written + "'\n");
  mkfifo(written.c_str(), 0600);  // reading waits for the script
  chmod(script.c_str(), 0700);
  const std::string path = getenv("PATH");
  // The script's folder goes in front, so its xdg-open is found before an installed one.
  setenv("PATH", (app.dataFolder() + ":" + path).c_str(), 1);
  // The flag is a local taken by reference, so the answer has to come before ExecuteAction
  // returns.
  const auto open = [](const std::string& url) {
    bool isOpened = false;
    Json action = Json::Object({{"type", "OpenUrl"}, {"param", Json::Object({{"url", url}})}});
    ActionSystem::ExecuteAction(action.Dump(), [&] { isOpened = true; });
    return isOpened;
  };
  // Holds characters that a shell would act on: &, ;, both kinds of quotes, a space and $( ).
  const std::string url = R"(https://example.org/?a=1&b="2";touch 'x'$(id))";
  EXPECT_TRUE(open(url));
  std::ostringstream arguments;
  arguments << std::ifstream(written).rdbuf();
  EXPECT_EQ(arguments.str(), "<" + url + ">\n");
  // The environment belongs to the whole process, so it is put back for what runs later.
  setenv("PATH", path.c_str(), 1);

  std::vector<std::string> opened;
  // This opener agrees to everything, so a refusal below can only come from the action's own
  // check, and the empty list shows that the check comes first.
  device().openAddress = [&](const std::string& address) {
    opened.push_back(address);
    return true;
  };
  for (const char* bad :
       {"file:///etc/passwd", "market://details?id=a", "/etc/passwd", "-h", "", "javascript:1"})
    EXPECT_FALSE(open(bad)) << bad;
  EXPECT_TRUE(opened.empty());
  EXPECT_EQ(AOpenStore::STORE_URL(), "");
}

}  // namespace
