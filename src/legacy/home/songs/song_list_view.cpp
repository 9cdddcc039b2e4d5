/*
 * Fills a scrolling list with the songs of one category or the favourites and acts on taps.
 * UpdateSongsList copies the songs into itemScrollList, and ShowFrom loads them from a scroll
 * position; the list then calls back to give a card its song and handlers. Playing goes through
 * AskToKeepSongs to PlaySong, buying through OnTryToBuySong, which can also end the lesson.
 */
#include "legacy/home/songs/song_list_view.h"

#include "base/bus/message_bus.h"
#include "cards/song_purchase.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "legacy/home/songs/song_item_view.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/tooltip.h"
#include "playerdata/player_data_service.h"

DESCRIBE(Orvane::Cantrels::SongListView) {
  using List = Orvane::Cantrels::SongListView;
  field("indexCategory", &List::indexCategory);
  field("itemScrollList", &List::itemScrollList).Required();
}

namespace Orvane::Cantrels {

void SongListView::OnEnabled() {
  // Only the favourites change with this message, so indexCategory has to be set before enabling.
  if (indexCategory == 0)
    MessageBus::Hear(MessageBusType::FavoriteChanged, this, &SongListView::OnResetSongsList);
  UpdateSongsList();
}

// What a finger has just left is still shown for a moment.
void SongListView::OnResetSongsList(Message&) {
  constexpr double kStays = 0.5;  // seconds
  CallLater(kStays, [this] { UpdateSongsList(); }, {.owner = this});
}

int SongListView::ConvertFromScrollIndexToDataIndex(int place, int songs) {
  // With 5 songs, place -1 gives entry 1, and so does -6, a round further on. songs must not be 0.
  const int entry = std::abs(place) % songs;
  return place > 0 ? songs - entry : entry;
}

void SongListView::PointAt(SceneObject& part, int step) {
  posPoint = part;
  currentStep = step;
  const Canvas& canvas = *object().GetInParents<Canvas>();
  if (setPosPointTutorial) setPosPointTutorial(OutlineOn(canvas, RectOf(part)).centre, step);
}

void SongListView::UpdateSongsList() {
  if (indexCategory < 0) return LogError("There is no category " + std::to_string(indexCategory));
  const auto table = ConfigManager::Instance()->configSongData();
  // Without a table the list keeps the entries it has.
  if (!table) return;
  std::vector<WrapSongList::Entry>& entries = itemScrollList->dataItem;
  if (indexCategory > 0) {
    const auto songs = table->GetListSongsWithCategory(indexCategory);
    entries.assign(songs.begin(), songs.end());
  } else {
    const auto songs = table->GetListFavorite();
    entries.assign(songs.begin(), songs.end());
  }
  RefreshSongList();
}

void SongListView::Initialize() {
  // ShowFrom calls this each time; the exchange lets the callback be set just once.
  if (std::exchange(isInitialized, true)) return;
  itemScrollList->onInitializeItemRef = [this](ItemInSongList& item, int entry) {
    OnSongItemNeedInitialized(item, entry);
  };
}

void SongListView::RefreshSongList() {
  ShowFrom(itemScrollList->Place());
}

void SongListView::ShowFrom(float y) {
  Initialize();
  // Showing the list anew accepts taps again after a song was started.
  ShouldProcessSongItemClick = true;
  itemScrollList->loadDataByPos(y);
}

void SongListView::OnSongItemNeedInitialized(ItemInSongList& item, int entry) {
  // The casts are unchecked: a list with other items or rows must override this method.
  auto& view = static_cast<SongItemView&>(item);
  SongCardUGUI& card = *view.card;
  card.OnSongSelected = [this](PlayRequest request) { OnSongItemClicked(std::move(request)); };
  card.OnTryToBuySong = [this, &card] { OnTryToBuySong(card); };
  view.SetModel(std::static_pointer_cast<ConfigSongDataItem>(itemScrollList->dataItem[size_t(entry)]),
                IsInChart());
}

// ---- Playing and buying

void SongListView::OnSongItemClicked(PlayRequest request) {
  AskToKeepSongs([list = Ref<SongListView>(this), request = std::move(request)] {
    // The list may be gone by the time the answer comes.
    if (list) list->PlaySong(request);
  });
}

void SongListView::PlaySong(PlayRequest request) {
  // Once a start succeeds further taps are ignored; a refused one leaves the list open to the
  // next.
  if (ShouldProcessSongItemClick) ShouldProcessSongItemClick = !StartPlay(std::move(request));
}

void SongListView::OnTryToBuySong(SongCardUGUI& card) {
  const SongPrice price = PriceOf(*card.Model());
  const bool isShort = !price.isCoins && PlayerDataService::Instance()->GetRuby() < price.amount;
  // isShort is tested first, so the lesson ends here only when rubies are lacking, say 30 for a
  // price of 50.
  if (isShort && std::exchange(tutorialmode, false)) {  // it wasn't meant: no shop comes into the lesson
    posPoint = nullptr;
    return;
  }
  const PurchaseResult result = card.SongPriceCtrl->Buy(IsInChart() ? "ChartList" : "SongList");
  // The lesson flag is cleared only after a purchase, so a failed one leaves the lesson on.
  if (result != PurchaseResult::Bought || !std::exchange(tutorialmode, false)) return;
  // Closing comes first, or it would take the new popup away too.
  SV_Root::Instance()->CloseAllPopup();
  SV_Root::Instance()->LoadPopup("SongPurchasedPopup", card.Model());
}

}  // namespace Orvane::Cantrels
