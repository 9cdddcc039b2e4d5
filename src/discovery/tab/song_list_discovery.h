#pragma once

#include "discovery/tab/discovery_bases.h"
#include "discovery/tab/discovery_state.h"

// All songs of a row, an album, a genre: a full list that slides over the tab.
class SongListDiscovery : public BaseListDiscovery {
 public:
  Ref<RecyclingList> list;
  Ref<SceneObject> noItemObj;

  void InitSongs(BackupSongListDiscovery songs);
  BackupSongListDiscovery GetBackupSongList() const;
  // What the player has done since a list was left: songs that were played, favourites that went.
  static void RefreshKept(BackupSongListDiscovery& songs);
  const BackupSongListDiscovery& Songs() const { return songs_; }

 private:
  SceneObject* OnGetItemByIndex(int index);
  SceneObject* ShowAlbumCard(const std::shared_ptr<ConfigSongPackItem>& album, bool isFixed);
  BackupSongListDiscovery songs_;
};
