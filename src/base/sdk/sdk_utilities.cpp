/*
 * Copies a folder tree by reading and writing each file in turn, and lays out a rectangle at the
 * moment its component is created.
 */
#include "base/sdk/sdk_utilities.h"

#include <filesystem>

#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/ui/layout.h"

namespace fs = std::filesystem;

void FileUtils::DirectoryCopy(const std::string& sourcePath, const std::string& targetPath,
                              bool forceOverride) {
  std::error_code error;
  // The slash at the end makes whole names compare: "/a/bc/" doesn't start with "/a/b/", but
  // "/a/b/c/" does. A copy into its own subfolder would keep finding the folders it has just made.
  const std::string source = fs::weakly_canonical(sourcePath, error).string() + "/";
  if ((fs::weakly_canonical(targetPath, error).string() + "/").starts_with(source)) {
    LogError("Can't copy " + sourcePath + " into itself");
    return;
  }
  if (fs::exists(targetPath, error) && !forceOverride) return;
  fs::create_directories(targetPath, error);
  for (const std::string& name : ListFolder(sourcePath)) {
    const std::string from = sourcePath + "/" + name, to = targetPath + "/" + name;
    if (fs::is_directory(from, error)) {
      DirectoryCopy(from, to, forceOverride);
      continue;
    }
    LogInfo("Copying " + from + " to " + to);
    const std::optional<std::string> bytes = ReadFile(from);
    // A file that fails is logged and the others still follow, so a copy may end up partial.
    if (!bytes || !WriteFile(to, *bytes)) LogError("Can't copy " + from);
  }
}

void ForceUpdateRectTransform::OnCreated() {
  if (object().Get<UiRect>()) ForceLayout(object());
}

DESCRIBE(ForceUpdateRectTransform) {}
