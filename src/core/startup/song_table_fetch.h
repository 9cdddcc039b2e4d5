#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/time/routine.h"

class ConfigSongData;

// A song table from the device, else from its address, which is then kept.
struct SongTableFetch {
  std::string url, version;
  // Where it came from: "local" or "online".
  std::function<void(std::shared_ptr<ConfigSongData> table, const std::string& source)> completed;
  std::function<void(const std::string& error, const std::string& source)> failed;
  std::string developerKey;       // the preference that tells the developer panel of its address
  bool checksCompression = true;  // the address may name a packed file
  bool usesLocalCache = true;
  bool triesUnpacked = false;  // when the packed one can't be had

  static engine::Routine CheckAndLoadConfigSongCoroutine(SongTableFetch fetch);
};
