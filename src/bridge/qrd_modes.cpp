// The modes of the content service, and the start.

#include "base/preference_keys.h"
#include "bridge/qrd_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/kvb_config.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "engine/time/routine.h"
#include "navigation/scene_manager.h"

using Music::QRD::InitState;
using Music::QRD::QRDConstant;
using Music::QRD::QRDSDK;
using Music::QRD::QRDSetting;

namespace {

constexpr const char *kUsesBackEnd = "PREF_USE_KVB", *kIsApproving = PreferenceKey::kApproves;

}  // namespace

// The address alone decides whether there is a content service; an empty one turns off the start
// and the filters below.
bool QRDHelper::IsSetUp() {
  return !QRDConstant::API_BASE_URL().empty();
}
// Set-up is tested first, so reachability isn't asked about an empty address.
bool QRDHelper::IsOnline() {
  return IsSetUp() && Music::QRD::Utils::IsInternetReachable(QRDConstant::API_BASE_URL());
}

void QRDHelper::OnCreated() {
  // Who leaves a song before its end has no result, and the chosen files are for that song alone.
  MessageBus::Subscribe(MessageBusType::OnChangeScene, this, [this](Message& message) {
    // A message without a scene counts as IntroScene.
    const Scenes next = message.data.Or(Scenes::IntroScene);
    if (!HoldsField(next) && next != Scenes::ResultUI) ForgetChosenFiles();
  });
  // Both flags must be read before the slots and the key are chosen, since ApplySlotId and
  // ChooseKey decide by them.
  gmApprovalProcess = preferences().GetInt(kIsApproving) == 1;
  UseKVB = preferences().GetInt(kUsesBackEnd) == 1;
  ApplySlotId();
  QRDSetting::Shared().accessKey = ChooseKey();
  ReadObservability();
}

// The back end outranks approval: with both flags set, the key is that of "contentBackEndKey".
std::string QRDHelper::ChooseKey() const {
  return Setting(UseKVB ? "contentBackEndKey" : gmApprovalProcess ? "contentApprovalKey" : "contentKey");
}

void QRDHelper::ApplySlotId() {
  const auto choose = [this](const char* backEnd, const char* approval, const char* normal) {
    return UseKVB ? backEnd : gmApprovalProcess ? approval : normal;
  };
  CurrentBGMSlotId = choose(BGM_SlotID_KVB, BGM_SlotID_Test, BGM_SlotID);
  CurrentLevelDataSlotId = choose(LEVELDATA_SlotID_KVB, LEVELDATA_SlotID_Test, LEVELDATA_SlotID);
  CurrentPreviewSlotId = choose(PREVIEW_BGM_SlotID_KVB, PREVIEW_BGM_SlotID_Test, PREVIEW_BGM_SlotID);
  // These two slots exist for the back end alone; in the other modes they are empty.
  CurrentSongImgSlotId = choose(SONG_IMG_SlotID_KVB, "", "");
  CurrentArtistImgSlotId = choose(ARTIST_IMG_SlotID_KVB, "", "");
}

// The new mode is saved at once, so the next start begins with it. The slot ids change only when
// the client has taken the new key or has signed in with it; until then requests go on with the
// old ones.
void QRDHelper::CheckSwitchingAccessKey() {
  const bool isWanted = ABTestManager::Instance()->ABTestKVB().enable;
  if (isWanted == UseKVB) return;
  UseKVB = isWanted;
  preferences().SetInt(kUsesBackEnd, UseKVB);
  preferences().Save();
  ClearQrdState();
  QRDSDK::Instance()->SubmitSwitching(
      "", ChooseKey(),
      [this](const std::string& error) {
        LogError("The content service's key can't be changed: " + error);
        // A sign-in that is still being tried goes on with it.
        QRDSDK::Instance()->OnInitializationSuccess.Add(this, &QRDHelper::ApplySlotId);
      },
      [this] { ApplySlotId(); });
}

void QRDHelper::ClearQrdState() {
  ++filterRun_;
  // Written before they are emptied, or there would be nothing left to write.
  WriteCaches();
  cacheSearchSong.clear();
  byContentId_.clear();
  cacheDiscovery.clear();
  QRDSDK::Instance()->GetCacheSongData().ClearMappingCache();
}

// ---- The start

void QRDHelper::StartLoadQrd(Then flowSuccess, Then flowFailure) {
  // Only the first call starts anything. A later one returns at once, and neither of its callbacks
  // is run.
  if (!std::exchange(callLoadQrd, true))
    StartRoutine(StartFilters(std::move(flowSuccess), std::move(flowFailure)));
}

// The client may still be signing in.
Routine QRDHelper::StartFilters(Then flowSuccess, Then flowFailure) {
  if (!IsSetUp()) co_return;
  // Empty on purpose for LoadCaches: filtering has to wait until the sign-in is decided, and is
  // called at the end of this routine instead.
  const Then filterLater;
  co_await LoadCaches(filterLater);
  // Offline nobody waits for it.
  const auto isDecided = [] {
    return !IsOnline() || QRDSDK::Instance()->CurrentInitState != InitState::Initializing;
  };
  co_await Until(isDecided);
  // Whatever isn't Successful counts as a failure, also a client that is still Initializing while
  // the device is offline. The caller is told before the songs are filtered.
  const Then& tell =
      QRDSDK::Instance()->CurrentInitState == InitState::Successful ? flowSuccess : flowFailure;
  if (tell) tell();
  Filter(filterLater);
}

void QRDHelper::FilterSongs(Then done) {
  if (!IsSetUp()) {
    // Without a service the caller still gets its call, but through CallLater and not from inside
    // this function.
    if (done) CallLater(0, std::move(done));
    return;
  }
  StartRoutine(LoadCaches([this, done = std::move(done)] { Filter(done); }));
}

void QRDHelper::Filter(const Then& done) {
  // Being reachable isn't enough, the client must be signed in too. Here `done` is handed on to
  // the filter of the main list; in the other branch it is called before this function returns.
  if (IsOnline() && QRDSDK::Instance()->CurrentInitState == InitState::Successful) {
    FilterMainSongList(done);
    FilterOfflineCache();
  } else {
    FilterWhenOffline();
    if (done) done();
  }
}
