/*
 * Draws the shop's cells and tabs and passes their toggles on. Neither type decides what is
 * chosen: an item raises onShopItemSelected and a tab onShopTabToggled, and UGUI_Shop answers by
 * marking the items. An item needs Init first, since its other steps read `model`.
 */
#include "shop/cosmetics/shop_item.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "shop/cosmetics/cosmetic_shop_event_tracking.h"

DESCRIBE(ShopItem) {
  field("rect", &ShopItem::rect).Required();
  field("icon", &ShopItem::icon).Required();
  field("checkmarkIcon", &ShopItem::checkmarkIcon).Required();
  field("progress", &ShopItem::progress).Required();
  field("tag", &ShopItem::tag).Required();
  field("way", &ShopItem::way).Required();
  field("progressTxt", &ShopItem::progressTxt).Required();
  field("tagContent", &ShopItem::tagContent).Required();
  field("toggle", &ShopItem::toggle).Required();
  field("offetMin", &ShopItem::offetMin);
  field("offsetMax", &ShopItem::offsetMax);
  method("OnItemToggled", &ShopItem::OnItemToggled);
}
DESCRIBE(ShopTab) {
  field("scrollView", &ShopTab::scrollView).Required();
  field("iconSelected", &ShopTab::iconSelected);
  field("iconUnselected", &ShopTab::iconUnselected);
  field("label", &ShopTab::label).Required();
  field("colorSelected", &ShopTab::colorSelected);
  field("colorUnselected", &ShopTab::colorUnselected);
  field("sizeSelected", &ShopTab::sizeSelected);
  field("sizeUnselected", &ShopTab::sizeUnselected);
  method("OnTabToggled", &ShopTab::OnTabToggled);
}

// ---- An item

void ShopItem::Init(const Row& row) {
  model = row;
  icon->UpdateImageURL(row->Icon());
  SetStatus();
}

void ShopItem::SetStatus() {
  const int watched = Profile().ShopData().GetItemProgress(model->id);
  // With an amount of 5, 4 videos leave it locked and the fifth opens it. An amount of 0 is open
  // at progress 0, so the division below isn't reached.
  const bool isLocked = watched < model->amount;
  progress->SetActive(isLocked);
  tag->SetActive(isLocked && !model->tag.empty());
  // An open item keeps its old text and bar, as its progress display is hidden.
  if (!isLocked) return;
  progressTxt->SetText(std::to_string(watched) + "/" + std::to_string(model->amount));
  // Cast before dividing: 2 of 5 has to give 0.4, where whole numbers would give 0.
  way->SetSilently(float(watched) / float(model->amount));
  if (!model->tag.empty()) tagContent->SetText(Localization::Get(model->tag));
}

void ShopItem::SetIconSelectedUI(bool isSelected) {
  // Zero offsets make it fill its cell exactly; with the defaults the chosen one reaches 10
  // further to each side and 20 up.
  rect->SetOffsets(isSelected ? offetMin : Vec2(), isSelected ? offsetMax : Vec2());
  checkmarkIcon->SetActive(isSelected);
}

void ShopItem::OnItemToggled(bool isOn) {
  // The item that loses the choice is toggled too; only the one that gains it is passed on.
  if (!isOn) return;
  CosmeticShopEventTracking::LogShopItemPreview(*model);
  onShopItemSelected(model);
}

// ---- A tab

void ShopTab::SetTabUI(bool isSelected) {
  if (iconSelected) iconSelected->SetActive(isSelected);
  if (iconUnselected) iconUnselected->SetActive(!isSelected);
  label->style.size = isSelected ? sizeSelected : sizeUnselected;
  label->colour = isSelected ? colorSelected : colorUnselected;
  scrollView->SetActive(isSelected);
}

void ShopTab::OnTabToggled(bool isOn) {
  // The looks follow both directions, the event only switching on. The list is visible by the time
  // listeners hear of it.
  SetTabUI(isOn);
  if (isOn) onShopTabToggled();
}
