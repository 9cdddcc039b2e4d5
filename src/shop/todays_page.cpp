/*
 * Shows today's discounted song, or a text telling why there is none. Enabling the page and news
 * of a purchase or sync both lead to ShowToday, which asks the service anew and passes the answer
 * to Show.
 */
#include "shop/todays_page.h"

#include "cards/discount_songs_service.h"
#include "cards/samples.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_root.h"
#include "session/song_lock.h"
#include "shop/songs_page.h"

DESCRIBE(TabOfferShop) {
  base<TabScrollBase>();
  field("offer", &TabOfferShop::offer).Required();
  field("impression", &TabOfferShop::impression).Required();
  field("emptyState", &TabOfferShop::emptyState).Required();
  field("emptyText", &TabOfferShop::emptyText).Required();
  method("OpenOffer", &TabOfferShop::OpenOffer);
  method("ShowSample", &TabOfferShop::ShowSample);
}

void TabOfferShop::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::OnBuySong, MessageBusType::PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &TabOfferShop::OnSongsCame);
  ShowToday();
}

void TabOfferShop::ShowToday() {
  Show(DiscountSongsService::Instance()->SongDiscount());
}

void TabOfferShop::Show(const SongOffer::Song& song) {
  offer->object().SetActive(song != nullptr);
  emptyState->SetActive(!song);
  if (!song) {
    // Tells two empty cases apart: no song is left for sale at all, or some are but none is
    // offered today.
    emptyText->key = SongControllerInShop::SongsForSale().empty() ? "ShopSongsHeld" : "ShopNoOfferText";
    return emptyText->OnLocalize();
  }
  offer->SetSong(song);
  impression->val = "song_" + song->GetCorrectSongId();
}

void TabOfferShop::ShowSample() {
  const SongOffer::Song song = shop_samples::Songs()[0];
  song->offer = 0.5f;
  Show(song);
}

void TabOfferShop::OpenOffer() {
  // The song may have opened since it was shown; the page then looks up the present offer instead
  // of opening the popup.
  if (IsOpenEveryDay(*offer->model)) return ShowToday();
  SV_Root::Instance()->LoadPopup("DailyDiscountSongPopUp", offer->model);
}
