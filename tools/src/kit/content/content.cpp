/*
 * Builds a project's content from its rule files. BuildContent reads the rules, lets a Planner
 * turn them into jobs, and has a ProductFolder run those jobs. Planning checks kinds, scales,
 * sources and names and gathers what is wrong, so that the rendering starts after all rules have
 * passed. A job carries a closure that makes its products later, and several closures point back
 * at the Planner, which therefore has to outlive the runs. Jobs that read finished products stand
 * in a second list, which runs once the first has succeeded. Song rules are planned first, because
 * tables copy the list of songs gathered up to then.
 */
#include "kit/content/content.h"

#include <filesystem>
#include <sstream>

#include "base/files/encryption.h"
#include "content/sdk_settings.h"
#include "engine/data/crypto.h"
#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "kit/bundles/bundles.h"
#include "kit/content/atlas.h"
#include "kit/content/catalogue.h"
#include "kit/content/drawing.h"
#include "kit/content/fault.h"
#include "kit/content/names.h"
#include "kit/content/sheet.h"
#include "kit/content/texts.h"
#include "kit/library/shelf.h"
#include "kit/songs/loop.h"
#include "kit/songs/maker.h"
#include "kit/sound/effects.h"
#include "kit/sound/mastering.h"
#include "kit/sound_file.h"

namespace kit {
namespace {

namespace fs = std::filesystem;

// Paths below the project that jobs list among their sources. A closure that begins to call code
// in another folder needs that folder in its job's list too, or a change there goes unnoticed.
constexpr char kContentCode[] = "tools/src/kit/content", kBundleCode[] = "tools/src/kit/bundles",
               kSongCode[] = "tools/src/kit/songs", kSoundCode[] = "tools/src/kit/sound",
               kLoudnessCode[] = "src/engine/sound/loudness.cpp";
// Effects and loops share this quality. Whole songs get their sound from songs::MakeSound, which
// isn't handed it here.
constexpr float kSoundQuality = 0.4f;
// BuildContent counts songs by this beginning, so no other job's title may start with it. "sounds
// " doesn't match, since its sixth character is an s and not a space.
constexpr char kSongSound[] = "sound ";  // begins the title of what renders a song
// MeasureTaps reads moodTap0 to moodTap4, so a higher count needs further effects of that name
// among the products.
constexpr int kMoods = 5;
constexpr char kColours[] = "art/colours.txt", kShared[] = "art/shared.svg";

// The drawings of a file or a folder, called by their folder and name below art/ ("kit/button"), else below
// assets/.
std::vector<Drawing> FindDrawings(const DrawingKit& kit, const std::string& assets,
                                  const std::string& source) {
  const fs::path path = assets + "/" + source;
  std::vector<std::string> files;
  if (fs::is_directory(path)) {
    for (const std::string& name : engine::ListFolder(path))
      if (IsDrawing(name)) files.push_back(path / name);
  } else {
    // A file named directly is taken whatever its ending. ReadDrawings then treats it as plain SVG
    // unless it ends with .family.
    files.push_back(path);
  }
  std::vector<Drawing> drawings;
  for (const std::string& file : files) {
    constexpr std::string_view kArt = "/art/";
    // With assets at "/p/assets", the file "/p/assets/art/kit/button.svg" has "/art/" at 9, so
    // below is 14 and the folder is "kit/". A file directly in art/ gets an empty folder. Without
    // "/art/" the name starts after "/p/assets/", at 10.
    const size_t art = file.rfind(kArt), below = art == file.npos ? assets.size() + 1 : art + kArt.size();
    const std::string folder = file.substr(below, file.rfind('/') + 1 - below);
    for (Drawing& drawing : ReadDrawings(kit, file, Read(file))) {
      drawing.name = folder + drawing.name;
      drawings.push_back(std::move(drawing));
    }
  }
  return drawings;
}

// The vector gets its full size first and a call writes to its own slot alone, so the pictures
// keep the order of the drawings in whatever order the calls run.
std::vector<Picture> RasteriseAll(const std::vector<Drawing>& drawings, float scale) {
  std::vector<Picture> pictures(drawings.size());
  ForAll(drawings.size(), [&](size_t i) { pictures[i] = Rasterise(drawings[i], scale); });
  return pictures;
}

using Products = std::vector<Product>;

// Fills in what stands as "number:NAME" in a JSON file. The game itself fills in texts, which differ from one
// installation to the next.
std::string FillNumbers(const std::string& file, std::string text, const engine::Settings& settings) {
  // The mark begins with the opening quote, and the replacement reaches through the closing one.
  // With LIVES set to 3, {"lives": "number:LIVES"} becomes {"lives": 3}, a JSON number instead of
  // a text.
  constexpr std::string_view kMark = "\"number:";
  for (size_t from = 0; (from = text.find(kMark, from)) != std::string::npos;) {
    const size_t start = from + kMark.size(), end = text.find('"', start);
    const std::string name = text.substr(start, end - start), value = settings.Get(name);
    // Checked before the replacement, because the value loses its quotes and anything but a number
    // could break the JSON around it.
    if (!engine::ParseNumber(value)) throw Fault(file, name + " is set to no number");
    text.replace(from, end + 1 - from, value);
  }
  return text;
}

// Turns the rules into jobs.
class Planner {
 public:
  // Keeps a reference to the folders, so the caller's have to outlive the planner. A fault in the
  // colours or shared drawings is thrown from here and leaves BuildContent at once, instead of
  // being gathered with the faults of the rules.
  explicit Planner(const ContentFolders& folders)
      : folders_(folders),
        assets_(folders.project + "/assets"),
        drawingKit_(ReadDrawingKit(assets_)),
        settings_({assets_ + "/config/settings.json"}) {}

  // Looks up the method for the rule's kind and calls it. "secret" shares AddFile, which looks at
  // the kind again to decide whether to encrypt. A new kind needs an entry here, and a method that
  // throws a Fault for a bad rule before its job is run.
  void Add(const Rule& rule) {
    static const std::map<std::string, void (Planner::*)(const Rule&)> kinds = {
        {"atlas", &Planner::AddAtlas},    {"pictures", &Planner::AddPictures},
        {"sheet", &Planner::AddSheet},    {"icon", &Planner::AddIcon},
        {"file", &Planner::AddFile},      {"secret", &Planner::AddFile},
        {"font", &Planner::AddFont},      {"texts", &Planner::AddTexts},
        {"songs", &Planner::AddSongs},    {"sounds", &Planner::AddSounds},
        {"loop", &Planner::AddLoop},      {"music", &Planner::AddMusic},
        {"table", &Planner::AddTable},    {"embedded", &Planner::AddEmbedded},
        {"bundles", &Planner::AddBundles}};
    const auto kind = kinds.find(rule.kind);
    if (kind == kinds.end()) throw Fault(rule.file, rule.line, "there is no kind \"" + rule.kind + "\"");
    (this->*kind->second)(rule);
  }
  const std::vector<Job>& jobs() const { return jobs_; }
  // These read what the others made.
  const std::vector<Job>& lateJobs() const { return lateJobs_; }

 private:
  // Accepts numbers above 0 and up to 16. AddSheet reads its column count through this as well, so
  // the same limit holds there.
  float Scale(const Rule& rule, const std::string& word) {
    const auto scale = engine::ParseNumber(word);
    if (!scale || *scale <= 0 || *scale > 16)
      throw Fault(rule.file, rule.line, "\"" + word + "\" is no scale");
    return float(*scale);
  }
  // Takes a name below assets/ and gives the full path. The fault points at the line of the rule,
  // which is more use to its writer than a failed read later on.
  std::string Source(const Rule& rule, const std::string& name) {
    const std::string source = assets_ + "/" + name;
    if (!fs::exists(source)) throw Fault(rule.file, rule.line, "there is no " + source);
    return source;
  }
  std::string Code(const char* folder) const { return folders_.project + "/" + folder; }
  // The drawings of a source that a rule names.
  std::vector<Drawing> Find(const Rule& rule, const std::string& source) {
    // Called for its check alone. FindDrawings puts the path together itself.
    Source(rule, source);
    auto drawings = FindDrawings(drawingKit_, assets_, source);
    if (drawings.empty()) throw Fault(rule.file, rule.line, "nothing is drawn in " + source);
    return drawings;
  }
  // The colours and shared definitions go into all drawings, so they are sources beside the
  // drawings themselves. The index has to be that of the rule's first source word: 2 for an atlas,
  // 3 for a sheet.
  std::vector<std::string> DrawingSources(const Rule& rule, size_t from) {
    std::vector<std::string> sources = DrawingKitFiles(assets_);
    sources.push_back(Code(kContentCode));
    for (size_t i = from; i < rule.words.size(); ++i) sources.push_back(assets_ + "/" + rule.words[i]);
    return sources;
  }
  // The names of a rule's words from there on, with their ending.
  std::vector<std::string> Names(const Rule& rule, size_t from, const std::string& ending) {
    std::vector<std::string> names(rule.words.begin() + ptrdiff_t(from), rule.words.end());
    // The ending is appended in place, so names_ and the returned list both hold the full name.
    for (std::string& name : names) names_.Add(name += ending, rule);
    return names;
  }

  // Reads the drawings while planning, so a slip in one is reported with the other faults.
  // Rasterising and packing wait for the job.
  void AddAtlas(const Rule& rule) {
    rule.Need(3, "NAME SCALE SOURCE...");
    const float scale = Scale(rule, rule.words[1]);
    std::vector<Drawing> drawings;
    for (size_t i = 2; i < rule.words.size(); ++i) {
      for (Drawing& drawing : Find(rule, rule.words[i])) {
        // Registers the drawings' own names. Those of the pages aren't known until PackAtlas has
        // run.
        names_.Add(drawing.name + ".png", rule);
        drawings.push_back(std::move(drawing));
      }
    }
    jobs_.push_back({"atlas " + rule.words[0], DrawingSources(rule, 2), rule.words[1],
                     [name = rule.words[0], scale, drawings = std::move(drawings)] {
                       Products products;
                       // One atlas may fill several pages, and a page becomes two products: its
                       // picture and the list of its sprites.
                       for (AtlasPage& page : PackAtlas(name, RasteriseAll(drawings, scale))) {
                         const std::string file = "atlas/" + page.name;
                         products.push_back({{file + ".png"}, ToPng(page.pixels)});
                         products.push_back({{file + ".json"}, std::move(page.sprites)});
                       }
                       return products;
                     }});
  }

  void AddPictures(const Rule& rule) {
    rule.Need(2, "SCALE SOURCE [NAME...]");
    const float scale = Scale(rule, rule.words[0]);
    auto drawings = Find(rule, rule.words[1]);
    // With several drawings, all would be written under the same names.
    if (rule.words.size() > 2 && drawings.size() != 1)
      throw Fault(rule.file, rule.line, "names of their own are for single drawings");
    for (Drawing& drawing : drawings) {
      std::vector<std::string> names = Names(rule, 2, ".png");
      // Without names of its own a drawing keeps the one from FindDrawings, such as
      // "kit/button.png". emplace_back returns the new string, so it is stored and registered in
      // one step.
      if (names.empty()) names_.Add(names.emplace_back(drawing.name + ".png"), rule);
      // The drawing's text is the source: one changed member of a family is made alone.
      jobs_.push_back({"picture " + names[0],
                       {Code(kContentCode)},
                       rule.words[0] + "\n" + drawing.svg,
                       [names, scale, drawing = std::move(drawing)]() -> Products {
                         return {{names, ToPng(Rasterise(drawing, scale).pixels)}};
                       }});
    }
  }

  void AddSheet(const Rule& rule) {
    rule.Need(4, "NAME SCALE COLUMNS SOURCE");
    const std::string name = rule.words[0] + ".png";
    names_.Add(name, rule);
    // The captures are worked out here and not when the job runs, so a bad scale, column count or
    // source is a fault of planning. The key holds scale and columns as written, for example "1
    // 4".
    jobs_.push_back({"sheet " + name, DrawingSources(rule, 3), rule.words[1] + " " + rule.words[2],
                     [name, scale = Scale(rule, rule.words[1]), columns = int(Scale(rule, rule.words[2])),
                      drawings = Find(rule, rule.words[3])]() -> Products {
                       return {{{name}, ToPng(Grid(RasteriseAll(drawings, scale), columns))}};
                     }});
  }

  // Reads the folder before the first slash and compares full names: "kit/button" is looked for
  // among all drawings of art/kit. Moving the match out is fine, as the list is a temporary that
  // ends with the loop.
  Drawing FindOne(const Rule& rule, const std::string& name) {
    for (Drawing& drawing : Find(rule, "art/" + name.substr(0, name.find('/'))))
      if (drawing.name == name) return std::move(drawing);
    throw Fault(rule.file, rule.line, "there is no drawing " + name);
  }
  void AddIcon(const Rule& rule) {
    rule.Need(3, "THEME ROOM TILE");
    const Drawing room = FindOne(rule, rule.words[1]), tile = FindOne(rule, rule.words[2]);
    std::vector<std::string> names;
    // The order matters: the job takes names[0] for room and tile together, names[1] for the room
    // alone and names[2] for the tile alone.
    for (const char* const folder : {"theme_icons/", "room_icons/", "tile_icons/"})
      names_.Add(names.emplace_back(folder + rule.words[0] + ".png"), rule);
    // The key is the filled text of both drawings, which already contains the colours and
    // definitions. That is why their files needn't be listed as sources.
    jobs_.push_back({"icons " + rule.words[0],
                     {Code(kContentCode)},
                     room.svg + tile.svg,
                     [names, room, tile]() -> Products {
                       const Pixels back = Rasterise(room, 1).pixels, front = Rasterise(tile, 1).pixels;
                       return {{{names[0]}, ToPng(ThemeIcon(&back, &front))},
                               {{names[1]}, ToPng(ThemeIcon(&back, nullptr))},
                               {{names[2]}, ToPng(ThemeIcon(nullptr, &front))}};
                     }});
  }

  void AddFile(const Rule& rule) {
    rule.Need(2, "SOURCE NAME...");
    const std::string source = Source(rule, rule.words[0]);
    const auto names = Names(rule, 1, fs::path(source).extension());
    std::string text = Read(source);
    // Numbers are filled in before parsing, so the check sees the JSON as the game will get it.
    // Unless localizeConfig is a text, the parse serves as a check and the file keeps its own
    // layout.
    if (source.ends_with(".json")) {
      text = FillNumbers(source, std::move(text), settings_);
      auto json = engine::Json::Parse(text);
      if (!json) throw Fault(source, json.error);
      // Any text standing here is replaced by the list of languages, after which the whole file is
      // written anew from the parsed value.
      if (json.value["localizeConfig"].IsText()) {
        json.value.Set("localizeConfig", ListLanguages());
        text = json.value.Dump(1);
      }
    }
    // Comes last, so that the filled and checked text is what gets encrypted.
    if (rule.kind == "secret") text = Encryption::Encrypt(text, settings_.Get("ENCRYPTION_KEY"));
    // The text is finished by now, so the job lists no sources and its key speaks for the content:
    // 64 hex digits of the digest, then the number of names, such as 2.
    const std::string key = engine::ToHex(engine::Sha256(text)) + std::to_string(names.size());
    jobs_.push_back({"file " + names[0], {}, key, [names, text = std::move(text)]() -> Products {
                       return {{names, text}};
                     }});
  }

  void AddFont(const Rule& rule) {
    rule.Need(2, "NAME FACE...");
    const std::string name = rule.words[0] + ".font";
    names_.Add(name, rule);
    // The product is simply the list of faces in the rule's order, one to a line, and serves as
    // the key too. "title A B" gives title.font with the lines A and B.
    std::string faces;
    for (size_t i = 1; i < rule.words.size(); ++i) faces += rule.words[i] + "\n";
    jobs_.push_back({"font " + name, {}, faces, [name, faces]() -> Products { return {{{name}, faces}}; }});
  }

  // English first, then by name.
  std::vector<std::string> LanguageNames() const {
    std::vector<std::string> names = engine::ListFolder(assets_ + "/text");
    // The partition is stable, so the other languages stay in the order ListFolder gives.
    std::stable_partition(names.begin(), names.end(), [](const auto& name) { return name == "English"; });
    return names;
  }
  // As the game's configuration lists them: a name, then the address of its picture.
  engine::Json ListLanguages() const {
    // An entry reads "English#jar:languages/English.png". AddFile writes this list into the
    // configuration, and AddTexts uses it as a key, so a new language changes both.
    engine::Json list = engine::Json::Array();
    for (const std::string& name : LanguageNames()) list.Add(name + "#jar:languages/" + name + ".png");
    return list;
  }
  void AddTexts(const Rule& rule) {
    rule.Need(1, "NAME...");
    // The languages are listed again when the job runs, so the closure needs the planner alive.
    // The names, in contrast, are registered now, while the capture is made.
    jobs_.push_back({"texts",
                     {Code(kContentCode), assets_ + "/text"},
                     ListLanguages().Dump(),
                     [this, names = Names(rule, 0, ".txt")]() -> Products {
                       std::vector<Language> languages;
                       for (const std::string& name : LanguageNames())
                         languages.push_back(Language::Read(assets_ + "/text/" + name));
                       return {{names, LanguageTable(languages)}};
                     }});
  }

  // Joins all errors of a song, one to a line, so that a single failure tells everything wrong
  // with it. Closures call this as they run, so a faulty song fails its job and not the planning.
  static songs::Song ReadSong(const std::string& file) {
    std::vector<std::string> errors;
    auto song = songs::ReadSong(file, errors);
    if (song) return *std::move(song);
    std::string all;
    for (const std::string& error : errors) all += (all.empty() ? "" : "\n") + error;
    throw std::runtime_error(all);
  }
  // Makes two jobs of a song, so that a change in the chart code or the chart settings doesn't
  // render the sound again, which has neither among its sources or key.
  void AddSongs(const Rule& rule) {
    rule.Need(1, "FOLDER");
    const std::string folder = Source(rule, rule.words[0]);
    for (const std::string& name : engine::ListFolder(folder)) {
      if (!name.ends_with(".song")) continue;
      const std::string file = folder + "/" + name;
      // Registers the name of the source. The products are called by SoundFile() and ChartFile(),
      // which are known once the job has read the song.
      names_.Add("songs/" + name, rule);
      // Tables and embedded files take their songs from this list, so song rules have to be
      // planned before them.
      songs_.push_back(file);
      jobs_.push_back({kSongSound + name,
                       {file, Code(kSongCode), Code(kSoundCode), Code(kLoudnessCode)},
                       "",
                       [file]() -> Products {
                         const songs::Song song = ReadSong(file);
                         return {{{"songs/" + song.SoundFile()}, songs::MakeSound(song)}};
                       }});
      // The two settings are in the key because a protected chart depends on them as much as on
      // the song.
      jobs_.push_back({"chart " + name,
                       {file, Code(kSongCode), Code("src/charts/midi"), Code("src/charts/chart_key.cpp")},
                       settings_.Get("midiKey") + settings_.Get("midiSalt"),
                       [this, file]() -> Products {
                         const songs::Song song = ReadSong(file);
                         std::string chart = songs::MakeChart(song);
                         if (song.isProtected) {
                           // Looked at for protected songs alone, so a project without any can do
                           // without the setting. A value that FromHex can't read is refused like
                           // an empty one.
                           const auto salt = engine::FromHex(settings_.Get("midiSalt"));
                           if (!salt || salt->empty()) throw Fault(file, "the setting midiSalt is missing");
                           chart = songs::ProtectChart(chart, settings_.Get("midiKey"), *salt);
                         }
                         return {{{"songs/" + song.ChartFile()}, std::move(chart)}};
                       }});
    }
  }

  void AddSounds(const Rule& rule) {
    rule.Need(1, "FOLDER");
    const std::string folder = Source(rule, rule.words[0]);
    for (const std::string& name : engine::ListFolder(folder)) {
      if (!name.ends_with(".sounds")) continue;
      const std::string file = folder + "/" + name;
      // Effects are read while planning because their names stand inside the file and have to be
      // registered. The job then makes one .ogg for each, all under the file's single title.
      std::vector<sound::Effect> effects = sound::ReadEffects(file, Read(file));
      for (const sound::Effect& effect : effects) names_.Add("sounds/" + effect.name + ".ogg", rule);
      jobs_.push_back({"sounds " + name,
                       {file, Code(kSoundCode), Code(kLoudnessCode)},
                       "",
                       [effects = std::move(effects)] {
                         Products products(effects.size());
                         ForAll(effects.size(), [&](size_t i) {
                           products[i] = {{"sounds/" + effects[i].name + ".ogg"},
                                          sound::EncodeOgg(sound::Play(effects[i]), kSoundQuality)};
                         });
                         return products;
                       }});
    }
  }

  // The list of the game's own bundles, by which it knows what it needn't fetch.
  void AddBundles(const Rule& rule) {
    rule.Need(2, "NAME SOURCE");
    const auto bundles = FindBundles(Source(rule, rule.words[1]));
    const std::string name = rule.words[0] + ".bytes";
    names_.Add(name, rule);
    std::string key;
    // The bundles' own keys, one to a line, stand in for their files, which aren't among the
    // sources. A bundle added, removed or changed thus changes the key.
    for (const BundleSource& bundle : bundles) key += KeyOf(drawingKit_, bundle) + "\n";
    jobs_.push_back(
        {"bundles " + name, {Code(kContentCode), Code(kBundleCode)}, key, [=, this]() -> Products {
           // Publish gets the name without folder and ending: "data/list.bytes" is passed as
           // "list".
           std::string list = WriteBundleList(ListBundles(drawingKit_, bundles));
           return {
               {{name}, Publish(std::move(list), fs::path(name).stem().string(), BundleMode::UNC_ENCRYPT)}};
         }});
  }

  // Music that begins again where it ends: what sounds on past its length is heard at the beginning.
  void AddLoop(const Rule& rule) {
    rule.Need(3, "SOURCE SECONDS NAME...");
    const std::string file = Source(rule, rule.words[0]);
    const auto seconds = engine::ParseNumber(rule.words[1]);
    // Shorter than one second is refused. The closure relies on this check when it dereferences
    // the length.
    if (!seconds || *seconds < 1) throw Fault(rule.file, rule.line, "\"" + rule.words[1] + "\" is no length");
    jobs_.push_back(
        {"loop " + rule.words[0],
         {file, Code(kSoundCode), Code(kLoudnessCode), Code(kSongCode)},
         rule.words[1],
         [file, seconds, names = Names(rule, 2, ".ogg")]() -> Products {
           return {{names, sound::EncodeOgg(songs::PlayLoop(ReadSong(file), *seconds), kSoundQuality)}};
         }});
  }

  // A song's sound alone, for players that want an MP3 file.
  void AddMusic(const Rule& rule) {
    // Renders the song anew instead of reading the finished sound, so it needn't wait for another
    // job. The name is used as the rule writes it, so it has to bring its own ending.
    rule.Need(2, "SOURCE NAME");
    const std::string file = Source(rule, rule.words[0]), name = rule.words[1];
    names_.Add(name, rule);
    jobs_.push_back({"music " + name,
                     {file, Code(kSoundCode), Code(kLoudnessCode), Code(kSongCode)},
                     "",
                     [file, name]() -> Products {
                       return {{{name}, ConvertSound(songs::MakeSound(ReadSong(file)), SoundFormat::Mp3)}};
                     }});
  }

  // The taps of the song's moods with their levels, so that the game can play them under any song.
  std::string MeasureTaps() const {
    // Reads finished effects, which is why AddTable puts this table among the late jobs.
    engine::Json taps = engine::Json::Object();
    for (int mood = 0; mood < kMoods; ++mood) {
      const std::string name = "sounds/moodTap" + std::to_string(mood);
      const sound::Stereo clip = sound::DecodeOgg(Read(folders_.products + "/" + name + ".ogg"));
      engine::Json tap = engine::Json::Object();
      tap.Set("Clip", name);
      // Rounds to two decimals: -17.3456 becomes -1734.56, then -1735, then -17.35.
      tap.Set("Average_dBs", std::round(sound::AverageLevel(clip, 0, 0.8) * 100) / 100);
      taps.Set(std::to_string(mood), std::move(tap));
    }
    return taps.Dump(1);
  }

  // Reads the songs and their finished charts and sounds. The versions come from the products'
  // bytes, so this may be called from late jobs only.
  Catalogue ReadCatalogue() const {
    std::vector<Catalogue::Entry> entries;
    for (const std::string& file : songs_) {
      Catalogue::Entry entry{ReadSong(file), file};
      entry.chartVersion = ContentVersion(Read(folders_.products + "/songs/" + entry.song.ChartFile()));
      entry.soundVersion = ContentVersion(Read(folders_.products + "/songs/" + entry.song.SoundFile()));
      // A song with an id above 0 needs a finished cover. The check looks for the .png among the
      // products, while the message names the drawing it would come from.
      if (entry.song.id > 0 && !engine::FileExists(folders_.products + "/covers/" + entry.song.file + ".png"))
        throw Fault(file, "there is no art/covers/" + entry.song.file + ".svg");
      entries.push_back(std::move(entry));
    }
    return Catalogue(std::move(entries));
  }
  void AddTable(const Rule& rule) {
    rule.Need(2, "KIND NAME... [from SOURCE]");
    // Splits the words at "from": "first top from songs/a.song songs/b.song" makes a table called
    // top out of two songs. Without "from" both iterators are the end and rest is empty.
    const auto from = std::find(rule.words.begin(), rule.words.end(), "from");
    const std::vector<std::string> rest(from == rule.words.end() ? from : from + 1, rule.words.end());
    Rule named = rule;
    // The copy keeps the rule's file and line for faults but drops the sources, so that Names
    // doesn't take them for names.
    named.words.assign(rule.words.begin(), from);
    const std::string& kind = rule.words[0];
    const bool isJson = kind == "genres" || kind == "genre_config" || kind == "taps" || kind == "versions";
    const auto names = Names(named, 1, isJson ? ".json" : kind == "opponents" ? ".csv" : ".txt");
    std::string source;
    if (kind != "songs" && kind != "artists" && !isJson) {
      if (rest.empty()) throw Fault(rule.file, rule.line, "from what?");
      source = Source(rule, rest[0]);
    }
    // Decided by exclusion: a kind not listed here counts as being about songs, gets them as
    // sources and runs late.
    const bool isAboutSongs = kind != "levels" && kind != "icons" && kind != "opponents" && kind != "taps";
    std::vector<std::string> sources = {Code(kContentCode)};
    if (!source.empty()) sources.push_back(source);
    std::vector<std::string> first;  // the songs of a table of first songs
    // Here all words after "from" are songs. Source checks that they exist, and the stem is kept:
    // "songs/a.song" becomes "a".
    if (kind == "first")
      for (const std::string& song : rest) first.push_back(fs::path(Source(rule, song)).stem());
    // Copies the songs gathered so far. The products' folder is a source because the tables hold
    // versions worked out from the finished files.
    if (isAboutSongs) {
      sources.insert(sources.end(), songs_.begin(), songs_.end());
      sources.push_back(folders_.products + "/songs");
      sources.push_back(Code(kSongCode));
    }
    if (kind == "taps") sources.push_back(folders_.products + "/sounds");
    // For two first songs and one name the key is "first1 a b". The songs belong in it because
    // their order and choice shape the table.
    std::string key = kind + std::to_string(names.size());
    for (const std::string& song : first) key += " " + song;
    // A new kind needs a branch here, and a look at the conditions above that settle its ending,
    // its source and whether it waits for the products.
    auto make = [this, kind, source, names, first]() -> Products {
      std::string text;
      if (kind == "songs") text = ReadCatalogue().Songs();
      else if (kind == "artists") text = ReadCatalogue().Artists();
      else if (kind == "genres") text = ReadCatalogue().Genres();
      else if (kind == "genre_config") text = ReadCatalogue().GenreConfig();
      else if (kind == "versions") text = ReadCatalogue().Versions();
      else if (kind == "first") text = ReadCatalogue().Songs(first, source);
      else if (kind == "free") text = ReadCatalogue().FreeSongs(source, Read(source));
      else if (kind == "albums") text = ReadCatalogue().Albums(source, Read(source));
      else if (kind == "playlists") text = ReadCatalogue().Playlists(source, Read(source));
      else if (kind == "taps") text = MeasureTaps();
      else if (kind == "levels") text = LevelTable(source, Read(source));
      else if (kind == "icons") text = PlaylistIconTable(source, Read(source));
      else if (kind == "opponents") text = OpponentTable(source, Read(source));
      else throw std::runtime_error("there is no table of \"" + kind + "\"");
      return {{names, text}};
    };
    (isAboutSongs || kind == "taps" ? lateJobs_ : jobs_)
        .push_back({"table " + names[0], std::move(sources), key, std::move(make)});
  }

  // Where the client of the content service looks first: the files of a song by its slots, and a playlist.
  void AddEmbedded(const Rule& rule) {
    rule.Need(2, "SONG PLAYLIST");
    const std::string song = Source(rule, rule.words[0]), playlist = rule.words[1];
    std::vector<std::string> sources = {Code(kContentCode), Code(kSongCode), Code("tools/src/kit/library"),
                                        folders_.products + "/songs", folders_.products + "/covers"};
    sources.insert(sources.end(), songs_.begin(), songs_.end());
    lateJobs_.push_back(
        {"embedded " + rule.words[0], std::move(sources), playlist, [this, song, playlist]() -> Products {
           using Sdk = Music::QRD::QRDConstant;
           Shelf shelf;
           // Fills the shelf from a freshly made song table, not from the file a table rule
           // writes, so the two late jobs don't depend on each other's order.
           shelf.AddShipped(ReadCatalogue().Songs());
           const std::string id = ReadSong(song).qrdID;
           const auto* const found = shelf.Find(id);
           if (!found) throw Fault(song, "the song table doesn't have it");
           // Slots may share a file. Grouping by file reads it once and gives one product with
           // several names, each made of the song's id, "&" and the slot.
           std::map<std::string, std::vector<std::string>> names;  // by file
           for (const auto& content : found->contents) {
             names[content.content_url].push_back(std::string(Sdk::EMBEDDED_MUSIC_FOLDER_NAME) + "/" + id +
                                                  "&" + content.slot_id + ".raw");
           }
           Products products;
           for (auto& [file, all] : names)
             products.push_back({std::move(all), Read(folders_.products + "/" + file)});
           // The playlist's file is the answer to a search for it on the shelf, written as JSON.
           const auto page = shelf.Search({{"playlist", playlist}});
           products.push_back({{std::string(Sdk::EMBEDDED_PLAYLIST_FOLDER_NAME) + "/" + playlist +
                                Sdk::CACHE_PLAYLIST_SUFFIX},
                               engine::WriteJson(page).Dump()});
           return products;
         }});
  }

  // Not a copy: closures read the products' path through it while the jobs run.
  const ContentFolders& folders_;
  // Members are initialised in the order they are declared. The drawing kit and the settings are
  // read from below this path, so it has to stay ahead of them.
  std::string assets_;
  DrawingKit drawingKit_;
  engine::Settings settings_;
  NameList names_;
  std::vector<std::string> songs_;
  std::vector<Job> jobs_, lateJobs_;
};

}  // namespace

std::string Read(const std::string& file) {
  if (auto text = engine::ReadFile(file)) return *std::move(text);
  throw Fault(file, "there is no such file");
}

std::vector<std::string> FindTexts(const std::string& folder) {
  std::vector<std::string> files;
  for (const std::string& name : engine::ListFolder(folder))
    if (name.ends_with(".txt") && name[0] != '.') files.push_back(folder + "/" + name);
  return files;
}

bool IsDrawing(const std::string& file) {
  return file.ends_with(".svg") || file.ends_with(".family");
}

DrawingKit ReadDrawingKit(const std::string& assets) {
  // Relies on DrawingKitFiles giving the colours first and the shared drawing second.
  const std::vector<std::string> files = DrawingKitFiles(assets);
  return DrawingKit::Read(files[0], Read(files[0]), files[1], Read(files[1]));
}
std::vector<std::string> DrawingKitFiles(const std::string& assets) {
  return {assets + "/" + kColours, assets + "/" + kShared};
}

BuildReport BuildContent(const ContentFolders& folders) {
  const std::string file = folders.project + "/assets/" + folders.names;
  std::vector<Rule> rules = ReadRules(file, Read(file));
  for (const std::string& other : FindTexts(fs::path(file).replace_extension())) {
    const auto more = ReadRules(other, Read(other));
    rules.insert(rules.end(), more.begin(), more.end());
  }
  // Tables are about all songs, wherever these are named.
  std::stable_partition(rules.begin(), rules.end(), [](const Rule& rule) { return rule.kind == "songs"; });
  Planner planner(folders);
  // All rules are tried even after one has failed, so a single build reports the faults of them
  // all. With any fault it returns before a job is run.
  BuildReport wrong;
  for (const Rule& rule : rules) {
    try {
      planner.Add(rule);
    } catch (const std::exception& error) {
      wrong.faults.push_back(error.what());
    }
  }
  if (!wrong.faults.empty()) return wrong;
  ProductFolder products(folders.products);
  // Set before the first run, so that the listener hears of its jobs. Nothing is reported when no
  // song is to be rendered or nobody listens.
  products.onBegin = [&](const std::vector<std::string>& titles) {
    const auto songs = std::count_if(titles.begin(), titles.end(),
                                     [](auto& title) { return title.starts_with(kSongSound); });
    if (songs > 0 && folders.onSongs) folders.onSongs(int(songs));
  };
  // Late jobs read products of the first run, so they are skipped if it fails. Finish gives the
  // report in both cases.
  if (products.Run(planner.jobs())) products.Run(planner.lateJobs());
  return products.Finish();
}

// Goes past rules, names and jobs: the drawings are read and rasterised at once, and no product is
// written.
std::vector<Picture> DrawPictures(const std::string& assets, const std::string& source, float scale) {
  return RasteriseAll(FindDrawings(ReadDrawingKit(assets), assets, source), scale);
}

}  // namespace kit
