/*
 * Draws a theme as a small cell, and lets several such cells share one row object. Init takes the
 * shared data, fetches the picture only for a new theme and then sets frame, badges and veil; a
 * tap goes out through OnClickItem.
 */
#include "shop/themes/theme_shop_item.h"

#include "catalogue/assets/resources2.h"
#include "engine/data/describe.h"

DESCRIBE(ThemeShopItem) {
  field("bgImageIcon", &ThemeShopItem::bgImageIcon).Required();
  field("initial", &ThemeShopItem::initial).Required();
  field("borderLine", &ThemeShopItem::borderLine).Required();
  field("checkIcon", &ThemeShopItem::checkIcon).Required();
  field("adIcon", &ThemeShopItem::adIcon).Required();
  field("downloadProgress", &ThemeShopItem::downloadProgress).Required();
  method("OnClickTheme", &ThemeShopItem::OnClickTheme);
}
DESCRIBE(ThemeShopDoubleItem) {
  field("themeShopItems", &ThemeShopDoubleItem::themeShopItems).Required();
}

void ThemeShopItem::Init(std::shared_ptr<ThemeShopItemData> item) {
  // Compared before data is replaced. Progress refreshes can bring the same theme again and again,
  // and fetching each time would make the picture flicker.
  const bool isOther = !data || data->themeId != item->themeId;
  data = std::move(item);
  if (isOther) LoadCoverManual();
  UpdateState();
}

void ThemeShopItem::LoadCoverManual() {
  initial->SetPlainText(ThemeID().substr(0, 1));
  // Hides the former theme's picture, so the initial stands in until the new one arrives or if it
  // fails.
  bgImageIcon->object().SetActive(false);
  Resources2::Load_AssetBundle<Sprite>("theme_icons/" + ThemeID())
      .Set_OnComplete(this,
                      [this, id = ThemeID()](const Ref<Sprite>& icon) {
                        // The cell may have been given another theme while this icon loaded; a
                        // late one is dropped.
                        if (id != ThemeID()) return;
                        bgImageIcon->sprite = icon;
                        bgImageIcon->object().SetActive(true);
                      })
      .Set_OnError(this, [id = ThemeID()](const std::string&) { LogWarning("LoadCoverManual error " + id); });
}

void ThemeShopItem::UpdateState() {
  borderLine->SetActive(data->isSelected);
  checkIcon->SetActive(data->isSelected);
  adIcon->SetActive(data->state == ThemeShopItemState::LOCKED && !data->isSelected);
  downloadProgress->object().SetActive(data->isLoading);
  UpdateOnProgress(data->progress);
}

void ThemeShopItem::UpdateOnProgress(float progress) {
  // Covers what is left: progress 0.3 gives 0.7, and anything above 1 stays at 0.
  downloadProgress->style.fillAmount = std::max(0.0f, 1 - progress);
}

void ThemeShopItem::OnClickTheme() {
  if (OnClickItem) OnClickItem(*this);
}

void ThemeShopDoubleItem::SetUp(const std::vector<std::shared_ptr<ThemeShopItemData>>& items) {
  for (size_t i = 0; i < themeShopItems.size(); ++i) {
    // One item for two cells hides the second; items beyond the last cell are not shown.
    themeShopItems[i]->object().SetActive(i < items.size());
    if (i < items.size()) themeShopItems[i]->Init(items[i]);
  }
}

ThemeShopItem* ThemeShopDoubleItem::GetItemAtIndex(size_t index) const {
  return index < themeShopItems.size() ? themeShopItems[index].Get() : nullptr;
}
