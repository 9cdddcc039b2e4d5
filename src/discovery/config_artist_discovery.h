/*
 * Holds the artists of the discovery screens in a table with an index by id, and beside it a
 * second list in order of position, built on demand.
 */
#pragma once

#include <string>

#include "config/tables/data_table.h"

struct ConfigArtistDiscoveryItem {
  std::string id, name;
  int position = 0;
  std::string square_cover;  // the picture's address
  std::string qrdId;         // of the content service, or ""
  std::string region;
};

class ConfigArtistDiscovery : public GConfigDataTable<ConfigArtistDiscoveryItem> {
 public:
  ConfigArtistDiscovery() : GConfigDataTable("ConfigArtistDiscovery") {}
  void OnDataLoaded() override { RebuildIndexField<std::string>("id"); }
  const std::vector<Row>& GetSortedArtist();  // by position

 private:
  // Empty until GetSortedArtist() is first called.
  std::vector<Row> sortedArtist;
};
