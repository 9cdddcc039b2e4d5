#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// How notes are written in a song's text.
//
//   C4 E G | A:2 . -        a pitch is the nearest to the one before; a digit names its octave, ' is an
//                           octave higher, , one lower. Each note is one unit long, :2 two of them, :1/2
//                           half.
//                           "." is a rest, "-" holds on what sounds. "|" ends a bar, "%" is the bar before
//                           again.
//   C4+E+G                  together, each above the one before
//   (C D E F):2             share two units evenly, or by the lengths they state
//   (C D)*3                 three times
//   p mf ff cresc dim       as printed in any score; so are stacc, legato, tenuto
//
// Marks at the end of a note say what its tile is. Without one a note is tapped, or held when it is long.
//   !  always a tile      x  never one        _  held           =  for two fingers
//   ^ v < >  flicked      ~  leads on to the next note, past those with x: one slide
//   (...)@  a big tile, tapped as often as it has notes     (...)&  a long tile over all of them; unless they
//           state a length, the notes of both keep their own
//   $  a companion tile
namespace songs {

struct Line {
  int number;
  std::string text;
};

// Collects what is wrong with a song's text.
class Complaints {
 public:
  Complaints(std::string path, std::vector<std::string>& out) : path_(std::move(path)), out_(out) {}
  void Add(int line, const std::string& what) {
    out_.push_back(path_ + ":" + std::to_string(line) + ": " + what);
  }
  bool Any() const { return !out_.empty(); }

 private:
  std::string path_;
  std::vector<std::string>& out_;
};

// A note as written, its place and length in units from the start of its passage.
struct Written {
  double at = 0, length = 1;
  std::vector<int> pitches;
  std::string marks;
  int velocity = 80;
  double touch = 0.93;         // how much of its length it sounds
  std::vector<double> inside;  // places of the notes that a big or long tile on this one covers
  double covered = 0;          // length of all of them
  int line = 0;
};

// How a bar is divided, as places in units: whole bars of `length`, the first and last may be shorter.
struct Bars {
  double length = 4, first = 4, last = 4;
  int count = 0;
  double StartOf(int bar) const { return bar == 0 ? 0 : first + (bar - 1) * length; }
  double LengthOf(int bar) const { return bar == 0 ? first : bar == count - 1 ? last : length; }
  double Total() const { return count == 0 ? 0 : StartOf(count - 1) + LengthOf(count - 1); }
};

enum class Vocabulary {
  Notes,
  Drums,    // k kick, s snare, h hat, o open hat, r ride, z crash, c clap, t tambourine, w woodblock, l low
            // tom, m tom
  Figures,  // b bass, f its fifth, c the chord, 1 to 9 its tones upwards: spread over each bar
};

// Reads notes and drums. A passage whose number of bars isn't known yet (0) takes it from here.
std::vector<Written> ReadNotes(const std::vector<Line>& lines, Vocabulary vocabulary, Bars& bars,
                               int velocity, Complaints& complaints);

// A figure for one bar; its places and lengths are shares of the bar. Pitches are kBass, kFifth, kChord or
// the number of a chord tone, in steps of 100 for octaves higher.
inline constexpr int kBass = -1, kFifth = -2, kChord = -3, kFigureOctave = 100;
std::vector<Written> ReadFigure(const Line& line, Vocabulary vocabulary, Complaints& complaints);

// "1.5" and "3/8"; 0 when it is neither.
double ReadLength(std::string_view text);
// The velocity of "mf"; 0 for other words.
int DynamicOf(std::string_view word);

}  // namespace songs
