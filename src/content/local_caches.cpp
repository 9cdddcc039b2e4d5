/*
 * Keeps small pieces of state in the player's folder: a map of local names for song files, pages
 * of playlists, a table of song parameters, and an advertising id in the preferences. The map and
 * the table are read directly in their constructors, while file writes go through RunInBackground,
 * with the outcome passed to the completion callback in a shared flag. Changes to the map stay in
 * memory and raise shouldSave until SaveData writes them; a new table or playlist page is written
 * at once. Load and write failures end in a log line, never in an exception thrown here.
 */
#include "content/local_caches.h"

#include "base/files/kept_downloads.h"
#include "content/sdk_utils.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/time/scheduler.h"
#include "services/device.h"

namespace Music::QRD {
namespace {

// The constant exists for its initialiser, which reserves both cache names while this file's
// statics are set up. ReserveFileName therefore has to work before main, when statics of other
// source files may not be constructed yet.
const bool kCacheNamesReserved = [] {
  ReserveFileName(CacheSongService::CACHE_FILE_NAME);
  ReserveFileName(CacheSongParamConfigService::CACHE_FILE_NAME);
  return true;
}();

// "" for an id that is no name.
std::string PageName(const std::string& playlist) {
  // The suffix is added before the check, so the check covers the complete file name. Saving and
  // reading both come through here and so agree on the name.
  const std::string name = playlist + QRDConstant::CACHE_PLAYLIST_SUFFIX;
  return IsSafeFileName(name) ? name : "";
}

}  // namespace

// ---- The device

std::string DeviceService::GetAdvertisingID() const {
  return preferences().GetText(AdsIdKey);
}
bool DeviceService::SaveAdvertisingID(const std::string& id) const {
  // An empty id is refused, so it can't replace one that is already stored.
  if (id.empty()) return false;
  preferences().SetText(AdsIdKey, id);
  preferences().Save();
  return true;
}
std::string DeviceService::DeviceUniqueId() const {
  return device().uniqueId;
}

// ---- Files

void FileService::WriteAsync(std::string path, std::string text, bool isOverWrite, Written done) {
  // Both lambdas hold the same heap flag: the work sets it and the completion reads it, after this
  // function has long returned.
  const auto written = std::make_shared<bool>(false);
  RunInBackground(
      [path = std::move(path), text = std::move(text), isOverWrite, written]() mutable {
        if (!isOverWrite) {
          const std::string before = ReadFile(path).value_or("");
          // Sizes are bytes. With "abcdef" in the file and "XY" as the text, "XYcdef" is written;
          // a missing file counts as empty, so the text goes in alone.
          if (before.size() > text.size()) text += before.substr(text.size());
        }
        *written = WriteFile(path, text);
      },
      [written, done = std::move(done)] {
        if (done) done(*written);
      });
}

std::string FileService::ReadText(const std::string& path) {
  std::optional<std::string> text = ReadFile(path);
  // The caller gets "" for a missing file as well as for an empty one; only the warning tells them
  // apart.
  if (!text) QRDDebug::Warning("Should not read text with given filePath not exist");
  return text.value_or("");
}

void FileService::DeleteFile(const std::string& path) {
  if (!FileExists(path)) return QRDDebug::Warning(path + " does not exist");
  // The qualifier is needed: a plain DeleteFile would find this member first and call itself
  // without end.
  engine::DeleteFile(path);
}

// ---- Songs

CacheSongService::CacheSongService() : _savePath(Utils::ToSavablePath(CACHE_FILE_NAME)) {
  // A first run has no file yet, and leaving here spares it the warning from ReadText.
  if (!FileExists(_savePath)) return;
  if (!ReadJsonText(FileService::ReadText(_savePath), songs_))
    QRDDebug::Warning("Load SongIdLocalPathMap got problem");
}

void CacheSongService::UpdateSongIdSlotIdLocalName(const std::string& songId, const std::string& slotId,
                                                   const std::string& localName,
                                                   const std::string& contentId) {
  // One file may be listed twice: slot "1" and content "c9" both lead to the same local name. An
  // existing entry under either key is replaced. Nothing reaches the disk until SaveData.
  Names& names = songs_[songId];
  names.Set(slotId, localName);
  if (!contentId.empty()) names.Set(contentId, localName);
  shouldSave = true;
}

std::string CacheSongService::GetLocalFileNameBySongIdAndSlotId(const std::string& songId,
                                                                const std::string& slotId,
                                                                const std::string& contentId) const {
  // A content id takes precedence, and when it isn't listed the slot is not tried instead.
  const std::string& key = contentId.empty() ? slotId : contentId;
  const Names* const names = songs_.Find(songId);
  const std::string* const name = names ? names->Find(key) : nullptr;
  // The name may come from the file read at the start, so it is checked again before use; one that
  // fails counts as not there.
  if (name && (KeptDownloads::IsName(*name) || IsSafeFileName(*name))) return *name;
  QRDDebug::Warning("Get local songId music files encountered an error : there is no " + key + " of " +
                    songId);
  return "";
}

std::string CacheSongService::ChooseLocalFileName(const std::string& url) {
  // Without a '/' rfind gives npos, and npos + 1 wraps to 0, so the whole text is taken. "a/b.ogg"
  // leaves "b.ogg" and "a/" leaves "". This part only decides whether there is a file; the name is
  // made from the whole url.
  const std::string last = url.substr(url.rfind('/') + 1);
  return last.empty() || last == ".." ? "" : KeptDownloads::NameOf(url);
}

void CacheSongService::SaveData() {
  // The flag is cleared before the write starts, so a change made meanwhile raises it again and
  // the next SaveData picks it up.
  if (std::exchange(shouldSave, false)) SaveFile();
}

void CacheSongService::SaveFile() {
  // The write can outlast the service, hence the tested reference in the callback. The JSON text
  // is made before the work is handed over, so the background never touches songs_. A failed write
  // raises shouldSave again, and the next SaveData retries.
  const Ref<CacheSongService> self = *this;
  FileService::WriteAsync(_savePath, WriteJson(songs_).Dump(), true, [self](bool isWritten) {
    if (isWritten) return QRDDebug::Log("Save SongIdLocalPathMap successfully");
    QRDDebug::Warning("Save file SongIdLocalPathMap got problem : it can't be written");
    if (self) self->shouldSave = true;
  });
}

// Only the file goes; songs_ and shouldSave stay as they are.
void CacheSongService::ClearMappingCache() const {
  FileService::DeleteFile(_savePath);
}

// ---- Playlists

bool CachePlaylistService::SavePurePlaylist(const std::string& playlist, SearchSongResponse page) {
  // True says only that the write was started. Its result is known later and goes to the log.
  const std::string name = PageName(playlist);
  if (name.empty()) return QRDDebug::Error("Cache playlist " + playlist + " failed"), false;
  const auto isWritten = std::make_shared<bool>(false);
  RunInBackground([path = Utils::ToSavablePath(name), page = std::move(page),
                   isWritten] { *isWritten = WriteFile(path, WriteJson(page).Dump()); },
                  [playlist, isWritten] {
                    if (*isWritten) return QRDDebug::Log("Cache playlist " + playlist + " successful");
                    QRDDebug::Error("Cache playlist " + playlist + " failed");
                  });
  return true;
}

std::function<std::shared_ptr<SearchSongResponse>()> CachePlaylistService::Reader(
    const std::string& playlist) {
  // Both paths are worked out now and captured by value, so the returned function depends on no
  // object here. An unusable name still gives a callable function, one that answers nullptr.
  const std::string name = PageName(playlist);
  if (name.empty()) return [] { return nullptr; };
  return [kept = Utils::ToSavablePath(name), shipped = Utils::GetEmbeddedPlaylistPath(name)] {
    // The shipped page is chosen only when no kept file exists. A kept file that can't be parsed
    // gives nullptr without a look at the shipped one.
    const Json::Parsed json = Json::Parse(ReadFile(FileExists(kept) ? kept : shipped).value_or(""));
    auto page = std::make_shared<SearchSongResponse>();
    return json && ReadJson(json.value, *page) ? page : nullptr;
  };
}

// ---- Song parameters

CacheSongParamConfigService::CacheSongParamConfigService() {
  const std::string path = Utils::ToSavablePath(CACHE_FILE_NAME);
  if (!FileExists(path)) return;
  const Json::Parsed json = Json::Parse(FileService::ReadText(path));
  // Reading into a local table keeps _songParamConfig empty when the JSON doesn't fit, instead of
  // half filled.
  SongParamConfig table;
  if (json && ReadJson(json.value, table)) _songParamConfig = std::move(table);
  else QRDDebug::Warning("Load song parameters got problem " + json.error);
}

void CacheSongParamConfigService::SetSongParamConfig(SongParamConfig table) {
  // The new table counts at once, whatever becomes of the write.
  _songParamConfig = std::move(table);
  FileService::WriteAsync(Utils::ToSavablePath(CACHE_FILE_NAME), WriteJson(*_songParamConfig).Dump(), true,
                          [](bool isWritten) {
                            if (isWritten) return QRDDebug::Log("Save song parameters successfully");
                            QRDDebug::Warning("Save song parameters got problem");
                          });
}

}  // namespace Music::QRD
