/*
 * Reads the text notation of notes, drums and figures into timed notes. Parser turns the text into
 * a tree of items, in which groups nest, and Layout walks that tree to give each note its place,
 * length, marks, velocity and touch. Both carry state from bar to bar: the parser the last note,
 * from which the next octave is reckoned, the layout the dynamic, the swell and whether a note
 * still sounds. So a passage goes through one of each, in order. Mistakes are gathered as
 * complaints while reading goes on.
 */
#include "kit/songs/notation.h"

#include <algorithm>
#include <cmath>

#include "engine/data/text.h"

namespace songs {
namespace {

constexpr std::string_view kMarks = "!x_=^v<>~@&$";

// One element of the text with its tail. Lengths are relative until Layout scales them, and a
// group's length is that of the whole group, whatever its contents add up to.
struct Item {
  enum class Kind { Notes, Rest, Hold, Group, Word } kind = Kind::Notes;
  std::vector<int> pitches;
  double length = 1;
  int repeat = 1;
  std::string marks, word;
  std::vector<Item> items;
  int line = 0;
};

// Doesn't look into groups, which count by their own length: "(C D E):2 F" makes 3. Words take no
// time, though their length field holds 1.
double TotalOf(const std::vector<Item>& items) {
  double total = 0;
  for (const Item& item : items) {
    if (item.kind != Item::Kind::Word) total += item.length * item.repeat;
  }
  return total;
}

double TouchOf(std::string_view word) {
  return word == "stacc" ? 0.45 : word == "tenuto" ? 0.93 : word == "legato" ? 1.0 : 0;
}

// The whole token must match, so "mf" is a word and "mf:2" isn't.
bool IsWord(std::string_view token) {
  return DynamicOf(token) || TouchOf(token) > 0 || token == "cresc" || token == "dim";
}

class Parser {
 public:
  Parser(Vocabulary vocabulary, Complaints& complaints) : vocabulary_(vocabulary), complaints_(complaints) {}

  std::vector<Item> Parse(const Line& line) {
    // The view points into the caller's line, which may be a temporary as in ReadNotes. That works
    // because items keep copies, not views.
    text_ = line.text;
    line_ = line.number;
    std::vector<Item> items = Sequence();
    // Sequence stops at the end of the text or at a ")", and at this level no group is open to
    // take the latter.
    if (!text_.empty()) Complain("there is a ) too many");
    return items;
  }

 private:
  void Complain(const std::string& what) { complaints_.Add(line_, what); }

  void SkipBlanks() {
    while (!text_.empty() && text_[0] == ' ') text_.remove_prefix(1);
  }
  bool Take(char c) {
    if (text_.empty() || text_[0] != c) return false;
    text_.remove_prefix(1);
    return true;
  }
  std::string_view TakeWhile(std::string_view allowed) {
    size_t end = std::min(text_.find_first_not_of(allowed), text_.size());
    std::string_view taken = text_.substr(0, end);
    text_.remove_prefix(end);
    return taken;
  }

  // Reads up to a ")" or the end and leaves the ")" to the caller. A "(" calls it again for the
  // contents.
  std::vector<Item> Sequence() {
    std::vector<Item> items;
    for (SkipBlanks(); !text_.empty() && text_[0] != ')'; SkipBlanks()) {
      std::string_view token = text_.substr(0, text_.find_first_of(" )"));
      Item item;
      item.line = line_;
      if (IsWord(token)) {
        text_.remove_prefix(token.size());
        item.kind = Item::Kind::Word;
        item.word = token;
        items.push_back(std::move(item));
        continue;
      }
      if (Take('(')) {
        item.kind = Item::Kind::Group;
        item.items = Sequence();
        if (!Take(')')) Complain("a ( has no )");
        // LayOne divides by this total.
        if (TotalOf(item.items) <= 0) Complain("a group is empty");
      } else if (Take('.')) {
        item.kind = Item::Kind::Rest;
      } else if (Take('-')) {
        item.kind = Item::Kind::Hold;
      } else {
        size_t left = text_.size();
        ReadPitches(item);
        // No progress means that no note stands here. The token is dropped so that the loop moves
        // on.
        if (text_.size() == left) {
          Complain("\"" + std::string(token) + "\" is no note");
          text_.remove_prefix(std::max<size_t>(token.size(), 1));
          continue;
        }
      }
      ReadTail(item, token);
      items.push_back(std::move(item));
    }
    return items;
  }

  // Length, repeat and marks may follow in any order, up to a blank or a ")".
  void ReadTail(Item& item, std::string_view token) {
    bool stated = false;
    while (!text_.empty() && text_[0] != ' ' && text_[0] != ')') {
      if (Take(':')) {
        item.length = ReadLength(TakeWhile("0123456789./"));
        stated = true;
        if (item.length <= 0) Complain("\"" + std::string(token) + "\" has no length");
      } else if (Take('*')) {
        item.repeat = int(engine::ParseInt(TakeWhile("0123456789")).value_or(0));
        // Text that can't be read as a number has become 0 and is caught here too.
        if (item.repeat < 1 || item.repeat > 64) {
          Complain("\"" + std::string(token) + "\" is repeated a strange number of times");
          item.repeat = 1;
        }
      } else if (kMarks.find(text_[0]) != std::string_view::npos) {
        item.marks += text_[0];
        text_.remove_prefix(1);
      } else {
        Complain("\"" + std::string(token) + "\" can't be read");
        // The rest of the token serves as its own set of allowed characters. It holds no blank or
        // ")", so exactly that rest is dropped.
        TakeWhile(text_.substr(0, text_.find_first_of(" )")));
        return;
      }
    }
    bool covered = item.marks.find_first_of("@&") != std::string::npos;
    // "(C D E)@" lasts 3 units, while a plain "(C D E)" squeezes its notes into 1.
    if (covered && !stated && item.kind == Item::Kind::Group) item.length = TotalOf(item.items);
  }

  // Reads pitches joined by "+", in Notes from the bottom up. Afterwards the first one counts as
  // the last step, so the next note is reckoned from the bottom of the chord and not from its top.
  void ReadPitches(Item& item) {
    int above = 0, first = 0;
    do {
      int pitch = vocabulary_ == Vocabulary::Notes   ? ReadNote(above)
                  : vocabulary_ == Vocabulary::Drums ? ReadDrum()
                                                     : ReadChordTone();
      if (pitch == 0) return;
      if (!first) first = lastStep_;
      above = pitch;
      item.pitches.push_back(pitch);
    } while (Take('+'));
    lastStep_ = first;
  }

  // Answers 0 for what is no note.
  int ReadNote(int above) {
    constexpr std::string_view kLetters = "CDEFGAB";
    constexpr int kSemitones[] = {0, 2, 4, 5, 7, 9, 11};
    if (text_.empty()) return 0;
    size_t letter = kLetters.find(text_[0]);
    if (letter == std::string_view::npos) return 0;
    text_.remove_prefix(1);
    int pitch = kSemitones[letter];
    while (!text_.empty() && (text_[0] == '#' || text_[0] == 'b')) {
      pitch += text_[0] == '#' ? 1 : -1;
      text_.remove_prefix(1);
    }
    // Without a digit the octave is the one that brings the note within three steps of the last:
    // after B4 (step 34), C gives floor(37 / 7) = 5, so C5, and F gives floor(34 / 7) = 4, so F4.
    int octave;
    std::string_view digits = TakeWhile("0123456789");
    if (!digits.empty()) {
      octave = digits[0] - '0';
    } else if (lastStep_ == 0) {
      Complain("the first note of a passage names its octave, like C4");
      octave = 4;
    } else {
      // Steps count the white keys, so that the nearest name is meant, whatever its accidental.
      octave = int(std::floor((lastStep_ - int(letter) + 3) / 7.0));
      // In a chord each note lies above the one before: in C4+G the nearest G would be G3, step
      // 25, which isn't above step 28, so it becomes G4.
      if (above) {
        while (octave * 7 + int(letter) <= lastStep_) ++octave;
        while ((octave - 1) * 7 + int(letter) > lastStep_) --octave;
      }
    }
    for (; !text_.empty() && (text_[0] == '\'' || text_[0] == ','); text_.remove_prefix(1)) {
      octave += text_[0] == '\'' ? 1 : -1;
    }
    lastStep_ = octave * 7 + int(letter);
    // C4 is 0 + 12 * 5 = 60.
    pitch += 12 * (octave + 1);
    if (pitch < 21 || pitch > 108) {
      Complain("a note is beyond the keys of a piano");
      // A valid pitch stands in, since 0 would mean that no note was read.
      return 60;
    }
    return pitch;
  }

  int ReadDrum() {
    static const std::map<char, int> kDrums = {{'k', 36}, {'s', 38}, {'h', 42}, {'o', 46},
                                               {'r', 51}, {'z', 49}, {'c', 39}, {'t', 54},
                                               {'w', 76}, {'l', 45}, {'m', 47}};
    auto drum = text_.empty() ? kDrums.end() : kDrums.find(text_[0]);
    if (drum == kDrums.end()) return 0;
    text_.remove_prefix(1);
    return drum->second;
  }

  // Answers a code, not a pitch; AddTones resolves it once the chord is known. Each ' adds
  // kFigureOctave, which AddTones takes off again as 12 semitones.
  int ReadChordTone() {
    if (text_.empty()) return 0;
    char c = text_[0];
    int tone = c == 'b' ? kBass : c == 'f' ? kFifth : c == 'c' ? kChord : c >= '1' && c <= '9' ? c - '0' : 0;
    if (tone == 0) return 0;
    text_.remove_prefix(1);
    while (Take('\'')) tone += kFigureOctave;
    return tone;
  }

  Vocabulary vocabulary_;
  Complaints& complaints_;
  std::string_view text_;
  int line_ = 0;
  // White keys counted from C0; 0 means that no note has been read yet. C0 itself is below the
  // lowest key allowed.
  int lastStep_ = 0;
};

// Lays items one after the other and follows dynamics and touch on the way.
class Layout {
 public:
  explicit Layout(int velocity) : velocity_(velocity) {}

  // Moves `at` past what it lays. The marks are those of the groups around, handed down to each
  // item: "(C D E)~" gives "~" to C and D but not to E.
  void Lay(const std::vector<Item>& items, double& at, double scale, const std::string& marks) {
    for (size_t i = 0; i < items.size(); ++i) {
      const Item& item = items[i];
      if (item.kind == Item::Kind::Word) {
        Turn(item.word, at);
        continue;
      }
      for (int k = 0; k < item.repeat; ++k) {
        std::string own = item.marks + marks;
        // A slide over a group or a repeated note ends with its last one.
        bool last = k == item.repeat - 1 && i == items.size() - 1;
        if (last && marks.find('~') != std::string::npos)
          own.erase(std::remove(own.begin(), own.end(), '~'), own.end());
        LayOne(item, at, item.length * scale, own);
      }
    }
  }

  std::vector<Written> Finish(double end) {
    // A swell still open at the end gets its target here.
    Turn("", end);
    return std::move(notes_);
  }

 private:
  void LayOne(const Item& item, double& at, double length, const std::string& marks) {
    switch (item.kind) {
      case Item::Kind::Group: {
        size_t cover = marks.find_first_of("@&");
        size_t from = notes_.size();
        double start = at;
        // The contents share the group's length: in "(C D E):2" each note lasts 2/3. Under a
        // cover, the notes inside lose the group's marks and get "x" instead.
        Lay(item.items, at, length / TotalOf(item.items), cover == std::string::npos ? marks : "x");
        // A covered group of rests has laid no note that could carry the marks.
        if (cover != std::string::npos && from < notes_.size()) {
          Written& first = notes_[from];
          first.marks = marks;
          first.covered = at - start;
          for (size_t i = from + 1; i < notes_.size(); ++i) first.inside.push_back(notes_[i].at);
        }
        // Set from the start, so that rounding errors of thirds and the like don't add up.
        at = start + length;
        return;
      }
      case Item::Kind::Notes: {
        Written note;
        note.at = at;
        note.length = length;
        note.pitches = item.pitches;
        note.marks = marks;
        note.velocity = velocity_;
        note.touch = touch_;
        note.line = item.line;
        notes_.push_back(std::move(note));
        sounding_ = true;
        break;
      }
      case Item::Kind::Hold:
        // "C - -" grows from 1 to 2 to 3 units, also over a bar line. After a rest nothing sounds,
        // and the hold is silent.
        if (sounding_) notes_.back().length = at + length - notes_.back().at;
        break;
      default: sounding_ = false;
    }
    at += length;
  }

  // A new dynamic ends a swell: what lies between grows evenly.
  void Turn(const std::string& word, double at) {
    if (TouchOf(word) > 0) {
      touch_ = TouchOf(word);
      return;
    }
    if (swell_ != 0 || word == "cresc" || word == "dim" || word.empty()) {
      // A swell that no dynamic ends goes 14 up or down: from mf, 81, a cresc reaches 95.
      int target = DynamicOf(word) ? DynamicOf(word) : std::clamp(velocity_ + 14 * swell_, 30, 122);
      for (Written& note : notes_) {
        // From p to f over 4 units, a note at 2 gets 57 + 38 * 2 / 4 = 76. The test of `at` also
        // keeps the division from being by zero.
        if (swell_ != 0 && note.at >= swellStart_ && at > swellStart_) {
          note.velocity = int(
              std::lround(velocity_ + (target - velocity_) * (note.at - swellStart_) / (at - swellStart_)));
        }
      }
      // Only after the loop, which needs the velocity at the start of the swell.
      if (swell_ != 0) velocity_ = target;
    }
    if (DynamicOf(word)) velocity_ = DynamicOf(word);
    swell_ = word == "cresc" ? 1 : word == "dim" ? -1 : 0;
    swellStart_ = at;
  }

  std::vector<Written> notes_;
  int velocity_, swell_ = 0;
  double swellStart_ = 0, touch_ = 0.93;
  bool sounding_ = false;
};

}  // namespace

// Answers 0 for text that is no number and for a fraction over 0; callers take 0 for an error.
double ReadLength(std::string_view text) {
  size_t slash = text.find('/');
  double top = engine::ParseNumber(text.substr(0, slash)).value_or(0);
  if (slash == std::string_view::npos) return top;
  double bottom = engine::ParseNumber(text.substr(slash + 1)).value_or(0);
  return bottom > 0 ? top / bottom : 0;
}

int DynamicOf(std::string_view word) {
  static const std::map<std::string_view, int> kDynamics = {
      {"ppp", 34}, {"pp", 45}, {"p", 57}, {"mp", 69}, {"mf", 81}, {"f", 95}, {"ff", 109}, {"fff", 121}};
  auto found = kDynamics.find(word);
  return found == kDynamics.end() ? 0 : found->second;
}

// The first part read with a bar count of 0 sets the count for those after it.
std::vector<Written> ReadNotes(const std::vector<Line>& lines, Vocabulary vocabulary, Bars& bars,
                               int velocity, Complaints& complaints) {
  Parser parser(vocabulary, complaints);
  std::vector<std::vector<Item>> parsed;
  for (const Line& line : lines) {
    for (const std::string& text : engine::Split(line.text, '|')) {
      std::string_view bar = engine::Trim(text);
      if (bar.empty()) continue;
      if (bar == "%") {
        if (parsed.empty()) {
          complaints.Add(line.number, "there is no bar before this %");
        } else {
          // The copy has its octaves resolved already, so it repeats the same pitches.
          parsed.push_back(parsed.back());
        }
      } else {
        parsed.push_back(parser.Parse({line.number, std::string(bar)}));
      }
    }
  }
  if (bars.count == 0) bars.count = int(parsed.size());
  if (int(parsed.size()) != bars.count) {
    complaints.Add(lines[0].number, "here are " + std::to_string(parsed.size()) + " bars, the passage has " +
                                        std::to_string(bars.count));
    return {};
  }
  Layout layout(velocity);
  double at = 0;
  for (int i = 0; i < bars.count; ++i) {
    double length = TotalOf(parsed[i]);
    // The tolerance is for lengths such as thirds. A wrong bar is still laid, so that mistakes in
    // later bars are told as well.
    if (std::abs(length - bars.LengthOf(i)) > 1e-6) {
      int line = parsed[i].empty() ? lines[0].number : parsed[i][0].line;
      complaints.Add(line, "bar " + std::to_string(i + 1) + " of the passage has " +
                               engine::ToText(float(length)) + " units, not " +
                               engine::ToText(float(bars.LengthOf(i))));
    }
    // Starting anew at each bar keeps a bar of the wrong length from shifting the next.
    at = bars.StartOf(i);
    layout.Lay(parsed[i], at, 1, "");
  }
  return layout.Finish(at);
}

std::vector<Written> ReadFigure(const Line& line, Vocabulary vocabulary, Complaints& complaints) {
  std::vector<Item> items = Parser(vocabulary, complaints).Parse(line);
  if (TotalOf(items) <= 0) {
    complaints.Add(line.number, "this figure has no notes");
    return {};
  }
  // The velocity is only a filler; PlayFigure puts its own in its place.
  Layout layout(0);
  double at = 0;
  // Scales the figure to a total of 1: "b c c" begins at 0, 1/3 and 2/3, and PlayFigure multiplies
  // by the length of a bar.
  layout.Lay(items, at, 1 / TotalOf(items), "");
  return layout.Finish(at);
}

}  // namespace songs
