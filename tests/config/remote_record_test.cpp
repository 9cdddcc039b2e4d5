/*
 * Checks the remote record by itself, without a fetch: Read() turns a JSON document into a
 * GameConfigFirebase, and the tests look at defaults, conversions and answers worked out from
 * several fields. Some parts are kept as JSON and turned into a feature's own type only when asked
 * for through As(). Other answers also depend on preferences, so those tests change the
 * preferences between questions.
 */
#include <gtest/gtest.h>

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/tutorial_flow_config.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "game.h"

namespace {

std::shared_ptr<GameConfigFirebase> Read(const char* document) {
  return GameConfigFirebase::Read(Json::Parse(document).value);
}

// A type the record knows nothing about. Its defaults differ from zero values, so a field that was
// left alone can be told from one that was cleared.
struct Flow {
  bool phases = false, freeRecmd = true;
  int count = 3;
};

}  // namespace

DESCRIBE(Flow) {
  field("phases", &Flow::phases);
  field("freeRecmd", &Flow::freeRecmd);
  field("count", &Flow::count);
}

TEST(RemoteRecord, HoldsEveryKeyAndItsDefaults) {
  TestApp app;
  // Adding or removing a described field has to be matched here.
  EXPECT_EQ(TypeInfo::Of<GameConfigFirebase>()->fields().size(), 196u);
  const auto record = Read("{}");
  EXPECT_EQ(record->maxContinuePerGame, 6);
  EXPECT_EQ(record->globalConfig.limit_time_show_ad_tutorial, 30);
  EXPECT_FALSE(record->songlist_ota_url);
  // These defaults are JSON held in texts, so a typing slip in one would only show when it is
  // parsed.
  EXPECT_EQ(Json::Parse(record->demographic_data).value["listGroupOfQuestion"].size(), 3u);
  EXPECT_EQ(Json::Parse(record->rewardTemplate).value.size(), 5u);
  EXPECT_EQ(Json::Parse(record->missionTemplate2).value.size(), 7u);
  EXPECT_TRUE(app.problems().empty());
}

TEST(RemoteRecord, TakesValuesAsTheSourceSendsThem) {
  TestApp app;
  const auto record = Read(R"({"maxContinuePerGame": "12", "useOfferWall": "false", "coinPerTile": "0.5",
      "songlist_ota_url": "", "sr_config": {"NotiDay": 2}, "sotd_config": {"quantity": 3},
      "globalConfig": {"timeoutLogin": 5}, "coins_exchange_prices": [7], "nobody": 1})");
  EXPECT_EQ(record->maxContinuePerGame, 12);
  EXPECT_FALSE(record->useOfferWall);
  EXPECT_EQ(record->coinPerTile, 0.5f);
  // An empty text counts as a value: the field is set, unlike in the record read from {}.
  EXPECT_EQ(record->songlist_ota_url, "");
  EXPECT_TRUE(record->sr_config_);
  // The field is a text, so an object sent for it is kept as compact JSON. The key "nobody" has no
  // field and is passed over without a problem.
  EXPECT_EQ(record->sotd_config, R"({"quantity":3})");
  EXPECT_EQ(record->globalConfig.timeoutLogin, 5);
  EXPECT_EQ(record->globalConfig.waittingShowAds, 3);
  EXPECT_EQ(record->coins_exchange_prices, std::vector{7});
  EXPECT_TRUE(app.problems().empty());
}

// Texts that can't be read leave the bonus after a loop as it is.
TEST(RemoteRecord, HoldsTheBonusOfALoop) {
  TestApp app;
  const auto bonus = [](const char* document) {
    // Copied, because the record returned by Read() is gone at the end of this statement.
    const EndLoopBonusConfig read = Read(document)->defaultConfig.endLoopBonusConfig;
    return WriteJson(read).Dump();
  };
  const std::string usual = R"({"enable":false,"bonus_type":"diamond","number":0})";
  EXPECT_EQ(
      bonus(
          R"({"defaultConfig": {"endLoopBonusConfig": {"enable": true, "bonus_type": "coin", "number": 12}}})"),
      R"({"enable":true,"bonus_type":"coin","number":12})");
  // The last text lacks its outer closing brace. Nothing of it is used, not even the complete
  // inner object with the 12.
  for (const char* text : {R"({})", R"({"defaultConfig": {"endLoopBonusConfig": "twelve"}})",
                           R"({"defaultConfig": "{\"endLoopBonusConfig\": {\"number\": 12}"})"})
    EXPECT_EQ(bonus(text), usual) << text;
}

TEST(RemoteRecord, LendsAFeatureItsOwnSettings) {
  TestApp app;
  const auto record = Read(R"({"TutorialFlow": {"phases": "true", "later": 1}})");
  Flow& flow = record->TutorialFlow.As<Flow>();
  EXPECT_TRUE(flow.phases && flow.freeRecmd);
  // As() hands out the same object each time, so the change is visible to the next caller and in
  // what is written.
  flow.count = 4;
  EXPECT_EQ(record->TutorialFlow.As<Flow>().count, 4);
  // Writing merges the typed fields into the JSON that came: "later", unknown to Flow, survives,
  // and the fields that weren't sent are added after it.
  EXPECT_EQ(WriteJson(*record)["TutorialFlow"].Dump(),
            R"({"phases":true,"later":1,"freeRecmd":true,"count":4})");
  EXPECT_EQ(Read(R"({"sr_config": {"NotiDay": 2}})")->sr_config_.As<sr_config>().NotiDay, 2);
  const auto listed =
      Read(R"({"tutorialSongList": "[{\"id\": 3, \"name\": \"Easy\", \"song_ids\": [4, 7]}]"})");
  // A reference into the record, which listed keeps alive while the list is read.
  const auto& lists = listed->TutSongList<TutorialSongList>();
  ASSERT_EQ(lists.size(), 1u);
  EXPECT_EQ(lists[0].song_ids, (std::vector{4, 7}));
  // An absent part is false when tested, but As() still yields an object with the defaults of its
  // type, so callers need no check first.
  EXPECT_FALSE(record->decadeTutorial);
  EXPECT_EQ(record->decadeTutorial.As<Flow>().count, 3);
}

TEST(RemoteRecord, AnswersWhatIsWorkedOut) {
  TestApp app;
  const auto plain = Read("{}");
  EXPECT_EQ(plain->FreeReviveCount() + plain->SongFailCount() + plain->RevivePackageVariant(), 4);
  EXPECT_EQ(plain->GetLongNoteHapticSetting().intensity, 0.4f);
  const auto record = Read(R"({"revive_ui": {"color": "GREEN"}, "revive_package": {"type": "song_ap"},
      "longNoteHaptic": {"intensity": 1}, "defaultConfig": {"enable_haptic_tile": "Heavy"},
      "logV2Config": "ads , dev"})");
  EXPECT_TRUE(record->abReviveUI().IsGreenColor);
  EXPECT_EQ(record->RevivePackageVariant(), 2);
  EXPECT_EQ(record->GetLongNoteHapticSetting().intensity, 1);
  // The document sets the intensity alone, and the interval it leaves out is 0.
  EXPECT_EQ(record->GetLongNoteHapticSetting().interval, 0);
  EXPECT_EQ(app.logged("Heavy undefined"), 1);
  // The names are split at the commas and trimmed, and two fixed ones are appended after them.
  EXPECT_EQ(record->GetLogV2Config(),
            (std::vector<std::string>{"ads", "dev", "event_analytics", "log_config"}));

  preferences().SetInt("GM_ShowSongRewardInBattleResult", 1);
  EXPECT_TRUE(record->ShowSongRewardInBattleResult());
  // Only a sensible switch value counts: 1 turns the reward on, while 5 is treated as off.
  preferences().SetInt("GM_ShowSongRewardInBattleResult", 5);
  EXPECT_FALSE(record->ShowSongRewardInBattleResult());
}

TEST(RemoteRecord, HasASongOfTheDayWhateverItSays) {
  // An empty text and "null" mean that nothing was set and give the defaults silently. Text that
  // is damaged or isn't an object gives the same defaults with one problem.
  const std::tuple<const char*, int, int> cases[] = {
      {"", 40, 0}, {"null", 40, 0}, {R"({"quantity": 3})", 3, 0}, {"{", 40, 1}, {"5", 40, 1}};
  for (const auto& [text, songs, errors] : cases) {
    TestApp app;
    ConfigManager::Instance()->configsFrb->sotd_config = text;
    EXPECT_EQ(ConfigManager::Instance()->configSOTD().quantity, songs) << text;
    EXPECT_TRUE(ConfigManager::Instance()->configSOTD().enabled);
    // The settings were asked for twice above, so a single problem also shows that the text isn't
    // read again for each question.
    EXPECT_EQ(app.problems().size(), size_t(errors)) << text;
  }
}

TEST(RemoteRecord, PicksTheValueOfTheVersion) {
  TestApp app;
  // The first step that the version reaches decides: 3.0.9 is below 310 but not below 300, so it
  // takes the second value. A version below all steps gets the last one's value, as 2.9 does. A
  // version that isn't a number, or an empty list, gives false.
  const struct {
    const char* steps;
    const char* version;
    bool value;
  } cases[] = {{R"([{"version": 310, "value": true}, {"version": 300, "value": false}])", "3.0.9", false},
               {R"([{"version": 310, "value": true}, {"version": 300, "value": false}])", "3.1.0", true},
               {R"([{"version": 310, "value": false}, {"version": 300, "value": true}])", "2.9", true},
               {R"([{"version": 999, "value": true}])", "1.0.0", true},
               {R"([{"version": 999, "value": true}])", "beta", false},
               {"[]", "1.0.0", false}};
  for (const auto& c : cases) {
    BoolConfigByVersion switched;
    ReadJsonText(std::string(R"({"configs": )") + c.steps + "}", switched);
    EXPECT_EQ(switched.GetValueGreaterEqualTo(c.version), c.value) << c.steps << c.version;
  }
}

TEST(RemoteRecord, SwitchesPartsOfThePlayOnAsThePlayerGoes) {
  TestApp app;
  // The first word switches the part on and the rest says from which count. A condition without a
  // number holds from 0, while a missing or unknown condition never holds.
  const struct {
    const char* criteria;
    int from;  // how many starts; -1: it is never active
  } cases[] = {{"enable,me_start:3", 3}, {"1,me_start:3", 3},        {"enable", -1},
               {"enable,me_start", 0},   {"disable,me_start:0", -1}, {"enable,unheard:0", -1}};
  for (int starts = 0; starts < 5; ++starts) {
    preferences().SetInt("me_start", starts);
    for (const auto& c : cases) {
      EXPECT_EQ(NewGameplayCriteria(c.criteria, true).IsEnable(), c.from >= 0 && starts >= c.from)
          << c.criteria << " " << starts;
      // The general switch passed as false overrules even a condition that is met.
      EXPECT_FALSE(NewGameplayCriteria(c.criteria, false).IsEnable());
    }
  }
  // Unique songs are counted from a stored list, not a number: two entries meet the 2.
  preferences().SetText("song_tap_unique", R"(["4", "9"])");
  EXPECT_TRUE(NewGameplayCriteria("true,unique_song_start:2", true).IsEnable());

  const auto record = Read(R"({"newGameplayConfig": {"generalEnabled": true}})");
  NewGameplayConfig& parts = record->MusicalizationConfig();
  EXPECT_FALSE(parts.Pitch().IsEnable());
  preferences().SetText("GM_Pitch", "enable,song_start:0");
  // The criteria were already worked out by the first Pitch() call and are kept. The new
  // preference takes effect only after Reset().
  EXPECT_FALSE(parts.Pitch().IsEnable());
  parts.Reset();
  EXPECT_TRUE(parts.Pitch().IsEnable());
}
