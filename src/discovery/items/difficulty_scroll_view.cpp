/*
 * Shows a tile for each of the six difficulties and leads from a tile to its songs. A tile's index
 * is also the value of its DifficultyState. A click goes from the item through its callback to the
 * view, which gathers the matching songs and passes them to showSongList. The English titles do
 * double duty, as keys for the translation and as the tags songs are compared with, so changing
 * one changes which songs are found.
 */
#include "discovery/items/difficulty_scroll_view.h"

#include "catalogue/songs/config_song_data.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"

DESCRIBE(Orvane::DifficultyItem) {
  using Item = Orvane::DifficultyItem;
  field("difficultyText", &Item::difficultyText).Required();
  field("state", &Item::state).Required();
  method("OnItemClicked", &Item::OnItemClicked);
}
DESCRIBE(Orvane::DifficultyScrollView) {
  base<BaseDiscoveryScrollview>();
  method("ShowSample", &Orvane::DifficultyScrollView::ShowSample);
}

namespace Orvane {

constexpr int kDifficulties = 6, kTilesInLine = 3;
constexpr float kBetweenTiles = 10;

static std::string NameOfDifficulty(DifficultyState state) {
  const std::string_view title = DifficultyScrollView::GetTitleFromState(state);
  return Localization::Get(title, title, false, false);
}

void DifficultyItem::UpdateState(DifficultyState difficulty, std::string_view title) {
  // The visual state is also the item's memory: OnItemClicked() reads the difficulty back from it.
  state->SetState(int(difficulty), true);
  difficultyText->SetText(title);
}

void DifficultyItem::OnItemClicked() {
  LogInfo("Difficulty " + std::to_string(state->state()));
  if (onItemClicked) onItemClicked(DifficultyState(state->state()));
}

std::string_view DifficultyScrollView::GetTitleFromState(DifficultyState state) {
  constexpr std::string_view kTitles[] = {"Easy", "Normal", "Hard", "Expert", "Master", "Hell"};
  const size_t place = size_t(state);
  // A value outside the six gives an empty title; a negative one becomes a huge number by the cast
  // and fails the same test.
  return place < std::size(kTitles) ? kTitles[place] : "";
}

float DifficultyScrollView::GetItemWidth() const {
  // A view 630 wide gives 630 / 3 - 10 = 200 for each tile.
  return RectOf(object()).Width() / kTilesInLine - kBetweenTiles;
}

void DifficultyScrollView::InitData(Model model, Ref<LayoutDiscovery> layout) {
  BaseDiscoveryScrollview::InitData(std::move(model), layout);
  Refresh();
  loopList->View().vertical = true;  // the list fills downwards, but nothing moves it
  loopList->Show(kDifficulties, [this](int index) { return OnGetItemByIndex(index); });
}

void DifficultyScrollView::ShowTitle() {
  if (title) title->SetText(Localization::Get("Song difficulty"));
  // The tiles carry translated names too, so they are refreshed together with the title.
  loopList->RefreshShown();
}

void DifficultyScrollView::Refresh() {
  BaseDiscoveryScrollview::Refresh();
  // Hidden after the base has refreshed, so that the base cannot leave it showing.
  if (seeAllBtn) seeAllBtn->SetActive(false);
}

SceneObject* DifficultyScrollView::OnGetItemByIndex(int index) {
  if (index < 0) return nullptr;
  SceneObject& tile = loopList->Take(ItemName);
  DifficultyItem& item = *tile.Get<DifficultyItem>();
  const auto difficulty = DifficultyState(index);
  item.UpdateWidth(GetItemWidth());
  item.UpdateState(difficulty, NameOfDifficulty(difficulty));
  // Set each time a tile is taken, so its click leads to this view.
  item.onItemClicked = [this](DifficultyState chosen) { OnItemClicked(chosen); };
  return &tile;
}

DifficultyScrollView::Songs DifficultyScrollView::SongsOf(DifficultyState state) {
  Songs songs;
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) return songs;
  for (const auto& song : table->records) {
    // Upper and lower case do not matter: "easy" matches "Easy".
    if (EqualsIgnoreCase(song->typeSong, GetTitleFromState(state))) songs.push_back(song);
  }
  return songs;
}

void DifficultyScrollView::OnItemClicked(DifficultyState state) {
  // With nobody to open the list, the songs are not even gathered.
  if (showSongList) showSongList(NameOfDifficulty(state), SongsOf(state));
}

}  // namespace Orvane
