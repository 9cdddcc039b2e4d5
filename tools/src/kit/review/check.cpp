/*
 * Judges a finished song by its score, by its chart as the game's own parser reads it, and by its
 * sound. Check runs it all: Misread first, then harmony, fingers and level from the score, then
 * the mix, which is encoded and decoded again before it is measured. Complaints gather as
 * sentences in one list and don't stop the later checks, so one run tells everything. Places in
 * the score are ticks, which song.PlaceOf turns into seconds for the measures and the messages.
 */
#include "kit/review/check.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "charts/midi_generator_new.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "kit/songs/maker.h"
#include "kit/songs/mix.h"
#include "kit/sound/mastering.h"

namespace songs {
namespace {

constexpr double kMelodyAhead = 6;                // decibels above the rest
constexpr double kSlowestAttack = 10;             // milliseconds
constexpr double kGrowth = 0.3;                   // decibels from section to section
constexpr double kLevelTolerance = 1;             // decibels
constexpr double kShortest = 55, kLongest = 150;  // seconds
constexpr double kLongestRest = 1.5;              // seconds with nothing to press or hold
constexpr size_t kLongestTitle = 25;
constexpr size_t kTilesToStar = 7;

// What a level asks of the hands. A moment is one tile, or a pair.
struct Level {
  const char* name;
  double fewest, most;  // moments a second
  double densest;       // moments a second, over two seconds
  double closest;       // milliseconds from one to the next
  double pairs;         // share of them
};
// CheckLevel allows a little beyond these numbers, except for the densest two seconds and the
// pairs. A share of 0, as for Easy, makes a single pair too many.
constexpr Level kLevels[] = {
    {"Easy", 0.8, 1.9, 3, 270, 0},    {"Normal", 1.2, 2.5, 4, 260, 0.3}, {"Hard", 2.2, 3, 5, 180, 0.15},
    {"Expert", 3, 3.7, 6, 165, 0.15}, {"Master", 3.8, 4.6, 6, 125, 0.2}, {"Hell", 4, 5.3, 6, 125, 0.2},
};

std::string Decimal(double value) {
  return engine::ToText(value, 1);
}
std::string TimeText(const Song& song, uint32_t tick) {
  return "at " + Decimal(song.PlaceOf(tick)) + " s ";
}

bool Contains(const Chord& chord, int pitch) {
  // Compares without regard to the octave: 64 % 12 is 4, so every E counts alike. The chord's bass
  // and tones have to be given as 0 to 11.
  return chord.bass == pitch % 12 || std::count(chord.tones.begin(), chord.tones.end(), pitch % 12) > 0;
}

bool IsDrum(const Song& song, const Note& note) {
  // The part's first instrument decides for all of it; it has to be one that FindInstrument knows.
  return sound::FindInstrument(song.parts[size_t(note.part)].instruments[0])->drums;
}

std::string NameOf(int pitch) {
  constexpr const char* kNames[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
  // 60 gives "C4", because 60 / 12 - 1 is 4.
  return kNames[pitch % 12] + std::to_string(pitch / 12 - 1);
}

// On the first beat of a bar a melody note belongs to its chord, or leads into it by a step. Composers let it
// wait longer; they mark such chords.
void CheckHarmony(const Song& song, std::vector<std::string>& complaints) {
  for (uint32_t beat : song.strongBeats) {
    auto chord = std::find_if(song.harmony.begin(), song.harmony.end(),
                              [&](const Chord& c) { return c.from <= beat && beat < c.to; });
    if (chord == song.harmony.end() || chord->isFree) continue;
    const Note* top = nullptr;
    for (const Note& note : song.notes) {
      // Of the melody notes that begin on this beat, the highest counts; one held over from before
      // isn't looked at.
      if (note.leads && note.on == beat && (!top || note.pitch > top->pitch)) top = &note;
    }
    if (!top) continue;
    bool belongs = Contains(*chord, top->pitch);
    // Takes the first fitting note in the order of song.notes, which therefore have to be sorted
    // by time. Repeats of the same pitch are passed over, as they don't lead anywhere yet.
    auto next = std::find_if(song.notes.begin(), song.notes.end(), [&](const Note& note) {
      return note.leads && note.part == top->part && note.on > beat && note.pitch != top->pitch;
    });
    // A step is at most two semitones and has to arrive at a tone of the chord while the chord
    // still lasts. Over C major, D (62) resolves by going to C (60) or to E (64).
    bool resolves = next != song.notes.end() && next->on < chord->to &&
                    std::abs(next->pitch - top->pitch) <= 2 && Contains(*chord, next->pitch);
    if (!belongs && !resolves) {
      complaints.push_back(TimeText(song, beat) + NameOf(top->pitch) + " stands over " + chord->name);
    }
    for (const Note& other : song.notes) {
      // A melody note that resolves may rub until then, and drums aren't compared by pitch.
      if (other.on != beat || other.part == top->part || resolves || IsDrum(song, other)) continue;
      int distance = std::abs(other.pitch - top->pitch) % 12;
      // 1 and 11 are a semitone up or down, in whatever octave: 72 against 59 is 13, which leaves
      // 1. Two tones of the chord may stand so, as C and B do in a major seventh.
      if ((distance == 1 || distance == 11) && !(belongs && Contains(*chord, other.pitch))) {
        complaints.push_back(TimeText(song, beat) + NameOf(top->pitch) + " rubs against " +
                             NameOf(other.pitch) + " of " + song.parts[size_t(other.part)].name);
      }
    }
  }
}

void CheckFingers(const Song& song, std::vector<std::string>& complaints) {
  for (const Tile& tile : song.tiles) {
    int fingers = 0;
    for (const Tile& other : song.tiles) {
      // The tile itself is among the others and counts too. Equal beginnings count even for tiles
      // without length, while a hold that ends right at this tick has freed its finger. A hold
      // with a pair begun during it makes three fingers.
      bool together = other.on <= tile.on && (other.off > tile.on || other.on == tile.on);
      if (together) fingers += other.pair ? 2 : 1;
    }
    if (fingers > 2) {
      complaints.push_back(TimeText(song, tile.on) + "the tiles ask for " + std::to_string(fingers) +
                           " fingers");
    }
  }
}

// The lanes that a tile takes at that tick: while a slide crosses over, all on its way.
std::pair<int, int> LanesAt(const Cantrel::NoteData& tile, int tick) {
  // A big tile takes its own lane and the next one.
  if (tile.type == Cantrel::NoteDataType::Big_Tile) return {tile.laneIndex, tile.laneIndex + 1};
  int from = tile.laneIndex, at = tile.midiTimeOn;
  // Each segment leads to its lane within its number of ticks. From lane 0 at tick 0 to lane 2 in
  // 100 ticks, tick 50 gives lanes 0 to 2, and tick 100 gives lane 2 alone.
  for (size_t i = 0; tile.segmentLane && i < tile.segmentLane->size(); ++i) {
    const int to = (*tile.segmentLane)[i];
    at += (*tile.segmentMidi)[i];
    // Puts the smaller lane first for slides to the left as well, since the caller compares
    // ranges.
    if (tick < at) return std::minmax(from, to);
    from = to;
  }
  return {from, from};
}

// Two fingers can't share a lane: neither on a screen nor with a key for each.
void CheckHeldLanes(const Song& song, const Cantrel::NoteList& tiles, std::vector<std::string>& complaints) {
  if (song.chart == ChartKind::Old) return;  // the game gives those their lanes
  for (const auto& held : tiles) {
    if (held->duration <= 0) continue;
    for (const auto& tile : tiles) {
      const int tick = tile->midiTimeOn;
      // Both ends are left out: a tile may begin together with the hold or right when it ends.
      // This also keeps the hold from being compared with itself.
      if (tick <= held->midiTimeOn || tick >= held->midiTimeOff()) continue;
      const auto [first, last] = LanesAt(*held, tick);
      const auto [from, to] = LanesAt(*tile, tick);
      // Two ranges share a lane if each begins no later than the other ends: 0 to 2 and 2 to 3
      // meet in lane 2.
      if (from <= last && first <= to)
        complaints.push_back(TimeText(song, uint32_t(tick)) + "a tile begins in lane " +
                             std::to_string(from) + ", which is held");
      // Told even where the lanes as written don't meet, since a lane that isn't forced may still
      // change.
      if (!tile->forceLanePos)
        complaints.push_back(TimeText(song, uint32_t(tick)) +
                             "a tile begins during a hold and may come into its lane: it needs \"motif\"");
    }
  }
}

void CheckLevel(const Song& song, std::vector<std::string>& complaints) {
  const auto level = std::find_if(std::begin(kLevels), std::end(kLevels),
                                  [&](const Level& each) { return each.name == song.level; });
  // Without a known level there is nothing to measure against, so the rest of this check is left
  // out.
  if (level == std::end(kLevels)) return complaints.push_back("it says no level");
  std::map<double, bool> moments;  // whether it is a pair
  // `held` is the time up to which something was pressed or held. It starts at the first section,
  // so a long wait before the first tile counts as a rest too.
  double held = song.PlaceOf(song.sections[0].tick), rest = 0, restAt = 0;
  for (const Tile& tile : song.tiles) {
    const double at = song.PlaceOf(tile.on);
    auto [moment, first] = moments.try_emplace(at, tile.pair);
    // Two separate tiles at the same time make one moment, and that counts as a pair.
    moment->second |= !first;
    // Needs the tiles in the order of time. A hold that ends at 10 s with the next tile at 11.8 s
    // gives a rest of 1.8 s, which is too long.
    if (at - held > rest) rest = at - held, restAt = held;
    // A short tile during a long hold mustn't bring the end forward.
    held = std::max(held, double(song.PlaceOf(tile.off)));
  }
  const auto told = [&](const std::string& what, double is, double wanted) {
    complaints.push_back(what + " " + Decimal(is) + ", not " + Decimal(wanted) + ", as " + level->name +
                         " songs have");
  };
  const double length = song.PlaceOf(song.end), rate = moments.size() / length;
  // The 0.05 spares rates that differ by less than the one decimal shown: for Hard, which wants
  // 2.2, a rate of 2.16 passes and 2.1 doesn't.
  if (rate < level->fewest - 0.05) told("moments a second are", rate, level->fewest);
  if (rate > level->most + 0.05) told("moments a second are", rate, level->most);
  double densest = 0, closest = 1000, densestAt = 0, closestAt = 0;
  size_t pairs = 0;
  for (auto moment = moments.begin(); moment != moments.end(); ++moment) {
    pairs += moment->second;
    // The window is a millisecond short of two seconds, so that rounding can't let in the moment
    // exactly two seconds on. With one every 0.25 s it holds 8, which is 4 a second; a ninth would
    // make it 4.5.
    const auto after = moments.lower_bound(moment->first + 2 - 1e-3);
    if (const double count = double(std::distance(moment, after)) / 2; count > densest)
      densest = count, densestAt = moment->first;
    // `closest` starts at 1000 ms, so wider gaps aren't noted; the limits of all levels lie far
    // below that.
    if (const auto next = std::next(moment);
        next != moments.end() && (next->first - moment->first) * 1000 < closest)
      closest = (next->first - moment->first) * 1000, closestAt = moment->first;
  }
  if (densest > level->densest)
    told("at " + Decimal(densestAt) + " s moments a second are", densest, level->densest);
  if (closest < level->closest - 1)
    told("at " + Decimal(closestAt) + " s the milliseconds to the next are", closest, level->closest);
  // Of 100 moments in a Normal song 30 may be pairs, and 31 are too many.
  if (pairs > level->pairs * moments.size())
    told("of a hundred moments pairs are", 100.0 * pairs / moments.size(), 100 * level->pairs);
  if (rest > kLongestRest)
    complaints.push_back("at " + Decimal(restAt) + " s there is nothing to press for " + Decimal(rest) +
                         " s");
}

// The tiles of each section; a star falls at the end of each.
std::vector<std::vector<double>> TilesBySection(const Song& song) {
  std::vector<std::vector<double>> sections(song.sections.size());
  for (const Tile& tile : song.tiles) {
    // A tile on the border belongs to the section that begins there, and a hold counts where it
    // begins. Tiles before the second section all fall to the first.
    size_t section = 0;
    while (section + 1 < sections.size() && tile.on >= song.sections[section + 1].tick) ++section;
    sections[section].push_back(song.PlaceOf(tile.on));
  }
  return sections;
}

}  // namespace

// Spells a tile's kind as the parser's enum does, which matters because Misread compares the
// texts. Runs, big tiles and companions return early and take neither addition; a flicked pair of
// slides becomes "Dual_Slide_Flick".
std::string KindOf(const Tile& tile) {
  std::string kind;
  switch (tile.kind) {
    case TileKind::Tap: kind = "Single"; break;
    case TileKind::Hold: kind = tile.covered ? "Multi_Sfx" : "Multi"; break;
    case TileKind::Slide: kind = "Slide"; break;
    case TileKind::Run: return "Multi_Sfx";
    case TileKind::Big: return "Big_Tile";
    case TileKind::Companion: return "Companion_Tile";
  }
  if (tile.flick) kind += "_Flick";
  return tile.pair ? "Dual_" + kind : kind;
}

// Writes the song's chart, has the game's parser read it, and compares both sides as texts of
// tick, kind and lane. An empty result means that they agree and that no held lane is in the way.
std::vector<std::string> Misread(const Song& song) {
  const ParsedChart chart = MidiGeneratorNew::Parse(MakeChart(song), ChartTask());
  if (!chart.error.empty()) return {chart.error};
  const auto told = [&](int tick, std::string_view kind, int lane) {
    return std::to_string(tick) + " " + std::string(kind) +
           (song.chart == ChartKind::Old ? "" : " in lane " + std::to_string(lane));
  };
  // A multiset, because equal texts have to be matched one for one.
  std::multiset<std::string> made;
  for (const auto& note : chart.notes)
    made.insert(told(note->midiTimeOn, engine::EnumName(note->type), note->laneIndex));
  std::vector<std::string> complaints;
  for (const Tile& tile : song.tiles) {
    // The parser makes two notes of a pair, two lanes apart, so both are looked for: lane 0 asks
    // for 0 and 2, lane 3 for 3 and 1.
    for (int lane = tile.lane; lane <= tile.lane + (tile.pair ? 2 : 0); lane += 2) {
      const std::string wanted = told(int(tile.on), KindOf(tile), lane % 4);
      const auto found = made.find(wanted);
      if (found == made.end()) {
        complaints.push_back("the game doesn't make the tile at tick " + wanted);
      } else {
        // Erases this one entry; erasing by its text would take all equal ones along.
        made.erase(found);
      }
    }
  }
  // What is still here matched no tile of the song.
  for (const std::string& more : made) complaints.push_back("the game makes another tile at tick " + more);
  CheckHeldLanes(song, chart.notes, complaints);
  return complaints;
}

Review Check(const Song& song) {
  Review review;
  std::vector<std::string>& complaints = review.complaints;
  // This assigns the whole list, so it has to come before the checks that add to it.
  complaints = Misread(song);
  CheckHarmony(song, complaints);
  CheckFingers(song, complaints);
  CheckLevel(song, complaints);
  if (engine::LengthUtf16(song.title) > kLongestTitle)
    complaints.push_back("its title has more than " + std::to_string(kLongestTitle) + " letters");

  Mix mix = Play(song);
  if (mix.slowestAttack > kSlowestAttack) {
    complaints.push_back("a charted note of " + mix.slowestPart + " takes " + Decimal(mix.slowestAttack) +
                         " ms to be heard");
  }
  // Loudness and peak are measured on the sound after encoding and decoding, as a player gets to
  // hear it.
  sound::Stereo heard = sound::DecodeOgg(MakeSound(mix));
  double loudness = sound::LoudnessOf(heard), peak = sound::PeakOf(heard);
  if (std::abs(loudness - sound::kCommonLoudness) > kLevelTolerance) {
    complaints.push_back("its loudness is " + Decimal(loudness) + " LUFS, not " +
                         Decimal(sound::kCommonLoudness));
  }
  if (peak > sound::kHighestPeak) complaints.push_back("its highest peak is " + Decimal(peak) + " dB");

  // `before` starts so low that the first section passes as having grown unless it is all but
  // silent.
  double length = double(heard.size()) / sound::kRate, before = -100;
  if (length < kShortest || length > kLongest) complaints.push_back("it lasts " + Decimal(length) + " s");
  if (song.sections.size() != 3) complaints.push_back("it has no three sections");

  std::vector<std::vector<double>> sections = TilesBySection(song);
  std::string rates, levels;
  double first = 0, last = 0;
  for (size_t i = 0; i < sections.size(); ++i) {
    const std::vector<double>& tiles = sections[i];
    const std::string& name = song.sections[i].name;
    double from = song.PlaceOf(song.sections[i].tick);
    // The last section has no follower and runs to the end of the song.
    double to = i + 1 < sections.size() ? song.PlaceOf(song.sections[i + 1].tick) : song.PlaceOf(song.end);
    last = double(tiles.size()) / (to - from);
    if (i == 0) first = last;
    rates += (i ? " " : "") + Decimal(last);
    if (tiles.size() < kTilesToStar) complaints.push_back(name + " has too few tiles for its star");
    auto frame = [](double seconds) { return size_t(seconds * sound::kRate); };
    double level = sound::LoudnessOf(heard, frame(from), frame(to));
    levels += (i ? " " : "") + Decimal(level);
    // Compares with the section just before: -14.0 LUFS after -14.2 has grown by 0.2, which is
    // less than kGrowth, and is told.
    if (level < before + kGrowth) {
      complaints.push_back(name + " doesn't grow: " + Decimal(level) + " LUFS after " + Decimal(before));
    }
    before = level;
    // Melody and rest are measured in the mix, where they are still apart. With the melody at -15
    // and the rest at -20 it is 5 dB ahead, one too few.
    double ahead = sound::LoudnessOf(mix.melody, frame(from), frame(to)) -
                   sound::LoudnessOf(mix.rest, frame(from), frame(to));
    if (ahead < kMelodyAhead) {
      complaints.push_back("in " + name + " the melody is only " + Decimal(ahead) + " dB above the rest");
    }
  }

  // Compares the last section with the first alone; one between them may have fewer.
  if (last < first - 0.05) complaints.push_back("its last section has fewer tiles a second than its first");

  // The set names each kind once and sorts them, so the list doesn't depend on the order of the
  // tiles.
  std::set<std::string> kinds;
  for (const Tile& tile : song.tiles) kinds.insert(KindOf(tile));
  review.kinds.assign(kinds.begin(), kinds.end());
  std::string list;
  for (const std::string& kind : kinds) list += " " + kind;
  std::string title = song.title;
  // Fills the title up to 36 places so that the columns line up from song to song: 20 letters get
  // 16 blanks, and a title of 35 or more still gets one. Letters are counted in UTF-16 units,
  // since bytes would put titles with accents out of line.
  title.append(36 - std::min<size_t>(35, engine::LengthUtf16(title)), ' ');
  review.programme = title + Decimal(length) + " s   " + std::to_string(song.tiles.size()) + " tiles, " +
                     rates + " a second   " + levels + " LUFS  " + list;
  return review;
}

}  // namespace songs
