#pragma once

#include <optional>
#include <string>
#include <string_view>

// Opens protected note files. Answers none when that fails, with the reason in `error`.
struct CryptoHelper {
  static std::optional<std::string> DeCryptMidiFile(std::string_view bytes, std::string* error = nullptr);
  // With another password than the game's: the SHA-256 digest of a pass phrase.
  static std::optional<std::string> AES_Decrypt(std::string_view bytes, std::string_view password,
                                                std::string* error = nullptr);
};
