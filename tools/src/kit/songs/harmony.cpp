/*
 * Turns chord names into tones, places the chords in time over the bars of a passage, and plays a
 * short pattern of chord tones through them. ReadHarmony splits its lines into bars of weighted
 * names before it places them, with ReadChord spelling out the names. PlayFigure repeats its
 * figure in each bar, looks up the chord that sounds at each place and lets AddTones turn the
 * figure's codes into pitches. Tones are numbers from 0 to 11, counted from C, until AddTones
 * gives them an octave.
 */
#include "kit/songs/harmony.h"

#include <algorithm>
#include <cmath>

#include "engine/data/text.h"

namespace songs {
namespace {

// Eats the root and its accidentals from the caller's view, so that the kind of chord is left. A
// flat adds 11 instead of taking 1, which keeps the sum from falling below zero: Bb is (11 + 11) %
// 12 = 10. Without a note letter in front it answers -1 and leaves the text alone.
int ReadRoot(std::string_view& text) {
  static const std::map<char, int> kRoots = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5},
                                             {'G', 7}, {'A', 9}, {'B', 11}};
  auto letter = text.empty() ? kRoots.end() : kRoots.find(text[0]);
  if (letter == kRoots.end()) return -1;
  text.remove_prefix(1);
  int root = letter->second;
  while (!text.empty() && (text[0] == '#' || text[0] == 'b')) {
    root += text[0] == '#' ? 1 : 11;
    text.remove_prefix(1);
  }
  return root % 12;
}

// The second modulo is needed because % keeps a negative sign: for tone 0 from 43, -43 % 12 is -7,
// which becomes 5 and gives 48.
int AtOrAbove(int tone, int lowest) {
  return lowest + ((tone - lowest) % 12 + 12) % 12;
}

constexpr double kClose = 1e-6;  // places that differ by less are one

// Octave shifts come off the code first, 12 semitones each, so that the rest can be compared with
// the plain codes. The chord must have tones.
void AddTones(const Chord& chord, int code, int lowest, std::vector<int>& pitches) {
  int up = 0;
  for (; code > kFigureOctave / 2; code -= kFigureOctave) up += 12;
  for (; code < -kFigureOctave / 2; code += kFigureOctave) up -= 12;
  if (code == kBass) {
    pitches.push_back(AtOrAbove(chord.bass, lowest) + up);
    return;
  }
  if (code == kFifth) {
    pitches.push_back(AtOrAbove(chord.tones[std::min<size_t>(2, chord.tones.size() - 1)], lowest) + up);
    return;
  }
  std::vector<int> tones;
  for (int tone : chord.tones) tones.push_back(AtOrAbove(tone, lowest + 12) + up);
  // Digits count from the lowest pitch, not from the root: Am from 36 sorts to 48, 52, 57, so 1 is
  // the C.
  std::sort(tones.begin(), tones.end());
  int size = int(tones.size());
  if (code == kChord) {
    pitches.insert(pitches.end(), tones.begin(), tones.end());
  } else {
    // Digits past the last tone go on an octave higher: in a triad, 4 is tone 1 plus 12.
    pitches.push_back(tones[(code - 1) % size] + 12 * ((code - 1) / size));
  }
}

}  // namespace

// What ReadRoot leaves must match a kind exactly: Dm7/A has root 2 and kind m7, so its tones are
// 2, 5, 9, 0 and its bass is 9. When the answer is false, the chord may be partly filled.
bool ReadChord(std::string_view name, Chord& chord) {
  static const std::map<std::string_view, std::vector<int>> kKinds = {{"", {0, 4, 7}},
                                                                      {"m", {0, 3, 7}},
                                                                      {"7", {0, 4, 7, 10}},
                                                                      {"m7", {0, 3, 7, 10}},
                                                                      {"maj7", {0, 4, 7, 11}},
                                                                      {"dim", {0, 3, 6}},
                                                                      {"dim7", {0, 3, 6, 9}},
                                                                      {"m7b5", {0, 3, 6, 10}},
                                                                      {"aug", {0, 4, 8}},
                                                                      {"sus4", {0, 5, 7}},
                                                                      {"sus2", {0, 2, 7}},
                                                                      {"6", {0, 4, 7, 9}},
                                                                      {"m6", {0, 3, 7, 9}},
                                                                      {"9", {0, 4, 7, 10, 2}},
                                                                      {"7b9", {0, 4, 7, 10, 1}},
                                                                      {"add9", {0, 4, 7, 2}},
                                                                      {"7sus4", {0, 5, 7, 10}},
                                                                      {"5", {0, 7}},
                                                                      {"aug6", {0, 4, 10}},
                                                                      {"madd9", {0, 3, 7, 2}},
                                                                      {"maj9", {0, 4, 7, 11, 2}},
                                                                      {"m9", {0, 3, 7, 10, 2}},
                                                                      {"1", {0}}};
  chord.name = name;
  std::string_view text = name.substr(0, name.find('/'));
  int root = ReadRoot(text);
  auto kind = kKinds.find(text);
  if (root < 0 || kind == kKinds.end()) return false;
  chord.tones.clear();
  for (int step : kind->second) chord.tones.push_back((root + step) % 12);
  chord.bass = root;
  if (size_t slash = name.find('/'); slash != std::string_view::npos) {
    std::string_view bass = name.substr(slash + 1);
    chord.bass = ReadRoot(bass);
    if (chord.bass < 0 || !bass.empty()) return false;
  }
  return true;
}

// Needs two passes, because a chord's length depends on the total weight of its bar. A bar count
// of 0 is filled in from this harmony; otherwise the counts must agree.
std::vector<PlacedChord> ReadHarmony(const std::vector<Line>& lines, Bars& bars, Complaints& complaints) {
  struct Share {
    std::string name;
    double weight;
    int line;
  };
  std::vector<std::vector<Share>> parsed;
  for (const Line& line : lines) {
    for (const std::string& text : engine::Split(line.text, '|')) {
      std::string_view bar = engine::Trim(text);
      if (bar.empty()) continue;
      // A % in first place has nothing to repeat; it goes on as a name and is refused by
      // ReadChord.
      if (bar == "%" && !parsed.empty()) {
        parsed.push_back(parsed.back());
        continue;
      }
      parsed.emplace_back();
      for (const std::string& token : engine::Split(bar, ' ')) {
        if (token.empty()) continue;
        size_t colon = token.find(':');
        double weight =
            colon == std::string::npos ? 1 : ReadLength(std::string_view(token).substr(colon + 1));
        parsed.back().push_back({token.substr(0, colon), weight, line.number});
      }
    }
  }
  if (bars.count == 0) bars.count = int(parsed.size());
  if (int(parsed.size()) != bars.count) {
    complaints.Add(lines[0].number, "the harmony has " + std::to_string(parsed.size()) +
                                        " bars, the passage " + std::to_string(bars.count));
    return {};
  }
  std::vector<PlacedChord> harmony;
  for (int i = 0; i < bars.count; ++i) {
    double total = 0, at = bars.StartOf(i);
    for (const Share& share : parsed[i]) total += share.weight;
    for (const Share& share : parsed[i]) {
      // In a bar of 8 units, "F G7:3" has a total weight of 4, so F lasts 2 units and G7 lasts 6.
      double length = bars.LengthOf(i) * share.weight / total;
      // The chord before may lie in an earlier bar. At the very start "-" is read as a name and
      // refused.
      if (share.name == "-" && !harmony.empty()) {
        harmony.back().length += length;
      } else {
        PlacedChord placed{at, length, {}};
        std::string_view name = share.name;
        if (placed.chord.isFree = name.ends_with('!'); placed.chord.isFree) name.remove_suffix(1);
        if (share.weight <= 0 || (name != "." && !ReadChord(name, placed.chord))) {
          complaints.Add(share.line, "\"" + share.name + "\" is no chord");
          return {};
        }
        harmony.push_back(std::move(placed));
      }
      at += length;
    }
  }
  return harmony;
}

std::string FigureOf(std::string_view name, double quarters) {
  // Bars of 3 quarters (3/4 or 6/8) or 1.5 take the second text of a pair, all others the first.
  bool three = std::abs(quarters - 3) < 0.01 || std::abs(quarters - 1.5) < 0.01;
  static const std::map<std::string_view, std::pair<const char*, const char*>> kFigures = {
      {"broken", {"1 3 2 3 1 3 2 3", "1 3 2 3 2 3"}},
      {"arpeggio", {"b 1 2 3 4 3 2 1", "b 1 2 3 2 1"}},
      {"waltz", {"b c c c", "b c c"}},
      {"stride", {"b c f c", "b c c"}},
      {"pulse", {"c c c c c c c c", "c c c c c c"}},
      {"pad", {"c", "c"}},
      {"bass", {"b", "b"}}};
  auto found = kFigures.find(name);
  if (found == kFigures.end()) return std::string(name);
  return three ? found->second.second : found->second.first;
}

std::vector<Written> PlayFigure(const std::vector<Written>& figure, const std::vector<PlacedChord>& harmony,
                                const Bars& bars, int lowest, bool ring, int velocity) {
  std::vector<Written> notes;
  for (int bar = 0; bar < bars.count; ++bar) {
    // A short first bar is the end of a whole one, a short last bar its beginning.
    double skipped = bar == 0 ? bars.length - bars.first : 0;
    for (const Written& tone : figure) {
      // Figure places are shares of a whole bar. With bars of 8 units and a first bar of 2, 6 are
      // skipped: a tone at 0.75 falls on the start, one at 0.5 comes to -2 and is left out.
      double at = tone.at * bars.length - skipped, length = tone.length * bars.length;
      if (at < -kClose || at > bars.LengthOf(bar) - kClose) continue;
      length = std::min(length, bars.LengthOf(bar) - at);
      at += bars.StartOf(bar);
      // A note that outlasts its chord is struck again with the next one.
      for (double left = length, rest = 0; left > kClose; left -= rest, at += rest) {
        // Searching from the back finds the latest chord that has begun. The tolerance keeps a
        // rounding error from picking the chord that is just ending.
        auto chord =
            std::find_if(harmony.rbegin(), harmony.rend(), [&](auto& c) { return c.at <= at + kClose; });
        if (chord == harmony.rend()) break;
        rest = chord->at + chord->length - at;
        // A rest adds no note, but the loop still steps over its length to the next chord.
        if (chord->chord.tones.empty()) continue;
        Written note = tone;
        note.at = at;
        // With ring, a note sounds until its chord ends, for a whole bar at most; otherwise it
        // keeps its written length up to the change of chord.
        note.length = ring ? std::min(rest, bars.length) : std::min(left, rest);
        note.touch = ring ? 1 : tone.touch;
        note.velocity = velocity;
        // The copied pitches are still figure codes and must go before the real ones are added.
        note.pitches.clear();
        for (int code : tone.pitches) AddTones(chord->chord, code, lowest, note.pitches);
        notes.push_back(std::move(note));
      }
    }
  }
  return notes;
}

}  // namespace songs
