/*
 * Shows a playlist's picture, name and share link, and copies the link on request. Create puts the
 * view on the stack and then sends the exported playlist to storage. OnInitialized fills the view
 * from the "model" option, and LinkTo builds the link from settings and the playlist's id.
 */
#include "discovery/playlists/share_playlist_view_controller.h"

#include "config/text/localization.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/files/settings.h"
#include "engine/input/clipboard.h"
#include "engine/net/http.h"
#include "playerdata/cloud/firebase_storage_service.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
#include "ui/toast_message.h"

DESCRIBE(Orvane::Playlist::UI::SharePlaylistViewController) {
  using View = Orvane::Playlist::UI::SharePlaylistViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("playlistImage", &View::playlistImage).Required();
  field("playlistName", &View::playlistName).Required();
  field("deeplinkInputField", &View::deeplinkInputField).Required();
  method("ButtonCopyToClipboard_OnClick", &View::ButtonCopyToClipboard_OnClick);
}

namespace Orvane::Playlist::UI {

void SharePlaylistViewController::Create(const std::shared_ptr<Playlist>& playlist,
                                         std::function<void()> onClosed) {
  if (StackViewController::IsInFront<SharePlaylistViewController>()) return;
  StackViewController::Create<SharePlaylistViewController>({{"model", playlist}}, std::move(onClosed));
  // Runs whatever the Create above returned. The link carries only the id, so the playlist's
  // contents have to reach storage on their own.
  FirebaseStorageService::UploadPlaylist(playlist->id,
                                         PlaylistManager::Instance()->ExportPlaylist(playlist->id));
}

std::string SharePlaylistViewController::LinkTo(const std::string& playlistId) {
  // The web address is escaped because it is itself a parameter value: a "&" or "?" of its own
  // would otherwise cut the link's parameters short. The af_dp value is already written in escaped
  // form.
  return Setting("shareLinkBase") + "?pid=test1&af_web_dp=" + EscapeUrl(Setting("shareWebUrl")) +
         "&af_dp=tovimel4%3A%2F%2Fmain&c=test1&is_retargeting=true&af_force_deeplink=true&playlist_id=" +
         playlistId;
}

bool SharePlaylistViewController::OnInitialized() {
  model = Option<std::shared_ptr<Playlist>>("model");
  // False makes the stack destroy the view before it is pushed.
  if (!model) return false;
  title->SetText(Localization::Get("SharePlaylist"));
  quantity->object().SetActive(false);
  bottom->SetActive(true);
  playlistImage->UpdateImageURL(PlaylistManager::IconOf(*model));
  playlistName->SetPlainText(model->name);
  deeplinkInputField->SetPlainText(LinkTo(model->id));
  return true;
}

void SharePlaylistViewController::ButtonCopyToClipboard_OnClick() {
  SetClipboard(deeplinkInputField->Text());
  ToastMessage::ShowText(Localization::Get("1227"), 1);
  PlaylistEventTracking::LogCopyLinkSuccess(model->name);
}

}  // namespace Orvane::Playlist::UI
