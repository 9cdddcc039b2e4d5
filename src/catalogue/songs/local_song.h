#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "playerdata/player_song_model.h"

// A song that the player has brought along as a sound file.
struct LocalSongItem : DataItemSongList {
  LocalSongItem() : DataItemSongList(ItemSongType::LOCAL_SONG) {}
  // As the catalogue would have it; made once.
  const std::shared_ptr<ConfigSongDataItem>& CatalogueRow();

  int id = 0;
  int index = 0;  // in their list, from 1
  std::string songName, urlNoteData, urlAudioFile, songTrackClip;

 private:
  std::shared_ptr<ConfigSongDataItem> configSongDataItem;
};

struct LocalSongPackData : DataItemSongList {
  LocalSongPackData() : DataItemSongList(ItemSongType::LOCAL_SONG_PACK) {}

  bool isExpanded = false;
  std::vector<std::shared_ptr<LocalSongItem>> songDataItems;  // the newest first
};

struct LocalSongPlayerData {
  std::vector<std::shared_ptr<PlayerSongModel>> songs;
  std::vector<int> favoritedSongs;
};

// These songs, kept in the player's folder.
class LocalSong {
 public:
  static LocalSong& Instance();
  static bool IsActiveLocalSong();  // this player can add songs

  LocalSongPackData& PackData() { return *pack_; }
  bool IsExist(const std::string& audioPath) const { return Find(audioPath) != nullptr; }
  // A song as it would be added; not in the list yet. Its sound belongs where its catalogue row looks for it.
  std::shared_ptr<LocalSongItem> NewSong(const std::string& audioPath) const;
  // Gives the song that is there already, if it is; none for no path, or if it can't be saved.
  std::shared_ptr<LocalSongItem> AddLocalSong(const std::string& audioPath);
  bool IsFavorite(int id) const;
  void SetFavorite(int id, bool isOn);
  std::shared_ptr<PlayerSongModel> GetSongData(int id) const;  // the player's best in it, or none
  // After a play; whether anything about it is new.
  bool UpdateSongData(int id, int crown, int star, int score, bool isWatchRewarded);

  LocalSong();

 private:
  std::shared_ptr<LocalSongItem> Find(const std::string& audioPath) const;
  void CountSongs();
  std::unique_ptr<LocalSongPackData> pack_;
  std::unique_ptr<LocalSongPlayerData> player_;
};
