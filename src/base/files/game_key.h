#pragma once

#include "game.h"

// Stands in the template "GameKey": the key material of protected note files, as settings.
class GameKey : public Component {
 public:
  std::string midiKey;
  std::string midiSalt;  // eight bytes in hexadecimal
};
