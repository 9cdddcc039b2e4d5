/*
 * Fills one recycling grid with cards of playlists, albums, artists or genres, depending on which
 * part of a BackupGridDiscovery is filled. InitGrid keeps that structure and picks the source;
 * ShowCards sets the measures and gives the list a callback that fills a card for an index.
 * GetBackupGridList returns the structure with the present place, which InitGrid accepts again,
 * and that is also how a closed playlist refreshes the view.
 */
#include "discovery/tab/grid_list_discovery.h"

#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "discovery/playlists/playlist_discovery.h"
#include "discovery/tab/collection_items.h"
#include "discovery/tab/layout_discovery.h"

DESCRIBE(GridListDiscovery) {
  base<BaseListDiscovery>();
  field("gridList", &GridListDiscovery::gridList).Required();
}

namespace {

// For a view of 588 units; on a wider one cards grow, the room between them stays.
struct GridLook {
  const char* card;
  int columns;
  Vec2 size, spacing;
  float left, bottom;
};
constexpr GridLook kArtistGrid{"ArtistItem", 3, {160, 200}, {25, 10}, 30, 10},
    kAlbumGrid{"AlbumItemSmall", 3, {174, 218}, {20, 30}, 13, 20},
    kGenreGrid{"GenreItemLarge", 2, {268, 148}, {20, 20}, 17, 10},
    kPlaylistGrid{"PlaylistItemLarge", 2, {268, 148}, {20, 20}, 17, 10};
constexpr float kNormalWidth = 588, kGridTop = 10;

}  // namespace

// The callback refers to the vector instead of copying it, so callers pass members that outlive
// the call. The model is read from the layout when a card is filled; it is null for playlists and
// without a layout above.
template <class Item, class Data>
void GridListDiscovery::ShowCards(const std::vector<Data>& all, const char* kind,
                                  BaseDiscoveryScrollview::Model LayoutDiscovery::*model) {
  const GridLook& look = kind == std::string_view(kArtistGrid.card)  ? kArtistGrid
                         : kind == std::string_view(kAlbumGrid.card) ? kAlbumGrid
                         : kind == std::string_view(kGenreGrid.card) ? kGenreGrid
                                                                     : kPlaylistGrid;
  // On a view of 735 units the scale is 1.25: an artist card measures 200 by 250, the left padding
  // is floor(37.5) = 37, and the spacing stays 25.
  const float scale = RectOf(object()).Width() / kNormalWidth;
  gridList->columns = look.columns;
  gridList->padding = {.left = std::floor(look.left * scale), .top = kGridTop, .bottom = look.bottom};
  gridList->spacing = look.spacing.y;
  gridList->columnSpacing = look.spacing.x;
  gridList->estimatedSize = look.size.y * scale;
  LayoutDiscovery* const layout = object().GetInParents<LayoutDiscovery>();
  gridList->Show(int(all.size()), [this, &all, &look, scale, layout, model](int index) {
    SceneObject& view = gridList->Take(look.card);
    // The outer view takes the grown size as its place in the grid, while the card inside is
    // scaled, so its contents grow along.
    RectOf(view).SetSize(look.size * scale);
    SceneObject& card = *view.Find("Card");
    card.SetLocalScale({scale, scale});
    Item& item = *card.Get<Item>();
    item.SetData(all[size_t(index)], layout, layout && model ? layout->*model : nullptr);
    item.SetTempPos(index + 1);
    return &view;
  });
}

void GridListDiscovery::InitGrid(BackupGridDiscovery grid) {
  object().SetActive(true);
  // Stored before ShowCards runs, whose callback refers to the vectors in grid_.
  grid_ = std::move(grid);
  const auto& lists = *Orvane::Playlist::PlaylistManager::Instance();
  const bool isOwn = grid_.playlists == int(E_DISCOVERY::MY_PLAYLISTS);
  SetTitle(grid_.title, isOwn ? lists.Count() : 0, isOwn ? lists.limitPlaylists : 0, !isOwn);
  if (grid_.playlists) {
    playlists_ = Orvane::Playlist::UI::PlaylistDiscoveryScrollview::Cards(E_DISCOVERY(grid_.playlists));
    ShowCards<Orvane::Playlist::UI::PlaylistGridView>(playlists_, kPlaylistGrid.card, nullptr);
  } else if (!grid_.album.empty()) {
    ShowCards<AlbumDiscoveryItem>(grid_.album, kAlbumGrid.card, &LayoutDiscovery::albumModel);
  } else if (!grid_.artist.empty()) {
    ShowCards<ArtistDiscoveryItem>(grid_.artist, kArtistGrid.card, &LayoutDiscovery::artistModel);
  } else {
    // Also reached when no part is filled; the grid then has no cards.
    ShowCards<GenreDiscoveryItem>(grid_.genre, kGenreGrid.card, &LayoutDiscovery::genreModel);
  }
  // x carries the index of a card, so with 0 the list isn't moved.
  if (grid_.pos.x >= 0.001f) gridList->MoveTo(int(grid_.pos.x), grid_.pos.y);
}

// What was done to a playlist is seen here.
void GridListDiscovery::OnClosePlaylist(Message&) {
  // The place is read before InitGrid refills the list, so the player stays at the same cards.
  if (grid_.playlists) InitGrid(GetBackupGridList());
}
void GridListDiscovery::OnPartyStatusChange(Message& message) {
  // A grid that shows albums gets them sorted anew, without the place it had.
  const auto& albums = ConfigManager::Instance()->configSongPack;
  if (!message.data.IsEmpty() && !grid_.album.empty() && albums)
    InitGrid({.title = grid_.title, .album = albums->GetSortedPack()});
}
void GridListDiscovery::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnPartyStatusChange, this, &GridListDiscovery::OnPartyStatusChange);
  MessageBus::Hear(MessageBusType::ClosePlaylist, this, &GridListDiscovery::OnClosePlaylist);
}

BackupGridDiscovery GridListDiscovery::GetBackupGridList() const {
  BackupGridDiscovery kept = grid_;
  const auto [card, distance] = gridList->Place();
  kept.pos = {float(card), distance};
  return kept;
}
