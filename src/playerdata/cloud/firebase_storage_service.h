#pragma once

#include <functional>
#include <string>

// Files that players pass on to each other, at the address "storageBaseUrl" of the settings. Without one they
// stay in the player's folder, so that a link works on the same device.
struct FirebaseStorageService {
  static bool ReachesOthers();
  // Each calls back in a later frame. An id is outside text: only the form that playlists have is taken.
  static void UploadPlaylist(const std::string& id, std::string bytes, std::function<void(bool)> done = {});
  // "" for none.
  static void DownloadPlaylist(const std::string& id, std::function<void(const std::string&)> done);

  // What a device's log said, for the game's developers.
  static std::string Compress(const std::string& text);
  static void UploadRemoteLogs(const std::string& device, std::string bytes,
                               std::function<void(bool)> done = {});
};
