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
#include "gameplay/extras/skip_tile_effect.h"
#include "gameplay/played_field.h"
#include "gameplay/scoring/counter.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "presentation/hud/score_markers.h"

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

TEST(ScoreMarkers, LieOnTheTileThatReachesAScore) {
  MakeGameContent();
  const struct {
    int best;
    std::vector<InfoPlayerInSong> others;
    std::vector<int> marked;
  } cases[] = {{99, {}, {}},
               {500, {}, {500}},
               {0, {{"a", "Ada", 80}, {"b", "Bo", 150}, {"c", "Cy", 170}, {"d", "Di", 300}}, {150, 300}}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.best);
    PlayedField play;
    play.row->id = 7;
    PlayerDataService::Instance()->GetPlayerData().UpdateSongDataScore(7, 1, 0, each.best, false, "");
    const SceneObject& extras =
        Instantiate(*LoadResource<Template>("templates/extras/Extras"), &play.field->cam->object());
    extras.Get<ProgessFriendPointInTile>()->listPlayer = each.others;
    const SceneObject& card = *extras.Find("Best/Card");
    play.app.step();
    play.AddTaps(120, 1, 0.2f);
    play.field->SetAutoplay(true);
    play.Start();
    std::vector<int> marked;
    play.field->OnTileHit_PointerDown.Add([&](TileBase& tile, Vec3) {
      const auto* const touched = dynamic_cast<TileShort*>(&tile);
      if (!touched || !touched->avtRer->object().IsActive()) return;
      const int next = each.marked.at(marked.size());
      EXPECT_NEAR(counter().score, next, 30);
      EXPECT_EQ(card.Find("Score")->Get<TextRenderer>()->text, std::to_string(next));
      marked.push_back(next);
    });
    play.app.runUntil([] { return counter().score > 550; }, 60);
    EXPECT_EQ(marked, each.marked);
    EXPECT_FALSE(card.IsActive());
  }
}

TEST(CheckpointFilm, ArrivesWithTheSameWhetherWatchedOrNot) {
  MakeGameContent();
  for (const bool isWatched : {true, false}) {
    PlayedField play;
    SceneObject& place = SceneObject::Make("Film");
    place.SetActive(false);
    Template& made = *LoadResource<Template>("templates/extras/Film");
    auto& film = *Instantiate(made, &place).Get<SkipTileEffect>();
    *static_cast<Ref<IncreaseScoreInGame>*>(TypeInfo::Of<SkipTileEffect>()->FindField("scoreInGame")->In(&film)) =
        play.field->object().Get<IncreaseScoreInGame>();
    place.SetActive(true);
    play.field->film = film;
    play.AddTaps(5, 1, 1);
    play.Setup();
    int ready = 0;
    EXPECT_TRUE(play.field->StartSkipGameToCheckPoint({"7", 900, 5}, [&] { ++ready; }));
    play.app.step(30);
    EXPECT_FALSE(play.field->isPlaying);
    if (!isWatched) play.Press(1, Vec3());
    ASSERT_TRUE(play.app.runUntil([&] { return play.field->isPlaying; }, isWatched ? 3 : 0.1f));
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(counter().score, 900);
    EXPECT_EQ(play.field->currentLoop, 2);
  }
}
