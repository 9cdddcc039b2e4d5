#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane::Playlist {

// A playlist that comes with the game.
struct PersistentPlaylist {
  int position = 0;
  std::string name;
  std::vector<std::string> songIds;
  int avatarId = 0;
  std::string avatarUrl, widecardUrl;
};

// Its table is read in a way of its own: plain letters only, and the first empty line is its end.
class ConfigPersistentPlaylist {
 public:
  static std::string FileName();  // as it is kept on the device, in the present version

  void ManualParse(std::string_view text);
  const std::vector<PersistentPlaylist>& GetSortedPlaylists() const { return records; }

 private:
  std::vector<PersistentPlaylist> records;
};

}  // namespace Orvane::Playlist
