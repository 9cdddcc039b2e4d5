#pragma once

#include <stdexcept>
#include <string>

namespace kit {

// What is wrong with a source, said so that an editor can jump to it: "assets/names.txt:12: ...".
class Fault : public std::runtime_error {
 public:
  Fault(const std::string& file, int line, const std::string& text)
      : std::runtime_error(file + ":" + std::to_string(line) + ": " + text) {}
  Fault(const std::string& file, const std::string& text) : std::runtime_error(file + ": " + text) {}
};

}  // namespace kit
