/*
 * Keeps one song at a lower price for a day and draws the one for the next day in advance. Begin
 * looks at the time that was kept: within the same day today's song is read back by its number,
 * after it the song that was drawn in advance moves up and a new one is drawn. Purchases and a
 * finished sync of the player's data go through the same list, ListSongPremium, and end the
 * discount or draw again. The numbers in the preferences carry the state from one run to the next.
 */
#include "cards/discount_songs_service.h"

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/who_plays.h"
#include "session/song_lock.h"

namespace {

using Discounts = DiscountSongsService;

// A number that was never kept reads as kNone.
int KeptSong(const char* key) {
  return preferences().GetInt(key, Discounts::kNone);
}
void KeepSong(const char* key, int id) {
  preferences().SetInt(key, id);
}

}  // namespace

// ---- Prices

int DiscountSongsService::SafeSong(int price) {
  // The part taken off is rounded down: at 30 percent, 99 loses 29 and costs 70. The product is
  // made in 64 bits so that a high price can't overflow it.
  return price - int(int64_t(price) * ConfigManager::Instance()->configs->percentDiscount / 100);
}

DiscountSongsService::Song DiscountSongsService::SongDiscount() const {
  Song today = songDiscount;
  // After a start on the same day only the number is known, and the song is looked up in the main
  // list each time.
  if (const auto& songs = ConfigSongDataItem::cacheSongMainList(); !today && idSongDiscount != kNone && songs)
    today = songs->GetSongDataItemById(idSongDiscount);
  return today && !IsOpenEveryDay(*today) ? today : nullptr;
}

// ---- The day

void DiscountSongsService::Begin() {
  // May be called again and again: until a grown-up plays and the main list is there it does
  // nothing, and hasBegun_ stays false.
  if (hasBegun_ || !whoPlays().IsGrownUp() || !ConfigSongDataItem::cacheSongMainList()) return;
  hasBegun_ = true;
  MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this,
                        &DiscountSongsService::OnLoggedinStatusChanged);
  InitSongsForDiscount();
}

void DiscountSongsService::InitSongsForDiscount() {
  Preferences& kept = preferences();
  const std::string last = kept.GetText(KEY_LOCAL_SAVE_TIME_DISCOUNT);
  const int64_t ticks = Time().LocalNow().ticks;
  const std::string now = std::to_string(ticks);
  // The very first run only notes the time; there is no discount until that day is over.
  if (last.empty()) return kept.SetText(KEY_LOCAL_SAVE_TIME_DISCOUNT, now);
  if (IsDayOver(ParseInt(last).value_or(ticks), ticks, kTicksPerDay)) {
    kept.SetText(KEY_LOCAL_SAVE_TIME_DISCOUNT, now);
    InitSongsPremium();
  } else {
    idSongDiscount = KeptSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY);
  }
}

// The order matters: the second step draws from the list that the first one fills.
void DiscountSongsService::InitSongsPremium() {
  ResetListSongForDiscount();
  ResetDisCountSongs();
}

void DiscountSongsService::ResetListSongForDiscount() {
  ListSongPremium.clear();
  const auto& songs = ConfigSongDataItem::cacheSongMainList();
  const auto premium =
      songs ? songs->GetSongListFilter(SongListTabType::PREMIUM, ConfigSongData::kEveryCategory)
            : ConfigSongData::Songs();
  if (premium.empty()) {
    LogError("Song premium NULL. wtf. check config pls");
    return OffService();
  }
  // One that costs coins has no diamonds to take off.
  std::copy_if(premium.begin(), premium.end(), std::back_inserter(ListSongPremium),
               [](const Song& song) { return song->priceRuby > 0 && !IsOpenEveryDay(*song); });
}

void DiscountSongsService::ResetDisCountSongs() {
  songDiscount = nullptr;
  if (ListSongPremium.empty()) {
    LogInfo("could not find songs for random discount");  // the player has them all
    return OffService();
  }
  const int next = KeptSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY);
  const auto found = std::find_if(ListSongPremium.begin(), ListSongPremium.end(),
                                  [next](const Song& song) { return song->id == next; });
  // The song promised the day before wins if it is still for sale, otherwise one is drawn. The
  // list can't be empty here, which the draw relies on.
  songDiscount = next != kNone && found != ListSongPremium.end()
                     ? *found
                     : ListSongPremium[size_t(Dice().Range(0, int(ListSongPremium.size())))];
  KeepSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY, songDiscount->id);
  SaveAndRandomCacheSongID();
}

// Today's song isn't left out of the draw, so it may come up again for the next day.
DiscountSongsService::Song DiscountSongsService::SaveAndRandomCacheSongID() {
  if (ListSongPremium.empty()) {
    OffService();
    return nullptr;
  }
  const Song next = ListSongPremium[size_t(Dice().Range(0, int(ListSongPremium.size())))];
  KeepSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY, next->id);
  return next;
}

// Today's number is cleared in the preferences too, while the one for the next day stays.
void DiscountSongsService::OffService() {
  ListSongPremium.clear();
  EndToday();
}

void DiscountSongsService::EndToday() {
  songDiscount = nullptr;
  idSongDiscount = kNone;
  KeepSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY, kNone);
}

// ---- What changes it

void DiscountSongsService::CheckSongBuyWithSongDiscount(int idBuy) {
  if (ListSongPremium.empty()) ResetListSongForDiscount();  // only a new day has filled it
  if (ListSongPremium.empty()) return OffService();
  if (IdSongDiscount() == idBuy) EndToday();
  const auto bought = std::find_if(ListSongPremium.begin(), ListSongPremium.end(),
                                   [idBuy](const Song& song) { return song->id == idBuy; });
  if (bought != ListSongPremium.end()) ListSongPremium.erase(bought);
  if (ListSongPremium.empty()) return OffService();
  if (KeptSong(KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY) == idBuy) SaveAndRandomCacheSongID();
}

// Synced data can bring songs the player already has, so the list is made anew. A discount that
// still stands is kept.
void DiscountSongsService::OnLoggedinStatusChanged(Message&) {
  if (!whoPlays().IsGrownUp()) return;  // it draws from other songs
  if (ListSongPremium.empty() && IdSongDiscount() == kNone) return OffService();
  ResetListSongForDiscount();
  if (ListSongPremium.empty()) return OffService();  // they have them all
  if (IdSongDiscount() == kNone || SongDiscount()) return;
  // Reached only if there is a number for today but its song is no longer on offer. The next day's
  // song is drawn again from the new list.
  EndToday();
  SaveAndRandomCacheSongID();
}
