#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// How bundles of assets are published: each an archive of the files that the game loads, and one with their
// list.

// What is done to an archive: how it packs its files, then whether its beginning is masked, and whether the
// whole is packed once more.
enum class BundleMode : int32_t {
  UNC = 1,
  LZ4,
  LZMA,
  UNC_ENCRYPT = 9,
  LZ4_ENCRYPT,
  LZMA_ENCRYPT,
  UNC_RECOMPRESS = 17,
  LZ4_RECOMPRESS,
  LZMA_RECOMPRESS,
  UNC_ENCRYPT_RECOMPRESS = 25,
  LZ4_ENCRYPT_RECOMPRESS,
  LZMA_ENCRYPT_RECOMPRESS,
};
constexpr int MODE_ENCRYPT = 8, MODE_RECOMPRESS = 16;
constexpr bool Has(BundleMode mode, int bit) {
  return int(mode) & bit;
}

// The system that bundles are made for: their trees, their list and the game's own copy of it are named so.
struct R2_Unity {
  static constexpr const char* PlatformName = "Android";
};

constexpr size_t kLargestBundle = 209715199;  // bytes, unpacked

// Where a bundle lies below the address of all: "unc/Android/themes/default.z".
std::string PublishedPath(BundleMode mode, std::string_view name);
// Its archive from what lies there, still masked; none for damaged bytes.
std::optional<std::string> Unpublish(std::string bytes, BundleMode mode);
std::string Publish(std::string archive, std::string_view name, BundleMode mode);

// What the list says of an archive, and by which it is known on the device.
std::string BundleHash(std::string_view archive);
// 32 hexadecimal digits.
bool IsBundleHash(std::string_view text);

struct ListedBundle {
  std::string name, hash;
  std::vector<std::string> dependencies;  // all bundles whose assets it names, and theirs
  bool isOwn = false;                     // the game has the same, and all that it needs
};
using BundleList = std::unordered_map<std::string, ListedBundle>;  // by the name in lower case

std::string WriteBundleList(const std::vector<ListedBundle>& bundles);  // an archive
std::optional<BundleList> ReadBundleList(std::string_view archive);
