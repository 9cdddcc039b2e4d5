/*
 * Indexes songs by genre and picks up to four for a player's taste. GetSongsFromGenres files each
 * song of the wanted decade through AddToDic, then goes round the genres and takes one new song
 * from each, until four are found or a whole round adds nothing. AddToDic fills both maps of the
 * index together, so the list of a genre and the entry of a song speak of the same rows. A choice
 * can also travel as text: SongsIdToString writes the ids, and FromIds looks them up again in the
 * tutorial table.
 */
#include "onboarding/choice/genre_tutorial_list.h"

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "onboarding/lesson/first_lesson.h"

namespace {

constexpr size_t kOffered = 4;

std::vector<std::string> PiecesOf(const std::string& text) {
  std::vector<std::string> pieces = Split(text, ';');
  // Empty pieces go, so the closing ";" of "12;7;" leaves just 12 and 7, and an empty text gives
  // no pieces.
  std::erase(pieces, "");
  return pieces;
}

bool HasSong(const std::vector<GenreTutorialList::Song>& songs, const GenreTutorialList::Song& song) {
  // Compares pointers, not ids: a copy of the same row would count as another song.
  return std::ranges::find(songs, song) != songs.end();
}

// The first that isn't offered yet; false when there is none.
bool OfferOneOf(const GenreSongList& list, std::vector<GenreTutorialList::Song>& offered) {
  const auto isNew = [&](const auto& song) { return !HasSong(offered, song); };
  // Songs are offered in the order in which AddToDic met them.
  const auto next = std::ranges::find_if(list.songs, isNew);
  if (next == list.songs.end()) return false;
  offered.push_back(*next);
  return true;
}

}  // namespace

std::vector<std::string> SongGenres::GetSplitedGenres() const {
  return PiecesOf(genres);
}

std::string GenreSongList::SongsIdToString() const {
  std::string ids;
  // Ids are closed by ";", not parted by it. An empty list gives "", which FromIds answers with
  // the first songs of the table.
  for (const auto& song : songs) ids += std::to_string(song->id) + ";";
  return ids;
}

GenreSongList GenreSongList::FromIds(const std::string& songsIdStr) {
  GenreSongList list;
  const auto table = FirstLesson::Songs();
  if (songsIdStr.empty()) {
    // A table of fewer than four rows is taken whole.
    list.songs.assign(table.begin(), table.begin() + ptrdiff_t(std::min(table.size(), kOffered)));
    return list;
  }
  // The order of the ids is kept, and an id that the table doesn't have is passed over.
  for (const std::string& id : PiecesOf(songsIdStr)) {
    const auto isMeant = [number = ParseInt(id)](const auto& song) { return number == song->id; };
    if (const auto song = std::ranges::find_if(table, isMeant); song != table.end())
      list.songs.push_back(*song);
  }
  return list;
}

void GenreTutorialList::AddToDic(const Song& song) {
  std::vector<std::string> genres = PiecesOf(song->genre);
  // A song of "Rock;Pop" is filed under "Rock", under "Pop" and, below, under "Pop;Rock".
  for (const std::string& genre : genres) genreSongLists[genre].songs.push_back(song);
  if (genres.size() > 1) {
    // Sorted, so that "Rock;Pop" and "Pop;Rock" end under one key.
    std::ranges::sort(genres);
    std::string all;
    for (const std::string& genre : genres) all += (all.empty() ? "" : ";") + genre;
    genreSongLists[all].songs.push_back(song);
  }
  SongGenres& known = songsGenreDict[song->id];
  // A second row with the same id adds its genres to the entry, while the first row stays its
  // song. This has to come before the song is set, because an empty song is what tells that no ";"
  // is needed.
  known.genres += (known.song ? ";" : "") + song->genre;
  if (!known.song) known.song = song;
}

int GenreTutorialList::CountMatchedGenre(const std::vector<std::string>& choseGenres) const {
  return int(std::ranges::count_if(choseGenres,
                                   [this](const std::string& genre) { return genreSongLists.Has(genre); }));
}

GenreTutorialList::Song GenreTutorialList::GetMostGenresMatchedSong(
    const std::vector<std::string>& choseGenres, const std::vector<Song>& excepts) const {
  Song best;
  ptrdiff_t most = 0;
  for (const auto& [id, entry] : songsGenreDict) {
    if (HasSong(excepts, entry.song)) continue;
    const ptrdiff_t matches = std::ranges::count_if(entry.GetSplitedGenres(), [&](const std::string& genre) {
      return std::ranges::find(choseGenres, genre) != choseGenres.end();
    });
    // Only a greater count wins, so among equals the first one met stays. As the count starts at
    // 0, a song without a chosen genre is never taken, and the result may be null.
    if (matches > most) most = matches, best = entry.song;
  }
  return best;
}

GenreSongList GetSongsFromGenres(const std::vector<std::shared_ptr<ConfigSongDataItem>>& table,
                                 const std::vector<std::string>& choseGenres, int age) {
  GenreTutorialList index;
  for (const auto& song : table) {
    // The decade is searched as text within the song's own, so 1990 is also found in "1980;1990".
    if (age == 0 || song->decade.find(std::to_string(age)) != std::string::npos) index.AddToDic(song);
  }
  const int matched = index.CountMatchedGenre(choseGenres);
  std::vector<std::string> genres = choseGenres;
  // When no chosen genre has a song, all single genres of the index stand in. Joined keys are left
  // out, since their songs are filed under the single ones too.
  if (matched == 0) {
    genres.clear();
    for (const auto& [genre, songs] : index.genreSongLists) {
      if (genre.find(';') == genre.npos) genres.push_back(genre);
    }
  }
  GenreSongList offered;
  bool isFirstPass = true, hasMore = true;
  // Each round starts with hasMore false and only a new song sets it again, so the loop ends once
  // the lists are used up, even with fewer than four songs.
  while (std::exchange(hasMore, false)) {
    for (const std::string& genre : genres) {
      if (offered.songs.size() >= kOffered) return offered;
      const GenreSongList* const list = index.genreSongLists.Find(genre);
      if (!list || !OfferOneOf(*list, offered.songs)) continue;
      hasMore = true;
      // Three matched genres give three songs in the first round and leave one place. It goes to
      // the song that shares the most genres with the choice; if there is none, the next round
      // fills it in turn.
      if (matched != 3 || !isFirstPass || offered.songs.size() != 3) continue;
      if (const auto best = index.GetMostGenresMatchedSong(choseGenres, offered.songs))
        offered.songs.push_back(best);
    }
    isFirstPass = false;
  }
  return offered;
}

std::string GetGenreById(std::string_view id) {
  constexpr std::pair<std::string_view, const char*> kGenres[] = {
      {"9", "EDM / Dance"}, {"10", "Hiphop / Rap"}, {"16", "Pop"}, {"19", "Rock"}};
  for (const auto& [known, genre] : kGenres) {
    if (known == id) return genre;
  }
  return "";
}
