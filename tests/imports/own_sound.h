#pragma once

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/files/files.h"

// So many seconds of clicks, two a second, as a WAV file of about 44 KB a second.
inline std::string Clicks(int seconds, int peak = 20000) {
  constexpr uint32_t kRate = 22050;
  std::vector<int16_t> samples(size_t(seconds) * kRate);
  for (size_t i = 0; i < samples.size(); ++i) {
    const double since = double(i % (kRate / 2)) / kRate;
    samples[i] = int16_t(peak * std::exp(-since * 30) * std::sin(since * 2 * 3.14159 * 440));
  }
  const auto number = [](uint32_t value, int bytes) {
    return std::string(reinterpret_cast<char*>(&value), size_t(bytes));
  };
  const uint32_t size = uint32_t(samples.size() * 2);
  return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(kRate, 4) + number(kRate * 2, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4) +
         std::string(reinterpret_cast<const char*>(samples.data()), size);
}

// A file that holds nothing, and takes no room.
inline void MakeHollowFile(const std::string& path, uintmax_t bytes) {
  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
  std::ofstream(path).put(' ');
  std::filesystem::resize_file(path, bytes);
}
