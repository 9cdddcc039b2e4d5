#pragma once

#include "catalogue/assets/load_web_image.h"
#include "discovery/playlists/base_view_controller.h"
#include "playlists/playlist_questions.h"

namespace Orvane::Playlist::UI {

// A playlist that came from another player, to be looked at and kept.
class SavePlaylistViewController : public BaseViewController {
 public:
  static void Create(const std::shared_ptr<Playlist>& playlist, std::function<void()> onClosed = {});
  // Follows a link to a shared playlist: to the player's own copy, else to this view.
  static void Follow(const std::string& sharedId);

  Ref<LoadWebImage> widecard;

  void ButtonSave_OnClick();
  void Back() override;
  void OnAnimationEnded(bool isMoveIn) override;

 private:
  bool OnInitialized() override;
  void ShowWith(const std::string& name, size_t songs) override;
  void OnSongs(const SongPage& page);
  void ShowSongs(std::vector<SongRow> received, int total);

  std::shared_ptr<Playlist> model;
  std::vector<SongRow> songs;
};

}  // namespace Orvane::Playlist::UI
