#pragma once

#include "catalogue/assets/load_web_image.h"
#include "discovery/playlists/base_view_controller.h"
#include "playerdata/playlist.h"

namespace Orvane::Playlist::UI {

// The link to a playlist, to be copied. Whoever follows it gets a copy of his own.
class SharePlaylistViewController : public BaseViewController {
 public:
  // Also uploads the playlist, to where the link finds it.
  static void Create(const std::shared_ptr<Playlist>& playlist, std::function<void()> onClosed = {});
  static std::string LinkTo(const std::string& playlistId);

  Ref<LoadWebImage> playlistImage;
  Ref<TextOrv> playlistName, deeplinkInputField;

  void ButtonCopyToClipboard_OnClick();

 private:
  bool OnInitialized() override;
  void ShowWith(const std::string& name, size_t songs) override;
  std::shared_ptr<Playlist> model;
};

}  // namespace Orvane::Playlist::UI
