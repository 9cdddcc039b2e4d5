/*
 * Keeps lists of party addresses and of assets already on the device, and hands party files to
 * KeptDownloads. The constructor reads both lists, and each is written back whole when it changes.
 * UrlToFilename serves only to find party files under their older names.
 */
#include "liveops/party/party_cache.h"

#include <algorithm>

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "engine/net/http.h"
#include "liveops/party/party_constants.h"

using namespace LiveOp::PartySystem;

namespace {

std::vector<std::string> LoadList(const char* file) {
  // A missing file is parsed as an empty text, and entries that aren't text are skipped.
  const Json::Parsed kept = Json::Parse(FileUtilities::LoadFile(file).value_or(""));
  std::vector<std::string> list;
  for (const Json& item : kept.value.items()) {
    if (item.IsText()) list.push_back(item.AsText());
  }
  return list;
}

// In which earlier versions kept a party.
std::string OlderPartyFile(const std::string& url) {
  const std::string name = PartyCache::UrlToFilename(url);
  return name.empty() ? "" : std::string(PartyConstants::PartyDataDirectory) + "/" + name;
}

}  // namespace

PartyCache::PartyCache() : cachedPartyUrls_(LoadList(PartyConstants::PartyCachePath)) {
  for (std::string& url : LoadList(PartyConstants::CachedAssetListPath)) cachedAssets_.insert(std::move(url));
}

void PartyCache::SaveCachedPartyUrls(const std::vector<std::string>& urls) {
  // Order counts in this comparison: the same addresses in another order are saved again.
  if (urls == cachedPartyUrls_) return;
  cachedPartyUrls_ = urls;
  FileUtilities::SaveFile(WriteJson(urls).Dump(), PartyConstants::PartyCachePath);
}

// The query is cut off before unescaping, so an escaped question mark stays in the name. A path
// ending in /a/My%20Party.json?v=2 reaches OutsideName as My_Party.json. No scheme, no path or a
// refused name gives "".
std::string PartyCache::UrlToFilename(const std::string& url) {
  const size_t host = url.find("://");
  if (host == url.npos) return "";
  std::string path = url.substr(0, url.find_first_of("?#"));
  const size_t begin = path.find('/', host + 3);
  if (begin == path.npos) return "";
  path = UnescapeUrl(path.substr(begin));
  std::string name = path.substr(path.rfind('/') + 1);
  std::replace(name.begin(), name.end(), ' ', '_');
  return FileUtilities::OutsideName(name).value_or("");
}

void PartyCache::SavePartyFile(const std::string& url, const std::string& json) const {
  KeptDownloads::Keep(url, json);
}
std::optional<std::string> PartyCache::LoadPartyFile(const std::string& url) const {
  return KeptDownloads::Find(url, OlderPartyFile(url));
}

void PartyCache::AddCachedAssetUrl(const std::string& url) {
  // An address already in the set costs no write.
  if (cachedAssets_.insert(url).second)
    FileUtilities::SaveFile(WriteJson(std::vector(cachedAssets_.begin(), cachedAssets_.end())).Dump(),
                            PartyConstants::CachedAssetListPath);
}
