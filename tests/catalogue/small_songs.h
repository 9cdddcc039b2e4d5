#pragma once

#include <map>
#include <string>
#include <vector>

#include "catalogue/songs/config_song_data.h"

// The cells of a song's line that matter, by column.
using SongCells = std::map<int, std::string>;

// A song table's text with these lines below its header.
inline std::string SongTable(const std::vector<SongCells>& songs) {
  std::string text = "id\tsongName\n";
  for (const SongCells& cells : songs) {
    for (int column = 0; column < 48; ++column) {
      const auto cell = cells.find(column);
      text += (cell == cells.end() ? "" : cell->second) + "\t";
    }
    text += "\n";
  }
  return text;
}

inline std::shared_ptr<ConfigSongData> Songs(const std::vector<SongCells>& songs) {
  auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(SongTable(songs));
  return table;
}

// "1 5 7"
inline std::string Ids(std::span<const ConfigSongData::Row> songs) {
  std::string ids;
  for (const auto& song : songs) ids += (ids.empty() ? "" : " ") + song->GetCorrectSongId();
  return ids;
}
