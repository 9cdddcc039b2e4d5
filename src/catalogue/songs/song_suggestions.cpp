#include "catalogue/songs/song_suggestions.h"

#include <unordered_set>

#include "playerdata/player_data_service.h"

namespace {

using SuggestedSong = SuggestionWish::Song;

constexpr int kOpenToEverybody = -3;  // a levelUnlock

class SuggestionList {
 public:
  SuggestionList(const ConfigSongData& table, const SuggestionWish& wish) : table_(table), wish_(wish) {}

  std::vector<SuggestedSong> Make() && {
    if (wish_.isAlbum) AddNew();
    AddOpened();
    if (!wish_.isAlbum) AddNew();
    if (wish_.most < SIZE_MAX) FillUp();
    if (wish_.today) PutToday();
    if (!wish_.promoted.empty()) PutPromoted();
    if (songs_.size() > wish_.most) songs_.resize(wish_.most);
    return std::move(songs_);
  }

 private:
  bool IsFull() const { return songs_.size() >= wish_.most; }
  bool Take(const SuggestedSong& song) { return taken_.insert(song->GetCorrectSongId()).second; }
  bool IsKnown(const ConfigSongDataItem& song) const { return bool(player_.GetPlayerSongData(song.id, song.qrdID)); }

  SuggestedSong Gift(const SuggestedSong& song) const {
    if (!wish_.areFree) return song;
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
        if (!IsKnown(*song) && Take(song)) songs_.push_back(Gift(song));
      }
    }
  }
  void AddOpened() {
    for (const auto& [key, record] : player_.PlayerSongs()) {
      if (IsFull()) return;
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
      const SuggestedSong& song = all[(begin + i) % all.size()];
      if (Take(song)) songs_.push_back(song);
    }
  }

  void PutToday() {
    const auto isToday = [&](const SuggestedSong& song) {
      return song->id == wish_.today->first || (!wish_.today->second.empty() && song->qrdID == wish_.today->second);
    };
    const auto here = std::ranges::find_if(songs_, isToday);
    const auto there = std::ranges::find_if(wish_.shown, isToday);
    const SuggestedSong today = here != songs_.end() ? *here : there != wish_.shown.end() ? *there : nullptr;
    if (!today || here == songs_.begin() || IsKnown(*today)) return;
    if (here != songs_.end()) songs_.erase(here);
    songs_.insert(songs_.begin() + 1, today);
  }

  void PutPromoted() {
    std::vector<SuggestedSong> promoted;
    for (const int id : wish_.promoted) {
      const SuggestedSong song = table_.GetSongDataItemById(id);
      if (!song || IsKnown(*song)) continue;
      std::erase_if(songs_, [id](const SuggestedSong& other) { return other->id == id; });
      promoted.push_back(Gift(song));
    }
    const size_t place = std::min(size_t(std::max(wish_.promotedAt, 0)), songs_.size());
    songs_.insert(songs_.begin() + ptrdiff_t(place), promoted.begin(), promoted.end());
  }

  const ConfigSongData& table_;
  const SuggestionWish& wish_;
  const PlayerDataModel& player_ = PlayerDataService::Instance()->GetPlayerData();
  std::vector<SuggestedSong> songs_;
  std::unordered_set<std::string_view> taken_;
};

}  // namespace

std::vector<SuggestedSong> SuggestSongs(const ConfigSongData& table, const SuggestionWish& wish) {
  std::vector<SuggestedSong> songs = SuggestionList(table, wish).Make();
  const auto isForSome = [](const SuggestedSong& song) { return song->levelUnlock != kOpenToEverybody; };
  const auto first = std::ranges::find_if(songs, isForSome);
  if (first != songs.end()) std::rotate(songs.begin(), first, first + 1);
  return songs;
}

size_t FirstSuggestion(const std::vector<SuggestedSong>& songs) {
  return songs.empty() || songs[0]->levelUnlock != kOpenToEverybody ? 0 : songs.size() - 1;
}
