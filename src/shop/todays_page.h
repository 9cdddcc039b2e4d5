/*
 * Declares the shop page that shows either one discounted song or an empty state, and looks the
 * offer up again on bus news.
 */
#pragma once

#include "base/bus/message_bus.h"
#include "cards/song_offer.h"
#include "shop/send_event_imp.h"
#include "shop/tab_scroll.h"
#include "ui/text/localized.h"

// The page of the song that costs less today.
class TabOfferShop : public TabScrollBase {
 public:
  Ref<SongOffer> offer;
  Ref<SendEventImp> impression;
  Ref<SceneObject> emptyState;
  // Show changes its key to suit the reason.
  Ref<NewUILocalize> emptyText;

  TabShopType type() const override { return TabShopType::Offer; }
  void OpenOffer();
  void OnEnabled() override;
  void ShowSample();

 private:
  void OnSongsCame(Message&) { ShowToday(); }
  void ShowToday();
  void Show(const SongOffer::Song& song);
};
