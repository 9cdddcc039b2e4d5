#pragma once

#include "catalogue/assets/load_web_image.h"
#include "ui/text/text_orv.h"

enum class ThemeShopItemState : int32_t { NONE, UNLOCKED, LOCKED };

// A theme that can be chosen.
struct ThemeShopItemData {
  std::string themeId;
  ThemeShopItemState state = ThemeShopItemState::NONE;
  bool isSelected = false;  // the field wears it
  bool isLoading = false;
  float progress = 0;  // of its loading, 0 to 1
};

// Its small picture.
class ThemeShopItem : public Component {
 public:
  Ref<LoadWebImage> bgImageIcon;
  Ref<TextOrv> initial;  // in place of a picture that is missing
  Ref<SceneObject> borderLine, checkIcon, adIcon;
  Ref<Image> downloadProgress;  // a veil that shrinks
  std::function<void(ThemeShopItem&)> OnClickItem;

  const std::string& ThemeID() const { return data->themeId; }
  void Init(std::shared_ptr<ThemeShopItemData> item);
  void UpdateState();
  void UpdateOnProgress(float progress);
  void OnClickTheme();

 private:
  void LoadCoverManual();

  std::shared_ptr<ThemeShopItemData> data;
};

// Two of them, one above the other.
class ThemeShopDoubleItem : public Component {
 public:
  std::vector<Ref<ThemeShopItem>> themeShopItems;
  void SetUp(const std::vector<std::shared_ptr<ThemeShopItemData>>& items);
  ThemeShopItem* GetItemAtIndex(size_t index) const;
};
