/*
 * Downloads files and keeps some of them on the device, with a database of which address lies
 * where and in what version. The public calls go through Begin, which starts the Download routine;
 * that one reports progress, failure or the result. DownloadAndCacheAsset first looks in the
 * database and otherwise wraps the caller's callback, so that the file is saved and recorded
 * before the caller hears of it.
 */
#include "catalogue/files/asset_downloader.h"

#include "base/files/file_utilities.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/time/clock.h"
#include "engine/time/date.h"

using quillet::WebRequest::WWWType;
using DownloadedAssetItem = AssetDownloader::DownloadedAssetItem;
using DownloadedAssetDatabase = AssetDownloader::DownloadedAssetDatabase;

DESCRIBE(DownloadedAssetItem) {
  field("url", &DownloadedAssetItem::url);
  field("localPath", &DownloadedAssetItem::localPath);
  field("version", &DownloadedAssetItem::version);
  field("dateCreated", &DownloadedAssetItem::dateCreated);
}
DESCRIBE(DownloadedAssetDatabase) {
  field("assets", &DownloadedAssetDatabase::assets);
}

namespace {

constexpr const char* DB_FILE = "4823754324275785482736";
[[maybe_unused]] const bool reserved = (ReserveFileName(DB_FILE), true);

std::string Password() {
  return Setting("assetDatabaseKey");
}

// This is FNV-1a with 32 bits, where overflow is meant to wrap. The result is written as a signed
// number, so names may hold a minus: an empty text gives "-2128831035". Known files are found by
// their stored path and not by hashing again.
std::string Hash(std::string_view text) {
  uint32_t hash = 2166136261u;
  for (const unsigned char c : text) hash = (hash ^ c) * 16777619u;
  return std::to_string(int32_t(hash));
}

}  // namespace

// Read from the device at the first use. Where that gives nothing, an empty database takes its
// place, so callers needn't check for none.
DownloadedAssetDatabase& AssetDownloader::Database() {
  if (!db_) db_ = FileUtilities::DeserializeObjectFromFile<DownloadedAssetDatabase>(DB_FILE, Password());
  if (!db_) db_ = std::make_unique<DownloadedAssetDatabase>();
  return *db_;
}

void AssetDownloader::DownloadAndCacheAsset(const std::string& url, int version, Progress progress, Fail fail,
                                            Finished finished, float timeout) {
  auto& assets = Database().assets;
  if (const auto known = assets.find(url); known != assets.end()) {
    const DownloadedAssetItem& item = known->second;
    // Another version, older or newer, counts as outdated, and so does an entry whose file is
    // gone. Both are removed and downloaded again.
    if (item.version == version && FileUtilities::IsFileExist(item.localPath, true))
      return Begin("file://" + item.localPath, WWWType::Bytes, progress, fail, finished, timeout);
    RemoveAsset(url);
  }
  // Runs only after a download without error, because Download calls `finished` in no other case.
  const auto keep = [=, this](WWW www) {
    const std::string name = Hash(url) + Hash(ExtractFileNameFromURL(url));
    const std::string path = FileUtilities::SaveFile(www.bytes(), name).value_or("");
    Database().assets[url] = {url, path, version,
                              ToText(WrittenDate{Time().UtcNow().ticks, WrittenDate::Zone::Utc})};
    FileUtilities::SerializeObjectToFile(&Database(), DB_FILE, Password());
    finished(www);
  };
  // `keep` calls `finished` unchecked, so without one an empty callback is passed and nothing is
  // saved.
  Begin(url, WWWType::Bytes, progress, fail, finished ? Finished(keep) : Finished(), timeout);
}

void AssetDownloader::DownloadAssetWebRequest(const std::string& url, Progress progress, Fail fail,
                                              std::function<void(engine::HttpRequest&)> finished,
                                              float timeout) {
  const auto pass = [=](const WWW& www) {
    if (finished) finished(*www.webRequest());
  };
  Begin(url, WWWType::Normal, progress, fail, pass, timeout);
}

// The file goes first, since its path is in the entry. The stored database isn't rewritten here
// but with the next asset kept; if an old entry is read until then, the check for its file catches
// it.
void AssetDownloader::RemoveAsset(const std::string& url) {
  const auto known = Database().assets.find(url);
  if (known == Database().assets.end()) return;
  FileUtilities::DeleteFile(known->second.localPath, true);
  Database().assets.erase(known);
}

void AssetDownloader::Begin(const std::string& url, WWWType type, Progress progress, Fail fail,
                            Finished finished, float timeout) {
  StartRoutine(Download(WWW(url, type), std::move(progress), std::move(fail), std::move(finished), timeout));
}

// The parameters are taken by value because the routine outlives the call that started it.
Routine AssetDownloader::Download(WWW www, Progress progress, Fail fail, Finished finished, float timeout) {
  double lastMove = Time().GameTime();
  std::pair<float, uint64_t> last;
  while (!www.isDone()) {
    const std::pair now(www.progress(), www.bytesDownloaded());
    if (progress) progress(now.first);
    if (now != last) {
      // The time limit counts from the last movement and not from the start: with a timeout of 10,
      // bytes that arrive at second 8 allow waiting until 18.
      last = now;
      lastMove = Time().GameTime();
    } else if (HasCome(lastMove + timeout, Time().GameTime())) {
      if (fail) fail("Request timed out");
      www.Dispose();
      co_return;
    }
    co_await NextFrame();
  }
  if (!www.error().empty()) {
    if (fail) fail(www.error());
  } else if (finished) {
    finished(www);
  }
}
