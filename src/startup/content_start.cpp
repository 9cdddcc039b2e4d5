#include "startup/content_start.h"

#include "content/qrd_sdk.h"
#include "engine/files/settings.h"
#include "services/remote_source.h"

namespace {

using Music::QRD::QRDConstant;
using Music::QRD::QRDSDK;
using Music::QRD::QRDSetting;

void ReadWhatCameFromAfar() {
  QRDSDK& client = *QRDSDK::Instance();
  client.NotifyFirebaseConfigFetched();
  client.ParseConfig_SongParams();
  client.ParseConfig_LibHoney();
}

}  // namespace

void StartContentService() {
  if (QRDConstant::API_BASE_URL().empty()) return;
  QRDSetting::Shared().accessKey = Setting("contentKey");
  QRDSDK& client = *QRDSDK::Instance();
  remoteSource().onActivated.Add(ReadWhatCameFromAfar);
  if (client.IsAutoInitialize()) client.Initialize();
}
