#pragma once

#include <string>

#include "config/tables/data_table.h"

struct ConfigPlaylistIconItem {
  std::string iconUrl, widecardUrl;
  int isFavorite = 0, isPremium = 0;  // 1: kept for the favourites, for gifts

  bool IsFavorite() const { return isFavorite == 1; }
  bool IsPremium() const { return isPremium == 1; }
};

// The pictures that a playlist can wear; its icon is a place in this table.
class ConfigPlaylistIcon : public GConfigDataTable<ConfigPlaylistIconItem> {
 public:
  ConfigPlaylistIcon() : GConfigDataTable("ConfigPlaylistIcon") {}

 protected:
  bool SkipsComments() const override { return false; }
};
