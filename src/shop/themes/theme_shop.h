#pragma once

#include "engine/draw/particles.h"
#include "engine/ui/recycling_list.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scene/theme_strip.h"
#include "presentation/cosmetics/cosmetic_controller.h"
#include "session/theme_list.h"
#include "shop/themes/theme_shop_item.h"

// Themes to choose from before the first tap. One that is locked can be looked at; the start tile then
// unlocks it for a video, and after that starts the song in it.
class ThemeShop : public ThemeStrip, public ThemeList {
  DESCRIBED;

 public:
  // ---- The strip

  Event<> OnThemeLoaded;

  void StartLoadTheme(const std::string& themeId);
  void OnTapUnlockTheme();
  void Hide() override;
  bool MayStart() override;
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
  float Height() const;
  void OnSyncLineChanged(Message&) { RectOf(group->object()).position.y = Height(); }
  SceneObject* InitItem(int index);
  void RefreshSongDataItem();
  void Load(const Item& item, bool mayFallBack);
  void OnLoaded(const Item& item, ThemeLoader& loader);
  bool IsWornOpen() const;
  void ShowTileForUnlock();
  static void UnlockThemeLocally(const std::string& themeId);
  void Celebrate();
  void TellOfTheme(const Item& item, bool isUnlocked, bool isSuccess) const;

  Ref<GamePlaySceneController> scene;
  Ref<CosmeticController> cosmetics;
  Ref<RecyclingList> list;
  Ref<CanvasGroup> group;
  Ref<SceneObject> adsBadge;  // on a start tile that unlocks
  Ref<ParticleSystem> burst;  // as it goes
  std::vector<Item> themeShopItemsAll;
  bool waitingLoadingTheme = false;
  bool isChosen_ = false;  // by the player
};
