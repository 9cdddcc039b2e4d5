#pragma once

#include "base/bus/message_bus.h"
#include "cards/price_tag.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/songs/config_song_pack.h"
#include "ui/text/move_text_box.h"

// How an offer dresses the album that it is made for. What is missing stays as the card has it.
struct OfferImageItem {
  int albumId = 0;
  std::string albumName;
  Ref<Sprite> sptBg, sptIcon, sptButton;
};

// One album, offered on its own. The card goes once the album is the player's.
class SongPackPromoteView : public Component {
 public:
  using Pack = std::shared_ptr<ConfigSongPackItem>;

  Ref<MoveTextBox> title;
  Ref<TextOrv> lblDecription;
  Ref<Image> imgBG, imgIcon, imgButton;
  Ref<LoadWebImage> cover;
  Ref<PriceTag> btnDimond;

  void Init(const OfferImageItem* look, Pack pack);
  static bool CheckLock(const ConfigSongPackItem& pack);  // the player has to pay for it
  void OnBG_Click();
  void buyPackWithDiamond();
  void OnEnabled() override;
  void ShowSample();
  void ShowSampleLong();

 private:
  void setView(const OfferImageItem& look);
  void OnPurchased(Message& news);
  Pack _dataPack;
};
