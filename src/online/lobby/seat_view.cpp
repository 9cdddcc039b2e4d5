/*
 * Shows one seat of the lobby and changes it as players come and go. RefeshUI is the way in: it
 * stores the player or null in itemPlayer, switches between the two faces of the seat, fills in
 * the texts and sets the lamp. Glow and CheckShowMuteIcon later go by the player stored there.
 */
#include "online/lobby/seat_view.h"

#include "audio/audio_effect_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "online/chat/chat_in_player_item.h"
#include "online/lobby/mute_list.h"
#include "online/lobby/mute_seat_actions.h"
#include "online/lobby/seat_portrait.h"
#include "ui/effects/fade_group.h"
#include "ui/text/fill_text.h"

using namespace Mutiplayer;

DESCRIBE(MutilItemView) {
  field("lbName", &MutilItemView::lbName).Required();
  field("rank", &MutilItemView::rank).Required();
  field("lbWin", &MutilItemView::lbWin).Required();
  field("lbLose", &MutilItemView::lbLose).Required();
  field("lbElo", &MutilItemView::lbElo).Required();
  field("portrait", &MutilItemView::portrait).Required();
  field("groupPlayer", &MutilItemView::groupPlayer).Required();
  field("loadingObj", &MutilItemView::loadingObj).Required();
  field("hostObj", &MutilItemView::hostObj).Required();
  field("iconMute", &MutilItemView::iconMute).Required();
  field("light", &MutilItemView::light).Required();
  field("press", &MutilItemView::press).Required();
  field("itemChat", &MutilItemView::itemChat).Required();
  field("dropBox", &MutilItemView::dropBox).Required();
  method("OnPressed", &MutilItemView::OnPressed);
  method("ShowSample", &MutilItemView::ShowSample);
}

namespace {
constexpr float kLampTime = 0.25f, kGlow = 0.45f;
}

const std::string& MutilItemView::M_idPlayer() const {
  // Static, because a reference to it is returned and has to outlive the call.
  static const std::string kNobody;
  return itemPlayer ? itemPlayer->sid : kNobody;
}

void MutilItemView::OnCreated() {
  // Muting happens in the drop box without a RefeshUI, so the icon follows this event.
  dropBox->muteChanged.Add(this, &MutilItemView::CheckShowMuteIcon);
}

void MutilItemView::RefeshUI(const std::string& ownSid, Player player, bool isCustomRoom, int index) {
  // Worked out before itemPlayer is replaced. The sound is for somebody who takes a seat already
  // shown empty: the first call after the seat was enabled is silent, and so is one player
  // replacing another.
  const bool isNew = player && !itemPlayer && isKnown_;
  isKnown_ = true;
  itemChat->object().SetActive(false);
  itemPlayer = std::move(player);
  object().SetActive(true);
  groupPlayer->SetActive(bool(itemPlayer));
  loadingObj->SetActive(!itemPlayer);
  dropBox->SetPlayer(itemPlayer);
  press->SetEnabled(itemPlayer && isCustomRoom);
  if (itemPlayer) ShowPlayer(itemPlayer->sid == ownSid, isCustomRoom, index);
  if (isNew && AudioEffectManager::IsInstanceValid()) AudioEffectManager::Instance()->PlayEffectAddAvatar();
  Light(itemPlayer ? 1 : 0);
}

void MutilItemView::ShowPlayer(bool isMe, bool isCustomRoom, int index) {
  const ServerPlayerView& player = *itemPlayer;
  portrait->Show(LookOf(player, isMe));
  lbName->SetPlainText(NameOf(player));
  lbWin->SetText(Localization::Get("428") + ": " + std::to_string(player.win));
  lbLose->SetText(Localization::Get("429") + ": " + std::to_string(player.lose));
  // The parent is hidden along with the number, so a battleRank of 0 isn't shown.
  rank->object().parent()->SetActive(player.battleRank > 0);
  rank->SetText(std::to_string(player.battleRank));
  // The host is known only by place: seat 0 of a custom room.
  hostObj->SetActive(isCustomRoom && index == 0);
  lbElo->object().SetActive(!isCustomRoom && ConfigManager::Instance()->configs->isShowElo);
  lbElo->SetText(Localization::Get("501") + " " + std::to_string(player.elo));
  CheckShowMuteIcon();
}

void MutilItemView::CheckShowMuteIcon() {
  iconMute->SetActive(itemPlayer && IsMuted(*itemPlayer));
}

void MutilItemView::ShowChat(const std::string& text) {
  if (text.empty()) return;
  ComeToFront();
  itemChat->InitChatShow(text);
}

void MutilItemView::OnPressed() {
  ComeToFront();
  dropBox->ShowInfoDropBox();
}

// What opens here lies over the seats beside it.
void MutilItemView::ComeToFront() {
  object().SetSiblingIndex(INT_MAX);
}

void MutilItemView::Light(float to) {
  // lit_ holds the target and not the present alpha, so a repeated RefeshUI doesn't start the same
  // fade again.
  if (std::exchange(lit_, to) != to) FadeGroup(*light, to, kLampTime);
}

void MutilItemView::Glow(float seconds) {
  if (itemPlayer) return;
  // Two loops go up and back: with 2 seconds, one to reach 0.45 and one to return. lit_ isn't
  // touched, as the light ends where it began.
  FadeGroup(*light, kGlow, seconds / 2).SetLoops(2, Loop::BackAndForth).SetEase(Ease::InOutSine);
}

void MutilItemView::Shine() {
  Light(1);
}

void MutilItemView::ShowSample() {
  // A seat that RefeshUI has already filled keeps what it shows.
  if (isKnown_) return;
  const auto player = std::make_shared<ServerPlayerView>();
  player->sid = "1";
  player->user_name = "Clara";
  player->win = 12, player->lose = 3, player->elo = 1240, player->battleRank = 8;
  player->country = "fr";
  RefeshUI("1", player, false, 0);
}
