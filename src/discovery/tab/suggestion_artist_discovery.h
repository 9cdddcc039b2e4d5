#pragma once

#include "discovery/tab/discovery_bases.h"

struct ConfigArtistDiscoveryItem;

// A strip of artists to go on with: those that a search found, or all others below an artist's songs.
class SuggestionArtistDiscovery : public Component {
 public:
  using Artists = std::vector<std::shared_ptr<ConfigArtistDiscoveryItem>>;

  Ref<RecyclingList> list;
  std::function<void()> onChosen;  // a tap, before it leads away

  // Those that the player has come from stand at the end.
  void InitArtist(const std::string& artistId, Ref<LayoutDiscovery> layout);
  void InitListArtistForSearch(const Artists& artists, Ref<LayoutDiscovery> layout);
  Vec2 GetArtistOffset() const;
  void MoveTo(int idx, float offset) { list->MoveTo(idx, offset); }
  const std::string& GetArtistId() const { return id; }
  const Artists& artists() const { return datas; }

 private:
  void InitData();
  SceneObject* OnGetItemByIndex(int index);

  Artists datas;
  Ref<LayoutDiscovery> _layout;
  std::string id;  // of the artist whose page shows it
};
