/*
 * Lets a player look at a playlist shared by somebody else and keep a copy of it. Follow is the
 * way in from a link: it waits for a calm home screen, opens the player's own copy if there is
 * one, and otherwise downloads the playlist and opens this view. The songs come from the content
 * service, or from those the game knows when that cannot be asked. Saving adds a new playlist and
 * replaces this view with the one for that playlist.
 */
#include "discovery/playlists/save_playlist_view_controller.h"

#include "analytics/analytics_helper.h"
#include "analytics/analytics_questions.h"
#include "cards/song_card_ugui.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "navigation/scene_manager.h"
#include "playlists/model/playlist_event_tracking.h"
#include "playlists/model/playlist_manager.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(Orvane::Playlist::UI::SavePlaylistViewController) {
  using View = Orvane::Playlist::UI::SavePlaylistViewController;
  base<Orvane::Playlist::UI::BaseViewController>();
  field("widecard", &View::widecard).Required();
  method("ButtonSave_OnClick", &View::ButtonSave_OnClick);
}

namespace Orvane::Playlist::UI {
namespace {

// The constant is there for its initialiser, which registers the step as the program starts. From
// then on the analytics side can reach Follow through a function pointer or callback.
[[maybe_unused]] const bool followsShared = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAnalytics().openSharedPlaylist = SavePlaylistViewController::Follow;
});

// Calm means that the home scene is the current one and no change of scene is waiting. A scene
// manager that does not exist yet counts as not calm.
bool IsHomeCalm() {
  const auto scenes = ::Cantrels::SceneManager::Instance();
  return scenes && scenes->CurrentScene() == Scenes::MergeSceneUI_3 && !scenes->IsWaiting();
}

}  // namespace

void SavePlaylistViewController::Create(const std::shared_ptr<Playlist>& playlist,
                                        std::function<void()> onClosed) {
  StackViewController::Create<SavePlaylistViewController>({{"model", playlist}}, std::move(onClosed));
}

void SavePlaylistViewController::Follow(const std::string& sharedId) {
  // It may have come late, when a song has begun.
  const auto show = [](const PlaylistManager::List& playlist) {
    CallWhen(IsHomeCalm, [playlist] {
      if (playlist) return Create(playlist);
      Tell(Localization::Get("1417"), Localization::Get("1416"));
    });
  };
  CallWhen(IsHomeCalm, [sharedId, show] {
    PlaylistManager& lists = *PlaylistManager::Instance();
    // A saved copy carries the id of the shared playlist as its originalId, set in
    // ButtonSave_OnClick. Following the same link again therefore finds that copy instead of
    // offering another.
    if (const auto own = lists.GetPlaylistByOriginalId(sharedId))
      return PlaylistViewController::Create(own->id, "");
    lists.C_DownloadPlaylist(sharedId, show);
  });
}

bool SavePlaylistViewController::OnInitialized() {
  model = Option<std::shared_ptr<Playlist>>("model");
  if (!model) return false;
  title->SetPlainText(model->name);
  widecard->UpdateImageURL(PlaylistManager::WidecardOf(*model));
  bottom->SetActive(true);
  // When the service is asked, the count comes from the ids at once and the rows follow later.
  // Offline, the count covers only the known songs. An empty playlist also takes the second way
  // and shows "nothing found" immediately.
  if (IsContentOnline() && !model->songIds.empty()) {
    ShowCount(int(model->songIds.size()));
    imageSpin->SetActive(true);
    AskedByPlaylists().getSongsByIds(model->songIds, [self = Ref(this)](const SongPage& page) {
      if (self && !self->isClosed) self->OnSongs(page);
    });
  } else {
    std::vector<SongRow> known = PlaylistManager::KnownSongs(model->songIds);
    const int count = int(known.size());
    ShowSongs(std::move(known), count);
  }
  PlaylistEventTracking::LogSharedPlaylistPopupShown(model->name, int(model->songIds.size()));
  return true;
}

void SavePlaylistViewController::OnAnimationEnded(bool isMoveIn) {
  // The tip is tried only after moving in, and logged only if it was really shown.
  if (isMoveIn && ShowTip("playlistTutorialSave", *bottom->Find("Done"), "TipSave"))
    AnalyticsHelper::Instance().LogNormal("save_playlist_popup_shown");
}

void SavePlaylistViewController::OnSongs(const SongPage& page) {
  imageSpin->SetActive(false);
  if (page.error.empty()) return ShowSongs(page.songs, page.total);
  // Without its songs the view closes. It calls the base Back on purpose, so the log entry and
  // announcement of this class's own Back are left out.
  Tell(Localization::Get("1417"), Localization::Get("1416"), [self = Ref(this)] {
    if (self) self->BaseViewController::Back();
  });
}

void SavePlaylistViewController::ShowSongs(std::vector<SongRow> received, int total) {
  // Stored before the list is shown, because the row callback reads the member by index whenever a
  // card is needed.
  songs = std::move(received);
  ShowCount(total);
  nothingFound->SetActive(songs.empty());
  list->Show(int(songs.size()), [this](int index) {
    SceneObject& view = Orvane::Cantrels::ShowSongCard(*list, songs[size_t(index)], index, "playlist");
    view.GetInChildren<Orvane::Cantrels::SongCardUGUI>(true)->SetActiveSongCardControls(false, false);
    return &view;
  });
}

void SavePlaylistViewController::ButtonSave_OnClick() {
  if (IsTipShown()) AnalyticsHelper::Instance().LogNormal("save_playlist_popup_click");
  const PlaylistManager::Made made =
      PlaylistManager::Instance()->AddPlaylist({.name = model->name,
                                                .iconIndex = model->iconIndex,
                                                .iconUrl = model->iconUrl,
                                                .widecardUrl = model->widecardUrl,
                                                .songIds = model->songIds,
                                                .originalId = model->originalId});
  // On failure the reason is told and the view stays as it is, so the player can try again.
  if (!made) return Tell(made.error);
  ToastMessage::ShowText(FillText("1231", {model->name}), 1);
  // The stack is emptied before the new view goes on it; the other way round, the pop would take
  // that view too. It opens under made.id, the id of the copy, not that of the shared playlist.
  StackViewController::Instance()->PopToRoot(false);
  PlaylistViewController::Create(made.id, "");
  PlaylistEventTracking::LogSharedPlaylistPopupSaved(model->name, int(model->songIds.size()));
  PlaylistEventTracking::LogOpenSharedPlaylist(model->originalId, model->name);
  PlaylistEventTracking::LogAddPopupShown();
}

void SavePlaylistViewController::Back() {
  PlaylistEventTracking::LogSharedPlaylistPopupClose();
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
  BaseViewController::Back();
}

}  // namespace Orvane::Playlist::UI
