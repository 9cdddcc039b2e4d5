/*
 * Shows one album as an offer and takes the player to its purchase. Init keeps the pack, on which
 * the clicks and the news handler rely, and fills in texts, cover and price. While enabled, the
 * card hears of purchases and profile syncs and hides itself once its album is no longer locked.
 */
#include "discovery/packs/song_pack_promote_view.h"

#include "analytics/analytics_helper.h"
#include "cards/album_purchase.h"
#include "cards/samples.h"
#include "engine/data/describe.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongPackPromoteView) {
  using Card = SongPackPromoteView;
  field("title", &Card::title).Required();
  field("lblDecription", &Card::lblDecription).Required();
  field("imgBG", &Card::imgBG).Required();
  field("imgIcon", &Card::imgIcon).Required();
  field("imgButton", &Card::imgButton).Required();
  field("cover", &Card::cover).Required();
  field("btnDimond", &Card::btnDimond).Required();
  method("OnBG_Click", &Card::OnBG_Click);
  method("buyPackWithDiamond", &Card::buyPackWithDiamond);
  method("ShowSample", &Card::ShowSample);
  method("ShowSampleLong", &Card::ShowSampleLong);
}

void SongPackPromoteView::Init(const OfferImageItem* look, Pack pack) {
  _dataPack = std::move(pack);
  // CheckLock also lets albums of type NONE through, but these have no price to show, so the
  // button needs the second test.
  const bool isForSale = CheckLock(*_dataPack) && _dataPack->TypeP() == TypesPack::DIAMOND;
  btnDimond->object().SetActive(isForSale);
  if (isForSale) btnDimond->Show(_dataPack->priceDiamond);
  title->SetPlainText(_dataPack->Title());
  // With markup off, signs in the author's name are shown as they are.
  lblDecription->style.markup = false;
  lblDecription->SetPlainText(FillText("639", "[author]", _dataPack->By()));
  cover->UpdateImageURL(_dataPack->coverimage);
  if (look) setView(*look);
}

void SongPackPromoteView::setView(const OfferImageItem& look) {
  if (look.sptBg) imgBG->sprite = look.sptBg;
  if (look.sptButton) imgButton->sprite = look.sptButton;
  // Unlike the background and the button, a missing icon doesn't keep the card's own picture but
  // hides it.
  imgIcon->object().SetActive(bool(look.sptIcon));
  imgIcon->sprite = look.sptIcon;
}

bool SongPackPromoteView::CheckLock(const ConfigSongPackItem& pack) {
  const TypesPack type = pack.TypeP();
  // Albums of any other type count as not locked, whether or not the player holds them.
  return (type == TypesPack::DIAMOND || type == TypesPack::NONE) && !IsHeld(pack);
}

void SongPackPromoteView::OnBG_Click() {
  if (!_dataPack) return;
  buyPackWithDiamond();
  // Logs the click, not a sale: it is sent whatever comes of the purchase.
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "promote_album_click", {{"for", "purchase"}, {"album", _dataPack->albumName}});
}

void SongPackPromoteView::buyPackWithDiamond() {
  BuyAlbum(_dataPack, "shop_offer");
}

void SongPackPromoteView::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::OnBuySong, MessageBusType::PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &SongPackPromoteView::OnPurchased);
}
void SongPackPromoteView::OnPurchased(Message&) {
  // The news may be about another song or album, so the card checks its own pack again.
  if (_dataPack && !CheckLock(*_dataPack)) object().SetActive(false);
}

void SongPackPromoteView::ShowSample() {
  Init(nullptr, shop_samples::Albums()[0]);
}
void SongPackPromoteView::ShowSampleLong() {
  Init(nullptr, shop_samples::Albums()[1]);
}
