/*
 * Keeps the folders of src/ in layers by reading the include lines of the source files. FloorOf
 * gives a folder its place in the order, and WrongIncludes uses it to collect the lines of one
 * file that point to a higher folder or to an unknown one. The test first tries the rule on small
 * texts and then walks through the whole tree.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <optional>
#include <set>

#include "engine/data/text.h"
#include "engine/files/files.h"

namespace {

// From the lowest: each folder of src/ includes itself and what stands before it.
constexpr std::string_view kFloors[] = {
    "engine",       "services",   "base",      "config",   "playerdata", "analytics", "content",
    "catalogue",    "ui",         "charts",    "audio",    "navigation", "session",   "actions",
    "bridge",       "ads",        "playlists", "cards",    "rewards",    "rankings",  "gameplay",
    "presentation", "onboarding", "discovery", "missions", "home",       "results",   "shop",
    "imports",      "online",     "liveops",   "legacy",   "devtools",   "startup"};

// Or none.
std::optional<size_t> FloorOf(std::string_view folder) {
  const auto found = std::find(std::begin(kFloors), std::end(kFloors), folder);
  if (found == std::end(kFloors)) return std::nullopt;
  return size_t(found - std::begin(kFloors));
}

// What is wrong with a file's include lines, or "".
std::string WrongIncludes(const std::string& folder, const std::string& text) {
  constexpr std::string_view kInclude = "#include \"";
  const std::optional<size_t> floor = FloorOf(folder);
  // A folder missing from the order fails even with an empty file, so a new one has to be given
  // its place.
  if (!floor) return "src/" + folder + "/ has no place in the order";
  std::string wrong;
  for (const std::string& line : engine::Split(text, '\n')) {
    if (!line.starts_with(kInclude)) continue;
    const std::string included = line.substr(kInclude.size());
    const size_t end = included.find('/');
    // A name without a folder has no floor to compare.
    if (end == included.npos) continue;
    const std::optional<size_t> other = FloorOf(included.substr(0, end));
    // The same floor is allowed. "ads" stands at 15 and "gameplay" at 20, so gameplay may include
    // ads, but not the other way round.
    if (!other || *other > *floor) wrong += line + "\n";
  }
  return wrong;
}

}  // namespace

TEST(Floors, NoIncludePointsUp) {
  EXPECT_EQ(WrongIncludes("gameplay", "#include \"ads/ad_helper.h\"\n"), "");
  EXPECT_NE(WrongIncludes("ads", "#include \"ads/ad_helper.h\"\n#include \"gameplay/play_test.h\"\n"), "");
  EXPECT_NE(WrongIncludes("somewhere", ""), "");

  const std::filesystem::path source = engine::SourceAssetsFolder() + "/../src";
  std::set<std::string> folders;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    const std::filesystem::path file = entry.path().lexically_relative(source);
    const std::string folder = file.begin()->string();
    if (!entry.is_regular_file() || folder == file) continue;  // beside the folders lies what joins them
    folders.insert(folder);
    EXPECT_EQ(WrongIncludes(folder, engine::ReadFile(entry.path()).value_or("")), "")
        << "src/" << file.string();
  }
  // A walk that found no files would pass without a single comparison.
  EXPECT_TRUE(folders.contains("engine") && folders.contains("startup"));
}
