#include "catalogue/files/song_files.h"

#include "base/files/file_utilities.h"
#include "base/logging/log_v2.h"
#include "base/util/path_utilities.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"

namespace {

struct ShippedVersions {
  Json table;  // by the names of the files in songs/
  ShippedVersions() {
    if (const Ref<TextAsset> text = LoadResource<TextAsset>("song_versions"))
      table = Json::Parse(text->text).value;
  }
};

std::string NameIn(const std::string& url) {
  const std::string address = PathUtilities::ValidatePath(url);
  // Without a separator find_last_of gives npos, and npos + 1 is 0, so the whole address is the
  // name.
  return address.substr(address.find_last_of("/\\") + 1);
}
std::string ShippedName(std::string_view folder, int version, const std::string& url) {
  // Folder "local_song", version 3 and the name "a.mp3" give "local_song/3_a.mp3"; with version 0
  // it is "local_song/a.mp3".
  return std::string(folder) + "/" + (version > 0 ? std::to_string(version) + "_" : "") + NameIn(url);
}

}  // namespace

bool FindSongFile(std::string_view shippedFolder, const std::string& fileName, int version,
                  std::string& url) {
  if (!FileUtilities::OutsideName(fileName)) return false;
  if (FileUtilities::IsFileExist(fileName)) {
    url = "file://" + FileUtilities::GetWritablePath(fileName);
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Song: " + url + " - found in cache");
    return true;
  }
  const std::string name = NameIn(url), shipped = ShippedName(shippedFolder, version, url);
  std::string path = ResourceFile(shipped);
  if (path.empty() && version > 0 && PerRun<ShippedVersions>().table[name].AsInt() == version)
    path = ContentFolder() + "/songs/" + name;
  // A missing and an empty file are treated alike: the address stays as it was and the caller
  // downloads.
  if (FileSize(path).value_or(0) == 0) {
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Song is not embed: " + shipped + "\n--> download from: " + url);
    return false;
  }
  url = "file://" + path;
  return true;
}

bool TakeSongFile(std::string_view shippedFolder, const std::string& fileName, int version,
                  std::string& url) {
  // Worked out before FindSongFile, which may overwrite the address that the name comes from.
  const std::string shipped = ShippedName(shippedFolder, version, url);
  if (!FindSongFile(shippedFolder, fileName, version, url)) return false;
  const std::string from = PathUtilities::GetPathOfFile(url), to = FileUtilities::GetWritablePath(fileName);
  // The file already lies where it would be copied to. Otherwise the address keeps pointing to the
  // shipped file, so nobody waits for the copy.
  if (from == to) return true;
  RunInBackground([from, fileName, shipped, to] {
    const std::optional<std::string> bytes = ReadFile(from);
    const bool isCopied = bytes && FileUtilities::SaveFile(*bytes, fileName);
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "First time play: " + shipped +
                                              " - found in embed --> copy to local " +
                                              (isCopied ? "success" : "failed: \n WritePath:" + to));
  });
  return true;
}

void DropSongFile(const std::string& path) {
  // The slash at the end matters: without it a folder whose name merely starts the same would
  // match.
  if (path.starts_with(PersistentFolder() + "/") || path.starts_with(CacheFolder() + "/")) DeleteFile(path);
}
