/*
 * Reads the client's settings from the resource "QRDSetting" into one shared object that callers
 * can change, and looks up the service's addresses in the engine's settings at every call.
 */
#include "content/sdk_settings.h"

#include "engine/data/describe.h"
#include "engine/files/settings.h"
#include "game.h"

using Music::QRD::QRDSetting;

// The names are the keys in the file; a field that isn't listed here keeps its default.
DESCRIBE(QRDSetting) {
  field("accessKey", &QRDSetting::accessKey);
  field("autoInitialize", &QRDSetting::autoInitialize);
  field("initTimeout", &QRDSetting::initTimeout);
  field("embeddedPlaylistIds", &QRDSetting::embeddedPlaylistIds);
  field("debuggable", &QRDSetting::debuggable);
  field("enableFirebaseAnalytics", &QRDSetting::enableFirebaseAnalytics);
  field("useHoneycombProxy", &QRDSetting::useHoneycombProxy);
}

namespace Music::QRD {

QRDSetting& QRDSetting::Shared() {
  struct Loaded {
    QRDSetting setting;
    Loaded() {
      // Read while the object is being made, so later changes through the reference aren't
      // overwritten. Without the file the defaults stand.
      if (const Ref<TextAsset> file = LoadResource<TextAsset>("QRDSetting"))
        ReadJsonText(file->text, *TypeInfo::Of<QRDSetting>(), &setting);
    }
  };
  return PerRun<Loaded>().setting;
}

std::string QRDConstant::API_BASE_URL() {
  return Setting("contentUrl");
}
std::string QRDConstant::API_BASE_URL_STAGING() {
  return Setting("contentUrlStaging");
}
std::string QRDConstant::API_BASE_URL_QC() {
  return Setting("contentUrlQc");
}
std::string QRDConstant::API_BASE_URL_DEV() {
  return Setting("contentUrlDevelop");
}
std::string QRDConstant::BACKUP_CDN_DOWNLOAD_BASE_URL() {
  return Setting("contentBackupUrl");
}

}  // namespace Music::QRD
