// Playlists that play from the first song to the last.

#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"
#include "session/global_service.h"
#include "session/song_lock.h"

namespace Orvane::Playlist {

bool PlaylistManager::CanPlay(const SongRow& song) {
  return checkSongUnlock(*song) && QRDHelper::IsInReach(*song);
}

void PlaylistManager::SetUpSongSelectedPlaylist(Songs songs) {
  AutoplaySongs = std::move(songs);
  ResetPlayListChecking();
}

// isPlayed_ runs parallel to AutoplaySongs, so both must change together, or an index could point
// at the wrong song or past the end.
void PlaylistManager::ResetPlayListChecking() {
  isPlayed_.assign(AutoplaySongs.size(), false);
  curAutoplayIndex = 0;
}

// At index 2 of 5 songs, play in order tries 3, then 4; shuffled play tries those not yet played,
// in random order. The choice is marked as played at once, not when the song ends. -1 means that
// nothing playable is left.
int PlaylistManager::GetNextSongIndex(bool isFirst) {
  const bool isShuffled = isShuffleModeONCurPlaylist();
  std::vector<int> left;
  for (int i = isShuffled || isFirst ? 0 : curAutoplayIndex + 1; i < int(isPlayed_.size()); ++i) {
    if (!isShuffled || !isPlayed_[size_t(i)]) left.push_back(i);
  }
  if (isShuffled) Dice().Shuffle(left);
  // Whether a song is at hand is looked up in files: for the next one, and not for all.
  const auto next = std::ranges::find_if(left, [this](int i) { return CanPlay(AutoplaySongs[size_t(i)]); });
  if (next == left.end()) return -1;
  isPlayed_[size_t(*next)] = true;
  return *next;
}

SongRow PlaylistManager::TakeAutoplaySong(int index) {
  // A -1 is kept too: in order, the next search then begins at -1 + 1 = 0, the head of the list.
  curAutoplayIndex = index;
  return index < 0 ? nullptr : AutoplaySongs[size_t(index)];
}

SongRow PlaylistManager::GetFirstAutoplaySong(const std::string& id, Songs songs) {
  // Records the id with the mode still off, so IsPlayingPlaylistMode stays false until the mode is
  // switched on.
  SetIsPlayingPlaylistMode(false, id);
  SetUpSongSelectedPlaylist(std::move(songs));
  return TakeAutoplaySong(GetNextSongIndex(true));
}

// What is up next stays so until it was played: another song may come in between, out of a popup.
SongRow PlaylistManager::GetNextAutoplaySong() {
  // An index of -1 becomes the largest size_t, so the bounds check below finds no song due.
  const size_t at = size_t(curAutoplayIndex);
  const SongRow due = at < AutoplaySongs.size() ? AutoplaySongs[at] : nullptr;
  const SongRow played = GlobalService::Instance()->CurrentSongPlay();
  if (due && played && !played->Equals(*due) && CanPlay(due)) return due;
  const SongRow next = TakeAutoplaySong(GetNextSongIndex(false));
  if (next)
    LogError("AUTOPLAY : NextSong: index=" + std::to_string(curAutoplayIndex) + " -id=" + AutoplayPlaylistID +
             " -shuffleOn? " + (isShuffleModeONCurPlaylist() ? "True" : "False"));
  return next;
}

void PlaylistManager::SetIsPlayingPlaylistMode(bool on, const std::string& id) {
  AutoplayPlaylistID = id;
  isPlayingPlaylistMode = on;
}
bool PlaylistManager::IsPlayingPlaylist() {
  // IsInstanceValid goes first, so Instance() is not called when there is no manager.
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

// Goes by what PlayerDataService has on a song, not by isPlayed_, which covers just the present
// round.
PlaylistManager::Songs PlaylistManager::UnplayedSongs() const {
  Songs unplayed;
  for (const SongRow& song : AutoplaySongs) {
    if (!PlayerDataService::Instance()->GetSongData(song.get())) unplayed.push_back(song);
  }
  return unplayed;
}

}  // namespace Orvane::Playlist
