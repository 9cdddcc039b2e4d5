#pragma once

#include <optional>
#include <string>
#include <string_view>

// Protected charts are enciphered whole with AES-256-CBC. Key and start vector come from the game's pass
// phrase and salt, the same for every file, so one derivation serves all of them.
class ChartKey {
 public:
  ChartKey(std::string_view passPhrase, std::string_view salt);
  // `password` is the SHA-256 digest of a pass phrase.
  static ChartKey OfPassword(std::string_view password, std::string_view salt);

  std::string Protect(std::string_view chart) const;
  // None for damaged bytes or another key's.
  std::optional<std::string> Open(std::string_view bytes) const;

 private:
  ChartKey() = default;
  std::string key_, vector_;
};
