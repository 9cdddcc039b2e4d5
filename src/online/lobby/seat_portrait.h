#pragma once

#include "config/text/localization.h"
#include "online/net/battle_records.h"
#include "rankings/pictures/player_portrait.h"

// How a player of a room looks to the others.
inline PlayerLook LookOf(const Mutiplayer::ServerPlayerView& player, bool isMe) {
  return {.isMe = isMe,
          .userId = player.user_id,
          .avatarType = player.avatarType,
          .frameType = player.avatarFrameType,
          .medalType = player.avatarFrameSubType,
          .country = player.country};
}

// What the others call a player. A made-up id is nobody's name.
inline std::string NameOf(const Mutiplayer::ServerPlayerView& player) {
  return IsGuestId(player.user_name) ? Localization::Get("Guest") : player.user_name;
}
