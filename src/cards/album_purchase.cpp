/*
 * Sells an album in one pass: whatever forbids the sale is tested first, then the diamonds are
 * taken, and only a paid purchase is announced, saved, logged and synced.
 */
#include "cards/album_purchase.h"

#include "ads/policy/diamond_offers.h"
#include "analytics/analytics_helper.h"
#include "cards/open_shop_data.h"
#include "cards/song_purchase.h"
#include "catalogue/songs/config_song_pack.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/player_data_service.h"
#include "session/song_lock.h"

bool BuyAlbum(const std::shared_ptr<ConfigSongPackItem>& album, const std::string& source) {
  if (!album || ArePricesAtRest()) return false;
  // An album the player already holds gives true without a second payment.
  if (!IsForSale(*album)) return IsHeld(*album);
  PlayerDataService& player = *PlayerDataService::Instance();
  if (!player.BuySongPack(*album)) {
    OpenShopForMore(ShopItemType::Diamond);
    return false;
  }
  MessageBus::Announce(Message(MessageBusType::OnPurchasedAlbum, std::string("songpack")));
  player.ForceSave(true);
  // Makes a quick second press end at the first test above.
  LetPricesRest();
  if (!album->eventName.empty())
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic(album->eventName, "from", source);
  CloudSync::ReadyForSync(true);
  MyOfferWall::Instance()->CheckShowOfferWall();
  return true;
}
