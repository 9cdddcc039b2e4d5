/*
 * Wraps OpenSSL's digests, HMAC, key derivation and AES, and turns bytes into hex or Base64 and
 * back. Digests are raw bytes, so one to be shown goes through ToHex. The three plain digests
 * share Digest, both directions of AES share RunAes, and no function keeps state between calls.
 */
#include "engine/data/crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace engine {
namespace {

const unsigned char* Raw(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* Raw(std::string& bytes) {
  return reinterpret_cast<unsigned char*>(bytes.data());
}

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  // 20 bytes for SHA-1, 32 for SHA-256, 16 for MD5.
  std::string digest(EVP_MD_get_size(kind), '\0');
  if (!EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, kind, nullptr)) {
    throw std::runtime_error("this digest isn't available");
  }
  return digest;
}

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

std::optional<std::string> RunAes(bool encrypt, std::string_view in, std::string_view key,
                                  std::string_view iv) {
  const EVP_CIPHER* cipher = key.size() == 16 ? EVP_aes_128_cbc() : EVP_aes_256_cbc();
  // Any length but 16 picked the 256-bit cipher above; this lets only 32 through to it. A wrong
  // length is the caller's mistake and throws, unlike bad data, which gives none.
  if ((key.size() != 16 && key.size() != 32) || iv.size() != 16) {
    throw std::invalid_argument("AES takes a key of 16 or 32 bytes and 16 bytes to start from");
  }
  const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes: 15 become 16, and 16 become 32.
  std::string out(in.size() + 16, '\0');
  int written = 0, rest = 0;
  // When decrypting, the final call fails if the length isn't a multiple of 16 or the last block
  // has no valid padding.
  if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, Raw(key), Raw(iv), encrypt) ||
      !EVP_CipherUpdate(context.get(), Raw(out), &written, Raw(in), int(in.size())) ||
      !EVP_CipherFinal_ex(context.get(), Raw(out) + written, &rest)) {
    return std::nullopt;
  }
  out.resize(written + rest);
  return out;
}

}  // namespace

std::string Sha1(std::string_view bytes) {
  return Digest(EVP_sha1(), bytes);
}
std::string Sha256(std::string_view bytes) {
  return Digest(EVP_sha256(), bytes);
}
std::string Md5(std::string_view bytes) {
  return Digest(EVP_md5(), bytes);
}

std::string HmacSha256(std::string_view key, std::string_view bytes) {
  std::string digest(32, '\0');
  HMAC(EVP_sha256(), key.data(), int(key.size()), Raw(bytes), bytes.size(), Raw(digest), nullptr);
  return digest;
}

std::string DeriveKey(std::string_view password, std::string_view salt, int iterations, size_t length) {
  std::string key(length, '\0');
  // HMAC-SHA1 gives 20 bytes at a time, so a key of 32 needs two blocks and twice the work of one
  // of 20 or less.
  PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), Raw(salt), int(salt.size()), iterations,
                         int(length), Raw(key));
  return key;
}

std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view iv) {
  return *RunAes(true, plain, key, iv);
}

std::optional<std::string> DecryptAes(std::string_view cipher, std::string_view key, std::string_view iv) {
  return RunAes(false, cipher, key, iv);
}

std::string ToHex(std::string_view bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  for (const unsigned char byte : bytes) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return text;
}

std::optional<std::string> FromHex(std::string_view text) {
  const auto digit = [](char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
  };
  // Two digits make a byte, so an odd count can't be whole; empty text gives empty bytes.
  if (text.size() % 2) return std::nullopt;
  std::string bytes;
  for (size_t i = 0; i < text.size(); i += 2) {
    const int high = digit(text[i]), low = digit(text[i + 1]);
    if (high < 0 || low < 0) return std::nullopt;
    bytes += char(high << 4 | low);
  }
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  // Four characters for each three bytes begun, and one for the zero that EVP_EncodeBlock appends:
  // 4 bytes need 8 + 1. The resize drops that zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(EVP_EncodeBlock(Raw(text), Raw(bytes), int(bytes.size())));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  while (!text.empty() && text.back() == '=') text.remove_suffix(1);
  // Without its padding, a last group that isn't full has 2 or 3 characters; a single one holds 6
  // bits, less than a byte.
  if (text.size() % 4 == 1) return std::nullopt;
  std::string bytes;
  bytes.reserve(text.size() * 3 / 4);
  uint32_t held = 0;
  int bits = 0;
  for (const char c : text) {
    int value;
    if (c >= 'A' && c <= 'Z') value = c - 'A';
    else if (c >= 'a' && c <= 'z') value = c - 'a' + 26;
    else if (c >= '0' && c <= '9') value = c - '0' + 52;
    else if (c == '+' || c == '-') value = 62;
    else if (c == '/' || c == '_') value = 63;
    else return std::nullopt;
    // Takes in 6 bits a character and gives a byte once 8 are there; used bits move up and out.
    // "TWE" is 19, 22, 4: after two, 1238 >> 4 is 77, 'M'; after three, 79236 >> 2 & 255 is 97,
    // 'a'. The 2 bits left over are dropped.
    held = held << 6 | uint32_t(value);
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      bytes += char(held >> bits & 255);
    }
  }
  return bytes;
}

}  // namespace engine
