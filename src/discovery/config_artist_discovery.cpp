#include "discovery/config_artist_discovery.h"

DESCRIBE(ConfigArtistDiscoveryItem) {
  field("id", &ConfigArtistDiscoveryItem::id);
  field("name", &ConfigArtistDiscoveryItem::name);
  field("position", &ConfigArtistDiscoveryItem::position);
  field("square_cover", &ConfigArtistDiscoveryItem::square_cover);
  field("qrdId", &ConfigArtistDiscoveryItem::qrdId);
  field("region", &ConfigArtistDiscoveryItem::region);
}
