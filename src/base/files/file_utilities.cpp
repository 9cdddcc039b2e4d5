/*
 * Reads, writes and deletes files, makes file names out of addresses, and encodes stored text.
 * File operations first get a full path from FullPath, where "" means there is none, and stop
 * there before touching the disk. EncodeData and DecodeData use the key from GameConst, while
 * Encipher and PlainText take a caller's password and serve the JSON templates of the header.
 * Failure shows as false, an empty optional or the text unchanged, depending on the method.
 */
#include "base/files/file_utilities.h"

#include "base/files/encryption.h"
#include "base/game_const.h"
#include "base/util/path_utilities.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/files/resources.h"

using namespace engine;

namespace {

// Names that no file from outside may take.
const bool reserved = [] {
  for (const char* name : {"ProfileService",
                           "ProfileService.*",
                           "ZQ_DB*",
                           "QuestService",
                           "ActionService",
                           "localSongPack",
                           "localSongPlayerData",
                           "LocalRankCache",
                           "chartdata_sale",
                           "34658328956",
                           "54320958",
                           "localization",
                           "ebq@bjcdys-jca-euiug",
                           "cache_search_song",
                           "cache_discovery_song",
                           "cache_filtered_song",
                           "analytics",
                           "settings.json",
                           "reminders.json",
                           "partyList",
                           "partyPreloadAssetList",
                           "partyalbum",
                           "Party",
                           "profiles",
                           "storage",
                           "queries",
                           "downloads",
                           "cache",
                           "VRAX_DATA_LOCAL",
                           "loading_time_logs.txt"}) {
    ReserveFileName(name);
  }
  return true;
}();

// Only relative paths go through the check in GetWritablePath. Empty is caught here for both
// kinds, because GetWritablePath would take it for the folder itself.
std::string FullPath(std::string_view path, bool isAbsolutePath) {
  if (path.empty()) return "";
  return isAbsolutePath ? std::string(path) : FileUtilities::GetWritablePath(path);
}

// Whether the path climbs above the folder in which it begins.
bool Leaves(std::string_view relative) {
  // Counts the folders below the start: "a/../b" goes 1, 0, 1 and stays inside, "a/../../b" goes
  // 1, 0, -1 and is out. It answers at the first -1, since in "../a" the later part would bring
  // the count back to 0.
  int depth = 0;
  for (const std::string& part : Split(relative, '/')) {
    if (part == "..") {
      if (--depth < 0) return true;
    } else if (!part.empty() && part != ".") {
      ++depth;
    }
  }
  return false;
}

}  // namespace

std::string FileUtilities::GetWritablePath(std::string_view relative) {
  if (Leaves(relative)) {
    LogError("refused a path outside of the game's folder: " + std::string(relative));
    return "";
  }
  if (relative.empty()) return PersistentFolder();
  return PersistentFolder() + "/" + std::string(relative);
}

std::string FileUtilities::GetWritablePathFromUrl(std::string_view url) {
  return GetWritablePath(PathUtilities::GetFileNameInUrl(url, ""));
}

bool FileUtilities::IsFileExist(std::string_view path, bool isAbsolutePath) {
  const std::string full = FullPath(path, isAbsolutePath);
  return !full.empty() && FileExists(full);
}

std::optional<std::string> FileUtilities::LoadFile(std::string_view path, bool isAbsolutePath) {
  const std::string full = FullPath(path, isAbsolutePath);
  // A file that isn't there is an ordinary answer and stays silent; only one that exists and can't
  // be read is logged.
  if (full.empty() || !FileExists(full)) return std::nullopt;
  auto bytes = ReadFile(full);
  if (!bytes) LogWarning("can't read " + full);
  return bytes;
}

bool FileUtilities::DeleteFile(std::string_view path, bool isAbsolutePath) {
  const std::string full = FullPath(path, isAbsolutePath);
  // False also when there was nothing to delete. Without `engine::` the name would mean this
  // method itself.
  return !full.empty() && FileExists(full) && engine::DeleteFile(full);
}

std::optional<std::string> FileUtilities::SaveFile(std::string_view bytes, std::string_view path,
                                                   bool isAbsolutePath, bool /*isSaveResource*/) {
  const std::string full = FullPath(path, isAbsolutePath);
  if (full.empty()) return std::nullopt;
  if (WriteFile(full, bytes)) return full;
  // Where CanSave() is false the failure goes unlogged, but the caller still gets none.
  if (CanSave()) LogError("Loi khi save file: can't be written, filePath: " + full);
  return std::nullopt;
}

void FileUtilities::SaveFileFromResources(std::string_view name) {
  if (const auto text = LoadTextResource(name)) SaveFile(*text, name);
}

std::string FileUtilities::EncodeData(std::string_view text) {
  const std::string key = GameConst::SecretKey();
  // With the switch off or no key the text is stored plain, which DecodeData hands back as it is.
  return GameConst::IsEncypt && !key.empty() ? Encryption::Encrypt(text, key) : std::string(text);
}

std::string FileUtilities::DecodeData(std::string_view text) {
  std::string key = GameConst::SecretKey();
  // Nothing marks a text as enciphered, so its form has to tell. Base64 comes in groups of 4
  // characters and AES in blocks of 16 bytes: 24 characters ending in "==" hold 16 bytes and go
  // on, 8 characters hold at most 6 and are returned as plain text.
  if (!GameConst::IsEncypt || key.empty() || text.size() % 4) return std::string(text);
  const auto cipher = FromBase64(text);
  if (!cipher || cipher->empty() || cipher->size() % 16) return std::string(text);
  // Has to cut or zero-fill the key just as Encryption does, or what EncodeData wrote won't read.
  // Encryption::Decrypt itself would log an error for each plain text.
  key.resize(16);
  auto plain = DecryptAes(*cipher, key, key);
  // Plain text can pass the tests of form by chance, so the result counts only if it deciphers and
  // is valid UTF-8.
  return plain && IsValidUtf8(*plain) ? std::move(*plain) : std::string(text);
}

std::string FileUtilities::WebName(std::string_view url) {
  // 32 hex digits are the first 16 bytes of the hash.
  if (url.find('?') != url.npos) return ToHex(Sha256(url)).substr(0, 32);
  // Without a separator find_last_of gives npos, and npos + 1 wraps to 0, so the whole text is the
  // name. "a/b/song.mid" gives "song.mid".
  return std::string(url.substr(url.find_last_of("\\/,") + 1));
}

std::optional<std::string> FileUtilities::OutsideName(std::string_view name) {
  // A name is taken whole or refused, never altered to fit.
  return IsSafeFileName(name) ? std::optional(std::string(name)) : std::nullopt;
}

std::string FileUtilities::TypeName(const std::type_info& type) {
  const TypeInfo* info = TypeInfo::Find(type);
  // A type unknown to TypeInfo gets the name the compiler gives it, which may be hard to read in
  // the log.
  return info ? info->name() : type.name();
}

std::string FileUtilities::Encipher(std::string_view text, std::string_view password) {
  return password.empty() ? std::string(text) : Encryption::Encrypt(text, password);
}

std::optional<std::string> FileUtilities::LoadTextResource(std::string_view name) {
  const Ref<TextAsset> resource = LoadResource<TextAsset>(name);
  return resource ? std::optional(resource->text) : std::nullopt;
}

std::optional<std::string> FileUtilities::PlainText(const std::optional<std::string>& stored,
                                                    std::string_view name, std::string_view password) {
  if (!stored) {
    LogInfo(std::string(name) + " not exist, returning null");
    return std::nullopt;
  }
  std::string text = password.empty() ? *stored : Encryption::Decrypt(*stored, password);
  // Decrypt reports failure by returning its input, so with a password an unchanged text means it
  // failed. Without one the two are equal by nature, and only an empty text is turned down.
  if (text.empty() || (!password.empty() && text == *stored)) {
    LogWarning("Can't decrypt file " + std::string(name));
    return std::nullopt;
  }
  return text;
}
