#include <gtest/gtest.h>

#include "config/files/game_config_model.h"
#include "config/files/game_version_model.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"

using namespace engine;

TEST(GameConfigFile, KeepsDefaultsForWhatItLeavesOut) {
  TestApp app;
  GameConfigModel configs;
  ASSERT_TRUE(ReadJsonText(R"({"SCORE_GREAT": 4, "coins_exchange_values": [], "unknown": 1})", configs));
  EXPECT_EQ(configs.SCORE_GREAT, 4);
  EXPECT_EQ(configs.SCORE_PERFECT, 5);
  EXPECT_TRUE(configs.coins_exchange_values.empty());
  EXPECT_EQ(configs.listABSmooth, (std::vector{82, 6, 6, 6}));
  EXPECT_EQ(configs.localizeConfig.size(), 14u);
  EXPECT_EQ(configs.localizeConfig[9], "Chinese (Simplified)#icon/china.png");
  EXPECT_TRUE(app.problems().empty());
}

TEST(GameConfigFile, FindsTheAddressForACountry) {
  LinkConfig links("all");
  links.listData.push_back({"vietnam", "vn"});
  EXPECT_EQ(links.GetDataWithCoutryCode("vn")->url, "vietnam");
  EXPECT_EQ(links.GetDataWithCoutryCode("VN")->url, "all");
  EXPECT_EQ(LinkConfig().GetDataWithCoutryCode("vn"), nullptr);
}
