#pragma once

#include "discovery/packs/song_pack_promote_view.h"
#include "discovery/tab/collection_rows.h"

namespace Orvane {
class DifficultyScrollView;
}
namespace Orvane::Playlist::UI {
class PlaylistDiscoveryScrollview;
}

// The rows of the discovery tab, as a document names them.
struct Layout2020Config {
  bool enable = false;
  std::vector<DiscoveryCateModel> data;
  bool isArranged = false;  // sorted, with the rows that the game adds

  void Arrange();

 private:
  void AddShardRow();
  void AddNewSongsRow();
};

// The tab's rows, below each other: songs, albums, artists, genres.
class DiscoveryScrollview : public Component {
 public:
  Ref<ScrollView> bigScroll;
  std::vector<Ref<SceneObject>> patterns;  // SongRow, AlbumRow and so on
  Ref<SceneObject> emptyState;             // without any row

  // Builds the rows the first time, a few in each frame; later it shows them anew.
  void InitScrollview();
  bool IsBuilt() const { return isInitScrollView; }
  bool WasSeen() const { return wasBuilt_; }  // also while its rows wait to be made anew
  // Opens "ALBUM", "46" and the like; false when that isn't there, with what comes nearest to it open.
  bool Navigate(const std::vector<std::string>& paths, bool skipAnim);

  float Place() const { return bigScroll->Offset().y; }
  void GoTo(float y) { bigScroll->SetOffset({0, y}); }
  void ScrollTo(const Component& row) { GoTo(PlaceOf(row)); }
  bool GlideTo(E_DISCOVERY kind, float seconds);  // false: there is no such row
  const std::vector<Ref<BaseDiscoveryScrollview>>& rows() const { return scrollviews; }

  void OnCreated() override;
  void OnEnabled() override;

 private:
  using Model = BaseDiscoveryScrollview::Model;

  float PlaceOf(const Component& row) const;
  Routine BuildOverFrames();
  bool BuildNext();
  void BuildRest();
  void FinishBuilding();
  void MakeRow(const Model& model);
  SceneObject* Make(std::string_view pattern);
  void ShowPromotion();
  void CheckUpdateScrollview();
  void ReInit();
  void OnTablesChanged(Message&) { ReInit(); }
  void OnFavoriteChanged(Message& message);
  LayoutDiscovery& Layout() const;
  bool OpenAlbum(const std::vector<std::string>& paths, bool skipAnim);
  bool OpenGenre(const std::vector<std::string>& paths, bool skipAnim);
  bool OpenArtist(const std::vector<std::string>& paths, bool skipAnim);
  bool OpenPlaylist(const std::vector<std::string>& paths);

  std::vector<Ref<BaseDiscoveryScrollview>> scrollviews;
  std::vector<Model> waiting_;  // rows that are still to be built, the next one last
  bool isBegun_ = false, isInitScrollView = false, wasBuilt_ = false;
  Ref<AlbumDiscoveryScrollview> albumScrollview;
  Ref<ArtistDiscoveryScrollview> artistScrollview;
  Ref<GenreDiscoveryScrollview> genreScrollView;
  Ref<Orvane::Playlist::UI::PlaylistDiscoveryScrollview> playlistScrollview;
  Ref<BaseDiscoveryScrollview> favorites_;
  Ref<SceneObject> greeting_;  // of a child
  Ref<SongPackPromoteView> promotion_;
};
