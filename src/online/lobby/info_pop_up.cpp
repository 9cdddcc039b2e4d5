/*
 * Shows a player's portrait, name, level and battle record. OnSet takes the player from the data
 * the popup is opened with, and the samples pass a made-up player through the same method, so both
 * fill the labels alike.
 */
#include "online/lobby/info_pop_up.h"

#include "online/lobby/seat_portrait.h"
#include "online/net/battle_session.h"

using Mutiplayer::ServerPlayerView;

DESCRIBE(InfoPopUp) {
  base<SVView>();
  field("avatarSprite", &InfoPopUp::avatarSprite).Required();
  field("lbName", &InfoPopUp::lbName).Required();
  field("lbLevel", &InfoPopUp::lbLevel).Required();
  field("lbWin", &InfoPopUp::lbWin).Required();
  field("lbLose", &InfoPopUp::lbLose).Required();
  field("lbCrow", &InfoPopUp::lbCrow).Required();
  method("ShowSample", &InfoPopUp::ShowSample);
  method("ShowSampleLong", &InfoPopUp::ShowSampleLong);
}

void InfoPopUp::OnSet(const Any& data) {
  // The fallback is a null pointer, so data without a player closes the popup before a label is
  // touched.
  const auto player = data.Or(std::shared_ptr<ServerPlayerView>());
  if (!player) return OnClose();
  const auto& me = Mutiplayer::battleSession().CurrentBattleUser;
  // The second argument is true only if the player shown has the sid of the current user; without
  // a current user it is false.
  avatarSprite->Show(LookOf(*player, me && me->sid == player->sid));
  lbName->SetPlainText(NameOf(*player));
  lbLevel->SetText(std::to_string(player->level));
  lbWin->SetText(std::to_string(player->win));
  lbLose->SetText(std::to_string(player->lose));
  lbCrow->SetText(std::to_string(player->crown));
}

void InfoPopUp::ShowSample() {
  const auto player = std::make_shared<ServerPlayerView>();
  player->user_name = "Clara";
  player->level = 12, player->win = 31, player->lose = 8, player->crown = 40;
  OnSet(player);
}
void InfoPopUp::ShowSampleLong() {
  const auto player = std::make_shared<ServerPlayerView>();
  player->user_name = "Johannes Chrysostomus Wolfgangus Theoph";
  player->level = 120, player->win = 12031, player->lose = 10008, player->crown = 40123;
  OnSet(player);
}
