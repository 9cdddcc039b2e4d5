/*
 * Declares the view that adds a song to a playlist and the row it is made of. A row knows only its
 * playlist and reports presses through callbacks, while the view looks up the playlist, checks it
 * and adds the song.
 */
#pragma once

#include "catalogue/assets/load_web_image.h"
#include "discovery/playlists/base_view_controller.h"
#include "engine/ui/canvas.h"
#include "playlists/model/playlist_manager.h"

namespace Orvane::Playlist::UI {

// A playlist to add a song to, or the way to a new one.
class AddPlaylistItemView : public Component {
 public:
  Ref<Button> button;
  Ref<TextOrv> title, quantity, textLimitReached;
  Ref<LoadWebImage> image;
  Ref<SceneObject> imageAdd;
  Ref<CanvasGroup> group;

  void SetModel(std::shared_ptr<Playlist> playlist);  // none: a new one
  std::function<void(const std::string& playlistId)> OnButtonAddClick;
  std::function<void()> OnButtonCreateClick;
  void Button_OnClick();

 private:
  // Null for the row that leads to a new playlist; Button_OnClick chooses its callback by this.
  std::shared_ptr<Playlist> model;
};

// Adds one song to a playlist.
class AddToPlaylistViewController : public BaseViewController {
 public:
  static void Create(const std::string& songId, const std::string& songName,
                     std::function<void()> onClosed = {});
  static void CreateFromCard(const ConfigSongDataItem& song);

  Ref<TextOrv> song;

  void InputFieldSearch_OnValueChanged(const std::string& text);
  void Back() override;
  void OnAnimationEnded(bool isMoveIn) override;

 private:
  bool OnInitialized() override;
  bool OnPlaylistsLoaded() override;
  void ShowWith(const std::string& name, size_t songs) override;
  SceneObject* MakeRow(int index);
  void ButtonAdd_OnClick(const std::string& playlistId);
  void Add(const std::string& playlistId);
  void OpenCreatePlaylist();

  std::string addedSongId, addedSongName, searched_;
  // The playlists in the order of their rows. It changes together with isSearching_, as both are
  // needed to turn a row index into a playlist.
  PlaylistManager::Lists searchResults;
  bool isSearching_ = false;
};

}  // namespace Orvane::Playlist::UI
