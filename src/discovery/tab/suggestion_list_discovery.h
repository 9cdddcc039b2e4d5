#pragma once

#include "discovery/tab/discovery_bases.h"
#include "session/discovery_state.h"

class SuggestionArtistDiscovery;

// An artist's page: the songs, and below the last one the other artists.
class SuggestionListDiscovery : public BaseListDiscovery {
 public:
  Ref<RecyclingList> list;

  void InitList(const StateListSuggestion& page, int played, LayoutDiscovery& layout);
  StateListSuggestion GetState() const;

 private:
  SceneObject* MakeRow(int index);

  StateListSuggestion page_;
  Ref<LayoutDiscovery> _layout;
  Ref<SuggestionArtistDiscovery> strip_;  // once it was in view
};
