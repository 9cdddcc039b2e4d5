#pragma once

#include "discovery/tab/discovery_bases.h"
#include "session/discovery_state.h"

struct SongPage;

// All songs of a row, an album, a genre: a full list that slides over the tab. Below the game's own songs
// come those that the content service has of it, page by page.
class SongListDiscovery : public BaseListDiscovery {
 public:
  Ref<RecyclingList> list;
  Ref<SceneObject> noItemObj;

  void OnEnabled() override;
  void InitSongs(BackupSongListDiscovery songs);
  BackupSongListDiscovery GetBackupSongList() const;
  // What the player has done since a list was left: songs that were played, favourites that went.
  static void RefreshKept(BackupSongListDiscovery& songs);
  const BackupSongListDiscovery& Songs() const { return songs_; }
  void OnTryAgain();

 private:
  enum class More { None, Comes, Failed };  // what the list ends with
  void OnSynced(Message&);
  void ShowTitle();
  void ShowSongs(bool keepPosition);
  void AskForPage();
  void OnPage(const SongPage& page);
  SceneObject* OnGetItemByIndex(int index);
  SceneObject* ShowAlbumCard(const std::shared_ptr<ConfigSongPackItem>& album, bool isFixed);
  BackupSongListDiscovery songs_;
  More more_ = More::None;
  std::string nextPage_;
  int opened_ = 0;  // counts the lists: a page for an earlier one comes too late
  bool isAsked_ = false;
};
