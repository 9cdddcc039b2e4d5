#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Nothing is unpacked beyond this size unless the caller names another.
inline constexpr size_t kUnpackLimit = size_t(64) << 20;

enum class Packing {
  Deflate,  // bare
  Zlib,
  Gzip,
  Lzma,  // the old .lzma form: five bytes of properties, eight of length
};

std::string Pack(std::string_view bytes, Packing packing);
// None for damaged or unfinished bytes, and for what would exceed the limit.
std::optional<std::string> Unpack(std::string_view bytes, Packing packing, size_t limit = kUnpackLimit);

struct ZipEntry {
  std::string name, bytes;
};
// The first `count` files of a zip archive in its order; folders are left out. The limit holds for all of
// them together. None too where the password is wrong.
std::optional<std::vector<ZipEntry>> UnpackZip(std::string_view bytes, size_t limit = kUnpackLimit,
                                               const std::string& password = {}, size_t count = SIZE_MAX);
// An archive of these, in their order and without a date: the same files give the same bytes. `level` is 0
// for stored, 1 for fast to 9 for small.
std::string PackZip(const std::vector<ZipEntry>& files, int level = 0);
// Writes an archive of files on the disk, by the names that they get in it. With a password they are
// enciphered.
struct ZipFile {
  std::string name, path;
};
bool WriteZip(const std::string& archive, const std::vector<ZipFile>& files,
              const std::string& password = {});

}  // namespace engine
