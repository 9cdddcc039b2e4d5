/*
 * Fills the shop's album page and draws its cards. When the page is enabled, and again on news of
 * a purchase or a finished sync, Fill gathers the packs for sale into albums_ and ShowRows tells
 * the list how many rows there are. The list then calls Row for an index, and Row hands the pack
 * to the card's Init. A card keeps its pack, so that a later click knows what to buy.
 */
#include "shop/albums_page.h"

#include "analytics/analytics_helper.h"
#include "cards/album_purchase.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(TabPackagesShop) {
  base<TabScrollBase>();
  method("ShowSample", &TabPackagesShop::ShowSample);
}
// The fields that aren't required are the ones that UpdateUI checks before use.
DESCRIBE(PromoteAlbumItem) {
  field("title", &PromoteAlbumItem::title).Required();
  field("description", &PromoteAlbumItem::description).Required();
  field("songs", &PromoteAlbumItem::songs);
  field("buyBtnText", &PromoteAlbumItem::buyBtnText).Required();
  field("icon", &PromoteAlbumItem::icon);
  field("background", &PromoteAlbumItem::background);
  field("impression", &PromoteAlbumItem::impression);
  method("OnBuyClicked", &PromoteAlbumItem::OnBuyClicked);
}

// ---- The page

void TabPackagesShop::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::OnBuySong, MessageBusType::PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &TabPackagesShop::Refresh);
  // Opening doesn't keep the scroll position; a refresh through news does, so the list stays where
  // the player had it.
  Fill(false);
}

void TabPackagesShop::Refresh(Message&) {
  Fill(true);
}

void TabPackagesShop::Fill(bool keepPosition) {
  // Cleared before the configuration is looked at: without one the page falls back to the row for
  // no albums.
  albums_.clear();
  if (const auto& packs = ConfigManager::Instance()->configSongPack) {
    for (const auto& pack : packs->GetSortedPack()) {
      if (IsForSale(*pack)) albums_.push_back(pack);
    }
  }
  ShowRows(keepPosition);
}

void TabPackagesShop::ShowRows(bool keepPosition) {
  // The free diamonds stand first: whoever is sent here lacks some.
  list->KnowBy(albums_, 1);
  // At least one row follows the diamonds. No albums make 2 rows, the second being "AllHeld";
  // three albums make 4.
  list->Show(
      1 + std::max<int>(1, int(albums_.size())), [this](int index) { return Row(index); }, keepPosition);
}

void TabPackagesShop::ShowSample() {
  albums_ = shop_samples::Albums();
  ShowRows(false);
}

SceneObject* TabPackagesShop::Row(int index) {
  if (index == 0) return &list->Take("FreeDiamonds");
  if (albums_.empty()) return &list->Take("AllHeld");
  SceneObject& card = list->Take("Album");
  // Row 0 is taken by the diamonds, so row 1 shows albums_[0].
  card.Get<PromoteAlbumItem>()->Init(albums_[size_t(index) - 1]);
  return &card;
}

// ---- An album

namespace {

std::string NamesOfSongs(ConfigSongPackItem& album) {
  std::string names;
  // Asks by rising index until no song comes back, so the first gap ends the list.
  for (int i = 0; const auto song = album.GetSongChildByIndex(i); ++i)
    names += (names.empty() ? "" : " · ") + song->songName;
  return names;
}

}  // namespace

void PromoteAlbumItem::Init(std::shared_ptr<ConfigSongPackItem> pack) {
  songPackData = std::move(pack);
  UpdateUI();
}

void PromoteAlbumItem::UpdateUI() {
  if (!songPackData) return;
  title->SetPlainText(songPackData->Title());
  description->SetPlainText(FillText("639", "[author]", songPackData->By()));
  if (songs) songs->SetPlainText(NamesOfSongs(*songPackData));
  if (impression) impression->val = "album_" + std::to_string(songPackData->id);
  if (icon) icon->UpdateImageURL(songPackData->coverimage);
  if (background) background->UpdateImageURL(songPackData->backgroundUrl);
  // The button gets a price here just for packs sold for diamonds; for other types it is left
  // untouched.
  if (songPackData->TypeP() == TypesPack::DIAMOND) buyBtnText->Show(songPackData->priceDiamond);
}

void PromoteAlbumItem::OnBuyClicked() {
  // Only a purchase that BuyAlbum confirms is reported.
  if (!songPackData || !BuyAlbum(songPackData, "songlist")) return;
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "album_purchased", {{"from", "album_tab"}, {"album", songPackData->albumName}});
}
