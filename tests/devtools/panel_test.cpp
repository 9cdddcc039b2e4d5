// The locks of the developers' tools, the wipe, the log and the skipped tutorial.

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "devtools/panel/circle_gesture.h"
#include "devtools/panel/debug_party_ui.h"
#include "devtools/panel/gm_logs.h"
#include "devtools/panel/skip_tutorial.h"
#include "devtools/panel/ways_in.h"
#include "devtools/panel/wipe.h"
#include "engine/app/log_news.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

#include <filesystem>
#include <regex>

namespace {

// ---- Locks

struct CountedTaps : HiddenTaps {
  int knocks = 0;
  // Counts and does nothing else, so the test can tell at which tap the sequence completed.
  void Knock() override { ++knocks; }
};

TEST(DeveloperDoors, OpenAfterTenTapsInOneStay) {
  TestApp app;
  CountedTaps& taps = SceneObject::Make("Version").Add<CountedTaps>();
  // Sends presses with id 0, the only id that this test expects to count.
  const auto tap = [&](int times) {
    while (times-- > 0) taps.OnButtonClick(0);
  };
  // Twenty taps are twice what is needed, yet they give no knock while enableFlowOpenGM is off.
  // They must not be remembered either, or the nine taps after the switch would already knock.
  tap(20);
  EXPECT_EQ(taps.knocks, 0);  // as shipped
  ConfigManager::Instance()->configsFrb->globalConfig.enableFlowOpenGM = true;
  EXPECT_FALSE(DeveloperDoors::MayDraw());  // no password was ever set
  tap(9);
  // Switching the object off and on ends the stay, so the nine taps before it are dropped. If they
  // were kept, 9 + 9 = 18 would pass ten before the check below.
  taps.object().SetActive(false);
  taps.object().SetActive(true);
  // Presses with ids 1 and -1 must not count: with them the next nine would make 2 + 9 = 11 and
  // knock too early.
  taps.OnButtonClick(1);
  taps.OnButtonClick(-1);
  tap(9);
  EXPECT_EQ(taps.knocks, 0);
  tap(1);
  EXPECT_EQ(taps.knocks, 1);
  ConfigManager::Instance()->configsFrb->globalConfig.passwordGM = "";
  EXPECT_TRUE(DeveloperDoors::MayDraw());
  ConfigManager::Instance()->configsFrb->globalConfig.passwordGM = "123456";
  EXPECT_FALSE(DeveloperDoors::MayDraw());
}

// Strokes around the middle of a screen of 720x1280, in turns of a circle.
bool Draw(CircleGesture& gesture, double turns, float radius = 150) {
  bool isComplete = false;
  // The sign of turns gives the direction. A step is 0.02 of a turn, so a full circle is about
  // fifty moves of 7.2 degrees, some 19 units apart at the radius of 150 and 2.5 at 20.
  for (double turn = 0; std::abs(turn) <= std::abs(turns); turn += turns > 0 ? 0.02 : -0.02) {
    const double angle = turn * 2 * M_PI;
    // The gesture may complete in the middle of a stroke, so the answers of all moves are gathered
    // instead of taking the last.
    isComplete |= gesture.Move({360 + radius * float(std::cos(angle)), 640 + radius * float(std::sin(angle))},
                               {720, 1280});
  }
  // Begin separates this stroke from the next one. It has to keep the circles already counted,
  // since ten of them are drawn with a Begin after each.
  gesture.Begin();
  return isComplete;
}

// One after the other, the finger lifted between them.
bool DrawSome(CircleGesture& gesture, int times, double turns = 1, float radius = 150) {
  // Goes on drawing after a success, so a case answers whether any of its strokes completed the
  // gesture.
  bool isComplete = false;
  while (times-- > 0) isComplete |= Draw(gesture, turns, radius);
  return isComplete;
}

// The small circles and the arcs are drawn twelve times, more than the ten that open, so that only
// their shape can be the reason for a refusal.
TEST(DeveloperDoors, KnowCirclesFromOtherStrokes) {
  const struct {
    const char* what;
    std::function<bool(CircleGesture&)> draw;
    bool opens;
  } cases[] = {
      {"ten circles", [](CircleGesture& g) { return DrawSome(g, 10); }, true},
      {"nine", [](CircleGesture& g) { return DrawSome(g, 9); }, false},
      {"small ones", [](CircleGesture& g) { return DrawSome(g, 12, 1, 20); }, false},
      {"arcs", [](CircleGesture& g) { return DrawSome(g, 12, 0.4); }, false},
      {"doubled back",
       [](CircleGesture& g) {
         // Six circles before and six after make twelve. That they don't open shows that what lies
         // between them cleared the count. The answer of the first six is left unused, as six are
         // too few anyway.
         DrawSome(g, 6);
         g.Move({300, 300}, {720, 1280});
         // x alternates between 320 and 300, so the finger runs back and forth over 20 units. No
         // Begin follows, and the next circle therefore continues this same stroke.
         for (int i = 1; i < 12; ++i) g.Move({300 + 20.0f * float(i % 2), 300}, {720, 1280});
         return DrawSome(g, 6);
       },
       false},
      {"a second finger",
       [](CircleGesture& g) {
         DrawSome(g, 6);
         // Forget has to drop whole circles that were finished earlier, not just the stroke under
         // way, or 6 + 6 would reach ten.
         g.Forget();
         return DrawSome(g, 6);
       },
       false},
  };
  for (const auto& [what, draw, opens] : cases) {
    // A new gesture for each case, because circles are counted across strokes and would carry over
    // into the next case.
    CircleGesture gesture;
    EXPECT_EQ(draw(gesture), opens) << what;
  }
}

// ---- The wipe

TEST(Wipe, LeavesNothingOfThePlayer) {
  // The folder lies outside the persistent one and has the process id in its name, so test
  // processes running side by side don't share it.
  const std::string elsewhere =
      std::filesystem::temp_directory_path() / ("elsewhere-" + std::to_string(getpid()));
  WriteFile(elsewhere + "/letter", "dear");
  TestApp app;
  const std::string folder = PersistentFolder();
  WriteFile(folder + "/settings.json", "{}");
  WriteFile(folder + "/deep/er/song", "la");
  // Has the name of the file that is kept, but lies deeper. It must go with its folder, so the
  // wipe can't decide by file name alone.
  WriteFile(folder + "/deep/settings.json", "not of the computer");
  // Links to a folder and to a file outside. The wipe has to remove the links themselves;
  // following them would delete the letter.
  std::filesystem::create_directory_symlink(elsewhere, folder + "/link");
  std::filesystem::create_symlink(elsewhere + "/letter", folder + "/link-to-file");
  preferences().SetInt("seen", 1);
  PlayerDataService::Instance()->AddCoin(77);
  PlayerDataService::Instance()->ForceSave(true);
  // The record handed over holds the preferences that are to outlive the wipe; the other ones,
  // such as "seen", are gone after the restart.
  WipePlayer(Json::Object({{"gm_tool_force_country", "cn"}}));
  PlayerDataService::Instance()->AddCoin(1);  // saved at the end, like the preferences
  app.restart();

  EXPECT_FALSE(preferences().Has("seen"));
  EXPECT_EQ(preferences().GetText("gm_tool_force_country"), "cn");
  // Compared with a freshly made model and not with a number, so the test holds whatever sum a new
  // player starts with. Neither the 77 coins nor the late one may come back.
  EXPECT_EQ(PlayerDataService::Instance()->GetCoin(), PlayerDataModel().Coin());
  EXPECT_TRUE(FileExists(folder + "/settings.json"));
  // symlink_status looks at the link itself. A plain exists would follow it and answer for the
  // target instead.
  EXPECT_FALSE(std::filesystem::exists(std::filesystem::symlink_status(folder + "/link")));
  EXPECT_FALSE(FileExists(folder + "/deep"));
  EXPECT_EQ(ReadFile(elsewhere + "/letter"), "dear");
  DeleteFolder(elsewhere);
}

// ---- The log

TEST(PanelLog, ShowsTheNewestLines) {
  TestApp app;
  GMLogs& logs = gmLogs();
  engine::LogInfo("before");
  // Lines are collected from here on, which is why "before" is missing from the counts below.
  logs.Begin();
  for (int i = 1; i <= 30; ++i) engine::LogInfo("line " + std::to_string(i));
  engine::LogWarning(std::string(1500, 'x'));
  engine::Log({engine::LogLevel::Error, "gone", false, "hall.cpp:3"});
  app.step(2);

  // 30 lines, one warning and one error make 32 held. Entries gives no more than 21 of them, the
  // newest first, so the error logged last stands at index 0.
  EXPECT_EQ(logs.listLog.size(), 32u);
  EXPECT_EQ(logs.Entries().size(), 21u);
  EXPECT_EQ(logs.Entries()[0], "<color=#FF4D7E>gone\n</color>\n-------------------------");
  // The filters are read when Entries is called: the same line now shows its place too, without
  // another frame.
  logs.isShowLogFull = true;
  EXPECT_EQ(logs.Entries()[0], "<color=#FF4D7E>gone\n<= hall.cpp:3</color>\n-------------------------");
  logs.logInfo = GMLogs::LogInfoFilter::WARNING;
  ASSERT_EQ(logs.Entries().size(), 1u);
  // Of the 1500 letters 999 are left, and the mark of the cut follows on a line of its own.
  EXPECT_EQ(std::ranges::count(logs.Entries()[0], 'x'), 999);
  EXPECT_NE(logs.Entries()[0].find("x\n... (limit show)"), std::string::npos);
  // "gone" was logged at the level Error but not as an exception, so this filter finds nothing.
  logs.logInfo = GMLogs::LogInfoFilter::EXCEPTION;
  EXPECT_TRUE(logs.Entries().empty());
}

// ---- The skipped tutorial

void TakeSongs(int count) {
  // Replaces the whole catalogue by songs with the ids 1 to count and the matching texts "song1",
  // "song2" and so on.
  const auto table = std::make_shared<ConfigSongData>();
  ConfigSongData::Songs songs;
  for (int id = 1; id <= count; ++id) {
    songs.push_back(std::make_shared<ConfigSongDataItem>());
    songs.back()->id = id;
    songs.back()->qrdID = "song" + std::to_string(id);
  }
  table->SetData(songs);
  ConfigManager::Instance()->SetConfigSongData(table);
}

// One song is too few and twelve are enough. The failing call comes first, so that anything it
// left behind would show before the second one runs.
TEST(SkipTutorial, BringsTwoSongsOrNothing) {
  TestApp app;
  PlayerDataService& player = *PlayerDataService::Instance();
  TakeSongs(1);
  EXPECT_FALSE(SkipTutorial::SkipTutNoMainMenu());
  // A refusal must leave the player untouched: no finished tutorial, no song and no survey mark.
  EXPECT_FALSE(player.isTutorialDone());
  EXPECT_EQ(Profile().PlayerSongCount(), 0);
  EXPECT_FALSE(preferences().Has("HAS_COMPLETED_SURVEY"));

  TakeSongs(12);
  // An entry that matches no song of the table; the skip has to succeed in spite of it.
  Profile().SyncLocalData().songFirstPlayed = {"left long ago"};
  EXPECT_TRUE(SkipTutorial::SkipTutNoMainMenu());
  app.step();
  EXPECT_TRUE(player.isTutorialDone());
  EXPECT_EQ(Profile().PlayerSongCount(), 2);
  // The two songs count as really played, with two starts and two results, and ten impressions go
  // with them. The counters are kept in the preferences under a common prefix.
  for (const auto& [event, count] : {std::pair("song_impression", 10), {"song_start", 2}, {"me_result", 2}})
    EXPECT_EQ(preferences().GetInt("accumulated_count_" + std::string(event)), count) << event;
  app.restart();
  EXPECT_TRUE(PlayerDataService::Instance()->isTutorialDone());
}

TEST(PartyEditor, TakesNoFaultyFile) {
  TestApp app;
  const char* const lanterns =
      R"({"partyID": "lanterns", "startAt": "2026-12-24T18:00:00", "endAt": "2027-01-02T00:00:00", "features": []})";
  const auto party = LiveOp::PartySystem::Party::ParseFromJSON(lanterns);
  // The party is dereferenced below, so the test has to stop here if it didn't parse.
  ASSERT_TRUE(party);
  std::string said;
  DebugPartyUI editor;
  editor.SetData(
      *party, [&](const auto& saved) { said = "saved " + saved->id; },
      [&](const auto& text) { said = text; });
  // The id is the only place where the word occurs, so this is a well-formed party that differs
  // from the edited one in its id alone.
  const std::string renamed = std::regex_replace(std::string(lanterns), std::regex("lanterns"), "candles");
  for (const auto& [json, answer] : {std::pair<std::string, std::string>{lanterns, "saved lanterns"},
                                     {"", "json data cannot be null"},
                                     {renamed, "Save error: you should've not change id"},
                                     {"{", "Save error: it doesn't read as a party, and the log says why"}}) {
    editor.jsonField = json;
    editor.OnSaveClicked();
    EXPECT_EQ(said, answer);
  }
}

}  // namespace
