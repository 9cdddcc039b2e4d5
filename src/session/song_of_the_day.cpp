/*
 * Picks the song that is lent to the player today and tells listeners when it may have changed. A
 * new day, another player or the end of the song's time leads to RefreshSOTD, which starts a
 * routine that checks once and then fires OnSetSOTD. A live event comes first; else the song is
 * drawn for the player's day and kept in the profile's sotdList, so that the same day gives the
 * same song after a restart.
 */
#include "session/song_of_the_day.h"

#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/session_questions.h"
#include "session/song_lock.h"

DESCRIBE(SongOfTheDay) {}

namespace {

// Either the number or the content id is enough. Numbers below 1 and blank content ids match
// nothing, so two songs without them are not taken for the same.
bool IsSong(const SongOfTheDay::SongId& named, int id, std::string_view qrdId) {
  if (id > 0 && id == named.first) return true;
  return !Trim(qrdId).empty() && qrdId == named.second;
}

}  // namespace

void SongOfTheDay::OnFirstFrame() {
  TimeManager::Instance()->OnNewDay.Add(this, [this](LocalTime) { RefreshSOTD(); });
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { RefreshSOTD(); });  // each player has their own
}

void SongOfTheDay::OnPaused(bool paused) {
  // Coming back arms the test in OnFrame, while pausing leaves it as it is. Thus a time that ran
  // out meanwhile is noticed on the next frame.
  endsByItself_ |= !paused;
}

// No timer waits for the end: the device may sleep over it, and the clock may be put back.
void SongOfTheDay::OnFrame() {
  if (!endsByItself_ || TimeManager::Instance()->GameTime() <= endOfSOTD) return;
  // Disarmed before the refresh, or each frame would start another one while the routine still
  // waits.
  endsByItself_ = false;
  RefreshSOTD();
}

bool SongOfTheDay::IsSongOfTheDay(std::string_view qrdId, int id) const {
  return songOfTheDayID && IsSong(*songOfTheDayID, id, qrdId);
}

Routine SongOfTheDay::CheckSongOfTheDay() {
  // The flag is set before the first wait, so a second call during it returns at once.
  if (std::exchange(isSOTDChecked_, true)) co_return;
  const auto areSongsThere = [] { return ConfigManager::Instance()->configSongData() != nullptr; };
  co_await Until(areSongsThere);
  // Cleared before the early returns below, so a child or a player without network has no song of
  // the day.
  songOfTheDayID.reset();
  if (!whoPlays().IsGrownUp()) co_return;  // a child's table would bring another
  if (NetworkReachability() == Reachability::None) co_return;
  const std::optional<SOTDFeature> event = AskedBySession().songOfTheDayFeature();
  if (event && !event->songs.empty() && event->countdown > 0) {
    TakeSongOfEvent(*event);
  } else if (ConfigManager::Instance()->configSOTD().enabled) {
    TakeSongOfPlayersDay();
  }
}

void SongOfTheDay::TakeSongOfEvent(const SOTDFeature& event) {
  sotdPosition = event.position;
  // With 60 seconds a song and 150 passed this is 2.5, so the turn is 2, the third song, and it
  // ends 180 seconds after the start. At exactly 120 the second song still holds, which agrees
  // with OnFrame. After the last song the list begins again.
  const double passed = TimeManager::Instance()->GameTime().SecondsSince(event.start) / event.countdown;
  const double turn = std::max(std::ceil(passed) - 1, 0.0);
  endOfSOTD = event.start.AddSeconds((turn + 1) * event.countdown);
  const ConfigSongDataItem& song = *event.songs[size_t(std::fmod(turn, double(event.songs.size())))];
  songOfTheDayID = {song.id, song.qrdID};
  endsByItself_ = true;
}

void SongOfTheDay::TakeSongOfPlayersDay() {
  PlayerDataModel& player = Profile();
  const auto clock = TimeManager::Instance();
  const LocalTime today = clock->GameTime().Date();
  LocalTime firstDay = player.FirstDateSOTD().value_or(today).Date();
  int day = int((today.ticks - firstDay.ticks) / kTicksPerDay);
  // After a single song a month has passed: the clock of the first start was wrong. The days are counted
  // anew, and that song keeps its date.
  if (player.sotdList.size() == 1 && day > 30) {
    const auto [its, song] = *player.sotdList.begin();
    player.sotdList = {};
    // With the song at day 0 and today at day 400, the song moves to -400 and today becomes day 0.
    player.sotdList.Set(its - std::exchange(day, 0), song);
    firstDay = today;
  }
  player.SetFirstDateSOTD(firstDay);
  endOfSOTD = clock->GetEndOfDay();
  const std::string* const known = player.sotdList.Find(day);
  songOfTheDayID = known ? PlayerDataModel::ReadSongId(*known) : std::nullopt;
  // A stored text that cannot be read counts as none, and the new draw replaces it.
  if (songOfTheDayID || !SetSOTD(day)) return;
  player.sotdList.Set(day, std::to_string(songOfTheDayID->first) + "|" + songOfTheDayID->second);
  player.NeedSave();
}

// Prefers the song promoted for this day, if it is among the candidates and not open yet, and else
// draws one. Returns false, with songOfTheDayID untouched, when there is nothing to lend.
bool SongOfTheDay::SetSOTD(int daydiff) {
  const auto take = [this](const ConfigSongDataItem& song) {
    songOfTheDayID = {song.id, song.qrdID};
    return true;
  };
  std::vector<SongRow> songs;
  for (const SongRow& song : *ConfigManager::Instance()->configSongData()) {
    if (song->availableForSOTD == 1 && song->levelUnlock < 0) songs.push_back(song);
  }
  const auto& promoted = ConfigManager::Instance()->configSOTD().promotedByDaydiff;
  if (const auto named = promoted.find(daydiff); named != promoted.end()) {
    for (const SongRow& song : songs) {
      if (song->qrdID == named->second && !IsOpenEveryDay(*song)) return take(*song);
    }
  }
  // Counted before the filter: 40 candidates allow draws on days 0 to 39. The cast keeps the
  // comparison signed, since the day is negative when the clock stands before the first day.
  if (daydiff >= int(songs.size())) return false;

  const PlayerDataModel& player = Profile();
  // Out go songs that are open anyway, that were lent on another day, or that the player has a
  // score in.
  std::erase_if(songs, [&player](const SongRow& song) {
    if (IsOpenEveryDay(*song)) return true;  // there is nothing to lend
    for (const auto& [day, text] : player.sotdList) {
      const auto earlier = PlayerDataModel::ReadSongId(text);
      if (earlier && IsSong(*earlier, song->id, song->qrdID)) return true;
    }
    PlayerDataModel::SongRecord record;
    return player.GetPlayerSongData(song->GetCorrectSongId(), record) && record && record->score >= 0;
  });
  return !songs.empty() && take(*songs[size_t(Dice().Range(0, int(songs.size())))]);
}

Routine SongOfTheDay::WaitForSOTDBeforeFireEvent() {
  co_await CheckSongOfTheDay();
  OnSetSOTD(songOfTheDayID);
}

void SongOfTheDay::RefreshSOTD() {
  // CheckSongOfTheDay would return at once with the flag still set. The old routine is stopped so
  // that only the new one announces.
  isSOTDChecked_ = false;
  StopRoutine(refreshing_);
  refreshing_ = StartRoutine(WaitForSOTDBeforeFireEvent());
}
