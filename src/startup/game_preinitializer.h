#pragma once

#include "base/bus/singletons.h"

// Prepares what the start expects to find, while the logo is seen; then it goes. Each preparation leaves a
// preference that says it was done.
class GamePreinitializer : public MonoSingleton<GamePreinitializer> {
 public:
  void OnFirstFrame() override;
  void OnDestroyed() override;

  static void LoadLocalGameVersions();
  static void LoadDefaultFirebaseConfig();

  // What else can be done ahead of the start.
  static bool CheckFreeSpace();
  static void DoCheckFreeSpace();
  static void LoadLocalFirst();
  static void RefreshGameVersionsData();
  static void RefreshGameConfigData();
  static void FetchFirebaseConfig();
  static void AdInit();
};
