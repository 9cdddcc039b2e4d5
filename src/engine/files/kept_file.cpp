/*
 * Loads and saves a file with one earlier state beside it, on top of ReadFile and FileWriter, and
 * tells whether the persistent folder can be written at all.
 */
#include "engine/files/kept_file.h"

#include <unistd.h>

#include <cstdio>

#include "engine/app/log.h"
#include "engine/files/files.h"

namespace engine {

namespace {
bool MoveKept(const std::string& from, const std::string& to) {
  return std::rename(from.c_str(), to.c_str()) == 0;
}
}  // namespace

bool LoadKept(const std::string& path, const std::function<bool(const std::string& bytes)>& read) {
  const auto use = [&](const std::string& file) {
    const std::optional<std::string> bytes = ReadFile(file);
    if (!bytes) return false;
    if (read(*bytes)) return true;
    LogError(file + " can't be read");
    return false;
  };
  if (use(path)) return true;
  if (FileExists(path)) {
    // It must not stay: the next save would put it in place of the one before.
    const std::string broken = path + ".bad";
    // While a .bad exists, a later damaged file is deleted, as is one that can't be moved.
    if (FileExists(broken) || !MoveKept(path, broken)) DeleteFile(path);
  }
  return use(path + ".bak");
}

bool CanSave() {
  return access(PersistentFolder().c_str(), W_OK | X_OK) == 0;
}

void LogUnwritten(const std::string& path, std::string_view reason) {
  if (CanSave()) LogError("Can't write " + path + (reason.empty() ? "" : ": ") + std::string(reason));
}

bool SaveKept(const std::string& path, std::string_view bytes) {
  FileWriter writer(path);
  if (!writer.Write(bytes) || !writer.Flush()) return false;
  // The new bytes are on the disk by now. Killed between this and Commit, the game finds no file
  // at the path, and LoadKept takes the .bak.
  if (FileExists(path)) MoveKept(path, path + ".bak");
  return writer.Commit();
}

}  // namespace engine
