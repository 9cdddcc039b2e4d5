#pragma once

#include <string>
#include <vector>

#include "catalogue/assets/bundles/published_bundle.h"
#include "kit/content/build.h"
#include "kit/content/drawing.h"

namespace kit {

// One bundle to be: the files behind its name.
struct BundleSource {
  std::string name;
  struct File {
    std::string inside, path;  // in the bundle, on the disk
  };
  std::vector<File> files;  // by name
  float scale = 1;          // pixels for each unit of a drawing
};

// What a list says of the folder in which it stands, a line each:
//
//   songlist/cover 2   a folder with all that is in it; drawings become pictures at that scale
//   themes/MOURAVEL    a file, without its extension
//   themes/*.xml       each such file of a folder
std::vector<BundleSource> FindBundles(const std::string& list);

// The names, hashes and dependencies of them all, as the game has them in its own list.
std::vector<ListedBundle> ListBundles(const DrawingKit& kit, const std::vector<BundleSource>& sources);
// Whatever decides what becomes of one, beside the code.
std::string KeyOf(const DrawingKit& kit, const BundleSource& bundle);

// Keeps a published tree in step with the folder of bundles that its bundles.txt lists. A tree has one mode.
struct PublishedBundles {
  struct Row {
    std::string name;
    size_t bytes;
    bool isNew;
  };
  std::vector<Row> rows;
  std::vector<std::string> faults;
};
PublishedBundles PublishBundles(const std::string& project, const std::string& source,
                                const std::string& tree,
                                BundleMode mode = BundleMode::UNC_ENCRYPT_RECOMPRESS);

}  // namespace kit
