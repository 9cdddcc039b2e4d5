/*
 * Replaces the whole profile by a given state, then brings what depends on it into line. Some
 * values are copied before the replacement and compared afterwards, so the tournament check and
 * the identity notice run only after a real change. A switch to another player also clears the
 * song pack offer and is told to whoPlays.
 */
#include "base/sdk/orv_sdk_service.h"
#include "engine/data/random.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

namespace {

// Outside text: it has come along with the account.
bool IsDeviceId(std::string_view id) {
  constexpr std::string_view kBegin = "anr_";
  // At least one letter or digit must follow the prefix: anr_7fA passes, anr_ and anr_a-b don't.
  return id.size() > kBegin.size() && id.size() <= 100 && id.starts_with(kBegin) &&
         std::ranges::all_of(id.substr(kBegin.size()), [](char c) {
           return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
         });
}

}  // namespace

void PlayerDataService::TakeState(PlayerDataModel state, bool isAnothers) {
  PlayerDataModel& profile = GetPlayerData();
  // Reads through the reference, so the same lambda gives the old values now and the new ones
  // after the move.
  const auto identity = [&profile] {
    return std::tuple(profile.username, profile.avatarId, profile.boards_id);
  };
  const auto identityBefore = identity();
  const auto entrant = [&profile] { return std::pair(profile.tournament_id, profile.appsflyer_id); };
  const auto entrantBefore = entrant();
  profile = std::move(state);
  profile.MarkPaidWords();
  // Who is new here would else share the place of whom the device knew first.
  if (isAnothers && profile.appsflyer_id.empty()) profile.appsflyer_id = engine::NewGuid();
  profile.NeedSave();

  using Orvane::OrvSDK::SystemHelper;
  if (IsDeviceId(profile.device_id) && profile.device_id != SystemHelper::deviceUniqueID())
    SystemHelper::SetNewDeviceId(profile.device_id);
  const ProfileNeighbours& asked = AskedByProfile();
  if (ProfilePlaylists* const playlists = asked.playlists()) playlists->Reload(isAnothers);
  BuildCacheCategoryPosition();
  if (isAnothers) {
    songPackOffer_ = {};
    songPackDay_ = 0;
    whoPlays().Tell(AnotherPlays::Player);
  }
  if (entrant() != entrantBefore) asked.checkTournament();
  if (ProfileWordHunt* const wordHunt = asked.wordHunt()) {
    // The new profile's word goes in before the cycle is checked.
    wordHunt->Init(profile.huntingWord, profile.huntedLetters);
    wordHunt->GenenateNewCycleIfNeeded();
  }
  if (identity() != identityBefore) asked.tellIdentity();
}
