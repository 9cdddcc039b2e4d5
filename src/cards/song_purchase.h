#pragma once

#include <memory>
#include <string>

#include "catalogue/songs/config_song_data_item.h"

// What a song costs now.
struct SongPrice {
  int amount = 0;
  int full = 0;  // without a discount; 0: it isn't for sale
  bool isCoins = false;
  bool isToday = false;  // the song that costs less today
  friend bool operator==(const SongPrice&, const SongPrice&) = default;
};
SongPrice PriceOf(const ConfigSongDataItem& song);

// After a sale all prices rest for a moment: another thing may have come under the finger, and a second tap
// wasn't meant for it.
bool ArePricesAtRest();
void LetPricesRest();

enum class PurchaseResult {
  Bought,
  Short,         // of diamonds or coins: the shop has opened
  Held,          // the player has it already
  PriceChanged,  // since it was shown
  NotForSale,
  AtRest,  // a moment after another sale
};
// The one way to buy a song, for every screen that sells one. `shown` is the price that the player saw.
PurchaseResult BuySong(const std::shared_ptr<ConfigSongDataItem>& song, const SongPrice& shown,
                       const std::string& source);
