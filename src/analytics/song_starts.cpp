/*
 * Keeps the counts of started songs. Most lie in the preferences and go through CountPreference;
 * the plays of each song live in memory for one run.
 */
#include "analytics/song_starts.h"

#include "base/preference_keys.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "game.h"

SongStarts& songStarts() {
  return PerRun<SongStarts>();
}

int CountPreference(const char* key, bool addOne) {
  // The bool adds as 0 or 1, so without addOne this only reads.
  const int count = preferences().GetInt(key) + addOne;
  if (addOne) preferences().SetInt(key, count);
  return count;
}

int SongStarts::Total(bool addOne) {
  const int total = CountPreference(PreferenceKey::kSongStarts, addOne);
  if (addOne) preferences().Save();
  return total;
}
int SongStarts::Unique(bool addOne) {
  return CountPreference("song_unlock", addOne);
}
int SongStarts::UniqueSpecial() {
  return CountPreference("Song_start_unique_special");
}
int SongStarts::UniqueNormal() {
  return CountPreference("Song_start_unique_normal");
}
int SongStarts::UniqueRecommended(bool addOne) {
  return CountPreference("Song_start_unique_recommend", addOne);
}

namespace {
constexpr const char* kPlayedInDay = "song_played_day";
}

// Year, day of the year (three digits) and count (three digits) in one number.
int SongStarts::PlayedInDay() {
  const LocalTime now = Time().LocalNow();
  // Day 45 of 2024 is 2024045; after seven songs the kept number is 2024045007. Dividing by 1000
  // gives the day, the remainder the count.
  const int today = now.Parts().year * 1000 + now.DayOfYear();
  const int kept = preferences().GetInt(kPlayedInDay);
  if (kept / 1000 == today) return kept % 1000;
  // Another day is kept, so today starts at 0.
  preferences().SetInt(kPlayedInDay, today * 1000);
  return 0;
}
void SongStarts::AddPlayedInDay() {
  if (PlayedInDay() == 999) return;  // the next would be another day
  // Relies on PlayedInDay above having moved the kept number to today.
  CountPreference(kPlayedInDay);
}

int SongStarts::PlaysOf(int song, bool isResultScreen) {
  int& count = plays_[song];
  // A first call counts even from the result screen, so the answer is at least 1.
  if (count == 0 || !isResultScreen) ++count;
  return count;
}
