#pragma once

#include "catalogue/assets/r2_asset.h"

// Serves one request: asks the places where the asset may be, one after another, until one has it. What came
// from the web is kept as a local copy where the request's location says so. Only the last place's failure
// counts.
class R2_AssetUpdater {
 public:
  explicit R2_AssetUpdater(std::shared_ptr<R2_Asset> asset) : asset(std::move(asset)) {}

  const std::shared_ptr<R2_Asset> asset;
  bool ended = false;  // it may go on after the request is done, to fetch a newer copy

  Routine StartLoad(std::shared_ptr<R2_AssetUpdater> self);
  // Whether what the request asks for first isn't on the device.
  bool NeedsWeb() const;

 private:
  // What one place answered: data, or why there is none.
  struct Answer {
    std::shared_ptr<const R2_Data> data;
    std::string error;
  };
  Routine Ask(R2_AssetLocation place, std::shared_ptr<Answer> answer, bool tells);
  Routine LoadLocal(std::shared_ptr<Answer> answer);
  Routine LoadUrl(std::string url, bool keeps, bool tells, std::shared_ptr<Answer> answer);
  Routine LoadEmbed(std::string path, std::shared_ptr<Answer> answer);
  Routine LoadAssetBundle(std::shared_ptr<Answer> answer);

  std::string FullUrl(std::string R2_CustomURL::*base) const;
  std::string LocalPath() const;
  std::string OlderFile(const std::string& url) const;
};
