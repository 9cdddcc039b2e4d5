/*
 * Turns the rows of the special song table into ordinary song items and offers those meant for the
 * player's country. OfThisCountry is the filter behind the sorted list, the favourites and the
 * search by id. GetSongItem builds a row's song on first use and keeps it, so callers share one
 * object. SummarySongID works on all rows, whatever their country, and enters them in the common
 * song index.
 */
#include "catalogue/songs/config_special_song.h"

#include "catalogue/songs/config_song_data_summary.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "game.h"
#include "playerdata/player_data_service.h"

DESCRIBE(ConfigSpecialSongItem) {
  using Item = ConfigSpecialSongItem;
  field("index", &Item::index);
  field("id", &Item::id);
  field("name", &Item::name);
  field("author", &Item::author);
  field("type", &Item::type);
  field("value", &Item::value);
  field("country", &Item::country);
  field("isLocal", &Item::isLocal);
  field("versionMidi", &Item::versionMidi);
  field("versionMP3", &Item::versionMP3);
  field("midiURL", &Item::midiURL);
  field("mp3URL", &Item::mp3URL);
  field("previewURL", &Item::previewURL);
  field("isCrypto", &Item::isCrypto);
  field("speedIncreaseLoop", &Item::speedIncreaseLoop);
  field("songTrackClip", &Item::songTrackClip);
  field("songTrackSpeed", &Item::songTrackSpeed);
  field("beginDistanceBySecond", &Item::beginDistanceBySecond);
  field("startDistance", &Item::startDistance);
  field("category", &Item::category);
  field("actionPhase", &Item::actionPhase);
  field("isChangePitch", &Item::isChangePitch);
  field("coverURL", &Item::coverURL);
  field("qrdID", &Item::qrdID);
}

bool ConfigSpecialSongItem::SongIsContry(std::string_view countryCode) const {
  // "all" must be the whole text, while a code may stand anywhere in it: "TH" is found in "VN;TH".
  // Case counts, and a row without a country is offered nowhere.
  return country == "all" || (!country.empty() && country.find(countryCode) != std::string::npos);
}

// The reference points into the row, so copy the pointer if it has to outlive the row. Changes to
// the row's fields after the first call don't reach the song.
const std::shared_ptr<ConfigSongDataItem>& ConfigSpecialSongItem::GetSongItem() const {
  if (songItemModel_) return songItemModel_;
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->indexInList = index;
  song->id = id;
  song->songName = name;
  song->singerName = author;
  song->SetIsLocalFile(isLocal);
  song->versionNoteData = float(versionMidi);
  song->versionAudioFile = float(versionMP3);
  song->urlNoteData = midiURL;
  // The table has one audio address, which serves for both of the song's.
  song->urlAudioFile = song->urlAudioFile2 = mp3URL;
  song->urlPreview = previewURL;
  song->isCrypto = isCrypto;
  song->gameSpeedIncrease = speedIncreaseLoop;
  song->str_SongClip = songTrackClip;
  song->str_SongSpeed = songTrackSpeed;
  song->beginDistanceBySecond = float(beginDistanceBySecond);
  song->addExtraDistance = float(startDistance);
  song->Category = category;
  song->ActionPhase = actionPhase;
  song->isChangePitch = isChangePitch;
  song->coverUrl = coverURL;
  song->types_Str = type;
  song->qrdID = qrdID;
  return songItemModel_ = song;
}

// Asks for the country at each call and keeps the order of the table.
std::vector<ConfigSpecialSong::Row> ConfigSpecialSong::OfThisCountry() const {
  const std::string code = GeoLocationManager::GetCountryCode();
  std::vector<Row> songs;
  std::copy_if(records.begin(), records.end(), std::back_inserter(songs),
               [&](const Row& song) { return song->SongIsContry(code); });
  return songs;
}

const std::vector<ConfigSpecialSong::Row>& ConfigSpecialSong::GetSongSpecialDataItems() {
  // Filtered and sorted just once: while this list is kept, a change of country or of the rows
  // doesn't show in it, though the other lookups here filter afresh. Rows with the same index stay
  // in table order.
  if (!sortedList_) {
    sortedList_ = OfThisCountry();
    std::stable_sort(sortedList_->begin(), sortedList_->end(),
                     [](const Row& a, const Row& b) { return a->index < b->index; });
  }
  return *sortedList_;
}

std::vector<std::shared_ptr<ConfigSongDataItem>> ConfigSpecialSong::GetFavoriteSongs() const {
  const PlayerDataModel& profile = Profile();
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  for (const Row& row : OfThisCountry()) {
    const auto& song = row->GetSongItem();
    // Favourites go by the id that the song item reports, which is why the item is built before
    // the test.
    if (profile.IsFavorite(song->GetCorrectSongId())) songs.push_back(song);
  }
  return songs;
}

// A row for other countries gives none even though its id is in the table. If an id occurs twice,
// the first row for this country is taken.
ConfigSpecialSong::Row ConfigSpecialSong::GetSongDataById(int id) const {
  const std::vector<Row> songs = OfThisCountry();
  const auto found =
      std::find_if(songs.begin(), songs.end(), [=](const Row& song) { return song->id == id; });
  return found == songs.end() ? nullptr : *found;
}

void ConfigSpecialSong::SummarySongID() {
  // The summary must exist by now, as it is used without a check.
  auto& summary = ConfigManager::Instance()->ConfigSongDataSummary->ListSongDataSimple();
  for (const Row& row : records) {
    const auto entry = std::make_shared<ConfigSongDataSimple>();
    entry->ID = row->id;
    entry->songName = row->name;
    entry->singerName = row->author;
    // The unlock type comes from the song item, so this call builds the items of all rows.
    entry->songUnlockType = row->GetSongItem()->Types_S();
    entry->songConfigType = SongConfigType::Special;
    // Written straight into the index and not through Register, so TotalIDConfig doesn't learn of
    // these ids from here and CleanSongType can't use it to remove them. Genre and the other
    // fields not set above keep their defaults, so ListSongDataByGenre doesn't find these records
    // under a named genre.
    summary.Set(row->id, entry);
  }
}
