/*
 * Checks the encryption, the encoding of saved data, the limits on file names, and what loading an
 * object gives when its file is missing, broken or locked. Most of it goes through FileUtilities,
 * which works inside the data folder of the running TestApp.
 */
#include "base/files/encryption.h"
#include "base/files/generic_save_load.h"
#include "engine/app/test_app.h"
#include "engine/data/crypto.h"
#include "engine/files/files.h"

using namespace engine;

namespace {
struct Note {
  int count = 7;
  std::string text;
};
}  // namespace
DESCRIBE(Note) {
  field("count", &Note::count);
  field("text", &Note::text);
}

TEST(Encryption, KeyAndStartAreThePassPhraseFilledWithZeros) {
  // Three letters and 13 zeros make the 16 bytes that AES-128 needs. The same bytes serve as the
  // start of the chain.
  const std::string key = std::string("abc") + std::string(13, '\0');
  // Exactly one block long, so padding adds a whole second one: 32 bytes, or 44 characters in
  // Base64.
  const std::string text = "sixteen letters!";
  const std::string cipher = Encryption::Encrypt(text, "abc");
  EXPECT_EQ(cipher, "iOuHftVxsHmvgudK/XBMkkrsNS1j18TZiJRrZsLK7qw=");  // as openssl enc -aes-128-cbc writes it
  EXPECT_EQ(DecryptAes(*FromBase64(cipher), key, key), text);
  EXPECT_EQ(Encryption::Decrypt(cipher, "abc"), text);
}

TEST(FileUtilities, TheCodecLetsPlainTextPass) {
  TestApp app;
  const std::string secret = FileUtilities::EncodeData("Für Elise\t3");
  EXPECT_EQ(secret.find("Elise"), std::string::npos);
  EXPECT_EQ(FileUtilities::DecodeData(secret), "Für Elise\t3");
  // Text that was never encoded comes back unchanged and without a log line, even where it has the
  // form of Base64, like "abcd".
  for (const char* plain : {"", "a\tb", "abcd", "{\"a\":1}", "AAAAAAAAAAAAAAAAAAAAAA=="}) {
    EXPECT_EQ(FileUtilities::DecodeData(plain), plain);
  }
  EXPECT_EQ(app.logged("Decode"), 0);
}

TEST(FileUtilities, NothingLeavesTheGamesFolder) {
  TestApp app;
  EXPECT_EQ(FileUtilities::SaveFile("x", "../outside"), std::nullopt);
  // One folder down and two up ends outside, so it is refused. The next path goes down and up
  // once, stays inside, and is returned as written.
  EXPECT_EQ(FileUtilities::SaveFile("x", "songs/../../outside"), std::nullopt);
  EXPECT_EQ(FileUtilities::SaveFile("x", "songs/../inside"), app.dataFolder() + "/songs/../inside");
  EXPECT_EQ(FileUtilities::OutsideName("ProfileService.bak"), std::nullopt);
  EXPECT_EQ(FileUtilities::OutsideName("zq_db-wal"), std::nullopt);
  // A name that contains a slash is refused; an accepted name comes back as it is.
  EXPECT_EQ(FileUtilities::OutsideName("a/b"), std::nullopt);
  EXPECT_EQ(FileUtilities::OutsideName("list_v_3"), "list_v_3");
}

TEST(GenericSaveLoad, MissingIsNewAndBrokenIsNone) {
  TestApp app;
  // No file yet, so a new Note with its default count of 7 is returned.
  EXPECT_EQ(GenericSaveLoad::LoadObjectFromFile<Note>("note")->count, 7);
  GenericSaveLoad::SaveObjectToFile(Note{12, "a"}, "note");
  EXPECT_EQ(GenericSaveLoad::LoadObjectFromFile<Note>("note")->count, 12);
  FileUtilities::SaveFile("{\"count\":", "note");
  // Broken text gives null instead of a new Note, so a caller can tell damage from absence. A
  // wrong key ends the same way.
  EXPECT_EQ(GenericSaveLoad::LoadObjectFromFile<Note>("note"), nullptr);
  FileUtilities::SerializeObjectToFile(std::make_unique<Note>(Note{3, "b"}).get(), "locked", "key");
  EXPECT_EQ(FileUtilities::DeserializeObjectFromFile<Note>("locked", "key")->text, "b");
  EXPECT_EQ(FileUtilities::DeserializeObjectFromFile<Note>("locked", "wrong"), nullptr);
}
