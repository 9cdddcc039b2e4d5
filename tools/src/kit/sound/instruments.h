#pragma once

#include <string_view>

namespace sound {

struct Instrument {
  std::string_view name;
  int bank = 0, program = 0;
  float release = 0.15f;  // seconds in which a note fades once it is let go
  float level = 0;        // decibels that bring it to the loudness of the others
  bool drums = false;     // strokes ring out, whatever their length
};

// By the name it has in a song's text: "piano", "violin", "pizzicato". None if there is no such instrument.
const Instrument* FindInstrument(std::string_view name);

}  // namespace sound
