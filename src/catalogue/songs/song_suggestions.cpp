/*
 * Builds the list of songs to offer next, in passes over one growing vector. The first passes
 * append songs until the wish's limit is reached; the later ones move or insert today's song, the
 * promoted ones and the one to play first. A set of song ids, shared by the appending passes,
 * keeps a song from being added twice. The later passes ignore the limit, so the list is cut at
 * the end.
 */
#include "catalogue/songs/song_suggestions.h"

#include <unordered_set>

#include "catalogue/catalogue_questions.h"
#include "playerdata/player_data_service.h"

namespace {

using SuggestedSong = SuggestionWish::Song;

constexpr int kOpenToEverybody = -3;  // a levelUnlock

class SuggestionList {
 public:
  SuggestionList(const ConfigSongData& table, const SuggestionWish& wish) : table_(table), wish_(wish) {}

  // The order matters: each placing pass shifts what stood there before, and PutNext comes last so
  // that its song ends up first. Callable only on a temporary, because it moves the result out.
  std::vector<SuggestedSong> Make() && {
    if (wish_.isAlbum) AddNew();
    AddOpened();
    if (!wish_.isAlbum) AddNew();
    // Without a limit this would append the whole rest of the table.
    if (wish_.most < SIZE_MAX) FillUp();
    if (wish_.today) PutToday();
    if (!wish_.promoted.empty()) PutPromoted();
    PutNext();
    // Cuts from the end, so what was placed near the front stays.
    if (songs_.size() > wish_.most) songs_.resize(wish_.most);
    return std::move(songs_);
  }

 private:
  bool IsFull() const { return songs_.size() >= wish_.most; }
  // Marks the song as well as testing it, so it has to be the last condition wherever it is used.
  bool Take(const SuggestedSong& song) { return taken_.insert(song->GetCorrectSongId()).second; }
  bool WasJustPlayed(const ConfigSongDataItem& song) const {
    return wish_.played && wish_.played->Equals(song);
  }
  // An opened song that was never played has a record too and so counts as known. AddNew thereby
  // leaves it to AddOpened.
  bool IsKnown(const ConfigSongDataItem& song) const {
    return WasJustPlayed(song) || player_.GetPlayerSongData(song.id, song.qrdID);
  }

  SuggestedSong Gift(const SuggestedSong& song) const {
    if (!wish_.areFree) return song;
    // A clone, because the row belongs to the table and its price must stay as it is for
    // everything else. The type is stored twice, as text and as a value, and both must agree.
    const SuggestedSong gift = song->Clone();
    gift->levelUnlock = 0;
    gift->types_Str = "LEVEL";
    gift->SetTypes_S(SongTypes::LEVEL);
    return gift;
  }

  // What the player never played: of the songs that are recommended, then of the list that they came from.
  void AddNew() {
    using Songs = std::span<const SuggestedSong>;
    for (const Songs songs : {Songs(wish_.recommended), wish_.shown}) {
      for (const SuggestedSong& song : songs) {
        if (IsFull()) return;
        // A known song is turned away before Take marks it, so FillUp can still add it later.
        if (!IsKnown(*song) && Take(song)) songs_.push_back(Gift(song));
      }
    }
  }
  void AddOpened() {
    for (const auto& [key, record] : player_.PlayerSongs()) {
      if (IsFull()) return;
      // A score of 0 or more means played; a negative one marks a song that is open but not yet
      // played.
      if (record->score >= 0) continue;
      const SuggestedSong song = table_.GetSongDataItemById(record->id, record->qrdId);
      if (song && Take(song)) songs_.push_back(song);
    }
  }
  // Known songs, from the one just played on, so that who knows them all goes through the programme.
  void FillUp() {
    const std::vector<SuggestedSong>& all = table_.records;
    const size_t begin = wish_.played ? size_t(table_.GetIndexSong(wish_.played->id)) : 0;
    for (size_t i = 0; i < all.size() && !IsFull(); ++i) {
      // Wraps around: with 5 songs and a begin of 3 the order is 3, 4, 0, 1, 2.
      const SuggestedSong& song = all[(begin + i) % all.size()];
      if (Take(song)) songs_.push_back(song);
    }
  }

  bool IsToday(const SuggestedSong& song) const {
    const auto& today = wish_.today;
    // The content id counts only if there is one, or else an empty one would match each song that
    // has none.
    return today && (song->id == today->first || (!today->second.empty() && song->qrdID == today->second));
  }
  void PutToday() {
    const auto isToday = [this](const SuggestedSong& song) { return IsToday(song); };
    const auto here = std::ranges::find_if(songs_, isToday);
    const auto there = std::ranges::find_if(wish_.shown, isToday);
    const SuggestedSong today = here != songs_.end() ? *here : there != wish_.shown.end() ? *there : nullptr;
    // In an empty list the search gives end(), which is also begin(), so this return also guards
    // the insertion at begin() + 1 below.
    if (!today || here == songs_.begin() || IsKnown(*today)) return;
    if (here != songs_.end()) songs_.erase(here);
    // [A, B, C, T] becomes [A, T, B, C]. `today` is a copy of the pointer, so erasing the entry
    // doesn't lose the song.
    songs_.insert(songs_.begin() + 1, today);
  }

  void PutPromoted() {
    std::vector<SuggestedSong> promoted;
    for (const int id : wish_.promoted) {
      const SuggestedSong song = table_.GetSongDataItemById(id);
      if (!song || IsKnown(*song) || std::ranges::count(promoted, id, &ConfigSongDataItem::id)) continue;
      // Takes out the place that the song already had, so that it appears once, among the
      // promoted.
      std::erase_if(songs_, [id](const SuggestedSong& other) { return other->id == id; });
      promoted.push_back(Gift(song));
    }
    // Kept within the list: -1 becomes 0, and 7 in a list of 5 becomes 5, the end.
    const size_t place = std::min(size_t(std::max(wish_.promotedAt, 0)), songs_.size());
    songs_.insert(songs_.begin() + ptrdiff_t(place), promoted.begin(), promoted.end());
  }

  // One that the player can play now goes first: a new one, today's only where there is no other. Who has
  // played all that is open goes through the programme.
  void PutNext() {
    const auto isOpen = [](const SuggestedSong& song) {
      return song->levelUnlock != kOpenToEverybody && AskedByCatalogue().isSongOpen(*song);
    };
    // Asks for songs played, not for records as IsKnown does, so an opened but unplayed song is
    // new here.
    const auto isNew = [&](const SuggestedSong& song) {
      return !WasJustPlayed(*song) && !player_.SongPlayed(song->GetCorrectSongId()) && isOpen(song);
    };
    const auto isNewAndNotToday = [&](const SuggestedSong& song) { return !IsToday(song) && isNew(song); };
    const std::vector<SuggestedSong>& all = table_.records;
    const size_t begin = wish_.played ? size_t(table_.GetIndexSong(wish_.played->id)) : 0;
    // From the narrow choice to the wide: this list, the whole table, today's song if it is here,
    // and last any open song, played or not.
    SuggestedSong next = Found(songs_, isNewAndNotToday);
    if (!next) next = Found(all, isNewAndNotToday);
    if (!next) next = Found(songs_, isNew);
    for (size_t i = 0; i < all.size() && !next; ++i) {
      if (isOpen(all[(begin + i) % all.size()])) next = all[(begin + i) % all.size()];
    }
    if (!next) return;
    // Compared by id, not by pointer: a gift in the list is a clone of the table's row that `next`
    // may be.
    const auto place =
        std::ranges::find(songs_, next->GetCorrectSongId(), &ConfigSongDataItem::GetCorrectSongId);
    if (place == songs_.end()) {
      songs_.insert(songs_.begin(), next);
    } else {
      // Moves this one song and keeps the others in order: [A, B, N, C] becomes [N, A, B, C].
      std::rotate(songs_.begin(), place, place + 1);
    }
    if (wish_.today) PutToday();  // it is the second again
  }
  template <class Is>
  static SuggestedSong Found(const std::vector<SuggestedSong>& songs, Is is) {
    const auto found = std::ranges::find_if(songs, is);
    return found == songs.end() ? nullptr : *found;
  }

  const ConfigSongData& table_;
  const SuggestionWish& wish_;
  const PlayerDataModel& player_ = Profile();
  std::vector<SuggestedSong> songs_;
  // Holds views of the ids, not copies, so the songs behind them have to live as long as this
  // object.
  std::unordered_set<std::string_view> taken_;
};

}  // namespace

std::vector<SuggestedSong> SuggestSongs(const ConfigSongData& table, const SuggestionWish& wish) {
  return SuggestionList(table, wish).Make();
}

// PutNext brings an open song of another kind to the front if it finds one, so a first song with
// this levelUnlock means that it found none. Of 10 songs the answer is then 9. An empty list gives
// 0, which is no valid index, so test for that first.
size_t FirstSuggestion(const std::vector<SuggestedSong>& songs) {
  return songs.empty() || songs[0]->levelUnlock != kOpenToEverybody ? 0 : songs.size() - 1;
}
