/*
 * Declares the shop page that lists albums and the card that shows one of them; the page owns the
 * rows' data, the card shares ownership of its pack.
 */
#pragma once

#include "cards/price_tag.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/songs/config_song_pack.h"
#include "shop/send_event_imp.h"
#include "shop/tab_scroll.h"
#include "ui/text/move_text_box.h"

// The shop's first page: free diamonds, then the albums that the player can buy.
class TabPackagesShop : public TabScrollBase {
 public:
  TabShopType type() const override { return TabShopType::Packages; }
  void OnEnabled() override;
  void ShowSample();

 private:
  SceneObject* Row(int index);
  // The news is only a signal: its content isn't read.
  void Refresh(Message& news);
  void Fill(bool keepPosition);
  void ShowRows(bool keepPosition);

  // Row indexes into this, so whoever changes it must call ShowRows afterwards to bring the list's
  // count in step.
  std::vector<std::shared_ptr<ConfigSongPackItem>> albums_;
};

// An album with its price.
class PromoteAlbumItem : public Component {
 public:
  Ref<MoveTextBox> title;
  Ref<TextOrv> description, songs;
  Ref<PriceTag> buyBtnText;
  Ref<LoadWebImage> icon, background;
  Ref<SendEventImp> impression;
  std::shared_ptr<ConfigSongPackItem> songPackData;

  void Init(std::shared_ptr<ConfigSongPackItem> pack);
  void UpdateUI();
  void OnBuyClicked();
};
