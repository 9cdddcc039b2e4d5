#pragma once

#include <functional>

#include "catalogue/songs/config_song_data_item.h"
#include "engine/sound/sound_data.h"
#include "playerdata/player_song_model.h"

// A song that the player has brought along as a sound file.
struct LocalSongItem : DataItemSongList {
  LocalSongItem() : DataItemSongList(ItemSongType::LOCAL_SONG) {}
  // As the catalogue would have it; made once.
  const std::shared_ptr<ConfigSongDataItem>& CatalogueRow();

  int id = 0;
  int index = 0;  // in their list, from 1
  std::string songName, urlNoteData, urlAudioFile, songTrackClip;
  float volume = 0;  // that makes it as loud as the game's songs; 0 until it is measured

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

// What such a song sounds like.
struct OwnSound {
  std::string file;                        // where it can be played from
  std::shared_ptr<const SoundData> sound;  // or none
  const char* why = "";                    // then: the key of a text, in which "{0}" is the song's name
};

// These songs, kept in the player's folder.
class LocalSong {
 public:
  static LocalSong& Instance();
  static bool IsActiveLocalSong();  // this player can add songs

  LocalSongPackData& PackData() { return *pack_; }
  void SetExpanded(bool isExpanded);  // also for the next start
  bool IsExist(const std::string& audioPath) const { return Find(audioPath) != nullptr; }
  // A song as it would be added; not in the list yet. `SoundOf` it makes its copy.
  std::shared_ptr<LocalSongItem> NewSong(const std::string& audioPath) const;
  // Gives the song that is there already, if it is; none for no path, or if it can't be saved.
  std::shared_ptr<LocalSongItem> AddLocalSong(const std::string& audioPath, float volume = 0);
  // Work for any thread that brings the song's sound, as loud as the game's songs. The game has a copy of it.
  // One that is missing or can't be read is made anew from the song's file.
  static std::function<OwnSound()> SoundOf(const ConfigSongDataItem& song);
  bool IsFavorite(int id) const;
  void SetFavorite(int id, bool isOn);
  std::shared_ptr<PlayerSongModel> GetSongData(int id) const;  // the player's best in it, or none
  // After a play; whether anything about it is new.
  bool UpdateSongData(int id, int crown, int star, int score, bool isWatchRewarded);

  LocalSong();

 private:
  std::shared_ptr<LocalSongItem> Find(const std::string& audioPath) const;
  void KeepVolume(int id, float volume);
  void CountSongs();
  void DropStrayCopies() const;
  std::unique_ptr<LocalSongPackData> pack_;
  std::unique_ptr<LocalSongPlayerData> player_;
};
