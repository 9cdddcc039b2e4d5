/*
 * Takes a player through one or more game starts and checks which experiments the player lands in
 * and what the answers then say. Start() puts a list of tests into the config record and runs the
 * draw; app.restart() followed by another Start() plays the next run, with the preferences
 * carrying over what was drawn. State lies in singletons and preferences, so a test makes its
 * TestApp before it touches them. Conditions, the older weighted options and the song suggestions
 * are checked against that same state.
 */
#include <gtest/gtest.h>

#include "config/abtest/ab_smoothness_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/abtest/json_expression_evaluator.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "services/local_sink.h"

namespace {

AbtestController& Tests() {
  return *AbtestController::Instance();
}

// The game starts with these tests in its configuration.
void Start(const std::string& tests, bool fetched = true) {
  // The record must be in place before RunAbSystem(), which draws from it. The text lands inside a
  // single data list, so several tests are passed as objects joined by commas.
  ConfigManager::Instance()->configsFrb = GameConfigFirebase::Read(
      Json::Parse(R"({"listAllAbtest_2019Jan2": [{"dataVersion": 2, "data": [)" + tests + "]}]}").value);
  Tests().RunAbSystem(fetched);
}

std::string Written(const std::string& name, const std::string& state, int share,
                    const std::string& more = "") {
  // percentOps gives option 0 no weight and option 1 all of it, so a player who is drawn gets
  // option 1, and with it "b" as data and "y" as event name. The share is written unchecked, which
  // lets tests pass 101 to force the draw.
  return R"({"abName": ")" + name + R"(", "state": ")" + state + R"(", "percentUserAb": )" +
         std::to_string(share) +
         R"(, "percentOps": [0, 100], "listData": ["a", "b"], "eventName": ["x", "y"])" + more + "}";
}

}  // namespace

TEST(Experiments, DrawsByWeight) {
  // Ends are running sums: with {50, 30, 20} the numbers 0 to 49 draw place 0, 50 to 79 place 1
  // and 80 to 99 place 2. A weight of 0 is skipped even for the number 0. A weight above 100 takes
  // every number, whatever stands before it: {10, 101, 101} yields place 1 from 0 to 211, the
  // first of the two that exceed 100.
  const struct {
    std::vector<int> weights;
    std::vector<int> ends;  // the numbers below which each place is drawn, and not the one before
  } cases[] = {{{50, 30, 20}, {50, 80, 100}},
               {{0, 60, 70}, {0, 60, 130}},
               {{0, 100}, {0, 100}},
               {{101, 50}, {151, 151}},
               {{10, 101, 101}, {0, 212, 212}}};
  for (const auto& c : cases) {
    // Place only moves forward because the drawn numbers rise. The last end is the sum of the
    // weights and bounds the loop, so the search stops inside the list.
    int place = 0;
    for (int drawn = 0; drawn < c.ends.back(); ++drawn) {
      while (drawn >= c.ends[size_t(place)]) ++place;
      ASSERT_EQ(AbtestController::GetIndex(c.weights, drawn), place) << drawn;
    }
  }
  TestApp app;
  // With nothing to draw from, the last place is the answer, and an empty list gives 0. A caller
  // can't tell that 0 from a drawn first place.
  EXPECT_EQ(AbtestController::GetIndexRandom({0, 0, 0}), 2);
  EXPECT_EQ(AbtestController::GetIndexRandom({}), 0);
  int first = 0;
  for (int i = 0; i < 1000; ++i) first += AbtestController::GetIndexRandom({50, 30, 20}) == 0;
  // A share of one half over 1000 draws has a standard deviation of about 16, so 60 leaves nearly
  // four of them on each side.
  EXPECT_NEAR(first, 500, 60);
}

TEST(Experiments, KeepsWhatWasDrawnWhileTheTestRuns) {
  TestApp app;
  const std::string forced = Written("AB_ONBOARDING", "RUN", 101);
  std::vector<std::string> sent;
  // Stands in for the sender and notes the event with the value of its first parameter, so
  // "Ab_test y" is the event Ab_test carrying "y".
  configAnalytics().SendEvent = [&sent](const std::string& event, const ConfigAnalytics::Parameters& with) {
    sent.push_back(with.empty() ? event : event + " " + with[0].second);
  };
  Start(Written("AB_UNHEARD", "RUN", 101) + "," + forced);
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), 1);
  EXPECT_EQ(Tests().GetDataOptionAb(ABName::AB_ONBOARDING), "b");
  EXPECT_TRUE(ABTestManager::Instance()->IsOnboardingEnabled());
  // AB_UNHEARD is forced as well but adds no event here. The known test sends its option's event
  // name twice, once as an event and once as a parameter.
  EXPECT_EQ(sent, (std::vector<std::string>{"y", "Ab_test y"}));
  // The stored model is what later starts rely on, so its keys and their order are pinned. focusOp
  // now holds the drawn option, and applyFor is filled in although the configuration didn't give
  // it.
  EXPECT_EQ(
      preferences().GetText("MODEL_ABTEST"),
      R"({"abName":"AB_ONBOARDING","eventName":["x","y"],"percentUserAb":101,"state":"RUN",)"
      R"("percentOps":[0,100],"focusOp":1,"applyFor":"newuser","dataJsonStr":"","listData":["a","b"]})");

  app.restart();
  // The share is now 0, yet the player keeps option 1, since a stored draw outlives a change of
  // share. AB_KVB would force its draw but gets no option beside the running test.
  Start(Written("AB_KVB", "RUN", 101) + "," + Written("AB_ONBOARDING", "RUN", 0));
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), 1);
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_KVB), -1);
  // Running the system twice in one start must not list the stored test a second time.
  Tests().RunAbSystem(true);
  EXPECT_EQ(Tests().listAllAbtestModel.size(), 1u);

  app.restart();
  // Only the state ends a test for a player who is in it: STOP wins over the stored option and
  // over a share of 101.
  Start(Written("AB_ONBOARDING", "STOP", 101));
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), -1);
}

TEST(Experiments, NeverDrawsWhoStartedWithoutAnAnswer) {
  TestApp app;
  // A first start without a fetched configuration settles the matter. The second start has its
  // answer and a share of 101, and the option still stays at -1.
  Start(Written("AB_ONBOARDING", "RUN", 101), false);
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), -1);
  EXPECT_EQ(app.logged("fetchmissing_"), 1);
  app.restart();
  Start(Written("AB_ONBOARDING", "RUN", 101));
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), -1);
}

TEST(Experiments, GivesTestsInFocusToNewPlayersOrToAll) {
  const std::string forNew = R"({"abName": "AB_KVB", "focusOp": 1})";
  const std::string forAll = R"({"abName": "AB_KVB2", "focusOp": 2, "applyFor": "all"})";
  TestApp app;
  // This start leaves the player with a history, so that the next one can tell a test for new
  // players from one for all.
  Start(forAll);
  app.restart();
  Start(forNew + "," + forAll);
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_KVB), -1);  // came too late for this player
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_KVB2), 2);

  // Clearing the preferences before the restart makes the next start that of a new player, who
  // then gets the focus option 1.
  preferences().DeleteAll();
  app.restart();
  Start(forNew);
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_KVB), 1);
  app.restart();
  Start(forNew + R"(, {"abName": "AB_ONBOARDING"})");
  // An entry with nothing but a name gives option 0, not the -1 of a test the player isn't in.
  EXPECT_EQ(Tests().GetOptionAb(ABName::AB_ONBOARDING), 0);
}

TEST(Experiments, AnswerInTheirOwnTypes) {
  TestApp app;
  ABTestManager& answers = *ABTestManager::Instance();
  EXPECT_FALSE(answers.CosmeticShop().enable);  // before the tests are drawn: not kept
  EXPECT_EQ(answers.ABTestNoISNumMeStart(), 0);
  EXPECT_EQ(answers.ABPerfectLineOptimization3(), -1);
  EXPECT_EQ(answers.abPerfectLineOptimization().numSongsToOnboardingAP, 3);
  // Each entry of listData is a text that itself holds JSON, hence the escaped quotes in the data
  // passed in.
  const auto all = [](const char* name, const char* data) {
    return std::string(R"({"applyFor": "all", "abName": ")") + name + R"(", "listData": [)" + data + "]}";
  };
  Start(all("AB_COSMETIC_SHOP", R"("{\"enable\": false, \"requiredME\": 4}")") + "," +
        all("AB_NEXT_EVOLUTION_2", R"("{\"isUsingLeaderboard\": true, \"isUsingMission\": true}")") + "," +
        all("AB_NO_AD_NUM_ME_START", R"("five")") + "," + all("AB_KVB", R"("{\"enable\": true}")"));
  // Being in the test switches the shop on although its data says false, while requiredME is taken
  // from the data.
  EXPECT_TRUE(answers.EnableCosmeticShop());
  EXPECT_EQ(answers.CosmeticShop().requiredME, 4);
  // "five" is not a number, so the answer is the same 0 as without a test.
  EXPECT_EQ(answers.ABTestNoISNumMeStart(), 0);
  EXPECT_TRUE(answers.ABTestKVB().enable);
  EXPECT_EQ(localSink().userProperty("kvb"), "True");
  const AbTestNextEvolution& combined = answers.ABTestNextEvolution();
  // The combined answer isn't a plain copy of the data: the booster is on without being named
  // there, and the mission is off although the data asks for it. The GM_ preference below switches
  // the mission on at the next call, without a restart.
  EXPECT_TRUE(combined.isUsingLeaderboard && combined.isUsingBooster);
  EXPECT_FALSE(combined.isUsingMission || combined.isUsingTournament || answers.IsPlaylistEnabled());
  preferences().SetInt("GM_isUsingMission", 1);
  EXPECT_TRUE(answers.ABTestNextEvolution().isUsingMission);
}

TEST(Conditions, AskForThePlayersState) {
  TestApp app;
  Start(R"({"applyFor": "all", "abName": "AB_KVB", "focusOp": 1})");
  preferences().SetInt("CACHE_DAY_INSTALL_0H", 3);
  // The stored counter runs one ahead, so 10 reads as song_start 9. That is why "$ge" 10 fails
  // here and holds once 11 is stored.
  preferences().SetInt("accumulated_count_song_start", 10);  // it was sent nine times
  const auto matches = [](std::string_view condition) {
    return dovik::JsonExpression::JsonExpressionEvaluator::IsMatch(condition);
  };
  // An empty "$and" holds and an empty "$or" doesn't. A counter never stored reads as 0, and a
  // test without an option as -1, which makes the "$lt" 0 case true. Keys side by side are not
  // joined by "and": the last case matches although song_start is 9, not 1.
  const std::pair<const char*, bool> cases[] = {
      {"{}", true},
      {"[]", true},
      {R"({"$and": []})", true},
      {R"({"$or": []})", false},
      {R"({"$ge": {"song_start": 10}})", false},
      {R"({"song_start": 9})", true},
      {R"({"song_end": 0})", true},
      {R"({"$daydiff": 3})", true},
      {R"({"$ab.AB_KVB": 1})", true},
      {R"({"$lt": {"$ab.AB_UNHEARD": 0}})", true},
      {R"({"$and": [{"$gt": {"$daydiff": 2}}, {"$not": {"$le": {"$daydiff": 2}}}]})", true},
      {R"({"$or": [{"$daydiff": 1}, {"$daydiff": 3}]})", true},
      {R"({"$daydiff": 3, "song_start": 1})", true},
  };
  for (const auto& [condition, match] : cases) EXPECT_EQ(matches(condition), match) << condition;
  EXPECT_TRUE(app.problems().empty());
  preferences().SetInt("accumulated_count_song_start", 11);
  EXPECT_TRUE(matches(R"({"$ge": {"song_start": 10}})"));

  std::string deep = R"({"$daydiff": 3})";
  // A hundred negations cancel out, so a full evaluation would be true. The false expected below
  // shows that nesting this deep is refused.
  for (int i = 0; i < 100; ++i) deep = R"({"$not": )" + deep + "}";
  for (const char* broken :
       {R"({"$and": 5})", R"({"$not": {"$ge": 5}})", R"({"song_start": "9"})", "{", "5", deep.c_str()}) {
    // A condition that can't be evaluated is false as a whole. In {"$not": {"$ge": 5}} the inner
    // failure must not be turned into a match.
    EXPECT_FALSE(matches(broken));
  }
  // One problem for each of the six broken conditions; the valid ones above reported none.
  EXPECT_EQ(app.problems().size(), 6u);
}

TEST(Experiments, DrawOlderOptionsOnce) {
  TestApp app;
  ABTestManager& answers = *ABTestManager::Instance();
  // 120 is above 100 and so always wins over 50. Repeating the call under the same key reports no
  // change, while weights that favour the other place do.
  EXPECT_EQ(ABTestManager::GetIndexRandom({50, 120}, "key").index, 1);
  EXPECT_FALSE(ABTestManager::GetIndexRandom({50, 120}, "key").changed);
  EXPECT_TRUE(ABTestManager::GetIndexRandom({150, 20}, "key").changed);
  GameConfigModel& configs = *ConfigManager::Instance()->configs;
  configs.percentShop = 100;
  configs.abTestPercent_Aug2Themes = {0, 0, 100};
  EXPECT_EQ(answers.ABShop_Sep_1(), 1);
  answers.ABThemes();
  // The weights are turned round after the first draw. Both answers must stay, since the player
  // keeps the option drawn first.
  configs.percentShop = 0;
  configs.abTestPercent_Aug2Themes = {100};
  EXPECT_EQ(answers.ABShop_Sep_1(), 1);
  answers.ABThemes();
  EXPECT_EQ(answers.currThemes, ABSceneThemesAug2::Op2);
  EXPECT_EQ(ABSmoothnessManager::Instance()->VolumeAt(9.8f), 0.75f);
  EXPECT_EQ(ABSmoothnessManager::Instance()->VolumeAt(1), 1);
}

TEST(Experiments, SuggestSongs) {
  using Kind = SongSuggestionOption::SuggestionOption;
  // The data reads "kind;number;list". Two parts are enough to be in the test, and a number that
  // can't be read becomes 0. An unknown kind falls back to Ab_levelpopup, a fourth part leaves the
  // list empty, and a lone kind is ignored altogether.
  const struct {
    const char* data;
    bool isIn;
    Kind kind;
    int songs;
    const char* list;
  } cases[] = {{"Ab_removelevel;four", true, Kind::Ab_removelevel, 0, ""},
               {"Ab_removecomplete;4;list", true, Kind::Ab_removecomplete, 4, "list"},
               {"other;4;list;more", true, Kind::Ab_levelpopup, 4, ""},
               {"Ab_removelevel", false, Kind::Ab_levelpopup, 0, ""}};
  for (const auto& c : cases) {
    TestApp app;
    // The answer given before the tests are drawn must not stick, or the checks after Start()
    // would still see it.
    EXPECT_FALSE(ConfigManager::Instance()->SongSuggestionOption().isInAbtest);  // asked too early
    Start(R"({"applyFor": "all", "abName": "AB_SONG_SUGGESTION", "listData": [")" + std::string(c.data) +
          "\"]}");
    const SongSuggestionOption& option = ConfigManager::Instance()->SongSuggestionOption();
    EXPECT_EQ(option.isInAbtest, c.isIn) << c.data;
    EXPECT_EQ(option.optionSuggest, c.kind) << c.data;
    EXPECT_EQ(option.numberSongSuggest, c.songs) << c.data;
    EXPECT_EQ(option.urlSongList, c.list) << c.data;
  }
}
