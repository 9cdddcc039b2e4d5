#pragma once

#include "discovery/tab/discovery_bases.h"
#include "discovery/tab/discovery_state.h"

// All albums, artists or genres.
class GridListDiscovery : public BaseListDiscovery {
 public:
  Ref<RecyclingList> gridList;

  void InitGrid(BackupGridDiscovery grid);
  BackupGridDiscovery GetBackupGridList() const;

 private:
  template <class Item, class Data>
  void ShowCards(const std::vector<Data>& all, const char* kind, BaseDiscoveryScrollview::Model LayoutDiscovery::*model);

  BackupGridDiscovery grid_;
};
