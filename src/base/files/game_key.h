#pragma once

#include "game.h"

// Stands in the template "GameKey": the key material of protected files, as settings.
class GameKey : public Component {
 public:
  std::string midiKey;
  std::string midiSalt;  // eight bytes in hexadecimal
  std::string onsetKey;  // of analysed songs: 32 bytes as address-safe Base64
};
