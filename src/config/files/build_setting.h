#pragma once

#include <string>

// How the build was made; the game reads its two addresses and its mode.
struct BuildSetting {
  std::string versions, configUrl, gameVersionUrl, cloudProjectId, projectName, organizationId;
  int cloudEnabled = 0;
  std::string linkExport, linkProjectAndroidStudio, assetBundleURL, week = "Mar1";
  bool onGM = false, isClearCache = false, isBuildAssetBundle = false, isEmbed = false;
  bool isUseAutobuild = false, isBuildProject = false, isDevMode = false;
};
