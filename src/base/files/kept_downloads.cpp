/*
 * Keeps downloaded bytes in the player's folder under a name computed from their address. Keep,
 * Find and Drop each compute it anew through NameOf, so no index of downloads has to be stored.
 */
#include "base/files/kept_downloads.h"

#include "base/files/file_utilities.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

using namespace engine;

namespace {
constexpr std::string_view kFolder = "downloads/";
}

std::string KeptDownloads::NameOf(std::string_view url) {
  // 32 hexadecimal digits are the first 16 of the hash's 32 bytes. Changing this length orphans
  // the files already kept.
  return std::string(kFolder) + ToHex(Sha256(url)).substr(0, 32);
}

bool KeptDownloads::IsName(std::string_view path) {
  return path.starts_with(kFolder) && IsSafeFileName(path.substr(kFolder.size()));
}

std::optional<std::string> KeptDownloads::Find(std::string_view url, std::string_view before) {
  auto kept = FileUtilities::LoadFile(NameOf(url));
  return kept || before.empty() ? kept : FileUtilities::LoadFile(before);
}

bool KeptDownloads::Keep(std::string_view url, std::string_view bytes) {
  return !url.empty() && FileUtilities::SaveFile(bytes, NameOf(url)).has_value();
}

void KeptDownloads::Drop(std::string_view url) {
  FileUtilities::DeleteFile(NameOf(url));
}

bool KeptDownloads::IsPage(std::string_view bytes) {
  if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
  const std::string begin =
      ToLower(Trim(bytes.substr(0, 500)));  // there may be a declaration or a comment first
  const auto has = [&begin](const char* mark) { return begin.find(mark) != begin.npos; };
  // The leading '<' is required, so that JSON which merely quotes "<html" doesn't count as a page.
  return begin.starts_with('<') && (has("<!doctype html") || has("<html"));
}
