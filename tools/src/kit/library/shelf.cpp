/*
 * Turns song tables into records, and answers searches, playlists and recommendations from them.
 * Add reads a table row by row into songs_ and into list_, the text that the game can fetch, and
 * then LinkSongs renews what each song says about songs like it. A search takes its candidates
 * from Playlist, filters, sorts and trims copies of them, and cuts out one page at the end.
 * Withdrawn songs stay in songs_ and list_ but are hidden from Find, Search and Recommend.
 */
#include "kit/library/shelf.h"

#include <algorithm>

#include "content/search_action.h"
#include "content/song_slots.h"
#include "engine/data/crypto.h"
#include "engine/data/text.h"
#include "engine/net/http.h"

using engine::Split, engine::ToLower;
using Music::QRD::SongParam;

namespace {

constexpr std::string_view kGenreList = "genre-", kLikeList = "like-", kInGame = "jar:";
// Columns of a song table, counted from 0. kContentId is the highest, so a row that reaches it has
// all the others too.
constexpr size_t kNotes = 10, kSound = 11, kArtist = 26, kCover = 31, kGenre = 32, kSquareCover = 39,
                 kContentId = 40;
// LinkSongs both writes and removes these keys; ParamOf finds them like any column of the table.
constexpr const char *kPlaylistKey = "reco_playlist_global_v1", *kSongsKey = "reco_song_ids";

std::string Get(const Shelf::Query& query, std::string_view key) {
  const auto found = query.find(key);
  return found == query.end() ? "" : found->second;
}
// An empty part is found in every text, so a search for artists without a keyword lets all names
// through.
bool Has(std::string_view text, std::string_view part) {
  return ToLower(text).find(ToLower(part)) != std::string::npos;
}
bool HasGenre(const std::vector<std::string>& genres, std::string_view genre) {
  return std::ranges::any_of(
      genres, [genre](const std::string& own) { return engine::EqualsIgnoreCase(own, genre); });
}
// The first entry of that key counts. A missing one reads as "", just like an empty cell.
std::string ParamOf(const Music::QRD::SongData& song, std::string_view key) {
  const auto found = std::ranges::find(song.song_params, key, &SongParam::key);
  return found == song.song_params.end() ? "" : found->value;
}
std::string Joined(const std::vector<const Music::QRD::SongData*>& songs) {
  std::string ids;
  for (const auto* song : songs) ids += (ids.empty() ? "" : ";") + song->id;
  return ids;
}

bool IsMeant(const Music::QRD::SongData& song, const std::string& keyword, const std::string& type) {
  using Type = Music::QRD::QRDSearchType;
  // Add gives each song exactly one artist, so there is a front.
  const auto& artist = song.artists.front();
  if (keyword.empty()) return true;
  // Names match by a part of them, in any case, but an artist's id and a genre have to match
  // whole.
  if (type.empty()) return Has(song.name, keyword) || Has(artist.name, keyword);
  if (type == Type::NAME) return Has(song.name, keyword);
  if (type == Type::ARTIST_NAME) return Has(artist.name, keyword);
  if (type == Type::ARTIST_ID) return artist.id == keyword;
  return HasGenre(song.genres, keyword);  // tags, moods and instruments are genres here
}

// Each condition names a genre that isn't wanted.
bool IsAllowed(const Music::QRD::SongData& song, const std::string& where) {
  // "music_genres!=Rock,music_genres!=Pop" turns away songs that have either genre; conditions of
  // another form are passed over.
  constexpr std::string_view kNot = "music_genres!=";
  return std::ranges::none_of(Split(where, ','), [&](const std::string& condition) {
    return condition.starts_with(kNot) && HasGenre(song.genres, condition.substr(kNot.size()));
  });
}

// The page that a token asks for: it is the place of its first entry.
template <class T, class Page>
void TakePage(const std::vector<T>& all, const Shelf::Query& query, Page& page) {
  const auto numberOf = [&query](std::string_view key, int64_t fallback) {
    // What isn't a number becomes the fallback, and a negative number becomes 0, before the change
    // to an unsigned type could make it huge.
    return size_t(std::max<int64_t>(engine::ParseInt(Get(query, key)).value_or(fallback), 0));
  };
  // Of 120 entries, token 50 with limit 50 gives entries 50 to 99 and the next token "100"; that
  // one gives the last 20 and no further token. A token past the end gives an empty page.
  const size_t from = std::min(numberOf("page_token", 0), all.size());
  const size_t to = std::min(from + numberOf("limit", 50), all.size());
  page.data.assign(all.begin() + ptrdiff_t(from), all.begin() + ptrdiff_t(to));
  // Counts all that was found, not just this page.
  page.total = int(all.size());
  if (to < all.size()) page.paging.next = page.paging.cursors.after = std::to_string(to);
}

// Every slot that the game knows holds the song's sound, its notes or its cover.
std::vector<Music::QRD::Content> ContentsOf(const std::string& id, const std::string& sound,
                                            const std::string& notes, const std::string& cover) {
  using Q = SongSlots;
  // Tells the files apart by their address in memory, not by their text, which may be the same for
  // two of them. So the slots below have to hold references to these very parameters; copies would
  // all be called "First cover".
  const auto nameOf = [&](const std::string& file) {
    return &file == &sound ? "First sound" : &file == &notes ? "First notes" : "First cover";
  };
  const std::pair<const char*, const std::string&> slots[] = {
      {Q::BGM_SlotID, sound},          {Q::LEVELDATA_SlotID, notes},      {Q::PREVIEW_BGM_SlotID, sound},
      {Q::BGM_SlotID_Test, sound},     {Q::LEVELDATA_SlotID_Test, notes}, {Q::PREVIEW_BGM_SlotID_Test, sound},
      {Q::BGM_SlotID_KVB, sound},      {Q::LEVELDATA_SlotID_KVB, notes},  {Q::PREVIEW_BGM_SlotID_KVB, sound},
      {Q::SONG_IMG_SlotID_KVB, cover}, {Q::ARTIST_IMG_SlotID_KVB, cover}, {Q::SONG_CARD_BG_SlotID_ZQ, cover}};
  std::vector<Music::QRD::Content> contents;
  for (const auto& [slot, file] : slots) {
    // The number is the place in the list, from "0-" to "11-", which keeps the ids of a song's
    // files apart. A file without a dot has its whole name as its type.
    contents.push_back({.id = std::to_string(contents.size()) + "-" + id,
                        .name = nameOf(file),
                        .content_url = file,
                        .file_type = file.substr(file.rfind('.') + 1),
                        .slot_id = slot});
  }
  return contents;
}

}  // namespace

Shelf::Query Shelf::ReadQuery(std::string_view path) {
  Query query;
  const size_t mark = path.find('?');
  if (mark == path.npos) return query;
  // Split first and unescaped after, so that an escaped "&" or "=" stays within its value. A pair
  // without "=" is dropped, and of two with the same key the later one counts.
  for (const std::string& pair : Split(path.substr(mark + 1), '&')) {
    const size_t end = pair.find('=');
    if (end != pair.npos)
      query[engine::UnescapeUrl(pair.substr(0, end))] = engine::UnescapeUrl(pair.substr(end + 1));
  }
  return query;
}

// ---- Songs

void Shelf::Add(std::string_view table, const std::string& address) {
  const std::vector<std::string> lines = Split(table, '\n');
  const std::vector<std::string> names = Split(lines[0], '\t');
  // The heading of the first table serves the whole list, so later tables need the same order of
  // columns. The names of the parameters come from each table's own heading.
  if (list_.empty()) list_ = lines[0] + "\n";
  for (size_t i = 1; i < lines.size(); ++i) {
    std::vector<std::string> cells = Split(lines[i], '\t');
    // Skips rows that are too short, such as the blank one after the last line break, and songs
    // without an id.
    if (cells.size() <= kContentId || cells[kContentId].empty()) continue;
    // Gives "a.ogg" for both "jar:a.ogg" and "a.ogg". It looks into `cells` at the time of the
    // call, so it sees later changes to them.
    const auto file = [&cells](size_t column) {
      const std::string& cell = cells[column];
      return cell.starts_with(kInGame) ? cell.substr(kInGame.size()) : cell;
    };
    Song song;
    song.id = cells[kContentId];
    song.name = song.song_name.name = cells[1];
    song.version = "Original";
    song.length = "Full";
    song.artists = {{.id = cells[kArtist], .name = cells[2]}};
    song.genres = Split(cells[kGenre], ';');
    // Has to come before the address is put in front of the cells, as the contents take the bare
    // names of the files.
    song.contents = ContentsOf(song.id, file(kSound), file(kNotes), file(kCover));
    if (!address.empty()) {
      for (const size_t column : {kNotes, kSound, kCover, kSquareCover})
        cells[column] = address + file(column);
    }
    // The row goes into the list here, with full addresses, before the lines below empty some of
    // its cells for the parameters.
    for (size_t k = 0; k < cells.size(); ++k) list_ += cells[k] + (k + 1 < cells.size() ? "\t" : "\n");
    if (!address.empty()) {
      cells[0] = "0";
      cells[kNotes] = cells[kSound] = "";  // they come out of their slots
    }
    for (size_t k = 0; k < cells.size(); ++k) {
      // Columns without a name still get a key of their own: column 5 becomes "unused5".
      const bool isNamed = k < names.size() && !names[k].empty();
      song.song_params.push_back({isNamed ? names[k] : "unused" + std::to_string(k), cells[k]});
    }
    songs_.push_back(std::move(song));
  }
  // Goes over all songs, since a new one may belong among those like an older one.
  LinkSongs();
}

void Shelf::AddSecondFiles() {
  if (songs_.size() < 2) return;
  Song& song = songs_.front();
  // Each file is copied, so the second song keeps its own under the old id and name. The copies
  // keep their slot_id, and the first song then has two files in each of the two slots.
  for (Music::QRD::Content file : songs_[1].contents) {
    const bool isSound = file.slot_id == SongSlots::BGM_SlotID_Test;
    if (!isSound && file.slot_id != SongSlots::LEVELDATA_SlotID_Test) continue;
    file.id = "second-" + file.id;
    file.name = isSound ? "Second sound" : "Second notes";
    song.contents.push_back(std::move(file));
  }
}

void Shelf::LinkSongs() {
  for (Song& song : songs_) {
    // Add runs this once for each table. Without the removal ParamOf would go on finding the links
    // of the first run.
    std::erase_if(song.song_params,
                  [](const SongParam& param) { return param.key == kPlaylistKey || param.key == kSongsKey; });
    const std::string ids = Joined(Like(song));
    song.song_params.push_back({kPlaylistKey, std::string(kLikeList) + song.id});
    song.song_params.push_back({kSongsKey, ids});
  }
}

// The others of its genre, then those of its artist.
std::vector<const Music::QRD::SongData*> Shelf::Like(const Song& song) const {
  // The pointers lead into songs_, so they hold until another Add makes it grow.
  std::vector<const Song*> like;
  const auto add = [&](const auto& fits) {
    // One pass over the songs for each rule. Those that fit come in the order of songs_, and a
    // song that fits both rules keeps its place from the first.
    for (const Song& other : songs_) {
      if (&other != &song && fits(other) && std::ranges::find(like, &other) == like.end())
        like.push_back(&other);
    }
  };
  // Only the song's first genre counts, but it may stand anywhere among those of the other song.
  add([&](const Song& other) { return HasGenre(other.genres, song.genres.front()); });
  add([&](const Song& other) { return other.artists.front().id == song.artists.front().id; });
  return like;
}

std::vector<const Music::QRD::SongData*> Shelf::Playlist(std::string_view id) const {
  std::vector<const Song*> songs;
  // "like-x" leads to the songs like x, without x itself. If x is unknown or withdrawn, the list
  // is empty.
  if (id.starts_with(kLikeList)) {
    const Song* const song = Find(id.substr(kLikeList.size()));
    return song ? Like(*song) : songs;
  }
  for (const Song& song : songs_) {
    // No id means all songs; an id of an unknown form matches none.
    if (id.empty() || (id.starts_with(kGenreList) && HasGenre(song.genres, id.substr(kGenreList.size()))))
      songs.push_back(&song);
  }
  return songs;
}

const Music::QRD::SongData* Shelf::Find(std::string_view id) const {
  const auto found = std::ranges::find(songs_, id, &Song::id);
  return found == songs_.end() || withdrawn_.contains(id) ? nullptr : &*found;
}

Music::QRD::SearchSongResponse Shelf::Search(const Query& query) const {
  const std::string ids = Get(query, "id_list"), key = Get(query, "song_params_key"),
                    by = Get(query, "sort_by");
  const std::vector<std::string> wanted = Split(ids, ',');
  std::vector<Song> found;
  // The order of the playlist, by popularity or by likeness, is the order of the answer unless
  // sort_by asks for another.
  for (const Song* song : Playlist(Get(query, "playlist"))) {
    // All conditions have to hold, and one left out of the query holds for every song.
    if (withdrawn_.contains(song->id) || !IsMeant(*song, Get(query, "keyword"), Get(query, "type")) ||
        !IsAllowed(*song, Get(query, "where")) ||
        (!ids.empty() && std::ranges::find(wanted, song->id) == wanted.end()) ||
        (!key.empty() && ParamOf(*song, key) != Get(query, "song_params_value")))
      continue;
    // A copy, because its contents may be trimmed below while the shelf's own song must stay
    // whole.
    found.push_back(*song);
  }
  constexpr std::string_view kParams = "song_params.";
  if (!by.empty()) {
    // Stable, so songs that compare equal keep their earlier order. Parameters are compared as
    // text: "10" comes before "9".
    std::ranges::stable_sort(found, {}, [&by, kParams](const Song& song) {
      return by.starts_with(kParams) ? ParamOf(song, by.substr(kParams.size())) : ToLower(song.name);
    });
  }
  // The songs stand with the most popular first, so rising popularity is the reverse. When both
  // conditions hold the list is still turned just once.
  if (Get(query, "sort_type") == "DESC" || Get(query, "order_by") == "song_popularity:ASC")
    std::ranges::reverse(found);
  if (const std::string contents = Get(query, "include_contents"); !contents.empty()) {
    const std::vector<std::string> kept = Split(contents, ',');
    for (Song& song : found) {
      std::erase_if(song.contents,
                    [&kept](const auto& file) { return std::ranges::find(kept, file.id) == kept.end(); });
    }
  }
  Music::QRD::SearchSongResponse page;
  TakePage(found, query, page);
  return page;
}

Music::QRD::ArtistResponse Shelf::SearchArtists(const Query& query) const {
  const std::string genre = Get(query, "type") == "genres" ? Get(query, "keyvalue") : "";
  std::vector<Music::QRD::Artist> found;
  for (const Song& song : songs_) {
    const Music::QRD::Artist& artist = song.artists.front();
    // Looks among those already taken, not among all songs passed: an artist whose first song
    // lacks the genre still gets in with a later one that has it.
    const bool isKnown = std::ranges::find(found, artist.id, &Music::QRD::Artist::id) != found.end();
    if (!isKnown && Has(artist.name, Get(query, "keyword")) &&
        (genre.empty() || HasGenre(song.genres, genre)))
      found.push_back(artist);
  }
  Music::QRD::ArtistResponse page;
  TakePage(found, query, page);
  return page;
}

std::vector<std::string> Shelf::Recommend(const std::vector<std::string>& played) const {
  std::vector<std::string> ids;
  // Likeness is judged by the last song played alone; the earlier ones are merely left out of the
  // result. If the last one is unknown or withdrawn, nothing is recommended.
  const Song* const last = played.empty() ? nullptr : Find(played.back());
  if (!last) return ids;
  for (const Song* song : Like(*last)) {
    if (!withdrawn_.contains(song->id) && std::ranges::find(played, song->id) == played.end())
      ids.push_back(song->id);
  }
  return ids;
}

std::string Shelf::SongListName() const {
  // Twelve hex digits are the first six bytes of the digest. A name taken before another Add
  // brings in songs no longer fits the list, so take it once the tables are in.
  return "songs-" + engine::ToHex(engine::Sha256(list_)).substr(0, 12) + ".txt";
}
