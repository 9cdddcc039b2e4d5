/*
 * Turns a song of the content service into a catalogue row. `ReadContentRow` checks the
 * parameters, then finds the song in the main table or fills a new row from the parameter values.
 * Both forms of `RowOfContentSong` start from it and then write genre and playlist into the row. A
 * row found in the table is the shared object itself, so these writes are seen wherever it is
 * held. The form without a given genre also adds artist ids and a length suffix, to new rows
 * alone.
 */
#include "catalogue/songs/content_song.h"

#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/kvb_config.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "game.h"

using Music::QRD::SongData;
using Music::QRD::SongParam;

namespace {

const SongParam* ParamOf(const SongData& song, std::string_view key) {
  const auto found = std::ranges::find(song.song_params, key, &SongParam::key);
  return found == song.song_params.end() ? nullptr : &*found;
}

// Sorting puts equal keys side by side, so one equal pair of neighbours is enough to find a
// repetition.
bool HasEachKeyOnce(const SongData& song) {
  std::vector<std::string_view> keys;
  for (const SongParam& param : song.song_params) keys.push_back(param.key);
  std::ranges::sort(keys);
  return std::ranges::adjacent_find(keys) == keys.end();
}

struct ContentRow {
  std::shared_ptr<ConfigSongDataItem> song;
  bool isNew = false;
};

// The parameters are the cells of a line of the song table, in its order.
ContentRow ReadContentRow(const SongData& song) {
  const SongParam* const number = ParamOf(song, ConfigSongDataItem::SONG_ZQ_ID);
  const std::optional<int64_t> id = ParseInt(number ? number->value : "0");
  // A number beyond 32 bits changes in the cast: 4294967297 would become 1 and be taken for song
  // 1. A song without the parameter counts as number 0 and goes on.
  if (!id || int32_t(*id) != *id || !HasEachKeyOnce(song)) {
    LogError("The parameters of the content service's song " + song.id + " don't read");
    return {};
  }
  if (const auto& table = ConfigSongDataItem::cacheSongMainList()) {
    if (auto known = table->GetSongDataItemById(int(*id), song.id)) return {std::move(known)};
  }
  std::vector<std::string_view> cells;
  // Cells are told apart by position alone, so a repeated key would shift those behind it.
  for (const SongParam& param : song.song_params) cells.push_back(param.value);
  const auto row = std::make_shared<ConfigSongDataItem>();
  row->ReadData(cells);
  row->qrdID = song.id;
  row->songName = song.name;
  row->singerName = song.version == "Original" ? "" : "Original By ";
  for (const auto& artist : song.artists)
    row->singerName += (&artist == &song.artists[0] ? "" : ", ") + artist.name;
  return {row, true};
}

// A row that is of the genre already stays in its others, too.
void TakeGenre(const std::string& genre, ConfigSongDataItem& row) {
  // With "Rock", a row of "Pop;Rock" stays as it is; with "EDM" it becomes "EDM" alone.
  const std::vector<std::string> known = Split(row.genre, ';');
  if (std::ranges::find(known, genre) == known.end()) row.genre = genre;
}

void TakePlaylist(const SongData& song, ConfigSongDataItem& row) {
  const SongParam* const playlist = ParamOf(song, ConfigSongDataItem::RECOMMEND_PLAYLIST_KEY);
  // A missing parameter clears the value, so a table row doesn't keep the playlist of an earlier
  // answer.
  row.reco_playlist_global_v1 = playlist ? std::optional(playlist->value) : std::nullopt;
}

// Where songs of both lengths are offered, a new one says which it is.
std::string LengthSuffix(const SongData& song) {
  const KVBConfig& config = KVBConfig::GetCurrentConfig();
  if (!config.enable) return "";
  // Whatever isn't exactly "Full" counts as short.
  const bool isFull = song.length == "Full";
  if (isFull && EqualsIgnoreCase(config.songLengthToDisplay, "full"))
    return " " + Localization::Get("(Full Version)");
  if (!isFull && EqualsIgnoreCase(config.songLengthToDisplay, "short"))
    return " " + Localization::Get("(Short Version)");
  return "";
}

}  // namespace

std::shared_ptr<ConfigSongDataItem> RowOfContentSong(const SongData& song, bool lendsGenreCover) {
  const auto [row, isNew] = ReadContentRow(song);
  if (!row) return nullptr;
  if (!song.genres.empty()) TakeGenre(song.genres.front(), *row);
  TakePlaylist(song, *row);
  // A table row leaves here: its name is shared, and the suffix would be appended again at each
  // call.
  if (!isNew) return row;
  std::vector<std::string> artists;
  for (const auto& artist : song.artists) artists.push_back(artist.id);
  row->artistId = AskedByCatalogue().artistIds(artists);
  row->songName += LengthSuffix(song);
  if (lendsGenreCover) ConfigSongDataItem::CheckValidSongCover(*row, row->genre);
  return row;
}

std::shared_ptr<ConfigSongDataItem> RowOfContentSong(const SongData& song, const std::string& genre,
                                                     bool lendsGenreCover) {
  const std::shared_ptr<ConfigSongDataItem> row = ReadContentRow(song).song;
  if (!row) return nullptr;
  TakeGenre(genre, *row);
  TakePlaylist(song, *row);
  // Here table rows have their cover checked too, not just new ones.
  if (lendsGenreCover) ConfigSongDataItem::CheckValidSongCover(*row, genre);
  return row;
}
