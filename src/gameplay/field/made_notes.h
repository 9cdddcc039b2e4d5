#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "charts/note_data.h"

// A song with every kind of note on it, for the field alone: charts have only some of them at a time. It lies
// on the sound of a song of the catalogue, beat by beat. None without that song.
struct MadeSong {
  std::shared_ptr<ConfigSongDataItem> song;
  Cantrel::NoteList notes;

  // For a play that begins now.
  const Cantrel::NoteList& TakeNotes() const;

  static std::optional<MadeSong> Read(const std::vector<std::shared_ptr<ConfigSongDataItem>>& catalogue);
};
