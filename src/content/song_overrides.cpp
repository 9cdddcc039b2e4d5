/*
 * Turns a table of songs' parameters, from delimited text or JSON, into a map by song id that can
 * be laid over the songs' own values. Both readers record the hash and UTF-16 length of the whole
 * text and hand each song to Take. ReplaceSongParam then merges one entry into a song.
 */
#include "content/song_overrides.h"

#include <chrono>

#include "engine/data/describe.h"
#include "engine/data/text.h"

namespace Music::QRD {

std::optional<SongOverrides> SongOverrides::ReadFromText(const std::string& text, Delimiter delimiter,
                                                         const std::string& idColumn) {
  const auto begun = std::chrono::steady_clock::now();
  const char separator = delimiter == Delimiter::Comma ? ',' : '\t';
  const auto cellsOf = [separator](std::string_view line) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    return Split(line, separator);
  };
  SongOverrides read;
  read.hash_ = Utils::GetHashSHA(text);
  read.size_ = int(LengthUtf16(text));
  const std::vector<std::string> lines = Split(text, '\n'), names = cellsOf(lines[0]);
  const size_t id = size_t(std::ranges::find(names, idColumn) - names.begin());
  // A text without the id column gives an empty table that still carries its hash and size, not a
  // failure.
  if (id == names.size()) return read;
  for (size_t i = 1; i < lines.size(); ++i) {
    if (Trim(lines[i]).empty()) continue;
    const std::vector<std::string> cells = cellsOf(lines[i]);
    // A line too short to reach the id voids the whole text, while one with a blank id is only
    // skipped.
    if (id >= cells.size()) return std::nullopt;
    if (Trim(cells[id]).empty()) continue;
    std::vector<SongParam> params;
    // Cells beyond the last column name are dropped, and missing ones give no parameter.
    for (size_t k = 0; k < std::min(cells.size(), names.size()); ++k) {
      if (k != id) params.push_back({names[k], cells[k]});
    }
    read.Take(cells[id], std::move(params), "Duplicate qrdId: ");
  }
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begun;
  QRDDebug::Log("SongCSVReader, num of songId: " + std::to_string(read.SongCount()) +
                ", read time: " + ToText(taken.count(), 3) + "s");
  return read;
}

std::optional<SongOverrides> SongOverrides::ReadFromJson(const std::string& text) {
  SongParamConfig table;
  if (!ReadJsonText(text, table)) return std::nullopt;
  SongOverrides read;
  read.hash_ = Utils::GetHashSHA(text);
  read.size_ = int(LengthUtf16(text));
  for (ParamConfig& song : table.configs)
    read.Take(song.id, std::move(song.song_params), "Dupplicate qrdSongId: ");
  return read;
}

void SongOverrides::Take(const std::string& id, std::vector<SongParam> params, const char* warning) {
  QRDDebug::WarningIf(byId_.contains(id), warning + id);
  byId_[id] = std::move(params);
}

// With a=1 in the song, changes a=2 and b=3 give a=2, b=3 and true; b=3 alone is added and gives
// false.
bool SongOverrides::ReplaceSongParam(const std::vector<SongParam>& changes, std::vector<SongParam>& params) {
  bool wasThere = false;
  for (const SongParam& change : changes) {
    const auto found = std::ranges::find(params, change.key, &SongParam::key);
    if (found == params.end()) {
      params.push_back(change);
    } else {
      found->value = change.value;
      wasThere = true;
    }
  }
  return wasThere;
}

}  // namespace Music::QRD
