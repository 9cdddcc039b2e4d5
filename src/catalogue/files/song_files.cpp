#include "catalogue/files/song_files.h"

#include "base/files/file_utilities.h"
#include "base/logging/log_v2.h"
#include "base/util/path_utilities.h"
#include "engine/files/kept_file.h"
#include "engine/files/resources.h"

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
  std::string shipped = address.substr(address.find_last_of("/\\") + 1);
  if (version > 0) shipped = std::to_string(version) + "_" + shipped;
  shipped = std::string(shippedFolder) + "/" + shipped;
  const Ref<TextAsset> file = LoadResource<TextAsset>(shipped);
  if (!file || file->text.empty()) {
    LogV2::Log(LogV2Type::LOAD_SONG_DATA, "Song is not embed: " + shipped + "\n--> download from: " + url);
    return false;
  }
  const bool isCopied = FileUtilities::SaveFile(file->text, fileName).has_value();
  if (file->RefCount() == 1) DestroyAsset(*file);  // a whole song is a lot to keep in memory
  LogV2::Log(LogV2Type::LOAD_SONG_DATA, "First time play: " + shipped +
                                            " - found in embed --> copy to local " +
                                            (isCopied ? "success" : "failed: \n WritePath:" + path));
  if (isCopied) url = "file://" + path;
  if (isCopied || CanSave()) return isCopied;
  url = "file://" + ResourceFile(shipped);  // played from where it lies
  return true;
}
