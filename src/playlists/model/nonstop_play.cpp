// Playlists that play from the first song to the last.

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"

namespace Orvane::Playlist {

void PlaylistManager::SetUpSongSelectedPlaylist(Songs songs) {
  if (IsPlayingPlaylistMode()) return;
  AutoplaySongs = std::move(songs);
  ResetPlayListChecking();
}

void PlaylistManager::ResetPlayListChecking() {
  isPlayed_.assign(AutoplaySongs.size(), false);
  curAutoplayIndex = 0;
}

int PlaylistManager::GetNextSongIndex(bool isFirst) {
  int next = -1;
  if (isShuffleModeONCurPlaylist()) {
    std::vector<int> left;
    for (size_t i = 0; i < isPlayed_.size(); ++i) {
      if (!isPlayed_[i]) left.push_back(int(i));
    }
    if (!left.empty()) next = left[size_t(Dice().Range(0, int(left.size())))];
  } else if (curAutoplayIndex + 1 < int(isPlayed_.size())) {
    next = isFirst ? 0 : curAutoplayIndex + 1;
  }
  if (next >= 0) isPlayed_[size_t(next)] = true;
  return next;
}

SongRow PlaylistManager::GetNextAutoplaySong() {
  curAutoplayIndex = GetNextSongIndex(false);
  if (curAutoplayIndex < 0) return nullptr;
  LogError("AUTOPLAY : NextSong: index=" + std::to_string(curAutoplayIndex) + " -id=" + AutoplayPlaylistID +
           " -shuffleOn? " + (isShuffleModeONCurPlaylist() ? "True" : "False"));
  return AutoplaySongs[size_t(curAutoplayIndex)];
}

void PlaylistManager::SetIsPlayingPlaylistMode(bool on, const std::string& id) {
  AutoplayPlaylistID = id;
  isPlayingPlaylistMode = on;
}
bool PlaylistManager::IsPlayingPlaylist() {
  return IsInstanceValid() && Instance()->IsPlayingPlaylistMode();
}

bool PlaylistManager::IsPlayingPlaylistMode() const {
  return isPlayingPlaylistMode && !Trim(AutoplayPlaylistID).empty();
}

void PlaylistManager::updateShufflePlaylist(const std::string& id, bool on) {
  on ? void(shuffled_.insert(id)) : void(shuffled_.erase(id));
}

std::string PlaylistManager::CurrentPlaylistName() const {
  const List playlist = GetPlaylistById(AutoplayPlaylistID);
  return playlist ? playlist->name : "Playlist";
}

PlaylistManager::Songs PlaylistManager::UnplayedSongs() const {
  Songs unplayed;
  for (const SongRow& song : AutoplaySongs) {
    if (!PlayerDataService::Instance()->GetSongData(song.get())) unplayed.push_back(song);
  }
  return unplayed;
}

}  // namespace Orvane::Playlist
