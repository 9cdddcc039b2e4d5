/*
 * Ties the table's column names to the fields of ConfigPlaylistIconItem that take their values.
 */
#include "playlists/model/config_playlist_icon.h"

DESCRIBE(ConfigPlaylistIconItem) {
  field("iconUrl", &ConfigPlaylistIconItem::iconUrl);
  field("widecardUrl", &ConfigPlaylistIconItem::widecardUrl);
  field("isFavorite", &ConfigPlaylistIconItem::isFavorite);
  field("isPremium", &ConfigPlaylistIconItem::isPremium);
}
