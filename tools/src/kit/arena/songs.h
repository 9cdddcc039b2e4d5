#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/json.h"
#include "kit/library/shelf.h"

namespace arena {

// The songs that battles can be about: those that ship with the game, and those that the arena lends out.
class Songs {
 public:
  // Below the project's folder, and where players get the files of the second.
  static constexpr const char *kShipped = "/build/content", *kLent = "/build/library/content",
                              *kPlace = "/media/";
  Songs(const std::string& project, const std::string& address);

  using Song = std::shared_ptr<ConfigSongDataItem>;
  std::vector<Song> all;
  std::vector<Song> ForLevel(int64_t level) const;  // the slowest at first, all in the end
  Shelf shelf;                                      // the same, as a content service knows them

  // The same as a song table. The first of the lent ones open by shards alone.
  static constexpr int kForShards = 3;
  std::string TableForPlayers() const;

  // As a room tells of it; and the way back, none for a song of somebody's own.
  static engine::Json Describe(const ConfigSongDataItem& song);
  Song Find(const engine::Json& described) const;

  // When the song's tiles are to be pressed, in seconds of its sound. The last moment is its end.
  const std::vector<float>& TilesOf(const Song& song);
  // That a described song can have given after so many seconds.
  int64_t MostPoints(const engine::Json& described, double seconds);

 private:
  std::string project_, shipped_, lent_, address_;
  std::map<Song, std::vector<float>> tiles_;
};

}  // namespace arena
