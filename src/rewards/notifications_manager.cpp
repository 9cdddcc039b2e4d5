/*
 * Counts what is new for the player, kind by kind, and switches red dots and number labels to
 * match. A count enters through SetNotifi, which announces the kind and then the total of its
 * group; the dots hear both, and take their first state from CountNotifi. CheckNotifi works counts
 * out from player data, the level rewards and the preferences, while the song labels count songs
 * for themselves and pass the result on for the tabs with all songs. The last component stands
 * apart: it shows numbers that arrive by message and stores none.
 */
#include "rewards/notifications_manager.h"

#include <numeric>

#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/ui/graphic.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "rewards/reward_tables.h"

DESCRIBE_ENUM(NotificationType) {
  using enum NotificationType;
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
DESCRIBE_ENUM(SongListTabType) {
  using enum SongListTabType;
  value("NORMAL", NORMAL);
  value("PREMIUM", PREMIUM);
  value("FARIVOTE", FARIVOTE);
  value("NONE", NONE);
  value("SONGS", SONGS);
  value("EVENT", EVENT);
  value("CHART", CHART);
  value("ALBUM", ALBUM);
  value("VIP", VIP);
  value("DAILYMIX", DAILYMIX);
}
DESCRIBE(NotifiControll) {
  field("type", &NotifiControll::type);
  // OnEnabled and OnChange use notiObj without a check, so it has to be set. The labels further
  // down may be absent, and their code tests for that.
  field("notiObj", &NotifiControll::notiObj).Required();
}
DESCRIBE(SocialNotifiControll) {
  base<NotifiControll>();
}
DESCRIBE(NotificationController) {
  field("type", &NotificationController::type);
  field("lblNotifications", &NotificationController::lblNotifications);
}
DESCRIBE(FavoriteController) {
  base<NotificationController>();
}
DESCRIBE(NotificationControllerUGUI) {
  field("type", &NotificationControllerUGUI::type);
  field("lblNotifications", &NotificationControllerUGUI::lblNotifications);
}

namespace {

// The group is found by searching the kind's name for this text, so renaming a kind can move it
// out of its total. SONG_LIST and SOCIAL hold neither text and therefore never add to a sum
// themselves.
constexpr std::string_view kSongs = "G1", kSocial = "G2";  // in the names of a group's kinds

bool IsIn(std::string_view group, NotificationType type) {
  return EnumName(type).find(group) != std::string_view::npos;
}

// The constant exists for its initialiser, which registers the step. Player data can then ask for
// the daily badge through this hook without knowing the manager.
[[maybe_unused]] const bool isAskedForBadges = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().checkDailyRewardBadge = [] {
    NotificationsManager::Instance().CheckNotifi(NotificationType::G2_dailyReward);
  };
});

// It is the label's parent that goes on and off, so a badge's background vanishes with its number.
// At zero the old text stays in the hidden label.
void ShowNumber(Label& label, int number) {
  label.object().parent()->SetActive(number > 0);
  if (number > 0) label.SetText(std::to_string(number));
}

}  // namespace

// ---- The counts

int NotificationsManager::Total(std::string_view group) const {
  return std::accumulate(DataNotifi.begin(), DataNotifi.end(), 0, [group](int sum, const auto& kind) {
    return sum + (IsIn(group, kind.first) ? kind.second : 0);
  });
}

int NotificationsManager::CountNotifi(NotificationType type) const {
  // A stored count wins. The two totals are otherwise summed on demand, and a kind that was never
  // set counts as 0.
  if (const auto stored = DataNotifi.find(type); stored != DataNotifi.end()) return stored->second;
  if (type == NotificationType::SONG_LIST) return Total(kSongs);
  return type == NotificationType::SOCIAL ? Total(kSocial) : 0;
}

void NotificationsManager::SetNotifi(NotificationType type, int count) {
  // Listeners hear the kind before it is stored, so they must use the count they are handed:
  // CountNotifi still answers with the old one here. The total has to follow the store, and has to
  // come last. With 2 level rewards waiting and G1_playSong set to 0, a SONG_LIST dot goes off at
  // the first call and on again at the second, with 2.
  NotifiChange(type, count);
  DataNotifi[type] = count;
  const bool isOfSongs = IsIn(kSongs, type);
  NotifiChange(isOfSongs ? NotificationType::SONG_LIST : NotificationType::SOCIAL,
               Total(isOfSongs ? kSongs : kSocial));
}

void NotificationsManager::CheckNotifi(NotificationType type) {
  PlayerDataService& player = *PlayerDataService::Instance();
  // A place with no entry reads as 1, so it is news until a value of 0 or less is stored for it.
  const auto isNew = [](const char* place) { return preferences().GetInt(place, 1) > 0; };
  switch (type) {
    case NotificationType::G2_dailyReward:
      // The state is brought up to date first, because the claimed flag read below may belong to
      // an earlier day.
      player.ResetDailyRewardState();
      LogInfo(std::string("CheckDailyreward ") + (player.GetUserDailyReward().claimed ? "True" : "False"));
      return SetNotifi(type, !player.GetUserDailyReward().claimed);
    case NotificationType::G1_levelUpReward: {
      const auto table = ConfigManager::Instance()->config_level_reward;
      return SetNotifi(type, table ? table->GetTotalRewardUnlocked(Profile().Level()) : 0);
    }
    case NotificationType::G2_onlineMode: return SetNotifi(type, isNew("PLAY_ONLINE_MODE"));
    case NotificationType::G2_leaderBoard: return SetNotifi(type, isNew("VIEW_LEADERBOARD"));
    // Kinds without a case keep the count they have, and nothing is announced.
    default: return;
  }
}

// ---- A dot

void NotifiControll::OnEnabled() {
  // Changes made while the dot was disabled went unheard, so it also reads the present count.
  NotificationsManager& news = NotificationsManager::Instance();
  news.NotifiChange.Add(this, &NotifiControll::OnChange);
  notiObj->SetActive(news.CountNotifi(type) > 0);
}
void NotifiControll::OnDisabled() {
  NotificationsManager::Instance().NotifiChange.Remove(this, &NotifiControll::OnChange);
}

void NotifiControll::OnChange(NotificationType changed, int count) {
  // A group's dot reacts to each of its kinds as well as to the total; SetNotifi's order makes the
  // total the one that stays.
  if (changed == type || (type == NotificationType::SONG_LIST && IsIn(kSongs, changed)) ||
      (type == NotificationType::SOCIAL && IsIn(kSocial, changed)))
    notiObj->SetActive(count > 0);
}

void SocialNotifiControll::OnFirstFrame() {
  using enum NotificationType;
  for (const NotificationType kind : {G2_treasureHunt, G2_onlineMode, G2_leaderBoard, G2_dailyReward})
    NotificationsManager::Instance().CheckNotifi(kind);
}

// ---- New songs

int CountNewSongs(const ConfigSongData& songs, SongListTabType tab) {
  const PlayerDataModel& player = Profile();
  const int level = player.Level();
  const auto isOnTab = [&](const ConfigSongDataItem& song) {
    // Tabs without a case count nothing. A negative levelUnlock belongs to PREMIUM and is kept out
    // of NORMAL.
    switch (tab) {
      case SongListTabType::NORMAL: return song.levelUnlock >= 0 && song.levelUnlock <= level;
      case SongListTabType::PREMIUM: return song.levelUnlock < 0;
      case SongListTabType::SONGS: return !song.IsSongPack();
      default: return false;
    }
  };
  // A song counts if it is on the tab, has one of three types, is within the level or bought, and
  // has no entry in SongData. At level 5, a song for level 8 is missing on NORMAL, and counts on
  // SONGS once it is bought. Purchases and plays are looked up by different ids, which must not be
  // swapped.
  return int(std::count_if(songs.begin(), songs.end(), [&](const auto& song) {
    return isOnTab(*song) &&
           (song->typeSong == "NORMAL" || song->typeSong == "HOT" || song->typeSong == "NEW") &&
           (song->levelUnlock <= level || player.song_buy.Has(song->IdToString())) &&
           !player.SongData().Has(song->GetCorrectSongId());
  }));
}

void NotificationController::OnEnabled() {
  using enum MessageBusType;
  for (const MessageBusType news : {PlayerDataSyncFinished, OnBuySong, SongListChanged})
    MessageBus::Hear(news, this, &NotificationController::OnNews);
  UpdateNotifications();
}

void NotificationController::UpdateNotifications() {
  const auto songs = ConfigManager::Instance()->configSongData();
  const int count = songs ? CountNewSongs(*songs, type) : 0;
  // Other tabs must not write here: G1_playSong is one shared count, and theirs would replace that
  // of all songs.
  if (type == SongListTabType::NORMAL || type == SongListTabType::SONGS)
    NotificationsManager::Instance().SetNotifi(NotificationType::G1_playSong, count);
  if (lblNotifications) ShowNumber(*lblNotifications, count);
}

// ---- A number that others send

void NotificationControllerUGUI::OnEnabled() {
  MessageBus::Hear(MessageBusType::ChangeNumberNotification, this, &NotificationControllerUGUI::OnNumber);
}

void NotificationControllerUGUI::OnNumber(Message& message) {
  const auto* const news = message.data.As<SonglistNotificationNumber>();
  // Without a label a number is dropped silently, and a message without one is logged as an error.
  if (!lblNotifications) return news ? void() : LogError("Missing lblNotification");
  if (!news) return lblNotifications->object().parent()->SetActive(false);
  const auto isAllSongs = [](SongListTabType tab) {
    return tab == SongListTabType::NORMAL || tab == SongListTabType::SONGS;
  };
  // NORMAL and SONGS stand for the same list here, so a number sent for either reaches both.
  if (news->songlistType == type || (isAllSongs(news->songlistType) && isAllSongs(type)))
    ShowNumber(*lblNotifications, news->numberNotification);
}
