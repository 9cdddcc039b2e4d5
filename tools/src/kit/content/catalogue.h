#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/songs/score.h"

namespace kit {

// By which tables and texts know an artist: "erik-satie".
std::string ArtistId(const std::string& artist);
// `versionNoteData` and `versionAudioFile`: a file's content as a number from 1 to 2^23.
int ContentVersion(std::string_view bytes);

// What the game's tables say about the songs, written from the songs themselves.
class Catalogue {
 public:
  struct Entry {
    songs::Song song;
    std::string file;  // its text
    int chartVersion = 0, soundVersion = 0;
  };
  // Throws a Fault for what would get lost in the game: two songs with one id, a title with a tab or with
  // "tutorial" in it, a genre with a blank.
  explicit Catalogue(std::vector<Entry> entries);

  // Song tables of 48 columns: of all but lessons in the order in which players get to them, or of those with
  // these names. `place` is told when one is unknown.
  std::string Songs() const;
  std::string Songs(const std::vector<std::string>& names, const std::string& place) const;
  // Of those that a short list names, open to everybody.
  std::string FreeSongs(const std::string& file, std::string_view text) const;
  std::string Artists() const;
  std::string Genres() const;       // as the row of discovery reads them
  std::string GenreConfig() const;  // and with all their pictures
  std::string Versions() const;     // of each song's files, by their names
  // From short lists; see the files in assets/tables for what they hold.
  std::string Albums(const std::string& file, std::string_view text) const;
  std::string Playlists(const std::string& file, std::string_view text) const;

 private:
  const Entry& Find(const std::string& name, const std::string& place) const;
  std::string Row(const Entry& entry) const;
  std::vector<std::string> GenreNames() const;
  // With ";" between them: numbers, or the ids that the content service has.
  std::string Ids(const std::vector<std::string>& names, size_t from, const std::string& place,
                  bool ofContent = false) const;

  std::vector<Entry> entries_;  // by id
};

// The level table from lines "up to LEVEL needed POINTS".
std::string LevelTable(const std::string& file, std::string_view text);
std::string PlaylistIconTable(const std::string& file, std::string_view text);
// Some of the players whom one meets in the arena, for a week.
std::string OpponentTable(const std::string& file, std::string_view text);

}  // namespace kit
