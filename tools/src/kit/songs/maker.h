#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kit/songs/score.h"

// From a song's text to its chart and its sound. Everything here may run for several songs at once.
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

// `versionNoteData` and `versionAudioFile`: a file's content as a number from 1 to 2^23.
int ContentVersion(std::string_view bytes);

}  // namespace songs
