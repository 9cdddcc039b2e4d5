/*
 * Lets the player pick a playlist for one song, search among the playlists, or make a new one.
 * Create passes the song on as options, OnInitialized reads them, and each change of the search
 * text rebuilds the rows. A press on a row ends in Add, either directly or after the view that
 * makes a playlist reports back. Without a search the first row leads to a new playlist, which
 * shifts the others by one; several methods allow for this.
 */
#include "discovery/playlists/add_to_playlist_view_controller.h"

#include "cards/card_questions.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/search/song_list_search_cache.h"
#include "navigation/scene_manager.h"
#include "playlists/model/playlist_event_tracking.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

DESCRIBE(Orvane::Playlist::UI::AddPlaylistItemView) {
  using Item = Orvane::Playlist::UI::AddPlaylistItemView;
  field("button", &Item::button).Required();
  field("title", &Item::title).Required();
  field("quantity", &Item::quantity).Required();
  field("textLimitReached", &Item::textLimitReached).Required();
  field("image", &Item::image).Required();
  field("imageAdd", &Item::imageAdd).Required();
  field("group", &Item::group).Required();
  method("Button_OnClick", &Item::Button_OnClick);
}
DESCRIBE(Orvane::Playlist::UI::AddToPlaylistViewController) {
  using View = Orvane::Playlist::UI::AddToPlaylistViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("song", &View::song).Required();
  method("InputFieldSearch_OnValueChanged", &View::InputFieldSearch_OnValueChanged);
}

namespace Orvane::Playlist::UI {
namespace {

using Tracking = PlaylistEventTracking;

constexpr float kDim = 0.5f, kTitleOverCount = 14;

// Reaching the limit already counts as full: with a limit of 3, a playlist of 3 songs takes no
// more.
bool IsFull(const Playlist& playlist) {
  return int(playlist.songIds.size()) >= PlaylistManager::Instance()->limitSongsPerPlaylist;
}

}  // namespace

// ---- A row

void AddPlaylistItemView::SetModel(std::shared_ptr<Playlist> playlist) {
  // Null makes this the row for a new playlist. Rows may be used again for another model, so each
  // part is switched both on and off.
  model = std::move(playlist);
  const bool isFull = model && IsFull(*model);
  quantity->object().SetActive(model && !isFull);
  textLimitReached->object().SetActive(isFull);
  image->object().SetActive(bool(model));
  imageAdd->SetActive(!model);
  button->interactable = !isFull;
  group->alpha = isFull ? kDim : 1;
  title->SetPlainText(model ? model->name : Localization::Get("1391"));
  // The title moves up to leave room for the line under it; the row for a new playlist has no such
  // line and keeps it at 0.
  RectOf(title->object()).position.y = model ? kTitleOverCount : 0;
  if (!model) return;
  quantity->SetText(std::to_string(model->songIds.size()) + " " +
                    FillCount("1421", int64_t(model->songIds.size())));
  image->UpdateImageURL(PlaylistManager::IconOf(*model));
}

void AddPlaylistItemView::Button_OnClick() {
  // Both callbacks must be set before a click, as an empty one would throw. MakeRow sets them.
  model ? OnButtonAddClick(model->id) : OnButtonCreateClick();
}

// ---- The view

void AddToPlaylistViewController::Create(const std::string& songId, const std::string& songName,
                                         std::function<void()> onClosed) {
  // A second tap while the view is in front opens nothing more.
  if (StackViewController::IsInFront<AddToPlaylistViewController>()) return;
  StackViewController::Create<AddToPlaylistViewController>({{"songId", songId}, {"songName", songName}},
                                                           std::move(onClosed));
}

void AddToPlaylistViewController::CreateFromCard(const ConfigSongDataItem& song) {
  Create(song.qrdID, song.songName);
  Tracking::LogAddSongPlaylistClick(Tracking::Location::song_card, song.songName);
}

bool AddToPlaylistViewController::OnInitialized() {
  addedSongId = Option<std::string>("songId");
  addedSongName = Option<std::string>("songName");
  // Without a song id there is nothing to add, so the view refuses to start.
  if (addedSongId.empty()) return false;
  song->SetPlainText(addedSongName);
  list->idOf = [this](int index) {
    // isSearching_ counts as 0 or 1. Without a search, index 0 gives -1, the row for a new
    // playlist, and index 1 gives playlist 0; in a search, index 0 is playlist 0.
    const int place = index - !isSearching_;
    return place < 0 ? 0 : std::hash<std::string>()(searchResults[size_t(place)]->id);
  };
  return OnPlaylistsLoaded();
}

bool AddToPlaylistViewController::OnPlaylistsLoaded() {
  const PlaylistManager& lists = *PlaylistManager::Instance();
  quantity->SetText(std::to_string(lists.Count()) + "/" + std::to_string(lists.limitPlaylists));
  // Running the same text again rebuilds the rows from the current playlists and keeps the scroll
  // position.
  InputFieldSearch_OnValueChanged(searched_);
  return true;
}

void AddToPlaylistViewController::OnAnimationEnded(bool isMoveIn) {
  // Points the tip at the first playlist, which is row 1 below the row for a new one, or at row 0
  // when there are no playlists.
  const SceneObject* const first = isMoveIn ? list->ShownItem(searchResults.empty() ? 0 : 1) : nullptr;
  if (first) ShowTip("playlistTutorialSelect", *first, "TipAdd");
}

// Without a text the way to a new playlist stands first.
void AddToPlaylistViewController::InputFieldSearch_OnValueChanged(const std::string& text) {
  // Compared before searched_ is overwritten; after that the two would be equal and a new search
  // would keep the old position.
  const bool keepPosition = text == searched_;
  searched_ = text;
  const std::vector<std::string> queries = SearchQueries(text, false);
  isSearching_ = !queries.empty();
  searchResults = isSearching_ ? SongListSearchCache::Instance()->SearchPlaylist().Find(queries)
                               : PlaylistManager::Instance()->Playlists();
  // Without a search the list has at least the row for a new playlist, so the notice isn't needed.
  nothingFound->SetActive(isSearching_ && searchResults.empty());
  // Four playlists make five rows without a search and four when a search finds them all.
  const int count = int(searchResults.size()) + !isSearching_;
  list->Show(
      count, [this](int index) { return MakeRow(index); }, keepPosition);
}

SceneObject* AddToPlaylistViewController::MakeRow(int index) {
  SceneObject& view = list->Take("PlaylistGridView");
  AddPlaylistItemView& row = *view.Get<AddPlaylistItemView>();
  const int place = index - !isSearching_;
  row.OnButtonAddClick = [this](const std::string& playlistId) { ButtonAdd_OnClick(playlistId); };
  row.OnButtonCreateClick = [this] { OpenCreatePlaylist(); };
  row.SetModel(place < 0 ? nullptr : searchResults[size_t(place)]);
  return &view;
}

void AddToPlaylistViewController::ButtonAdd_OnClick(const std::string& playlistId) {
  const auto playlist = PlaylistManager::Instance()->GetPlaylistById(playlistId);
  if (!playlist) return;
  // A full row can't be pressed, but the playlist may have filled since it was drawn. A song
  // already there gets the same message, while only a full playlist is logged.
  if (playlist->IsSongInPlaylist(addedSongId) || IsFull(*playlist)) {
    if (IsFull(*playlist)) Tracking::LogAddSongLimitReached();
    return Tell(FillText("playlist.addFullOrExisted.content",
                         {std::to_string(PlaylistManager::Instance()->limitSongsPerPlaylist)}),
                Localization::Get("playlist.addFullOrExisted.title"));
  }
  using enum Tracking::Location;
  const bool isDiscovery = ConfigManager::Instance()->CurrentSceneType() == MergeSceneType::DISCOVERY;
  const bool isResult = ::Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI;
  // The result screen is named first, even if the scene type is discovery as well.
  Tracking::LogAddSongPlaylistChose(isResult      ? result
                                    : isDiscovery ? playlist_menu
                                                  : song_card,
                                    addedSongName, playlist->name);
  Add(playlistId);
}

void AddToPlaylistViewController::Add(const std::string& playlistId) {
  PlaylistManager& lists = *PlaylistManager::Instance();
  lists.AddSongToPlaylist(playlistId, addedSongId);
  ToastMessage::ShowText(
      FillText("playlist.addedToPlaylist.single", {lists.GetPlaylistById(playlistId)->name}), 1);
  Tracking::LogAddPopupShown();
  Tracking::LogAddSongPlaylistDone();
  // Calls the base class directly, so ClosePlaylist, which this class's own Back announces, isn't
  // sent after a song was added.
  BaseViewController::Back();
}

void AddToPlaylistViewController::Back() {
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
  BaseViewController::Back();
}

void AddToPlaylistViewController::OpenCreatePlaylist() {
  const auto add = [self = Ref(this)](bool isMade, const std::string& playlistId) {
    // This view may be closed or gone by the time the playlist is made, so both are checked before
    // it is used.
    if (isMade && self && !self->isClosed) self->Add(playlistId);
  };
  CreatePlaylistViewController::Create("", addedSongId, addedSongName, add);
  songLocation().createPlaylistLocation = "my_playlist";
  Tracking::LogCreatePlaylistClick(songLocation().createPlaylistLocation, addedSongName);
}

}  // namespace Orvane::Playlist::UI

// The variable exists for its initializer, which registers the step at start. Cards thus open this
// view through a function they hold, without knowing its class.
[[maybe_unused]] static const bool cardsAddToPlaylists = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByCards().addToPlaylist = Orvane::Playlist::UI::AddToPlaylistViewController::CreateFromCard;
});
