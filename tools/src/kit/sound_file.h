#pragma once

#include <span>
#include <string>
#include <string_view>

enum class SoundFormat { Wav, Flac, Ogg, Opus, Mp3, M4a };

// A sound file's bytes from interleaved samples. The same samples give the same bytes. Throws
// std::runtime_error with the reason when the format can't hold them.
std::string EncodeSound(std::span<const float> samples, int channels, int frequency, SoundFormat format);
// The same from a sound file that the game can read.
std::string ConvertSound(std::string_view bytes, SoundFormat format);
