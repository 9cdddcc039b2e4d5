#pragma once

#include "base/bus/singletons.h"
#include "playerdata/profile_neighbours.h"
#include "playlists/model/config_persistent_playlist.h"

namespace Orvane::Playlist {

// Has every playlist: those of the player, the favourites, a gift, and those that come with the game. The
// profile keeps what it tells of them. It also knows which song comes next while a playlist plays nonstop.
class PlaylistManager : public MonoSingleton<PlaylistManager>, public ProfilePlaylists {
 public:
  using List = std::shared_ptr<Playlist>;
  using Lists = std::vector<List>;
  using Ids = std::vector<std::string>;
  using Songs = std::vector<SongRow>;
  using EventType = PlaylistEventArgs::EventType;

  static constexpr const char* errorMessages[] = {
      "You can't have more than 100 playlists.", "Name must not be empty.",
      "Name must not exceed 32 characters long.", "Playlist does not exist."};
  int limitPlaylists = 100, limitSongsPerPlaylist = 100;

  News OnPlaylistChanged, OnLoaded, OnFavoritesChanged;
  News& PlaylistChanged() override { return OnPlaylistChanged; }
  News& Loaded() override { return OnLoaded; }
  News& FavoritesChanged() override { return OnFavoritesChanged; }

  // As the game starts: the player's playlists, then those of the game.
  static void LoadAll();
  void Load(Lists playlists);  // in place of all others
  void Reload(bool areAnothers) override;
  void InitPersistentPlaylists(ConfigPersistentPlaylist table);

  // ---- Changes. Each answers whether it was made; a refusal says why in one of the `errorMessages`.

  struct Made {
    std::string id, error;
    explicit operator bool() const { return !id.empty(); }
  };
  // With a name, songs, and a face: its addresses, else the place of one in the table.
  Made AddPlaylist(Playlist wanted);
  bool CheckValidName(std::string_view name, std::string& error) const;
  bool RenamePlaylist(const std::string& id, const std::string& name, std::string& error);
  bool RemovePlaylist(const std::string& id);
  bool AddSongToPlaylist(const std::string& id, const std::string& song);  // by its content id
  bool RemoveSongFromPlaylist(const std::string& id, const std::string& song);
  // While there is no favourites playlist yet it makes one, once its face is known.
  void SetFavorites(Ids songs, bool setNoNotify) override;

  // ---- Questions

  List GetPlaylistById(std::string_view id) const;          // or none
  List GetPlaylistByOriginalId(std::string_view id) const;  // the copy of a shared one, or that itself
  List GetFavorites() const;
  List GetMostCreatedPlaylist() const;
  Lists Playlists() const;  // the player's: favourites, the gift, then the newest
  int Count() const { return int(Playlists().size()); }
  Lists PersistentPlaylists() const;
  int CountOfPersistentPlaylist() const { return int(PersistentPlaylists().size()); }
  static bool IsPlaylistGift(std::string_view id);
  // Those of them that the tables have, or that the content service found earlier.
  static Songs KnownSongs(const Ids& ids);
  // The addresses of its pictures: a square one and a wide one.
  static std::string IconOf(const Playlist& playlist);
  static std::string WidecardOf(const Playlist& playlist);

  // ---- Between players

  std::string ExportPlaylist(std::string_view id) const;  // "" when there is none
  List ImportPlaylist(std::string_view text) const;       // outside text; none when it isn't one
  // Calls back in a later frame, with none when it can't be had.
  void C_DownloadPlaylist(const std::string& sharedId, std::function<void(List)> done);

  // ---- Nonstop play (nonstop_play.cpp). What is closed or out of reach is passed over.

  std::string AutoplayPlaylistID;
  Songs AutoplaySongs;
  bool isPlayingPlaylistMode = false;
  static bool CanPlay(const SongRow& song);  // now
  // Prepares that list anew, whatever played before, and answers its first song, or none. The mode comes on
  // with the song itself.
  SongRow GetFirstAutoplaySong(const std::string& id, Songs songs);
  void SetUpSongSelectedPlaylist(Songs songs);
  void ResetPlayListChecking();
  int GetNextSongIndex(bool isFirst);  // or -1
  SongRow GetNextAutoplaySong();       // or none
  SongRow GetNextSongInSelectedPlaylist() { return GetNextAutoplaySong(); }
  void SetIsPlayingPlaylistMode(bool on, const std::string& id);
  bool IsPlayingPlaylistMode() const;
  static bool IsPlayingPlaylist();  // the same for those who may ask before there is any
  bool IsShuffleModeON(const std::string& id) const { return shuffled_.contains(id); }
  void updateShufflePlaylist(const std::string& id, bool on);
  bool isShuffleModeONCurPlaylist() const { return IsShuffleModeON(AutoplayPlaylistID); }
  std::string CurrentPlaylistName() const;
  Songs UnplayedSongs() const;

  void OnCreated() override;

 private:
  void OnLanguageChanged(Message&);
  void CheckGift();
  Routine ShowFavorites(Ids songs, bool setNoNotify);
  void Tell(const List& playlist, EventType type);
  SongRow TakeAutoplaySong(int index);

  Lists all_;                                           // in the order in which they came
  std::map<std::string, std::string> persistentNames_;  // as their table has them, by their ids
  std::vector<bool> isPlayed_;                          // of `AutoplaySongs`
  int curAutoplayIndex = 0;
  std::unordered_set<std::string> shuffled_;
};

}  // namespace Orvane::Playlist
