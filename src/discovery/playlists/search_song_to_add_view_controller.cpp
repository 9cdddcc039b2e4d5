/*
 * Lets the player search for songs, pick several and add them to one playlist together. Without
 * search text all available songs are listed; with it, matches from the local cache come first and
 * pages from the content service are appended as the player scrolls to the end. Picks live in
 * selectedSongIds and touch the playlist only when Done is pressed. pageToken, isAsking_ and
 * currentTextSearch together steer the paging and decide which answers still count.
 */
#include "discovery/playlists/search_song_to_add_view_controller.h"

#include "bridge/song_page.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/search/song_list_search_cache.h"
#include "engine/data/text.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

DESCRIBE(Orvane::Playlist::UI::AddSongCardView) {
  using Card = Orvane::Playlist::UI::AddSongCardView;
  field("cover", &Card::cover).Required();
  field("song", &Card::song).Required();
  field("artist", &Card::artist).Required();
  field("stateButtonAdd", &Card::stateButtonAdd).Required();
  method("Button_OnClick", &Card::Button_OnClick);
}
DESCRIBE(Orvane::Playlist::UI::SearchSongToAddViewController) {
  using View = Orvane::Playlist::UI::SearchSongToAddViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("picked", &View::picked).Required();
  method("OnSearchTextfieldChange", &View::OnSearchTextfieldChange);
  method("ButtonDone_OnClick", &View::ButtonDone_OnClick);
}

namespace Orvane::Playlist::UI {
namespace {

using Tracking = PlaylistEventTracking;

constexpr float kAtEnd = 0.01f;  // of the way from the list's end

}  // namespace

// ---- A row

void AddSongCardView::SetModel(SongRow row) {
  model = std::move(row);
  song->SetPlainText(model->songName);
  artist->SetPlainText(ArtistLine(model->singerName));
  cover->Show(model);
}

// ---- The view

void SearchSongToAddViewController::Create(const std::string& playlistId, std::function<void()> onAdded,
                                           std::function<void()> onClosed) {
  if (StackViewController::IsInFront<SearchSongToAddViewController>()) return;
  auto* const view = StackViewController::Create<SearchSongToAddViewController>({{"playlistId", playlistId}},
                                                                                std::move(onClosed));
  if (view && onAdded) view->onAdded.Add(std::move(onAdded));
}

bool SearchSongToAddViewController::OnInitialized() {
  model = PlaylistManager::Instance()->GetPlaylistById(Option<std::string>("playlistId"));
  if (!model) return false;
  title->SetPlainText(model->name);
  // Songs without a qrdId are left out, since picking, comparing and adding all go by that id.
  if (const auto songs = ConfigManager::Instance()->ConfigSongDataSummary) {
    for (const auto& [id, song] : songs->ListSongDataSimple()) {
      if (!song->qrdId.empty() && songs->isSongAvailable(id)) listAllSongs.push_back(song);
    }
  }
  list->View().moved.Add(this, &SearchSongToAddViewController::ScrollRect_OnValueChanged);
  list->KnowBy(listResultSearchItem);
  OnSearchTextfieldChange("");
  ShowPicked();
  return true;
}

// Picks survive a reload of the playlists. The rows are refreshed because a song may have entered
// or left the playlist, which changes its button.
bool SearchSongToAddViewController::OnPlaylistsLoaded() {
  model = PlaylistManager::Instance()->GetPlaylistById(model->id);
  if (!model) return false;
  list->RefreshShown();
  ShowPicked();
  return true;
}

// The index is made while the player looks at the list.
void SearchSongToAddViewController::OnAnimationEnded(bool isMoveIn) {
  if (isMoveIn) SongListSearchCache::Instance()->CheckInitSearchData(false);
}

void SearchSongToAddViewController::OnSearchTextfieldChange(const std::string& text) {
  const std::vector<std::string> queries = SearchQueries(text, false);
  // Forgets the former search first: with the text cleared, a late answer to it is turned away in
  // OnPage, and a new request is no longer blocked by isAsking_.
  currentTextSearch.clear();
  pageToken.reset();
  isAsking_ = false;
  if (queries.empty()) {
    listResultSearchItem = listAllSongs;
    return ShowRows(false);
  }
  SongListSearchCache& cache = *SongListSearchCache::Instance();
  listResultSearchItem.clear();
  AddRows(cache.SearchSongByAll().Find(queries));
  if (!ABTestManager::Instance()->IsInKidMode()) {
    if (IsContentOnline()) {
      cache.ClearDataSearchQrd();  // it is to know what comes now
      currentTextSearch = SuggestByWord(text);
      // An empty token asks for the first page, while no token at all means that there is nothing
      // to ask. SearchWithQrd must run before ShowRows below, which picks the spinner by
      // isAsking_.
      pageToken = "";
      SearchWithQrd();
    } else {
      AddRows(cache.SearchQrdByAll().Find(queries));
    }
  }
  ShowRows(false);
}

// Each song once, where it came first.
void SearchSongToAddViewController::AddRows(const Found& songs) {
  // Rows [a, b] with [b, c, c] added become [a, b, c]. The views point into the song objects,
  // which stay in place when the vector of pointers grows.
  std::unordered_set<std::string_view> known;
  for (const auto& song : listResultSearchItem) known.insert(song->qrdId);
  for (const auto& song : songs) {
    if (!song->qrdId.empty() && known.insert(song->qrdId).second) listResultSearchItem.push_back(song);
  }
}

void SearchSongToAddViewController::ShowRows(bool keepPosition) {
  // An empty list shows the spinner while an answer is awaited and "nothing found" otherwise; with
  // rows present neither appears.
  const bool isEmpty = listResultSearchItem.empty();
  nothingFound->SetActive(isEmpty && !isAsking_);
  imageSpin->SetActive(isEmpty && isAsking_);
  list->Show(
      int(listResultSearchItem.size()), [this](int index) { return MakeRow(index); }, keepPosition);
}

// ---- The content service

void SearchSongToAddViewController::SearchWithQrd() {
  // The token is tested first, so isAsking_ is set only when a request really goes out. The
  // exchange lets just one run at a time, however often scrolling calls this.
  if (!pageToken || std::exchange(isAsking_, true)) return;
  AskedByPlaylists().searchSong(currentTextSearch, *pageToken, [self = Ref(this)](const SongPage& found) {
    if (self && !self->isClosed) self->OnPage(found);
  });
}

void SearchSongToAddViewController::OnPage(const SongPage& page) {
  // If the player typed on from "lo" to "love", the answer for "lo" is ignored. It returns before
  // isAsking_ is reset, because that flag now belongs to the newer request.
  if (currentTextSearch.empty() || page.keyword != currentTextSearch) return;
  isAsking_ = false;
  // The token is kept after an error, so reaching the end of the list again asks for the same
  // page.
  if (!page.error.empty()) return ShowRows(true);
  pageToken = page.next.empty() ? std::nullopt : std::optional(page.next);
  Found found;
  for (const SongRow& song : page.songs) {
    // The list holds a simpler form of each song, so the full row is kept here by id for MakeRow
    // to show.
    fromContent_.try_emplace(song->qrdID, song);
    found.push_back(std::make_shared<ConfigSongDataSimple>(*song, SongConfigType::QRD));
  }
  AddRows(found);
  ShowRows(true);
}

void SearchSongToAddViewController::ScrollRect_OnValueChanged(Vec2 position) {
  // True in the last hundredth of the way. It can hold for many scroll events in a row;
  // SearchWithQrd sorts out the surplus calls.
  if (position.y <= kAtEnd) SearchWithQrd();
}

// ---- Picking

SceneObject* SearchSongToAddViewController::MakeRow(int index) {
  const ConfigSongDataSimple& song = *listResultSearchItem[size_t(index)];
  // The game's own data is tried first, then the rows received from the service. A song found in
  // neither gets no card.
  SongRow row = GlobalService::GetSongDataItemFromId(song.qrdId, song.ID);
  if (!row) row = fromContent_[song.qrdId];
  if (!row) return nullptr;
  SceneObject& view = list->Take("SongCard");
  AddSongCardView& card = *view.Get<AddSongCardView>();
  card.SetModel(row);
  card.OnButtonAddClick = [this](AddSongCardView& pressed, const SongRow& chosen) {
    ButtonAdd_OnClick(pressed, chosen);
  };
  const bool isPicked = std::ranges::find(selectedSongIds, song.qrdId) != selectedSongIds.end();
  // Being in the playlist already outranks being picked.
  card.SetStateButtonAdd(model->IsSongInPlaylist(song.qrdId) ? AddSongCardView::CannotAdd
                         : isPicked                          ? AddSongCardView::Added
                                                             : AddSongCardView::CanAdd);
  return &view;
}

void SearchSongToAddViewController::ButtonAdd_OnClick(AddSongCardView& row, const SongRow& song) {
  const int limit = PlaylistManager::Instance()->limitSongsPerPlaylist;
  const bool isThere = model->IsSongInPlaylist(song->qrdID);
  // Picks count as if already added: with a limit of 100, 97 songs and 3 picks are full. Taking a
  // pick back is tested first below, so it works even then.
  const bool isFull = int(model->songIds.size() + selectedSongIds.size()) >= limit;
  if (std::erase(selectedSongIds, song->qrdID) > 0) {
    Tracking::LogRemoveSongPlaylist(Tracking::Location::playlist_menu, song->songName, model->name);
    row.SetStateButtonAdd(AddSongCardView::CanAdd);
  } else if (isThere || isFull) {
    // One message covers both cases, but only the reached limit is logged as such.
    if (!isThere) Tracking::LogAddSongLimitReached();
    Tell(FillText("playlist.addFullOrExisted.content", {std::to_string(limit)}),
         Localization::Get("playlist.addFullOrExisted.title"));
  } else {
    selectedSongIds.push_back(song->qrdID);
    row.SetStateButtonAdd(AddSongCardView::Added);
    Tracking::LogAddSongPlaylistChose(Tracking::Location::playlist_menu, song->songName, model->name);
  }
  ShowPicked();
}

void SearchSongToAddViewController::ShowPicked() {
  ShowCount(int(model->songIds.size() + selectedSongIds.size()));
  bottom->SetActive(!selectedSongIds.empty());
  picked->SetText(FillText("AddSongs", {std::to_string(selectedSongIds.size())}));
}

void SearchSongToAddViewController::ButtonDone_OnClick() {
  Tracking::LogAddSongPlaylistDone();
  // The picks are moved out before Back runs at the end; otherwise Back would ask whether to leave
  // them behind.
  const std::vector<std::string> songs = std::exchange(selectedSongIds, {});
  for (const std::string& song : songs) PlaylistManager::Instance()->AddSongToPlaylist(model->id, song);
  // Called after the songs are in the playlist, since the view that opened this one reloads its
  // list in answer.
  onAdded();
  ToastMessage::ShowText(
      FillText("playlist.addedSongToPlaylist", {std::to_string(songs.size()), model->name}), 1);
  Tracking::LogAddPopupShown();
  Back();
}

void SearchSongToAddViewController::Back() {
  if (selectedSongIds.empty()) return BaseViewController::Back();
  Ask(Localization::Get("playlist.back.content"), Localization::Get("playlist.back.title"),
      [this](bool isYes) {
        Tracking::LogAddSongPlaylistExist(isYes ? Tracking::PopupChoice::yes : Tracking::PopupChoice::no);
        // Calls the base version, as this class's own Back would find the picks still there and
        // ask again.
        if (isYes) BaseViewController::Back();
      });
}

}  // namespace Orvane::Playlist::UI
