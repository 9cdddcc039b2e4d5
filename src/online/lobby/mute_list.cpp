/*
 * Reads and changes the mute list in the player's synced local data, and forces a save right after
 * a change.
 */
#include "online/lobby/mute_list.h"

#include "playerdata/player_data_service.h"

namespace {

MuteUser& MutedByPlayer() {
  return Profile().SyncLocalData().muteUser;
}

}  // namespace

bool IsMuted(const Mutiplayer::ServerPlayerView& player) {
  return MutedByPlayer().CheckUserMute(player.user_id, player.device_id);
}
void Mute(const Mutiplayer::ServerPlayerView& player) {
  // One id is stored, preferably the device's; checks and removals therefore pass both.
  MutedByPlayer().AddUserMute(player.device_id.empty() ? player.user_id : player.device_id);
  PlayerDataService::Instance()->ForceSave(true);
}
void Unmute(const Mutiplayer::ServerPlayerView& player) {
  MutedByPlayer().RemoveUserMute(player.user_id, player.device_id);
  PlayerDataService::Instance()->ForceSave(true);
}
