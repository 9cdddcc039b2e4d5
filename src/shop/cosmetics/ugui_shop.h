#pragma once

#include "base/bus/message_bus.h"
#include "presentation/cosmetics/theme_loader.h"
#include "shop/cosmetics/shop_item.h"

// The tab of home with what can be worn while playing: tile sets and backgrounds, and above them a piece of
// the field that wears the chosen ones. What is open is worn as soon as it is chosen; the rest takes videos.
class UGUI_Shop : public Component {
 public:
  using Row = ConfigCosmeticsShop::Row;
  static constexpr const char *CURRENCY_AD = "ad", *LINK_TILE = "preview/tilesets/",
                              *LINK_THEME = "preview/themes/";

  // Of the tile sets, and of the backgrounds.
  struct Kind {
    Ref<SceneObject> list, place;  // of the items, and of the preview
    Ref<ShopTab> tab;
    std::vector<Ref<ShopItem>> items;
    Ref<ShopItem> hidden;  // a gift
    Row selected, shown;
    Ref<SceneObject> preview;
    std::shared_ptr<ThemeLoader> loader;  // while the preview comes
  };
  Kind tiles, backgrounds;
  Ref<ShopItem> itemTemplate;
  Ref<SceneObject> btnAd, loadingObj;
  Ref<TextOrv> btnAdText;
  Ref<Image> rawImg;  // shows what the camera sees
  Ref<Camera> previewCamera;

  static Row& currentSelectedItem();  // the last one, for the reports
  static float& backgroundScale();    // of the background that the preview shows

  void ButtonAd_OnClick();
  // For pictures: one of two videos is watched; or there is a lot to choose from, or nothing yet.
  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  Kind& KindOf(const Row& row) { return row->IsTileSet() ? tiles : backgrounds; }
  void Init();
  void GenerateShopItems(Kind& kind, const std::vector<Row>& rows);
  void SetCurrentEquip();
  void OnShopItemSelected(const Row& row);
  void Select(const Row& row);
  void ShowPreview(const Row& row);
  void EndLoading(Kind& kind);
  void DisplayMainButton(const Row& row);
  void ShowProgress(const Row& row);
  void OnUnlockReward(Message& message);
  void OnPlayerDataSync(Message&) { MakeAnew(); }
  void MakeAnew();  // all items
};
