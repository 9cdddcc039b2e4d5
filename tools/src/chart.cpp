// What the game makes of a song's chart, and how much of it there is to press.
//
//   chart FILE [off]    header, tracks and notes; "off" switches off whatever the player may not have yet
//
// Protected files are opened with the keys of assets/config/settings.json.

#include <cstdio>
#include <map>
#include <set>

#include "charts/midi_generator_new.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "gameplay/tiles/short/tile_flick.h"
#include "kit/chart_file.h"

namespace {

using Cantrel::NoteDataType;
using engine::ToText;

// A file that can't be opened is thrown rather than returned as empty, so that Print needs no
// check; main prints the message and returns 1.
std::string Open(const std::string& file) {
  auto chart = ReadChartFile(file, ".");
  if (!chart) throw std::runtime_error(file + " can't be read, or is protected with another key");
  return std::move(*chart);
}

std::string WayOf(const Cantrel::NoteData& flick) {
  switch (TileFlick::GetNoteDirection(flick)) {
    case TileFlick::Direction::LEFT: return "left";
    case TileFlick::Direction::RIGHT: return "right";
    case TileFlick::Direction::UP: return "up";
    case TileFlick::Direction::DOWN: return "down";
  }
  // Reached only if the direction is none of the four; the note's line then gets two blanks and no
  // word.
  return "";
}

// Compares addresses, not names or contents, so the track has to be an element of the very
// MidiFile that the ChartTracks were made from; a copy would match nothing. The first match wins,
// and if there is no main track, whatever has no other role counts as tiles of the old format.
const char* RoleOf(const MidiTrack& track, const ChartTracks& tracks) {
  return &track == tracks.mainTrack       ? "the tiles"
         : &track == tracks.supportTrack  ? "the other hand"
         : &track == tracks.motifTrack    ? "lanes that stay"
         : &track == tracks.relationTrack ? "moods"
         : tracks.mainTrack               ? "-"
                                          : "the tiles, in the old format";
}

void PrintFile(const MidiFile& file, const ParsedChart& chart) {
  std::printf("%d ticks a quarter, %d quarters a minute, %s ticks a tile\n", file.ticksPerQuarter,
              chart.beatsPerMinute, ToText(chart.tickPerTile).c_str());
  for (const auto& [numerator, denominator] : chart.about.times)
    std::printf("%d/%d\n", numerator, denominator);
  for (const auto& [key, scale] : chart.about.keys) std::printf("%s %s\n", key.c_str(), scale.c_str());
  if (chart.header) std::printf("header %s\n", engine::WriteJson(*chart.header).Dump().c_str());
  const ChartTracks tracks(file);
  // Taken by reference, as RoleOf needs the address of the element in file.
  for (const MidiTrack& track : file.tracks) {
    const auto notes = std::count_if(track.events.begin(), track.events.end(), [](const MidiEvent& event) {
      return event.kind == MidiEvent::Kind::NoteOn;
    });
    if (notes)
      std::printf("track \"%s\": %s, %d notes\n", track.name.c_str(), RoleOf(track, tracks), int(notes));
  }
  for (const MoodChange& mood : chart.moods)
    std::printf("mood %d at %s s\n", mood.mood, ToText(mood.time, 3).c_str());
}

// A section lasts until the next one's first tile, the last one until the end of its last.
void PrintSections(const ParsedChart& chart) {
  struct Section {
    std::set<int> moments;  // tiles that begin together are pressed together
    float start = 0;
  };
  // Keyed by indexTrack, so the sections come out in rising order whatever the order of the notes.
  std::map<int, Section> sections;
  // Kept apart from the sections' own sets, because adding up their sizes would count a tick twice
  // that two sections share.
  std::set<int> moments;
  float end = 0;
  for (const auto& note : chart.notes) {
    Section& section = sections[note->indexTrack];
    // The set is empty only at a section's first note, so the start is taken once; a later note
    // with an earlier time doesn't move it back.
    if (section.moments.empty()) section.start = note->timeAppearScaleApplied;
    section.moments.insert(note->midiTimeOn);
    moments.insert(note->midiTimeOn);
    end = std::max(end, note->timeAppearScaleApplied + note->durationScaleApplied);
  }
  const auto print = [](const std::string& what, size_t count, float seconds) {
    std::printf("%s: %d moments to press in %s s, %s a second\n", what.c_str(), int(count),
                ToText(seconds, 1).c_str(), ToText(float(count) / seconds, 1).c_str());
  };
  for (auto section = sections.begin(); section != sections.end(); ++section) {
    // With sections starting at 0 and 30 s and the last tile ending at 50 s, the first lasts 30 s
    // and the second 20 s; 60 moments in the first make 2 a second.
    const auto next = std::next(section);
    print("section " + std::to_string(section->first), section->second.moments.size(),
          (next == sections.end() ? end : next->second.start) - section->second.start);
  }
  print("all", moments.size(), end - sections.begin()->second.start);
}

void PrintNotes(const ParsedChart& chart) {
  std::printf("\n   tick  chart s  sound s  section  kind               lane   held\n");
  for (const auto& note : chart.notes) {
    std::string more;
    if (note->segmentLane) {
      more += "  to";
      for (const int lane : *note->segmentLane) more += " " + std::to_string(lane);
    }
    if (note->type == NoteDataType::Single_Flick || note->type == NoteDataType::Dual_Single_Flick)
      more += "  " + WayOf(*note);
    if (note->numberOfTap) more += "  " + std::to_string(note->numberOfTap) + " taps";
    if (note->inCompanionPhase) more += "  with the other hand";
    if (note->forceLanePos) more += "  lane stays";
    // An odd number such as 1 marks the beginning, an even one such as 2 the end; 0 and below mark
    // nothing.
    if (note->noteEvent > 0) more += note->noteEvent % 2 ? "  begins its section" : "  ends its section";
    std::printf("%7d %8.3f %8.3f  %7d  %-17s  %4d  %5.3f%s\n", note->midiTimeOn, note->timeAppear,
                note->timeAppearScaleApplied, note->indexTrack, engine::EnumName(note->type).data(),
                note->laneIndex, note->durationScaleApplied, more.c_str());
  }
}

int Print(const std::string& path, bool isOff) {
  const std::string bytes = Open(path);
  std::string fault;
  // The bytes are read twice: here for the raw tracks that PrintFile lists, and by
  // MidiGeneratorNew below for the notes as the game makes them.
  const std::optional<MidiFile> file = MidiFile::Read(bytes, &fault);
  if (!file) throw std::runtime_error(path + " is damaged: " + fault);
  ChartTask task;
  if (isOff) task.switches = ChartSwitches::AllOff();
  const ParsedChart chart = MidiGeneratorNew::Parse(bytes, task);
  // Printed before chart.error is looked at, so that a chart with an error still shows its header
  // and tracks.
  PrintFile(*file, chart);
  if (!chart.error.empty()) throw std::runtime_error(chart.error);
  PrintSections(chart);
  PrintNotes(chart);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  const bool isOff = words.size() == 2 && words[1] == "off";
  if (words.size() != 1 && !isOff) {
    std::fprintf(stderr, "chart FILE [off]\n");
    return 1;
  }
  // Set before anything is parsed, and writes to stderr, so that warnings don't mix with the table
  // on stdout.
  engine::SetLogHook([](const engine::LogLine& line) {
    if (line.level == engine::LogLevel::Info) return;
    constexpr std::string_view kTagEnd = "</b>";  // the game's lines begin with a coloured tag
    const size_t tag = line.text.find(kTagEnd);
    // If the tag's end is found at 6, the line is printed from 10 on, as that mark has four
    // characters; a line without it is printed whole.
    std::fprintf(stderr, "%s\n", line.text.c_str() + (tag == line.text.npos ? 0 : tag + kTagEnd.size()));
  });
  try {
    return Print(words[0], isOff);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
