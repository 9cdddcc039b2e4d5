#pragma once

#include "catalogue/assets/load_web_image.h"
#include "catalogue/config_cosmetics_shop.h"
#include "engine/ui/controls.h"
#include "ui/text/text_orv.h"

// Something to wear, in the cosmetics shop.
class ShopItem : public Component {
 public:
  using Row = ConfigCosmeticsShop::Row;

  Ref<UiRect> rect;
  Ref<LoadWebImage> icon;
  Ref<SceneObject> checkmarkIcon;  // it is the chosen one
  Ref<SceneObject> progress, tag;
  Ref<Slider> way;  // of the videos
  Ref<TextOrv> progressTxt, tagContent;
  Ref<Toggle> toggle;
  Vec2 offetMin{-10, 0}, offsetMax{10, 20};  // how far it reaches beyond its cell while it is chosen
  Row model;
  Event<const Row&> onShopItemSelected;

  void Init(const Row& row);
  void SetStatus();
  void SetIconSelectedUI(bool isSelected);
  void OnItemToggled(bool isOn);
};

// Leads to the tile sets, or to the backgrounds.
class ShopTab : public Component {
 public:
  Ref<SceneObject> scrollView, iconSelected, iconUnselected;
  Ref<TextOrv> label;
  Colour colorSelected, colorUnselected{159 / 255.0f, 77 / 255.0f, 245 / 255.0f};
  float sizeSelected = 27, sizeUnselected = 23;
  Event<> onShopTabToggled;  // it is on now

  Toggle& toggle() const { return *object().Get<Toggle>(); }
  void SetTabUI(bool isSelected);
  void OnTabToggled(bool isOn);
};
