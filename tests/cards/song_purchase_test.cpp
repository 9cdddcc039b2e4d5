// Buying songs: what they cost, who can pay, and the one that costs half today.

#include "cards/song_purchase.h"
#include "cards/discount_songs_service.h"
#include "config/files/game_config_model.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "shop/shop_popup.h"

namespace {

using Discounts = DiscountSongsService;
constexpr int kMoonlight = 15, kDance = 16, kHabanera = 17;  // for 20 and 35 diamonds, and 1500 coins

// The helpers ask for a service's Instance() at the moment of the call, so they keep working after
// a test has destroyed the discount service and a new one has taken its place.
struct MarketRun : PlayedRun {
  explicit MarketRun(TestApp::Options options = {}) : PlayedRun(std::move(options)) {}
  static PlayerDataService& Player() { return *PlayerDataService::Instance(); }
  static SongRow ById(int id) { return ConfigManager::Instance()->configSongData()->GetSongDataItemById(id); }
  static int Today() { return Discounts::Instance()->IdSongDiscount(); }
  // Writes the song as the choice for the next day and lets the service take it up as today's,
  // instead of waiting for a day to pass.
  static void ChooseForToday(int id) {
    preferences().SetInt(Discounts::KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY, id);
    Discounts::Instance()->InitSongsPremium();
  }
  void SetBalance(int diamonds, int coins) const {
    Player().AddRuby(diamonds - Player().GetRuby());
    Player().AddCoin(coins - Player().GetCoin());
  }
};

}  // namespace

TEST(SongPurchase, TakesWhatItShows) {
  using enum PurchaseResult;
  struct Case {
    const char* what;
    int song, diamonds, coins;
    PurchaseResult result;
    int diamondsLeft, coinsLeft;
    bool isToday = false, isHeld = false, hasChanged = false;
  };
  // The balances work with 100 diamonds for kDance and 1500 coins for kHabanera: 115 leaves 15, 99
  // falls one short, and 50 pays for the song on the day it is halved.
  const Case cases[] = {
      {"enough", kDance, 115, 0, Bought, 15, 0},
      {"exactly enough", kDance, 100, 0, Bought, 0, 0},
      {"one too few", kDance, 99, 9999, Short, 99, 9999},
      {"for coins", kHabanera, 0, 1600, Bought, 0, 100},
      {"too few coins", kHabanera, 9999, 1499, Short, 9999, 1499},
      {"held already", kDance, 50, 0, Held, 50, 0, false, true},
      {"today's song", kDance, 50, 0, Bought, 0, 0, true},
      {"a price that changed", kDance, 50, 0, PriceChanged, 50, 0, true, false, true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    MarketRun run;
    const SongRow song = run.ById(c.song);
    ASSERT_TRUE(song);
    run.SetBalance(c.diamonds, c.coins);
    // The price is read before the offer starts and, unless hasChanged is set, once more after it.
    // In the last case the buyer was shown 100 while the song now costs 50, so the purchase is
    // refused although 50 diamonds would do.
    SongPrice shown = PriceOf(*song);
    if (c.isToday) run.ChooseForToday(c.song);
    if (!c.hasChanged) shown = PriceOf(*song);
    if (c.isHeld) Profile().song_buy.Set(song->GetCorrectSongId(), 1);
    EXPECT_EQ(BuySong(song, shown, "test"), c.result);
    EXPECT_EQ(run.Player().GetRuby(), c.diamondsLeft);
    EXPECT_EQ(run.Player().GetCoin(), c.coinsLeft);
    EXPECT_EQ(run.Player().IsSongPurchased(song.get()), c.result == Bought || c.isHeld);
    // Empty params mean that no such event was recorded, so a refused purchase must report
    // nothing.
    EXPECT_EQ(localSink().last("Normal song purchase").params.empty(), c.result != Bought);
    run.app.run(0.5);
    EXPECT_EQ(ShopPopup::Instance() != nullptr, c.result == Short);
    if (c.result == Bought) EXPECT_NE(run.Today(), c.song);
  }
}

TEST(SongPurchase, RoundsADiscountForTheHouse) {
  TestApp app;
  const std::shared_ptr<GameConfigModel>& config = ConfigManager::Instance()->configs;
  // Half of 35 is 17.5 and goes up to 18.
  for (const auto& [percent, price] : {std::pair{50, 18}, {0, 35}, {100, 0}}) {
    config->percentDiscount = percent;
    EXPECT_EQ(Discounts::SafeSong(35), price) << percent;
  }
}

// After a start on the same day only its number is known.
TEST(SongOfTheDayForSale, IsOverForWhoHasIt) {
  for (const bool isBoughtHere : {true, false}) {
    MarketRun run;
    run.SetBalance(200, 0);
    run.ChooseForToday(kDance);
    preferences().SetText(Discounts::KEY_LOCAL_SAVE_TIME_DISCOUNT, std::to_string(Time().LocalNow().ticks));
    // A new service starts without what the old one held in memory. The time stored above is the
    // present one, so it sees no new day and takes today's song from the preferences.
    DestroyNow(Discounts::Instance()->object());
    Discounts& discounts = *Discounts::Instance();
    discounts.InitSongsForDiscount();
    EXPECT_EQ(BuySong(run.ById(kMoonlight), PriceOf(*run.ById(kMoonlight)), "test"), PurchaseResult::Bought);
    run.app.run(1);
    ASSERT_EQ(run.Today(), kDance) << "another one was bought";
    Message signedIn(MessageBusType::LogedIntoServer);
    discounts.OnLoggedinStatusChanged(signedIn);
    ASSERT_EQ(run.Today(), kDance);
    const SongRow song = run.ById(kDance);
    if (isBoughtHere) {
      EXPECT_EQ(BuySong(song, PriceOf(*song), "test"), PurchaseResult::Bought);
    } else {
      // Marks the song as held without a purchase, so the service has to learn of it from the next
      // sign-in message.
      Profile().song_buy.Set(song->GetCorrectSongId(), 1);
      discounts.OnLoggedinStatusChanged(signedIn);
    }
    EXPECT_EQ(run.Today(), Discounts::kNone) << isBoughtHere;
    // The stored number has to go too, or the next start would bring the offer back.
    EXPECT_EQ(preferences().GetInt(Discounts::KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY), Discounts::kNone);
  }
}

TEST(SongOfTheDayForSale, ChangesADayLater) {
  MarketRun run;
  Discounts& discounts = *Discounts::Instance();
  const auto startAfter = [&](int hours) {
    run.app.setDate(UtcTime::Of(2026, 1, 15, 12).AddSeconds(hours * 3600));
    discounts.InitSongsForDiscount();
    return run.Today();
  };
  // A first start gives no offer, and 23 hours later, though it is already the next day in UTC,
  // there is still none: a full 24 hours must pass. Hours are counted from the fixed noon, not
  // from the previous call.
  EXPECT_EQ(startAfter(0), Discounts::kNone);
  EXPECT_EQ(startAfter(23), Discounts::kNone);
  const int first = startAfter(24);
  EXPECT_GT(run.ById(first)->priceRuby, 0);  // never one for coins
  EXPECT_EQ(startAfter(47), first);
  // Who signs in keeps it, also after a start on the same day.
  discounts.ListSongPremium.clear();
  Message signedIn(MessageBusType::PlayerDataSyncFinished);
  discounts.OnLoggedinStatusChanged(signedIn);
  EXPECT_EQ(run.Today(), first);

  // What was chosen for the next day is gone: another takes its place.
  preferences().SetInt(Discounts::KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY, 9999);
  EXPECT_NE(startAfter(48), Discounts::kNone);
  // The clock runs 375 days ahead for one start. Going back to hour 72 has to move the stored time
  // back as well, otherwise no day would pass for a year.
  startAfter(9000);  // one start with a wrong clock
  startAfter(72);
  EXPECT_EQ(preferences().GetText(Discounts::KEY_LOCAL_SAVE_TIME_DISCOUNT),
            std::to_string(Time().LocalNow().ticks));
  // A damaged time is no new day.
  preferences().SetText(Discounts::KEY_LOCAL_SAVE_TIME_DISCOUNT, "soon");
  const int kept = run.Today();
  // Hour 100 is 28 hours after 72, so a readable time would have brought a new song here.
  EXPECT_EQ(startAfter(100), kept);

  // With the last song of the pool the offers end.
  run.SetBalance(9999, 0);
  for (const auto& each : *ConfigManager::Instance()->configSongData()) {
    if (each->priceRuby == 0) continue;
    const int id = each->id;
    EXPECT_EQ(BuySong(run.ById(id), PriceOf(*run.ById(id)), "test"), PurchaseResult::Bought);
    run.app.run(1);
  }
  EXPECT_EQ(run.Today(), Discounts::kNone);
  EXPECT_TRUE(discounts.ListSongPremium.empty());

  // Also for who signs in and has them all.
  preferences().SetInt(Discounts::KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY, kDance);
  // The start takes the stored number even with an empty pool; the sign-in then finds the song
  // held and ends the offer.
  discounts.InitSongsForDiscount();
  ASSERT_EQ(run.Today(), kDance);
  discounts.OnLoggedinStatusChanged(signedIn);
  EXPECT_EQ(run.Today(), Discounts::kNone);
}
