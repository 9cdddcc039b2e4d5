/*
 * Fills in a song's price tag and sells by it: ShowPrice keeps what it displays in shown_, and Buy
 * hands that to BuySong, which compares it with the price of the moment.
 */
#include "cards/song_offer.h"

#include "engine/data/describe.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongPriceTag) {
  field("lbPrice", &SongPriceTag::lbPrice).Required();
  field("lbFullPrice", &SongPriceTag::lbFullPrice).Required();
  field("disCountObj", &SongPriceTag::disCountObj).Required();
}
DESCRIBE(SongOffer) {
  base<SongPriceTag>();
  field("lbName", &SongOffer::lbName).Required();
  field("lbAuthor", &SongOffer::lbAuthor).Required();
  field("cover", &SongOffer::cover).Required();
}

void SongOffer::SetSong(const Song& song) {
  SongPriceTag::SetSong(song);
  lbName->SetPlainText(song->songName);
  lbAuthor->SetPlainText(ArtistLine(song->singerName));
  cover->Show(song);
}

void SongPriceTag::SetSong(const Song& song) {
  model = song;
  ShowPrice();
}

void SongPriceTag::ShowPrice() {
  shown_ = PriceOf(*model);
  const bool isDiscounted = shown_.amount < shown_.full;
  disCountObj->SetActive(isDiscounted);
  // Without a discount the label may keep an old number, since disCountObj around it is hidden.
  if (isDiscounted) lbFullPrice->SetText(std::to_string(shown_.full));
  lbPrice->Show(shown_.amount, shown_.isCoins);
}

PurchaseResult SongPriceTag::Buy(const std::string& source) {
  const PurchaseResult result = BuySong(model, shown_, source);
  // This renews shown_ as well, so the next Buy goes by the new price.
  if (result == PurchaseResult::PriceChanged) ShowPrice();
  return result;
}
