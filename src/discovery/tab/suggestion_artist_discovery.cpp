/*
 * Fills a strip of artist cards that the list builds on demand. Both Init methods replace datas,
 * _layout and id before InitData shows the list, because its callback reads them for each card it
 * makes.
 */
#include "discovery/tab/suggestion_artist_discovery.h"

#include "config/config_manager.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/tab/collection_items.h"
#include "discovery/tab/layout_discovery.h"

DESCRIBE(SuggestionArtistDiscovery) {
  field("list", &SuggestionArtistDiscovery::list).Required();
}

void SuggestionArtistDiscovery::InitArtist(const std::string& artistId, Ref<LayoutDiscovery> layout) {
  datas.clear();
  _layout = layout;
  id = artistId;
  std::unordered_set<std::string_view> seen;
  for (const StateListSuggestion& page : layout->Stack()) seen.insert(page.artistId);
  if (const auto& table = ConfigManager::Instance()->configArtistDiscovery) {
    for (const auto& artist : table->GetSortedArtist()) {
      if (artist->id != artistId) datas.push_back(artist);
    }
  }
  // The partition is stable, so both groups keep the table's sorted order: with A, B, C, D and B
  // on the stack, the strip shows A, C, D, B.
  std::stable_partition(datas.begin(), datas.end(),
                        [&](const auto& artist) { return !seen.count(artist->id); });
  InitData();
}

void SuggestionArtistDiscovery::InitListArtistForSearch(const Artists& artists, Ref<LayoutDiscovery> layout) {
  datas = artists;
  _layout = layout;
  // Found artists belong to no artist's page, so GetArtistId gives an empty text for them.
  id.clear();
  InitData();
}

void SuggestionArtistDiscovery::InitData() {
  list->Show(int(datas.size()), [this](int index) { return OnGetItemByIndex(index); });
}

SceneObject* SuggestionArtistDiscovery::OnGetItemByIndex(int index) {
  SceneObject& view = list->Take("ArtistItem");
  ArtistDiscoveryItem& card = *view.Get<ArtistDiscoveryItem>();
  card.SetData(datas[size_t(index)], _layout, _layout ? _layout->artistModel : nullptr);
  card.SetTempPos(index + 1);
  card.SetArtistFromSuggestion();
  card.onChosen = onChosen;
  return &view;
}

// Packs the list's place into one value: x is the index as a float, y the distance. MoveTo takes
// the two back in that order.
Vec2 SuggestionArtistDiscovery::GetArtistOffset() const {
  const auto [artist, distance] = list->Place();
  return {float(artist), distance};
}
