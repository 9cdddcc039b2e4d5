#include "playerdata/profile_file.h"

#include <cstdio>

#include "base/files/file_utilities.h"
#include "engine/files/files.h"

using namespace engine;

namespace {

constexpr const char* kName = "ProfileService";
constexpr const char* kBefore = "ProfileService.bak";
constexpr const char* kBroken = "ProfileService.bad";

bool Rename(const char* from, const char* to) {
  return std::rename(FileUtilities::GetWritablePath(from).c_str(),
                     FileUtilities::GetWritablePath(to).c_str()) == 0;
}

std::optional<Json> Read(const char* name) {
  const auto stored = FileUtilities::LoadFile(name);
  if (!stored) return std::nullopt;
  Json::Parsed parsed = Json::Parse(FileUtilities::DecodeData(*stored));
  if (parsed && parsed.value.IsObject()) return std::move(parsed.value);
  LogError(std::string(name) + " can't be read");
  return std::nullopt;
}

}  // namespace

std::optional<Json> ProfileFile::Load() {
  if (auto profile = Read(kName)) return profile;
  if (FileUtilities::IsFileExist(kName)) {
    // It must not stay: the next save would put it in place of the one before.
    if (FileUtilities::IsFileExist(kBroken) || !Rename(kName, kBroken)) FileUtilities::DeleteFile(kName);
  }
  return Read(kBefore);
}

bool ProfileFile::Save(const Json& profile) {
  const std::string path = FileUtilities::GetWritablePath(kName);
  FileWriter writer(path);
  if (writer.Write(FileUtilities::EncodeData(profile.Dump())) && writer.Flush()) {
    if (FileUtilities::IsFileExist(kName)) Rename(kName, kBefore);
    if (writer.Commit()) return true;
  }
  LogError("Loi khi save file: can't be written, filePath: " + path);
  return false;
}
