// What the views of playlists show when they are looked at alone.

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/save_playlist_view_controller.h"
#include "discovery/playlists/search_song_to_add_view_controller.h"
#include "discovery/playlists/share_playlist_view_controller.h"
#include "discovery/tab/discovery_samples.h"
#include "playlists/model/config_playlist_icon.h"

namespace Orvane::Playlist::UI {
namespace {

// 32 letters.
constexpr const char *kSample = "Sunday morning", *kLongSample = "Wolkenbruch über Mozarts Flügeln";

// Whoever asks for two samples gets the later one.
struct NewestSample {
  // Raised by each WithSample, whichever view asks.
  int number = 0;
};

// A playlist of the first songs that the game has.
void WithSample(Component& view, const std::string& name, size_t songs,
                std::function<void(const std::string&)> show) {
  // Needed before the view is filled: ShowFaces makes no faces without this table.
  const auto faces = std::make_shared<ConfigPlaylistIcon>();
  faces->AppendConfigFromData(LoadResource<TextAsset>("Cantrel_Playlist_Icon")->text);
  ConfigManager::Instance()->configPlaylistIcons = faces;
  // Two asks get 1 and 2. When the songs for the first arrive the count is at 2, so it returns
  // before it touches the playlists.
  const int number = ++PerRun<NewestSample>().number;
  LoadForSample(view, [number, name, songs, show = std::move(show)] {
    if (number != PerRun<NewestSample>().number) return;
    std::vector<std::string> ids;
    for (const SongRow& song : ConfigManager::Instance()->configSongData()->records) {
      // The first ids in the order of the records; fewer records give fewer ids, and 0 songs give
      // none.
      if (ids.size() < songs) ids.push_back(song->qrdID);
    }
    PlaylistManager& lists = *PlaylistManager::Instance();
    lists.SetFavorites(ids, true);
    // With songs there is a second playlist to see; the empty sample adds just the named one.
    if (songs > 0) lists.AddPlaylist({.name = "An evening", .iconIndex = 1, .songIds = ids});
    show(lists.AddPlaylist({.name = name, .iconIndex = 3, .songIds = ids}).id);
  });
}

// For views that get the id of their playlist.
template <class View>
void ShowPlaylist(View& view, const std::string& name, size_t songs) {
  WithSample(view, name, songs, [&view](const std::string& id) { view.Initialize({{"playlistId", id}}); });
}
// For views that are handed the playlist itself.
template <class View>
void ShowModel(View& view, const std::string& name, size_t songs) {
  WithSample(view, name, songs, [&view](const std::string& id) {
    view.Initialize({{"model", PlaylistManager::Instance()->GetPlaylistById(id)}});
  });
}

}  // namespace

void BaseViewController::ShowSample() {
  ShowWith(kSample, 5);
}
void BaseViewController::ShowSampleLong() {
  ShowWith(kLongSample, 17);
}
void BaseViewController::ShowSampleEmpty() {
  ShowWith(kSample, 0);
}

void PlaylistViewController::ShowWith(const std::string& name, size_t songs) {
  ShowPlaylist(*this, name, songs);
}
void SharePlaylistViewController::ShowWith(const std::string& name, size_t songs) {
  ShowModel(*this, name, songs);
}
void SavePlaylistViewController::ShowWith(const std::string& name, size_t songs) {
  ShowModel(*this, name, songs);
}

// With long names some playlists are full.
void AddToPlaylistViewController::ShowWith(const std::string& name, size_t songs) {
  const bool isLong = name == kLongSample;
  PlaylistManager& lists = *PlaylistManager::Instance();
  // With 17 songs and a limit of 17, "An evening" and the named playlist are full, while the one
  // added below with 2 songs has room.
  if (isLong) lists.limitSongsPerPlaylist = int(songs);
  WithSample(*this, name, songs, [=, this, &lists](const std::string&) {
    if (isLong) lists.AddPlaylist({.name = name, .iconIndex = 4, .songIds = {"a", "b"}});
    const std::string song =
        isLong ? "Twelve variations on Ah! vous dirai-je, maman, for four hands" : "Für Elise";
    Initialize({{"songId", std::string("x")}, {"songName", song}});
    // Comes after Initialize, so that the view is filled before it is searched.
    if (songs == 0) InputFieldSearch_OnValueChanged("nothing like this");
  });
}

void CreatePlaylistViewController::ShowWith(const std::string& name, size_t songs) {
  // The playlist made here bears kSample; the name asked for goes into the field instead.
  WithSample(*this, kSample, songs, [this, name, songs](const std::string&) {
    // No options, so no id: the view is set to make a new playlist.
    Initialize({});
    // Has to follow Initialize, which puts its own proposal into the field.
    playlistName->SetText(songs == 0 ? "" : name);
    playlistName->SelectAll();
  });
}
void CreatePlaylistViewController::ShowSampleRename() {
  // The id in the options is what turns the view to renaming, with the long name in the field.
  ShowPlaylist(*this, kLongSample, 5);
}

void SearchSongToAddViewController::ShowWith(const std::string& name, size_t songs) {
  WithSample(*this, name, songs, [this, songs](const std::string& id) {
    Initialize({{"playlistId", id}});
    if (songs == 0) return OnSearchTextfieldChange("nothing like this");
    const auto pick = [this] {
      // Asked once, before both rows: the sample with 5 songs goes on to press two more, the one
      // with 17 stays as it is.
      if (model->songIds.size() > 5) return;
      for (const int row : {5, 7}) {
        // Null for a row that is not shown.
        if (SceneObject* const shown = list->ShownItem(row)) shown->Get<AddSongCardView>()->Button_OnClick();
      }
    };
    // The rows have to be shown before ShownItem can find them, hence the short wait.
    CallLater(0.1, pick, {.owner = this});
  });
}

}  // namespace Orvane::Playlist::UI
