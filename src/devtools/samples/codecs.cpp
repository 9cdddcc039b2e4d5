/*
 * Tries the game's codecs on a table, a MIDI file and a chart, and tells the outcome in the sample
 * log. EncodeDecode works in memory on fileText, which the buttons of LayCodecs fill before they
 * call it. testCrypto works on files: it reads a protected one, decrypts it and leaves the rest to
 * Keep, which writes the plain bytes or logs why there are none. Its OnCreated has to run before
 * onBtnRunClick, as it writes the file that is opened there.
 */
#include "devtools/samples/codecs.h"

#include <chrono>

#include "base/files/encryption.h"
#include "base/files/file_utilities.h"
#include "base/logging/log_v2.h"
#include "charts/chart_key.h"
#include "charts/crypto_helper.h"
#include "devtools/samples/sample_desk.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"

DESCRIBE(EncodeDecode) {
  field("fileText", &EncodeDecode::fileText);
}
DESCRIBE(testCrypto) {}

namespace {

constexpr const char* kProtectedChart = "/songs/the-entertainer.bin";
constexpr const char* kTestSong = "/songs/ode-to-joy.mid";

// Used for protecting as well as for opening, so the two agree whatever the setting holds.
std::string TestPassword() {
  return Sha256(Setting("sampleMidiPhrase"));
}

// A whole file or none.
bool Keep(const std::optional<std::string>& plain, const std::string& name, const std::string& error) {
  const std::string path = testCrypto::Folder() + name;
  // The result of an earlier try goes first; otherwise it would pass for the outcome of a failed
  // one.
  DeleteFile(path);
  if (plain && WriteFile(path, *plain)) {
    SampleLog("Opened: " + std::to_string(plain->size()) + " bytes in " + path);
    return true;
  }
  // With plain bytes at hand it was the writing that failed; without them the caller's reason is
  // told.
  SampleLog(plain ? path + " can't be written" : error, LogLevel::Error);
  return false;
}

}  // namespace

// ---- Texts

void EncodeDecode::Decode() {
  // fileText is used unchecked here and in the next two methods, so it must be set before.
  SaveFileToResource(FileUtilities::DecodeData(fileText->text), fileText->name);
}
void EncodeDecode::EndCode() {
  SaveFileToResource(FileUtilities::EncodeData(fileText->text), fileText->name);
}
void EncodeDecode::DecodeMidi() {
  if (const auto plain = DeCryptMidiFile(fileText->text))
    SaveFileToResource(*plain, MidiName(fileText->name));
}

// Nothing comes back when the bytes don't open. The reason is logged here, so DecodeMidi stays
// silent about it.
std::optional<std::string> EncodeDecode::DeCryptMidiFile(std::string_view bytes) {
  std::string error;
  auto plain = CryptoHelper::AES_Decrypt(bytes, TestPassword(), &error);
  if (!plain) SampleLog(error, LogLevel::Error);
  return plain;
}

// The pairs are applied in turn: "ode-to-joy.encrypted.txt" becomes "ode-to-joy.mid.txt", then
// "ode-to-joy.mid".
std::string EncodeDecode::MidiName(std::string name) {
  for (const auto& [from, to] :
       {std::pair<std::string_view, const char*>{"encrypted", "mid"}, {".txt", ""}}) {
    // The search goes on at the place of the replacement, so a replacement must not contain what
    // is searched for, or the loop never ends.
    for (size_t at = 0; (at = name.find(from, at)) != name.npos;) name.replace(at, from.size(), to);
  }
  return name;
}

// Writes no file. It logs the full size and at most the first 160 bytes.
void EncodeDecode::SaveFileToResource(std::string_view bytes, const std::string& name) {
  constexpr size_t kShown = 160;
  std::string start(bytes.substr(0, kShown));
  for (char& letter : start) {
    // Bytes from 128 up become dots whether char is signed or not: they are either negative or
    // above '~'.
    if (letter != '\n' && (letter < ' ' || letter > '~')) letter = '.';
  }
  SampleLog(name + ", " + std::to_string(bytes.size()) + " bytes:\n" + start);
}

// ---- Files

std::string testCrypto::Folder() {
  return CacheFolder() + "/samples/";
}

// Made anew each time from the song, with the key and vector that onBtnRunClick reads again. If
// the song can't be read, an empty text is encrypted.
void testCrypto::OnCreated() {
  const std::string key = Setting("sampleCipherKey"), vector = Setting("sampleCipherVector");
  const std::string plain = ReadFile(ContentFolder() + kTestSong).value_or("");
  WriteFile(Folder() + "ode-to-joy.mid.encrypted", EncryptAes(plain, key, vector));
}

bool testCrypto::onBtnRunClick() {
  const auto cipher = ReadFile(Folder() + "ode-to-joy.mid.encrypted");
  // Goes through Keep without any bytes, so that an old result is deleted here too.
  if (!cipher) return Keep({}, "ode-to-joy decrypt.mid", "There is no protected test file.");
  return Keep(DecryptAes(*cipher, Setting("sampleCipherKey"), Setting("sampleCipherVector")),
              "ode-to-joy decrypt.mid", "The test file is damaged, or its key is another one.");
}

bool testCrypto::DecryptFile(const std::string& midiKey) {
  // Stands if the chart can't be read. Otherwise AES_Decrypt gets the string and can put its own
  // reason there.
  std::string error = "There is no protected chart.";
  const auto cipher = ReadFile(ContentFolder() + kProtectedChart);
  const auto plain = cipher ? CryptoHelper::AES_Decrypt(*cipher, Sha256(midiKey), &error) : std::nullopt;
  return Keep(plain, "the-entertainer_decrypt.mid", error);
}

// Measures the whole way, with reading, writing and the sample log, not the decryption alone.
void testCrypto::TimeIt() {
  const auto start = std::chrono::steady_clock::now();
  DecryptFile(GlobalKey::GetMidiKey());
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  LogV2::Log("Time: " + ToText(time.count(), 4) + "ms");
}

// ---- The page

void LayCodecs(SampleDesk& desk) {
  EncodeDecode& texts = desk.Add<EncodeDecode>();
  testCrypto& files = desk.Add<testCrypto>();
  // The asset is made at the first press and filled anew by the later ones.
  const auto take = [&texts](const std::string& name, std::string text) {
    if (!texts.fileText) texts.fileText = KeepAsset(std::make_unique<TextAsset>());
    texts.fileText->name = name;
    texts.fileText->text = std::move(text);
  };
  const std::string albums = LoadResource<TextAsset>("albums")->text;
  // The buttons are pressed after this function has returned, so they carry copies of `take` and
  // `albums`. The components are held by reference and must outlive the buttons.
  desk.Press("Encode a table", [=, &texts] {
    take("albums.txt", albums);
    texts.EndCode();
  });
  desk.Press("Decode it", [=, &texts] {
    // Encoded on the spot, so that Decode should show the plain table again.
    take("albums.txt", FileUtilities::EncodeData(albums));
    texts.Decode();
  });
  desk.Press("Decode a MIDI", [=, &texts] {
    const std::string plain = ReadFile(ContentFolder() + kTestSong).value_or("");
    // The same password as in DeCryptMidiFile, which is what lets DecodeMidi open it.
    take("ode-to-joy.encrypted.txt",
         ChartKey::OfPassword(TestPassword(), GlobalKey::GetMidiSalt()).Protect(plain));
    texts.DecodeMidi();
  });
  desk.Press("Open a test file", [&] { files.onBtnRunClick(); });
  desk.Press("Open a chart", [&] { files.TimeIt(); });
  // Shows how a refusal looks. If the key doesn't fit, Keep also removes the chart that an earlier
  // press has opened.
  desk.Press("With another key", [&] { files.DecryptFile("another key"); });
}
