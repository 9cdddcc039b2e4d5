#include "analytics/song_starts.h"

#include "engine/files/preferences.h"
#include "game.h"

SongStarts& songStarts() {
  return PerRun<SongStarts>();
}

int CountPreference(const char* key, bool addOne) {
  const int count = preferences().GetInt(key) + addOne;
  if (addOne) preferences().SetInt(key, count);
  return count;
}

int SongStarts::Total(bool addOne) {
  const int total = CountPreference("song_start_total", addOne);
  if (addOne) preferences().Save();
  return total;
}
int SongStarts::Unique(bool addOne) {
  return CountPreference("song_unlock", addOne);
}
int SongStarts::UniqueSpecial() {
  return CountPreference("Song_start_unique_special");
}
