#pragma once

#include <set>

#include "base/bus/singletons.h"

struct MusicWalk;

// Finds the player's music on the device: folder by folder, or all of it. Folders are read beside the frames.
class FileBrowser : public MonoSingleton<FileBrowser> {
 public:
  struct FileData {
    enum class Type : int32_t { FILE = 0, FOLDER = 1 };
    std::string name, path;
    Type fileType = Type::FILE;
  };
  using Files = std::vector<FileData>;

  // Which files and folders are listed.
  struct Rules {
    std::set<std::string> filters{".mp3"}, excludedExtensionsSet{".app"};  // extensions, in small letters
    float MIN_FILE_SIZE = 1, MAX_FILE_SIZE = 10;                           // in whole megabytes
    // Searched first, on every drive.
    std::vector<std::string> generalPaths{"Music", "Musics", "Download", "Downloads"};

    bool Lists(const std::string& extension, uint64_t bytes) const;
  };
  static Rules& rules() { return PerRun<Rules>(); }

  Event<> OnListFileDataChanged;
  Event<> OnRefreshDone;  // a folder is listed
  Event<> OnSearchDone;   // every place has been searched

  const Files& ListFileData() const { return listFileData; }
  void GoToRoot();  // lists the drives
  bool IsRoot() const { return isRoot_; }
  const std::string& CurrentPath() const { return m_currentPath; }
  std::string CurrentName() const;  // of that folder, as it was listed
  // What is missing, if that isn't there any more: it, or the whole drive. Else empty.
  std::string NameOfGone(const FileData& place) const;
  // Lists that folder; nothing happens while another one is being listed, or if there is no such folder.
  bool SetCurrentPath(const std::string& path);
  void OnUpButtonPressed();

  void StartSearch();  // for all music; what is found is listed at once
  void StopSearchFiles();
  bool IsSearching() const { return isSearching; }

  enum class Permission : int32_t { Denied = 0, Granted = 1, ShouldAsk = 2 };
  static Permission CheckPermission();
  static void RequestPermission();  // the answer comes in a later frame

 private:
  void Init();
  Routine RefreshFiles(std::string path);
  Routine GetAllFiles();
  void Stop();

  Files listFileData;
  Files rootDirectory;
  std::string m_currentPath;  // none at the drives, and for what a search has found
  bool isRoot_ = true;
  bool isSearching = false;
  RoutineHandle listing_;
};
