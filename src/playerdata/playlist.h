#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/described.h"
#include "engine/data/value_type.h"
#include "engine/time/date.h"

namespace Orvane::Playlist {

// Songs that belong together: the player's own lists, the favourites and those that come with the game.
struct Playlist {
  std::string id, name;
  int iconIndex = 0;
  std::string iconUrl, widecardUrl;
  std::vector<std::string> songIds;  // in the order of play, each once
  bool isFavorite = false;
  engine::LocalTime timeCreated;
  std::string originalId;     // of the shared playlist that it was saved from, or ""
  bool IsPersistent = false;  // comes with the game and is never stored

  bool IsSongInPlaylist(std::string_view songId) const;
  bool AddSong(std::string_view songId);     // false: it is there already
  bool RemoveSong(std::string_view songId);  // false: it isn't there

 private:
  DESCRIBED;
  engine::WrittenDate WrittenTime() const;
  void SetWrittenTime(engine::WrittenDate time);
};

struct PlaylistEventArgs {
  enum class EventType : int32_t {
    LOAD,
    CREATE,
    RENAME,
    DELETE,
    ADD_SONG,
    REMOVE_SONG,
    FAVORITE_CHANGE,
    SET_SONG_PLAYED,
  };
  std::vector<std::shared_ptr<Playlist>> playlists;
  std::shared_ptr<Playlist> lastUpdatedPlaylist;  // or none
  EventType eventType = EventType::LOAD;
};

extern const engine::ValueType::Other kPlaylistValue;

}  // namespace Orvane::Playlist

template <>
inline constexpr auto engine::kOther<Orvane::Playlist::Playlist> = &Orvane::Playlist::kPlaylistValue;
