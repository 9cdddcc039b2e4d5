/*
 * Checks how tile settings from the remote config replace the built-in ones. TileConfig::Current
 * gives the defaults until configsFrb is set, and is asked again afterwards for the new values.
 */
#include "gameplay/tiles/tile_config.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"

TEST(TileConfig, TakesItsColoursFromAfar) {
  TestApp app;
  EXPECT_EQ(TileConfig::Current().sliderFill, 1.25f);
  EXPECT_FALSE(TileConfig::Current().GetHolderConfig());

  ConfigManager::Instance()->configsFrb =
      GameConfigFirebase::Read(Json::Parse(R"({"defaultConfig": {"tileConfig": {
      "sliderFill": 2, "tiles": [
        {"type": "holder", "colors": ["#F00", "no colour", "", "blue"], "holdColor": "#FFFFFF80"},
        {"type": "holder", "colors": ["#0F0"]}]}}})")
                                   .value);
  TileConfig& config = TileConfig::Current();
  EXPECT_EQ(config.sliderFill, 2);
  // Texts that aren't colours are left out and the rest keep their order, so four entries give
  // two. Of the two holder entries the first is used.
  EXPECT_EQ(config.GetHolderConfig()->Colors(), (std::vector<Colour>{{1, 0, 0}, {0, 0, 1}}));
  // 0x80 is 128 of 255, about 0.502, hence the tolerance.
  EXPECT_NEAR(config.GetHolderConfig()->HoldColor().a, 0.5f, 0.01f);
  // An entry without a holdColor falls back to the default colour.
  EXPECT_EQ(config.tiles[1].HoldColor(), Colour());
}
