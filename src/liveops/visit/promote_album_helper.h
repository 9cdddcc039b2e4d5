#pragma once

#include <memory>
#include <string>
#include <vector>

// An album that is shown to the player more than others.
struct PromoteAlbumConfig {
  bool enable = false;
  std::string albumId;
  std::vector<int> songStart, level;  // at so many starts, or at these levels, it is due once more; ascending
  int promoteResultPosition = 3;
  std::string youtubeUrl, spotifyUrl;
  std::string url;  // of the table of albums that comes with it
};

// Two albums can be promoted: to who takes part in the experiment with it, or to all.
struct PromoteAlbumHelper {
  static constexpr const char *ZEZUDIDOR = "46", *GLIM_BURROW = "45";

  static bool IsActiveZezudidorAlbum();
  static bool IsActiveGlimburrowAlbum();
  static std::shared_ptr<const PromoteAlbumConfig> GetAlbumConfig(const std::string& albumId);  // or none

  // Whether the player has come to a number at which it is due. Each counts once, also one that was passed.
  static bool CheckSongStart(const std::string& albumId, int songStart);
  static bool CheckLevel(const std::string& albumId, int level);
  static int ShowAlbumShownSongStartCount(const std::string& albumId, bool add = false, int numAdd = 1);
  static int SetShowAlbumShownLevelCount(const std::string& albumId, bool add = false, int numAdd = 1);

  static bool HasShownAlbum(const std::string& albumId);
  static void SetShowAlbum(const std::string& albumId);
};
