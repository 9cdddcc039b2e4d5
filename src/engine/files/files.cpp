/*
 * Settles which folders a run uses and does the plain file work: reading, listing, deleting, and
 * writing whole files under temporary names. SetFolders fills the shared folders() and must come
 * before the persistent and cache folders are asked for; only the content folder finds itself on
 * demand. A FileWriter locks its temporary file, writes into it and renames it over the target in
 * Commit. FolderLock clears out temporaries that a killed run left, and ListFolder leaves them
 * out.
 */
#include "engine/files/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/files/kept_file.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Folders {
  std::string persistent, cache, content;
};
Folders& folders() {
  static Folders folders;
  return folders;
}

// A variable counts only if it holds an absolute path. Otherwise the home folder is used, from
// HOME, then from the user database, then /tmp: with no XDG_DATA_HOME and HOME=/home/u the answer
// is /home/u/.local/share/brasswick.
std::string SystemFolder(const char* variable, const char* inHome) {
  const char* folder = std::getenv(variable);
  if (folder && folder[0] == '/') return folder + std::string("/brasswick");
  const char* home = std::getenv("HOME");
  if (!home || home[0] != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return home + std::string(inHome) + "/brasswick";
}

// The folders above the running program, the nearest first, up to the root of its source tree if it has one.
struct Surroundings {
  std::vector<std::string> above;
  std::string sourceTree;
};
const Surroundings& surroundings() {
  static const Surroundings found = [] {
    Surroundings result;
    std::error_code error;
    fs::path folder = fs::read_symlink("/proc/self/exe", error).parent_path();
    for (; folder.has_relative_path(); folder = folder.parent_path()) {
      result.above.push_back(folder.string());
      if (fs::exists(folder / "CMakeLists.txt", error) && fs::is_directory(folder / "assets", error)) {
        result.sourceTree = folder.string();
        return result;
      }
    }
    // Without a source tree only the program's own folder counts; a `content` further up could
    // belong to anything.
    result.above.resize(std::min<size_t>(result.above.size(), 1));
    return result;
  }();
  return found;
}

// For /src/g/build/bin/game with the tree at /src/g, this tries /src/g/build/bin/content, then
// /src/g/build/content. The tree's own `content` is passed over, and where none exists the build's
// place is named all the same.
std::string FindContent() {
  std::error_code error;
  const Surroundings& around = surroundings();
  for (const std::string& folder : around.above) {
    if (folder != around.sourceTree && fs::is_directory(folder + "/content", error))
      return folder + "/content";
  }
  if (!around.sourceTree.empty()) return around.sourceTree + "/build/content";
  return around.above.empty() ? "content" : around.above[0] + "/content";
}

bool IsTemporary(std::string_view name) {
  return name.starts_with('.') && name.ends_with(".part");
}

// Opens a temporary file beside `path` that nobody else writes. One that a killed program left behind is
// taken over: its lock died with the program.
int OpenTemporary(const std::string& path, std::string& temporary) {
  const size_t slash = path.rfind('/') + 1;
  for (int number = 0; number < 100; ++number) {
    // For /a/save.json the names are /a/.save.json.part, then /a/.save.json.1.part and so on. A
    // path without a slash works too, as npos + 1 is 0.
    temporary = path.substr(0, slash) + "." + path.substr(slash) +
                (number ? "." + std::to_string(number) : "") + ".part";
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0644);
    if (file < 0) return -1;
    struct stat opened, named;
    // Between open and flock another writer may have renamed or removed the file. Then the lock is
    // on a file that no longer has this name, which the inode numbers show, and the next number is
    // tried. Truncating comes last, when the file is surely ours.
    if (!flock(file, LOCK_EX | LOCK_NB) && !fstat(file, &opened) && !stat(temporary.c_str(), &named) &&
        opened.st_ino == named.st_ino && !ftruncate(file, 0)) {
      return file;
    }
    close(file);
  }
  return -1;
}

// What a killed game was still writing there.
void DropTemporaries(const std::string& folder) {
  // Collected first, as removing entries while the iterator runs may upset it.
  std::vector<fs::path> left;
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (IsTemporary(entry->path().filename().string())) left.push_back(entry->path());
  }
  for (const fs::path& file : left) fs::remove(file, error);
}

struct ReservedNames {
  std::mutex lock;
  std::vector<std::string> patterns;
};
// Made at first use, since static initialisers of other files may reserve names before this file's
// own have run.
ReservedNames& reservedNames() {
  static ReservedNames names;
  return names;
}

}  // namespace

const std::string& PersistentFolder() {
  return folders().persistent;
}
const std::string& CacheFolder() {
  return folders().cache;
}
const std::string& ContentFolder() {
  if (folders().content.empty()) folders().content = FindContent();
  return folders().content;
}
const std::string& SourceAssetsFolder() {
  static const std::string folder =
      surroundings().sourceTree.empty() ? "" : surroundings().sourceTree + "/assets";
  return folder;
}

void SetFolders(std::string persistent, std::string cache, std::string content) {
  std::error_code error;
  const auto tidy = [&](const std::string& folder) {
    std::string path = fs::absolute(folder, error).lexically_normal().string();
    while (path.size() > 1 && path.ends_with('/')) path.pop_back();
    return path;
  };
  // The cache comes first, while an empty `persistent` still tells that none was given.
  if (cache.empty()) {
    cache = persistent.empty() ? SystemFolder("XDG_CACHE_HOME", "/.cache") : persistent + "/cache";
  }
  if (persistent.empty()) persistent = SystemFolder("XDG_DATA_HOME", "/.local/share");
  folders() = {tidy(persistent), tidy(cache), content.empty() ? FindContent() : tidy(content)};
  for (const std::string& folder : {folders().persistent, folders().cache}) {
    fs::create_directories(folder, error);
    if (error && CanSave()) LogError("Can't make the folder " + folder + ": " + error.message());
  }
  if (!CanSave()) LogError("Nothing can be saved in " + folders().persistent);
}

// Where a file system knows no locks, nobody is kept out.
FolderLock::FolderLock(const std::string& folder, double patience)
    : folder_(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  constexpr double kPause = 0.05;  // seconds
  // With a patience of 2 this tries about 40 times. An error other than a held lock, such as a
  // folder that couldn't be opened, ends the wait with no lock and no cleaning.
  while (flock(folder_, LOCK_EX | LOCK_NB)) {
    if (errno != EWOULDBLOCK) return;
    if (patience <= 0) {
      // The destructor doesn't run when a constructor throws.
      close(folder_);
      throw FolderInUse("Another game is open on " + folder);
    }
    std::this_thread::sleep_for(std::chrono::duration<double>(kPause));
    patience -= kPause;
  }
  // Only under the lock: before it, these could be files that the other game is writing.
  DropTemporaries(folder);
}
FolderLock::~FolderLock() {
  if (folder_ >= 0) close(folder_);
}

std::optional<std::string> ReadFile(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return std::nullopt;
  struct stat status;
  std::string bytes;
  // Stays -1 for a folder, so that it is answered like a failed read.
  ssize_t count = -1;
  if (!fstat(file, &status) && !S_ISDIR(status.st_mode)) {
    // One byte more than it has, so that the end is seen without growing.
    bytes.resize(size_t(status.st_size) + 1);
    size_t size = 0;
    // A 10-byte file gets 11 bytes: one read brings 10, the next 0. A file that reports size 0 but
    // has content starts with 1 byte and doubles. The buffer must not be full at a read, since
    // reading no bytes looks like the end.
    while ((count = read(file, bytes.data() + size, bytes.size() - size)) > 0 ||
           (count < 0 && errno == EINTR)) {
      if (count > 0) size += size_t(count);
      if (size == bytes.size()) bytes.resize(size * 2);
    }
    bytes.resize(size);
  }
  close(file);
  if (count < 0) return std::nullopt;
  return bytes;
}

bool LeadsOut(std::string_view path) {
  // The added slashes make ".." at either end match as well. "a/../b" counts as leading out
  // although it stays inside, while "a..b" passes.
  return ("/" + std::string(path) + "/").find("/../") != std::string::npos;
}
std::optional<std::string> ReadFileIn(const std::string& folder, std::string_view name) {
  return LeadsOut(name) ? std::nullopt : ReadFile(folder + "/" + std::string(name));
}

bool WriteFile(const std::string& path, std::string_view bytes) {
  FileWriter writer(path);
  return writer.Write(bytes) && writer.Commit();
}

bool FileExists(const std::string& path) {
  return FileSize(path).has_value();
}

bool DeleteFile(const std::string& path) {
  return !unlink(path.c_str()) || errno == ENOENT;
}

bool DeleteFolder(const std::string& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return !error;
}

std::optional<int64_t> FileSize(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) || S_ISDIR(status.st_mode)) return std::nullopt;
  return status.st_size;
}

std::vector<std::string> ListFolder(const std::string& path) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
    std::string name = entry->path().filename().string();
    if (!IsTemporary(name)) names.push_back(std::move(name));
  }
  std::sort(names.begin(), names.end());
  return names;
}

FileWriter::FileWriter(std::string path) : path_(std::move(path)) {
  std::error_code error;
  // Failing to make the folders isn't looked at: opening the file then fails and sets fault_.
  fs::create_directories(fs::path(path_).parent_path(), error);
  file_ = OpenTemporary(path_, temporary_);
  if (file_ < 0) fault_ = errno ? errno : EIO;
}

FileWriter::~FileWriter() {
  if (file_ < 0) return;
  // Removed while the lock is still held, so that no other writer takes the name over in between
  // and loses its file.
  unlink(temporary_.c_str());
  close(file_);
}

bool FileWriter::Write(std::string_view bytes) {
  // write may take only a part, so the rest is offered again. The first fault stays, and a later
  // Write or Commit fails at once.
  while (!fault_ && !bytes.empty()) {
    const ssize_t count = write(file_, bytes.data(), bytes.size());
    if (count > 0) {
      bytes.remove_prefix(size_t(count));
    } else if (errno != EINTR) {
      fault_ = errno;
    }
  }
  return !fault_;
}

bool FileWriter::Flush() {
  return !fault_ && fdatasync(file_) == 0;
}

// No sync: it would hold up a frame, and the file systems we run on write a file's data out before the rename
// that puts it in another's place.
bool FileWriter::Commit() {
  if (fault_ || file_ < 0) return false;
  // After a failed rename file_ is still open, so the destructor removes the temporary file.
  if (rename(temporary_.c_str(), path_.c_str())) return fault_ = errno, false;
  close(std::exchange(file_, -1));
  return true;
}

bool FileWriter::IsDiskFull() const {
  return fault_ == ENOSPC || fault_ == EDQUOT;
}

bool IsSafeFileName(std::string_view name) {
  // The limit leaves room for the name of its temporary file.
  if (name.empty() || name.size() > 200 || name[0] == '.' || !IsValidUtf8(name)) return false;
  for (const char c : name) {
    // Bytes of letters beyond ASCII are negative where char is signed; they must not count as
    // control characters.
    if (c == '/' || c == '\\' || (c >= 0 && c < ' ') || c == 127) return false;
  }
  const std::string lower = ToLower(name);
  const std::lock_guard guard(reservedNames().lock);
  return std::none_of(reservedNames().patterns.begin(), reservedNames().patterns.end(),
                      [&](std::string_view pattern) {
                        // The pattern "preferences.json*" turns down "Preferences.JSON.bak" as
                        // well as "preferences.json" itself.
                        if (!pattern.ends_with('*')) return lower == pattern;
                        return lower.starts_with(pattern.substr(0, pattern.size() - 1));
                      });
}

void ReserveFileName(std::string_view pattern) {
  const std::lock_guard guard(reservedNames().lock);
  reservedNames().patterns.push_back(ToLower(pattern));
}

}  // namespace engine
