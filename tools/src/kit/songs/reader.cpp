/*
 * Turns the text of one song into a Song with notes, harmony, tiles and sections. The text is
 * first sorted into head and passages, then tempo and tick sizes are settled, and the passages are
 * played one after another, each starting at the quarter where the last one ended. Within a
 * passage the parts become notes in units, which are turned into ticks and also handed on as the
 * material for tiles. Complaints are shared by these stages: a stage starts only while there are
 * none, and one complaint is enough to yield no song.
 */
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <set>

#include "catalogue/song_sections.h"
#include "charts/midi/tempo_map.h"
#include "charts/note_time.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/songs/harmony.h"
#include "kit/songs/maker.h"
#include "kit/songs/tiles.h"
#include "kit/sound/instruments.h"

namespace songs {
namespace {

constexpr double kLead = 0.05;  // seconds of silence before the first note
constexpr double kTail = 1;     // seconds in which the last tile's sound dies away

// A section or passage as written, not yet played. A key gets into the map together with its first
// line, so the list behind it is never empty and Find may take element 0.
struct PassageText {
  std::string name;
  int line = 0;
  bool opensSection = false;
  float speed = 1;
  std::map<std::string, std::vector<Line>> lines;  // by their first word

  // Gives the first line under the key, or null. A setting written twice in a passage thus counts
  // with its first line, while the lines of a part are read from the map as a whole.
  const Line* Find(const std::string& key) const {
    auto found = lines.find(key);
    return found == lines.end() ? nullptr : &found->second[0];
  }
};

// What a part says of itself in the head of the song.
struct PartText {
  Part part;
  // The lowest pitch handed to PlayFigure, 48 unless "from" names a note. Written notes take no
  // heed of it.
  int lowest = 48;
  bool ring = false, drums = false;
};

// Without a blank, find answers npos; the min turns that into the size, so the whole text is the
// word and the rest is empty.
std::pair<std::string, std::string> FirstWord(std::string_view text) {
  text = engine::Trim(text);
  size_t blank = std::min(text.find(' '), text.size());
  return {std::string(text.substr(0, blank)), std::string(engine::Trim(text.substr(blank)))};
}

// Several blanks in a row make empty pieces, which are dropped, so columns in a song may be lined
// up with blanks.
std::vector<std::string> Words(std::string_view text) {
  std::vector<std::string> words;
  for (const std::string& word : engine::Split(text, ' ')) {
    if (!word.empty()) words.push_back(word);
  }
  return words;
}

// Accents of the bar, so that evenly written notes don't sound typed.
int Accent(double at, double unit, const Bars& bars) {
  // A short first bar counts as the end of a full one: with 4 units a bar and a first bar of 1,
  // the place 0 is unit 3 of its bar and gets no accent of a bar's start. The 1e-9 keeps a place a
  // hair before a bar line from landing at the end of the bar before.
  double inBar =
      at < bars.first ? at + bars.length - bars.first : std::fmod(at - bars.first + 1e-9, bars.length);
  // The unit is a share of a whole note, hence the 4. In units of 1/16, place 4 is 1 quarter and
  // gets 0, place 2 is 0.5 and gets -4, place 1 is 0.25 and gets -6.
  double quarters = inBar * unit * 4;
  if (inBar < 1e-6) return 5;
  if (std::abs(quarters - std::round(quarters)) < 1e-6) return 0;
  return std::abs(quarters * 2 - std::round(quarters * 2)) < 1e-6 ? -4 : -6;
}

// Holds the state of reading one song. Read moves the song out at its end, so a Reader serves for
// a single call.
class Reader {
 public:
  Reader(const std::string& path, std::vector<std::string>& errors) : complaints_(path, errors) {
    song_.file = std::filesystem::path(path).stem().string();
  }

  std::optional<Song> Read(const std::string& text) {
    SplitLines(text);
    // SettleTime divides by tempo and scroll. It may do so because ReadHead complains of values
    // out of range and SplitLines of missing ones.
    if (!complaints_.Any()) SettleTime();
    double quarters = 0;
    for (const PassageText& passage : passages_) {
      // Stops after the first passage with a complaint, so those of later passages show up only
      // once it is mended.
      if (complaints_.Any()) break;
      quarters = Play(passage, quarters);
    }
    if (!complaints_.Any()) Finish();
    // Asked again because Finish can complain as well.
    if (complaints_.Any()) return std::nullopt;
    return std::move(song_);
  }

 private:
  // Lines before the first passage belong to the head, later ones to the passage opened last.
  // Parts are therefore declared before the first passage, and their names are known when passage
  // lines are sorted.
  void SplitLines(const std::string& text) {
    int number = 0;
    for (const std::string& raw : engine::Split(text, '\n')) {
      // Blank lines and those with # are counted too, so that complaints name the line as an
      // editor shows it.
      ++number;
      std::string_view line = engine::Trim(raw);
      if (line.empty() || line[0] == '#') continue;
      if (line.find('\t') != std::string_view::npos) {
        complaints_.Add(number, "a song has no tabs: the song table is cut at them");
        continue;
      }
      auto [key, rest] = FirstWord(line);
      if (key == "section" || key == "passage") {
        OpenPassage(number, key == "section", rest);
      } else if (passages_.empty()) {
        ReadHead(number, key, rest);
      } else if (kSettings.count(key) || FindPart(key) >= 0) {
        // Lines with the same first word gather here in their order, so a part can be written over
        // several lines.
        passages_.back().lines[key].push_back({number, rest});
      } else {
        complaints_.Add(number, "\"" + key + "\" is neither a part nor a setting");
      }
    }
    // What a song can't do without. ReadHead notes each key in seen_ even if its value is wrong,
    // so a bad value isn't reported as missing too.
    for (const char* key : {"title", "artist", "id", "qrd", "tempo", "bars", "scroll", "chart"}) {
      if (!seen_.count(key)) complaints_.Add(1, "the song says no " + std::string(key));
    }
    if (passages_.empty() || !passages_[0].opensSection) complaints_.Add(number, "the song has no section");
  }

  // After the name come pairs of word and value, as in "section verse speed 1.2 like intro".
  void OpenPassage(int number, bool section, const std::string& text) {
    PassageText passage;
    passage.line = number;
    passage.opensSection = section;
    std::vector<std::string> words = Words(text);
    if (words.empty()) return complaints_.Add(number, "this passage has no name");
    passage.name = words[0];
    for (size_t i = 1; i + 1 < words.size(); i += 2) {
      if (words[i] == "speed" && section) {
        passage.speed = float(ReadLength(words[i + 1]));
        // ReadLength answers 0 for what it can't read, so this range also catches words that are
        // no number.
        if (passage.speed < 0.5f || passage.speed > 2) complaints_.Add(number, "a speed goes from 0.5 to 2");
      } else if (words[i] == "like") {
        // Searched before this passage joins the list, so a model is an earlier passage and never
        // the passage itself. Of two with the same name the first is taken.
        auto model =
            std::find_if(passages_.begin(), passages_.end(), [&](auto& p) { return p.name == words[i + 1]; });
        if (model == passages_.end())
          return complaints_.Add(number, "there is no passage " + words[i + 1] + " before");
        // Whatever this passage says itself replaces its model's; see Take.
        likes_[passages_.size()] = size_t(model - passages_.begin());
      } else {
        complaints_.Add(number, "\"" + words[i] + "\" means nothing here");
      }
    }
    passages_.push_back(std::move(passage));
  }

  // Keys other than "part" may come once. Most values are stored even if they are wrong; the
  // complaint is what keeps the song from being used.
  void ReadHead(int number, const std::string& key, const std::string& value) {
    if (key == "part") return ReadPart(number, value);
    if (!seen_.insert(key).second) complaints_.Add(number, "the song says its " + key + " twice");
    // Reads a whole number from 0 to 1000000. Unreadable text gives 0 besides the complaint.
    auto whole = [&] {
      auto parsed = engine::ParseInt(value);
      if (!parsed || *parsed < 0 || *parsed > 1'000'000)
        complaints_.Add(number, "\"" + value + "\" is no number");
      return int(parsed.value_or(0));
    };
    if (key == "title") {
      song_.title = value;
      if (engine::ToLower(value).find("tutorial") != std::string::npos) {
        complaints_.Add(number, "the main list leaves out titles with \"tutorial\"");
      }
    } else if (key == "artist") {
      song_.artist = value;
    } else if (key == "id") {
      // -1 is picked out first because whole() refuses numbers below 0.
      song_.id = value == "-1" ? -1 : whole();
      if (song_.id == 0) complaints_.Add(number, "an id is above 0, or -1 for a lesson");
    } else if (key == "qrd") {
      song_.qrdID = value;
    } else if (key == "level") {
      song_.level = value;
      static const std::set<std::string> kLevels = {"Easy", "Normal", "Hard", "Expert", "Master", "Hell"};
      if (!kLevels.count(value)) complaints_.Add(number, "\"" + value + "\" is no level");
    } else if (key == "badge") {
      song_.typeSong = value;
    } else if (key == "category") {
      song_.category = value == "piano" ? 1 : value == "band" ? 2 : value == "guitar" ? 3 : 0;
      if (song_.category == 0) complaints_.Add(number, "a category is piano, band or guitar");
    } else if (key == "genre") {
      song_.genre = value;
      if (value.find(' ') != std::string::npos)
        complaints_.Add(number, "a genre with a blank is dropped by the game");
    } else if (key == "theme") {
      song_.theme = engine::ToUpper(value);
    } else if (key == "unlock") {
      ReadUnlock(number, value);
    } else if (key == "popular") {
      song_.popularPos = whole();
    } else if (key == "chart") {
      song_.chart = value == "main2" ? ChartKind::Main2 : value == "old" ? ChartKind::Old : ChartKind::Main;
      if (value != "main" && value != "main2" && value != "old")
        complaints_.Add(number, "a chart is main, main2 or old");
    } else if (key == "protected") {
      song_.isProtected = true;
    } else if (key == "scroll") {
      song_.beginDistanceBySecond = float(whole());
      if (song_.beginDistanceBySecond <= 900) complaints_.Add(number, "the scroll is above 900");
    } else if (key == "key") {
      // A song may go without a key; Finish then takes the last chord of its harmony.
      if (!ReadChord(value, song_.key)) complaints_.Add(number, "\"" + value + "\" is no key");
    } else if (key == "tempo") {
      song_.bpm = ReadLength(value);
      if (song_.bpm < 20 || song_.bpm > 400)
        complaints_.Add(number, "a tempo goes from 20 to 400 quarters a minute");
    } else if (key == "bars") {
      barLength_ = ReadLength(value);
      // The unit is one over the lower number: "6/8" gives a bar of 0.75 and, from "1" + "/8", a
      // unit of 0.125. A "unit" line has to come after "bars", which would overwrite it.
      unit_ = barLength_ > 0 ? ReadLength("1" + value.substr(value.find('/'))) : 0;
      if (unit_ <= 0) complaints_.Add(number, "bars are given like 6/8");
    } else if (key == "unit") {
      unit_ = ReadLength(value);
      if (unit_ <= 0) complaints_.Add(number, "a unit is given like 1/16");
    } else {
      complaints_.Add(number, "\"" + key + "\" is nothing that a song says");
    }
  }

  // Who may play the song: "free", "video", "level 3", who has its "album", or who has paid "diamonds 20" or
  // "coins 1500".
  void ReadUnlock(int number, const std::string& value) {
    auto [kind, level] = FirstWord(value);
    song_.availableForSOTD = kind == "album" || kind == "diamonds" || kind == "coins";  // lent for that day
    if (kind == "free") {
      // The number tells the ways apart: -1 video, -2 album, -3 free, -4 a price, and 1 or more
      // the level itself.
      song_.levelUnlock = -3;
    } else if (kind == "video") {
      song_.levelUnlock = -1;
    } else if (kind == "level") {
      song_.types = "LEVEL";
      // A level that can't be read becomes 0 and is caught by the check below; prices work the
      // same way.
      song_.levelUnlock = int(engine::ParseInt(level).value_or(0));
      if (song_.levelUnlock < 1) complaints_.Add(number, "a song unlocks at level 1 or later");
    } else if (kind == "album") {
      song_.types = "PACK";
      song_.levelUnlock = -2;
    } else if (kind == "diamonds" || kind == "coins") {
      song_.levelUnlock = -4;
      song_.types = kind == "coins" ? "COIN" : "RUBY";
      int& price = kind == "coins" ? song_.priceCoin : song_.priceRuby;
      price = int(engine::ParseInt(level).value_or(0));
      if (price < 1) complaints_.Add(number, "a price is a number above 0");
    } else {
      complaints_.Add(number,
                      "a song unlocks free, by video, at a level, with its album, or for diamonds or coins");
    }
  }

  // part left piano from C2 level -4 pan -20 ring
  void ReadPart(int number, const std::string& value) {
    std::vector<std::string> words = Words(value);
    if (words.size() < 2) return complaints_.Add(number, "a part has a name and an instrument");
    PartText text;
    text.part.name = words[0];
    // Passage lines are told apart by their first word alone, so a part can't share its name with
    // a setting or another part.
    if (kSettings.count(words[0]) || FindPart(words[0]) >= 0) {
      return complaints_.Add(number, "\"" + words[0] + "\" is already something else");
    }
    for (const std::string& name : engine::Split(words[1], '+')) {
      const sound::Instrument* instrument = sound::FindInstrument(name);
      if (!instrument) return complaints_.Add(number, "there is no instrument \"" + name + "\"");
      // One drum instrument among those joined by + makes the whole part read as drums.
      text.drums = text.drums || instrument->drums;
      text.part.instruments.push_back(name);
    }
    for (size_t i = 2; i < words.size(); ++i) {
      std::string next = i + 1 < words.size() ? words[i + 1] : "";
      if (words[i] == "ring") {
        text.ring = true;
        continue;
      }
      if (words[i] == "level") {
        // 99 lies outside the limit, so an unreadable level ends in the complaint below. The 999
        // for pan does the same, as 9.99.
        text.part.level = float(engine::ParseNumber(next).value_or(99));
        if (std::abs(text.part.level) > 30) complaints_.Add(number, "a level is in decibels");
      } else if (words[i] == "pan") {
        text.part.pan = float(engine::ParseNumber(next).value_or(999)) / 100;
        if (std::abs(text.part.pan) > 1) complaints_.Add(number, "a pan goes from -100 to 100");
      } else if (words[i] == "from") {
        // A single bar one unit long, with its count already known, so the value is read as a
        // passage of one note. Its velocity of 0 doesn't matter, as only the pitch is kept.
        Bars one{1, 1, 1, 1};
        std::vector<Written> note = ReadNotes({{number, next}}, Vocabulary::Notes, one, 0, complaints_);
        if (!note.empty()) text.lowest = note[0].pitches[0];
      } else {
        complaints_.Add(number, "\"" + words[i] + "\" is nothing that a part says");
      }
      // Steps over the value just used; "ring" has none and continues before this.
      ++i;
    }
    // Both lists grow together, and the returns above touch neither, so one index fits both. That
    // index is what Note::part holds, and index 0 has the tiles when a passage doesn't say.
    parts_.push_back(text);
    song_.parts.push_back(text.part);
  }

  int FindPart(const std::string& name) const {
    for (size_t i = 0; i < parts_.size(); ++i) {
      if (parts_[i].part.name == name) return int(i);
    }
    return -1;
  }

  // Fixes the tick sizes before a passage is played, since TickAt needs ticksPerQuarter and
  // leadTicks_ in their final state.
  void SettleTime() {
    song_.microsecondsPerQuarter = uint32_t(std::lround(60e6 / song_.bpm));
    // Taken from the rounded microseconds rather than from bpm, so that it agrees with the tempo
    // PlaceOf uses.
    double quarter = song_.microsecondsPerQuarter / 1e6, tile = kTileSeconds / song_.beginDistanceBySecond;
    if (song_.chart == ChartKind::Old) {
      song_.ticksPerQuarter = OldTicksPerQuarter(song_);
      song_.tileTicks = kOldTileTicks;
    } else {
      song_.noteTimeUnit = std::round(float(tile * 1000) * 100) / 100;
      float perTick = float(song_.microsecondsPerQuarter) / 1000000.0f / float(song_.ticksPerQuarter);
      // Rounded up so that the ticks cover the whole time: at 0.001 seconds a tick, 120.5
      // milliseconds become 121 ticks.
      song_.tileTicks = uint32_t(std::ceil(song_.noteTimeUnit / 1000 / perTick));
    }
    // Rounded up so the silence isn't shorter than kLead: at 150 quarters a minute and 500 ticks a
    // quarter, 62.5 becomes 63.
    leadTicks_ = uint32_t(std::ceil(kLead / quarter * song_.ticksPerQuarter));
    // Goes upwards, and a model has a lower index, so it has its own model's lines by the time it
    // is copied. A chain of likes thus works.
    for (size_t i = 0; i < passages_.size(); ++i) {
      if (auto like = likes_.find(i); like != likes_.end()) {
        // insert leaves keys that are there alone: a passage with one line for a part drops all
        // the model's lines for that part. The speed isn't among the lines and isn't taken over.
        passages_[i].lines.insert(passages_[like->second].lines.begin(), passages_[like->second].lines.end());
      }
    }
  }

  uint32_t TickAt(double quarters) const {
    // Rounds the distance from the song's start instead of adding up rounded lengths, so errors
    // don't grow along the song.
    return leadTicks_ + uint32_t(std::lround(quarters * song_.ticksPerQuarter));
  }

  // ReadLength answers 0 both for zero and for nonsense, so only a plain "0" passes as zero.
  double Setting(const PassageText& passage, const std::string& key, double otherwise) {
    const Line* line = passage.Find(key);
    if (!line) return otherwise;
    double value = ReadLength(line->text);
    if (value <= 0 && line->text != "0") complaints_.Add(line->number, "\"" + line->text + "\" is no number");
    return value;
  }

  // Plays a passage that begins at that many quarters and answers where it ends.
  double Play(const PassageText& passage, double start) {
    double unit = Setting(passage, "unit", unit_);
    Bars bars;
    // Places and lengths in a passage count in units: a 6/8 bar in units of 1/16 has 0.75 / 0.0625
    // = 12.
    bars.length = barLength_ / unit;
    double pickup = Setting(passage, "pickup", 0);
    bars.first = pickup > 0 ? pickup : bars.length;
    // A pickup and the last bar make one whole bar unless "last" says otherwise: in a bar of 4, a
    // pickup of 1 leaves 3.
    bars.last = Setting(passage, "last", pickup > 0 ? bars.length - pickup : bars.length);
    auto tickOf = [&](double at) { return TickAt(start + at * unit * 4); };

    // The start in seconds stays 0 for now; PlaceSections sets it for sections after the first,
    // once the tiles are known.
    if (passage.opensSection) song_.sections.push_back({passage.name, tickOf(0), 0, passage.speed});
    int velocity = DynamicOf("mf");
    if (const Line* line = passage.Find("dynamic")) {
      velocity = DynamicOf(line->text);
      if (!velocity) complaints_.Add(line->number, "\"" + line->text + "\" is no dynamic");
    }
    const Line* mood = passage.Find("mood");
    if (mood) song_.moods.push_back({tickOf(0), int(engine::ParseInt(mood->text).value_or(0))});

    std::vector<PlacedChord> harmony;
    // Read before the parts, because figures and ringing notes need the chords.
    if (auto lines = passage.lines.find("harmony"); lines != passage.lines.end()) {
      harmony = ReadHarmony(lines->second, bars, complaints_);
    }
    for (const PlacedChord& placed : harmony) {
      // A place without tones stays in the local list for the parts but gives the song no chord.
      if (placed.chord.tones.empty()) continue;
      Chord chord = placed.chord;
      chord.from = tickOf(placed.at);
      chord.to = tickOf(placed.at + placed.length);
      song_.harmony.push_back(std::move(chord));
    }

    const std::vector<int> leading = PartsIn(passage, "tiles", {0}),
                           support = PartsIn(passage, "support", {});
    const auto leads = [&](int part) {
      return std::ranges::count(leading, part) + std::ranges::count(support, part) > 0;
    };
    std::map<int, std::vector<Written>> played;
    std::set<int> doubles;
    // Parts that copy another come after it.
    for (bool copies : {false, true}) {
      // Goes by name, not by the order in the text. A copy of a copy therefore finds its source
      // only if the source's name sorts first.
      for (const auto& [name, lines] : passage.lines) {
        int part = FindPart(name);
        // A negative index means that the key is a setting, not a part.
        if (part < 0 || (FirstWord(lines[0].text).first == "copy") != copies) continue;
        if (copies) {
          int source = CopiedPart(lines[0]);
          played[part] = Copy(lines[0], source, played);
          // A copy of a part with tiles is marked, which AddNotes passes on with its notes.
          if (leads(source)) doubles.insert(part);
        } else {
          played[part] = PlayPart(parts_[part], lines, harmony, bars, velocity);
        }
      }
    }
    if (bars.count == 0) {
      complaints_.Add(passage.line, "this passage is empty");
      return start;
    }

    for (int bar = 0; bar < bars.count; ++bar) {
      // The start of a pickup is no bar line.
      if (bar == 0 && pickup > 0) continue;
      song_.strongBeats.push_back(tickOf(bars.StartOf(bar)));
    }
    for (const auto& [part, notes] : played) {
      AddNotes(part, notes, leads(part), doubles.count(part), unit, bars, tickOf);
    }

    TileRules rules;
    rules.tickOf = tickOf;
    // From whole notes to units: taps of 1/8 in units of 1/16 are a grid of 2. With 0, the
    // default, each place is on the grid.
    double grid = Setting(passage, "taps", 0) / unit;
    rules.onGrid = [&](double at) {
      if (grid <= 0) return true;
      // Counted from the first bar line after a pickup: with a pickup of 1 and a grid of 2, the
      // places 1, 3 and 5 fit.
      double steps = (at - bars.first) / grid;
      return std::abs(steps - std::round(steps)) < 1e-6;
    };
    rules.holds = Setting(passage, "holds", 0.5) / unit;
    rules.motif = passage.Find("motif");
    if (const Line* line = passage.Find("lanes")) rules.lanes = ReadLanes(*line);
    const auto notesOf = [&](const std::vector<int>& parts) {
      std::vector<Written> notes;
      for (int part : parts) notes.insert(notes.end(), played[part].begin(), played[part].end());
      // Notes come part by part and have to be in order of time. Being stable, the sort leaves
      // notes at the same place in the order in which the parts were named.
      std::ranges::stable_sort(notes, {}, &Written::at);
      return notes;
    };
    const std::vector<Written> led = notesOf(leading);
    if (led.empty()) complaints_.Add(passage.line, "the part with the tiles is silent here");
    AddTiles(song_, led, rules, complaints_);
    if (!support.empty()) {
      if (song_.chart == ChartKind::Old) complaints_.Add(passage.line, "an old chart has no support part");
      // The same rules serve a second time, now for the support part, so this is set only after
      // the leading tiles are in.
      rules.support = true;
      AddTiles(song_, notesOf(support), rules, complaints_);
    }
    // Answers in unrounded quarters, so the next passage doesn't inherit a rounding to ticks.
    return start + bars.Total() * unit * 4;
  }

  // lanes 2 3: the only ones for its tiles.
  unsigned ReadLanes(const Line& line) {
    unsigned lanes = 0;
    for (const std::string& word : Words(line.text)) {
      const int lane = int(engine::ParseInt(word).value_or(0));
      if (lane < 1 || lane > 4) complaints_.Add(line.number, "the lanes are 1 to 4");
      // One bit for each lane, the lowest for lane 1: "2 3" gives 2 + 4 = 6. The clamp keeps the
      // shift within four bits when the number was wrong.
      lanes |= 1u << std::clamp(lane - 1, 0, 3);
    }
    return lanes;
  }

  // A missing line gives the default. An unknown name goes into the list as -1, along with a
  // complaint.
  std::vector<int> PartsIn(const PassageText& passage, const std::string& key, std::vector<int> otherwise) {
    const Line* line = passage.Find(key);
    if (!line) return otherwise;
    std::vector<int> parts;
    for (const std::string& name : Words(line->text)) {
      parts.push_back(FindPart(name));
      if (parts.back() < 0) complaints_.Add(line->number, "there is no part \"" + name + "\"");
    }
    return parts;
  }

  // A part is either written out as notes, or says "play" and a figure, which is repeated for
  // drums and laid over the harmony for others. With "play" only the first line counts.
  std::vector<Written> PlayPart(const PartText& part, const std::vector<Line>& lines,
                                const std::vector<PlacedChord>& harmony, Bars& bars, int velocity) {
    auto [word, rest] = FirstWord(lines[0].text);
    Vocabulary vocabulary = part.drums ? Vocabulary::Drums : Vocabulary::Notes;
    if (word != "play") {
      std::vector<Written> notes = ReadNotes(lines, vocabulary, bars, velocity, complaints_);
      if (part.ring) {
        for (Written& note : notes) RingOn(note, harmony);
      }
      return notes;
    }
    // A dynamic before the figure holds for it alone.
    if (auto [dynamic, figure] = FirstWord(rest); DynamicOf(dynamic)) {
      velocity = DynamicOf(dynamic);
      rest = figure;
    }
    // The second value is the bar's length in quarters, 3 for 6/8.
    if (!part.drums) rest = FigureOf(rest, barLength_ * 4);
    std::vector<Written> figure = ReadFigure(
        {lines[0].number, rest}, part.drums ? Vocabulary::Drums : Vocabulary::Figures, complaints_);
    if (complaints_.Any()) return {};
    if (part.drums) return Repeat(figure, bars, velocity);
    if (harmony.empty()) complaints_.Add(lines[0].number, "without a harmony there is nothing to play");
    return PlayFigure(figure, harmony, bars, part.lowest, part.ring, velocity);
  }

  // With the pedal down a note sounds until the harmony changes.
  static void RingOn(Written& note, const std::vector<PlacedChord>& harmony) {
    for (const PlacedChord& chord : harmony) {
      // The tolerance gives a note on a change of chord to the new chord, not to the one that ends
      // there.
      if (chord.at <= note.at + 1e-6 && note.at < chord.at + chord.length - 1e-6) {
        // Lengthens but never shortens: under a chord from 0 to 4, a note at 1 gets length 3,
        // while one that already lasts beyond 4 stays as it is.
        note.length = std::max(note.length, chord.at + chord.length - note.at);
        note.touch = 1;
      }
    }
  }

  // Lays a figure of one bar over the passage. It needs bars.count to be known; with 0 there are
  // no notes.
  static std::vector<Written> Repeat(const std::vector<Written>& figure, const Bars& bars, int velocity) {
    std::vector<Written> notes;
    for (int bar = 0; bar < bars.count; ++bar) {
      // A short first bar plays the end of the figure: with 1 unit out of 4, 3 are skipped, so a
      // hit at 0.75 of the bar lands on 0 and one at 0 falls away. A short last bar loses the
      // figure's end instead.
      double skipped = bar == 0 ? bars.length - bars.first : 0;
      // A copy for each bar, because place and length are turned from shares into units in it.
      for (Written note : figure) {
        note.at = note.at * bars.length - skipped;
        if (note.at < -1e-6 || note.at > bars.LengthOf(bar) - 1e-6) continue;
        note.at += bars.StartOf(bar);
        note.length *= bars.length;
        note.velocity = velocity;
        notes.push_back(std::move(note));
      }
    }
    return notes;
  }

  int CopiedPart(const Line& line) const {
    std::vector<std::string> words = Words(line.text);
    return words.size() > 1 ? FindPart(words[1]) : -1;
  }

  // copy melody 12: the same notes, so many semitones higher.
  std::vector<Written> Copy(const Line& line, int part, std::map<int, std::vector<Written>>& played) {
    std::vector<std::string> words = Words(line.text);
    if (part < 0 || !played.count(part)) {
      complaints_.Add(line.number, "there is nothing to copy");
      return {};
    }
    // Copies the notes whole, marks and velocities included; only the pitches are moved, by 0 when
    // no number is given.
    std::vector<Written> notes = played[part];
    int semitones = words.size() > 2 ? int(engine::ParseInt(words[2]).value_or(0)) : 0;
    for (Written& note : notes) {
      for (int& pitch : note.pitches) pitch += semitones;
    }
    return notes;
  }

  void AddNotes(int part, const std::vector<Written>& notes, bool leads, bool doubles, double unit,
                const Bars& bars, const std::function<uint32_t(double)>& tickOf) {
    for (const Written& written : notes) {
      // Of a chord each finger plays a little softer.
      double share = std::pow(double(written.pitches.size()), -0.17);
      for (int pitch : written.pitches) {
        Note note;
        note.part = part;
        note.on = tickOf(written.at);
        // The end is rounded from its own place, not from a rounded length. However short the
        // note, it lasts at least one tick.
        note.off = std::max(note.on + 1, tickOf(written.at + written.length * written.touch));
        note.pitch = std::clamp(pitch, 0, 127);
        // Three notes together have a share of about 0.83, so at velocity 80 on a bar's start each
        // gets (80 + 5) * 0.83, cut to 70.
        note.velocity = std::clamp(int((written.velocity + Accent(written.at, unit, bars)) * share), 20, 127);
        note.leads = leads || doubles;
        note.doubles = doubles;
        song_.notes.push_back(note);
      }
    }
  }

  void Finish() {
    FinishTiles(song_, complaints_);
    if (song_.tiles.empty()) return complaints_.Add(1, "the song has no tiles");
    // Notes were added by passage and within it by part. The stable sort puts them in order of
    // time and keeps the parts' order where they start together.
    std::stable_sort(song_.notes.begin(), song_.notes.end(), [](auto& a, auto& b) { return a.on < b.on; });
    // The song ends with its last tile, even if notes of other parts sound longer. The maximum is
    // needed as a long tile may outlast those after it.
    for (const Tile& tile : song_.tiles) song_.end = std::max(song_.end, tile.off);
    if (song_.key.tones.empty() && !song_.harmony.empty()) song_.key = song_.harmony.back();
    PlaceSections();
  }

  // A section starts a little before its first note, at the roundest number there is.
  void PlaceSections() {
    double perTick = song_.microsecondsPerQuarter / 1e6 / song_.ticksPerQuarter;
    for (size_t i = 1; i < song_.sections.size(); ++i) {
      Section& section = song_.sections[i];
      // Finds the last tile that starts before the section; 0 when there is none.
      uint32_t before = 0;
      for (const Tile& tile : song_.tiles) {
        if (tile.on < section.tick) before = std::max(before, tile.on);
      }
      // The start may lie from halfway between that tile and the section up to 2 milliseconds
      // before the section.
      double latest = section.tick * perTick - 0.002, earliest = (before + section.tick) / 2.0 * perTick;
      // Tries coarse steps first: for a section at 12.34 seconds and a tile at 12, the window is
      // 12.17 to 12.338. Steps of 1 and 0.5 give 12, too early, and 0.1 gives 12.3. If none fits,
      // the result of the finest stays.
      for (double step : {1.0, 0.5, 0.1, 0.05, 0.01, 0.001}) {
        section.start = float(std::round(std::floor(latest / step + 1e-9) * step * 1000) / 1000);
        if (section.start >= earliest) break;
      }
    }
  }

  // The words a passage line may begin with besides the names of parts. A new setting has to be
  // listed here, or SplitLines refuses its line.
  inline static const std::set<std::string> kSettings = {"harmony", "mood",    "taps",    "holds",
                                                         "tiles",   "support", "motif",   "lanes",
                                                         "pickup",  "last",    "dynamic", "unit"};

  Song song_;
  Complaints complaints_;
  std::set<std::string> seen_;
  std::vector<PartText> parts_;
  std::vector<PassageText> passages_;
  // From a passage's index to its model's. They are indexes because passages_ moves its elements
  // as it grows.
  std::map<size_t, size_t> likes_;
  double barLength_ = 1, unit_ = 0.25;  // in whole notes
  // TickAt adds these to each place, so the first passage starts after the silence and not at tick
  // 0.
  uint32_t leadTicks_ = 0;
};

// Joins one field of the sections with ";", as in "0;12.3", with none at the end. Starts and
// speeds come in the same order, so entries of both lists match by position.
std::string ListText(const std::vector<Section>& sections, float Section::*value) {
  std::string text;
  for (const Section& section : sections) text += (text.empty() ? "" : ";") + engine::ToText(section.*value);
  return text;
}

}  // namespace

// Reads no file: the path only gives the song's file name and the beginning of each complaint. The
// errors must be empty on entry, since whatever is in them counts as a complaint about this song.
std::optional<Song> ParseSong(const std::string& text, const std::string& path,
                              std::vector<std::string>& errors) {
  return Reader(path, errors).Read(text);
}

std::optional<Song> ReadSong(const std::string& path, std::vector<std::string>& errors) {
  auto text = engine::ReadFile(path);
  if (!text) {
    errors.push_back(path + ": can't be read");
    return std::nullopt;
  }
  return ParseSong(*text, path, errors);
}

std::string Song::SongClip() const {
  return ListText(sections, &Section::start);
}
std::string Song::SongSpeed() const {
  return ListText(sections, &Section::speed);
}
std::string Song::ChartFile() const {
  return file + (isProtected ? ".bin" : ".mid");
}
std::string Song::SoundFile() const {
  return file + ".ogg";
}

// Turns a tick into seconds by the song's single tempo, then scales them by the speeds of the
// sections. It relies on the section starts, so it is right only after Finish has placed them.
float Song::PlaceOf(uint32_t tick) const {
  MidiEvent tempo = MidiEvent::TempoAt(0, microsecondsPerQuarter);
  std::vector<float> starts, speeds;
  for (const Section& section : sections) starts.push_back(section.start), speeds.push_back(section.speed);
  float seconds = TempoMap({&tempo}, ticksPerQuarter).SecondsAt(tick);
  return ScaledNoteTime(seconds, starts, speeds, ScaledSectionStarts(starts, speeds));
}

double Song::Length() const {
  // The end is scaled by the speeds; the tail is added afterwards and stays the same at any speed.
  return PlaceOf(end) + kTail;
}

}  // namespace songs
