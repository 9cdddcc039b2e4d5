/*
 * Works out what a song costs now and carries out its sale. BuySong asks PriceOf afresh, compares
 * the result with the price the player saw, and only then looks at the balance. A sale hands over
 * the song, takes the payment, saves, and starts a rest. That rest holds for all songs, as only
 * the time of the last sale is kept.
 */
#include "cards/song_purchase.h"

#include "ads/policy/diamond_offers.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "cards/discount_songs_service.h"
#include "cards/open_shop_data.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/song_lock.h"

using Orvane::Utils::AnalyticsHelper;

SongPrice PriceOf(const ConfigSongDataItem& song) {
  // The empty price has full at 0, which BuySong answers with NotForSale.
  if (song.UnlockWithVideo()) return {};
  const SongTypes type = song.Types_S();
  const DiscountSongsService& discounts = *DiscountSongsService::Instance();
  SongPrice price;
  // A song without a diamond price falls back to coins: priceRuby 0 and priceCoin 300 give a full
  // price of 300 coins.
  price.isCoins = type == SongTypes::COIN || type == SongTypes::PACK_COIN || song.priceRuby < 1;
  price.full = std::max(0, price.isCoins ? song.priceCoin : song.priceRuby);
  price.isToday = !price.isCoins && song.id > 0 && song.id == discounts.IdSongDiscount();
  const int offered = song.GetPriceWithOffer();  // 0 for the kinds that have no offers
  // Today's discount goes before an offer. For another song with full 300, an offer of 200 gives
  // 200, and an offer of 0 leaves 300.
  price.amount = price.isToday ? discounts.SafeSong(price.full) : offered > 0 ? offered : price.full;
  return price;
}

namespace {

struct LastSale {
  double at = -1;  // seconds since the start
};
constexpr double kPricesRest = 0.5;  // seconds

}  // namespace

bool ArePricesAtRest() {
  const double last = PerRun<LastSale>().at;
  // Until the first sale last is -1 and nothing rests; after a sale at 10.0, prices rest until
  // 10.5.
  return last >= 0 && !HasCome(last + kPricesRest, Time().FrameRealTime());
}
void LetPricesRest() {
  PerRun<LastSale>().at = Time().FrameRealTime();
}

PurchaseResult BuySong(const std::shared_ptr<ConfigSongDataItem>& song, const SongPrice& shown,
                       const std::string& source) {
  PlayerDataService& player = *PlayerDataService::Instance();
  if (!song || !whoPlays().IsGrownUp()) return PurchaseResult::NotForSale;
  if (ArePricesAtRest()) return PurchaseResult::AtRest;
  const SongPrice price = PriceOf(*song);
  if (price.full < 1) return PurchaseResult::NotForSale;
  if (IsOpenEveryDay(*song)) return PurchaseResult::Held;
  if (price != shown) return PurchaseResult::PriceChanged;
  if ((price.isCoins ? player.GetCoin() : player.GetRuby()) < price.amount) {
    OpenShopForMore(price.isCoins ? ShopItemType::Coin : ShopItemType::Diamond);
    return PurchaseResult::Short;
  }

  Profile().OwnSongs({song->GetCorrectSongId()});
  price.isCoins ? player.AddCoin(-price.amount) : player.AddRuby(-price.amount);
  // Comes after both the song and the payment are booked, so that one save can take in both.
  player.ForceSave(true);
  LetPricesRest();

  AnalyticsHelper::Instance().LogNormalSongPurchase(song->songName, price.isToday, source, !price.isCoins);
  if (!price.isCoins) {
    LogActionService::Instance()->logRubySpent(price.full, RubySpendType::To_Purchase_Song);
    LogActionService::Instance()->LogUserAddPremiumSong(song->songName);
  }
  DiscountSongsService::Instance()->CheckSongBuyWithSongDiscount(song->id);
  if (!price.isCoins) MyOfferWall::Instance()->CheckShowOfferWall();
  return PurchaseResult::Bought;
}
