#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/data/text.h"
#include "engine/files/files.h"

namespace {

// From the lowest. Every other folder is a feature; they share a floor.
constexpr const char* kFloors[] = {"engine",    "services",   "base",      "config",  "playerdata",
                                   "analytics", "content",    "catalogue", "ui",      "charts",
                                   "audio",     "navigation", "session",   "actions", "bridge"};
constexpr int kFeatures = 100, kStartup = 101;

int FloorOf(const std::string& folder) {
  const auto found = std::find(std::begin(kFloors), std::end(kFloors), folder);
  if (found != std::end(kFloors)) return int(found - std::begin(kFloors));
  return folder == "startup" ? kStartup : kFeatures;
}

}  // namespace

TEST(Floors, NoIncludePointsUp) {
  const std::filesystem::path source = engine::SourceAssetsFolder() + "/../src";
  constexpr std::string_view kInclude = "#include \"";
  std::set<std::string> folders;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    const std::filesystem::path file = entry.path().lexically_relative(source);
    const std::string folder = file.begin()->string();
    if (!entry.is_regular_file() || folder == file) continue;  // beside the folders lies what joins them
    folders.insert(folder);
    for (const std::string& line : engine::Split(engine::ReadFile(entry.path()).value_or(""), '\n')) {
      if (!line.starts_with(kInclude)) continue;
      const std::string included = line.substr(kInclude.size());
      const size_t end = included.find('/');
      if (end == included.npos) continue;
      EXPECT_LE(FloorOf(included.substr(0, end)), FloorOf(folder)) << "src/" << file.string() << ": " << line;
    }
  }
  EXPECT_TRUE(folders.contains("engine") && folders.contains("startup"));
}
