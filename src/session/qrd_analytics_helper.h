#pragma once

#include <string>

// What goes wrong with a song's files, and which songs are chosen. Only plays of one's own count.
struct QRDAnalyticsHelper {
  static void GetMp3Fail(const std::string& songName, const std::string& reason);
  static void GetMIDIFail(const std::string& songName, const std::string& reason);
  static void SongClick(const std::string& songName, const std::string& unlockType,
                        const std::string& location);
};
