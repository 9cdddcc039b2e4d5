/*
 * Checks hashes, key derivation and AES against known results, and that decoding, deciphering and
 * unpacking give back what went in. Input that is cut, malformed or over a limit must yield
 * nullopt, not a part of the result.
 */
#include "engine/data/crypto.h"
#include "engine/data/compress.h"

using namespace engine;

TEST(Crypto, AgreesWithPublishedVectors) {
  EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(ToHex(HmacSha256("Jefe", "what do ya want for nothing?")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  // The last argument is the length in bytes: 20 give 40 hex digits.
  EXPECT_EQ(ToHex(DeriveKey("password", "salt", 4096, 20)), "4b26e5f19ecd8cad1b1bff6b7839d8b12183b633");
  const std::string key = *FromHex("2b7e151628aed2a6abf7158809cf4f3c");
  const std::string iv = *FromHex("000102030405060708090a0b0c0d0e0f");
  const std::string plain = *FromHex("6bc1bee22e409f96e93d7e117393172a");
  // Only the first 16 bytes are compared, since the known result covers one block and padding may
  // follow it.
  EXPECT_EQ(ToHex(EncryptAes(plain, key, iv)).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
}

TEST(Crypto, RefusesWhatWasNotEnciphered) {
  const std::string key(32, 'k'), iv(16, 'i');
  const std::string cipher = EncryptAes("a secret of more than one block", key, iv);
  EXPECT_EQ(DecryptAes(cipher, key, iv), "a secret of more than one block");
  // One byte short, the cipher is no whole number of 16-byte blocks.
  EXPECT_EQ(DecryptAes(cipher.substr(1), key, iv), std::nullopt);
  EXPECT_EQ(FromBase64("not base64!"), std::nullopt);
  // One, two and three bytes bring out each form of Base64 padding; the last text is not valid
  // UTF-8.
  for (const char* text : {"", "a", "ab", "abc", "\xff\xfe"}) EXPECT_EQ(FromBase64(ToBase64(text)), text);
}

TEST(Compress, UnpacksWhatItPackedWithinItsLimit) {
  std::string text;
  for (int i = 0; i < 50'000; ++i) text += std::to_string(i % 97);
  for (const Packing packing : {Packing::Deflate, Packing::Zlib, Packing::Gzip, Packing::Lzma}) {
    const std::string packed = Pack(text, packing);
    EXPECT_LT(packed.size(), text.size() / 10);
    EXPECT_EQ(Unpack(packed, packing), text);
    // One byte too few in the limit refuses the whole text instead of cutting it.
    EXPECT_EQ(Unpack(packed, packing, text.size() - 1), std::nullopt);
    EXPECT_EQ(Unpack(packed.substr(0, packed.size() / 2), packing), std::nullopt);
    EXPECT_EQ(Unpack("nonsense", packing), std::nullopt);
  }
  std::string greedy = Pack(text, Packing::Lzma);
  // Bytes 1 to 4 of the LZMA header hold the dictionary size, lowest byte first, so this makes it
  // 0x40000000. The packed data itself is unchanged; it is the claimed size that gets it refused.
  greedy[4] = '\x40';  // a dictionary of a gigabyte
  EXPECT_EQ(Unpack(greedy, Packing::Lzma), std::nullopt);
}
