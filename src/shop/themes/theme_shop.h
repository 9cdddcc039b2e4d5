#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "engine/ui/recycling_list.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "presentation/cosmetics/cosmetic_controller.h"
#include "shop/themes/theme_shop_item.h"

// Themes to choose from before the first tap. One that is locked can be looked at; the start tile then
// unlocks it for a video, and after that starts the song in it.
class ThemeShop : public Component {
  DESCRIBED;

 public:
  // ---- All themes

  static const std::vector<std::string>& themesToUnlock();
  static bool HasTheme(std::string_view themeId);  // knows it; whether it can be had is another question
  static bool CanBeHad(std::string_view themeId);
  static bool IsNotLoadMoodChangeDefault(std::string_view themeId);
  static std::string& themeSelected();  // that the field wears

  // The song's own one is open as long as that song is played, a free one for good.
  static bool IsThemeUnlocked(const std::string& themeId);
  static void SaveThemeLocally(const std::string& themeId);
  static void UnlockAllThemesLocally();

  // As the strip offers them: the one that is worn, the other countries for a song of one of them, those that
  // are open, the rest.
  static std::vector<std::string> InOrder(std::vector<std::string> themeIds);

  // ---- The strip

  Ref<TileStart> startTile;  // takes the place of each theme's own where the settings say so
  Event<> OnThemeLoaded;

  void StartLoadTheme(const std::string& themeId);
  void OnTapUnlockTheme(std::function<void()> completed);
  void Hide();
  void BackToStart();
  const std::vector<std::shared_ptr<ThemeShopItemData>>& Items() const { return themeShopItemsAll; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void ShowSample();

 private:
  using Item = std::shared_ptr<ThemeShopItemData>;
  Item Find(const std::string& themeId) const;
  void MakeItems();
  SceneObject* InitItem(int index);
  void RefreshSongDataItem();
  void Load(const Item& item, bool mayFallBack);
  void OnLoaded(const Item& item, ThemeLoader& loader);
  void ShowTileForUnlock(const Item& item);
  void UnlockTheme(const std::string& themeId);
  void UnlockThemeLocally(const std::string& themeId);
  void ShowVideoRewardSuccess(Message& message);
  void HandleAdEvent(const orv::AdsEvent& event);
  void TellOfTheme(const Item& item, bool isUnlocked, bool isSuccess) const;

  Ref<GamePlaySceneController> scene;
  Ref<CosmeticController> cosmetics;
  Ref<RecyclingList> list;
  Ref<CanvasGroup> group;
  Ref<SceneObject> adsBadge;  // on a start tile that unlocks
  Ref<ParticleSystem> burst;  // as it goes
  std::vector<Item> themeShopItemsAll;
  std::string themeUnlockCurrently;  // the video is for that one
  std::function<void()> OnUnlockComplete;
  bool waitingUnlockTheme = false, waitingLoadingTheme = false;
};
