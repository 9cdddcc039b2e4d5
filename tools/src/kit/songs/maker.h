#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kit/songs/score.h"

// From a song's text to its chart and its sound. Everything here may run for several songs at once.
//
// A song's text begins with what its row says (title, artist, id, level, unlock, ...), its time (tempo in
// quarters a minute, bars 6/8, unit 1/16 for the length of a note that states none), its chart (main, main2
// or old) and its scroll. Its key is that of its last chord, or the one it says: "key F#m". Then come the
// players:
//
//   part left piano from C2 level -4 pan -20 ring      "ring" holds the pedal, "from" is for figures
//
// The first part has the tiles. The music follows in sections, three of them, each with a star at its end and
// perhaps a speed of its own; passages divide them further. A line of a passage is a part with its notes (see
// notation.h), or one of these:
//
//   melody C5 D E F | G:4        left play waltz | play b 2 3 2      bells copy melody 12
//   harmony Am | F G7:3 - | .    chords, from which figures are played and the melody is checked; "-" holds
//   on
//                                the one before, "." is none
//   harmony F#m/A!               over this one the melody is the composer's own and isn't checked
//   taps 1/8  holds 1/2          what is a tile unmarked: notes on that grid; held from that length
//   dynamic mf  mood 2  motif    "motif" keeps the lanes of a theme the same wherever it returns
//   pickup 1  last 5             units of a first and a last bar that aren't full
//   tiles PART  support PART     other parts for the tiles, or several, and for those of the other hand
//
// "passage Again like Theme" has every line of Theme that it doesn't write anew.
namespace songs {

// Reads assets/songs/NAME.song. What is wrong is told as "path:line: what"; then there is no song.
std::optional<Song> ReadSong(const std::string& path, std::vector<std::string>& errors);
// The same from a text; `path` names it in messages and gives the song its file name.
std::optional<Song> ParseSong(const std::string& text, const std::string& path,
                              std::vector<std::string>& errors);

// The same song in the old format, and cut off after some seconds of its sound.
Song InOldFormat(Song song);
Song CutAfter(Song song, double seconds);

// The bytes of the chart, a MIDI file. Those of a song marked `isProtected` still have to be protected.
std::string MakeChart(const Song& song);
// As the game opens it from a ".bin". `passPhrase` and `salt` (bytes) are its `midiKey` and `midiSalt`.
std::string ProtectChart(std::string_view chart, std::string_view passPhrase, std::string_view salt);

// The song as Ogg Vorbis, 48 kHz; the same song gives the same bytes. With clicks, each note of the chart is
// a click and nothing else is heard. Throws std::runtime_error when the synthesiser or its soundfont is
// missing.
std::string MakeSound(const Song& song, bool clicks = false);

}  // namespace songs
