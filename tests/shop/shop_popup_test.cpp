// The shop as a player uses it: its pages, its counters, coins for diamonds and diamonds for nothing.

#include "shop/shop_popup.h"
#include "cards/discount_songs_service.h"
#include "cards/samples.h"
#include "cards/song_card_ugui.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "session/song_lock.h"
#include "shop/currencies_page.h"
#include "shop/send_event_imp.h"
#include "shop/songs_page.h"

namespace {

// A player with chosen balances, and the shop opened and used by taps. The shop is fetched through
// its instance on each call, because closing clears that instance and opening sets it again. Tests
// compare the page numbers as text, so a slide that shows two pages at once can be told from a
// shop at rest.
struct ShopRun : PlayedRun {
  PlayerDataService& player = *PlayerDataService::Instance();

  explicit ShopRun(int diamonds = 0, int coins = 0) {
    player.AddRuby(diamonds - player.GetRuby());
    player.AddCoin(coins - player.GetCoin());
  }
  // Without an argument diamonds are asked for, which leads to the first page. An empty Any asks
  // for nothing and leaves the shop on the page it last showed. A shop that doesn't come within
  // two seconds throws, so the returned reference is usable.
  ShopPopup& Open(Any data = ShopItemType::Diamond) {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, std::move(data));
    if (!app.runUntil([] { return ShopPopup::Instance() != nullptr; }, 2))
      throw std::runtime_error("no shop");
    app.run(1);
    return *ShopPopup::Instance();
  }
  // This taps and doesn't wait. Tests that interrupt a slide need that, the others run the time
  // themselves.
  void Turn(const char* tab) { app.tap(*ShopPopup::Instance()->object().FindBelow(tab)); }
  // The pages that are there, by their numbers.
  static std::string Pages() {
    // The digits follow the order of the tabs. A shop at rest gives one digit, such as "4"; in the
    // middle of a slide there can be two.
    std::string pages;
    for (const Ref<TabScrollBase>& page : ShopPopup::Instance()->tabs)
      if (page->object().IsActive()) pages += std::to_string(int(page->type()));
    return pages;
  }
  static bool IsNoticeShown() { return ShopPopup::Instance()->notice->object().IsActive(); }
};

}  // namespace

TEST(Shop, OpensAtItsFirstPageWithWhatIsMissing) {
  ShopRun run(2, 30);
  OpenShopForMore(ShopItemType::Coin);
  run.app.run(1);
  ShopPopup& shop = *ShopPopup::Instance();
  // Coins are asked for, yet the first page is shown and not page 2, where coins are exchanged.
  // The missing kind decides the notice.
  EXPECT_EQ(run.Pages(), "1");
  EXPECT_EQ(shop.txtNotEnough->Text(), "Not enough coins");
  EXPECT_EQ(shop.txtCoin->Text(), "30");
  EXPECT_EQ(shop.txtRuby->Text(), "2");
  run.app.run(6);
  EXPECT_FALSE(run.IsNoticeShown());

  // A request leads back to the first page, an opening without one doesn't.
  run.Turn("CoinsTab");
  run.app.run(1);
  run.Open(Any());
  EXPECT_EQ(run.Pages(), "2");
  run.Open(ShopItemType::Lives);
  EXPECT_EQ(run.Pages(), "1");
  // A bare item type leads to the first page without a notice. The notice above came with
  // OpenShopForMore.
  EXPECT_FALSE(run.IsNoticeShown());
}

TEST(Shop, ShowsOnlyThePageOfTheLastTap) {
  ShopRun run;
  ShopPopup& shop = run.Open();
  run.Turn("CoinsTab");
  // So short a time leaves the second tap to arrive before page 2 has shown itself. From then on
  // it may not appear in any frame, even for a moment.
  run.app.run(0.05);
  run.Turn("TodayTab");
  for (int frame = 0; frame < 60; ++frame) {
    run.app.step();
    EXPECT_EQ(run.Pages().find('2'), std::string::npos) << frame;
  }
  EXPECT_EQ(run.Pages(), "4");
  EXPECT_EQ(RectOf(*shop.object().FindBelow("NoOffer")).position.x, 0);

  // Closed in the middle of a slide, it opens with one page, in its place.
  run.Turn("CoinsTab");
  // Closing falls into the slide, when the rows are still on their way. Opened again, the two rows
  // must stand at the same x, which they wouldn't if one had been left where the slide stopped.
  run.app.run(0.2);
  shop.OnClose();
  run.app.run(1);
  EXPECT_EQ(ShopPopup::Instance(), nullptr);
  run.Open(Any());
  EXPECT_EQ(run.Pages(), "2");
  // The popup's object outlives the closing and is used again, so the reference taken at the start
  // of the test is still good here.
  const UiRect& row = RectOf(*shop.object().FindBelow("Small"));
  EXPECT_FLOAT_EQ(row.position.x, RectOf(*shop.object().FindBelow("Large")).position.x);
  EXPECT_GT(row.position.x, 0);
}

TEST(Shop, SaysThatMoreLiesBelowOnLongPagesOnly) {
  ShopRun run;
  const Image& hint = *run.Open().imgScroll;
  run.Turn("SongsTab");
  run.app.run(1.5);
  EXPECT_EQ(hint.colour.a, 1);
  run.Turn("TodayTab");
  run.app.run(1.5);
  EXPECT_EQ(hint.colour.a, 0);
}

TEST(Shop, TakesAPageBackThatHasHardlyCome) {
  ShopRun run;
  const UiRect& row = RectOf(*run.Open().object().FindBelow("Small"));
  // Page 2 is shown once and left again, so that its row has been at rest and its place can be
  // noted.
  for (const char* tab : {"CoinsTab", "AlbumsTab"}) {
    run.Turn(tab);
    run.app.run(1);
  }
  // A copy, since the row is a reference to the live rectangle and moves with each slide.
  const float place = row.position.x;
  run.Turn("CoinsTab");
  run.app.run(0.12);
  run.Turn("TodayTab");
  for (int frame = 0; run.Pages() != "4" && frame < 60; ++frame) {
    run.app.step();
    // As long as page 2 is still there, its row must be more than half its width away from its
    // place. It has to turn back from where it is, not finish coming in first.
    if (run.Pages().find('2') != std::string::npos)
      EXPECT_GT(row.position.x, place + row.Width() / 2) << frame;
  }
  EXPECT_EQ(run.Pages(), "4");
  run.app.run(1);
  EXPECT_EQ(row.position.x, place);
}

TEST(Shop, SellsTodaysSongAndOffersToPlayIt) {
  ShopRun run(50);
  DiscountSongsService::Instance()->InitSongsPremium();
  run.Open();
  run.Turn("TodayTab");
  run.app.run(1);
  // The same button name leads through both steps: "Buy" on the page opens the offer, and "Buy" in
  // the offer makes the purchase and opens the popup that has "Play".
  for (const char* popup : {"DailyDiscountSongPopUp", "SongPurchasedPopup"}) {
    ASSERT_TRUE(run.app.tap("Buy"));
    run.app.run(1);
    EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), popup);
  }
  ASSERT_TRUE(run.app.tap("Play"));
  EXPECT_TRUE(run.app.runUntil(PlayedRun::CanStart));
}

TEST(Shop, TakesAnOfferBackThatItHasSoldItself) {
  // Without diamonds the "Buy" of the offer can't sell and opens the shop on top of it. The song
  // is then sold from there, so the offer underneath has become pointless and must be gone when
  // the shop closes.
  ShopRun run(0);
  DiscountSongsService::Instance()->InitSongsPremium();
  const SongRow song = DiscountSongsService::Instance()->SongDiscount();
  SV_Root::Instance()->LoadPopup("DailyDiscountSongPopUp", song);
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("Buy"));
  run.app.run(1);
  ASSERT_TRUE(ShopPopup::Instance());
  PlayerDataService::Instance()->AddRuby(1000);
  ASSERT_EQ(BuySong(song, PriceOf(*song), "shop"), PurchaseResult::Bought);
  ShopPopup::Instance()->OnClose();
  run.app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
}

TEST(Shop, CountsOnToTheNewestBalance) {
  ShopRun run(100);
  ShopPopup& shop = run.Open();
  // The shop is closed and opened once before the balance changes, so that counting is also tested
  // in a shop that is used again.
  shop.OnClose();
  run.app.run(1);
  run.Open();
  // The counter is on its way from 100 to 150 after half a second. The loss of 120 then arrives in
  // the middle, and the count must turn to 100 + 50 - 120 = 30 instead of going on to 150.
  run.player.AddRuby(50);
  run.app.run(0.5);
  const int between = std::stoi(std::string(shop.txtRuby->Text()));
  EXPECT_GT(between, 100);
  EXPECT_LT(between, 150);
  run.player.AddRuby(-120);
  run.app.run(1.1);
  EXPECT_EQ(shop.txtRuby->Text(), "30");
}

TEST(Shop, TurnsDiamondsIntoCoins) {
  struct Case {
    int diamonds, option;
    std::vector<int> prices, coins;
    int diamondsLeft, coinsThen;
  };
  const std::vector<int> prices{10, 100, 500}, coins{100, 1100, 15000};
  // With 500 diamonds option 2 gives 15000 coins, with 499 nothing happens. The other rows are
  // tables that make no sense: no coins for the option, a price of 0 or -5, or -100 coins. Such an
  // exchange must leave both balances alone.
  const Case cases[] = {
      {500, 2, prices, coins, 0, 15000}, {499, 2, prices, coins, 499, 0}, {100, 1, prices, coins, 0, 1100},
      {500, 2, prices, {100}, 500, 0},   {500, 0, {0}, {100}, 500, 0},    {500, 0, {-5}, {100}, 500, 0},
      {500, 0, {5}, {-100}, 500, 0},
  };
  ShopRun run;
  ConfigManager& config = *ConfigManager::Instance();
  for (const Case& c : cases) {
    SCOPED_TRACE(std::to_string(c.diamonds) + " diamonds, option " + std::to_string(c.option));
    run.player.AddRuby(c.diamonds - run.player.GetRuby());
    run.player.AddCoin(-run.player.GetCoin());
    // The tables are replaced before the controller is made, and the balances are set anew, so no
    // case depends on what the one before it left.
    config.configsFrb->coins_exchange_prices = c.prices;
    config.configs->coins_exchange_values = c.coins;
    CoinShopController& exchange = SceneObject::Make("Exchange").Add<CoinShopController>();
    exchange.OnBuyCoin(c.option);
    run.app.run(0.55);  // prices rest after a sale
    EXPECT_EQ(run.player.GetRuby(), c.diamondsLeft);
    EXPECT_EQ(run.player.GetCoin(), c.coinsThen);
  }
  run.app.run(1);
  EXPECT_TRUE(run.IsNoticeShown());  // for the one who lacked a diamond
}

TEST(Shop, GivesDiamondsForWatching) {
  ShopRun run(2);
  AdsHelperV2::Instance()->Init();
  run.app.run(1);
  ShopPopup& shop = run.Open(OpenShopData::Create(ShopItemType::Diamond, "Not enough diamonds"));
  ASSERT_TRUE(run.app.tap("Free"));
  run.app.run(6);
  // The video pays 5 diamonds on top of the 2, and the counter in the open shop follows.
  EXPECT_EQ(run.player.GetRuby(), 7);
  EXPECT_EQ(shop.txtRuby->Text(), "7");
}

TEST(Shop, ListsSongsUntilTheyAreSold) {
  ShopRun run;
  ShopPopup& shop = run.Open();
  run.Turn("SongsTab");
  run.app.run(1);
  SongControllerInShop& page = *shop.object().GetInChildren<SongControllerInShop>();
  page.datasong.clear();
  for (int i = 0; i < 2; ++i)
    for (const auto& song : shop_samples::Songs()) page.datasong.push_back(song);
  page.datasong.resize(10);
  // Consecutive ids, 9001 to 9010, make ten different songs out of the repeated samples. Otherwise
  // selling one could take its double away too.
  for (int id = 9001; const auto& song : page.datasong) song->id = id++;
  // The page drops sold songs from its own list. This copy keeps the first order, so that the
  // numbers 0, 4 and 9 below still mean the same songs.
  const auto songs = page.datasong;
  page.InitNewData();
  run.app.step(2);
  const auto numbers = [&] {
    std::set<int> seen;
    // Rows count from 1 and the list from 0. A row is counted only if it shows the song that
    // stands at its number, so a row left with an old song is missing from the result.
    for (const SongItemShop* row : shop.object().GetAllInChildren<SongItemShop>())
      if (row->model == page.datasong.at(size_t(row->Index()) - 1)) seen.insert(row->Index());
    return seen;
  };
  const std::set<int> kSeen{1, 2, 3, 4, 5};
  EXPECT_EQ(numbers(), kSeen);
  // The first song, one from the middle and the last are sold. After each sale the five rows in
  // view must close up and be numbered 1 to 5 again, and of the ten songs 7 remain.
  for (const size_t sold : {0, 4, 9}) {
    Profile().OwnSongs({songs[sold]->GetCorrectSongId()});
    run.app.step(2);
    EXPECT_EQ(numbers(), kSeen) << sold;
  }
  EXPECT_EQ(page.list->Count(), 7);
}

TEST(Shop, SellsOneThingForAQuickDoubleTap) {
  ShopRun run(100, 1000);
  run.Open();
  run.Turn("SongsTab");
  run.app.run(1);
  // A reference to the player's live list, whose size is read again after the taps; the number
  // before them is kept as a copy.
  const auto& held = Profile().song_buy;
  const size_t before = held.size();
  for (const double then : {0.1, 1.0}) {
    EXPECT_TRUE(run.app.tap("Price"));
    run.app.run(then);
  }
  EXPECT_EQ(held.size(), before + 1);
}

TEST(Shop, CountsOnceWhatWasSeen) {
  TestApp app;
  SceneObject& room = SceneObject::Make("Room");
  room.Add<Canvas>();
  const auto make = [](const char* name, SceneObject& parent) {
    SceneObject& made = SceneObject::Make(name, &parent);
    made.Add<UiRect>();
    return Ref(made);
  };
  const Ref<SceneObject> window = make("Window", room), item = make("Item", *window);
  window->Add<TargetReActiveAction>();
  UiRect& place = RectOf(*item);
  // With this anchor and pivot the position is the item's upper left corner, measured from that of
  // the window, and y runs downwards into the negative.
  place.SetAnchor("top-left");
  place.SetSize({10, 10});
  place.SetPivot({0, 1});
  item->Add<SendEventImp>().val = "lamp";
  const auto counted = [] {
    return localSink().records({.name = "shop_item_show", .sink = "analytics"}).size();
  };
  struct Case {
    const char* where;
    Vec2 corner;  // from the window's upper left one
    bool isSeen;
  };
  // That one corner decides. The left and the lower edge belong to the window, the right and the
  // upper don't: x = 0 and y = -100 count, x = 100 and y = 0 don't.
  for (const Case& c : {Case{"inside", {50, -50}, true},
                        {"left edge", {0, -50}, true},
                        {"right edge", {100, -50}, false},
                        {"lower edge", {50, -100}, true},
                        {"upper edge", {50, 0}, false}}) {
    SCOPED_TRACE(c.where);
    localSink().clear();
    place.position = c.corner;
    // Switching the window off and on begins a new showing, so each case can be counted again with
    // the same item.
    window->SetActive(false);
    window->SetActive(true);
    app.step(3);
    EXPECT_EQ(counted(), c.isSeen);
    // The item is moved far outside and back within one showing. It must not be counted a second
    // time.
    place.position = {500, 0};
    app.step();
    place.position = c.corner;
    app.step();
    EXPECT_EQ(counted(), c.isSeen);
  }
}

TEST(Shop, OpensFromASongThatItsAlbumLocks) {
  ShopRun run;
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  const auto locked = std::ranges::find_if(
      songs, [](const SongRow& song) { return !checkSongUnlock(*song) && song->levelUnlock == -2; });
  ASSERT_NE(locked, songs.end());
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  auto& card =
      *Instantiate(*LoadResource<Template>("kit/SongCard"), &canvas).Get<Orvane::Cantrels::SongCardUGUI>();
  card.SetModel(*locked);
  // The lock's own button is clicked directly, so the test doesn't depend on where the card lies
  // on the canvas. The shop must open at its first page from there.
  card.PackUnlockCtrl->object().Find("Locked")->Get<Button>()->Click();
  run.app.run(1);
  EXPECT_EQ(run.Pages(), "1");
}
