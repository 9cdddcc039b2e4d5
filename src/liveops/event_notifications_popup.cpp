/*
 * Fills the rows of a popup about seasonal events and carries out what the player picks there.
 * Each EventPopupItem finds its start and end in two lists of the remote config, at the place that
 * its itemType gives, and then shows a notice, a countdown or neither. EventNotificationsPopup
 * starts a song or opens another scene. Its ShowSample writes dates into that same config before
 * it has the rows drawn anew.
 */
#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"
#include "session/time_helper.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// The numbers are used as indices: Box reads the first entry of both lists of dates, Safe the
// second. Another order here would give the rows each other's dates.
enum class ItemNotifiChristmas : int32_t { Box, Safe };
DESCRIBE_ENUM(ItemNotifiChristmas) {
  value("Box", ItemNotifiChristmas::Box);
  value("Safe", ItemNotifiChristmas::Safe);
}

// An event of a season: it is to come, or so much of it is left.
class EventPopupItem : public Component {
 public:
  ItemNotifiChristmas itemType = ItemNotifiChristmas::Box;  // its place in the lists of dates
  Ref<SceneObject> notifiTimeObj, timeCountdownObj;
  Ref<TextOrv> lbTimeLeft;

  // The row is worked out once each time it is enabled; nothing here renews it while it stays
  // open.
  void OnEnabled() override { ShowAt({TimeManager::Instance()->GetCurrentUSATimeServer().ticks}); }
  void ShowAt(LocalTime now);
};
DESCRIBE(EventPopupItem) {
  field("itemType", &EventPopupItem::itemType);
  field("notifiTimeObj", &EventPopupItem::notifiTimeObj).Required();
  field("timeCountdownObj", &EventPopupItem::timeCountdownObj).Required();
  field("lbTimeLeft", &EventPopupItem::lbTimeLeft).Required();
}

void EventPopupItem::ShowAt(LocalTime now) {
  constexpr int64_t kHour = 3600, kDay = 24 * kHour;
  const auto remote = ConfigManager::Instance()->configsFrb;
  const size_t place = size_t(itemType);
  // Both lists must reach this far, as they come from the config and may differ in length.
  // Otherwise both dates become now.
  const bool isKnown = place < remote->timeStartEvent.size() && place < remote->timeEndEvent.size();
  const LocalTime start = isKnown ? TimeHelper::ConvertStringToDate(remote->timeStartEvent[place], '/') : now;
  const LocalTime end = isKnown ? TimeHelper::ConvertStringToDate(remote->timeEndEvent[place], '/') : now;
  // At the very start the event still counts as to come. An unknown event has start equal to now,
  // so isKnown is needed here, while the countdown's strict comparisons already fail for it.
  notifiTimeObj->SetActive(isKnown && now <= start);
  timeCountdownObj->SetActive(now > start && now < end);
  const int64_t left = int64_t(end.SecondsSince(now));
  const std::string hours = std::to_string(left % kDay / kHour);
  lbTimeLeft->SetText(left < kDay ? FillText("EventHoursLeft", {hours, std::to_string(left % 60)})
                                  : FillText("EventDaysLeft", {std::to_string(left / kDay), hours}));
}

// Tells of a season's events, and leads to a song or to all of them.
class EventNotificationsPopup : public SSController {
 public:
  void PlayRandomSong();
  void GoSongLists();
  void ShowSample();
};
DESCRIBE(EventNotificationsPopup) {
  base<SSController>();
  method("PlayRandomSong", &EventNotificationsPopup::PlayRandomSong);
  method("GoSongLists", &EventNotificationsPopup::GoSongLists);
  method("ShowSample", &EventNotificationsPopup::ShowSample);
}

// One that the player has bought, else one that is open anyway.
void EventNotificationsPopup::PlayRandomSong() {
  const auto table = ConfigManager::Instance()->configSongData();
  // records.front() below needs at least one song.
  if (!table || table->isEmpty()) return;
  SongRow song = table->records.front();
  const PlayerDataModel& player = Profile();
  int id = 0;
  // The id stays 0 when nothing was bought or the drawn key is no number, and only then is a song
  // for the player's level drawn below. A bought id that the table lacks leaves the table's first
  // song.
  if (!player.song_buy.empty()) {
    const auto bought = std::next(player.song_buy.begin(), Dice().Range(0, int(player.song_buy.size())));
    id = Saturated(ParseInt(bought->first).value_or(0));
    const SongRow found = id > 0 ? table->GetSongDataItemById(id) : nullptr;
    if (found) song = found;
  }
  const auto open = id == 0 ? table->GetSongNormalWithLevel(player.Level()) : ConfigSongData::Songs();
  if (!open.empty()) song = open[size_t(Dice().Range(0, int(open.size())))];
  StartPlay({.song = song, .themes = song->ActionPhase, .right = PlayRight::Makers});
}

void EventNotificationsPopup::GoSongLists() {
  const auto screens = ::Cantrels::SceneManager::Instance();
  screens->CloseScene();
  screens->OpenScene(Scenes::MergeSceneUI_3);
}

// One is to come, of the other a day and some hours are left.
void EventNotificationsPopup::ShowSample() {
  // The rows read these lists again in ShowAt, so they must be replaced first, and they stay
  // replaced afterwards. At 17:30 on 24 December, Box still waits for the 26th, while Safe ends in
  // 30.5 hours and shows 1 day and 6 hours.
  const auto remote = ConfigManager::Instance()->configsFrb;
  remote->timeStartEvent = {"2026/12/26", "2026/12/1"};
  remote->timeEndEvent = {"2027/1/6", "2026/12/26"};
  for (EventPopupItem* const row : object().GetAllInChildren<EventPopupItem>())
    row->ShowAt(LocalTime::Of(2026, 12, 24, 17, 30));
}
