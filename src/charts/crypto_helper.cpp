/*
 * Deciphers protected note files with the game's pass phrase and salt, and answers a missing
 * setting or failed deciphering with none and a reason.
 */
#include "charts/crypto_helper.h"

#include "base/files/encryption.h"
#include "charts/chart_key.h"
#include "engine/data/crypto.h"

namespace {

// `error` may be null; then the empty result alone tells of the failure.
std::optional<std::string> Fail(std::string* error, const char* why) {
  if (error) *error = why;
  return std::nullopt;
}

}  // namespace

std::optional<std::string> CryptoHelper::DeCryptMidiFile(std::string_view bytes, std::string* error) {
  const std::string passPhrase = GlobalKey::GetMidiKey();
  if (passPhrase.empty()) return Fail(error, "the key of protected note files is missing");
  // AES_Decrypt takes the digest, not the phrase, so it is hashed here exactly once.
  return AES_Decrypt(bytes, engine::Sha256(passPhrase), error);
}

std::optional<std::string> CryptoHelper::AES_Decrypt(std::string_view bytes, std::string_view password,
                                                     std::string* error) {
  const std::string salt = GlobalKey::GetMidiSalt();
  if (salt.empty()) return Fail(error, "the salt of protected note files is missing");
  auto plain = ChartKey::OfPassword(password, salt).Open(bytes);
  return plain ? plain : Fail(error, "the file is damaged or protected with another key");
}
