// Keeps the profile and the manager of playlists alike.
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"

using Orvane::Playlist::Playlist;
using Orvane::Playlist::PlaylistEventArgs;

// From here on the manager's three kinds of news reach the profile: changed playlists are copied,
// a finished load sends the favourites out, changed favourites are written back.
void PlayerDataService::SubscribePlaylists(ProfilePlaylists& playlists) {
  playlists.PlaylistChanged().Add(this, &PlayerDataService::PlaylistManager_OnPlaylistChanged);
  playlists.Loaded().Add(this, &PlayerDataService::PlaylistManager_OnLoaded);
  playlists.FavoritesChanged().Add(this, &PlayerDataService::PlaylistManager_OnFavoritesChanged);
}

// Nobody who adds songs waits for the disk, and several at once are one save.
void PlayerDataService::SaveNextFrame() {
  GetPlayerData().NeedSave();
  CallLater(0, [this] { ForceSave(false); }, {.owner = this, .id = "playlists"});
}

void PlayerDataService::PlaylistManager_OnPlaylistChanged(const PlaylistEventArgs& news) {
  // Favourites are kept apart, as ids in the profile's own list, and persistent playlists are not
  // copied at all.
  const auto isKept = [](const std::shared_ptr<Playlist>& playlist) {
    return playlist && !playlist->isFavorite && !playlist->IsPersistent;
  };
  // News of one playlist that isn't kept changes nothing here. News that names none rebuilds the
  // list.
  if (news.lastUpdatedPlaylist && !isKept(news.lastUpdatedPlaylist)) return;
  std::vector<std::shared_ptr<Playlist>>& kept = GetPlayerData().playlists;
  // The list is rebuilt whole, so a deleted playlist goes and the order follows the manager's.
  kept.clear();
  std::copy_if(news.playlists.begin(), news.playlists.end(), std::back_inserter(kept), isKept);
  SaveNextFrame();
}

void PlayerDataService::PlaylistManager_OnLoaded(const PlaylistEventArgs&) {
  ShowFavoritesInPlaylist();
}

// A playlist holds songs by their content ids. A favourite that has none, maybe because its song is missing
// today, is kept aside.
void PlayerDataService::ShowFavoritesInPlaylist() {
  ProfilePlaylists* const playlists = AskedByProfile().playlists();
  if (!playlists) return;
  keptAside_.clear();
  shown_.clear();
  std::vector<std::string> songs;
  for (const std::string& key : GetPlayerData().favorite) {
    // A key that is no number is taken for a content id and passed on as it is.
    if (!ParseInt(key)) {
      songs.push_back(key);
      continue;
    }
    const SongRow row = AskedByProfile().findSong(key);
    const std::string contentId(row ? AskedByProfile().song(*row).qrdID : "");
    if (contentId.empty()) {
      keptAside_.push_back(key);
    } else {
      songs.push_back(contentId);
      // Remembers which number stood for the content id, so that the way back writes the same key
      // even when the row can't be found any more.
      shown_[contentId] = key;
    }
  }
  // The true asks for no news: it would only bring this same list back to
  // PlaylistManager_OnFavoritesChanged.
  playlists->SetFavorites(std::move(songs), true);
}

void PlayerDataService::PlaylistManager_OnFavoritesChanged(const PlaylistEventArgs& news) {
  std::shared_ptr<Playlist> favorites = news.lastUpdatedPlaylist;
  // The news may name another playlist or none; then the favourites are looked for among all.
  // Without them the profile's list stays untouched.
  if (!favorites || !favorites->isFavorite) {
    const auto found = std::find_if(news.playlists.begin(), news.playlists.end(),
                                    [](const auto& playlist) { return playlist && playlist->isFavorite; });
    if (found == news.playlists.end()) return;
    favorites = *found;
  }
  IdList& kept = GetPlayerData().favorite;
  kept.clear();
  for (const std::string& id : favorites->songIds) {
    const auto shown = shown_.find(id);  // the song tables may have changed since
    const SongRow row = shown == shown_.end() ? AskedByProfile().findSong(id) : nullptr;
    // First the key it was shown for, then the key in the table, and for an unknown song the id
    // itself.
    kept.Add(shown != shown_.end() ? shown->second : row ? AskedByProfile().song(*row).key : id);
  }
  // Without this, the first change would lose the favourites that couldn't be shown. They move to
  // the end: with 12 missing, "12, abc" becomes "abc, 12".
  for (const std::string& key : keptAside_) kept.Add(key);
  SaveNextFrame();
  MessageBus::Announce(Message(MessageBusType::FavoriteChanged));
}
