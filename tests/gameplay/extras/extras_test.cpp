// What a run brings beside its notes.

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "game_content.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/end_loop_bonus.h"
#include "gameplay/extras/fever_mode_controller.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/played_field.h"
#include "gameplay/scoring/counter.h"
#include "gameplay/scoring/star_crown_manager.h"

namespace {

void EnterFeverTest(const char* data) {
  auto model = std::make_shared<AbTestModel>();
  model->abName = "AB_FEVER_MODE5";
  model->listData = {data};
  AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
}

}  // namespace

TEST(Fever, BeginsWithAStreakAndEndsWithIt) {
  const struct {
    const char* data;
    int begins;  // 0: never
  } cases[] = {{"25|off", 25}, {"25|on", 0}, {"x|off", 30}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.data);
    PlayedField play;
    EnterFeverTest(each.data);
    auto& fever = SceneObject::Make("Fever").Add<FeverModeController>();
    int begins = 0;
    for (int streak = 0; streak < 40 && !begins; ++streak) {
      fever.CheckFeverModeCondition(streak);
      if (fever.IsInFever()) begins = streak;
    }
    EXPECT_EQ(begins, each.begins);
    if (!begins) continue;
    fever.CheckFeverModeCondition(0);
    EXPECT_FALSE(fever.IsInFever());
    fever.CheckFeverModeCondition(begins);
    play.field->OnGameSetUp();  // the next play begins calm
    EXPECT_FALSE(fever.IsInFever());
  }
}

TEST(ShieldStock, TakesAllMistakesOfSomeSeconds) {
  MakeGameContent();
  PlayedField play;
  const SceneObject& extras =
      Instantiate(*LoadResource<Template>("templates/extras/Extras"), &play.field->cam->object());
  auto& shield = *extras.Find("Shield")->Get<ShieldActivation>();
  EXPECT_FALSE(shield.ActivateShield());
  shield.BoostedShields = 2;
  shield.Setup();
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_EQ(shield.RemainingShields(), 1);
  EXPECT_FLOAT_EQ(shield.SecondsLeft(), 5.65f);
  EXPECT_EQ(extras.Find("Shield/Arc/Seconds")->Get<TextRenderer>()->text, "5");
  shield.CountDownShield(5.7f);
  EXPECT_FALSE(shield.IsShieldActive());
  EXPECT_TRUE(shield.ActivateShield());
  shield.CountDownShield(6);
  EXPECT_FALSE(shield.ActivateShield());
  shield.SetupShieldOneTime();
  EXPECT_TRUE(shield.ActivateShield());
  EXPECT_FLOAT_EQ(shield.SecondsLeft(), 5.325f);
}

TEST(BonusRows, FollowTheLastNoteAndPayWhatIsHit) {
  MakeGameContent();
  for (const bool isPlayed : {true, false}) {
    bool hasEnded = false;
    PlayedField play;
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    ConfigManager::Instance()->configsFrb->defaultConfig.endLoopBonusConfig = {true, "coin", 5};
    SceneObject& rows = SceneObject::Make("Rows");
    rows.SetActive(false);
    auto& bonus = rows.Add<EndLoopBonusControl>();
    *static_cast<Ref<Template>*>(TypeInfo::Of<EndLoopBonusControl>()->FindField("tile")->In(&bonus)) =
        LoadResource<Template>("templates/extras/BonusTile");
    rows.SetActive(true);
    play.AddTaps(4, 1, 0.5f);
    play.songLength = 3;
    play.field->SetAutoplay(true);
    play.Start();
    play.app.step();
    int keys = 0;
    for (const int row : bonus.rows()) keys += row;
    EXPECT_EQ(keys, 5);
    play.field->OnEndGame.Add([&] { hasEnded = true; });
    ASSERT_TRUE(play.app.runUntil([&] { return bonus.IsActiveBonusTime(); }, 10));
    play.field->SetAutoplay(isPlayed);
    ASSERT_TRUE(play.app.runUntil([&] { return !bonus.IsActiveBonusTime(); }, 13));
    EXPECT_FALSE(hasEnded && isPlayed);
    EXPECT_EQ(counter().coin_collected, isPlayed ? 5 : 0);
    EXPECT_TRUE(play.app.runUntil([&] { return hasEnded; }, 10));
  }
}

TEST(BonusBoxes, AreDrawnFromTheirPartsOfTheSong) {
  MakeGameContent();
  PlayedField play;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  SceneObject& gifts = SceneObject::Make("Gifts");
  auto& boxes = gifts.Add<BonusTileManager>();
  const struct {
    std::array<int, 7> points;
    std::array<std::pair<int, int>, 3> ranges;
  } cases[] = {{{0, 40, 80, 120, 161, 241, 362}, {{{5, 120}, {120, 161}, {161, 241}}}},
               {{0, 1, 2, 3, 3, 9, 12}, {{{-1, 0}, {-1, 0}, {3, 9}}}}};
  for (const auto& each : cases) {
    StarCrownManager::Instance()->pointToNextStar = each.points;
    boxes.OnSetupBonusTile();
    ASSERT_EQ(boxes.chosenTiles().size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
      EXPECT_GE(boxes.chosenTiles()[i], each.ranges[i].first);
      EXPECT_LT(boxes.chosenTiles()[i], each.ranges[i].second);
    }
  }
}
