#pragma once

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Bytes and texts are one type: what a file or a reply holds is a std::string.

// The folders of this run: what must last, what may be deleted, and the game's own read-only files.
// Without "/" at the end.
const std::string& PersistentFolder();
const std::string& CacheFolder();
const std::string& ContentFolder();
// For the app, at its start: makes the first two. An empty one is the system's own; an empty `cache`
// beside a given `persistent` lies in that; an empty `content` is the project's.
void SetFolders(std::string persistent, std::string cache, std::string content);
// While it lives no other game uses that folder. The system ends it with the program, however that ends.
// What a killed game has left half-written there goes.
class FolderLock {
 public:
  // Waits so many seconds for a game that is just closing; throws FolderInUse.
  explicit FolderLock(const std::string& folder, double patience = 2);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int folder_ = -1;
};
class FolderInUse : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};
// The hand-written assets/ that a program in its source tree runs with, or "". Files there that need no
// building are read as they are, so that a scene can be tried as soon as it is saved.
const std::string& SourceAssetsFolder();

// From any thread. Paths are absolute; failures are answers, not exceptions.
std::optional<std::string> ReadFile(const std::string& path);
// A file below a folder, by a path from outside: none where that leads out of it.
bool LeadsOut(std::string_view path);
std::optional<std::string> ReadFileIn(const std::string& folder, std::string_view name);
// Replaces the file whole: a temporary file beside it, then a rename. Makes missing folders.
bool WriteFile(const std::string& path, std::string_view bytes);
bool FileExists(const std::string& path);
// Both answer whether it is gone; one that wasn't there is.
bool DeleteFile(const std::string& path);
bool DeleteFolder(const std::string& path);  // with all that is in it
std::optional<int64_t> FileSize(const std::string& path);
// Names of the files and folders in a folder, sorted.
std::vector<std::string> ListFolder(const std::string& path);

// A file that grows under a temporary name and takes its own when it is complete.
class FileWriter {
 public:
  explicit FileWriter(std::string path);
  ~FileWriter();  // without Commit the temporary file goes
  bool Write(std::string_view bytes);
  bool Flush();  // so that a power cut can't take back what was written
  bool Commit();
  bool IsDiskFull() const;  // that is why it failed

 private:
  std::string path_, temporary_;
  int file_ = -1;
  int fault_ = 0;  // the system's number of it
};

// Whether a name from outside may become a file's: one plain segment, not hidden, none of the game's own
// files.
bool IsSafeFileName(std::string_view name);
// Names of the game's own files, which no name from outside may take, in any letter case. A trailing "*"
// stands for any ending. For the whole program; from a static initialiser too.
void ReserveFileName(std::string_view pattern);

}  // namespace engine
