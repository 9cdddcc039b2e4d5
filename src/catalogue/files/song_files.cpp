#include "catalogue/files/song_files.h"

#include "base/files/file_utilities.h"
#include "base/logging/log_v2.h"
#include "base/util/path_utilities.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/files/resources.h"

namespace {

struct ShippedFile {
  std::string path, bytes;
};

// From the folder of one purpose, where the name has the version, else from all songs, if it is that version.
std::optional<ShippedFile> ReadShipped(const std::string& versioned, std::string_view name, int version) {
  std::string path = ResourceFile(versioned);
  const bool isOfAll = path.empty() && version > 0;
  if (isOfAll) {
    const size_t point = std::min(name.rfind('.'), name.size());
    const std::string ending = ToLower(name.substr(point));
    const std::string_view endings[] = {ending};
    path = ResourceFile("songs/" + std::string(name.substr(0, point)), endings);
  }
  std::optional<std::string> bytes = path.empty() ? std::nullopt : ReadFile(path);
  if (!bytes || bytes->empty() || (isOfAll && ContentVersion(*bytes) != version)) return {};
  return ShippedFile{std::move(path), std::move(*bytes)};
}

}  // namespace

int ContentVersion(std::string_view bytes) {
  const std::string hash = Sha256(bytes);
  const int low = uint8_t(hash[0]) | uint8_t(hash[1]) << 8 | uint8_t(hash[2]) << 16;
  return (low & 0x7FFFFF) + 1;
}

bool FindSongFile(std::string_view shippedFolder, const std::string& fileName, int version,
                  std::string& url) {
  if (!FileUtilities::OutsideName(fileName)) return false;
  const std::string path = FileUtilities::GetWritablePath(fileName);
  if (FileUtilities::IsFileExist(fileName)) {
    url = "file://" + path;
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Song: " + url + " - found in cache");
    return true;
  }

  const std::string address = PathUtilities::ValidatePath(url);
  const std::string name = address.substr(address.find_last_of("/\\") + 1);
  const std::string shipped =
      std::string(shippedFolder) + "/" + (version > 0 ? std::to_string(version) + "_" : "") + name;
  const std::optional<ShippedFile> file = ReadShipped(shipped, name, version);
  if (!file) {
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Song is not embed: " + shipped + "\n--> download from: " + url);
    return false;
  }
  const bool isCopied = FileUtilities::SaveFile(file->bytes, fileName).has_value();
  LogV2::Log(LogV2Type::LOAD_SONG_DATA, "First time play: " + shipped +
                                            " - found in embed --> copy to local " +
                                            (isCopied ? "success" : "failed: \n WritePath:" + path));
  if (isCopied) url = "file://" + path;
  if (isCopied || CanSave()) return isCopied;
  url = "file://" + file->path;  // played from where it lies
  return true;
}
