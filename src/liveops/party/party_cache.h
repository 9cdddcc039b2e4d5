#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace LiveOp::PartySystem {

// What is known of parties from earlier runs: their addresses, their files, and the pictures and sounds that
// are on the device. A party's file is kept by its address: a change comes under a new one.
class PartyCache {
 public:
  PartyCache();

  const std::vector<std::string>& GetCachedPartyUrls() const { return cachedPartyUrls_; }
  void SaveCachedPartyUrls(const std::vector<std::string>& urls);

  void SavePartyFile(const std::string& url, const std::string& json) const;
  std::optional<std::string> LoadPartyFile(const std::string& url) const;
  // Its name in earlier versions; an address that ends in none fit for a file has none.
  static std::string UrlToFilename(const std::string& url);

  const std::set<std::string>& CachedAssets() const { return cachedAssets_; }
  void AddCachedAssetUrl(const std::string& url);

 private:
  std::vector<std::string> cachedPartyUrls_;
  std::set<std::string> cachedAssets_;
};

}  // namespace LiveOp::PartySystem
