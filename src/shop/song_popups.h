#pragma once

#include "cards/song_offer.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/move_text_box.h"

// After a purchase in the list: play the song now?
class BuySongPopUpInShop : public SVView {
 public:
  Ref<TextOrv> lbSongName;
  std::shared_ptr<ConfigSongDataItem> model;

  void PlaySongNow();
  void LaterPlay();
  void OnSet(const Any& data) override;
  void ShowSample();
};

// Offers today's song.
class DailyDiscountSongPopUp : public SVView {
 public:
  static constexpr const char* kNotify = "CACHE_TOGGLE_PUSH_NOTIFY_SONG_DISCOUNT";

  Ref<SongOffer> offer;
  Ref<Toggle> toggle;  // whether the player wants to hear of such offers

  void OnAfterShow() override;
  void BuySongDiscount();
  void CloseScene();
  void OnKeyBack() override { CloseScene(); }
  void OnSet(const Any& data) override;
  void ShowSample();
};

// "Clair de lune is yours!" Of an album it names the album and plays the first song.
class SongpurchasedPopup : public SVView {
 public:
  Ref<TextOrv> lbl1, lbl2, lbl3;
  Ref<SongCover> cover;
  std::shared_ptr<ConfigSongDataItem> model;
  bool ShouldProcessSongItemClick = true;  // it plays once

  void ClickPlay();
  void Clocse() { OnClose(); }
  void OnSet(const Any& data) override;
  void ShowSample();
};
