#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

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

// The files of a zip archive by their names; folders are left out. The limit holds for all of them together.
std::optional<std::map<std::string, std::string>> UnpackZip(std::string_view bytes, size_t limit = kUnpackLimit);

}  // namespace engine
