/*
 * Runs the small box of actions that opens at a seat. SetPlayer keeps the record of who sits
 * there, ShowInfoDropBox picks the buttons that make sense for that player, and a press acts on
 * the record and closes the box. Muting goes to the saved mute list and raises muteChanged so that
 * listeners can refresh; kicking and reporting go through the room's connection.
 */
#include "online/lobby/mute_seat_actions.h"

#include "config/text/localization.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "online/lobby/mute_list.h"
#include "rankings/pictures/picture_addresses.h"

DESCRIBE(InfoDropBoxController) {
  using Actions = InfoDropBoxController;
  field("btnKick", &Actions::btnKick).Required();
  field("btnMute", &Actions::btnMute).Required();
  field("btnReport", &Actions::btnReport).Required();
  field("textMute", &Actions::textMute).Required();
  method("Kick", &Actions::Kick);
  method("Info", &Actions::Info);
  method("ClickMuteUnMuteBtn", &Actions::ClickMuteUnMuteBtn);
  method("Report", &Actions::Report);
  method("ShowSample", &Actions::ShowSample);
}

namespace {

constexpr float kOpens = 0.12f;

}  // namespace

void InfoDropBoxController::SetPlayer(std::shared_ptr<Mutiplayer::ServerPlayerView> player) {
  // Compared by sid, not by pointer: a fresh record of the same player leaves an open box alone,
  // while another player or an emptied seat closes it.
  const bool isSame = player && player_ && player->sid == player_->sid;
  player_ = std::move(player);
  if (!isSame) ButtonCallBack();
}

void InfoDropBoxController::ShowInfoDropBox() {
  if (!player_) return;
  SetMaster(IsOwner());
  object().SetActive(true);
  // A tween left from an earlier opening would go on changing the scale, so it ends before the box
  // is flattened to height 0 and grown to 1.
  KillTweens(object());
  object().SetLocalScale(Vec2{1, 0});
  TweenScale(object(), 1, kOpens);
}

// Needs player_ to be set, as it is read without a check.
void InfoDropBoxController::SetMaster(bool isHost) {
  const bool isOther = player_->sid != Sid();
  btnKick->SetActive(isHost && isOther);
  // Without a user id or a device id the mute list would have nothing to store.
  btnMute->SetActive(isOther && !(player_->user_id.empty() && player_->device_id.empty()));
  btnReport->SetActive(isOther && !player_->isReported && !IdToReport().empty());
  ChangeNameTextMute();
}

void InfoDropBoxController::ChangeNameTextMute() {
  textMute->SetText(Localization::Get(IsMuted(*player_) ? "UnmutePlayer" : "MutePlayer"));
}

// Guests change their account with each login, but not their device.
std::string InfoDropBoxController::IdToReport() const {
  // Empty for a guest without a device id, which hides the report button.
  return player_->user_id.starts_with(kGuestId) ? player_->device_id : player_->user_id;
}

void InfoDropBoxController::OnFrame() {
  if (IsPressedElsewhere(object())) ButtonCallBack();
}

void InfoDropBoxController::Kick() {
  // Ownership is asked again at the press, because the button was shown or hidden when the box
  // opened.
  if (!player_ || !IsOwner()) return;
  KickOut(player_->sid);
  ButtonCallBack();
}

void InfoDropBoxController::Info() {
  if (player_) Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ProfileOnlinePopup, player_);
  ButtonCallBack();
}

void InfoDropBoxController::ClickMuteUnMuteBtn() {
  if (!player_) return;
  IsMuted(*player_) ? Unmute(*player_) : Mute(*player_);
  muteChanged();
  ButtonCallBack();
}

void InfoDropBoxController::Report() {
  if (!player_ || !Room()) return;
  ReportUser(IdToReport(), Room()->unique_id, player_->sid);
  Mute(*player_);
  // Marked on the shared record, so SetMaster hides the report button the next time the box opens
  // for it.
  player_->isReported = true;
  muteChanged();
  ButtonCallBack();
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                           .title = Localization::Get("1082"),
                                                           .content = Localization::Get("1083")});
}

void InfoDropBoxController::ShowSample() {
  const auto player = std::make_shared<Mutiplayer::ServerPlayerView>();
  player->sid = player->user_id = "somebody";
  SetPlayer(player);
  SetMaster(true);
  // Shown whatever SetMaster made of the sample's sid.
  btnKick->SetActive(true);
  object().SetActive(true);
}
