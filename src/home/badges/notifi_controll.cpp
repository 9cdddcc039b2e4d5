/*
 * Drives the dots and counters that point to something new. Dots listen to NotificationsManager
 * and light up when the count of their kind or group is above zero. Counters show a number: one
 * works it out from the song table and passes it on to the manager, the other takes it from
 * messages. Listeners are added on enabling and removed on disabling, so a component that is
 * enabled again must first read the present state where it can.
 */
#include "home/badges/notifi_controll.h"

#include "base/logging/log_v2.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"

DESCRIBE(NotifiControll) {
  field("type", &NotifiControll::type);
  field("notiObj", &NotifiControll::notiObj).Required();
}
DESCRIBE(SocialNotifiControll) {
  base<NotifiControll>();
}
DESCRIBE(NotificationController) {
  field("lblNotifications", &NotificationController::lblNotifications);
  field("type", &NotificationController::type);
}
DESCRIBE(NotificationControllerUGUI) {
  field("lblNotifications", &NotificationControllerUGUI::lblNotifications);
  field("type", &NotificationControllerUGUI::type);
}

namespace {

void ShowCount(const Ref<Label>& label, int count) {
  if (!label) return;
  // The parent goes along with the number, so at zero no empty bubble stays; the old text remains
  // in it, unseen.
  label->object().parent()->SetActive(count > 0);
  if (count > 0) label->SetText(std::to_string(count));
}

// These two tabs stand for the same whole list, so they share one number in the manager and accept
// each other's messages.
bool ListsAllSongs(SongListTabType tab) {
  return tab == SongListTabType::NORMAL || tab == SongListTabType::SONGS;
}

}  // namespace

void NotifiControll::OnEnabled() {
  NotificationsManager& badges = NotificationsManager::Instance();
  badges.NotifiChange.Add(this, &NotifiControll::OnCounted);
  // The event tells of changes only, so the count so far is fetched once.
  notiObj->SetActive(badges.CountNotifi(type) > 0);
}
void NotifiControll::OnDisabled() {
  NotificationsManager::Instance().NotifiChange.Remove(this, &NotifiControll::OnCounted);
}
void NotifiControll::OnCounted(NotificationType changed, int count) {
  // A group's dot also hears its single kinds. If one drops to 0 while another still has 2, the
  // dot goes out and is lit again at once, as SetNotifi sends the group's sum last.
  if (IsCountedIn(changed, type)) notiObj->SetActive(count > 0);
}

void SocialNotifiControll::OnFirstFrame() {
  using enum NotificationType;
  // Each answer comes back through NotifiChange, so this dot needs no update of its own here.
  for (const NotificationType kind : {G2_treasureHunt, G2_onlineMode, G2_leaderBoard, G2_dailyReward})
    NotificationsManager::Instance().CheckNotifi(kind);
}

int CountNewSongs(const ConfigSongData& songs, SongListTabType tab) {
  PlayerDataService& player = *PlayerDataService::Instance();
  const PlayerDataModel& profile = player.GetPlayerData();
  const int level = profile.Level();
  int count = 0;
  for (const ConfigSongData::Row& song : songs.records) {
    // A negative levelUnlock marks a premium song. At level 5 a song with 3 belongs to NORMAL, one
    // with 7 does not, and one with -1 is PREMIUM. SONGS takes any level but no type with PACK in
    // its name; other tabs count nothing.
    const bool isOfTab = tab == SongListTabType::NORMAL    ? song->levelUnlock >= 0 && song->levelUnlock <= level
                         : tab == SongListTabType::PREMIUM ? song->levelUnlock < 0
                         : tab == SongListTabType::SONGS   ? EnumName(song->Types_S()).find("PACK") == std::string_view::npos
                                                           : false;
    if (!isOfTab || (song->typeSong != "NORMAL" && song->typeSong != "HOT" && song->typeSong != "NEW")) continue;
    // Matters for SONGS, since NORMAL has already kept to the level: at level 5 a song with 7
    // counts only if it was bought.
    if (song->levelUnlock > level && !player.IsSongPurchased(song->IdToString())) continue;
    PlayerDataModel::SongRecord record;
    // Adds 1 where no record of the song is found; the record itself isn't used.
    count += !profile.GetPlayerSongData(song->GetCorrectSongId(), record);
  }
  return count;
}

void NotificationController::OnEnabled() {
  MessageBus::Subscribe(MessageBusType::LogedIntoServer, this, &NotificationController::UpdateNotifications);
  MessageBus::Subscribe(MessageBusType::OnBuySong, this, &NotificationController::UpdateNotifications);
  Update();
}
void NotificationController::OnDisabled() {
  MessageBus::Unsubscribe(MessageBusType::LogedIntoServer, this, &NotificationController::UpdateNotifications);
  MessageBus::Unsubscribe(MessageBusType::OnBuySong, this, &NotificationController::UpdateNotifications);
}

void NotificationController::Update() {
  const auto songs = ConfigManager::Instance()->configSongData();
  // Without a table the counter stays as it is, rather than claim that nothing is new.
  if (!songs) return;
  const int count = CountNewSongs(*songs, type);
  // A premium counter keeps its number to itself, or it would overwrite that of the whole list.
  if (ListsAllSongs(type)) NotificationsManager::Instance().SetNotifi(NotificationType::G1_playSong, count);
  ShowCount(lblNotifications, count);
}

void NotificationControllerUGUI::OnEnabled() {
  MessageBus::Subscribe(MessageBusType::ChangeNumberNotification, this, &NotificationControllerUGUI::OnChanged);
}
void NotificationControllerUGUI::OnDisabled() {
  MessageBus::Unsubscribe(MessageBusType::ChangeNumberNotification, this, &NotificationControllerUGUI::OnChanged);
}
void NotificationControllerUGUI::OnChanged(Message& message) {
  const auto* const news = message.data.As<SonglistNotificationNumber>();
  if (!news) {
    if (!lblNotifications) LogV2::LogError("Missing lblNotification");
    // A message without a number hides the counter.
    return ShowCount(lblNotifications, 0);
  }
  // A counter for NORMAL also takes a number sent for SONGS, and the other way round.
  if (news->songlistType == type || (ListsAllSongs(news->songlistType) && ListsAllSongs(type)))
    ShowCount(lblNotifications, news->numberNotification);
}
