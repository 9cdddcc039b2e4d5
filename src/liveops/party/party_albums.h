#pragma once

#include <map>
#include <string>

#include "catalogue/songs/config_song_pack.h"
#include "liveops/party/party.h"

namespace LiveOp::PartySystem {

// The albums of parties, among the game's own as long as theirs is on. A playlist keeps the id that it got
// first.
class PartyAlbums {
 public:
  static constexpr int kFirstId = 200000;

  void Add(Component& host, const PartyPtr& party);  // once the game's albums are there
  void Remove(Component& host, const PartyPtr& party);

 private:
  Routine AddLater(PartyPtr party);
  void AddOne(const Party& party, const AlbumFeature& album);
  void Load();
  void Forget(const std::string& partyId);

  std::map<std::string, ConfigSongPackItem> known_;  // by playlist
  int nextId_ = 0;                                   // 0: not loaded yet
  std::map<std::string, RoutineHandle> waiting_;     // by party
};

}  // namespace LiveOp::PartySystem
