#pragma once

#include "discovery/tab/discovery_bases.h"

namespace Orvane {

enum class DifficultyState : int32_t { EASY, NORMAL, HARD, EXPERT, MASTER, HELL };

// One of the tiles by which a player chooses how hard the songs shall be.
class DifficultyItem : public Component {
 public:
  Ref<Label> difficultyText;
  Ref<VisualState> state;
  std::function<void(DifficultyState)> onItemClicked;

  void UpdateState(DifficultyState difficulty, std::string_view title);
  void UpdateWidth(float width) { RectOf(object()).SetWidth(width); }
  void OnItemClicked();
};

// The row of those tiles. A tile leads to all songs with that tag.
class DifficultyScrollView : public BaseDiscoveryScrollview {
 public:
  using Songs = std::vector<std::shared_ptr<ConfigSongDataItem>>;

  // Who opens lists of songs; until there is one, a tile opens nothing.
  std::function<void(std::string_view title, Songs songs)> showSongList;

  static std::string_view GetTitleFromState(DifficultyState state);
  static Songs SongsOf(DifficultyState state);
  float GetItemWidth() const;
  void OnItemClicked(DifficultyState state);
  void ShowSample() { InitData(std::make_shared<DiscoveryCateModel>(), nullptr); }

  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;

 private:
  void ShowTitle() override;
  SceneObject* OnGetItemByIndex(int index);
};

}  // namespace Orvane
