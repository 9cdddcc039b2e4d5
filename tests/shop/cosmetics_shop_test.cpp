// What can be worn while playing: the table, and how far the player has come.

#include "shop/cosmetics/config_cosmetics_shop.h"

#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "presentation/presentation_questions.h"

TEST(CosmeticsShop, ShipsWhatTheThemesAreMadeOf) {
  PlayedRun run;
  const ConfigCosmeticsShop& table = *ConfigManager::Instance()->CosmeticsShop;
  EXPECT_EQ(table.TileSets().size(), table.Themes().size());
  for (const auto& row : table) {
    SCOPED_TRACE(row->name);
    EXPECT_TRUE(HasResource((row->IsTileSet() ? "tilesets/" : "themes/") + row->urlData));
    EXPECT_EQ(row->amount > 0, row->currencyType == "ad");
  }
  EXPECT_EQ(AskedByPresentation().tilesOfShop(102), "") << "nobody is in the experiment";
}

TEST(CosmeticsShop, HasItsDefaultsWhateverItIsGiven) {
  TestApp app;
  ConfigCosmeticsShop table;
  EXPECT_EQ(table.GetTileById(7)->id, 101);
  const std::string header =
      "id\ttype\tname\tposition\turlIcon\turlPreview\turlData\tcurrencyType\tamount\ttag\n";
  ASSERT_TRUE(table.AppendConfigFromData(header + "300\t2\tsky\t1\t\t\tsky\tad\t5\t\n"));
  EXPECT_EQ(table.GetThemeById(300)->name, "sky");  // all but tiles are themes
  EXPECT_EQ(table.GetThemeById(9)->id, 201);
  EXPECT_EQ(table.GetTileById(300)->id, 101);
  EXPECT_EQ(table.GetCosmeticById(9), nullptr);
}

TEST(CosmeticsShop, CountsVideosForAnItem) {
  TestApp app;
  ShopData& shop = PlayerDataService::Instance()->GetPlayerData().ShopData();
  EXPECT_EQ(shop.GetProgressInPercentage(102, 5), 0);
  for (int video = 0; video < 3; ++video) shop.UpdateProgressAd(102);
  EXPECT_EQ(shop.GetItemProgress(102), 3);
  EXPECT_FLOAT_EQ(shop.GetProgressInPercentage(102, 5), 0.6f);
  shop.ForceFullUnlock(102);
  shop.UpdateProgressAd(102);  // one more changes nothing
  EXPECT_EQ(shop.GetItemProgress(102), ShopData::kGivenInFull);
  EXPECT_EQ(shop.shopItemProgress.size(), 1u);
}
