/*
 * Lets the player name a new playlist and pick its face, or rename an old one. Create passes the
 * ids as options, OnInitialized derives the mode from them, and ButtonDone_OnClick hands the
 * trimmed name to Rename or Make. Both record what they did before they close the view, since the
 * opener's callback reads hasUpdate and playlistId when OnClosed is raised.
 */
#include "discovery/playlists/create_playlist_view_controller.h"

#include "base/util/bad_word_filter_service.h"
#include "config/config_manager.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/data/text.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

DESCRIBE(Orvane::Playlist::UI::CreatePlaylistViewController) {
  using View = Orvane::Playlist::UI::CreatePlaylistViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("playlistName", &View::playlistName).Required();
  field("face", &View::face).Required();
  field("iconParent", &View::iconParent).Required();
  method("ButtonDone_OnClick", &View::ButtonDone_OnClick);
  method("ShowSampleRename", &View::ShowSampleRename);
}

namespace Orvane::Playlist::UI {

using Tracking = PlaylistEventTracking;

void CreatePlaylistViewController::Create(const std::string& playlistId, const std::string& songId,
                                          const std::string& songName, Closed onClosed) {
  // When one is in front already, nothing is made and onClosed is not called.
  if (StackViewController::IsInFront<CreatePlaylistViewController>()) return;
  auto* const view = StackViewController::Create<CreatePlaylistViewController>(
      {{"playlistId", playlistId}, {"songId", songId}, {"songName", songName}});
  // The fields are read when the event is raised, not now. The bare pointer is enough because the
  // event belongs to the view itself.
  if (view && onClosed) view->OnClosed.Add([view, onClosed] { onClosed(view->hasUpdate, view->playlistId); });
}

bool CreatePlaylistViewController::OnInitialized() {
  playlistId = Option<std::string>("playlistId");
  addedSongId = Option<std::string>("songId");
  addedSongName = Option<std::string>("songName");
  // An id of nothing but blanks counts as none, and the view then makes a new playlist.
  renameMode = !Trim(playlistId).empty();
  title->SetText(Localization::Get(renameMode ? "RenamePlaylist" : "1391"));
  quantity->object().SetActive(false);
  bottom->SetActive(true);
  face->object().parent()->SetActive(!renameMode);
  iconParent->SetActive(!renameMode);
  const PlaylistManager& lists = *PlaylistManager::Instance();
  if (renameMode) {
    const auto playlist = lists.GetPlaylistById(playlistId);
    // There is nothing to rename, and Initialize passes the false on.
    if (!playlist) return false;
    cachePlaylistName = playlist->name;
    playlistName->SetText(cachePlaylistName);
  } else {
    ShowFaces();
    // With Count() at 4 the proposed name ends in "#4".
    playlistName->SetText(Localization::Get("My Playlists") + " #" + std::to_string(lists.Count()));
  }
  return true;
}

void CreatePlaylistViewController::OnAnimationEnded(bool isMoveIn) {
  if (isMoveIn) playlistName->SelectAll();
}

void CreatePlaylistViewController::ShowFaces() {
  const auto& table = ConfigManager::Instance()->configPlaylistIcons;
  // Without the table there are no faces to choose from, and iconIndex keeps its 0.
  if (!table) return;
  const SceneObject& pattern = *iconParent->children().front();
  for (int i = 0; i < table->count(); ++i) {
    SceneObject& made = Instantiate(pattern, iconParent.Get());
    made.SetActive(true);
    made.Find("Face")->GetInChildren<LoadWebImage>(true)->UpdateImageURL(table->records[size_t(i)]->iconUrl);
    Toggle& toggle = *made.Get<Toggle>();
    // Set before its listener is there, so the first face is chosen by Choose(0) after the loop.
    toggle.SetSilently(i == 0);
    toggle.changed.Add(this, [this, i](bool isOn) {
      // A toggle that goes off reports as well, and must not choose its face.
      if (isOn) Choose(i);
    });
  }
  Choose(0);
}

void CreatePlaylistViewController::Choose(int index) {
  iconIndex = index;
  face->UpdateImageURL(PlaylistManager::IconOf({.iconIndex = index}));
}

void CreatePlaylistViewController::ButtonDone_OnClick() {
  const std::string name(Trim(playlistName->Text()));
  const auto logInvalid = [&] {
    renameMode ? Tracking::LogRenamePlaylistInvalid(cachePlaylistName, name)
               : Tracking::LogCreatePlaylistInvalid(addedSongName, name, iconIndex);
  };
  if (BadWordFilterService::IsContainsBadWords(name)) {
    logInvalid();
    return Tell(Localization::Get("1237"), Localization::Get("325"));
  }
  std::string error;
  // On success these have closed the view already; on failure error holds what Tell shows.
  if (renameMode ? Rename(name, error) : Make(name, error)) return;
  // Only these two errors are logged as invalid names; another one is just told.
  if (error == PlaylistManager::errorMessages[1] || error == PlaylistManager::errorMessages[2]) logInvalid();
  Tell(error);
}

bool CreatePlaylistViewController::Rename(const std::string& name, std::string& error) {
  if (!PlaylistManager::Instance()->RenamePlaylist(playlistId, name, error)) return false;
  hasUpdate = true;
  Back();
  return true;
}

bool CreatePlaylistViewController::Make(const std::string& name, std::string& error) {
  const PlaylistManager::Made made =
      PlaylistManager::Instance()->AddPlaylist({.name = name, .iconIndex = iconIndex});
  error = made.error;
  if (!made) return false;
  hasUpdate = true;
  playlistId = made.id;
  ToastMessage::ShowText(FillText("playlist.create.success", {name}), 1);
  Tracking::LogCreatePlaylistSuccess(addedSongName, name, iconIndex, songLocation().createPlaylistLocation);
  Tracking::LogAddPopupShown();
  // Back pops this view only while it is on top, so it has to come before the view of the new
  // playlist is pushed. With a song given, that view is not opened.
  Back();
  if (Trim(addedSongId).empty()) PlaylistViewController::Create(made.id, "createPlaylist");
  return true;
}

}  // namespace Orvane::Playlist::UI
