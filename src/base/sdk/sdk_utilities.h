#pragma once

#include "game.h"

struct FileUtils {
  // Copies a folder with all below it. Into one that exists it copies only when forced, and then overwrites.
  static void DirectoryCopy(const std::string& sourcePath, const std::string& targetPath, bool forceOverride);
};

// Says who keeps something busy.
struct BusyObject {
  std::string Name = "Unnamed";
  const std::string& ToString() const { return Name; }
};

// Lays out its rectangle as soon as it is there, not only at the end of the frame.
class ForceUpdateRectTransform : public Component {
 public:
  void OnCreated() override;
};
