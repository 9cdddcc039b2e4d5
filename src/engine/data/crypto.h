#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Bytes in, bytes out; from any thread.
std::string Sha1(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string Md5(std::string_view bytes);
std::string HmacSha256(std::string_view key, std::string_view bytes);
// PBKDF2 with HMAC-SHA1.
std::string DeriveKey(std::string_view password, std::string_view salt, int iterations, size_t length);

// AES in CBC mode with PKCS#7 padding, of 128 or 256 bits by the key's length. Decrypting answers none for
// a wrong key or damaged bytes.
std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view iv);
std::optional<std::string> DecryptAes(std::string_view cipher, std::string_view key, std::string_view iv);

std::string ToHex(std::string_view bytes);  // lower case
std::optional<std::string> FromHex(std::string_view text);
std::string ToBase64(std::string_view bytes);
// With or without padding, in the plain or the address-safe alphabet; none for anything else.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
