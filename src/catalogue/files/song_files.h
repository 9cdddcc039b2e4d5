#pragma once

#include <string>
#include <string_view>

constexpr const char* kCachedSongs = "cached_songs";  // the shipped files that are played

// Finds a song's file on the device and leads `url` to it; else `url` stays, for a download. A file that
// ships with the game, in that folder of its resources or among all its songs, is copied to the player's folder the
// first time.
bool FindSongFile(std::string_view shippedFolder, const std::string& fileName, int version, std::string& url);

// `versionNoteData` and `versionAudioFile`: a file's content as a number from 1 to 2^23.
int ContentVersion(std::string_view bytes);
