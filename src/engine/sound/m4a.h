#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What an M4A or AAC file holds, with AAC or ALAC.
struct DecodedM4a {
  std::string error;  // why there are no samples; else ""
  int channels = 0, frequency = 0;
  std::vector<int16_t> samples;  // interleaved
};
// `mostFrames` answers how many frames a sound of so many channels and that rate may have; 0 for one that
// isn't taken.
DecodedM4a DecodeM4a(std::string_view bytes, int64_t (*mostFrames)(int channels, int frequency));

}  // namespace engine
