/*
 * Opens the file of an analysis and turns its records into notes, beats, segments and song data,
 * with times in seconds. The constructor cuts off the clear header and the footer, decrypts the
 * token between them, unpacks it and verifies the record; a failure in any of these steps throws.
 * The stream accessors and Meta then read from the kept buffer on demand, store the result in the
 * object and return references into it. Text fields inside the record are parsed by the small
 * helpers at the top.
 */
#include "charts/made/onset_file.h"

#include "base/files/encryption.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/math.h"
#include "engine/data/text.h"
#include "engine/sound/sound_data.h"
#include "onset_file_generated.h"

namespace ViravEro {
namespace {

// Places in the decoded token: one marker byte and eight of time put the start vector at 9, and
// its 16 bytes put the cipher text at 25. The HMAC takes the last 32.
constexpr size_t kKeySize = 16, kVectorAt = 9, kCipherAt = 25, kHmacSize = 32;
constexpr char kFernet = char(0x80);
constexpr float kMilliseconds = 1000;

// Text that isn't Base64 ends up with the wrong length too, so one check covers both. The two
// halves are views into `bytes` and are valid only as long as the key lives.
struct FernetKey {
  explicit FernetKey(std::string_view text) : bytes(engine::FromBase64(text).value_or("")) {
    if (bytes.size() != 2 * kKeySize) throw NoteDecryptionException("Unable to decrypt file");
  }
  std::string_view signing() const { return std::string_view(bytes).substr(0, kKeySize); }
  std::string_view cipher() const { return std::string_view(bytes).substr(kKeySize); }
  std::string bytes;
};

// A text field that is absent from the record comes as null.
std::string TextOf(const flatbuffers::String* text) {
  return text ? text->str() : "";
}

// Times are stored in milliseconds, so 2500 becomes 2.5. Rows differ in their fields: Midi and
// Extra are read only where the row type has them, and otherwise keep their defaults.
template <class T, class Row>
T ReadOnset(const Row& row, NoteChannel channel) {
  T note;
  note.Time = float(row.Time()) / kMilliseconds;
  // This exception passes through Once and the accessor to the caller; it doesn't merely leave the
  // stream out.
  if (note.Time > engine::SoundData::kLongest)
    throw NoteGeneratorException("an onset lies beyond any song's end");
  note.Duration = float(row.Duration()) / kMilliseconds;
  note.Power = row.Power();
  note.Confidence = row.Confidence();
  note.Channel = channel;
  if constexpr (requires { row.Midi(); }) note.Midi = row.Midi();
  if constexpr (requires { row.Extra(); }) note.Extra = TextOf(row.Extra());
  return note;
}

// Reads the rows once; what can't be read is no stream.
template <class T, class Rows, class Read>
const std::optional<std::vector<T>>& Once(std::optional<std::vector<T>>& stream, const Rows* rows,
                                          Read read) {
  // Without rows the stream becomes an empty list, which is not the same as none. A row that
  // `read` turns down leaves it unset, without the notes read so far, and the next call starts
  // anew.
  if (stream) return stream;
  std::vector<T> notes;
  for (size_t i = 0; rows && i < rows->size(); ++i) {
    std::optional<T> note = read(*rows->Get(unsigned(i)));
    if (!note) return stream;
    notes.push_back(std::move(*note));
  }
  stream = std::move(notes);
  return stream;
}

template <class Rows>
const std::optional<Notes>& OnceNotes(std::optional<Notes>& stream, const Rows* rows, NoteChannel channel) {
  return Once(stream, rows,
              [&](const auto& row) { return std::optional(ReadOnset<NoteData>(row, channel)); });
}

// "BD0.8|SD0.4"; what has no weight is left out.
bool ReadDrums(const std::string& text, DrumData& drum) {
  using enum DrumData::DrumType;
  static const std::map<std::string, DrumData::DrumType> kinds = {
      {"BD", Bass},     {"CL", Clap},    {"SD", Snare},      {"TD", Toms},
      {"HC", HatClose}, {"HO", HatOpen}, {"CR", CymbalRide}, {"CC", CymbalCrash}};
  for (const std::string& part : engine::Split(text, '|')) {
    if (part.empty()) continue;
    // One part that is too short to name a kind makes DrumOnset give up the whole stream.
    if (part.size() < 2) return false;
    // Two letters name the kind and the rest is the weight: "SD0.4" is a Snare of 0.4, and "XY0.3"
    // goes to Others.
    const auto kind = kinds.find(part.substr(0, 2));
    if (const auto weight = engine::ParseNumber(part.substr(2)))
      drum.Drums.emplace_back(kind == kinds.end() ? Others : kind->second, float(*weight));
  }
  return true;
}

// The value of "name=value".
std::string ValueOf(const std::string& part) {
  const size_t sign = part.find('=');
  if (sign == part.npos) throw NoteGeneratorException("a part without a value: " + part);
  // Stops at a second sign, so "a=b=c" gives "b". Without one the length is far too large, and
  // substr cuts it at the end of the text.
  return part.substr(sign + 1, part.find('=', sign + 1) - sign - 1);
}
std::vector<std::string> PartsOf(const std::string& text) {
  std::vector<std::string> parts = engine::Split(engine::Trim(text), ',');
  for (std::string& part : parts) part = std::string(engine::Trim(part));
  return parts;
}
float NumberOr0(const std::string& text) {
  return float(engine::ParseNumber(text).value_or(0));
}

// The four parts count by their place, and their names are ignored: the two values first, then the
// two words. Any other number of parts gives the default mood, Calm and Sad, whereas an unknown
// word gives Neutral.
SongMood ReadMood(const std::string& text) {
  SongMood mood;
  const std::vector<std::string> parts = PartsOf(text);
  if (parts.size() != 4) return mood;
  using Arousal = SongMood::ArousalEnum;
  using Valence = SongMood::ValenceEnum;
  mood.ArousalValue = NumberOr0(ValueOf(parts[0]));
  mood.ValenceValue = NumberOr0(ValueOf(parts[1]));
  const std::string arousal = engine::ToLower(ValueOf(parts[2])),
                    valence = engine::ToLower(ValueOf(parts[3]));
  mood.ArousalType = arousal == "calm"        ? Arousal::Calm
                     : arousal == "energetic" ? Arousal::Energetic
                                              : Arousal::Neutral;
  mood.ValenceType = valence == "sad" ? Valence::Sad : valence == "happy" ? Valence::Happy : Valence::Neutral;
  return mood;
}

std::optional<std::vector<SongGenre>> ReadGenres(const std::string& text) {
  // The order has to match GenreEnum, as a name's place is cast to it. A name that isn't found has
  // place 12, just behind the last, which is Unknown; a new genre must go into both lists at the
  // same place.
  constexpr const char* kNames[] = {"Blues",        "Classical", "Country", "Electronic", "Folk", "Hip-Hop",
                                    "Instrumental", "Jazz",      "Pop",     "Rock",       "RnB",  "Spoken"};
  if (text.find(',') == text.npos || text.find('=') == text.npos) return std::nullopt;
  std::vector<SongGenre> genres;
  for (const std::string& part : PartsOf(text)) {
    const float share = NumberOr0(ValueOf(part));
    const auto name = std::ranges::find(kNames, part.substr(0, part.find('=')));
    // Shares are stored as fractions, so "Jazz=0.25" becomes 25 percent.
    genres.push_back({SongGenre::GenreEnum(name - std::begin(kNames)), share * 100});
  }
  return genres;
}

}  // namespace

// ---- The file

std::string ViravEroDecrypt::Decrypt(std::string_view token, std::string_view keyText) {
  // Every way to fail ends in this same message, also that of FernetKey, so the caller can't tell
  // a wrong key from a damaged token.
  const NoteDecryptionException fault("Unable to decrypt file");
  const FernetKey key(keyText);
  const std::string bytes = engine::FromBase64(token).value_or("");
  // The substr calls below rely on this length: at least 25 bytes ahead of the cipher text and 32
  // of HMAC, 57 in all.
  if (bytes.size() < kCipherAt + kHmacSize || bytes[0] != kFernet) throw fault;
  const std::string_view all = bytes, signedPart = all.substr(0, all.size() - kHmacSize);
  // The HMAC covers all that stands before it and is compared ahead of decrypting, so altered
  // bytes don't reach the cipher.
  if (engine::HmacSha256(key.signing(), signedPart) != all.substr(signedPart.size())) throw fault;
  const auto plain =
      engine::DecryptAes(signedPart.substr(kCipherAt), key.cipher(), all.substr(kVectorAt, kKeySize));
  if (!plain) throw fault;
  return *plain;
}

std::string ViravEroDecrypt::Encrypt(std::string_view plain, std::string_view keyText, std::string_view iv) {
  const FernetKey key(keyText);
  // The eight bytes of time are left zero; Decrypt doesn't look at them. `iv` has to be 16 bytes
  // long, or the cipher text wouldn't start where Decrypt expects it.
  std::string token = kFernet + std::string(kVectorAt - 1, '\0') + std::string(iv);
  token += engine::EncryptAes(plain, key.cipher(), iv);
  token = engine::ToBase64(token + engine::HmacSha256(key.signing(), token));
  // Fernet uses the address-safe Base64 alphabet, with '-' and '_' in place of '+' and '/'.
  std::ranges::replace(token, '+', '-');
  std::ranges::replace(token, '/', '_');
  return token;
}

ViravEroGenerator::ViravEroGenerator(std::string_view rawBytes, bool isMetaContainer)
    : ViravEroGenerator(rawBytes, isMetaContainer, GlobalKey::GetOnsetKey()) {}

ViravEroGenerator::ViravEroGenerator(std::string_view rawBytes, bool isMetaContainer, std::string_view key) {
  const std::string packed =
      ViravEroDecrypt::Decrypt(isMetaContainer ? ReadContainer(rawBytes) : rawBytes, key);
  auto buffer = engine::Unpack(packed, engine::Packing::Gzip);
  if (!buffer) throw NoteGeneratorException("the analysis is damaged or too large");
  // `general_` will point into this buffer, so the bytes are stored first and must stay unchanged
  // for as long as anything is read from the record.
  buffer_ = std::move(*buffer);
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(buffer_.data()), buffer_.size());
  // The generated accessors follow offsets without checking them, so the whole buffer has to be
  // verified before the first read.
  if (!ViravEroSchema::VerifyGeneralBuffer(verifier)) throw NoteGeneratorException("the analysis is damaged");
  general_ = ViravEroSchema::GetGeneral(buffer_.data());
}

// Also fills ClearHeader, without the '%' and the line's end. The result is a view into
// `rawBytes`, so it is good only while those bytes exist.
std::string_view ViravEroGenerator::ReadContainer(std::string_view rawBytes) {
  if (!rawBytes.starts_with(META_VALID_FIRST_CHAR))
    throw MetaFormatException("ViravEro:Metadata: Wrong clear header Format!");
  const size_t end = rawBytes.find(META_VALID_END_CHAR);
  if (end == rawBytes.npos) throw MetaFormatException("ViravEro:Metadata: the file ends in its header");
  ClearHeader = rawBytes.substr(1, end - 1);
  if (engine::Trim(ClearHeader).empty()) throw MetaFormatException("ViravEro:Metadata: Empty clear header!");
  const std::string_view rest = rawBytes.substr(end + 1);
  if (rest.empty()) throw MetaFormatException("ViravEro:Metadata: wrong clear header first and end char?");
  if (rest.size() <= META_FOOTER_LENGTH)
    throw MetaFormatException("ViravEro:Metadata: content is too small?");
  // The footer is 8 + 64 + 11 = 83 bytes long, so 300 bytes behind the header leave a token of
  // 217.
  return rest.substr(0, rest.size() - META_FOOTER_LENGTH);
}

// ---- What is in it

const std::optional<Notes>& ViravEroGenerator::VocalOnset() {
  return OnceNotes(vocal_, general_->OnsetVocal(), NoteChannel::Vocal);
}
const std::optional<Notes>& ViravEroGenerator::MelodyOnset() {
  return OnceNotes(melody_, general_->OnsetMelody(), NoteChannel::Melody);
}
const std::optional<Notes>& ViravEroGenerator::InstrumentsOnset() {
  return OnceNotes(instruments_, general_->OnsetInstrument(), NoteChannel::Instrument);
}

const std::optional<std::vector<DrumData>>& ViravEroGenerator::DrumOnset() {
  return Once(drums_, general_->OnsetDrum(), [](const auto& row) {
    // ReadOnset has put the row's text into Extra, from which ReadDrums takes the kinds and
    // weights.
    DrumData drum = ReadOnset<DrumData>(row, NoteChannel::Drum);
    return ReadDrums(drum.Extra, drum) ? std::optional(std::move(drum)) : std::nullopt;
  });
}

const std::optional<std::vector<BeatData>>& ViravEroGenerator::BeatOnset() {
  return Once(beats_, general_->OnsetBeat(), [](const auto& row) {
    BeatData beat = ReadOnset<BeatData>(row, NoteChannel::Beat);
    beat.Label = row.Label();
    return std::optional(std::move(beat));
  });
}

const std::optional<std::vector<NovelSegmentData>>& ViravEroGenerator::NovelSegments() {
  return Once(segments_, general_->NovelSegment(), [this](const auto& row) {
    NovelSegmentData segment{float(row.Time()) / kMilliseconds,
                             float(row.Duration()) / kMilliseconds,
                             row.Label(),
                             row.Power(),
                             row.Midpower(),
                             int(row.Onset()),
                             row.Arousal(),
                             row.Valence()};
    // A count of 0 is replaced by the number of melody onsets within the segment. Calling
    // MelodyOnset first matters, since it is what fills `melody_`.
    if (segment.OnSet == 0 && MelodyOnset() && !melody_->empty())
      segment.OnSet = GetNumerOfOnsetNotesInThisSegment(*melody_, segment.Time, segment.Duration);
    return std::optional(segment);
  });
}

const std::optional<SongMeta>& ViravEroGenerator::Meta() {
  if (!meta_) meta_ = GetSongMeta();
  return meta_;
}

// The helpers throw on malformed genres, mood or power list, and the catch then drops the whole
// record, not just that field. OnsetPerSec is rounded to three places: 2.34567 becomes 2.346.
std::optional<SongMeta> ViravEroGenerator::GetSongMeta() const {
  try {
    return SongMeta{.RiveZODVersion = TextOf(general_->RivezodVersion()),
                    .BPM = int(general_->Bpm()),
                    .Duration = float(general_->Duration()) / kMilliseconds,
                    .OnsetPerSec = float(std::nearbyint(double(general_->OnsetPerSec()) * 1000) / 1000),
                    .DominantSegment = general_->DominantSegment(),
                    .PowerFreq = SimpleArrayJSONParse(TextOf(general_->PowerFreqDef())),
                    .Meta = TextOf(general_->Meta()),
                    .Genres = ReadGenres(TextOf(general_->Genre())),
                    .Mood = ReadMood(TextOf(general_->Mood())),
                    .Instrument = TextOf(general_->Instrument())};
  } catch (const std::exception& fault) {
    engine::LogWarning(std::string("the analysis doesn't say what song it is of: ") + fault.what());
    return std::nullopt;
  }
}

// Counts from the start of the segment up to, but not including, its end. With onsets at 1, 2, 3
// and 4, a segment from 1.5 to 3.5 has places 1 and 3, thus two onsets.
int ViravEroGenerator::GetNumerOfOnsetNotesInThisSegment(const Notes& onsets, float time, float duration) {
  if (onsets.empty()) return 0;
  int first = BinarySearchIndexAfterNoteTime(onsets, time);
  // The search gives -1 on both sides of the list. Ahead of the first onset that means place 0,
  // and for an end behind the last one it means the size; a segment that starts behind the last
  // onset has none.
  if (first == -1 && time <= onsets.front().Time) first = 0;
  int last = BinarySearchIndexAfterNoteTime(onsets, time + duration);
  if (last == -1 && time + duration >= onsets.back().Time) last = int(onsets.size());
  return first < 0 || last < 0 ? 0 : std::max(last - first, 0);
}

// Needs notes sorted by time.
int BinarySearchIndexAfterNoteTime(const Notes& notes, float time) {
  int low = 0, high = int(notes.size()) - 1;
  while (low <= high) {
    const int middle = (low + high) / 2;
    const float here = notes[size_t(middle)].Time;
    // A hit lies between the previous note and this one. Place 0 is compared with itself, so it
    // matches only its exact time, and any earlier time ends in -1.
    if (time <= here && time >= notes[size_t(std::max(middle - 1, 0))].Time) return middle;
    time < here ? high = middle - 1 : low = middle + 1;
  }
  return -1;
}

std::vector<float> SimpleArrayJSONParse(std::string_view text) {
  if (engine::Trim(text).empty()) return {};
  const NoteGeneratorException fault("Wrong Simple JSON Format!");
  // What stands outside the outermost brackets is ignored.
  const size_t from = text.find('['), to = text.rfind(']');
  if (from == text.npos || to == text.npos || to < from) throw fault;
  std::vector<float> numbers;
  for (const std::string& part : engine::Split(text.substr(from + 1, to - from - 1), ',')) {
    // Lets "[]" give an empty list, and skips the gap in "[1,,2]".
    if (engine::Trim(part).empty()) continue;
    const auto number = engine::ParseNumber(engine::Trim(part));
    if (!number) throw fault;
    numbers.push_back(float(*number));
  }
  return numbers;
}

}  // namespace ViravEro
