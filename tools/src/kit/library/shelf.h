#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "content/records.h"

// The songs of the library, and what is found among them.
class Shelf {
 public:
  using Query = std::map<std::string, std::string, std::less<>>;  // what stands behind the "?" of an address
  static Query ReadQuery(std::string_view path);

  // Those of the game, which has their files itself, and those that only the library has. Both are song
  // tables; `address` is that of the media.
  void AddShipped(std::string_view table) { Add(table, ""); }
  void AddNew(std::string_view table, const std::string& address) { Add(table, address); }
  // The first song gets the sound and the notes of the next as a second choice.
  void AddSecondFiles();
  void Withdraw(const std::string& id) { withdrawn_.insert(id); }

  Music::QRD::SearchSongResponse Search(const Query& query) const;
  Music::QRD::ArtistResponse SearchArtists(const Query& query) const;
  const Music::QRD::SongData* Find(std::string_view id) const;  // or none
  // What goes with the last of these, without them.
  std::vector<std::string> Recommend(const std::vector<std::string>& played) const;

  // All songs as one table, and a name that changes with it.
  std::string SongList() const { return list_; }
  std::string SongListName() const;

 private:
  using Song = Music::QRD::SongData;
  void Add(std::string_view table, const std::string& address);
  void LinkSongs();
  std::vector<const Song*> Like(const Song& song) const;
  std::vector<const Song*> Playlist(std::string_view id) const;

  std::vector<Song> songs_;  // the most popular first
  std::set<std::string, std::less<>> withdrawn_;
  std::string list_;
};
