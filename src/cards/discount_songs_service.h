#pragma once

#include <memory>

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"

// One song a day costs less: today's is chosen from those that are sold for diamonds, and with it the next.
class DiscountSongsService : public MonoSingleton<DiscountSongsService> {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;
  static constexpr const char* KEY_LOCAL_SAVE_TIME_DISCOUNT = "KEY_LOCAL_SAVE_TIME_DISCOUNT";
  static constexpr const char* KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_TO_DAY = "id352719009277";
  static constexpr const char* KEY_LOCAL_SAVE_SONG_ID_DISCOUNT_FOR_NEXT_DAY = "id99983784849";
  static constexpr int kNone = -1;

  int IdSongDiscount() const { return songDiscount ? songDiscount->id : idSongDiscount; }
  // Today's song, or none once the player has it; after a start on the same day it is found by its number.
  Song SongDiscount() const;
  static int SafeSong(int price);  // less the discount

  void Begin();                 // when home shows: once a run, as soon as the songs for grown-ups are known
  void InitSongsForDiscount();  // a new day has a new song
  void InitSongsPremium();      // the same, whatever the day
  void CheckSongBuyWithSongDiscount(int idBuy);  // after a purchase
  void OnLoggedinStatusChanged(Message& news);

  std::vector<Song> ListSongPremium;  // still for sale

 private:
  void ResetListSongForDiscount();
  void ResetDisCountSongs();
  Song SaveAndRandomCacheSongID();
  void OffService();
  void EndToday();

  bool hasBegun_ = false;
  int idSongDiscount = kNone;
  Song songDiscount;
};
