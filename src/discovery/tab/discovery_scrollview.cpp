/*
 * Builds the discovery tab's rows from a configured layout, keeps them up to date and follows
 * paths into them. InitScrollview turns the layout into a queue of models, and BuildOverFrames
 * makes rows from it in small portions so that no long pause arises at once. FinishBuilding then
 * settles visibility and restores the earlier state. Navigate can't wait for that and builds the
 * rest immediately. The flags isBegun_ and isInitScrollView tell a queue already filled from rows
 * already complete, and ReInit resets both.
 */
#include "discovery/tab/discovery_scrollview.h"

#include <chrono>

#include "cards/songs_of_rows.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/items/difficulty_scroll_view.h"
#include "discovery/playlists/playlist_discovery.h"
#include "discovery/tab/genre_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/ui/layout.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "playlists/model/playlist_manager.h"
#include "session/global_service.h"
#include "session/song_lock.h"

using Orvane::Playlist::UI::PlaylistDiscoveryScrollview;

DESCRIBE(Layout2020Config) {
  field("enable", &Layout2020Config::enable);
  field("data", &Layout2020Config::data);
}
DESCRIBE(DiscoveryScrollview) {
  field("bigScroll", &DiscoveryScrollview::bigScroll).Required();
  field("patterns", &DiscoveryScrollview::patterns).Required();
  field("emptyState", &DiscoveryScrollview::emptyState).Required();
}

namespace {

// Matched against a row's name, not its id.
constexpr const char* kDifficultyRow = "difficulty";
constexpr int kNewSongsLimit = 20;
constexpr float kRowWidth = 588;                           // as rows are drawn; they grow with the view
constexpr auto kBuildTime = std::chrono::milliseconds(5);  // of a frame

// The template of a row, or none for rows whose feature isn't there.
const char* PatternOf(E_DISCOVERY kind) {
  // A range test, so it relies on the kids' rows lying together in the enum. An id that no case
  // lists falls through to "SongRow", even a number the enum doesn't know.
  if (kind >= E_DISCOVERY::KID_RECENTLY && kind <= E_DISCOVERY::KID_POP) return "KidRow";
  switch (kind) {
    case E_DISCOVERY::NONE: return nullptr;
    case E_DISCOVERY::PROMOTION: return "PromotedAlbum";
    case E_DISCOVERY::SONG_SHARD: return "ShardRow";
    case E_DISCOVERY::MY_PLAYLISTS:
    case E_DISCOVERY::PLAYLIST_FOR_YOU: return "PlaylistRow";
    case E_DISCOVERY::ALBUM: return "AlbumRow";
    case E_DISCOVERY::ARTIST: return "ArtistRow";
    case E_DISCOVERY::GENRE: return "GenreRow";
    case E_DISCOVERY::DIFFICULTY: return "DifficultyRow";
    default: return "SongRow";
  }
}

void SortRows(std::vector<DiscoveryCateModel>& rows) {
  // Stable, so rows with the same position keep the order of the configuration.
  std::stable_sort(rows.begin(), rows.end(), [](const auto& a, const auto& b) { return a.pos < b.pos; });
}

std::vector<DiscoveryCateModel> RowsOfLayout() {
  if (!ABTestManager::Instance()->IsInKidMode()) {
    // Held by reference, because Arrange has to change the kept layout and remember that it did.
    // The caller gets a copy of the rows.
    auto& layout = ConfigManager::Instance()->configsFrb->DiscoveryLayout().As<Layout2020Config>();
    layout.Arrange();
    return layout.data;
  }
  std::vector<DiscoveryCateModel> rows;
  // Read afresh on each call, so the kids' rows need no mark for having been arranged.
  ReadJsonText(AbtestController::Instance()->GetDataOptionAb(ABName::AB_KID_MODE), rows);
  SortRows(rows);
  return rows;
}

}  // namespace

void Layout2020Config::Arrange() {
  // Sorting and the shard row happen once; a second pass would add another shard row and push the
  // others down again. The new songs are tried every time and guard themselves against repetition.
  if (!std::exchange(isArranged, true)) {
    SortRows(data);
    if (ABTestManager::Instance()->ABTestNextEvolution().isUsingSongShard) AddShardRow();
  }
  AddNewSongsRow();
}

// Its album may come later than the rows.
void Layout2020Config::AddNewSongsRow() {
  const auto album = NewSongsAlbum();
  if (!album || !Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NewSongsDiscovery.IsEnabled())
    return;
  const auto difficulty =
      std::find_if(data.begin(), data.end(), [](const auto& row) { return row.name == kDifficultyRow; });
  // The order of the tests matters: the end is ruled out before difficulty[1] is read. A new-songs
  // row already in that place means an earlier call has added it.
  if (difficulty == data.end() || difficulty + 1 == data.end() ||
      difficulty[1].id == int(E_DISCOVERY::NEW_SONGS))
    return;
  // The position is the index of the new row: after a difficulty row at index 3 it gets 4. The
  // following rows keep their numbers, as sorting is over and from here a position matters just
  // for being at least 1.
  data.insert(difficulty + 1, {.id = int(E_DISCOVERY::NEW_SONGS),
                               .name = album->albumName,
                               .localized = album->albumName,
                               .pos = int(difficulty - data.begin()) + 1,
                               .limit = kNewSongsLimit});
}

// Second in the tab; the rows from there on move down.
void Layout2020Config::AddShardRow() {
  constexpr int kPlace = 2;
  const auto second =
      std::find_if(data.rbegin(), data.rend(), [](const auto& row) { return row.pos == kPlace; });
  // Turns the reverse iterator into a plain index. For positions 1, 2, 3 the match is at index 1:
  // rend() - second is 2, less 1. This is worked out before the shift, after which no row has
  // position 2.
  const size_t at = second == data.rend() ? 0 : size_t(data.rend() - second) - 1;
  // The comparison adds 1 or 0, so positions 1, 2, 3 become 1, 3, 4 and leave 2 for the new row.
  for (DiscoveryCateModel& row : data) row.pos += row.pos >= kPlace;
  data.insert(data.begin() + ptrdiff_t(at), {.id = int(E_DISCOVERY::SONG_SHARD),
                                             .name = "Music Note",
                                             .localized = "1128",
                                             .pos = kPlace,
                                             .limit = 7});
}

// ---- Its life

void DiscoveryScrollview::OnCreated() {
  for (const MessageBusType news : {MessageBusType::SongListChanged, MessageBusType::AlbumChanged})
    MessageBus::Subscribe(news, this, &DiscoveryScrollview::OnTablesChanged);
  whoPlays().onAnother.Add(this, [this](AnotherPlays) {
    wasBuilt_ = false;
    ReInit();
  });
}

void DiscoveryScrollview::OnEnabled() {
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &DiscoveryScrollview::OnFavoriteChanged);
  MessageBus::Hear(MessageBusType::FavoriteChanged, this, &DiscoveryScrollview::OnFavoriteChanged);
  // Runs at each enabling: it starts the building, carries on with one that was begun, or
  // refreshes the finished rows.
  InitScrollview();
}

void DiscoveryScrollview::ReInit() {
  // The promotion and the greeting aren't in scrollviews, so they are destroyed separately below.
  for (const Ref<BaseDiscoveryScrollview>& row : scrollviews) {
    if (row) Destroy(row->object());
  }
  if (greeting_) Destroy(std::exchange(greeting_, {}));
  if (promotion_) Destroy(std::exchange(promotion_, {})->object());
  scrollviews.clear();
  waiting_.clear();
  // With both flags down, InitScrollview fills the queue anew. For a hidden tab that happens at
  // its next enabling.
  isBegun_ = isInitScrollView = false;
  if (object().IsActiveInHierarchy()) InitScrollview();
}

LayoutDiscovery& DiscoveryScrollview::Layout() const {
  // The result is used unchecked, so this component must sit below a LayoutDiscovery.
  return *object().GetInParents<LayoutDiscovery>();
}

// ---- Rows

void DiscoveryScrollview::InitScrollview() {
  if (isInitScrollView) {
    for (const Ref<BaseDiscoveryScrollview>& row : scrollviews) row->Refresh();
    return CheckUpdateScrollview();
  }
  // If the tab is enabled again halfway through, the queue isn't refilled, and building goes on
  // with the models still waiting.
  if (!std::exchange(isBegun_, true)) {
    if (ABTestManager::Instance()->IsInKidMode()) greeting_ = Make("HelloKid");
    for (const DiscoveryCateModel& row : RowsOfLayout()) {
      if (row.pos >= 1 && PatternOf(E_DISCOVERY(row.id)))
        waiting_.push_back(std::make_shared<DiscoveryCateModel>(row));
    }
    // BuildNext takes from the back, so the queue is turned round: rows 1, 2, 3 wait as 3, 2, 1
    // and are made in their proper order.
    std::reverse(waiting_.begin(), waiting_.end());
  }
  // Somebody who comes back sees the rows where they were left, not on their way there.
  if (discoveryState().BigScrollY > DiscoveryState::kNothing) Layout().bigScrollGroup->alpha = 0;
  StartRoutine(BuildOverFrames());
}

Routine DiscoveryScrollview::BuildOverFrames() {
  while (!isInitScrollView) {
    const auto begun = std::chrono::steady_clock::now();
    // The clock is asked between rows, so a slow row can overrun the time. With rows of 3 ms, two
    // are made in a frame: the checks see 0 and 3 ms, then stop at 6.
    while (std::chrono::steady_clock::now() - begun < kBuildTime && BuildNext()) {
    }
    if (waiting_.empty()) FinishBuilding();
    co_await NextFrame();
  }
}

// False means that the queue is empty. A model for which MakeRow makes no row still counts as a
// step.
bool DiscoveryScrollview::BuildNext() {
  if (waiting_.empty()) return false;
  const Model model = std::move(waiting_.back());
  waiting_.pop_back();
  MakeRow(model);
  return true;
}

// Makes what is left within this call. The routine over frames then finds isInitScrollView set and
// ends.
void DiscoveryScrollview::BuildRest() {
  while (BuildNext()) {
  }
  FinishBuilding();
}

void DiscoveryScrollview::FinishBuilding() {
  // Both the routine and BuildRest get here, but the steps below must run once for each build.
  if (std::exchange(isInitScrollView, true)) return;
  wasBuilt_ = true;
  // Counts the listed rows alone, so a promotion by itself doesn't keep the empty state away.
  emptyState->SetActive(scrollviews.empty());
  // Lays out the content before CheckPreviousState, so that a restored scroll position meets rows
  // in their final places.
  CheckUpdateScrollview();
  // Undoes the invisibility that InitScrollview may have set, unless the group isn't interactable;
  // then its alpha is left as it is.
  if (LayoutDiscovery& layout = Layout(); layout.bigScrollGroup->interactable)
    layout.bigScrollGroup->alpha = 1;
  Layout().CheckPreviousState();
}

void DiscoveryScrollview::MakeRow(const Model& model) {
  const auto kind = E_DISCOVERY(model->id);
  const bool isOnlyWithSongs = kind == E_DISCOVERY::NEAR_3_STAR || kind == E_DISCOVERY::SONG_SHARD;
  // Asked before anything is instantiated, so a row without songs leaves no empty object behind.
  if (isOnlyWithSongs && SongsOfRow(kind, 1).empty()) return;
  SceneObject* const made = Make(PatternOf(kind));
  if (!made) return;
  // The promotion is another kind of component, without InitData. ShowPromotion gives it its album
  // when the building is finished.
  if (kind == E_DISCOVERY::PROMOTION) {
    promotion_ = made->Get<SongPackPromoteView>();
    return;
  }
  BaseDiscoveryScrollview& row = *made->Get<BaseDiscoveryScrollview>();
  LayoutDiscovery& layout = Layout();
  // The typed reference lets Navigate reach the row, and the model kept by the layout goes along
  // when a single album is opened. Artists and genres work the same way.
  if (kind == E_DISCOVERY::ALBUM)
    albumScrollview = dynamic_cast<AlbumDiscoveryScrollview*>(&row), layout.albumModel = model;
  if (kind == E_DISCOVERY::ARTIST)
    artistScrollview = dynamic_cast<ArtistDiscoveryScrollview*>(&row), layout.artistModel = model;
  if (kind == E_DISCOVERY::GENRE)
    genreScrollView = dynamic_cast<GenreDiscoveryScrollview*>(&row), layout.genreModel = model;
  if (kind == E_DISCOVERY::FAVORITE || kind == E_DISCOVERY::KID_FAVORITE) favorites_ = row;
  if (kind == E_DISCOVERY::MY_PLAYLISTS)
    playlistScrollview = dynamic_cast<PlaylistDiscoveryScrollview*>(&row);
  if (auto* const levels = dynamic_cast<Orvane::DifficultyScrollView*>(&row)) {
    levels->showSongList = [tab = Ref<LayoutDiscovery>(layout)](std::string_view title,
                                                                const std::vector<SongRow>& songs) {
      tab->ShowSongList({.title = std::string(title), .data = songs});
    };
  }
  scrollviews.emplace_back(row);
  // Comes last, so the row fills itself when its callback and the references to it are already
  // set.
  row.InitData(model, layout);
}

SceneObject* DiscoveryScrollview::Make(std::string_view pattern) {
  const auto found =
      std::ranges::find(patterns, pattern, [](const Ref<SceneObject>& one) { return one->name(); });
  if (found == patterns.end()) {
    LogError("cannot get song scroll view");
    return nullptr;
  }
  SceneObject& made = Instantiate(**found, bigScroll->content.Get());
  UiRect& rect = RectOf(made);
  // Keeps the margin of a template narrower than 588: one of 560 in a content of 640 becomes 640 -
  // 28 = 612. A template of 588 or more takes the full width.
  rect.SetWidth(RectOf(*bigScroll->content).Width() -
                (rect.Width() < kRowWidth ? kRowWidth - rect.Width() : 0));
  made.SetActive(true);
  return &made;
}

// The first album that the player can still buy.
void DiscoveryScrollview::ShowPromotion() {
  const auto& albums = ConfigManager::Instance()->configSongPack;
  // Without the album table the list is empty, which hides the promotion.
  const auto all = albums ? albums->GetSortedPack() : std::vector<SongPackPromoteView::Pack>();
  const auto found = std::ranges::find_if(all, [](const auto& album) { return IsForSale(*album); });
  promotion_->object().SetActive(found != all.end());
  if (found != all.end()) promotion_->Init(nullptr, *found);
}

// The favourites are seen while there are any.
void DiscoveryScrollview::CheckUpdateScrollview() {
  if (promotion_) ShowPromotion();
  if (favorites_) favorites_->object().SetActive(!Profile().GetListIdSongFavourite().empty());
  // Rows switched on or off move those below them, and PlaceOf reads the positions, so the layout
  // is brought up to date now.
  ForceLayout(*bigScroll->content);
}

void DiscoveryScrollview::OnFavoriteChanged(Message&) {
  // While rows are still being made there is nothing to do, since FinishBuilding calls
  // CheckUpdateScrollview itself.
  if (!isInitScrollView) return;
  if (favorites_) favorites_->Refresh();
  CheckUpdateScrollview();
}

// ---- Paths

float DiscoveryScrollview::PlaceOf(const Component& row) const {
  const UiRect& rect = RectOf(row.object());
  // Distance from the top of the content to the row's upper edge, with y falling downwards. At y =
  // -500, height 200 and pivot 0.5 it is 500 - 100 = 400. The clamp keeps the last rows from
  // scrolling beyond the end.
  return std::clamp(-rect.position.y - rect.Height() * (1 - rect.pivot.y), 0.0f, bigScroll->Range().y);
}

bool DiscoveryScrollview::GlideTo(E_DISCOVERY kind, float seconds) {
  const auto row = std::ranges::find(scrollviews, kind, &BaseDiscoveryScrollview::Kind);
  // False means that no row of this kind was made, for instance because it had no songs.
  if (row == scrollviews.end()) return false;
  TweenNumber(*this, Place(), PlaceOf(**row), seconds, [this](float y) { GoTo(y); });
  return true;
}

// True means the path was followed to its end. False can still have opened something, such as the
// grid in place of an unknown album.
bool DiscoveryScrollview::Navigate(const std::vector<std::string>& paths, bool skipAnim) {
  if (!isInitScrollView) discoveryState().Clear();  // nothing old comes back over the target
  InitScrollview();
  // The target's row has to exist before the references below are tested. If everything is built
  // already, this changes nothing.
  BuildRest();
  if (paths.empty()) return false;
  if (paths[0] == "ALBUM" && albumScrollview) return OpenAlbum(paths, skipAnim);
  if (paths[0] == "GENRE" && genreScrollView) return OpenGenre(paths, skipAnim);
  if (paths[0] == "PLAYLIST" && playlistScrollview) return OpenPlaylist(paths);
  // Tested without its row, unlike the others, because a single artist can be opened when the tab
  // has no artist row.
  if (paths[0] == "ARTIST") return OpenArtist(paths, skipAnim);
  return false;
}

bool DiscoveryScrollview::OpenAlbum(const std::vector<std::string>& paths, bool skipAnim) {
  ScrollTo(*albumScrollview);
  const auto album = paths.size() > 1 ? AlbumDiscoveryScrollview::FindAlbum(paths[1]) : nullptr;
  if (!album) {
    albumScrollview->ShowGridAlbum(skipAnim);
    // For "ALBUM" alone the grid was the target; with an id that wasn't found it is a substitute,
    // so the answer is false.
    return paths.size() == 1;
  }
  // A negative index means that the song isn't in the album. The album opens at its first song all
  // the same, and false is returned.
  const int song = paths.size() > 2 ? album->FindSongIndex(paths[2]) : 0;
  Layout().ShowAlbum(album, std::max(song, 0), Layout().albumModel, skipAnim);
  return song >= 0;
}

bool DiscoveryScrollview::OpenGenre(const std::vector<std::string>& paths, bool skipAnim) {
  ScrollTo(*genreScrollView);
  if (paths.size() > 1) {
    for (const GenreDataModel& genre : GenreController::genreData()) {
      // Compared with the genre's key, not with the name that is shown.
      if (genre.genre != paths[1]) continue;
      Layout().ShowGenre(genre.name, genre.genre, 0, Layout().genreModel, skipAnim);
      return true;
    }
  }
  genreScrollView->ShowGridGenre(skipAnim);
  return paths.size() == 1;
}

bool DiscoveryScrollview::OpenPlaylist(const std::vector<std::string>& paths) {
  ScrollTo(*playlistScrollview);
  if (paths.size() > 1) {
    for (const auto& playlist : Orvane::Playlist::PlaylistManager::Instance()->Playlists()) {
      // Two words are understood here, "FAVORITE" and "PREMIUM"; an id of a playlist isn't
      // compared. The first playlist that fits is opened.
      const bool isMeant =
          (paths[1] == "FAVORITE" && playlist->isFavorite) ||
          (paths[1] == "PREMIUM" && Orvane::Playlist::PlaylistManager::IsPlaylistGift(playlist->id));
      if (!isMeant) continue;
      PlaylistDiscoveryScrollview::Open(playlist->id);
      return true;
    }
  }
  playlistScrollview->ShowGridPlaylist();
  return paths.size() == 1;
}

bool DiscoveryScrollview::OpenArtist(const std::vector<std::string>& paths, bool skipAnim) {
  if (paths.size() > 1) {
    discoveryState().Clear();
    const auto& artists = ConfigManager::Instance()->configArtistDiscovery;
    const auto artist = artists ? artists->FindRecordByIndex("id", paths[1]) : nullptr;
    // An id that isn't in the table is used as a search text instead, and that counts as success.
    artist ? Layout().ShowArtist(artist, 0, Layout().artistModel, true, skipAnim)
           : Layout().ShowSearchResult(paths[1]);
    return true;
  }
  // The grid is opened through the row, so here, other than for a single artist, the row is
  // needed.
  if (!artistScrollview) return false;
  ScrollTo(*artistScrollview);
  artistScrollview->ShowGridArtist(skipAnim);
  return true;
}
