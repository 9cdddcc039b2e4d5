#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "catalogue/songs/data_item_song_list.h"
#include "config/tables/data_table.h"

class ConfigSongDataItem;

enum class TypesPack : int32_t { NONE, CASH, DIAMOND, FREE, VIP };

struct GROUP_PACK {
  static constexpr const char* NORMAL = "NORMAL";
  static constexpr const char* POPULAR = "POPULAR ";  // with that blank, in the table too
};

// An album: songs of the main table with a price, pictures and countries of their own.
class ConfigSongPackItem : public DataItemSongList {
 public:
  ConfigSongPackItem() : DataItemSongList(ItemSongType::SONGPACK) {}
  using Song = std::shared_ptr<ConfigSongDataItem>;
  static constexpr int kSongsSetByHand = 10000;  // this album has the songs that somebody gave it
  static constexpr int kAmazonSongs = 100001;

  int id = 0, position = 0;
  std::string albumName, description, backgroundUrl;
  std::string priceIAP;  // the store's name for it
  int priceDiamond = 15;
  std::string eventName;
  std::string str_songID;  // keys: "12;abc"
  std::string str_typeP;
  bool state = false;
  float trialTime = 0;
  bool isSale = false;
  std::string group_pack;
  float countDownTime = 0;  // days that a popular album stays the current one
  int priceET = 0;
  std::string coverimage, trialimage, backgroundUrlspecial;
  std::string country;  // "GL" for all, else a code or several: "VN;TH"
  std::string str_promoteSongIds;
  std::string qrdPlaylistId;  // as in the table; see QrdPlaylistId
  std::string party_id;
  std::optional<std::vector<Song>> ChildSongItems;  // none until they are asked for

  // Its name, and whose it is, as the player's language has them.
  std::string Title() const;
  std::string By() const;
  const std::vector<std::string>& SongIDs() const;
  const std::vector<std::string>& PromoteSongIds() const;
  const std::vector<std::string>& ListCountrySupport() const;
  TypesPack TypeP() const;
  // A name that is none is logged once and means NONE.
  static TypesPack GetTypePFromString(const std::string& name);
  // Its playlist at the content service, or "".
  std::string QrdPlaylistId() const;
  bool IsMatchID(std::string_view id) const;
  bool checkPackIsPopular() const { return priceIAP.find("popular") != std::string::npos; }

  // Keys that name no song of the main table are forgotten on the way. While there is no such table, nothing
  // changes.
  void ValidateSongIDs();
  void RefreshSongDataItems();  // its songs become copies that know their album
  Song GetSongChildByIndex(int index);
  int FindSongIndex(std::string_view key) const;  // -1 for none

 private:
  std::vector<Song> KnownSongs();

  mutable std::optional<std::vector<std::string>> songIDs_, promoteSongIds_, listCountrySupport_;
  mutable TypesPack typeP_ = TypesPack::NONE;
};

class ConfigSongPack : public GConfigDataTable<ConfigSongPackItem> {
 public:
  using Packs = std::vector<Row>;
  ConfigSongPack() : GConfigDataTable("ConfigSongPack") {}

  Packs& GetAllPacks() { return records; }
  const Packs& GetSortedPack();
  void SortCountry();   // the player's and everybody's first; once
  void SortPosition();  // those with a playlist first

  // The first such album, or none.
  Row GetPackById(int id) const;
  Row GetPackById(std::string_view id) const;
  Row GetPackContanSongId(std::string_view key) const;
  Row GetPackContainsPromoteSongId(std::string_view key) const;
  Row GetPackByPrice(std::string_view productId) const;

  Packs GetAllPacksByGroup(std::string_view group) const;
  // Of a group whose albums take turns: the current one, then those that follow.
  Packs GetPacksByGroupActive(std::string_view group);
  bool SongPackBought(std::string_view id) const;
  void CheckUnlockSong() const;  // who holds an album holds the songs that have joined it since
  void RefreshAllPacks();

 private:
  template <class Is>
  Row First(Is is) const;
  std::optional<Packs> sortedPacks_;
  Packs sortedFrom_;
  bool isByPosition_ = false;
  mutable Packs indexed_;  // the albums that the next one was made from
  mutable std::unordered_map<std::string, Row> packBySong_;
};
