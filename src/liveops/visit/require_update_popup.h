#pragma once

#include <string>
#include <vector>

#include "base/bus/message_bus.h"
#include "base/bus/singletons.h"

// Which versions are too old, and which are to be replaced when the player likes.
struct RequireUpdateConfig {
  std::string forceVersion, optionalVersion;
  std::vector<std::string> forceSpecificVersions;
  int maxShow = 0, showPerSession = 0, showPerDay = 0;  // of the offer; maxShow for each new version
};

// Tells whether the player must update the game or may. Without a page to get it from nobody is asked.
class RequireUpdatePopupHandler : public MonoSingleton<RequireUpdatePopupHandler> {
 public:
  bool IsForceUpdate() const;
  bool IsOptionalUpdate() const;
  void DemandUpdate();  // there is no way past it
  void OfferUpdate();
  void StoreCheckedOptionalUpdateVersion();

  // 1: the first is older.
  static int CompareVersions(const std::string& version1, const std::string& version2);
  // 0 for less than three parts.
  static int64_t ParseVersionToLong(const std::string& version);
  static bool IsNewDay(engine::UtcTime last);
  static int GetOptionalUpdateShowCount();
  static int GetOptionalUpdateShowPerDayCount();

  // "optional_update_shown" and its like, with the version that it is about.
  static void Log(const std::string& event, const std::string& updateVersion);

  int showPerSessionCount = 0;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnConfigFetched(Message&) { CacheConfig(); }
  static void CacheConfig();
  static bool HasPage();
};
