/*
 * Ties the columns of the artist table to their fields, and sorts the artists by position when
 * they are first asked for.
 */
#include "discovery/config_artist_discovery.h"

DESCRIBE(ConfigArtistDiscoveryItem) {
  field("id", &ConfigArtistDiscoveryItem::id);
  field("name", &ConfigArtistDiscoveryItem::name);
  field("position", &ConfigArtistDiscoveryItem::position);
  field("square_cover", &ConfigArtistDiscoveryItem::square_cover);
  field("qrdId", &ConfigArtistDiscoveryItem::qrdId);
  field("region", &ConfigArtistDiscoveryItem::region);
}

const std::vector<ConfigArtistDiscovery::Row>& ConfigArtistDiscovery::GetSortedArtist() {
  if (sortedArtist.empty()) {
    sortedArtist = records;
    // A copy is sorted, so records keeps its order. Artists with equal positions stay in table
    // order.
    std::stable_sort(sortedArtist.begin(), sortedArtist.end(),
                     [](const Row& a, const Row& b) { return a->position < b->position; });
  }
  return sortedArtist;
}
