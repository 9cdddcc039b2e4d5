#pragma once

#include "cards/song_card_ugui.h"
#include "catalogue/assets/load_web_image.h"
#include "discovery/playlists/base_view_controller.h"
#include "playlists/model/playlist_manager.h"
#include "playlists/playlist_questions.h"

namespace Orvane::Playlist::UI {

// One playlist: its songs, and all that can be done with it.
class PlaylistViewController : public BaseViewController {
 public:
  using SongCard = Orvane::Cantrels::SongCardUGUI;
  using Songs = std::vector<SongRow>;
  // Told whether the playlist was changed; none when that was never tried.
  using Closed = std::function<void(std::optional<bool> hasUpdate)>;

  // Nothing when one is open on top already. `sourceView` is "discovery", "createPlaylist" or "".
  static void Create(const std::string& playlistId, const std::string& sourceView, Closed onClosed = {});
  const std::shared_ptr<Playlist>& Model() const { return model; }

  Ref<LoadWebImage> widecard;
  Ref<SongCard> player;  // starts the songs, and is never seen
  // What only a player's own playlist has; each in one place below.
  Ref<SceneObject> ownTools, moreTools, searchTools;
  Ref<SceneObject> playButton, renameButton, deleteButton;
  Ref<SceneObject> textAddToPlaylist;
  Ref<InputField> field;
  Ref<Toggle> toggleShuffle;

  void PressPlayButton();
  void OnShuffleButton_ValueChanges(bool isOn);
  void ButtonAdd_OnClick();
  void ButtonMore_OnClick() { ShowTools(moreTools); }
  void RemoveMode_OnClick();
  void ButtonDoneRemove_OnClick();
  void Rename_OnClick();
  void Delete_OnClick();
  void ButtonShare_OnClick();
  void BtnTextField_OnClick();
  void BtnCancel_OnClick();
  void InputFieldSearch_OnValueChanged(const std::string& text);

  void Back() override;
  void OnAnimationEnded(bool isMoveIn) override;

 private:
  bool OnInitialized() override;
  bool OnPlaylistsLoaded() override;
  void ShowModel();
  void ShowWith(const std::string& name, size_t songs) override;
  void ShowTips();
  void ShowTools(const Ref<SceneObject>& shown);  // or hides them
  void RefreshSongList(bool forceOffline);
  void OnSongs(const SongPage& page, const std::vector<std::string>& asked);
  void ShowSongs(Songs loaded, int total);
  void ShowHint();
  void SetRemoveMode(bool isOn);
  void RemoveMarked();
  SceneObject* MakeCard(int index);
  void SongCard_OnSongPlayClicked(SongCard*, const SongRow&);
  void SongCard_OnRemoveFromPlaylistToggle(const std::string& id, bool isRemove);

  std::shared_ptr<Playlist> model;
  std::string sourceView;
  Songs songs, searchResults;
  std::vector<std::string> songsToRemove;
  std::string currentSearchText;
  std::optional<bool> hasUpdate;
  bool isRemoveMode = false, isPlayTipShown_ = false;
  int request_ = 0;  // the newest: answers to older ones are stale
};

}  // namespace Orvane::Playlist::UI
