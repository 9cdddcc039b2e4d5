#pragma once

#include <string>
#include <utility>
#include <vector>

#include "playerdata/player_song_model.h"
#include "playerdata/profile_neighbours.h"

// The songs that a gift may hold, the cheapest and easiest first. Each is closed until somebody gives it.
std::vector<SongRow> SongsToWin();

// A gift of songs, with diamonds for each that can't be won because the player has them all.
struct SongGift {
  static constexpr int kInsteadOfSong = 10;
  std::vector<SongRow> songs;
  int diamonds = 0;

  static SongGift Next(size_t count);
  static SongGift Drawn();  // one of the next few, by chance
  // It is the player's for good, with a note how. Who gives it saves it together with the note that it was
  // given.
  void Give(UNLOCK_METHOD method, std::string_view unlockType = {}) const;
};

// What a reward or a bundle is made of.
namespace Orvane::Cantrels {

// The kinds of items, as records and the configuration name them.
struct ItemType {
  static constexpr const char* DIAMOND = "Diamond";
  static constexpr const char* COIN = "Coin";
  static constexpr const char* LIFE = "Life";
  static constexpr const char* LIFE_UNLIMIT = "Life_Unlimit";
  static constexpr const char* GACHA_KEY = "Gacha_Key";
  static constexpr const char* EXP = "Exp";
  static constexpr const char* EXP_MULTI = "Exp_Multi";
  static constexpr const char* UNLOCK_SONG = "Unlock_Song";
  static constexpr const char* UNLOCK_SONGPACK = "Unlock_SongPack";
};

struct ItemBaseData {
  std::string ItemType;
  int Value = 0;            // an amount, or the number of a song pack
  bool Consumable = false;  // comes with a first grant only

  explicit ItemBaseData(std::string kind = {}) : ItemType(std::move(kind)) {}
  virtual ~ItemBaseData() = default;
};

struct ItemSongData : ItemBaseData {
  using ItemBaseData::ItemBaseData;
  std::vector<std::string> SongList;  // numbers or content ids
};

struct ItemSongPackData : ItemSongData {
  using ItemSongData::ItemSongData;
};

struct ItemExpData : ItemSongData {
  using ItemSongData::ItemSongData;
  bool NeedForce = false;   // saved at once
  bool IsX2 = false;        // counts twice
  std::vector<int> result;  // the levels gained with it
};

}  // namespace Orvane::Cantrels
