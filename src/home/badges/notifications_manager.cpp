/*
 * Keeps a count for each kind of news and tells listeners when one is set. CheckNotifi finds out
 * the count of a kind and hands it to SetNotifi, which announces the kind, stores it, and then
 * announces the sum of its group. Groups aren't stored by this path but added up from their
 * members on demand.
 */
#include "home/badges/notifications_manager.h"

#include "base/logging/log_v2.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "game.h"
#include "playerdata/player_data_service.h"

DESCRIBE_ENUM(NotificationType) {
  using enum NotificationType;
  // These names do more than describe: IsCountedIn looks for G1 and G2 in them, so a renamed kind
  // can fall out of its group.
  value("SONG_LIST", SONG_LIST);
  value("SOCIAL", SOCIAL);
  value("G1_playSong", G1_playSong);
  value("G2_dailyReward", G2_dailyReward);
  value("G1_levelUpReward", G1_levelUpReward);
  value("G2_onlineMode", G2_onlineMode);
  value("G2_leaderBoard", G2_leaderBoard);
  value("G2_treasureHunt", G2_treasureHunt);
  value("quest_popular", quest_popular);
}

bool IsCountedIn(NotificationType type, NotificationType group) {
  if (type == group) return true;
  // G1_playSong thus counts for SONG_LIST. Any other group has an empty mark, which must be ruled
  // out below because an empty string is found in every name.
  const std::string_view mark = group == NotificationType::SONG_LIST ? "G1"
                                : group == NotificationType::SOCIAL  ? "G2"
                                                                     : "";
  return !mark.empty() && EnumName(type).find(mark) != std::string_view::npos;
}

NotificationsManager& NotificationsManager::Instance() {
  return PerRun<NotificationsManager>();
}

int NotificationsManager::Sum(NotificationType group) const {
  int sum = 0;
  // The group's own entry is skipped, or a stored total would be added to its parts.
  for (const auto& [type, count] : DataNotifi) sum += type != group && IsCountedIn(type, group) ? count : 0;
  return sum;
}

int NotificationsManager::CountNotifi(NotificationType type) const {
  const auto found = DataNotifi.find(type);
  // A group without an entry gets its sum; a single kind that was never set gets 0, as nothing
  // else counts for it.
  return found != DataNotifi.end() ? found->second : Sum(type);
}

void NotificationsManager::SetNotifi(NotificationType type, int count) {
  // Comes before the store, so a listener must use the count it is given: CountNotifi still
  // returns the old one.
  NotifiChange(type, count);
  DataNotifi[type] = count;
  const bool isOfSongs = type != NotificationType::SONG_LIST && IsCountedIn(type, NotificationType::SONG_LIST);
  const NotificationType group = isOfSongs ? NotificationType::SONG_LIST : NotificationType::SOCIAL;
  // Needs the new count in the map: with 3 songs and 1 level reward, SONG_LIST is told 4.
  NotifiChange(group, Sum(group));
}

void NotificationsManager::CheckNotifi(NotificationType type) {
  // A preference that was never written reads as 1, so the thing is new until a 0 is stored.
  const auto isNew = [](const char* preference) { return int(preferences().GetInt(preference, 1) > 0); };
  switch (type) {
    case NotificationType::G2_dailyReward: {
      PlayerDataService& player = *PlayerDataService::Instance();
      // Must precede the reading of claimed, which could otherwise be out of date.
      player.ResetDailyRewardState();
      const bool isClaimed = player.GetUserDailyReward().claimed;
      LogV2::Log(std::string("CheckDailyreward ") + (isClaimed ? "True" : "False"));
      return SetNotifi(type, isClaimed ? 0 : 1);
    }
    case NotificationType::G1_levelUpReward:
      return SetNotifi(type, levelRewardsReady());
    case NotificationType::G2_onlineMode:
      return SetNotifi(type, isNew("PLAY_ONLINE_MODE"));
    case NotificationType::G2_leaderBoard:
      return SetNotifi(type, isNew("VIEW_LEADERBOARD"));
    default:
      return;
  }
}
