/*
 * Reads songs from tab-separated text, at one go or in slices over several frames, then trims,
 * filters and finds them. Both ways of reading skip the first line and end by building the
 * indexes; the one in slices also sorts `positions`. Some lookups go through those indexes, the
 * others through maps of places in `records` that are built on demand.
 */
#include "catalogue/songs/config_song_data.h"

#include "base/util/string_utilities.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "engine/data/text.h"
#include "engine/time/clock.h"
#include "game.h"

namespace {

constexpr int kSongsInSlice = 65;
constexpr double kShareOfFrame = 0.002;  // seconds of each that reading may take
constexpr size_t kMostSongsSet = 65;

// The lines of a text, one at a time; empty ones are left out.
class Lines {
 public:
  explicit Lines(std::string_view text) : rest_(text) {}
  bool Next(std::string_view& line) {
    const size_t from = rest_.find_first_not_of("\r\n");
    if (from == rest_.npos) return false;
    // A last line without a line break gives `npos` here, which the minimum turns into the end of
    // the text.
    const size_t end = std::min(rest_.find_first_of("\r\n", from), rest_.size());
    line = rest_.substr(from, end - from);
    rest_.remove_prefix(end);
    return true;
  }

 private:
  std::string_view rest_;
};

}  // namespace

ConfigSongData::ConfigSongData() : GConfigDataTable("ConfigSongData") {}

// ---- Filling it

ConfigSongData::Row ConfigSongData::ReadLine(std::string_view line) {
  cells_.clear();
  for (const std::string_view cell : StringSplit::SplitSingleChar(line, '\t', true)) cells_.push_back(cell);
  auto song = std::make_shared<ConfigSongDataItem>();
  if (song->ReadData(cells_)) return song;
  LogError("Error line = " + std::string(line));
  return nullptr;
}

bool ConfigSongData::ManualParseFromString(std::string_view text) {
  Lines lines(text);
  std::string_view line;
  lines.Next(line);
  while (lines.Next(line)) {
    // Songs without a number are dropped here, while the reading in slices keeps them, so that
    // they can be found by `qrdID`.
    if (Row song = ReadLine(line); song && song->id != 0) records.push_back(std::move(song));
  }
  OnDataLoaded();
  return true;
}

// The text is taken by value because `lines` only views it, and it has to live on across each wait
// for a frame.
Routine ConfigSongData::ManualParseDataSequence(std::string text, std::function<void(bool)> callback) {
  Lines lines(text);
  std::string_view line;
  lines.Next(line);
  for (int count = 1; lines.Next(line); ++count) {
    if (Row song = ReadLine(line)) {
      song->summaryRecord = std::make_shared<ConfigSongDataSimple>(*song);
      records.push_back(std::move(song));
    }
    if (count % kSongsInSlice == 0 && Time().RealTime() - Time().FrameRealTime() > kShareOfFrame)
      co_await NextFrame();
  }
  OnDataLoaded();
  co_await NextFrame();
  SortPositions();
  // Called last, so that the indexes and `positions` are ready. It gets false if no row has a
  // positive id or a `qrdID`.
  if (callback) callback(HasSongs());
}

bool ConfigSongData::HasSongs() const {
  return std::ranges::any_of(records, [](const Row& song) { return song->id > 0 || !song->qrdID.empty(); });
}

void ConfigSongData::SetData(const Songs& songs) {
  // Adds to the rows already there, and takes no more than the first 65 of the given songs.
  records.insert(records.end(), songs.begin(), songs.begin() + std::min(songs.size(), kMostSongsSet));
  OnDataLoaded();
  SortPositions();
}

void ConfigSongData::OnDataLoaded() {
  RebuildThreeIndex<int, std::string, int>("id", "typeSong", "Category");
}

void ConfigSongData::SortPositions() {
  positions = Select([](const Row& song) { return song->popularPos < ConfigSongDataItem::kNotPopular; });
  // Songs with the same `popularPos` stay in the order of the table.
  std::stable_sort(positions.begin(), positions.end(),
                   [](const Row& a, const Row& b) { return a->popularPos < b->popularPos; });
}

// ---- What becomes of the main table

void ConfigSongData::SummarySongID() {
  ConfigManager::Instance()->ConfigSongDataSummary->Register(records, mSongType);
}

void ConfigSongData::FixWrongData() {
  for (const Row& song : records) {
    for (std::string* url : {&song->urlNoteData, &song->urlAudioFile}) {
      const std::string_view trimmed = Trim(*url);
      if (trimmed.size() < url->size()) *url = std::string(trimmed);
    }
  }
}

void ConfigSongData::FilterCountry() {
  const std::string found = GeoLocationManager::Instance()->CountryCode().countryCode;
  // An unknown country counts as "GL".
  const std::string code = found.empty() ? "GL" : found;
  // Both groups keep their order. The songs for other countries are handed to the manager before
  // they are erased here.
  const auto others = std::stable_partition(records.begin(), records.end(), [&](const Row& song) {
    return song->country == "GL" || song->IsCountrySupport(code);
  });
  ConfigManager::Instance()->listSongsofOtherCountry.assign(others, records.end());
  records.erase(others, records.end());
}

void ConfigSongData::FilterOutTutorialSongs() {
  constexpr std::string_view kWord = "tutorial";
  // Setting bit 0x20 makes an ASCII capital small: 'T' (0x54) becomes 't' (0x74), so "TUTORIAL 2"
  // is dropped too.
  const auto isSameLetter = [](char any, char lower) { return (any | 0x20) == lower; };
  std::erase_if(records, [&](const Row& song) {
    const std::string& name = song->songName;
    return std::search(name.begin(), name.end(), kWord.begin(), kWord.end(), isSameLetter) != name.end();
  });
}

// ---- Single songs

template <class Key, class KeyOf>
int ConfigSongData::PlaceOf(const std::unordered_map<Key, int>& places, const Key& key, KeyOf keyOf) const {
  // The maps are rebuilt when the number of rows has changed, or when the row at the found place
  // no longer has the key, as after a reordering. `places` refers to one of the two maps, so the
  // second pass sees the new content and is sure to return.
  for (bool isNew = false;; isNew = true) {
    if (isNew || placed_ != records.size()) {
      placesById_.clear();
      placesByContentId_.clear();
      for (const Row& song : records) {
        const int place = int(&song - records.data());
        // Of several songs with one id the first keeps the place.
        placesById_.try_emplace(song->id, place);
        if (!song->qrdID.empty()) placesByContentId_.try_emplace(song->qrdID, place);
      }
      placed_ = records.size();
    }
    const auto found = places.find(key);
    if (found == places.end()) return -1;
    if (keyOf(*records[size_t(found->second)]) == key) return found->second;
  }
}

int ConfigSongData::PlaceOf(int id) const {
  return PlaceOf(placesById_, id, [](const ConfigSongDataItem& song) { return song.id; });
}

int ConfigSongData::PlaceOf(std::string_view qrdId) const {
  return PlaceOf(placesByContentId_, std::string(qrdId),
                 [](const ConfigSongDataItem& song) -> const std::string& { return song.qrdID; });
}

ConfigSongData::Row ConfigSongData::GetSongDataItemById(int id) const {
  const std::span<const Row> songs = FiledUnder<int>("id", id);
  return songs.empty() ? nullptr : songs.front();
}

ConfigSongData::Row ConfigSongData::GetSongDataItemById(int id, std::string_view qrdId) const {
  // A positive id decides alone: if it isn't found, `qrdId` isn't tried.
  if (id > 0) return GetSongDataItemById(id);
  const int place = PlaceOf(qrdId);
  return place < 0 ? nullptr : records[size_t(place)];
}

ConfigSongData::Row ConfigSongData::GetSongDataItemById(std::string_view id) const {
  const std::optional<int64_t> number = ParseInt(id);
  // Only the plain spelling of a 32-bit number passes. "007" fails because 7 is written back as
  // "7", and 4294967303 fails because it would be cut to 7.
  if (!number || int32_t(*number) != *number || std::to_string(*number) != id) return nullptr;
  const int place = PlaceOf(int(*number));
  return place < 0 ? nullptr : records[size_t(place)];
}

ConfigSongData::Row ConfigSongData::GetSongByTypeSong(std::string_view badge) const {
  const std::span<const Row> songs = FiledUnder<std::string>("typeSong", std::string(badge));
  // Several songs can share a badge; the first one filed under it is returned.
  return songs.empty() ? nullptr : songs.front();
}
