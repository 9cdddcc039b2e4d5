/*
 * Builds the search indexes when they are asked for and missing, and keeps them until their
 * content may have changed. Songs and artists are made together under isInit; ResetState drops
 * them and the QRD songs when the song list, an album or the player changes. The playlists follow
 * their own event and a comparison, and the songs within a playlist are indexed anew only when the
 * caller wants it. The getters hand out references into this object, so what they return must not
 * be kept beyond a reset.
 */
#include "discovery/search/song_list_search_cache.h"

#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "discovery/config_artist_discovery.h"
#include "engine/data/describe.h"
#include "playerdata/playlist.h"
#include "playerdata/who_plays.h"
#include "playlists/model/playlist_manager.h"

DESCRIBE(SongListSearchCache) {}

namespace {

constexpr int kShortestEndOfArtist = 2;
constexpr const char* kNoIndex = "Fail to Init Data, to make sure data is not erorr null why using";

// The index; an empty one where none could be made.
template <class Index>
const Index& IndexOrEmpty(std::optional<Index>& index) {
  // In kid mode InitLayoutSearch makes no artist index. The empty one put in here keeps
  // SearchArtistByAll from building everything again at each call.
  if (!index) {
    LogError(kNoIndex);
    index.emplace();
  }
  return *index;
}

}  // namespace

void SongListSearchCache::OnCreated() {
  for (const MessageBusType news : {MessageBusType::SongListChanged, MessageBusType::AlbumChanged})
    MessageBus::Subscribe(news, this, &SongListSearchCache::OnOtherSongs);
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { ResetState(); });
  const auto forget = [this](const Orvane::Playlist::PlaylistEventArgs&) { searchPlaylist.reset(); };
  Orvane::Playlist::PlaylistManager::Instance()->OnPlaylistChanged.Add(this, forget);
}

const SongListSearchCache::Songs& SongListSearchCache::SearchSongByAll() {
  CheckInitSearchData(false);
  return IndexOrEmpty(searchSongByAll);
}

const SongListSearchCache::Artists& SongListSearchCache::SearchArtistByAll() {
  if (!isInit || !searchArtistByAll) InitLayoutSearch();
  return IndexOrEmpty(searchArtistByAll);
}

const SongListSearchCache::Songs& SongListSearchCache::SearchQrdByAll() {
  if (!searchQrdByAll) InitQrdSearch();
  return *searchQrdByAll;
}

const SongListSearchCache::Playlists& SongListSearchCache::SearchPlaylist() {
  const auto now = Orvane::Playlist::PlaylistManager::Instance()->Playlists();
  // Compares the pointers and their order, not the names. A new name within the same playlists
  // goes unnoticed here; it takes OnPlaylistChanged to drop the index.
  if (searchPlaylist && searchedPlaylists_ == now) return *searchPlaylist;
  searchedPlaylists_ = now;
  searchPlaylist.emplace();
  for (const auto& playlist : now) searchPlaylist->Add(playlist, playlist->name);
  return *searchPlaylist;
}

const SongListSearchCache::SongsOfPlaylist* SongListSearchCache::SearchSongInPlaylistByAll(
    const std::vector<std::shared_ptr<ConfigSongDataItem>>& songs, bool reInit) {
  if (reInit) {
    searchSongPlaylistByAll.emplace();
    for (const auto& song : songs) searchSongPlaylistByAll->Add(song, song->singerName, song->songName);
  }
  return searchSongPlaylistByAll ? &*searchSongPlaylistByAll : nullptr;
}

void SongListSearchCache::CheckInitSearchData(bool Force) {
  if (Force || !isInit || !searchSongByAll) InitLayoutSearch();
}

void SongListSearchCache::InitLayoutSearch() {
  const auto config = ConfigManager::Instance();
  searchSongByAll.emplace();
  // Without a summary the index stays empty, yet isInit turns true, so CheckInitSearchData(false)
  // does not try again before ResetState.
  if (const auto summary = config->ConfigSongDataSummary) {
    for (const auto& [id, song] : summary->ListSongDataSimple()) {
      if (summary->isSongAvailable(id)) searchSongByAll->Add(song, song->songName, song->singerName);
    }
  }
  searchSongByAll->Prepare();
  if (!ABTestManager::Instance()->IsInKidMode()) {
    searchArtistByAll.emplace(kShortestEndOfArtist);
    if (const auto artists = config->configArtistDiscovery) {
      for (const auto& artist : artists->records) searchArtistByAll->Add(artist, artist->name);
    }
    searchArtistByAll->Prepare();
  }
  isInit = true;
}

void SongListSearchCache::InitQrdSearch() {
  searchQrdByAll.emplace();
  for (const auto& found : QRDHelper::Instance()->CachedSongs()) {
    // A new object is made so that clearing the country code leaves the helper's song as it is.
    // Songs cached later come in when the index is next made, after ClearDataSearchQrd or
    // ResetState has dropped it.
    const auto song = std::make_shared<ConfigSongDataSimple>(*found, SongConfigType::QRD);
    song->countryCode.clear();
    searchQrdByAll->Add(song, song->songName, song->singerName);
  }
}

void SongListSearchCache::ResetState() {
  isInit = false;
  searchSongByAll.reset();
  searchArtistByAll.reset();
  searchQrdByAll.reset();
}
