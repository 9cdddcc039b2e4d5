#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "content/records.h"
#include "content/sdk_utils.h"

namespace Music::QRD {

// Values from afar that take the place of songs' own parameters.
class SongOverrides {
 public:
  // A line for each song below the names of the columns. None when a line ends before its id.
  static std::optional<SongOverrides> ReadFromText(const std::string& text, Delimiter delimiter,
                                                   const std::string& idColumn);

  static std::optional<SongOverrides> ReadFromJson(const std::string& text);  // of a SongParamConfig

  size_t SongCount() const { return byId_.size(); }
  const std::string& ContentHash() const { return hash_; }
  int ContentSize() const { return size_; }

  // Answers how many of the songs had one of the parameters before.
  template <class Song>
  int Apply(std::vector<Song>& songs) const {
    return int(std::ranges::count_if(songs, [this](Song& song) { return Apply(song); }));
  }
  template <class Song>
  bool Apply(Song& song) const {
    const auto found = byId_.find(song.id);
    return found != byId_.end() && ReplaceSongParam(found->second, song.song_params);
  }

 private:
  // Of two for a song the later counts, and a warning tells of it.
  void Take(const std::string& id, std::vector<SongParam> params, const char* warning);
  static bool ReplaceSongParam(const std::vector<SongParam>& changes, std::vector<SongParam>& params);

  std::unordered_map<std::string, std::vector<SongParam>> byId_;
  std::string hash_;
  int size_ = 0;
};

}  // namespace Music::QRD
