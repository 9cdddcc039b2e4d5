#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "content/records.h"

// A song of the content service as a row: that of the main table where it has the song, else a new one, which
// belongs to no table. None for a song whose parameters don't read; the log says why.
std::shared_ptr<ConfigSongDataItem> RowOfContentSong(const Music::QRD::SongData& song, bool lendsGenreCover);
// The same on the page of a genre, which becomes the row's own.
std::shared_ptr<ConfigSongDataItem> RowOfContentSong(const Music::QRD::SongData& song,
                                                     const std::string& genre, bool lendsGenreCover);
