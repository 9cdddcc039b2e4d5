// How many times a point counts.

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/multiplier_system.h"

TEST(Multiplier, AddsUpAndNeverCountsInBattles) {
  TestApp app;
  PlayerDataModel& player = Profile();
  player.multiplier = 3;
  player.Inventory().infMultiplier = 0.5f;
  multiplierSystem().BoostedMultiplier = 1;
  EXPECT_EQ(AskedByProfile().totalMultiplier(), 1) << "it is off";
  auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_NEXT_EVOLUTION";
  test->listData = {R"({"isUsingMultiplier": true})"};
  AbtestController::Instance()->listAllAbtestModel.push_back(std::move(test));
  // The parts are added, 3 + 0.5 + 1 = 4.5, and the half makes it 5 rather than being dropped.
  EXPECT_EQ(AskedByProfile().totalMultiplier(), 5);
  player.multiplier = 25;
  // 25 + 0.5 + 1 is 26.5, which the limit holds at 20 until maxMultiplier is set to 10.
  EXPECT_EQ(MultiplierSystem::CurrentMultiplier(), 20);
  ConfigManager::Instance()->configsFrb->maxMultiplier = 10;
  EXPECT_EQ(MultiplierSystem::CurrentMultiplier(), 10);
  // The parts and the test that turns them on stay as they are, so the play type alone brings the
  // answer back to 1.
  GlobalService::Instance()->CurrentSongPlayType = "battle_mode";
  EXPECT_EQ(AskedByProfile().totalMultiplier(), 1);
}
