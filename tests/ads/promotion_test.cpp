// Other games of ours, and the house's cards among songs.

#include "ads/cross_promotion/cross_promotion.h"
#include "ads/house/house_card.h"
#include "ads/native/native_ads_holder_call_back.h"
#include "ads/native/native_ads_item.h"
#include "ads/played_ads.h"
#include "config/files/game_config_model.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "navigation/view_stack/sv_root.h"
#include "services/device.h"
#include "services/local_sink.h"

using testing::ElementsAre;

namespace {

struct Promotion : PlayedAds {
  Promotion() {
    // Opens nothing: the address is noted and reported as opened.
    device().openAddress = [this](const std::string& address) { return opened.push_back(address), true; };
    // The last entry has only two fields and so no link; it must never become a card.
    games = {entry("one"), entry("two"), entry("three"), "a#b"};
  }
  // Fields stand between "#": two pictures, the link, an empty one, the event for opening the
  // game, the button's text and the event for seeing the card, with one more name at the end.
  static std::string entry(const std::string& name) {
    return "jar:covers/winter.png#jar:covers/winter.png#https://example.com/" + name + "##Cross_" + name +
           "#Play#Card_" + name + "#Row_" + name;
  }
  // Counts events sent to the local sink, and within these tests hides the Count for ads.
  static int Count(const std::string& event) { return int(localSink().records({.name = event}).size()); }

  std::vector<std::string>& games = ConfigManager::Instance()->configsFrb->crossPromotionStore;
  std::vector<std::string> opened;
};

TEST_F(Promotion, OffersWhatThePlayerHasNotOpened) {
  SV_Root::Instance()->LoadPopup("CrossPromotionPopup");
  app.run(1);
  std::vector<ItemCrossPromotion_UI*> cards = FindAllOfType<ItemCrossPromotion_UI>();
  ASSERT_EQ(cards.size(), 3u) << "what has no link is left out";
  EXPECT_EQ(Count("Card_one"), 1) << "seen";
  // The cards stand in the order of the store, so 0 and 2 are "one" and "three".
  cards[0]->OnClickPlay();
  cards[2]->OnClickPlay();
  EXPECT_THAT(opened, ElementsAre("https://example.com/one", "https://example.com/three"));
  EXPECT_EQ(Count("Cross_three"), 1);
  // Two of the three have been opened, which leaves "two". When that is opened as well, the list
  // starts again with the first instead of running empty.
  EXPECT_THAT(crossPM().GetNewDataCross(), ElementsAre(entry("two")));
  cards[1]->OnClickPlay();
  EXPECT_THAT(crossPM().GetNewDataCross(), ElementsAre(entry("one"))) << "there is always one";
}

// The card is shown and can be tapped, but its link is a file and no web page, so no address may
// reach the device.
TEST_F(Promotion, OpensPagesAlone) {
  games = {"a#b#file:///etc/passwd##Cross_File"};
  SV_Root::Instance()->LoadPopup("CrossPromotionPopup");
  app.run(1);
  FindAllOfType<ItemCrossPromotion_UI>().at(0)->OnClickPlay();
  EXPECT_TRUE(opened.empty());
}

// Of the three games, "elsewhere" is not for this platform and is never offered. When "a" and "b"
// have both been opened, the default takes every turn that is left.
TEST_F(Promotion, OffersNoGameOfTheHouseTwice) {
  const auto game = [](const std::string& name, bool isHere) {
    return CrossPromotionModel{
        .crossname = name, .enableinandroid = isHere, .googleplayURL = "https://example.com/" + name};
  };
  ConfigManager::Instance()->configs->crosspromotion = {
      .crossdefault = game("default", true),
      .data = {game("a", true), game("elsewhere", false), game("b", true)}};
  SceneObject& row = Instantiate(*LoadResource<Template>("templates/ads/NativeAdsItem"));
  NativeAdsItem& item = *row.Get<NativeAdsItem>();
  item.OnInit();
  for (int i = 0; i < 4; ++i) {
    // The second tap comes with no time in between and must not count: four rounds open four
    // addresses, not eight. The 0.6 seconds after them let the next round count again.
    for (int tap = 0; tap < 2; ++tap) item.OnInhouseNativeAdClicked();  // of a quick finger
    app.run(0.6);
  }
  ASSERT_EQ(opened.size(), 4u);
  // Which of the first two comes first is left open, so only these are put in order; the default
  // has to stay behind them.
  std::sort(opened.begin(), opened.begin() + 2);
  EXPECT_THAT(opened, ElementsAre("https://example.com/a", "https://example.com/b",
                                  "https://example.com/default", "https://example.com/default"));
}

// With one game and no default, nothing is left after the first tap. The row must then keep that
// game and open it again, rather than hide or go blank.
TEST_F(Promotion, KeepsTheLastGameOfTheHouseInItsRow) {
  games.clear();
  ConfigManager::Instance()->configs->crosspromotion = {
      .data = {{.crossname = "only",
                .title = "Only",
                .enableinandroid = true,
                .googleplayURL = "https://example.com/only"}}};
  SceneObject& row = Instantiate(*LoadResource<Template>("templates/ads/NativeAdsItem"));
  NativeAdsItem& item = *row.Get<NativeAdsItem>();
  item.OnInit();
  for (int i = 0; i < 2; ++i) item.OnInhouseNativeAdClicked(), app.run(0.6);
  EXPECT_TRUE(item.house->IsActive());
  EXPECT_THAT(opened, ElementsAre("https://example.com/only", "https://example.com/only"));
}

// The first card is there by 14 seconds and the second by 16. The third falls due at about 30
// seconds, within the last run, and is made to fail.
TEST_F(Promotion, FetchesACardEveryFifteenSeconds) {
  SceneObject& canvas = SceneObject::Make("List").Add<Canvas>().object();
  SceneObject& card = Instantiate(*LoadResource<Template>("templates/ads/NativeCard"), &canvas);
  EXPECT_EQ(RectOf(card).Height(), 0) << "a list closes the gap until it has come";
  int shown = 0;
  // Added before time runs, so that the first showing is counted too.
  card.Get<NativeAdsHolderCallBack>()->OnNativeAdsShowing.Add([&] { ++shown; });
  app.run(14);
  EXPECT_EQ(shown, 1);
  EXPECT_EQ(RectOf(card).Height(), 144);
  EXPECT_FALSE(card.Get<HouseCard>()->title->Text().empty());
  EXPECT_EQ(Count("nativeads_show"), 1);
  app.run(2);
  EXPECT_EQ(shown, 2);
  // Just one load fails, and it has to be told as a failed request.
  housePlan().failedLoads = 1;
  app.run(15);
  EXPECT_EQ(Count("nativeads_request_failed"), 1);
}

}  // namespace
