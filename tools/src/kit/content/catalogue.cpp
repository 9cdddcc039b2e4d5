/*
 * Turns the songs, and short lists that name songs, into tables and JSON texts. The constructor
 * sorts the entries by id and refuses bad ones; the writers rely on both and don't check again. A
 * tab-separated table is a Header followed by Lines whose cells are set by column number, so the
 * two have to agree. Short lists come in through ReadRules, and Find turns the names in them into
 * entries or throws with the place of the line.
 */
#include "kit/content/catalogue.h"

#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "kit/content/fault.h"
#include "kit/content/names.h"

namespace kit {
namespace {

using engine::ToText;

constexpr int kOpenToAll = -3, kForVideo = -1;  // values of levelUnlock

// One line of a table. A column that isn't set stays empty.
class Line {
 public:
  explicit Line(size_t columns) : cells_(columns) {}
  Line& Set(size_t column, std::string text) {
    // A column past the end throws instead of writing outside the line.
    cells_.at(column) = std::move(text);
    return *this;
  }
  Line& Set(size_t column, double number) { return Set(column, ToText(number)); }
  std::string Text() const {
    std::string text;
    // Every cell brings a tab, and the last tab becomes the line's end: the cells "a", "" and "c"
    // give a, tab, tab, c, newline. There has to be at least one column, or there is no last
    // character to replace.
    for (const std::string& cell : cells_) text += cell + "\t";
    text.back() = '\n';
    return text;
  }

 private:
  std::vector<std::string> cells_;
};

// An empty name still takes up a column, which keeps the numbers of those after it right. The list
// mustn't be empty.
std::string Header(std::initializer_list<const char*> names) {
  std::string text;
  for (const char* name : names) text += std::string(name) + "\t";
  text.back() = '\n';
  return text;
}

// The sign of the id is the only mark of a lesson. Lessons need no level, have no cover and are
// left out of the full song list and the artists.
bool IsLesson(const songs::Song& song) {
  return song.id < 0;
}

bool IsOpenToAll(const songs::Song& song) {
  return song.levelUnlock == kOpenToAll || song.levelUnlock == kForVideo;
}

// How hard it is, how it opens, and what that takes.
std::tuple<size_t, int, int> WorthOf(const songs::Song& song) {
  constexpr std::string_view kLevels[] = {"Easy", "Normal", "Hard", "Expert", "Master", "Hell"};
  // A level that isn't in the list gives 6, one past "Hell", and so sorts behind all known ones.
  const auto hard = size_t(std::ranges::find(kLevels, song.level) - kLevels);
  // Tuples compare from the left: level, then way of opening, then amount. An "Easy" song for 500
  // coins is {0, 1, 500} and comes before a "Normal" one that opens at level 2, {1, 0, 2}. If
  // several ways are set, the player level goes before coins and coins before rubies.
  if (song.levelUnlock > 0) return {hard, 0, song.levelUnlock};
  if (song.priceCoin > 0) return {hard, 1, song.priceCoin};
  if (song.priceRuby > 0) return {hard, 2, song.priceRuby};
  return {hard, 3, 0};
}

std::string CoverOf(const songs::Song& song) {
  if (IsLesson(song)) return "";
  return "jar:covers/" + song.file + ".png";
}

}  // namespace

std::string ArtistId(const std::string& artist) {
  std::string id;
  // A run of other characters becomes one hyphen, and none is put at the start. Bytes from 0x80 up
  // are kept, so names in UTF-8 don't lose their letters outside ASCII.
  for (const char c : engine::ToLower(artist)) {
    if (std::isalnum(static_cast<unsigned char>(c)) || static_cast<unsigned char>(c) >= 0x80) id += c;
    else if (!id.empty() && id.back() != '-') id += '-';
  }
  return id;
}

int ContentVersion(std::string_view bytes) {
  const std::string hash = engine::Sha256(bytes);
  // Takes three bytes of the hash, the lowest first, and keeps 23 bits. Adding 1 rules out 0:
  // three bytes of 0xFF give 0x7FFFFF + 1 = 8388608, the largest result. Different contents can
  // share a number, though rarely.
  const int low = uint8_t(hash[0]) | uint8_t(hash[1]) << 8 | uint8_t(hash[2]) << 16;
  return (low & 0x7FFFFF) + 1;
}

Catalogue::Catalogue(std::vector<Entry> entries) : entries_(std::move(entries)) {
  // Everything that walks the entries depends on this order: positions of artists and genres, and
  // which song comes first among equals.
  std::sort(entries_.begin(), entries_.end(),
            [](const Entry& a, const Entry& b) { return a.song.id < b.song.id; });
  std::map<std::string, std::string> files;
  for (const auto& [song, file, chart, sound] : entries_) {
    if (song.id < 1 && !IsLesson(song)) throw Fault(file, "an id is a number above 0");
    // Numbers and content ids share one map, so a song's qrdID can't be another song's number
    // either. An empty qrdID may occur any number of times.
    for (const std::string& id : {ToText(double(song.id)), song.qrdID}) {
      const auto [other, added] = files.try_emplace(id, file);
      if (!id.empty() && !added) throw Fault(file, "the id " + id + " belongs to " + other->second);
    }
    // Checked here because a missing level would otherwise pass silently as the hardest in WorthOf
    // and leave typeSong empty in Row.
    if (song.level.empty() && !IsLesson(song)) throw Fault(file, "a song has a level");
    const std::string texts = song.title + song.artist + song.genre;
    if (texts.find('\t') != texts.npos) throw Fault(file, "a tab would end its column in the song table");
    if (engine::ToLower(song.title).find("tutorial") != std::string::npos)
      throw Fault(file, "a title with \"tutorial\" in it vanishes from the song list");
    if (song.genre.find(' ') != std::string::npos)
      throw Fault(file, "a genre with a blank is dropped by its reader");
  }
}

// Looks for the song's `file`, not its title or id. The reference points into entries_, so it is
// good as long as the catalogue is.
const Catalogue::Entry& Catalogue::Find(const std::string& name, const std::string& place) const {
  for (const Entry& entry : entries_)
    if (entry.song.file == name) return entry;
  throw std::runtime_error(place + ": there is no song \"" + name + "\"");
}

std::string Catalogue::Row(const Entry& entry) const {
  const songs::Song& song = entry.song;
  // The numbers below are places in the header that Songs writes, counted from 0. Adding or moving
  // a column there means changing them here and the 48 too.
  Line line(48);
  line.Set(0, song.id).Set(1, song.title).Set(2, song.artist).Set(3, song.levelUnlock);
  // A price of 0 leaves its cell empty instead of writing "0"; the same goes for popularPos.
  if (song.priceRuby > 0) line.Set(4, song.priceRuby);
  if (song.priceCoin > 0) line.Set(5, song.priceCoin);
  line.Set(8, entry.chartVersion).Set(9, entry.soundVersion);
  line.Set(10, "jar:songs/" + song.ChartFile()).Set(11, "jar:songs/" + song.SoundFile());
  line.Set(14, song.isProtected ? 1 : 0);
  line.Set(19, song.SongClip()).Set(20, song.SongSpeed());
  line.Set(21, ToText(song.beginDistanceBySecond)).Set(22, ToText(song.addExtraDistance));
  // A song without a typeSong of its own shows its level in that column.
  line.Set(23, song.typeSong.empty() ? song.level : song.typeSong).Set(24, song.category);
  // Made by the same function as the id in Artists, so the two tables can be joined on it.
  line.Set(26, ArtistId(song.artist)).Set(27, song.types).Set(28, song.theme);
  line.Set(30, song.isChangePitch ? 1 : 0).Set(31, CoverOf(song)).Set(32, song.genre);
  line.Set(33, song.availableForSOTD ? 1 : 0);
  if (song.popularPos > 0) line.Set(38, song.popularPos);
  line.Set(39, CoverOf(song)).Set(40, song.qrdID).Set(42, ToText(song.noteTimeUnit));
  line.Set(45, "GL").Set(47, 1);
  return line.Text();
}

// The open ones from easy to hard, after every second one a closed one, the cheapest and easiest first.
std::string Catalogue::Songs() const {
  constexpr size_t kOpenBetween = 2;
  std::vector<const songs::Song*> open, closed;
  for (const Entry& entry : entries_) {
    const songs::Song& song = entry.song;
    if (!IsLesson(song)) (IsOpenToAll(song) ? open : closed).push_back(&song);
  }
  const auto byWorth = [](const songs::Song* a, const songs::Song* b) { return WorthOf(*a) < WorthOf(*b); };
  // Stable, so songs of equal worth stay in the order of their ids and the table comes out the
  // same each time.
  std::ranges::stable_sort(open, byWorth);
  std::ranges::stable_sort(closed, byWorth);
  std::vector<std::string> names;
  auto next = closed.begin();
  for (size_t i = 0; i < open.size(); ++i) {
    names.push_back(open[i]->file);
    // With open songs A, B, C and closed ones X, Y, Z the order is A, B, X, C, Y, Z: X follows the
    // second open song, and the loop below adds what is left over.
    if (i % kOpenBetween == kOpenBetween - 1 && next != closed.end()) names.push_back((*next++)->file);
  }
  for (; next != closed.end(); ++next) names.push_back((*next)->file);
  return Songs(names, "");
}

std::string Catalogue::Songs(const std::vector<std::string>& names, const std::string& place) const {
  std::string table = Header({"id",
                              "songName",
                              "singerName",
                              "levelUnlock",
                              "priceRuby",
                              "priceCoin",
                              "songLoop",
                              "totalVideoUnlock",
                              "versionNoteData",
                              "versionAudioFile",
                              "urlNoteData",
                              "urlAudioFile",
                              "",
                              "urlPreview",
                              "isCrypto",
                              "unlockWithVideo",
                              "",
                              "",
                              "forceLinkS3",
                              "str_SongClip",
                              "str_SongSpeed",
                              "beginDistanceBySecond",
                              "addExtraDistance",
                              "typeSong",
                              "Category",
                              "offer",
                              "artistId",
                              "types_Str",
                              "ActionPhase",
                              "packid",
                              "isChangePitch",
                              "coverUrl",
                              "genre",
                              "availableForSOTD",
                              "",
                              "",
                              "bgitemsongurl",
                              "",
                              "popularPos",
                              "squareCover",
                              "qrdID",
                              "musicaliztionMidi",
                              "noteTimeUnit",
                              "startTime",
                              "endTime",
                              "country",
                              "autoContentSpeed",
                              "manualContentSpeed"});
  // Rows follow the order of `names`, and a name given twice gets two rows. An unknown one throws,
  // so no partial table comes out.
  for (const std::string& name : names) table += Row(Find(name, place));
  return table;
}

std::string Catalogue::FreeSongs(const std::string& file, std::string_view text) const {
  std::vector<Entry> free;
  std::vector<std::string> names;
  for (const Rule& line : ReadRules(file, text)) {
    names.push_back(line.kind);
    // Works on a copy, so the song stays as it is in this catalogue. Only the copy is opened to
    // all and gets the default `types`.
    free.push_back(Find(line.kind, line.Place()));
    free.back().song.levelUnlock = kOpenToAll;
    free.back().song.types = songs::Song().types;
  }
  // The second catalogue sorts its entries by id, but the rows keep the order of the list because
  // `names` is passed along. Its constructor checks again, so a song listed twice is a Fault for
  // its repeated id.
  return Catalogue(std::move(free)).Songs(names, file);
}

std::string Catalogue::Artists() const {
  std::string table = Header({"id", "name", "position", "square_cover", "qrdId", "region"});
  std::map<std::string, int> known;
  for (const Entry& entry : entries_) {
    const std::string id = ArtistId(entry.song.artist);
    // Lessons are tested first, so that an artist known only from them takes no position. The
    // number is worked out before the insertion: the third new artist finds two known and gets 3.
    // The first song by id supplies the spelling of the name and the cover.
    if (IsLesson(entry.song) || !known.try_emplace(id, int(known.size()) + 1).second) continue;
    table += Line(6)
                 .Set(0, id)
                 .Set(1, entry.song.artist)
                 .Set(2, known[id])
                 .Set(3, CoverOf(entry.song))
                 .Set(5, "GL")
                 .Text();
  }
  return table;
}

std::vector<std::string> Catalogue::GenreNames() const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_) {
    for (const std::string& genre : engine::Split(entry.song.genre, ';')) {
      // A song may have several genres with ";" between them. The search keeps them in order of
      // first appearance, which a set would lose; Genres and GenreConfig both number them by it
      // and so agree.
      if (!genre.empty() && std::find(names.begin(), names.end(), genre) == names.end())
        names.push_back(genre);
    }
  }
  return names;
}

std::string Catalogue::Genres() const {
  engine::Json list = engine::Json::Array();
  for (const std::string& genre : GenreNames()) {
    engine::Json model = engine::Json::Object();
    model.Set("genre", genre);
    model.Set("name", genre);
    model.Set("path", engine::ToLower(genre));
    // Read before the model is added, so positions count from 1.
    model.Set("pos", int(list.size()) + 1);
    list.Add(std::move(model));
  }
  return list.Dump(1);
}

std::string Catalogue::GenreConfig() const {
  engine::Json infos = engine::Json::Array();
  for (const std::string& genre : GenreNames()) {
    // Picture names come from the genre in lower case: "Pop" gives "pop" for the wide pictures and
    // "pop-icon" for the small ones.
    const std::string banner = engine::ToLower(genre), icon = banner + "-icon";
    engine::Json info = engine::Json::Object();
    info.Set("genre", genre);
    info.Set("name", genre);
    // Written as text here, while `pos` in Genres is a number.
    info.Set("order", std::to_string(infos.size() + 1));
    for (const char* const picture : {"coverPath", "iconrectPath"}) info.Set(picture, banner);
    for (const char* const picture : {"iconPath", "songCover"}) info.Set(picture, icon);
    infos.Add(std::move(info));
  }
  engine::Json config = engine::Json::Object();
  config.Set("genreInfos", std::move(infos));
  return config.Dump(1);
}

std::string Catalogue::Versions() const {
  engine::Json versions = engine::Json::Object();
  for (const Entry& entry : entries_) {
    // The keys are the same file names that end the "jar:songs/" addresses in Row, and the numbers
    // are those of its version columns.
    versions.Set(entry.song.ChartFile(), entry.chartVersion);
    versions.Set(entry.song.SoundFile(), entry.soundVersion);
  }
  return versions.Dump(1);
}

std::string Catalogue::Ids(const std::vector<std::string>& names, size_t from, const std::string& place,
                           bool ofContent) const {
  std::string ids;
  // Names before `from` are other words of the same line and are skipped. If none are left, the
  // result is empty. Songs 3, 7 and 12 give "3;7;12".
  for (size_t i = from; i < names.size(); ++i) {
    const auto& song = Find(names[i], place).song;
    ids += (i > from ? ";" : "") + (ofContent ? song.qrdID : ToText(double(song.id)));
  }
  return ids;
}

std::string Catalogue::Albums(const std::string& file, std::string_view text) const {
  std::string table = Header({"id",
                              "position",
                              "albumName",
                              "description",
                              "backgroundUrl",
                              "priceIAP",
                              "priceDiamond",
                              "eventName",
                              "songID",
                              "typeP",
                              "trialTime",
                              "group_pack",
                              "countDownTime",
                              "priceET",
                              "coverimage",
                              "trialimage",
                              "backgroundUrlspecial",
                              "country",
                              "promoteSongIds",
                              "qrdPlaylistId"});
  int position = 0;
  // All lines are read before any album is written, so a price may stand above or below its album.
  const std::vector<Rule> rules = ReadRules(file, text);
  for (const Rule& album : rules) {
    if (album.kind == "price") {
      album.Need(3, "ALBUM DIAMONDS SECONDS");
      continue;
    }
    album.Need(5, "ID GROUP COVER \"TITLE\" \"BY\" SONG...");
    // The album's id ties the two lines together. If an album has several prices the first one
    // counts, and a price for an unknown album has no effect.
    const auto price = std::find_if(rules.begin(), rules.end(), [&](const Rule& rule) {
      return rule.kind == "price" && !rule.words.empty() && rule.words[0] == album.words[0];
    });
    // Having a price line is what makes an album cost something, whatever number is in it. Without
    // one the price and trial time are "0" and there is no event name.
    const bool isFree = price == rules.end();
    const std::string cover = "jar:covers/albums/" + album.words[2] + ".png";
    const bool isPopular = album.words[1] == "POPULAR ";
    table += Line(20)
                 .Set(0, album.words[0])
                 .Set(1, ++position)
                 .Set(2, album.words[3])
                 .Set(3, album.words[4])
                 .Set(4, cover)
                 .Set(5, isPopular ? "popular" + album.words[0] : "")
                 .Set(6, isFree ? "0" : price->words[1])
                 .Set(7, isFree ? "" : "buy_album_" + album.words[0])
                 .Set(8, Ids(album.words, 5, album.Place()))
                 .Set(9, isFree ? "FREE" : "DIAMOND")
                 .Set(10, isFree ? "0" : price->words[2])
                 .Set(11, album.words[1])
                 .Set(14, cover)
                 .Set(15, cover)
                 .Set(17, "GL")
                 .Text();
  }
  return table;
}

std::string Catalogue::Playlists(const std::string& file, std::string_view text) const {
  std::string table = Header({"position", "name", "songIds", "avatarId", "avatarUrl", "widecardUrl"});
  int position = 0;
  for (const Rule& playlist : ReadRules(file, text)) {
    // The first two words are the picture and the name; the songs start at word 2. They are
    // written as content ids, unlike those of albums, which are numbers.
    playlist.Need(3, "PICTURE \"NAME\" SONG...");
    ++position;
    const std::string picture = "jar:playlist/" + playlist.words[0];
    table += Line(6)
                 .Set(0, position)
                 .Set(1, playlist.words[1])
                 .Set(2, Ids(playlist.words, 2, playlist.Place(), true))
                 .Set(3, position)
                 .Set(4, picture + ".png")
                 .Set(5, picture + "_wide.png")
                 .Text();
  }
  return table;
}

std::string LevelTable(const std::string& file, std::string_view text) {
  std::string table =
      Header({"level", "expTotal", "expNextToLevelUp", "rewardCoin", "rewardRuby", "rewardSong"});
  int level = 1;
  int64_t total = 0;
  for (const Rule& step : ReadRules(file, text)) {
    const auto last = engine::ParseInt(step.kind);
    const auto needed = engine::ParseInt(step.words.empty() ? "" : step.words[0]);
    // `level` is the next one without a row, so the last levels have to rise from line to line. A
    // repeated or smaller one would give no rows and is refused, as is a need below 1.
    if (!last || *last < level || !needed || *needed < 1)
      throw Fault(step.file, step.line,
                  "a line is the last level of a step, and what each level in it needs");
    // The total is what it takes to reach a level, so level 1 has 0. A step up to 3 with 100 each,
    // then one up to 5 with 200, gives the totals 0, 100, 200, 300 and 500.
    for (; level <= *last; ++level, total += *needed)
      table += Line(6).Set(0, level).Set(1, double(total)).Set(2, double(*needed)).Set(3, 0).Set(4, 0).Text();
  }
  return table;
}

std::string PlaylistIconTable(const std::string& file, std::string_view text) {
  std::string table = Header({"iconUrl", "widecardUrl", "isFavorite", "isPremium"});
  for (const Rule& icon : ReadRules(file, text)) {
    // The words may stand in any order; others are ignored, and a repeated one still gives 1.
    const auto marked = [&icon](const char* word) {
      return std::count(icon.words.begin(), icon.words.end(), word) > 0 ? 1 : 0;
    };
    table += Line(4)
                 .Set(0, "jar:playlist/" + icon.kind + ".png")
                 .Set(1, "jar:playlist/" + icon.kind + "_wide.png")
                 .Set(2, marked("favourites"))
                 .Set(3, marked("gifts"))
                 .Text();
  }
  return table;
}

std::string OpponentTable(const std::string& file, std::string_view text) {
  // Their number says what a place is worth: among more, nobody would win anything.
  constexpr size_t kOneOf = 5;
  const std::vector<std::string> players = engine::Split(engine::Trim(text), '\n');
  std::string table = "id,name,picture,country,level\n";
  for (size_t line = 1; line < players.size(); line += kOneOf) {
    const std::vector<std::string> cells = engine::Split(players[line], '\t');
    // The result is separated by commas and nothing is quoted, so a comma within a name would
    // shift the columns after it.
    if (cells.size() < 5 || players[line].find(',') != std::string::npos)
      throw Fault(file, int(line) + 1, "id, name, country, picture and level, without commas");
    // Country and picture change places: the source has the country first, the table the picture.
    table += cells[0] + "," + cells[1] + "," + cells[3] + "," + cells[2] + "," + cells[4] + "\n";
  }
  return table;
}

}  // namespace kit
