/*
 * Ties table columns to the fields of artist and genre rows, and sorts loaded rows by ID into two
 * maps.
 */
#include "catalogue/songs/artists_and_genres.h"

DESCRIBE(ConfigArtistAndGenreItem) {
  field("ID", &ConfigArtistAndGenreItem::ID);
  field("ArtistName", &ConfigArtistAndGenreItem::ArtistName);
  field("CoverURL", &ConfigArtistAndGenreItem::CoverURL);
  field("Priority", &ConfigArtistAndGenreItem::Priority).IfEmpty("0");
  field("Position", &ConfigArtistAndGenreItem::Position).IfEmpty("0");
}

DESCRIBE(GenreDataModel) {
  field("genre", &GenreDataModel::genre);
  field("name", &GenreDataModel::name);
  field("path", &GenreDataModel::path);
  field("pos", &GenreDataModel::pos);
}

void ConfigArtistAndGenreData::SplitArtistAndGenre() {
  ListArtistItem.clear();
  ListGenreItem.clear();
  // An ID of 20000 still goes to the genres, 20001 to the artists. The maps share their rows with
  // `records`.
  for (const Row& row : records) (row->IsArtist() ? ListArtistItem : ListGenreItem).try_emplace(row->ID, row);
}
