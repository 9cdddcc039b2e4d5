/*
 * Shows one playlist and lets the player play, shuffle, search, extend, thin out, rename, share or
 * delete it. Opening looks the playlist up by id, and RefreshSongList then fills the list: songs
 * the game knows first, the content service's answer after. Loaded songs pass through ShowSongs,
 * which stores them, feeds the search cache and filters them into searchResults, from which
 * MakeCard builds the cards. The remove mode gathers ids in songsToRemove until the player
 * confirms. hasUpdate collects what happened, and whoever opened the view is told of it on
 * closing.
 */
#include "discovery/playlists/playlist_view_controller.h"

#include "analytics/analytics_helper.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/search_song_to_add_view_controller.h"
#include "discovery/playlists/share_playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/search/song_list_search_cache.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "navigation/scene_manager.h"
#include "playerdata/cloud/firebase_storage_service.h"
#include "playlists/model/playlist_event_tracking.h"
#include "session/global_service.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

// Members are bound here to names given as text. Renaming a member in C++ leaves its text as it
// was, and the compiler does not compare the two.
DESCRIBE(Orvane::Playlist::UI::PlaylistViewController) {
  using View = Orvane::Playlist::UI::PlaylistViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("widecard", &View::widecard).Required();
  field("player", &View::player).Required();
  field("ownTools", &View::ownTools).Required();
  field("moreTools", &View::moreTools).Required();
  field("searchTools", &View::searchTools).Required();
  field("playButton", &View::playButton).Required();
  field("renameButton", &View::renameButton).Required();
  field("deleteButton", &View::deleteButton).Required();
  field("textAddToPlaylist", &View::textAddToPlaylist).Required();
  field("field", &View::field).Required();
  field("toggleShuffle", &View::toggleShuffle).Required();
  method("PressPlayButton", &View::PressPlayButton);
  method("OnShuffleButton_ValueChanges", &View::OnShuffleButton_ValueChanges);
  method("ButtonAdd_OnClick", &View::ButtonAdd_OnClick);
  method("ButtonMore_OnClick", &View::ButtonMore_OnClick);
  method("RemoveMode_OnClick", &View::RemoveMode_OnClick);
  method("ButtonDoneRemove_OnClick", &View::ButtonDoneRemove_OnClick);
  method("Rename_OnClick", &View::Rename_OnClick);
  method("Delete_OnClick", &View::Delete_OnClick);
  method("ButtonShare_OnClick", &View::ButtonShare_OnClick);
  method("BtnTextField_OnClick", &View::BtnTextField_OnClick);
  method("BtnCancel_OnClick", &View::BtnCancel_OnClick);
  method("InputFieldSearch_OnValueChanged", &View::InputFieldSearch_OnValueChanged);
}

namespace Orvane::Playlist::UI {
namespace {

using Tracking = PlaylistEventTracking;

constexpr const char* kFromPlaylist = "discovery_playlist";
constexpr const char *kFromDiscovery = "discovery", *kFromCreate = "createPlaylist";
constexpr float kHead = 272, kTools = 80;  // what stands above the songs, and what may unfold there

PlaylistManager& Lists() {
  return *PlaylistManager::Instance();
}

}  // namespace

// ---- Its life

void PlaylistViewController::Create(const std::string& playlistId, const std::string& sourceView,
                                    Closed onClosed) {
  // An empty stack or another kind of view on top gives null here, so the new view is opened. Only
  // the same playlist on top stops it, and then onClosed is dropped without a call.
  const auto* const front = dynamic_cast<PlaylistViewController*>(StackViewController::Instance()->Peek());
  if (front && front->model->id == playlistId) return;
  auto* const view = StackViewController::Create<PlaylistViewController>(
      {{"playlistId", playlistId}, {"sourceView", sourceView}});
  // hasUpdate is read when the view closes, not now, so the caller gets its last state.
  if (view && onClosed) view->OnClosed.Add([view, onClosed] { onClosed(view->hasUpdate); });
}

// Gives false when the id is not among the playlists; nothing below may run then, as it all reads
// model.
bool PlaylistViewController::OnInitialized() {
  model = Lists().GetPlaylistById(Option<std::string>("playlistId"));
  if (!model) return false;
  sourceView = Option<std::string>("sourceView");
  widecard->UpdateImageURL(PlaylistManager::WidecardOf(*model));
  // The list asks for an identity by position, and the position counts in searchResults, not in
  // songs. The member is read at each call, so the ids follow the present filter.
  list->idOf = [this](int index) { return std::hash<std::string>()(searchResults[size_t(index)]->qrdID); };
  ownTools->SetActive(!model->IsPersistent);
  renameButton->SetActive(!model->isFavorite);
  deleteButton->SetActive(!model->isFavorite);
  toggleShuffle->SetSilently(Lists().IsShuffleModeON(model->id));
  ShowTools({});
  ShowModel();
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(
      "playlist_open", {{"location", model->IsPersistent ? "playlist_for_you" : "my_playlist"},
                        {"playlist_name", model->name}});
  return true;
}

// Shows the number of ids first; RefreshSongList may correct it through ShowSongs, for instance to
// the number of known songs when offline.
void PlaylistViewController::ShowModel() {
  title->SetPlainText(model->name);
  ShowCount(int(model->songIds.size()));
  RefreshSongList(false);
}

// Looks the playlist up again by its id, because the pointer held so far may belong to the lists
// as they were before loading. False means that the playlist is no longer there.
bool PlaylistViewController::OnPlaylistsLoaded() {
  model = Lists().GetPlaylistById(model->id);
  if (model) ShowModel();
  return bool(model);
}

void PlaylistViewController::OnAnimationEnded(bool isMoveIn) {
  if (!isMoveIn) {
    if (sourceView == kFromDiscovery) MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
    return;
  }
  ShowTips();
  // A playlist just created leads straight on to adding songs. The mark in options keeps a second
  // move-in from opening that view again.
  if (sourceView == kFromCreate && !options.contains("openedAddSong")) {
    options["openedAddSong"] = true;
    ButtonAdd_OnClick();
  }
}

// First how all of it plays, then in which order.
void PlaylistViewController::ShowTips() {
  // Both tips are about playing, so an empty playlist gets none. ButtonAdd_OnClick calls this
  // again once its view closes, when there may be songs.
  if (model->songIds.empty()) return;
  const auto showSecond = [this] {
    ShowTip("playlistTutorialShuffle", toggleShuffle->object(), "TipShuffle");
  };
  // The second tip is handed to the first as its follow-up. When the play tip is not shown nothing
  // would call it, so it is called here directly.
  if (!ShowTip("playlistTutorialPlay", *playButton, "TipPlay", showSecond)) return showSecond();
  isPlayTipShown_ = true;
  AnalyticsHelper::Instance().LogNormal("play_playlist_popup_shown");
}

// In remove mode this ends only the mode, dropping the marks, and the view stays open. Outside it
// the view itself goes back.
void PlaylistViewController::Back() {
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
  isRemoveMode ? SetRemoveMode(false) : BaseViewController::Back();
}

// Its songs make room for them. A search ends with its field.
void PlaylistViewController::ShowTools(const Ref<SceneObject>& shown) {
  // Asked for tools that are already open, this closes them, so one button both opens and closes.
  // It must be worked out before the loop below changes what is active.
  const bool opens = shown && !shown->IsActive();
  for (const Ref<SceneObject>& tools : {moreTools, searchTools}) tools->SetActive(opens && tools == shown);
  moreTools->Find("Share")->SetActive(FirebaseStorageService::ReachesOthers());
  UiRect& rect = RectOf(list->object());
  // Only the upper edge moves: it lies at -272 with the tools hidden and at -352 when a row of 80
  // is unfolded.
  rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, -kHead - (opens ? kTools : 0)});
  if (!searchTools->IsActive()) field->SetText("");
}

// ---- Songs

// Those that the game knows stand there at once; the player waits only for others.
void PlaylistViewController::RefreshSongList(bool forceOffline) {
  // Counts up even when nothing will be asked, so that an answer still on its way cannot overwrite
  // what is shown now.
  ++request_;
  const bool asks = !forceOffline && !model->songIds.empty() && IsContentOnline();
  Songs known = PlaylistManager::KnownSongs(model->songIds);
  // With 20 ids of which 12 are known, the count reads 20 while the service is asked, and 12 when
  // it is not. The spinner turns only if there is no known song to show meanwhile.
  const int count = int(asks ? model->songIds.size() : known.size());
  imageSpin->SetActive(asks && known.empty());
  ShowSongs(std::move(known), count);
  if (!asks) return;
  // The answer may come after the view is closed or after a newer request; both are checked before
  // it is used. The ids are copied along, since the playlist may change in the meantime.
  AskedByPlaylists().getSongsByIds(
      model->songIds, [self = Ref(this), request = request_, asked = model->songIds](const SongPage& page) {
        if (self && !self->isClosed && request == self->request_) self->OnSongs(page, asked);
      });
}

void PlaylistViewController::OnSongs(const SongPage& page, const std::vector<std::string>& asked) {
  // A failure is told only if songs are missing from the screen. Either way the list falls back to
  // the known songs, and passing true keeps it from asking again.
  if (!page.error.empty()) {
    if (songs.size() < model->songIds.size()) Tell(Localization::Get("1417"), Localization::Get("1416"));
    return RefreshSongList(true);
  }
  // Must come before ShowSongs: ShowHint reads the spinner and holds back the "nothing found" note
  // while it turns.
  imageSpin->SetActive(false);
  ShowSongs(page.songs, page.total);
  // Nothing that a player collected goes unless it is sure to be gone. A number is a song of the tables.
  if (!page.IsWhole()) return;
  // Goes through the ids that were asked for, not the playlist's own list: a song added since then
  // was not in the question, so its absence proves nothing. Removing from the playlist also cannot
  // disturb this loop. An id such as "1024" stays even when the page lacks it.
  for (const std::string& id : asked) {
    if (!ParseInt(id) && std::ranges::find(page.songs, id, &ConfigSongDataItem::qrdID) == page.songs.end())
      Lists().RemoveSongFromPlaylist(model->id, id);
  }
}

// The cache gets the new songs before the filter runs, because the filter searches that cache.
// Passing the present text again keeps both the search and the scroll position.
void PlaylistViewController::ShowSongs(Songs loaded, int total) {
  songs = std::move(loaded);
  ShowCount(total);
  SongListSearchCache::Instance()->SearchSongInPlaylistByAll(songs, true);
  InputFieldSearch_OnValueChanged(currentSearchText);
}

void PlaylistViewController::InputFieldSearch_OnValueChanged(const std::string& text) {
  // Compared before the text is stored. New text starts the list from its top, while the same text
  // means that only the songs changed.
  const bool keepPosition = text == currentSearchText;
  currentSearchText = text;
  const std::vector<std::string> queries = SearchQueries(text, false);
  searchResults =
      queries.empty()
          ? songs
          : SongListSearchCache::Instance()->SearchSongInPlaylistByAll(songs, false)->Find(queries);
  list->Show(
      int(searchResults.size()), [this](int index) { return MakeCard(index); }, keepPosition);
  ShowHint();
}

// The two notes exclude each other: one needs a playlist without ids, the other a playlist with
// ids but no row to show.
void PlaylistViewController::ShowHint() {
  textAddToPlaylist->SetActive(model->songIds.empty());
  nothingFound->SetActive(!model->songIds.empty() && searchResults.empty() && !imageSpin->IsActive());
}

SceneObject* PlaylistViewController::MakeCard(int index) {
  const SongRow& song = searchResults[size_t(index)];
  SceneObject& view = Orvane::Cantrels::ShowSongCard(*list, song, index, "playlist");
  SongCard& card = *view.GetInChildren<SongCard>(true);
  // A card may come back for another song with its handler still attached. Without the removal
  // first, one press would be handled twice.
  card.OnSongPlayClicked.Remove(this, &PlaylistViewController::SongCard_OnSongPlayClicked);
  card.OnSongPlayClicked.Add(this, &PlaylistViewController::SongCard_OnSongPlayClicked);
  card.OnRemoveFromPlaylistToggle = [this](const std::string& id, bool isRemove) {
    SongCard_OnRemoveFromPlaylistToggle(id, isRemove);
  };
  // Outside the remove mode a card is touched only if its remove button is still showing from
  // earlier use.
  if (isRemoveMode || card.buttonRemoveRect->IsActive()) card.SetRemovePlaylistMode(isRemoveMode);
  // The mark is restored from songsToRemove, since the card itself does not remember which song
  // was marked.
  if (isRemoveMode)
    card.RefreshButtonRemoveStatus(std::ranges::find(songsToRemove, song->qrdID) != songsToRemove.end());
  return &view;
}

// ---- Playing

void PlaylistViewController::PressPlayButton() {
  // Works through the obstacles in turn: no songs in the playlist, songs not loaded yet, none
  // playable. Only then is the hidden player card given its first song and started.
  if (model->songIds.empty()) {
    const auto find = [this](bool isYes) {
      if (isYes) ButtonAdd_OnClick();
    };
    return Ask(Localization::Get("1232"), "", find, false);
  }
  // On their way; or a song is, and has its place in the order.
  if (songs.empty() || ::Cantrels::SceneManager::Instance()->IsWaiting()) return;
  if (IsTipShown() && isPlayTipShown_) AnalyticsHelper::Instance().LogNormal("play_playlist_popup_click");
  const size_t playable = size_t(std::ranges::count_if(songs, PlaylistManager::CanPlay));
  // Two different messages: at least one song is unlocked but cannot be played now, or all of them
  // are locked.
  if (playable == 0) {
    const bool isOneOpen =
        std::ranges::any_of(songs, [](const SongRow& song) { return checkSongUnlock(*song); });
    return ToastMessage::ShowText(Localization::Get(isOneOpen ? "PlaylistOutOfReach" : "PlaylistClosed"), 1);
  }
  GlobalService::Instance()->CurrentSongPlayType = kFromPlaylist;
  // The playlist mode is switched on only after StartPlay accepts, so a refused start leaves it as
  // it was. With 20 songs and 17 playable, the toast speaks of 3 left out.
  player->OnSongSelected = [this, leftOut = songs.size() - playable](PlayRequest play) {
    if (!StartPlay(std::move(play))) return;
    Lists().SetIsPlayingPlaylistMode(true, model->id);
    if (leftOut > 0) ToastMessage::ShowText(FillText("PlaylistLeftOut", {std::to_string(leftOut)}), 1);
  };
  // Takes all songs and not searchResults, so an open search does not narrow what will be played.
  player->SetModel(Lists().GetFirstAutoplaySong(model->id, songs));
  player->from = "playlist";
  player->OnSongPlay();
  Tracking::LogNonstopClick(int(searchResults.size()), model->name);
}

// One song alone, unless the list was playing already.
void PlaylistViewController::SongCard_OnSongPlayClicked(SongCard*, const SongRow&) {
  GlobalService::Instance()->CurrentSongPlayType = kFromPlaylist;
  // Writes the mode back unchanged; the call is there to pass on the id of this playlist.
  Lists().SetIsPlayingPlaylistMode(Lists().IsPlayingPlaylistMode(), model->id);
}

void PlaylistViewController::OnShuffleButton_ValueChanges(bool isOn) {
  ToastMessage::ShowText(Localization::Get(isOn ? "1435" : "1436"), 0.25f);
  Lists().updateShufflePlaylist(model->id, isOn);
}

// ---- Songs come and go

void PlaylistViewController::ButtonAdd_OnClick() {
  // Both callbacks hold a Ref and check isClosed, as the add view may call them when this view has
  // already gone.
  const auto showSongs = [self = Ref(this)] {
    if (!self || self->isClosed) return;
    self->hasUpdate = true;
    self->RefreshSongList(false);
  };
  const auto showTips = [self = Ref(this)] {
    if (self && !self->isClosed) self->ShowTips();
  };
  SearchSongToAddViewController::Create(model->id, showSongs, showTips);
  Tracking::LogAddSongPlaylistClick(Tracking::Location::playlist_menu, "");
}

// Marks are cleared on entering and on leaving alike, so anyone who still needs them must copy
// them first.
void PlaylistViewController::SetRemoveMode(bool isOn) {
  isRemoveMode = isOn;
  songsToRemove.clear();
  bottom->SetActive(isOn);
  ShowTools({});
  list->RefreshShown();
}

void PlaylistViewController::RemoveMode_OnClick() {
  Tracking::LogRemovePlaylistButtonClick(model->name);
  if (model->songIds.empty()) return Tell(Localization::Get("playlist.remove.0song"));
  SetRemoveMode(true);
}

void PlaylistViewController::SongCard_OnRemoveFromPlaylistToggle(const std::string& id, bool isRemove) {
  // Erasing first keeps an id in the list at most once, so the number in the later warning is
  // right even if the same mark is reported twice.
  std::erase(songsToRemove, id);
  if (!isRemove) return;
  songsToRemove.push_back(id);
  const auto shown = std::ranges::find(searchResults, id, &ConfigSongDataItem::qrdID);
  Tracking::LogRemoveSongPlaylist(Tracking::Location::playlist_menu,
                                  shown == searchResults.end() ? "" : (*shown)->songName, model->name);
}

void PlaylistViewController::ButtonDoneRemove_OnClick() {
  // Done without marks simply leaves the mode. A "no" to the question changes nothing: mode and
  // marks remain.
  if (songsToRemove.empty()) return SetRemoveMode(false);
  Ask(FillCount("playlist.remove.warning", int64_t(songsToRemove.size())), "", [this](bool isYes) {
    if (isYes) RemoveMarked();
  });
}

void PlaylistViewController::RemoveMarked() {
  // The copy is needed because SetRemoveMode clears songsToRemove. ButtonDoneRemove_OnClick has
  // made sure that it is not empty, which gone.front() below relies on.
  const std::vector<std::string> gone = songsToRemove;
  SetRemoveMode(false);
  bool isRemoved = false;
  for (const std::string& id : gone) isRemoved = Lists().RemoveSongFromPlaylist(model->id, id);
  if (!isRemoved) return;
  hasUpdate = true;
  // The name is looked up while songs still holds the removed song; ShowSongs replaces that list
  // at the end.
  const auto first = std::ranges::find(songs, gone.front(), &ConfigSongDataItem::qrdID);
  ToastMessage::ShowText(gone.size() == 1 && first != songs.end()
                             ? FillText("playlist.remove.success.single", {(*first)->songName})
                             : FillText("playlist.remove.success.multi", {std::to_string(gone.size())}),
                         1);
  // The remaining rows are already here, so they are filtered and shown without another request.
  Songs left = songs;
  std::erase_if(left,
                [&](const SongRow& song) { return std::ranges::find(gone, song->qrdID) != gone.end(); });
  const int count = int(left.size());
  ShowSongs(std::move(left), count);
}

// ---- The playlist itself

void PlaylistViewController::Rename_OnClick() {
  Tracking::LogRenamePlaylistButtonClick(model->name);
  if (model->isFavorite) return Tell(Localization::Get("playlist.rename.notallow"));
  CreatePlaylistViewController::Create(
      model->id, "", "", [self = Ref(this)](bool isRenamed, const std::string&) {
        if (!self) return;
        self->hasUpdate = isRenamed;
        if (!isRenamed) return;
        // The title still shows the former name at this point, and the log wants both, so it has
        // to be read before the next line replaces it.
        Tracking::LogRenamePlaylistSuccess(self->title->Text(), self->model->name);
        self->title->SetPlainText(self->model->name);
      });
}

void PlaylistViewController::Delete_OnClick() {
  if (model->isFavorite) return Tell(Localization::Get("playlist.delete.notallow"));
  Ask(Localization::Get("playlist.delete.warning"), "", [this](bool isYes) {
    // Either choice is logged, and before the playlist is removed.
    Tracking::LogDeletePlaylistClick(model->name,
                                     isYes ? Tracking::PopupChoice::yes : Tracking::PopupChoice::no);
    if (!isYes) return;
    Lists().RemovePlaylist(model->id);
    hasUpdate = true;
    Back();
  });
}

void PlaylistViewController::ButtonShare_OnClick() {
  Tracking::LogSharePlaylistClick(model->name);
  if (NetworkReachability() == Reachability::None) return Tell(Localization::Get("140"));
  SharePlaylistViewController::Create(model);
}

// ---- The search field

void PlaylistViewController::BtnTextField_OnClick() {
  // A second press closes the field again, so the focus is set only if it is open afterwards.
  ShowTools(searchTools);
  if (searchTools->IsActive()) field->Focus();
}
void PlaylistViewController::BtnCancel_OnClick() {
  ShowTools({});
}

}  // namespace Orvane::Playlist::UI
