#pragma once

#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/songs/config_song_data.h"

// What the next songs are chosen by. What the player has played comes from the profile.
struct SuggestionWish {
  using Song = ConfigSongData::Row;
  std::span<const Song> shown;         // the list that the player came from
  std::vector<Song> recommended = {};  // by the content service, after this song
  bool isAlbum = false;                // that goes before the songs that the player has opened
  size_t most = 10;                    // without a limit they are only new ones
  bool areFree = false;                // a gift to a new player
  const ConfigSongDataItem* played = nullptr;
  std::optional<std::pair<int, std::string>> today;  // number and content id of today's song
  std::vector<int> promoted;
  int promotedAt = 0;
};

// The songs to play next: opened ones that were never played, then new ones, and known ones where those don't
// suffice. The very first is one that the player can play. Today's song is the second, promoted ones have a
// place of their own.
std::vector<SuggestionWish::Song> SuggestSongs(const ConfigSongData& table, const SuggestionWish& wish);
// Which of them is the next: the first, but the last where all are open to everybody. None of none.
size_t FirstSuggestion(const std::vector<SuggestionWish::Song>& songs);
