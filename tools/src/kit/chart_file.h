#pragma once

#include <optional>
#include <string>

// The notes of a song as a MIDI file, also where the file is protected with the keys of the project's
// settings. None where it is neither.
std::optional<std::string> ReadChartFile(const std::string& file, const std::string& project);
