#pragma once

#include <string>
#include <string_view>

// The pass-phrase cipher of stored files: AES of 128 bits whose key and start are both the first 16 bytes of
// the pass phrase, as Base64 text.
struct Encryption {
  static std::string Encrypt(std::string_view text, std::string_view passPhrase);
  // A text that can't be deciphered comes back as it is, with a line in the log.
  static std::string Decrypt(std::string_view text, std::string_view passPhrase);
};

struct GlobalKey {
  // The pass phrase of protected note files.
  static std::string GetMidiKey();
  // Its salt: eight bytes, or "" when there is none.
  static std::string GetMidiSalt();
  // The key of analysed songs: 32 bytes as address-safe Base64.
  static std::string GetOnsetKey();
};
