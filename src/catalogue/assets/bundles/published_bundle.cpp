/*
 * Gives bundles the form in which they are published, and names the path where each lies. Publish
 * masks and then compresses, as the mode says; Unpublish takes off the compression alone. The list
 * of all bundles is a zip with one JSON file, which WriteBundleList makes and ReadBundleList turns
 * into a map by name, with the hashes checked for their form.
 */
#include "catalogue/assets/bundles/published_bundle.h"

#include "catalogue/assets/resources2.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"

namespace {

constexpr size_t kMasked = 1024;  // bytes at most
// The usual LZMA header has 5 bytes of properties and 8 for the length, 13 in all; the one used
// here has 5 + 4 = 9.
constexpr size_t kProperties = 5, kLength = 4, kLongLength = 8;
constexpr const char* kListName = "assetbundlemanifest";

}  // namespace

// ---- Masked and packed bytes

void Resources2::Crypt(std::string& bytes, std::string_view key) {
  // Masks no more bytes than the key has characters: a key of 11 characters changes the first 11
  // bytes and leaves the rest.
  const size_t count = std::min({bytes.size(), key.size(), kMasked});
  // XOR undoes itself, so a second call with the same key gives the bytes back. Both slashes count
  // as a hyphen, so "a/b" and "a\b" mask alike.
  for (size_t i = 0; i < count; ++i) bytes[i] ^= key[i] == '/' || key[i] == '\\' ? '-' : key[i];
}

// The usual form with four bytes for the length in place of eight.
std::string Resources2::Compress(std::string_view bytes) {
  std::string packed = Pack(bytes, Packing::Lzma);
  // The lowest byte comes first: a size of 300 is written as 44, 1, 0, 0, since 300 = 256 + 44.
  for (size_t i = 0; i < kLength; ++i) packed[kProperties + i] = char(bytes.size() >> (8 * i));
  // Drops the upper four bytes of the long length, which DeCompress puts back as zeros.
  packed.erase(kProperties + kLength, kLongLength - kLength);
  return packed;
}

std::optional<std::string> Resources2::DeCompress(std::string bytes) {
  if (bytes.size() < kProperties + kLength) return std::nullopt;
  uint32_t length = 0;
  // The cast to uint8_t matters where char is signed: a byte of 128 or more would otherwise become
  // negative and set all the higher bits.
  for (size_t i = 0; i < kLength; ++i) length |= uint32_t(uint8_t(bytes[kProperties + i])) << (8 * i);
  if (length > kLargestBundle) return std::nullopt;  // a negative one too
  bytes.insert(kProperties + kLength, kLongLength - kLength, '\0');
  std::optional<std::string> unpacked = Unpack(bytes, Packing::Lzma, length);
  // Data that unpacks to another length than the header says is refused, so a bundle that was cut
  // off doesn't pass.
  return unpacked && unpacked->size() == length ? std::move(unpacked) : std::nullopt;
}

// ---- Trees

std::string PublishedPath(BundleMode mode, std::string_view name) {
  constexpr const char* kFolders[] = {"unc", "lz4", "lzma"};
  // The low three bits are the packing, 1 to 3, which picks the folder: 2 gives "lz4". Other
  // values are logged and go to the folder "m".
  const int packing = int(mode) & 7;
  const bool isKnown = packing >= 1 && packing <= 3;
  if (!isKnown) LogWarning("Invalid mode : " + std::to_string(int(mode)));
  const char* const extension = Has(mode, MODE_RECOMPRESS) ? Has(mode, MODE_ENCRYPT) ? ".z" : ".r"
                                : Has(mode, MODE_ENCRYPT)  ? ".c"
                                                           : "";
  return std::string(isKnown ? kFolders[packing - 1] : "m") + "/" + R2_Unity::PlatformName + "/" +
         std::string(name) + extension;
}

std::optional<std::string> Unpublish(std::string bytes, BundleMode mode) {
  // Masked bytes stay masked here; to read them, Crypt needs the same name as in Publish.
  if (!Has(mode, MODE_RECOMPRESS)) return bytes;
  return Resources2::DeCompress(std::move(bytes));
}

std::string Publish(std::string archive, std::string_view name, BundleMode mode) {
  // Masked before it is compressed, so that the header with the length stays readable and
  // DeCompress needs no key.
  if (Has(mode, MODE_ENCRYPT)) Resources2::Crypt(archive, name);
  return Has(mode, MODE_RECOMPRESS) ? Resources2::Compress(archive) : archive;
}

std::string BundleHash(std::string_view archive) {
  // The first 32 hex digits, which is 16 of the 32 bytes of the SHA-256, and the length that
  // IsBundleHash asks for.
  return ToHex(Sha256(archive)).substr(0, 32);
}

bool IsBundleHash(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

// ---- The list of all bundles

std::string WriteBundleList(const std::vector<ListedBundle>& bundles) {
  Json list = Json::Array();
  for (const ListedBundle& bundle : bundles) {
    Json dependencies = Json::Array();
    for (const std::string& name : bundle.dependencies) dependencies.Add(name);
    list.Add(Json::Object({{"name", bundle.name}, {"hash", bundle.hash}, {"dependencies", dependencies}}));
  }
  return PackZip({{std::string(kListName) + ".json", list.Dump(1)}});
}

std::optional<BundleList> ReadBundleList(std::string_view archive) {
  const std::optional<std::vector<ZipEntry>> files = UnpackZip(archive, kLargestBundle);
  // Only the first file of the zip counts. Its name need only begin with the list's name, in any
  // letter case.
  if (!files || files->empty() || !ToLower(files->front().name).starts_with(kListName)) return std::nullopt;
  const Json::Parsed list = Json::Parse(files->front().bytes);
  if (!list || !list.value.IsArray()) return std::nullopt;
  BundleList bundles;
  for (const Json& row : list.value.items()) {
    ListedBundle bundle{row["name"].AsText(), ToLower(row["hash"].AsText()), {}};
    // A bad row is left out and the rest of the list still holds; only an unreadable zip or JSON,
    // or a wrong first file, gives no list at all.
    if (bundle.name.empty() || !IsBundleHash(bundle.hash)) continue;
    for (const Json& name : row["dependencies"].items()) {
      // A bundle that lists itself isn't its own dependency.
      if (!name.AsText().empty() && name.AsText() != bundle.name)
        bundle.dependencies.push_back(name.AsText());
    }
    // The key is in lower case while the name inside keeps its own. Of two rows whose names differ
    // only in case, the later one wins.
    bundles[ToLower(bundle.name)] = std::move(bundle);
  }
  return bundles;
}
