#pragma once

#include <cstdint>

enum class ItemSongType : int32_t {
  SONG = 0,
  CROSS = 2,
  TAPJOY = 3,
  CHARTLBL = 4,
  LEADERBOARD = 5,
  BTN_ONLINE = 6,
  GIFT = 7,
  SONGPACK = 8,
  SONGPACKITEM = 9,
  SONG_TRIAL = 10,
  TAPJOYLIMITED = 11,
  LOCAL_SONG_PACK = 12,
  LOCAL_SONG = 13,
  DISCOVERY_MORE = 14,
  TOURNAMENT = 15,
  EmptyOffsetHeader = 16,
  CrossPromo = 17,
  NewSongDiscoveryBanner = 18,
  SongPackRewardBanner = 19,
  NativeAdsSongCard = 20,
  SOTDBanner = 21,
  SongChallengePromoteBanner = 22,
  SeasonalBanner = 23,
  DailyQuest = 24,
  SongOfTheDay = 25,
};

// One row of a song list. With a kind alone it stands for a banner or a header.
struct DataItemSongList {
  explicit DataItemSongList(ItemSongType type) : typeData(type) {}
  virtual ~DataItemSongList() = default;
  ItemSongType GetTypeData() const { return typeData; }

  ItemSongType typeData;

 protected:
  DataItemSongList(const DataItemSongList&) = default;
  DataItemSongList& operator=(const DataItemSongList&) = default;
};
