#include "playerdata/profile_file.h"

#include "base/files/file_utilities.h"
#include "engine/files/kept_file.h"

using namespace engine;

namespace {
std::string ProfilePath() {
  return FileUtilities::GetWritablePath("ProfileService");
}
}  // namespace

std::optional<Json> ProfileFile::Load() {
  std::optional<Json> profile;
  LoadKept(ProfilePath(), [&profile](const std::string& bytes) {
    Json::Parsed parsed = Json::Parse(FileUtilities::DecodeData(bytes));
    if (parsed && parsed.value.IsObject()) profile = std::move(parsed.value);
    return profile.has_value();
  });
  return profile;
}

bool ProfileFile::Save(const Json& profile) {
  if (SaveKept(ProfilePath(), FileUtilities::EncodeData(profile.Dump()))) return true;
  LogUnwritten(ProfilePath());
  return false;
}
