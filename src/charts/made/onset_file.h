#pragma once

#include <stdexcept>
#include <string_view>

#include "charts/made/onset_records.h"

namespace ViravEroSchema {
struct General;
}

namespace ViravEro {

class MetaFormatException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};
class NoteDecryptionException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};
class NoteGeneratorException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A Fernet token: 0x80, eight bytes of time, the start vector, AES-128, and an HMAC over all of it. Its key,
// as address-safe Base64, has 16 bytes for the HMAC and 16 for the cipher.
struct ViravEroDecrypt {
  // Throws a NoteDecryptionException, whatever is wrong.
  static std::string Decrypt(std::string_view token, std::string_view key);
  static std::string Encrypt(std::string_view plain, std::string_view key, std::string_view iv);
};

// The file of an analysis: "%", a clear line, the token and a footer; in the token a packed record. Its
// streams are read once each, when they are asked for; one that makes no sense is none.
class ViravEroGenerator {
 public:
  static constexpr char META_VALID_FIRST_CHAR = '%', META_VALID_END_CHAR = '\n';
  static constexpr size_t META_PAYLOAD_LENGTH_N_BYTES = 8, META_SHA_LENGTH_N_BYTES = 64,
                          META_FOOTER_LENGTH = META_PAYLOAD_LENGTH_N_BYTES + META_SHA_LENGTH_N_BYTES + 11;

  // Throws one of the three above. The key is the setting `onsetKey` unless another is given.
  explicit ViravEroGenerator(std::string_view rawBytes, bool isMetaContainer = true);
  ViravEroGenerator(std::string_view rawBytes, bool isMetaContainer, std::string_view key);

  template <class T>
  using Stream = std::optional<std::vector<T>>;
  const Stream<NoteData>& VocalOnset();
  const Stream<NoteData>& MelodyOnset();
  const Stream<NoteData>& InstrumentsOnset();
  const Stream<DrumData>& DrumOnset();
  const Stream<BeatData>& BeatOnset();
  const Stream<NovelSegmentData>& NovelSegments();
  const std::optional<SongMeta>& Meta();
  std::optional<SongMeta> GetSongMeta() const;

  static int GetNumerOfOnsetNotesInThisSegment(const Notes& onsets, float time, float duration);

  std::string ClearHeader;

 private:
  std::string_view ReadContainer(std::string_view rawBytes);

  std::string buffer_;
  const ViravEroSchema::General* general_ = nullptr;
  Stream<NoteData> vocal_, melody_, instruments_;
  Stream<DrumData> drums_;
  Stream<BeatData> beats_;
  Stream<NovelSegmentData> segments_;
  std::optional<SongMeta> meta_;
};

// The first note at or after that time; -1 before the first one and after the last.
int BinarySearchIndexAfterNoteTime(const Notes& notes, float time);
// "[1, 2, 3]"
std::vector<float> SimpleArrayJSONParse(std::string_view text);

}  // namespace ViravEro
