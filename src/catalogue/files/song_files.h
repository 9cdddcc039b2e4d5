#pragma once

#include <string>
#include <string_view>

constexpr const char* kCachedSongs = "cached_songs";  // the shipped files that are played

// Finds a song's file on the device and leads `url` to it; else `url` stays, for a download. It lies in the
// player's folder, or ships with the game: in that folder of its resources, or among all its songs.
bool FindSongFile(std::string_view shippedFolder, const std::string& fileName, int version, std::string& url);
// The same for a file that is wanted now. One that ships is copied to the player's folder, in the background.
bool TakeSongFile(std::string_view shippedFolder, const std::string& fileName, int version, std::string& url);
// One that can't be read is fetched anew the next time; the game's own files stay. Any thread.
void DropSongFile(const std::string& path);
