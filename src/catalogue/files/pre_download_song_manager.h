#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "base/bus/singletons.h"

class ConfigSongDataItem;

enum class PreDownloadState : int32_t {
  EMPTY,
  DOWNLOADING,
  DOWNLOADED_SONG,  // the sound is there, the notes are missing
  DOWNLOADED_MIDI,  // the other way round
  DONE,
};

// Fetches songs ahead, so that they can be played on a journey. Songs go by their key.
class PreDownloadSongManager : public MonoSingleton<PreDownloadSongManager> {
 public:
  // What DonePredownloadSong carries.
  struct News {
    std::string songId;
    PreDownloadState state;
  };

  // Looked up once a run.
  PreDownloadState CheckSongState(const ConfigSongDataItem& song);
  // Tells the player when there is no network, no room, or no such file.
  void DownloadSong(const ConfigSongDataItem& song);
  void UpdateSongState(const ConfigSongDataItem& song, PreDownloadState state);
  bool IsDownloading(const std::string& songId) const;
  bool IsCached(std::string_view path) const;

 private:
  struct Fetch;
  void FetchFile(std::shared_ptr<Fetch> fetch, const std::string& url, std::string fileName, bool isSound);
  void EndFile(Fetch& fetch, bool isSaved);
  void End(Fetch& fetch, PreDownloadState state);

  std::unordered_map<std::string, PreDownloadState> status_;
};
