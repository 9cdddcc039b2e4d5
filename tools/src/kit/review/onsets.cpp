/*
 * Writes a song's notes in the form an analysis of its sound would have, and a song list that
 * points to the result. The notes are split into melody, drums and other instruments, timed in
 * milliseconds and built into a FlatBuffers record together with beats and sections. That record
 * is then packed, encrypted and given a checksum footer. The list is the game's own with only the
 * row of that song changed.
 */
#include "kit/review/onsets.h"

#include "charts/made/onset_file.h"
#include "engine/data/compress.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "kit/content/catalogue.h"
#include "kit/review/made_list.h"
#include "kit/songs/maker.h"
#include "kit/sound/instruments.h"
#include "onset_file_generated.h"

namespace songs {
namespace {

namespace schema = ViravEroSchema;

uint32_t MillisecondsAt(const Song& song, uint32_t tick) {
  return uint32_t(std::lround(song.PlaceOf(tick) * 1000));
}
// The difference of the two rounded ends, not the rounded length, so that start plus length hits
// the rounded end exactly. From 1000.4 to 1500.6 ms gives 1501 - 1000 = 501, where rounding the
// length would give 500.
uint32_t MillisecondsOf(const Song& song, const Note& note) {
  return MillisecondsAt(song, note.off) - MillisecondsAt(song, note.on);
}

// The notes of one kind, of those that begin together the highest.
template <class Is>
std::vector<const Note*> HighestOf(const Song& song, Is is) {
  // The map keeps one note for each starting tick and hands them back in order of time. Of equal
  // pitches the first stays. The pointers lead into `song.notes`, so the song must outlive the
  // result.
  std::map<uint32_t, const Note*> line;
  for (const Note& note : song.notes) {
    if (!is(note)) continue;
    const Note*& kept = line[note.on];
    if (!kept || note.pitch > kept->pitch) kept = &note;
  }
  std::vector<const Note*> notes;
  for (const auto& [tick, note] : line) notes.push_back(note);
  return notes;
}

}  // namespace

std::string MakeOnsetFile(const Song& song, std::string_view key) {
  flatbuffers::FlatBufferBuilder file;
  constexpr uint8_t kSure = 100;
  // A part's first instrument decides for all its notes, so each part needs at least one, and it
  // must be known to `FindInstrument`.
  const auto isDrum = [&](const Note& note) {
    return sound::FindInstrument(song.parts[size_t(note.part)].instruments[0])->drums;
  };
  std::vector<flatbuffers::Offset<schema::OnsetMelody>> melody;
  for (const Note* note : HighestOf(song, [](const Note& note) { return note.leads; })) {
    // Doubling stretches a MIDI velocity of up to 127 to at most 254, which still fits the byte.
    melody.push_back(schema::CreateOnsetMelody(file, MillisecondsAt(song, note->on),
                                               MillisecondsOf(song, *note), uint8_t(note->velocity * 2),
                                               kSure, uint16_t(note->pitch)));
  }
  std::vector<flatbuffers::Offset<schema::OnsetInstrument>> others;
  for (const Note* note : HighestOf(song, [&](const Note& note) { return !note.leads && !isDrum(note); })) {
    others.push_back(schema::CreateOnsetInstrument(file, MillisecondsAt(song, note->on),
                                                   MillisecondsOf(song, *note), uint8_t(note->velocity * 2),
                                                   kSure, uint16_t(note->pitch)));
  }
  std::vector<flatbuffers::Offset<schema::OnsetDrum>> drums;
  for (const Note* note : HighestOf(song, isDrum)) {
    drums.push_back(schema::CreateOnsetDrumDirect(file, MillisecondsAt(song, note->on),
                                                  MillisecondsOf(song, *note), uint8_t(note->velocity * 2),
                                                  kSure, "PO1"));
  }
  std::vector<flatbuffers::Offset<schema::OnsetBeat>> beats;
  // One beat a quarter from tick 0, with none at the end itself: 480 ticks a quarter and an end at
  // 1920 give beats at 0, 480, 960 and 1440. The step must not be zero, or the loop would not end.
  for (uint32_t tick = 0; tick < song.end; tick += uint32_t(song.ticksPerQuarter))
    beats.push_back(schema::CreateOnsetBeat(file, MillisecondsAt(song, tick), 0, kSure, kSure));
  std::vector<flatbuffers::Offset<schema::NovelSegment>> segments;
  for (size_t i = 0; i < song.sections.size(); ++i) {
    // A section lasts until the next one begins, and the last until the song's end. They must be
    // in order of time, since `to - from` is unsigned and would wrap round.
    const uint32_t from = MillisecondsAt(song, song.sections[i].tick),
                   to = MillisecondsAt(song,
                                       i + 1 < song.sections.size() ? song.sections[i + 1].tick : song.end);
    segments.push_back(
        schema::CreateNovelSegment(file, from, to - from, uint8_t(i), kSure, kSure, 0, float(i)));
  }
  const double length = song.Length();
  // FlatBuffers can't nest tables while building, so all the parts above had to be complete before
  // this root is made.
  schema::FinishGeneralBuffer(
      file, schema::CreateGeneralDirect(file, "1", uint32_t(std::lround(song.bpm)), uint32_t(length * 1000),
                                        float(double(melody.size()) / length), 0, "[]", song.title.c_str(),
                                        song.genre.c_str(), "", "", &beats, &drums, &others, &melody, nullptr,
                                        &segments));
  // Only a view into the builder's buffer, so `file` has to stay alive and unchanged while it is
  // used.
  const std::string_view record(reinterpret_cast<const char*>(file.GetBufferPointer()), file.GetSize());
  const std::string packed = engine::Pack(record, engine::Packing::Gzip);
  // The MD5 is taken from the record before packing, whereas the SHA-256 below covers the
  // encrypted token.
  const std::string token = ViravEro::ViravEroDecrypt::Encrypt(packed, key, engine::Md5(record));
  std::string footer = engine::ToHex(engine::Sha256(token));
  // The hash has 64 hex digits; this pads it with zeros or cuts it to the fixed length. Nothing
  // separates token and footer, so that length is what tells them apart.
  footer.resize(ViravEro::ViravEroGenerator::META_FOOTER_LENGTH, '0');
  return "%" + song.file + "\n" + token + footer;
}

std::string OnsetSongList(const Song& song, const std::string& address, std::string_view file) {
  // Positions of the cells in a tab-separated row, counted from 0. The row of the song needs at
  // least 43 cells.
  enum Column {
    Unlock = 3,
    Version = 8,
    Chart = 10,
    Protected = 14,
    Starts = 19,
    Speeds = 20,
    TimeUnit = 42
  };
  std::string list;
  for (const std::string& line : engine::Split(OwnSongList(), '\n')) {
    std::vector<std::string> cells = engine::Split(line, '\t');
    // Matched as text against the first cell. Other rows are split and joined again without a
    // change.
    if (cells[0] == std::to_string(song.id)) {
      cells[Unlock] = "-3";
      cells[Version] = std::to_string(kit::ContentVersion(file));
      cells[Chart] = address;
      cells[Protected] = "0";
      cells[Starts] = "0;0;0";
      cells[Speeds] = "1;1;1";
      cells[TimeUnit] = "0";  // in seconds here
    }
    for (size_t i = 0; i < cells.size(); ++i) list += (i ? "\t" : "") + cells[i];
    list += "\n";
  }
  return list;
}

}  // namespace songs
