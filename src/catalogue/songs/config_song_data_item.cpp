/*
 * Fills one song from a table line, gives its stored form, and works out what is asked of it
 * later: unlock type, sections, genres, file names, price and difficulty. ReadData takes cells by
 * column, puts defaults where a value is blank or zero, and only then builds the first derived
 * lists. Such lists are made from a text member on first use and kept, so the text has to be in
 * place before its getter runs, and a later change doesn't reach the list by itself. File names
 * for sound, notes and preview come from one helper. The main table and the unknown type names
 * already logged are shared between songs through PerRun.
 */
#include "catalogue/songs/config_song_data_item.h"

#include <cmath>
#include <set>

#include "base/files/file_utilities.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/song_sections.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "game.h"

// These spellings are what types_Str holds: GetTypesFromString looks its text up among them. A
// name changed here no longer matches tables that use the old one.
DESCRIBE_ENUM(SongTypes) {
  value("NONE", SongTypes::NONE);
  value("LEVEL", SongTypes::LEVEL);
  value("RUBY", SongTypes::RUBY);
  value("COIN", SongTypes::COIN);
  value("VIP", SongTypes::VIP);
  value("LEVEL_REWARD", SongTypes::LEVEL_REWARD);
  value("UNLOCK_BY_VIDEO", SongTypes::UNLOCK_BY_VIDEO);
  value("PACK_DIAMOND", SongTypes::PACK_DIAMOND);
  value("PACK_COIN", SongTypes::PACK_COIN);
  value("PACK_VIDEO", SongTypes::PACK_VIDEO);
  value("PACK", SongTypes::PACK);
  value("EVENT", SongTypes::EVENT);
  value("PREMIUM", SongTypes::PREMIUM);
  value("CHALLENGE", SongTypes::CHALLENGE);
  value("POPULAR", SongTypes::POPULAR);
  value("PACK_POPULAR", SongTypes::PACK_POPULAR);
  value("PACK_POPULAR_NOR", SongTypes::PACK_POPULAR_NOR);
  value("VIDEO_REWARD", SongTypes::VIDEO_REWARD);
  value("AUTO_GENERATED", SongTypes::AUTO_GENERATED);
  value("AMAZON_PRIME", SongTypes::AMAZON_PRIME);
  value("SONG_SHARD", SongTypes::SONG_SHARD);
}

// NUM_TYPE is no difficulty: its value, 5, is the number of real ones before it.
DESCRIBE_ENUM(Cantrel::Difficulty) {
  value("SuperEasy", Cantrel::Difficulty::SuperEasy);
  value("Easy", Cantrel::Difficulty::Easy);
  value("Normal", Cantrel::Difficulty::Normal);
  value("Advanced", Cantrel::Difficulty::Advanced);
  value("SuperHard", Cantrel::Difficulty::SuperHard);
  value("NUM_TYPE", Cantrel::Difficulty::NUM_TYPE);
}

// The stored form of a song found online. What is computed is written too, for others who read the file.
DESCRIBE(ConfigSongDataItem) {
  using Song = ConfigSongDataItem;
  // The quoted names are the keys of the stored form, so renaming one cuts off values that were
  // saved under it. A member that isn't listed here is not stored.
  field("id", &Song::id);
  field("songName", &Song::songName);
  field("singerName", &Song::singerName);
  field("levelUnlock", &Song::levelUnlock);
  field("priceRuby", &Song::priceRuby);
  field("priceCoin", &Song::priceCoin);
  field("songLoop", &Song::songLoop);
  field("totalVideoUnlock", &Song::totalVideoUnlock);
  field("versionNoteData", &Song::versionNoteData);
  field("versionAudioFile", &Song::versionAudioFile);
  field("urlNoteData", &Song::urlNoteData);
  field("urlAudioFile", &Song::urlAudioFile);
  field("urlAudioFile2", &Song::urlAudioFile2);
  field("urlPreview", &Song::urlPreview);
  field("isCrypto", &Song::isCrypto);
  field("unlockWithVideo", &Song::unlockWithVideo);
  field("gameSpeedBegin", &Song::gameSpeedBegin);
  field("gameSpeedIncrease", &Song::gameSpeedIncrease);
  field("forceLinkS3", &Song::forceLinkS3);
  field("str_SongClip", &Song::str_SongClip);
  field("str_SongSpeed", &Song::str_SongSpeed);
  field("beginDistanceBySecond", &Song::beginDistanceBySecond);
  field("addExtraDistance", &Song::addExtraDistance);
  field("typeSong", &Song::typeSong);
  field("Category", &Song::Category);
  field("offer", &Song::offer);
  field("artistId", &Song::artistId);
  field("types_Str", &Song::types_Str);
  field("ActionPhase", &Song::ActionPhase);
  field("packid", &Song::packid);
  field("isChangePitch", &Song::isChangePitch);
  field("coverUrl", &Song::coverUrl);
  field("genre", &Song::genre);
  field("availableForSOTD", &Song::availableForSOTD);
  field("delayTime", &Song::delayTime);
  field("gameMode", &Song::gameMode);
  field("bgitemsongurl", &Song::bgitemsongurl);
  field("Territory", &Song::Territory);
  field("popularPos", &Song::popularPos);
  field("squareCover", &Song::squareCover);
  field("qrdID", &Song::qrdID);
  field("musicaliztionMidi", &Song::musicaliztionMidi);
  field("noteTimeUnit", &Song::noteTimeUnit);
  field("manualContentSpeed", &Song::manualContentSpeed);
  field("bgCornerImgUrl", &Song::bgCornerImgUrl);
  field("startTime", &Song::startTime);
  field("endTime", &Song::endTime);
  field("country", &Song::country);
  field("autoContentSpeed", &Song::autoContentSpeed);
  field("tmpCover", &Song::tmpCover);
  // The one value kept from the group that the game finds out for itself; the others there, such
  // as chartData and difficult, are not stored.
  field("starsToUnlock", &Song::starsToUnlock);
  // This property and Types_S have setters and can be read back. Those that follow have a getter
  // alone, so they are output only, and writing them also fills the song's cached lists.
  property("isLocalFile", &Song::isLocalFile, &Song::SetIsLocalFile);
  property("Types_S", &Song::Types_S, &Song::SetTypes_S);
  // Differs from the field unlockWithVideo by its first letter only: that one is the number from
  // the table, this one is decided by Types_S. noteTimeUnit (milliseconds) and NoteTimeUnit
  // (seconds) are such a pair too.
  property("UnlockWithVideo", &Song::UnlockWithVideo);
  property("IdToString", &Song::IdToString);
  property("SongTrackClipScaled", &Song::SongTrackClipScaled);
  property("IsAutoSongTrackClip", &Song::IsAutoSongTrackClip);
  property("SongTrackClip", &Song::SongTrackClip);
  property("SongTrackSpeed", &Song::SongTrackSpeed);
  property("NoteTimeUnit", &Song::NoteTimeUnit);
  property("songTypeAnalyticsName", &Song::songTypeAnalyticsName);
  property("IsLocalFile", &Song::IsLocalFile);
  property("SongGenres", &Song::SongGenres);
  property("SongCountry", &Song::SongCountry);
}

namespace {

// These defaults serve both ReadData and ParseFromAutoTestFile, so a test song starts from the
// same values as a table song with blank cells.
constexpr float kBeginDistance = 1500, kExtraDistance = 1000;
// Three starts go with the three speeds below; keep the two texts at the same number of pieces.
constexpr const char* kSectionStarts = "0;0;0";
constexpr const char* kSectionSpeeds = "1;1;1";
constexpr const char* kUnlockType = "UNLOCK_BY_VIDEO";
constexpr int kFirstTestSong = 20000;

bool IsBlank(std::string_view text) {
  return Trim(text).empty();
}

// Takes off every quote at both ends and leaves those inside. The result is a view into the given
// text and lives no longer than that does.
std::string_view Unquoted(std::string_view text) {
  while (text.starts_with('"')) text.remove_prefix(1);
  while (text.ends_with('"')) text.remove_suffix(1);
  return text;
}

// Text that is no number gives 0, and so does one that doesn't fit 32 bits: 3000000000 would wrap
// to -1294967296, which differs from the number read, so 0 is returned.
int WholeNumber(std::string_view text) {
  const int64_t number = ParseInt(text).value_or(0);
  return int32_t(number) == number ? int32_t(number) : 0;
}

// Commas may part the thousands.
float DecimalNumber(std::string_view text) {
  // "1,500" becomes 1500. A comma is thus no decimal sign: "0,5" turns into "05" before it is
  // read.
  std::string plain(text);
  std::erase(plain, ',');
  return float(ParseNumber(plain).value_or(0));
}

// The cells of one line, by column. A blank cell, and one beyond the end, leaves the member as it is.
class Cells {
 public:
  // Keeps views only, so the line's text has to outlive this object.
  explicit Cells(std::span<const std::string_view> cells) : cells_(cells) {}
  // A cell that has text but no valid number still overwrites the member, with 0; only a blank or
  // absent cell keeps the old value.
  void Read(size_t column, int& member) const {
    if (Has(column)) member = WholeNumber(cells_[column]);
  }
  void Read(size_t column, float& member) const {
    if (Has(column)) member = DecimalNumber(cells_[column]);
  }
  void Read(size_t column, std::string& member) const {
    if (Has(column)) member = cells_[column];
  }
  void ReadUnquoted(size_t column, std::string& member) const {
    if (Has(column)) member = Unquoted(cells_[column]);
  }

 private:
  // The length is tested first, so a short line from an older or smaller table is read without
  // reaching past its end.
  bool Has(size_t column) const { return column < cells_.size() && !IsBlank(cells_[column]); }
  std::span<const std::string_view> cells_;
};

void SetIfBlank(std::string& member, const char* text) {
  if (IsBlank(member)) member = text;
}
// Zero counts as "not given" here, so a table can't ask for a real 0 in members that are filled
// this way.
void SetIfZero(float& member, float value) {
  if (member == 0) member = value;
}

// Calls `take` with each piece of a list text.
template <class Take>
void EachPiece(std::string_view text, Take take) {
  // "0;35;70" gives "0", "35" and "70". Without a further separator the end is the text's length,
  // and the step past it ends the loop. Empty text calls nothing, and "a;;b" gives two pieces.
  for (size_t from = 0; from < text.size();) {
    const size_t end = std::min(text.find_first_of(",;", from), text.size());
    const std::string_view piece = text.substr(from, end - from);
    from = end + 1;
    // A piece with a space anywhere is dropped whole, even if the space is only at its start: "0;
    // 35" yields just "0".
    if (!piece.empty() && piece.find(' ') == piece.npos) take(piece);
  }
}

// Under which a song's file is kept: the last part of its address after the song's id and the file's version.
// Songs of the content service may have neither a number nor an address.
std::string FileName(const ConfigSongDataItem& song, std::string address, float version, const char* kind) {
  std::erase_if(address, [](char c) { return c == '%' || c == '"'; });
  // Only here does the content id stand in for the number, and it must itself pass as a file name,
  // since it becomes the first part of one.
  const bool isOfContent = song.id == 0 && FileUtilities::OutsideName(song.qrdID);
  // An address without a slash is taken whole: find_last_of then gives npos, and adding 1 makes
  // that 0.
  const std::string last =
      isOfContent && address.empty() ? kind : address.substr(address.find_last_of("/\\") + 1);
  // Song 12 with the address "songs/a+b.mp3" and version 3 goes from "12_a+b.mp3" to "12_a_b.mp3"
  // and ends as "3_12_a_b.mp3".
  std::string name = (isOfContent ? song.qrdID : song.IdToString()) + "_" + last;
  std::replace(name.begin(), name.end(), '+', '_');
  // A new version gives a new name, so an older copy on the device isn't taken for it. Only the
  // whole part counts: 3.2 and 3.7 share a name, and below 1 but above 0 the prefix is "0_".
  if (version > 0) name = std::to_string(int64_t(version)) + "_" + name;
  // The game copies some of its tables there under their own names.
  if (FileUtilities::OutsideName(name) && !HasResource(name)) return name;
  // A player's own file can have any name, and a very long one.
  if (song.GetTypeData() == ItemSongType::LOCAL_SONG) return song.IdToString() + "_" + kind;
  LogError("SongnameError = " + address);
  return "";
}

// Keeps "no name" apart from a path: an empty name stays empty instead of being joined to the
// writable folder.
std::string PathOf(const std::string& name) {
  return name.empty() ? "" : FileUtilities::GetWritablePath(name);
}

// Holds what belongs to no single song. The set remembers unlock type names that were already
// logged, so a bad name repeated over many lines gives one error.
struct SongState {
  std::shared_ptr<ConfigSongData> mainList;
  std::set<std::string> unknownTypes;
};

}  // namespace

// Returned by reference, so a caller can install a table or take it away by assigning to the
// result.
std::shared_ptr<ConfigSongData>& ConfigSongDataItem::cacheSongMainList() {
  return PerRun<SongState>().mainList;
}

// The unnamed float is ignored, and delayTime stays 0. None of ReadData's defaults are applied:
// types_Str remains empty, for instance, so Types_S gives NONE until something sets it.
ConfigSongDataItem::ConfigSongDataItem(int _id, std::string _songName, std::string _singerName, float,
                                       int _isLocalFile, std::string _urlNoteData, std::string _urlAudioFile,
                                       int _distance)
    : ConfigSongDataItem() {
  id = _id;
  songName = std::move(_songName);
  singerName = std::move(_singerName);
  isLocal_ = _isLocalFile;
  urlNoteData = std::move(_urlNoteData);
  urlAudioFile = std::move(_urlAudioFile);
  beginDistanceBySecond = float(_distance);
}

// The try covers the whole body. After a failure the song keeps whatever was read up to then, so a
// caller that gets false shouldn't use it as a complete one.
bool ConfigSongDataItem::ReadData(std::span<const std::string_view> line) try {
  const Cells cells(line);
  // A blank cell leaves its member alone, so without this a song read a second time could keep the
  // content id of the earlier line.
  qrdID.clear();
  cells.Read(0, id);
  cells.ReadUnquoted(1, songName);
  cells.ReadUnquoted(2, singerName);
  cells.Read(3, levelUnlock);
  cells.Read(4, priceRuby);
  cells.Read(5, priceCoin);
  cells.Read(6, songLoop);
  cells.Read(7, totalVideoUnlock);
  cells.Read(8, versionNoteData);
  cells.Read(9, versionAudioFile);
  cells.Read(10, urlNoteData);
  cells.Read(11, urlAudioFile);
  // Columns count from 0, and 12, 16, 17, 34, 35 and 37 are passed over. The numbers are places in
  // the line, so a column added or removed in the middle of the table shifts all that follow.
  cells.Read(13, urlPreview);
  cells.Read(14, isCrypto);
  cells.Read(15, unlockWithVideo);
  cells.Read(18, forceLinkS3);
  cells.ReadUnquoted(19, str_SongClip);
  cells.ReadUnquoted(20, str_SongSpeed);
  cells.Read(21, beginDistanceBySecond);
  cells.Read(22, addExtraDistance);
  cells.Read(23, typeSong);
  cells.Read(24, Category);
  cells.Read(25, offer);
  cells.Read(26, artistId);
  cells.Read(27, types_Str);
  cells.Read(28, ActionPhase);
  cells.Read(29, packid);
  // Goes through an int, as Cells reads no bool. Starting from the present value keeps it when the
  // cell is blank; of the numbers read, only 1 means true.
  int changesPitch = isChangePitch;
  cells.Read(30, changesPitch);
  isChangePitch = changesPitch == 1;
  cells.Read(31, coverUrl);
  cells.ReadUnquoted(32, genre);
  cells.Read(33, availableForSOTD);
  cells.Read(36, bgitemsongurl);
  cells.Read(38, popularPos);
  cells.Read(39, squareCover);
  cells.Read(40, qrdID);
  cells.Read(41, musicaliztionMidi);
  cells.Read(42, noteTimeUnit);
  cells.Read(43, startTime);
  cells.Read(44, endTime);
  cells.Read(45, country);
  cells.Read(46, autoContentSpeed);
  cells.Read(47, manualContentSpeed);

  // Must come before the section lists are built below: they are cached, and a list made from
  // blank text would stay empty.
  SetIfBlank(str_SongSpeed, kSectionSpeeds);
  SetIfBlank(str_SongClip, kSectionStarts);
  // A song with a start or end time gets its sections from its length instead of from
  // str_SongClip: from 10 to 110 the length is 100, and they start at about 0, 30 and 60.
  if (IsHaveStartEndTime()) UpdateSongTrackClip(endTime - startTime);
  SetIfBlank(types_Str, kUnlockType);
  SetIfZero(gameSpeedBegin, 1);
  SetIfZero(gameSpeedIncrease, 0.25f);
  SetIfZero(beginDistanceBySecond, kBeginDistance);
  SetIfZero(addExtraDistance, kExtraDistance);
  // Has to precede UpdateSongGenre, which caches the list it makes from this text.
  SetIfBlank(genre, "All");
  if (IsPlaying()) {
    // For the country "cn" the special codes below -1 turn into -1, unlock by video: -3 (open)
    // becomes -1, while -5 (shard) and real levels stay. The country is asked for only when the
    // code calls for it.
    if (levelUnlock < -1 && levelUnlock != -5 && GeoLocationManager::GetCountryCode() == "cn")
      levelUnlock = -1;
    // Makes the list now rather than at first use. A list that exists already is kept, since this
    // merely calls the getter.
    UpdateSongGenre();
    UpdateSongCountry();
  }
  return true;
} catch (const std::exception& error) {
  LogError(std::string("dovik: Exception when read song data. ") + error.what());
  return false;
}

// A line that is too short is refused before anything is written. Otherwise the texts are copied
// even when blank, unlike in ReadData.
bool ConfigSongDataItem::ParseFromAutoTestFile(std::span<const std::string_view> cells, int index) {
  if (cells.size() < 14) return false;
  // Index 3 gives id 20003 and content id "auto_20003". The id must be set first, as the next line
  // is built from it.
  id = kFirstTestSong + index;
  qrdID = "auto_" + std::to_string(id);
  country = "GL";
  songName = cells[1];
  tmpCover = cells[2];
  singerName = cells[3];
  urlAudioFile = cells[4];
  urlPreview = cells[5];
  urlNoteData = cells[6];
  Cells(cells).Read(13, autoContentSpeed);
  forceLinkS3 = levelUnlock = 1;
  str_SongSpeed = kSectionSpeeds;
  str_SongClip = kSectionStarts;
  types_Str = kUnlockType;
  gameSpeedBegin = 1;
  gameSpeedIncrease = 0.25f;
  beginDistanceBySecond = kBeginDistance;
  addExtraDistance = kExtraDistance;
  return true;
}

// Copies the song, then puts a chosen set of members back to those of a new one. What isn't named
// here is carried over, and chartData and speedByTempo then point to the same objects as in the
// original. A new member needs a decision here, above all if it caches something.
std::shared_ptr<ConfigSongDataItem> ConfigSongDataItem::Clone() const {
  // The copy constructor is private, which rules out make_shared; new works because this is a
  // member.
  const std::shared_ptr<ConfigSongDataItem> copy(new ConfigSongDataItem(*this));
  copy->summaryRecord = nullptr;
  const ConfigSongDataItem fresh;
  copy->typeData = fresh.typeData;
  copy->country = fresh.country;
  copy->autoContentSpeed = fresh.autoContentSpeed;
  copy->manualContentSpeed = fresh.manualContentSpeed;
  copy->tmpCover.clear();
  copy->reco_song_ids.clear();
  copy->reco_playlist_global_v1.reset();
  copy->decade.clear();
  copy->IsBlueprint = false;
  copy->fakePackid = 0;
  // From here on the caches are dropped, so the copy derives its own from its texts. This lets a
  // caller change its id or texts before the getters are first used.
  copy->idToString_.clear();
  copy->songTrackClip_.reset();
  copy->songTrackSpeed_.reset();
  copy->songTrackClipScaled_.reset();
  copy->songGenres_.reset();
  copy->songCountry_.reset();
  // NONE makes Types_S read types_Str again, so a type given through SetTypes_S doesn't pass to
  // the copy.
  copy->types_ = SongTypes::NONE;
  return copy;
}

// ---- Identity and unlock type

const std::string& ConfigSongDataItem::IdToString() const {
  // Made once: an id that changes after the first call doesn't show in the text.
  if (idToString_.empty()) idToString_ = std::to_string(id);
  return idToString_;
}

bool ConfigSongDataItem::Equals(const ConfigSongDataItem& other) const {
  // Numbers decide only if both songs have one; otherwise the content ids do, even where one song
  // has a number. Two songs with empty content ids then count as equal.
  return this == &other || (id > 0 && other.id > 0 ? id == other.id : qrdID == other.qrdID);
}

SongTypes ConfigSongDataItem::Types_S() const {
  // NONE doubles as "not worked out yet". A name that is unknown, or is "NONE" itself, is
  // therefore looked up again at each call, which is why the error is logged just once per name.
  if (types_ == SongTypes::NONE && !types_Str.empty()) types_ = GetTypesFromString(types_Str);
  return types_;
}

SongTypes ConfigSongDataItem::GetTypesFromString(const std::string& name) {
  if (const auto type = EnumValue<SongTypes>(name)) return *type;
  if (PerRun<SongState>().unknownTypes.insert(name).second)
    LogError("Unknown unlock type of a song: " + name);
  return SongTypes::NONE;
}

bool ConfigSongDataItem::IsSongPack() const {
  const SongTypes type = Types_S();
  return type == SongTypes::PACK || type == SongTypes::PACK_POPULAR || type == SongTypes::PACK_POPULAR_NOR;
}

// Works on types_Str, so SetTypes_S has no effect on it. Pack variants are reported under the
// plain type they correspond to: "PACK_DIAMOND" becomes "ruby", and "PACK_VIDEO" becomes
// "unlock_by_video". "PACK" alone just turns into "pack".
std::string ConfigSongDataItem::songTypeAnalyticsName() const {
  static constexpr std::pair<std::string_view, std::string_view> kNames[] = {
      {"pack_popular_nor", "pack_popular"},
      {"pack_video", "unlock_by_video"},
      {"pack_diamond", "ruby"},
      {"pack_coin", "coin"}};
  std::string name = ToLower(types_Str);
  for (const auto& [from, to] : kNames) {
    // The search goes on behind the inserted text, so a replacement that contained its own pattern
    // couldn't loop forever.
    for (size_t at = 0; (at = name.find(from, at)) != name.npos; at += to.size())
      name.replace(at, from.size(), to);
  }
  return name;
}

// ---- Sections

std::vector<float> ConfigSongDataItem::GetListFloatFromString(std::string_view text) {
  std::vector<float> numbers;
  EachPiece(text, [&](std::string_view piece) {
    if (const auto number = ParseNumber(piece)) {
      numbers.push_back(float(*number));
    } else {
      // The bad piece is left out, not replaced: "1;x;2" gives 1 and 2, so later sections move one
      // place forward.
      LogError("Error:" + std::string(piece) + "," + std::string(text) + ",it is no number");
    }
  });
  return numbers;
}

std::vector<std::string> ConfigSongDataItem::GetStringFromString(std::string_view text) {
  std::vector<std::string> texts;
  EachPiece(text, [&](std::string_view piece) { texts.emplace_back(Trim(piece)); });
  return texts;
}

const std::vector<float>& ConfigSongDataItem::SongTrackClip() const {
  if (!songTrackClip_) songTrackClip_ = GetListFloatFromString(str_SongClip);
  return *songTrackClip_;
}

std::vector<float> ConfigSongDataItem::GetSpeedsFromString(std::string_view text) {
  std::vector<float> speeds = GetListFloatFromString(text);
  // "1;0;2" becomes 1, 1, 2: the replacement keeps the number of sections, where removing the 0
  // would shift the speeds behind it.
  std::replace(speeds.begin(), speeds.end(), 0.0f, 1.0f);
  return speeds;
}

const std::vector<float>& ConfigSongDataItem::SongTrackSpeed() const {
  if (!songTrackSpeed_) songTrackSpeed_ = GetSpeedsFromString(str_SongSpeed);
  return *songTrackSpeed_;
}

const std::vector<float>& ConfigSongDataItem::SongTrackClipScaled() const {
  if (!songTrackClipScaled_) songTrackClipScaled_ = ScaledSectionStarts(SongTrackClip(), SongTrackSpeed());
  return *songTrackClipScaled_;
}

// Ends any reference that SongTrackClip gave out before. A scaled list that was already made stays
// as it is until UpdateSongTrackScale runs.
void ConfigSongDataItem::UpdateSongTrackClip(std::string_view starts) {
  str_SongClip = starts;
  songTrackClip_.reset();
  SongTrackClip();
}

void ConfigSongDataItem::UpdateSongSpeed(std::string_view speeds) {
  str_SongSpeed = speeds;
  songTrackSpeed_.reset();
  SongTrackSpeed();
}

void ConfigSongDataItem::UpdateSongTrackClip(float duration) {
  // Sets the list directly and leaves str_SongClip untouched, so the text and the list differ from
  // here on.
  songTrackClip_ = {0, 0.3f * duration, 0.6f * duration};
  autoSongTrackClip_ = true;
  UpdateSongTrackScale();
}

// Unlike the getter, this replaces a scaled list that already exists. If either source list is
// empty, the old result is kept.
void ConfigSongDataItem::UpdateSongTrackScale() {
  if (!SongTrackClip().empty() && !SongTrackSpeed().empty())
    songTrackClipScaled_ = ScaledSectionStarts(SongTrackClip(), SongTrackSpeed());
}

float ConfigSongDataItem::GetSpeedinGameTrack(int track) const {
  // Whole division counts the completed rounds through the sections: with 3 sections, a start
  // speed of 1 and an increase of 0.25, track 7 is in round 2 and gives 1.5. The test for 0 keeps
  // a song without sections from dividing by zero.
  const int sections = int(SongTrackClip().size());
  return gameSpeedBegin + (sections ? gameSpeedIncrease * float(track / sections) : 0);
}

// ---- Genres and countries

const std::vector<std::string>& ConfigSongDataItem::SongGenres() const {
  if (!songGenres_) songGenres_ = GetStringFromString(genre);
  return *songGenres_;
}

const std::vector<std::string>& ConfigSongDataItem::SongCountry() const {
  if (!songCountry_) songCountry_ = GetStringFromString(country);
  return *songCountry_;
}

// Compares codes without regard to case: "US;VN" supports "vn". "GL" has no special meaning here,
// so a song with just that supports no other code, and an empty list supports none.
bool ConfigSongDataItem::IsCountrySupport(std::string_view code) const {
  return std::any_of(SongCountry().begin(), SongCountry().end(),
                     [&](const std::string& own) { return EqualsIgnoreCase(own, code); });
}

const std::string& ConfigSongDataItem::NameForEvents() const {
  // Static because the result is a reference and must outlive the call.
  static const std::string none;
  return typeData == ItemSongType::LOCAL_SONG ? none : songName;
}

// ---- Files

std::string ConfigSongDataItem::GetAudioFileName() const {
  return FileName(*this, urlAudioFile, versionAudioFile, "sound");
}
std::string ConfigSongDataItem::GetNoteDataName() const {
  // Uses the same address that GetMidiUrl gives, so a song with musicaliztionMidi is filed under
  // that chart's name.
  return FileName(*this, GetMidiUrl(), versionNoteData, "notes");
}
std::string ConfigSongDataItem::GetAudioPreviewFileName() const {
  // A preview has no version of its own; 0 leaves the prefix out.
  return FileName(*this, urlPreview, 0, "preview");
}
std::string ConfigSongDataItem::GetLocalAudioFilePath() const {
  return PathOf(GetAudioFileName());
}
std::string ConfigSongDataItem::GetLocalNoteDataPath() const {
  return PathOf(GetNoteDataName());
}
std::string ConfigSongDataItem::GetLocalAudioPreviewFilePath() const {
  // Without a preview address this is the path of the full sound file.
  return PathOf(IsBlank(urlPreview) ? GetAudioFileName() : GetAudioPreviewFileName());
}

const std::string& ConfigSongDataItem::GetMidiUrl() const {
  return IsBlank(musicaliztionMidi) ? urlNoteData : musicaliztionMidi;
}

void ConfigSongDataItem::CheckValidSongCover(ConfigSongDataItem& song, std::string_view genre) {
  // A cover of the song's own is never replaced, and the song stays unchanged if the genre is
  // blank or has no cover.
  if (!IsBlank(song.coverUrl) || IsBlank(genre)) return;
  const std::optional<GenreCover> cover = AskedByCatalogue().genreCover(genre);
  if (!cover) return;
  song.coverUrl = cover->songCover;
  song.squareCover = cover->iconPath;
}

std::string ConfigSongDataItem::appleLink() {
  return Setting("appleLink");
}

// ---- Price and difficulty

int ConfigSongDataItem::GetPriceWithOffer() const {
  int price = 0;
  switch (Types_S()) {
    case SongTypes::RUBY:
    case SongTypes::PACK_DIAMOND: price = priceRuby; break;
    case SongTypes::COIN:
    case SongTypes::PACK_COIN: price = priceCoin; break;
    // Types without a price in diamonds or coins cost 0 here, whatever priceRuby and priceCoin
    // say, and no discount is asked for.
    default: return 0;
  }
  // Rounds up in the shop's favour: 25 at an offer of 0.5 is 12.5 and costs 13. A full discount
  // gives 0.
  return int(std::ceil(float(price) - Discount() * float(price)));
}

// Its own, else that of the chart. The chart is asked anew each time: its sales come and go.
float ConfigSongDataItem::Discount() const {
  // The cap at 1 keeps the price from falling below 0. An own offer counts for every unlock type,
  // also those that have no price.
  if (offer > 0) return std::min(offer, 1.0f);
  const SongTypes type = Types_S();
  const bool hasPrice = type == SongTypes::COIN || type == SongTypes::RUBY || type == SongTypes::PACK_COIN ||
                        type == SongTypes::PACK_DIAMOND;
  // The chart is asked only for types with a price, and only while chart sales are switched on.
  if (!hasPrice || !ConfigManager::Instance()->configsFrb->saleSongInChart) return 0;
  return std::clamp(AskedByCatalogue().discountInChart(id), 0.0f, 1.0f);
}

std::string ConfigSongDataItem::GetDifficultTextByBeginDistance(float distance) {
  // A reference into the shared configs: the option is parsed once, and later calls for other
  // songs reuse the bounds.
  std::vector<float>& bounds = ConfigManager::Instance()->configs->cacheBoundDifficulty;
  if (bounds.empty()) {
    const std::vector<std::string> pieces =
        Split(AbtestController::Instance()->GetDataOptionAb(ABName::AB_SHOW_DIFFICULTY), ',');
    if (pieces.size() != 2) return "";
    for (const std::string& piece : pieces) {
      if (const auto bound = ParseNumber(piece)) bounds.push_back(float(*bound));
    }
  }
  // One of the two pieces was no number. Clearing the list lets the next call parse again instead
  // of finding half a pair.
  if (bounds.size() != 2) {
    bounds.clear();
    return "";
  }
  // The lower bound belongs to the middle text and the upper one to the last: with bounds 1000 and
  // 2000, 999 gives "954", 1000 gives "955" and 2000 gives "956".
  return Localization::Get(distance < bounds[0] ? "954" : distance >= bounds[1] ? "956" : "955");
}
