#include <sstream>

#include "engine/data/colour.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "game.h"

namespace {

// The colours of the drawings have the same names in scene files.
[[maybe_unused]] const bool named = AddStartStep(StartStage::TypesDescribed, [] {
  std::istringstream lines(ReadFile(ResourceFile("art/colours")).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string name, value;
    if (!(words >> name >> value) || name == "#") continue;
    if (const std::optional<Colour> colour = ParseColour(value)) NameColour(name, *colour);
  }
});

}  // namespace
