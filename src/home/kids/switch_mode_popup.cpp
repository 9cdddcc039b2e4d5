/*
 * Carries out a change between the child's mode and the normal one while a loading text covers the
 * game. The new mode is already chosen when the popup opens; OnAfterShow starts DoTaskHere, which
 * loads the songs and, if that fails, chooses the former mode again. Either way the popup closes
 * and onClosed_ runs before a message or the authentication follows.
 */
#include "home/kids/switch_mode_popup.h"

#include "audio/play_song_preview_manager.h"
#include "base/bus/message_bus.h"
#include "base/sdk/coroutine_handler.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/holder/home_tab.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "home/kids/kid_mode.h"
#include "home/kids/kid_mode_controller.h"
#include "home/kids/song_switch.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/who_plays.h"

DESCRIBE(SwitchModePopup) {
  base<SVView>();
  field("loadingTxt", &SwitchModePopup::loadingTxt).Required();
  field("kidLight", &SwitchModePopup::kidLight).Required();
  method("ShowSample", &SwitchModePopup::ShowSample);
  method("ShowSampleBack", &SwitchModePopup::ShowSampleBack);
}

void SwitchModePopup::OnSet(const Any& data) {
  onClosed_ = data.Or(SwitchModePopupData()).onClosed;
  ShowWay(KidMode::IsChosen());
}
void SwitchModePopup::ShowWay(bool isToKidMode) {
  loadingTxt->SetText(Localization::Get(isToKidMode ? "1313" : "1314"));
  kidLight->SetActive(isToKidMode);
}

void SwitchModePopup::OnAfterShow() {
  SVView::OnAfterShow();
  // It comes to its end also when a link closes all that lies over home.
  CoroutineHandler::GetStaticCoroutineRunner().StartRoutine(DoTaskHere());
}

Routine SwitchModePopup::DoTaskHere() {
  // Read once before the waits, so that the later steps all speak of the same mode.
  const bool isKidMode = KidMode::IsChosen();
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
  bool hasSwitched = false;
  co_await SwitchSongs(isKidMode, hasSwitched);
  if (hasSwitched) {
    co_await ShowNewSongs(isKidMode);
  } else {
    // A failed change to the child's mode has isKidMode true and so chooses false, the mode
    // before.
    KidMode::Choose(!isKidMode);
  }
  OnClose();
  // Emptied before the call, so the same callback can't run twice.
  if (const auto closed = std::exchange(onClosed_, {})) closed();
  if (!hasSwitched) {
    SV_Root::Instance()->LoadPopup(
        "MessagePopup", MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                       .title = Localization::Get("325"),
                                                       .content = Localization::Get("SwitchFailed")});
  } else if (isKidMode) {
    KidModeController::HandleShowAuthentication();
  }
}

Routine SwitchModePopup::ShowNewSongs(bool isKidMode) {
  whoPlays().Tell(AnotherPlays::KidMode);
  co_await Seconds(0.15);
  if (const auto previews = PlaySongPreviewManager::Instance()) previews->PlayFirstSongAsPreview();
  co_await Seconds(0.2);
  const auto albums = ConfigManager::Instance()->configSongPack;
  // The packs are refreshed on the way to the child's mode alone, and skipped when none are
  // loaded.
  if (isKidMode && albums) albums->RefreshAllPacks();
  // Comes last, when the new songs have taken over.
  ReleaseUnused();
}

void SwitchModePopup::ShowSample() {
  ShowWay(true);
}
void SwitchModePopup::ShowSampleBack() {
  ShowWay(false);
}
