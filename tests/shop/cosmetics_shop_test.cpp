// What can be worn while playing: the table, and how far the player has come.

#include "ads/ad_helper.h"
#include "ads/reports/ads_analytics_helper.h"
#include "catalogue/config_cosmetics_shop.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "game_content.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "services/ad_mediation.h"
#include "shop/cosmetics/cosmetic_previews.h"
#include "shop/cosmetics/reward_cosmetic_shop.h"
#include "shop/cosmetics/ugui_shop.h"

namespace {

// A player of the experiment in the shop. The tiles of CIRCULAR are a gift.
struct CosmeticsRun : PlayedRun {
  // The experiment is entered before the shop is made, with 106 named as the reward tile, so the
  // items are built under its rules. The half second afterwards lets the shop fill its lists,
  // since the tests ask for items straight away.
  CosmeticsRun() {
    Enter("AB_COSMETIC_SHOP", R"({"idRewardTile": 106})");
    AdHelper::Instance();  // from now on videos are fetched
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    shop = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Shop"), &canvas).Get<UGUI_Shop>();
    app.run(0.5);
  }
  // The search takes in hidden items too, because the gift 106 is looked up while it is still
  // inactive. Items without a model are passed over. An unknown id throws, so callers can use the
  // reference without a check.
  ShopItem& Item(int id) const {
    for (const ShopItem* const item : shop->object().GetAllInChildren<ShopItem>(true))
      if (item->model && item->model->id == id) return *item->object().Get<ShopItem>();
    throw std::runtime_error("no item " + std::to_string(id));
  }
  // The ids of what is marked as chosen.
  std::string Chosen() const {
    // An item counts when its toggle is on and its checkmark is active. Tiles come before
    // backgrounds and each id is followed by a space, so tile 101 with background 201 reads "101
    // 201 ".
    std::string ids;
    for (const UGUI_Shop::Kind* const kind : {&shop->tiles, &shop->backgrounds})
      for (const Ref<ShopItem>& item : kind->items)
        if (item->toggle->IsOn() && item->checkmarkIcon->IsActive())
          ids += std::to_string(item->model->id) + " ";
    return ids;
  }
  ShopData& Owned() const { return Profile().ShopData(); }
  Ref<UGUI_Shop> shop;
};

}  // namespace

TEST(CosmeticsShop, ShipsWhatTheThemesAreMadeOf) {
  PlayedRun run;
  const ConfigCosmeticsShop& table = *ConfigManager::Instance()->CosmeticsShop;
  EXPECT_EQ(table.TileSets().size(), table.Themes().size());
  for (const auto& row : table) {
    SCOPED_TRACE(row->name);
    EXPECT_TRUE(HasResource((row->IsTileSet() ? "tilesets/" : "themes/") + row->urlData));
    // This holds in both directions: a row with a positive amount must be priced in "ad", and a
    // row priced in "ad" must have a positive amount.
    EXPECT_EQ(row->amount > 0, row->currencyType == "ad");
  }
  EXPECT_EQ(TilesToWear(102), "") << "nobody is in the experiment";
}

TEST(CosmeticsShop, HasItsDefaultsWhateverItIsGiven) {
  TestApp app;
  ConfigCosmeticsShop table;
  // The table has no rows yet, so the default tile 101 doesn't depend on loaded data.
  EXPECT_EQ(table.GetTileById(7)->id, 101);
  const std::string header =
      "id\ttype\tname\tposition\turlIcon\turlPreview\turlData\tcurrencyType\tamount\ttag\n";
  ASSERT_TRUE(table.AppendConfigFromData(header + "300\t2\tsky\t1\t\t\tsky\tad\t5\t\n"));
  EXPECT_EQ(table.GetThemeById(300)->name, "sky");  // all but tiles are themes
  EXPECT_EQ(table.GetThemeById(9)->id, 201);
  // 300 is in the table by now, but as a theme. Asking for a tile by that id therefore gives the
  // default 101, not the row.
  EXPECT_EQ(table.GetTileById(300)->id, 101);
  // Unlike the two getters by kind, this one has no default to fall back on, so its callers must
  // expect null.
  EXPECT_EQ(table.GetCosmeticById(9), nullptr);
}

TEST(CosmeticsShop, CountsVideosForAnItem) {
  TestApp app;
  ShopData& shop = Profile().ShopData();
  EXPECT_EQ(shop.GetProgressInPercentage(102, 5), 0);
  for (int video = 0; video < 3; ++video) shop.UpdateProgressAd(102);
  EXPECT_EQ(shop.GetItemProgress(102), 3);
  // Despite the name the result is a fraction: 3 videos of 5 give 0.6, not 60.
  EXPECT_FLOAT_EQ(shop.GetProgressInPercentage(102, 5), 0.6f);
  shop.ForceFullUnlock(102);
  shop.UpdateProgressAd(102);  // one more changes nothing
  EXPECT_EQ(shop.GetItemProgress(102), ShopData::kGivenInFull);
  // The updates and the full unlock all went to one entry for 102.
  EXPECT_EQ(shop.shopItemProgress.size(), 1u);
}

TEST(CosmeticsShop, OpensAnItemWithVideosAndWearsIt) {
  CosmeticsRun run;
  EXPECT_EQ(run.Chosen(), "101 201 ");
  EXPECT_FALSE(run.shop->btnAd->IsActive());
  // Two videos are booked directly in the player's data, which is why the button below starts at
  // "2/5" and three more videos are enough.
  for (int video = 0; video < 2; ++video) run.Owned().UpdateProgressAd(206);
  run.shop->backgrounds.tab->toggle().SetOn(true);
  run.app.run(0.2);
  run.Item(206).toggle->SetOn(true);
  run.app.run(0.2);
  EXPECT_EQ(run.shop->btnAdText->Text(), "2/5 Unlock");
  for (int watched = 2; watched < 5; ++watched) {
    // The theme stays 201 through the third, fourth and fifth video. It changes to 206 once the
    // count reaches 5, without another tap on the item.
    EXPECT_EQ(run.Owned().currentThemeId, 201);
    run.app.run(5);  // a video is on its way
    run.shop->ButtonAd_OnClick();
    // The wait is for the progress to pass the number known before the video: 3 on the first
    // round, then 4, then 5.
    ASSERT_TRUE(run.app.runUntil([&] { return run.Owned().GetItemProgress(206) > watched; }));
  }
  EXPECT_EQ(run.Owned().currentThemeId, 206);
  EXPECT_FALSE(run.shop->btnAd->IsActive());
  EXPECT_FALSE(run.Item(206).progress->IsActive());
  EXPECT_EQ(ThemeToWear(206), "CIRCULAR");

  // What was only looked at is gone with the next visit.
  run.Item(203).toggle->SetOn(true);
  run.app.run(0.5);
  // Hiding the shop and showing it again stands for leaving and coming back. The shown background
  // must then be the worn 206 again, not 203, which was chosen without being unlocked.
  for (const bool isOpen : {false, true}) run.shop->object().SetActive(isOpen);
  run.app.run(0.5);
  EXPECT_EQ(run.shop->backgrounds.shown->id, 206);
  run.shop->backgrounds.tab->toggle().SetOn(true);
  run.app.run(0.2);

  // While a preview comes nothing else can be chosen, and nothing else looks chosen.
  run.Item(202).toggle->SetOn(true);
  // This comes in the same frame as the choice of 202, whose preview is still loading. The second
  // choice must be dropped and its mark taken off again.
  run.Item(203).toggle->SetOn(true);
  EXPECT_EQ(run.Chosen(), "101 202 ");
  run.app.run(5);

  // A video may pay late, when the player has left the shop.
  housePlan().silent = true;
  run.shop->ButtonAd_OnClick();
  RewardedAd& network = adMediation()->Rewarded();
  // The test plays the network's part itself and leaves out the reward between opening and
  // closing. It arrives only after the shop has been destroyed, so booking it for 202 can't depend
  // on the shop object.
  network.opened({}), network.closed({});
  Destroy(run.shop->object());
  run.app.run(0.2);
  network.rewarded({});
  run.app.run(0.2);
  EXPECT_EQ(run.Owned().GetItemProgress(202), 1);
  // Four are the three videos watched for 206 and the late one for 202.
  EXPECT_EQ(run.app.problems(), std::vector<std::string>(4, "Video function extra"));  // as each video opens
}

TEST(CosmeticsShop, GivesItsGiftOnceAndListsEachItemOnce) {
  CosmeticsRun run;
  const auto gift = RewardCosmeticShop::Waiting();
  ASSERT_TRUE(gift);
  // The gift has its item in the list from the start, but hidden until the player puts it on.
  EXPECT_FALSE(run.Item(106).object().IsActive());
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::RewardCosmeticShop, gift);
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("PutOn"));
  run.app.run(1);
  EXPECT_TRUE(run.Item(106).object().IsActive());
  EXPECT_EQ(run.Chosen(), "106 201 ");
  EXPECT_EQ(run.Owned().currentTileId, 106);
  EXPECT_FALSE(RewardCosmeticShop::Waiting());

  // The finished sync makes the shop list its items again. Were the new rows added to the old
  // ones, there would be more than six, and the marks could show twice.
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  run.app.run(0.2);
  EXPECT_EQ(run.shop->tiles.list->children().size(), 6u);
  EXPECT_EQ(run.Chosen(), "106 201 ");
}

TEST(CosmeticsShop, MakesNoPathOfWhatATableSays) {
  CosmeticsRun run;
  ConfigCosmeticsShopModel& row = *ConfigManager::Instance()->CosmeticsShop->GetTileById(102);
  // Put behind "tilesets/", this path leads back to "tilesets/OCEAN". It has to be refused for its
  // form, whether or not something lies there, and the loading sign must go away as well.
  row.urlPreview = row.urlData = "../tilesets/OCEAN";
  run.Item(102).toggle->SetOn(true);
  run.app.run(0.5);
  EXPECT_FALSE(run.shop->tiles.preview);
  EXPECT_FALSE(run.shop->loadingObj->IsActive());
  EXPECT_EQ(TilesToWear(102), "");
}

TEST(CosmeticsShop, FitsItsTilesToTheBackground) {
  TestApp app;
  SceneObject& made = SceneObject::Make("Preview");
  SceneObject& part = SceneObject::Make("Part", &SceneObject::Make("Child", &made));
  // The part starts at 20 so that a scale multiplied onto the old one would show. Resize must set
  // it outright: 5 / 5 = 1 for the first background, 7 / 5 = 1.4 for the other two, and the third
  // pass must not grow it further.
  part.SetLocalScale(20);
  auto& preview = made.Add<PreviewTileShop>([&](PreviewTileShop& tiles) { tiles.needCorrectScale = {part}; });
  for (const auto& [background, scale] : {std::pair(0.4f, 5.0f), {1.5f, 7.0f}, {2.5f, 7.0f}}) {
    UGUI_Shop::backgroundScale() = background;
    preview.Resize();
    EXPECT_EQ(made.LocalScale().x, scale);
    EXPECT_FLOAT_EQ(part.LocalScale().x, scale / 5);
  }
}
