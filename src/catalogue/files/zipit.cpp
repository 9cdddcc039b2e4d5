/*
 * Unpacks archives in memory and writes their files, and packs files into new archives. Both ways
 * of extracting to disk go through Save, which checks a packed name before it becomes a path.
 */
#include "catalogue/files/zipit.h"

#include <filesystem>

#include "base/files/file_utilities.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

// Writes a packed file below the folder; false for one whose name leads out of it.
bool Save(const std::string& folder, const ZipEntry& entry) {
  std::string name = entry.name;
  // Done before the split, so that a ".." between backslashes shows up as a part too. Whole parts
  // are compared: "a..b" passes, "a/../b" doesn't.
  std::replace(name.begin(), name.end(), '\\', '/');
  const std::vector<std::string> parts = Split(name, '/');
  const bool isInside = !name.starts_with('/') && name.find('\0') == name.npos &&
                        std::find(parts.begin(), parts.end(), "..") == parts.end();
  if (isInside && WriteFile(folder + "/" + name, entry.bytes)) return true;
  LogError((isInside ? "Can't write " : "Refused a file outside of its folder: ") + entry.name);
  return false;
}

}  // namespace

std::optional<std::string> zipit::UnZip(std::string_view archive, size_t limit) {
  auto files = UnpackZip(archive, limit, "", 1);
  // An archive without files gives none, just like a damaged one.
  return files && !files->empty() ? std::optional(std::move(files->front().bytes)) : std::nullopt;
}

bool zipit::UnZip(const std::string& archive, const std::string& folder, size_t limit) {
  const std::string path = FileUtilities::GetWritablePath(folder);
  const auto bytes = ReadFile(archive);
  const auto files = bytes ? UnpackZip(*bytes, limit, "", 1) : std::nullopt;
  // With an empty path the name would be written from the root of the file system, so that is
  // ruled out before Save.
  return !path.empty() && files && !files->empty() && Save(path, files->front());
}

bool zipit::ExtractZipFileAndSave(std::string_view archive, const std::string& password,
                                  const std::string& outFolder, size_t limit) {
  const auto files = UnpackZip(archive, limit, password);
  if (!files) LogError("An archive is damaged, too large or has another password");
  // Stops at the first file that can't be saved. An archive that opens but holds no files counts
  // as a success. The folder is used as given, not looked up among the player's.
  return files && std::all_of(files->begin(), files->end(),
                              [&](const ZipEntry& entry) { return Save(outFolder, entry); });
}

bool zipit::Zip(const std::string& file, const std::string& archive) {
  return WriteZip(archive, {{file.substr(file.rfind('/') + 1), file}});
}

bool zipit::CreateSample(const std::string& archive, const std::string& password, const std::string& folder) {
  std::vector<ZipFile> files;
  std::error_code failed;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, failed)) {
    // Names are stored relative to the folder: "b/c.txt" for "a/b/c.txt" when "a" is packed.
    // Folders get no entry of their own.
    if (entry.is_regular_file())
      files.push_back({entry.path().lexically_relative(folder).string(), entry.path().string()});
  }
  // A folder that can't be opened sets `failed`, and then no archive is written.
  return !failed && WriteZip(archive, files, password);
}
