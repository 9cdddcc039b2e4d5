/*
 * Decides which songs and albums are open to the player. IsOpenEveryDay joins the lasting reasons:
 * a local song, a bought one, a free recommendation, the song's kind, or a win; checkSongUnlock
 * adds today's song. The kind is read from levelUnlock, and the albums are judged by asking the
 * same rule for each of their songs. A start step hands the rule to the profile and the catalogue.
 */
#include "session/song_lock.h"

#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/song_of_the_day.h"

namespace {

using namespace unlock_code;

bool IsBought(const ConfigSongPackItem& album) {
  return Profile().songpack_buy.Has(std::to_string(album.id));
}

bool IsPackOpen(const ConfigSongDataItem& song) {
  if (!song.IsSongPack()) return false;
  const auto& packs = ConfigManager::Instance()->configSongPack;
  // Without a list of packs the song stays closed, but a list that does not know the song opens it
  // and logs an error.
  if (!packs) return false;
  const std::shared_ptr<ConfigSongPackItem> pack = packs->GetPackContanSongId(song.GetCorrectSongId());
  if (!pack) {
    LogError("Unexpect dataPack is null, " + song.IdToString());
    return true;
  }
  const TypesPack price = pack->TypeP();
  // Only these three types ask for a record of purchase, even FREE and NONE; a pack of another
  // type is open to everybody.
  if (price != TypesPack::DIAMOND && price != TypesPack::FREE && price != TypesPack::NONE) return true;
  return IsBought(*pack);
}

// A video pays for a play, and not for the song.
bool IsWon(const ConfigSongDataItem& song) {
  const auto record = PlayerDataService::Instance()->GetSongData(&song);
  return record && record->unlockMethod != UNLOCK_METHOD::NORMAL &&
         record->unlockMethod != UNLOCK_METHOD::REWARD_AD;
}

bool IsToday(const ConfigSongDataItem& song) {
  return SongOfTheDay::Instance()->IsSongOfTheDay(song.qrdID, song.id);
}

bool IsKindOpen(const ConfigSongDataItem& song);

// An offer shows copies of songs: each is as open as its own row.
bool IsOfferedOpen(const ConfigSongDataItem& copy) {
  const SongRow own = AskedByProfile().findSong(copy.GetCorrectSongId());
  // The own row's code is tested before IsKindOpen is asked: a row that is itself kPackReward
  // would otherwise lead back here without end.
  return own && (own->levelUnlock == kPackReward || IsKindOpen(*own));
}

bool IsKindOpen(const ConfigSongDataItem& song) {
  const int code = song.levelUnlock;
  switch (code) {
    case kVideo:
    case kOpen: return true;
    case kPackReward: return IsOfferedOpen(song);
    case kShard:
    case kEventDrop: return false;
    case kPack: return IsPackOpen(song);
    default: break;
  }
  // A code without a case above is the level needed: 5 opens at level 5. Below that level the
  // remote option may still open the song, and so it may for an unknown negative code, which is
  // logged.
  if (code >= 0 && Profile().Level() >= code) return true;
  if (code < 0) LogError("Undefine LevelUnlock " + std::to_string(code));
  return ConfigManager::Instance()->SongSuggestionOption().isRemoveLevel();
}

// Whether at least one song of the album is open, or closed, as asked. Keys without a row count as
// neither.
bool HasSong(const ConfigSongPackItem& album, bool isOpen) {
  return std::ranges::any_of(album.SongIDs(), [isOpen](const std::string& key) {
    const SongRow song = AskedByProfile().findSong(key);
    return song && IsOpenEveryDay(*song) == isOpen;
  });
}

bool IsToBeWon(const ConfigSongDataItem& song) {
  return song.levelUnlock < 0 && !IsOpenEveryDay(song) && !IsToday(song);
}

[[maybe_unused]] const bool tellsWhatIsOpen = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByProfile().isToBeWon = IsToBeWon;
  AskedByCatalogue().isSongOpen = checkSongUnlock;
});

}  // namespace

bool checkSongUnlock(const ConfigSongDataItem& song) {
  return IsToday(song) || IsOpenEveryDay(song);
}

bool IsOpenEveryDay(const ConfigSongDataItem& song) {
  return song.GetTypeData() == ItemSongType::LOCAL_SONG || Profile().song_buy.Has(song.GetCorrectSongId()) ||
         (song.IsSongRecommend && song.IsSetFreeUnlock) || IsKindOpen(song) || IsWon(song);
}

bool IsHeld(const ConfigSongPackItem& album) {
  // Both questions are needed: an album in which no song is found has no closed one either, and
  // would pass as held.
  return IsBought(album) || (HasSong(album, true) && !HasSong(album, false));
}

bool IsForSale(const ConfigSongPackItem& album) {
  return album.TypeP() == TypesPack::DIAMOND && whoPlays().IsGrownUp() && !IsBought(album) &&
         HasSong(album, false);
}

void KeepPlayedSongsOpen() {
  // This stands before GiveOnce, so that a child's start does not use up the one time.
  if (!whoPlays().IsGrownUp()) return;  // the songs are others
  const auto keep = [] {
    for (const auto& [key, record] : Profile().PlayerSongs()) {
      // A score below 0 is no play, and such a record opens nothing.
      const SongRow song = record->score >= 0 ? AskedByProfile().findSong(key) : nullptr;
      if (song && !IsOpenEveryDay(*song)) Profile().OwnSongs({key});
    }
  };
  PlayerDataService::Instance()->GiveOnce("songs played while they were open", keep);
}
