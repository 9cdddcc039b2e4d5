#pragma once

#include <memory>

#include "playerdata/playlist.h"

namespace Orvane::Playlist {

// A playlist as a short text that players can pass on: its name, songs and face.
class CompressedPlaylist {
 public:
  static constexpr int CURRENT_COMPRESS_VER = 1;

  CompressedPlaylist() = default;
  explicit CompressedPlaylist(const Playlist& playlist);

  std::string ToJson() const;
  // Outside text: what isn't one has no data.
  static CompressedPlaylist FromJson(std::string_view text);
  std::shared_ptr<Playlist> Decompress() const { return DecompressV1(); }  // or none
  std::shared_ptr<Playlist> DecompressV1() const;

  int version = 0;
  std::string data;
};

}  // namespace Orvane::Playlist
