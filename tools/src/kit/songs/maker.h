#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kit/songs/score.h"

// From a song's text to its chart and its sound. Everything here may run for several songs at once.
namespace songs {

// Reads assets/songs/NAME.song. What is wrong is told as "path:line: what"; then there is no song.
std::optional<Song> ReadSong(const std::string& path, std::vector<std::string>& errors);

struct ChartOptions {
  bool oldFormat = false;  // whatever the song asks for
  double cutAfter = 0;     // seconds; 0 keeps the whole song
};
// The bytes of the chart, a MIDI file. A song marked `isProtected` is still plain here: ProtectChart follows.
std::string MakeChart(const Song& song, const ChartOptions& options = {});
// The chart as the game opens it from a ".bin": `passPhrase` and `salt` are `midiKey` and `midiSalt` (bytes).
std::string ProtectChart(std::string_view chart, std::string_view passPhrase, std::string_view salt);

struct SoundOptions {
  double cutAfter = 0;
  bool clicks = false;  // a click for each charted note, nothing else
};
// Renders the song as Ogg Vorbis, 48 kHz. The same song gives the same bytes. Throws std::runtime_error
// with a text when the synthesiser or its soundfont is missing.
std::string MakeSound(const Song& song, const SoundOptions& options = {});

// `versionNoteData` and `versionAudioFile`: a file's content as a number from 1 to 2^23.
int ContentVersion(std::string_view bytes);

}  // namespace songs
