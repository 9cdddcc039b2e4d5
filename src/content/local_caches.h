#pragma once

#include "content/records.h"
#include "engine/data/ordered_map.h"
#include "game.h"

// What the content client keeps in the player's folder.

namespace Music::QRD {

class DeviceService {
 public:
  static constexpr const char* AdsIdKey = "@Qrd_AdsId_key@";
  std::string GetAdvertisingID() const;
  bool SaveAdvertisingID(const std::string& id) const;
  std::string DeviceUniqueId() const;
};

// Writes behind the frame. A file is replaced whole.
class FileService {
 public:
  using Written = std::function<void(bool)>;
  // Without `isOverWrite` a longer file keeps its end.
  static void WriteAsync(std::string path, std::string text, bool isOverWrite, Written done = {});
  static std::string ReadText(const std::string& path);
  static void DeleteFile(const std::string& path);
};

// Under which names the files of songs lie on the device.
class CacheSongService : public Tracked {
 public:
  static constexpr const char* CACHE_FILE_NAME = "SongIdSlotIdLocalName.maping";
  using Names = OrderedMap<std::string, std::string>;  // by slot, and by content

  CacheSongService();
  const OrderedMap<std::string, Names>& DictionarySongIdSlotIdLocalName() const { return songs_; }
  void UpdateSongIdSlotIdLocalName(const std::string& songId, const std::string& slotId,
                                   const std::string& localName, const std::string& contentId);
  // "" for what isn't there.
  std::string GetLocalFileNameBySongIdAndSlotId(const std::string& songId, const std::string& slotId,
                                                const std::string& contentId) const;
  // Under which name the file at that address lies here, or "" for an address without a file.
  static std::string ChooseLocalFileName(const std::string& url);
  void SaveData();  // if something has changed
  void ClearMappingCache() const;

 private:
  void SaveFile();
  OrderedMap<std::string, Names> songs_;
  std::string _savePath;
  bool shouldSave = false;
};

// First pages of playlists, for a start without a network.
struct CachePlaylistService {
  // False for a playlist that can't be kept.
  static bool SavePurePlaylist(const std::string& playlist, SearchSongResponse page);
  // For another thread: finds the page as it was last fetched, else the one that ships with the game, or
  // none.
  static std::function<std::shared_ptr<SearchSongResponse>()> Reader(const std::string& playlist);
};

class CacheSongParamConfigService {
 public:
  static constexpr const char* CACHE_FILE_NAME = "SongParamConfig.cache";
  CacheSongParamConfigService();
  const std::optional<SongParamConfig>& GetSongParamConfig() const { return _songParamConfig; }
  void SetSongParamConfig(SongParamConfig table);

 private:
  std::optional<SongParamConfig> _songParamConfig;
};

}  // namespace Music::QRD
