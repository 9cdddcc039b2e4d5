#pragma once

#include "cards/price_tag.h"
#include "cards/song_cover.h"
#include "cards/song_purchase.h"
#include "ui/text/move_text_box.h"

// The price of a song, and that before a discount. What it shows is what it takes.
class SongPriceTag : public Component {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;

  Ref<PriceTag> lbPrice;
  Ref<TextOrv> lbFullPrice;
  Ref<SceneObject> disCountObj;  // around the price before the discount
  Song model;

  virtual void SetSong(const Song& song);
  // A price that has changed meanwhile is shown, and nothing is bought.
  PurchaseResult Buy(const std::string& source);

 private:
  void ShowPrice();
  SongPrice shown_;
};

// A song for sale.
class SongOffer : public SongPriceTag {
 public:
  Ref<MoveTextBox> lbName, lbAuthor;
  Ref<SongCover> cover;
  void SetSong(const Song& song) override;
};
