// The pages that put test data into the running game.

#include <gmock/gmock.h>

#include "base/game_const.h"
#include "base/preference_keys.h"
#include "bridge/qrd_helper.h"
#include "catalogue/small_songs.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "config/text/text_sheet.h"
#include "content/content_peer.h"
#include "devtools/pages/approval_process_popup.h"
#include "devtools/pages/firebase_database_service.h"
#include "devtools/pages/gm_ab_test.h"
#include "devtools/pages/gm_party_tool.h"
#include "devtools/pages/gm_product.h"
#include "devtools/pages/live_ops_testers.h"
#include "devtools/pages/sheets.h"
#include "devtools/pages/test_asset_bundle.h"
#include "engine/app/test_app.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "kit/arena/house.h"
#include "liveops/party/party_manager.h"
#include "navigation/scene_manager.h"
#include "playerdata/cloud/orv_passport.h"
#include "playerdata/player_data_service.h"
#include "services/device.h"
#include "services/realtime_database.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// ---- Sheets

TEST(ProductTables, PairSongsWithPacksByTheirFirstWord) {
  const std::vector<std::string> sheets = {"a_songdata", "a_songpack", "b_songdata", "c_localize"};
  using Kind = GMProduct::Kind;
  EXPECT_THAT(GMProduct::Entries(sheets, Kind::Pack), ElementsAre("a_songdata+a_songpack"));
  EXPECT_THAT(GMProduct::Entries(sheets, Kind::Song), ElementsAre("a_songdata", "b_songdata"));
  EXPECT_THAT(GMProduct::Entries(sheets, Kind::Localize), ElementsAre("c_localize"));
}

TEST(SongSheet, TakesThePlaceOfTheListOnlyIfItHasASong) {
  TestApp app;
  HttpPeer peer;
  std::string sheet;
  std::vector<std::string> asked;
  peer.Answers([&](const HttpPeer::Asked& request) {
    asked.push_back(request.path);
    return HttpPeer::Answer{.body = sheet};
  });
  ConfigManager::Instance()->SetConfigSongData(std::make_shared<ConfigSongData>());
  const auto before = ConfigManager::Instance()->configSongData();
  const auto apply = [&](const std::string& text) {
    sheet = text;
    std::string said;
    TestAssetBundle::ApplySongList(peer.Url("/d/1/edit?usp=sharing"),
                                   [&said](const std::string& news) { said = news; });
    EXPECT_TRUE(app.runUntil([&] { return said != "Start applying songlist..."; }));
    return said;
  };
  const std::string songs = SongTable({{{0, "7"}, {1, "Night"}}}) + "half a line\n";
  EXPECT_EQ(apply("<!doctype html><html><body>Sign in</body></html>"), "Parsed songlist fail");
  EXPECT_EQ(apply(songs.substr(0, songs.find('\n') + 1)), "Parsed songlist fail");
  EXPECT_EQ(apply(std::string(9'000'000, 'x')), "The sheet has more than 8 MB");
  EXPECT_EQ(ConfigManager::Instance()->configSongData(), before);
  EXPECT_EQ(TestAssetBundle::GetTestSonglistUrl(), "");

  EXPECT_EQ(apply(songs), "Load songlist done");
  EXPECT_EQ(ConfigManager::Instance()->configSongData()->records.size(), 1u);
  const auto night = ConfigManager::Instance()->configSongData()->GetSongDataItemById(7);
  EXPECT_TRUE(night);
  EXPECT_THAT(PlayerDataService::Instance()->TotalSongArtist[night->artistId], ElementsAre(night));
  EXPECT_EQ(asked.back(), "/d/1/export?format=tsv");
  EXPECT_EQ(TestAssetBundle::GetTestSonglistUrl(), peer.Url("/d/1/export?format=tsv"));
}

TEST(TextSheet, AddsItsTextsToThoseOfTheGame) {
  TestApp app;
  Localization::Load("key\tEnglish\tFrench\nHello\tHello\tBonjour\nBye\tBye\tAdieu\n");
  int added = 0;
  const auto count = [&added](bool isAdded) { added += isAdded; };
  TextSheet::Add("<!doctype html>\n<p>Sign in, please", count);
  // Two at once: neither loses the other's texts.
  TextSheet::Add("key,English\nBye,See you\n", count);
  TextSheet::Add(
      "key,French,English,Elvish\r\n\"New\",\"Neuf, \"\"vrai\"\"\nou presque\",New,x\r\nHello,,Hi,\r\n",
      count);
  EXPECT_TRUE(app.runUntil([&added] { return added == 2; }));
  app.run(0.1);
  EXPECT_EQ(added, 2);
  const auto texts = [](const char* language) {
    Localization::SetLanguage(language);
    return Localization::Get("Hello") + "|" + Localization::Get("Bye") + "|" + Localization::Get("New");
  };
  EXPECT_EQ(texts("English"), "Hi|See you|New");
  EXPECT_EQ(texts("French"), "Bonjour|Adieu|Neuf, \"vrai\"\nou presque");
}

// ---- Experiments

TEST(ExperimentsPage, MakesANewPlayerWithTheForcedOption) {
  TestApp app;
  FireBaseConfigManager::Instance()->InitDefaultData();
  const auto add = [](std::vector<AbtestVersionModel>& lists, const char* name) {
    const auto test = std::make_shared<AbTestModel>();
    test->abName = name;
    test->listData = {"{}", "{}"};
    lists = {{.dataVersion = 2, .data = std::make_shared<AbTestList>(AbTestList{test})}};
  };
  add(ConfigManager::Instance()->configsFrb->listAllAbtest_2019Jan2, "AB_KID_MODE");
  add(ConfigManager::Instance()->configsFrb->listAllAbtest, "AB_COSMETIC_SHOP");
  preferences().SetInt("seen", 1);
  preferences().SetText("gm_tool_force_country", "cn");
  const auto count = [](const char* name) {
    return std::ranges::count(GM_ABTest::Tests(), name, [](const auto& test) { return test->abName; });
  };
  for (int i = 0; i < 2; ++i) {
    GM_ABTest page;
    for (const auto& test : GM_ABTest::Tests()) {
      page.Select(test);
      if (test->abName == "AB_KID_MODE") page.Focus(1);
    }
    i == 0 ? GM_ABTest::Apply() : GM_ABTest::ApplyAndClear();
    app.restart();
    FireBaseConfigManager::Instance()->InitializeFirebase();
    EXPECT_EQ(count("AB_KID_MODE"), 1);
    EXPECT_EQ(count("AB_COSMETIC_SHOP"), 1);
  }
  AbtestController::Instance()->RunAbSystem(true);
  EXPECT_EQ(AbtestController::Instance()->GetOptionAb(ABName::AB_KID_MODE), 1);
  EXPECT_FALSE(preferences().Has("seen"));
  EXPECT_EQ(preferences().GetText("gm_tool_force_country"), "cn");
  EXPECT_EQ(app.logged("set by hand"), 2) << "once in each start";
}

// ---- Parties

TEST(PartyClock, CorrectsWhatIsTyped) {
  const char* const typed[] = {"2021", "13", "0", "x", "61", "−15"};
  const char* const corrected[] = {"2023", "12", "01", "00", "59", "-12"};
  for (size_t i = 0; i < std::size(typed); ++i) EXPECT_EQ(GM_PartyTool::Corrected(i, typed[i]), corrected[i]);
  EXPECT_EQ(GM_PartyTool::Corrected(5, ""), "+00");
}

TEST(PartyClock, GoesWhereItIsSetAndNowhereElse) {
  using LiveOp::PartySystem::PartyManager;
  TestApp app;
  app.setDate(UtcTime::Of(2026, 3, 1, 20, 30), 120);
  GameSettingInitial::Instance()->bDevMode = true;
  PartyManager& parties = SceneObject::Make("Parties").Add<PartyManager>();
  parties.Init([] { return Time().LocalNow(); });
  EXPECT_THAT(GM_PartyTool::ClockLine(), "Server Time: 01/03/2026 22:30 +02");
  parties.SetCheatEnabled(true);
  EXPECT_EQ(GM_PartyTool::Apply({"2026", "03", "02", "21", "15", "+01"}), "");
  EXPECT_EQ(GM_PartyTool::ClockLine(), "FAKE Time: 02/03/2026 22:15 +02");
  EXPECT_THAT(GM_PartyTool::Apply({"2026", "02", "31", "10", "00", "+00"}),
              testing::StartsWith("cant convert date: 02/2026/31 10:00:00 +00:00, exception: "));
  EXPECT_EQ(GM_PartyTool::ClockLine(), "FAKE Time: 02/03/2026 22:15 +02");
  EXPECT_EQ(GM_PartyTool::Apply({"2025", "01", "01", "00", "00", "+02"}), "");  // back, too
  EXPECT_EQ(GM_PartyTool::ClockLine(), "FAKE Time: 01/01/2025 00:00 +02");
  parties.SetCheatEnabled(false);
  parties.SetCheatEnabled(true);
  EXPECT_EQ(GM_PartyTool::ClockLine(), "FAKE Time: 01/03/2026 22:30 +02");
}

TEST(PartyClock, StaysWhereItIsInAZoneWithAHalfHour) {
  using LiveOp::PartySystem::PartyManager;
  for (const int zone : {330, -210}) {
    TestApp app;
    app.setDate(UtcTime::Of(2026, 3, 1, 12, 0), zone);
    GameSettingInitial::Instance()->bDevMode = true;
    PartyManager& parties = SceneObject::Make("Parties").Add<PartyManager>();
    parties.Init([] { return Time().LocalNow(); });
    parties.SetCheatEnabled(true);
    const LocalTime before = parties.CurrentTime();
    EXPECT_EQ(GM_PartyTool::Apply(GM_PartyTool::TextsOf(before)), "");
    EXPECT_EQ(parties.CurrentTime().ticks, before.ticks) << zone;
  }
}

// ---- Notifications

TEST(NotificationPage, KeepsOnlyWhatReads) {
  TestApp app;
  const auto kept = [] { return preferences().GetText(TestLocalNotification::PREF_TEST_LOCAL_NOTI_CONFIG); };
  const struct {
    const char *typed, *said, *kept;
  } cases[] = {{"{\"title\"", "config syntax error", ""},
               {"[1]", "config syntax error", ""},
               {"{“title”: “It’s on”}", "config ok", R"({"title": "It's on"})"},
               {"nothing", "config syntax error", R"({"title": "It's on"})"},
               {"", "", ""}};
  for (const auto& [typed, said, left] : cases) {
    EXPECT_EQ(TestLocalNotification::RunTest(typed), said) << typed;
    EXPECT_EQ(kept(), left) << typed;
  }
}

// ---- Chosen files

TEST(Approval, HandsOnTheChosenFiles) {
  MakeGameContent();
  setenv("BRASSWICK_contentUrl", "http://127.0.0.1/v4", 1);  // the session gets the real one
  Shelf shelf;
  shelf.AddShipped(SongTable({{{0, "1"},
                               {1, "Ode"},
                               {2, "Ada"},
                               {10, "jar:a.mid"},
                               {11, "jar:a.ogg"},
                               {26, "ada"},
                               {32, "Folk"},
                               {40, "ode"}},
                              {{0, "2"},
                               {1, "Air"},
                               {2, "Bo"},
                               {10, "jar:b.mid"},
                               {11, "jar:b.ogg"},
                               {26, "bo"},
                               {32, "Folk"},
                               {40, "air"}}}));
  shelf.AddSecondFiles();
  ContentPeer service({}, 3600, std::move(shelf));
  service.SignIn();
  auto& popup = *Instantiate(*LoadResource<Template>("templates/StateView/Popups/ApprovalProcessPopup"))
                     .Get<ApprovalProcessPopup>();
  const auto play = [&](const char* song, int sound) {
    std::string given = "nothing";
    popup.OnSet(ApprovalProcessData{
        .songId = song,
        .mp3SlotId = *song ? QRDHelper::BGM_SlotID_Test : "no slot",
        .levelDesignSlotId = *song ? QRDHelper::LEVELDATA_SlotID_Test : "no slot",
        .onBtnPlayClicked = [&](const auto& its, const auto& notes) { given = its + "|" + notes; }});
    service.app.run(1);
    popup._drdSelectMp3->SetValue(sound);
    popup.OnPlayClicked();
    return given;
  };
  EXPECT_EQ(play("ode", 0), "3-ode|4-ode");
  EXPECT_THAT(popup._drdSelectMp3->options, ElementsAre("First sound", "Second sound"));
  EXPECT_TRUE(popup._drdSelectPreview->options.empty());
  EXPECT_EQ(play("ode", 1), "second-3-air|4-ode");
  EXPECT_EQ(play("air", 1), "3-air|4-air");
  EXPECT_EQ(play("", 0), "|");
  popup.OnSet(ApprovalProcessData{.songId = "gone"});
  service.app.run(1);
  EXPECT_TRUE(popup.again->IsActive());
  unsetenv("BRASSWICK_contentUrl");
}

TEST(Approval, ForgetsTheFilesOfASongThatIsLeft) {
  TestApp app;
  QRDHelper& content = *QRDHelper::Instance();
  content.ChooseFiles("its sound", "its notes");
  // A song that begins anew passes through the result.
  for (const Scenes next : {Scenes::GamePlay, Scenes::ResultUI, Scenes::GamePlay, Scenes::MergeSceneUI_3}) {
    EXPECT_EQ(content.CurrentBGMContentId, "its sound");
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::OnChangeScene, next));
  }
  EXPECT_EQ(content.CurrentBGMContentId, "");
  EXPECT_EQ(content.CurrentLevelDataContentId, "");
}

// ---- From afar

// A game whose device stands on the arena's list.
struct ListeningGame {
  TestApp app;
  HttpPeer http;
  WebSocketPeer sockets, developerSockets;
  arena::House house;

  ListeningGame()
      : house({http, sockets, developerSockets},
              {.folder = app.dataFolder() + "/arena",
               .project = SourceAssetsFolder() + "/..",
               .clock = {[] { return Time().RealTime(); }, [] { return Time().UtcNow(); },
                         [](UtcTime) { return 0; }}}) {
    const std::string id = *ReadFile(app.dataFolder() + "/arena/one/device-id");
    device().uniqueId = id;
    setenv("BRASSWICK_realtimeDatabaseUrl", house.SocketUrl("/database").c_str(), 1);
    setenv("BRASSWICK_storageBaseUrl", house.Url("/storage").c_str(), 1);
    Orvane::OrvSDK::StartPassport();
    ConfigManager::Instance()->configsFrb->remoteLogviewerWhiteList = {FirebaseDatabaseService::myDeviceId()};
  }
  ~ListeningGame() {
    unsetenv("BRASSWICK_realtimeDatabaseUrl");
    unsetenv("BRASSWICK_storageBaseUrl");
  }
  std::string Listen() {
    std::string said = "-";
    FirebaseDatabaseService::Instance()->Initialize([&said](const std::string& error) { said = error; });
    app.runUntil([&said] { return said != "-"; }, 30);
    return said;
  }
};

TEST(FromAfar, RunsACommandOnceAndTakesItBack) {
  ListeningGame game;
  const auto coins = [] { return PlayerDataService::Instance()->GetCoin(); };
  const auto send = [&](const std::string& code) {
    game.house.Do({"cmd", "one", code});
    game.app.run(1);
    return game.house.Sql("SELECT value FROM databaseNodes WHERE child = 'cmd'")[0][0];
  };
  const int before = coins();
  send("c");
  EXPECT_EQ(coins(), before) << "nobody has pressed Listen";
  EXPECT_EQ(game.Listen(), "");
  game.app.run(1);
  EXPECT_EQ(coins(), before) << "an old command";
  const std::pair<const char*, int> sent[] = {{"c", 5000}, {"c", 10000}, {"no such", 10000}, {"", 10000}};
  for (const auto& [code, sum] : sent) {
    EXPECT_EQ(send(code), "") << code;
    EXPECT_EQ(coins(), before + sum) << code;
  }

  struct Stranger : SocketTalk {
    std::string heard;
    void OnText(std::string_view text, double) override { heard += text; }
    void OnGone(std::string_view) override {}
  };
  const std::string node = "remoteLogviewerUsers/" + FirebaseDatabaseService::myDeviceId();
  const std::string signIn = R"({"signIn": "", "hear": ")" + node + "\"}";
  for (const auto& [text, why] :
       {std::pair<std::string, const char*>{R"({"write": "cmd", "value": "c"})", "only an empty command"},
        {R"({"signIn": "", "hear": "everything"})", "isn't the node of a device"},
        {signIn + "|" + R"({"write": "cmd", "value": "c"})", "only an empty command"}}) {
    const auto stranger = std::make_shared<Stranger>();
    for (const std::string& said : Split(text, '|')) stranger->Say(said);
    CallSocket(game.house.SocketUrl("/database"), stranger);
    game.app.run(1);
    EXPECT_THAT(stranger->heard, HasSubstr(why));
  }
  EXPECT_EQ(coins(), before + 10000);
}

// The line breaks before the server has taken the command back.
TEST(FromAfar, RunsNoCommandTwiceAfterABreak) {
  struct Server : SocketTalk {
    explicit Server(int call, int& taken) : call(call), taken(taken) {}
    void OnText(std::string_view text, double) override {
      const Json said = Json::Parse(text).value;
      if (said.Find("signIn")) {
        Say(call == 1 ? R"({"values": {"cmd": ""}})" : R"({"values": {"cmd": "c"}})");
        if (call == 1) Say(R"({"values": {"cmd": "c"}})");
      } else if (call == 1) {
        HangUp();
      } else {
        ++taken;
        Say(R"({"values": {"cmd": ""}})");
      }
    }
    void OnGone(std::string_view) override {}
    int call;
    int& taken;
  };
  TestApp app;
  WebSocketPeer peer;
  int calls = 0, taken = 0, heard = 0;
  peer.Answers("/", [&](const WebSocketPeer::Asked&) {
    return WebSocketPeer::Answer{.talk = std::make_shared<Server>(++calls, taken)};
  });
  setenv("BRASSWICK_realtimeDatabaseUrl", peer.Url("/").c_str(), 1);
  realtimeDatabase().SignInAndHear(
      "node",
      [&heard](const std::string& child, const std::string& value) {
        if (value.empty()) return;
        ++heard;
        realtimeDatabase().Write(child, "");
      },
      [](const std::string&) {});
  EXPECT_TRUE(app.runUntil([&taken] { return taken == 1; }, 30));
  unsetenv("BRASSWICK_realtimeDatabaseUrl");
  EXPECT_EQ(heard, 1);
}

TEST(FromAfar, BringsTheLastLinesOfTheLog) {
  ListeningGame game;
  ASSERT_EQ(game.Listen(), "");
  for (int i = 1; i <= 150; ++i) {
    const std::string text = "line " + std::to_string(i) + ".";
    i % 5 == 0 ? LogWarning(text) : i % 7 == 0 ? LogError(text) : LogInfo(text);
  }
  game.app.run(0.1);
  FirebaseDatabaseService& channel = *FirebaseDatabaseService::Instance();
  ASSERT_EQ(channel.logs.size(), 100u);
  EXPECT_EQ(channel.logs.back(), "Log - line 149.");
  EXPECT_THAT(channel.logs, testing::Contains("Error - line 147."));
  EXPECT_THAT(channel.logs, testing::Not(testing::Contains(HasSubstr("line 145."))));
  channel.WriteRemoteLogs();
  std::string expected;
  for (const std::string& line : channel.logs) expected += (expected.empty() ? "" : "\n\n") + line;
  game.app.run(1);
  EXPECT_EQ(game.house.Do({"log", "one"}), expected);
}

TEST(FromAfar, SaysWhyItDoesntListenAndTriesAgain) {
  ListeningGame game;
  const std::string url = game.house.SocketUrl("/database");
  setenv("BRASSWICK_realtimeDatabaseUrl", game.house.SocketUrl("/nowhere").c_str(), 1);
  EXPECT_EQ(game.Listen(), "the line is gone");
  EXPECT_FALSE(FirebaseDatabaseService::IsListening());
  setenv("BRASSWICK_realtimeDatabaseUrl", url.c_str(), 1);
  EXPECT_EQ(game.Listen(), "");
  EXPECT_TRUE(FirebaseDatabaseService::IsListening());
}

}  // namespace
