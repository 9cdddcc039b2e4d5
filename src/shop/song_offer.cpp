/*
 * Shows a song with its price and sells it at that price. SetSong must come first, since ShowPrice
 * and Buy both work on the model it stores.
 */
#include "shop/song_offer.h"

#include "engine/data/describe.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongOffer) {
  field("lbName", &SongOffer::lbName).Required();
  field("lbAuthor", &SongOffer::lbAuthor).Required();
  field("cover", &SongOffer::cover).Required();
  field("lbPrice", &SongOffer::lbPrice).Required();
  field("lbFullPrice", &SongOffer::lbFullPrice).Required();
  field("disCountObj", &SongOffer::disCountObj).Required();
}

void SongOffer::SetSong(const Song& song) {
  model = song;
  lbName->SetPlainText(song->songName);
  lbAuthor->SetPlainText(ArtistLine(song->singerName));
  cover->UpdateImageURL(song->GetCoverUrl());
  ShowPrice();
}

void SongOffer::ShowPrice() {
  shown_ = PriceOf(*model);
  // An amount of 50 with a full price of 100 shows the discount and "x100"; equal prices hide it.
  const bool isDiscounted = shown_.amount < shown_.full;
  disCountObj->SetActive(isDiscounted);
  if (isDiscounted) lbFullPrice->SetText("x" + std::to_string(shown_.full));
  lbPrice->Show(shown_.amount, shown_.isCoins);
}

PurchaseResult SongOffer::Buy(const std::string& source) {
  // The purchase is given the price the player saw. If it reports that the price has changed, the
  // new one is shown and the player has to choose again.
  const PurchaseResult result = BuySong(model, shown_, source);
  if (result == PurchaseResult::PriceChanged) ShowPrice();
  return result;
}
