#pragma once

#include "discovery/tab/discovery_bases.h"
#include "playlists/model/playlist_manager.h"
#include "session/discovery_state.h"

class LoadWebImage;

namespace Orvane::Playlist::UI {

// A playlist in the discovery tab; without one, the way to a new playlist.
class PlaylistGridView : public BaseDiscoveryItem<std::shared_ptr<Playlist>> {
 public:
  Ref<TextOrv> title, quantity;
  Ref<LoadWebImage> icon;
  Ref<SceneObject> plus;

  void SetData(std::shared_ptr<Playlist> playlist, Ref<LayoutDiscovery> layout,
               BaseDiscoveryScrollview::Model model) override;
  void Button_OnClick();
};

// A row of playlists: the player's own, or those that come with the game.
class PlaylistDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  void OnSeeAllClicked() override;
  void ShowGridPlaylist();
  // The player's own begin with none, the way to a new one.
  static std::vector<std::shared_ptr<Playlist>> Cards(E_DISCOVERY kind);
  static void Open(const std::string& playlistId);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void PlaylistManager_OnPlaylistChanged(const PlaylistEventArgs&) { Refresh(); }
  void OnSynced(Message&) { Refresh(); }

  std::vector<std::shared_ptr<Playlist>> datas;
};

}  // namespace Orvane::Playlist::UI
