#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/compress.h"

// Zip archives: lists come packed, a file in each. No more is unpacked than the limit, and nothing is written
// outside of the folder that was named.
struct zipit {
  // The first file of an archive; none when it is damaged.
  static std::optional<std::string> UnZip(std::string_view archive, size_t limit = engine::kUnpackLimit);
  // The first file of an archive on the disk, into that folder of the player's.
  static bool UnZip(const std::string& archive, const std::string& folder,
                    size_t limit = engine::kUnpackLimit);
  // All files with their folders. False with an error in the log; what was written by then stays.
  static bool ExtractZipFileAndSave(std::string_view archive, const std::string& password,
                                    const std::string& outFolder, size_t limit = engine::kUnpackLimit);

  static bool Zip(const std::string& file, const std::string& archive);
  // A folder with all that is in it.
  static bool CreateSample(const std::string& archive, const std::string& password,
                           const std::string& folder);
};
