/*
 * A page of cards that its owner opens with InitGrid. What GetBackupGridList returns can be kept
 * and given to InitGrid later, which brings back the same cards and place.
 */
#pragma once

#include "discovery/tab/discovery_bases.h"
#include "session/discovery_state.h"

namespace Orvane::Playlist {
struct Playlist;
}

// All albums, artists, genres or playlists.
class GridListDiscovery : public BaseListDiscovery {
 public:
  Ref<RecyclingList> gridList;

  void InitGrid(BackupGridDiscovery grid);
  BackupGridDiscovery GetBackupGridList() const;

  void OnEnabled() override;

 private:
  void OnClosePlaylist(Message&);
  void OnPartyStatusChange(Message& message);
  template <class Item, class Data>
  void ShowCards(const std::vector<Data>& all, const char* kind,
                 BaseDiscoveryScrollview::Model LayoutDiscovery::*model);

  // Cards are filled from these two members after InitGrid has returned.
  BackupGridDiscovery grid_;
  std::vector<std::shared_ptr<Orvane::Playlist::Playlist>> playlists_;
};
