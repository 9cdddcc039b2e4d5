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

// Lists beside those that the start loads.
struct SpareSongLists {
  // The promoted songs: from the address that their feature has, else those that ship with the game.
  static engine::Routine LoadPromoteSongList();
  // The songs that ship with the game become the main and the tutorial table. `then` runs when they have.
  static engine::Routine LoadSonglistSafeMode(std::function<void()> then);
};
