// bundles SOURCE TREE [--mode N]: packs the bundles that SOURCE/bundles.txt lists into a tree for a web
// server. The game finds them by the setting assetBundleUrl. How it is packed: 25 unless N says otherwise.

#include <cstdio>
#include <filesystem>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/bundles/bundles.h"

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  int mode = int(BundleMode::UNC_ENCRYPT_RECOMPRESS);
  if (words.size() == 4 && words[2] == "--mode") {
    mode = int(engine::ParseInt(words[3]).value_or(0));
    words.resize(2);
  }
  const int packing = mode & 7;
  if (words.size() != 2 || mode < 1 || mode > 27 || packing < 1 || packing > 3) {
    std::fputs("bundles SOURCE TREE [--mode N]\n", stderr);
    return 2;
  }
  for (std::string& folder : words) folder = std::filesystem::absolute(folder).lexically_normal();
  if (words[1].ends_with('/')) words[1].pop_back();
  const kit::PublishedBundles published =
      kit::PublishBundles(engine::SourceAssetsFolder() + "/..", words[0], words[1], BundleMode(mode));
  for (const auto& [name, bytes, isNew] : published.rows)
    std::printf("%s %9zu  %s\n", isNew ? "packed" : "kept  ", bytes, name.c_str());
  for (const std::string& fault : published.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  return published.faults.empty() ? 0 : 1;
}
