/*
 * Ties the build's settings to the names they have in text.
 */
#include "config/files/build_setting.h"

#include "engine/data/describe.h"

// Each string is spelled like its member. If a member is renamed, its string has to stay as it is,
// or text already written with the old name no longer matches. A new member needs a line here to
// be part of the description.
DESCRIBE(BuildSetting) {
  field("versions", &BuildSetting::versions);
  field("configUrl", &BuildSetting::configUrl);
  field("gameVersionUrl", &BuildSetting::gameVersionUrl);
  field("cloudProjectId", &BuildSetting::cloudProjectId);
  field("projectName", &BuildSetting::projectName);
  field("organizationId", &BuildSetting::organizationId);
  field("cloudEnabled", &BuildSetting::cloudEnabled);
  field("linkExport", &BuildSetting::linkExport);
  field("linkProjectAndroidStudio", &BuildSetting::linkProjectAndroidStudio);
  field("assetBundleURL", &BuildSetting::assetBundleURL);
  field("week", &BuildSetting::week);
  field("onGM", &BuildSetting::onGM);
  field("isClearCache", &BuildSetting::isClearCache);
  field("isBuildAssetBundle", &BuildSetting::isBuildAssetBundle);
  field("isEmbed", &BuildSetting::isEmbed);
  field("isUseAutobuild", &BuildSetting::isUseAutobuild);
  field("isBuildProject", &BuildSetting::isBuildProject);
  field("isDevMode", &BuildSetting::isDevMode);
}
