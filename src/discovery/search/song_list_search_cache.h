#pragma once

#include "base/bus/message_bus.h"
#include "discovery/search/search_index.h"

class ConfigSongDataItem;
struct ConfigArtistDiscoveryItem;
struct ConfigSongDataSimple;
namespace Orvane::Playlist {
struct Playlist;
}

// What a typed text asks of an index: "Don_t stop" becomes "_don't", "don't", "stop". Each word of a name
// that answers holds one of them, and the first word begins with the first.
std::vector<std::string> SearchQueries(std::string_view text, bool keepsEmpty);
// Writes short forms as names have them: "dont" and "don t" become "don't".
std::string SuggestByWord(std::string_view wordInput);

// The indexes behind every search of the game. Those of songs and artists are made when a search opens, and
// go when there are other songs or another player.
class SongListSearchCache : public MonoSingleton<SongListSearchCache> {
 public:
  using Songs = SearchIndex<ConfigSongDataSimple>;
  using Artists = SearchIndex<ConfigArtistDiscoveryItem>;
  using Playlists = SearchIndex<Orvane::Playlist::Playlist>;
  using SongsOfPlaylist = SearchIndex<ConfigSongDataItem>;

  const Songs& SearchSongByAll();
  const Artists& SearchArtistByAll();  // finds nobody for a child
  const Songs& SearchQrdByAll();       // songs that the content service found earlier
  const Playlists& SearchPlaylist();   // those of the player
  // With `reInit` over these songs, else over those of the last time, or none.
  const SongsOfPlaylist* SearchSongInPlaylistByAll(
      const std::vector<std::shared_ptr<ConfigSongDataItem>>& songs, bool reInit);

  bool IsInit() const { return isInit; }
  void CheckInitSearchData(bool Force);
  void InitLayoutSearch();
  void InitQrdSearch();
  void ClearDataSearchQrd() { searchQrdByAll.reset(); }
  void ResetState();

  void OnCreated() override;

 private:
  void OnOtherSongs(Message&) { ResetState(); }

  std::optional<Songs> searchSongByAll, searchQrdByAll;
  std::optional<Artists> searchArtistByAll;
  std::optional<Playlists> searchPlaylist;
  std::vector<std::shared_ptr<Orvane::Playlist::Playlist>> searchedPlaylists_;
  std::optional<SongsOfPlaylist> searchSongPlaylistByAll;
  bool isInit = false;
};
