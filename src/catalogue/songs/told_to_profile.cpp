// What the profile knows of songs.
#include "catalogue/songs/config_song_data_item.h"
#include "game.h"
#include "playerdata/profile_neighbours.h"

namespace {

SongFacts FactsOf(const ConfigSongDataItem& song) {
  return {.id = song.id,
          .qrdID = song.qrdID,
          .key = song.GetCorrectSongId(),
          .name = song.songName,
          .artistId = song.artistId,
          .genres = song.SongGenres(),
          .levelUnlock = song.levelUnlock,
          .isLevel = song.Types_S() == SongTypes::LEVEL,
          .isOpenedByVideo = song.UnlockWithVideo()};
}

SongRow CopyOf(const ConfigSongDataItem& song, int levelUnlock) {
  SongRow copy = song.Clone();
  copy->levelUnlock = levelUnlock;
  return copy;
}

[[maybe_unused]] const bool registered = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().song = FactsOf;
  AskedByProfile().copySong = CopyOf;
});

}  // namespace
