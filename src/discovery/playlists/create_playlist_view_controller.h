#pragma once

#include "catalogue/assets/load_web_image.h"
#include "discovery/playlists/base_view_controller.h"

namespace Orvane::Playlist::UI {

// Names a new playlist and gives it a face, or gives an old one another name.
class CreatePlaylistViewController : public BaseViewController {
 public:
  // Told whether that was done, and to which playlist.
  using Closed = std::function<void(bool hasUpdate, const std::string& playlistId)>;
  // With an id it renames. The song is the one for which a playlist is wanted, if any: then its opener goes
  // on.
  static void Create(const std::string& playlistId, const std::string& songId, const std::string& songName,
                     Closed onClosed = {});

  Ref<InputField> playlistName;
  Ref<LoadWebImage> face;       // the chosen one
  Ref<SceneObject> iconParent;  // its first child is the pattern of a face to choose

  void ButtonDone_OnClick();
  void OnAnimationEnded(bool isMoveIn) override;

  void ShowSampleRename();

 private:
  bool OnInitialized() override;
  void ShowWith(const std::string& name, size_t songs) override;
  void ShowFaces();
  void Choose(int index);
  bool Rename(const std::string& name, std::string& error);
  bool Make(const std::string& name, std::string& error);

  std::string playlistId, addedSongId, addedSongName, cachePlaylistName;
  int iconIndex = 0;
  bool renameMode = false, hasUpdate = false;
};

}  // namespace Orvane::Playlist::UI
