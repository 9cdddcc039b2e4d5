// What the views of playlists show when they are looked at alone.

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "discovery/tab/discovery_samples.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/views/add_to_playlist_view_controller.h"
#include "playlists/views/create_playlist_view_controller.h"
#include "playlists/views/playlist_view_controller.h"
#include "playlists/views/save_playlist_view_controller.h"
#include "playlists/views/search_song_to_add_view_controller.h"
#include "playlists/views/share_playlist_view_controller.h"

namespace Orvane::Playlist::UI {
namespace {

// The long one is 11 + 1 + 4 + 1 + 7 + 1 + 7 = 32 characters, exactly as many as the name error
// message allows. Each "ü" takes two bytes in UTF-8, so a count of bytes gives 34.
constexpr const char *kSample = "Sunday morning", *kLongSample = "Wolkenbruch über Mozarts Flügeln";  // 32 letters

// Whoever asks for two samples gets the later one.
struct NewestSample {
  // Goes up with each call of WithSample, so the highest number belongs to the sample asked for
  // last.
  int number = 0;
};

// A playlist of the first songs that the game has.
void WithSample(Component& view, const std::string& name, size_t songs, std::function<void(const std::string&)> show) {
  // The faces go into the configuration before any playlist is made, because the samples name
  // theirs by its place in that table.
  const auto faces = std::make_shared<ConfigPlaylistIcon>();
  faces->AppendConfigFromData(LoadResource<TextAsset>("Cantrel_Playlist_Icon")->text);
  ConfigManager::Instance()->configPlaylistIcons = faces;
  const int number = ++PerRun<NewestSample>().number;
  LoadForSample(view, [number, name, songs, show = std::move(show)] {
    // If samples 1 and 2 are asked for before either has loaded, the callback of 1 finds 2 here
    // and leaves, so the playlists aren't made twice.
    if (number != PerRun<NewestSample>().number) return;
    std::vector<std::string> ids;
    for (const SongRow& song : ConfigManager::Instance()->configSongData()->records) {
      if (ids.size() < songs) ids.push_back(song->qrdID);
    }
    PlaylistManager& lists = *PlaylistManager::Instance();
    lists.SetFavorites(ids, true);
    // With no songs this second playlist is left out, so an empty sample has just the favourites
    // call and the named playlist.
    if (songs > 0) lists.AddPlaylist({.name = "An evening", .iconIndex = 1, .songIds = ids});
    show(lists.AddPlaylist({.name = name, .iconIndex = 3, .songIds = ids}).id);
  });
}

template <class View>
void ShowPlaylist(View& view, const std::string& name, size_t songs) {
  WithSample(view, name, songs, [&view](const std::string& id) { view.Initialize({{"playlistId", id}}); });
}
template <class View>
void ShowModel(View& view, const std::string& name, size_t songs) {
  WithSample(view, name, songs, [&view](const std::string& id) {
    // These views take the playlist itself, not its id, so it is looked up after WithSample has
    // added it.
    view.Initialize({{"model", PlaylistManager::Instance()->GetPlaylistById(id)}});
  });
}

}  // namespace

void PlaylistViewController::ShowSample() {
  ShowPlaylist(*this, kSample, 5);
}
void PlaylistViewController::ShowSampleLong() {
  ShowPlaylist(*this, kLongSample, 17);
}
void PlaylistViewController::ShowSampleEmpty() {
  ShowPlaylist(*this, kSample, 0);
}

void AddToPlaylistViewController::ShowSample() {
  WithSample(*this, kSample, 5, [this](const std::string&) {
    Initialize({{"songId", std::string("x")}, {"songName", std::string("Für Elise")}});
  });
}
void AddToPlaylistViewController::ShowSampleLong() {
  // Equal to the number of songs asked for below, so the sample lists come out full when the game
  // has at least seven songs. The one added afterwards holds two and still has room, which shows
  // both cases side by side. The limit stays at 7 on the manager afterwards.
  PlaylistManager::Instance()->limitSongsPerPlaylist = 7;
  WithSample(*this, kLongSample, 7, [this](const std::string&) {
    PlaylistManager::Instance()->AddPlaylist({.name = kLongSample, .iconIndex = 4, .songIds = {"a", "b"}});
    Initialize({{"songId", std::string("x")},
                {"songName", std::string("Twelve variations on Ah! vous dirai-je, maman, for four hands")}});
  });
}
void AddToPlaylistViewController::ShowSampleEmpty() {
  ShowSample();
  // Half a second lets the view come up with its playlists before the search text, which is meant
  // to match none of them, is put in.
  CallLater(0.5, [this] { InputFieldSearch_OnValueChanged("nothing like this"); }, {.owner = this});
}

void CreatePlaylistViewController::ShowSample() {
  WithSample(*this, kSample, 5, [this](const std::string&) { Initialize({}); });
}
void CreatePlaylistViewController::ShowSampleLong() {
  WithSample(*this, kSample, 5, [this](const std::string&) {
    Initialize({});
    // Comes after Initialize, so the long name is what remains in the field, and before SelectAll,
    // so the selection covers the new text.
    playlistName->SetText(kLongSample);
    playlistName->SelectAll();
  });
}
void CreatePlaylistViewController::ShowSampleRename() {
  // The other samples of this view pass no arguments; here the id of an existing playlist goes in.
  ShowPlaylist(*this, kLongSample, 5);
}

void SearchSongToAddViewController::ShowSample() {
  ShowPlaylist(*this, kSample, 3);
  CallLater(0.5,
            [this] {
              for (const int row : {3, 5}) {
                // A row that isn't shown gives null and is passed over, so a short list gets fewer
                // presses. The press goes through the card's own handler, as a tap would.
                if (SceneObject* const shown = list->ShownItem(row)) shown->Get<AddSongCardView>()->Button_OnClick();
              }
            },
            {.owner = this});
}
void SearchSongToAddViewController::ShowSampleLong() {
  ShowPlaylist(*this, kLongSample, 3);
}
void SearchSongToAddViewController::ShowSampleEmpty() {
  ShowPlaylist(*this, kSample, 0);
  CallLater(0.5, [this] { OnSearchTextfieldChange("nothing like this"); }, {.owner = this});
}

void SharePlaylistViewController::ShowSample() {
  ShowModel(*this, kSample, 5);
}
void SharePlaylistViewController::ShowSampleLong() {
  ShowModel(*this, kLongSample, 5);
}

void SavePlaylistViewController::ShowSample() {
  ShowModel(*this, kSample, 5);
}
void SavePlaylistViewController::ShowSampleLong() {
  ShowModel(*this, kLongSample, 17);
}
void SavePlaylistViewController::ShowSampleEmpty() {
  ShowModel(*this, kSample, 0);
}

}  // namespace Orvane::Playlist::UI
