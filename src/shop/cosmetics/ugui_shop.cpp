/*
 * Runs the cosmetics shop: two lists of items, a live preview filmed by its own camera, and the
 * ways to open an item by videos or as a gift. Tile sets and backgrounds each have a Kind with its
 * own choice, loader and preview, so that one of each stands in the field together. Choices end in
 * Select, which shows the row and, if it is open, wears it at once. Init must generate the items
 * before SetCurrentEquip can mark the worn ones.
 */
#include "shop/cosmetics/ugui_shop.h"

#include "ads/ad_helper.h"
#include "ads/reports/ads_analytics_helper.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "shop/cosmetics/cosmetic_previews.h"

DESCRIBE(UGUI_Shop::Kind) {
  field("list", &UGUI_Shop::Kind::list).Required();
  field("place", &UGUI_Shop::Kind::place).Required();
  field("tab", &UGUI_Shop::Kind::tab).Required();
}
DESCRIBE(UGUI_Shop) {
  field("tiles", &UGUI_Shop::tiles);
  field("backgrounds", &UGUI_Shop::backgrounds);
  field("itemTemplate", &UGUI_Shop::itemTemplate).Required();
  field("btnAd", &UGUI_Shop::btnAd).Required();
  field("loadingObj", &UGUI_Shop::loadingObj).Required();
  field("btnAdText", &UGUI_Shop::btnAdText).Required();
  field("rawImg", &UGUI_Shop::rawImg).Required();
  field("previewCamera", &UGUI_Shop::previewCamera).Required();
  method("ButtonAd_OnClick", &UGUI_Shop::ButtonAd_OnClick);
  method("ShowSample", &UGUI_Shop::ShowSample);
  method("ShowSampleLong", &UGUI_Shop::ShowSampleLong);
  method("ShowSampleEmpty", &UGUI_Shop::ShowSampleEmpty);
}

namespace {

// Kept for the run rather than in the page, so the previews reach the scale without knowing the
// page. The scale is 1 until a theme is fitted.
struct CosmeticsOnShow {
  UGUI_Shop::Row selected;
  float backgroundScale = 1;
};

ShopData& Owned() {
  return Profile().ShopData();
}

}  // namespace

UGUI_Shop::Row& UGUI_Shop::currentSelectedItem() {
  return PerRun<CosmeticsOnShow>().selected;
}
float& UGUI_Shop::backgroundScale() {
  return PerRun<CosmeticsOnShow>().backgroundScale;
}

// ---- Its life

void UGUI_Shop::OnCreated() {
  constexpr float kPreviewScale = 0.77f;
  constexpr Vec3 kFarAway{0, 5000};
  rawImg->object().SetLocalScale(kPreviewScale * GlobalService::GetScaleOptimizedForPortrait());

  // The piece of field is no part of the interface: it stands in the world, where only its camera sees it.
  SceneObject& field = previewCamera->object();
  // Without a parent it no longer follows the page, which is why OnDisabled and OnDestroyed have
  // to hide and destroy it themselves.
  field.SetParent(nullptr, false);
  field.SetLocalPosition(kFarAway);
  const Vec2 size = RectOf(rawImg->object()).Size();
  RenderTexture& picture = RenderTexture::Make(int(size.x), int(size.y));
  // The camera draws into the same texture that the page's image shows.
  previewCamera->target = picture;
  rawImg->sprite = Sprite::Make(picture);

  // Turning to a tab chooses again what that kind had last. The pointer is to a member of the
  // page, not to the loop's list.
  for (Kind* const kind : {&tiles, &backgrounds})
    kind->tab->onShopTabToggled.Add([this, kind] { Select(kind->selected); });
  MessageBus::Subscribe(MessageBusType::UnlockFreeCosmetic, this, &UGUI_Shop::OnUnlockReward);
  MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this, &UGUI_Shop::OnPlayerDataSync);
  Init();
}

void UGUI_Shop::OnEnabled() {
  previewCamera->object().SetActive(true);
  // Goes back to what is worn: a locked item that was merely looked at last time is no longer
  // chosen.
  SetCurrentEquip();
  ShowPreview(backgrounds.selected);
  Select(tiles.selected);
}

void UGUI_Shop::OnDisabled() {
  // The camera may already be gone when the page goes.
  if (previewCamera) previewCamera->object().SetActive(false);
}

void UGUI_Shop::OnDestroyed() {
  if (previewCamera) Destroy(previewCamera->object());
}

void UGUI_Shop::Init() {
  const ConfigCosmeticsShop& table = *ConfigManager::Instance()->CosmeticsShop;
  GenerateShopItems(tiles, table.TileSets());
  GenerateShopItems(backgrounds, table.Themes());
  SetCurrentEquip();
  ShowPreview(backgrounds.selected);
  ShowPreview(tiles.selected);
}

void UGUI_Shop::GenerateShopItems(Kind& kind, const std::vector<Row>& rows) {
  for (const Row& row : rows) {
    ShopItem& item = Instantiate(*itemTemplate, kind.list.Get());
    item.object().SetActive(true);
    item.Init(row);
    // One group per list, so a tile set and a background can be chosen at the same time.
    item.toggle->group = kind.list->Get<ToggleGroup>();
    item.onShopItemSelected.Add(this, &UGUI_Shop::OnShopItemSelected);
    kind.items.push_back(item);
    // A gift stays out of sight until its progress reaches its amount. It is remembered in
    // `hidden`, where OnUnlockReward finds it.
    if (!row->IsGift()) continue;
    kind.hidden = item;
    item.object().SetActive(Owned().GetItemProgress(row->id) >= row->amount);
  }
}

void UGUI_Shop::MakeAnew() {
  for (Kind* const kind : {&tiles, &backgrounds}) {
    for (const Ref<ShopItem>& item : kind->items) Destroy(item->object());
    // GenerateShopItems only appends, so the destroyed items must leave the list first.
    kind->items.clear();
  }
  Init();
  Select(tiles.selected);
}

// ---- Choosing

void UGUI_Shop::SetCurrentEquip() {
  const ConfigCosmeticsShop& table = *ConfigManager::Instance()->CosmeticsShop;
  tiles.selected = table.GetTileById(Owned().currentTileId);
  backgrounds.selected = table.GetThemeById(Owned().currentThemeId);
  for (Kind* const kind : {&tiles, &backgrounds}) {
    // Set silently here and below: the events would run Select, which wears and saves. The tile
    // sets' tab comes to the front.
    kind->tab->toggle().SetSilently(kind == &tiles);
    kind->tab->SetTabUI(kind == &tiles);
    for (const Ref<ShopItem>& item : kind->items) {
      item->toggle->SetSilently(item->model->id == kind->selected->id);
      item->SetIconSelectedUI(item->toggle->IsOn());
    }
  }
}

void UGUI_Shop::OnShopItemSelected(const Row& row) {
  // While either kind is loading, a new choice is refused. The toggle has moved by then, so the
  // marks are silently put back on the row chosen before.
  if (!loadingObj->IsActive()) return Select(row);
  Kind& kind = KindOf(row);
  for (const Ref<ShopItem>& item : kind.items)
    item->toggle->SetSilently(item->model->id == kind.selected->id);
}

void UGUI_Shop::Select(const Row& row) {
  Kind& kind = KindOf(row);
  // The shared choice is the last one of either kind, which the video button works for;
  // kind.selected remembers it per tab. `row` may refer to kind.selected itself, as from
  // OnEnabled, so don't clear that before this line.
  kind.selected = currentSelectedItem() = row;
  ShowPreview(row);
  DisplayMainButton(row);
  for (const Ref<ShopItem>& item : kind.items) item->SetIconSelectedUI(item->model->id == row->id);
}

void UGUI_Shop::DisplayMainButton(const Row& row) {
  const int watched = Owned().GetItemProgress(row->id);
  // A gift counts as open here whatever its progress, since it isn't earned through videos.
  const bool isLocked = watched < row->amount && !row->IsGift();
  if (isLocked && row->currencyType != CURRENCY_AD) return;
  btnAd->SetActive(isLocked);
  if (isLocked) {
    // Two videos of five read "2/5", followed by the localized word.
    btnAdText->SetText(std::to_string(watched) + "/" + std::to_string(row->amount) + " " +
                       Localization::Get("596"));
    return;
  }
  // It is worn from now on.
  if (row->type == ConfigCosmeticsShopModel::kTiles) Owned().currentTileId = row->id;
  if (row->type == ConfigCosmeticsShopModel::kTheme) Owned().currentThemeId = row->id;
  Profile().NeedSaveOnly();
}

// ---- The preview

void UGUI_Shop::ShowPreview(const Row& row) {
  Kind& kind = KindOf(row);
  // Compares the row objects, not their ids, so a row from a newly made table is loaded again.
  if (kind.shown == row) return;
  kind.shown = row;
  // The old preview goes before the new one has arrived; its place is empty while that loads.
  if (kind.preview) Destroy(*kind.preview);
  // Checked before the name becomes part of a link. `shown` stays set, so the same row isn't tried
  // and warned about again until another was shown.
  if (!IsPlainPath(row->urlPreview)) {
    LogWarning("No preview has the name " + row->urlPreview);
    return EndLoading(kind);
  }
  loadingObj->SetActive(true);
  // Any template will do.
  kind.loader = std::make_shared<ThemeLoader>((row->IsTileSet() ? LINK_TILE : LINK_THEME) + row->Preview(),
                                              ThemeType::MoodChange);
  const auto loaded = [this, &kind](ThemeLoader& loader) {
    kind.preview = Instantiate(*loader.Object, kind.place.Get());
    kind.preview->SetLocalPosition({});
    // Only a theme's preview has this component; a tile set's is left as it was made.
    if (auto* const theme = kind.preview->Get<PreviewThemeShop>()) theme->InitWithCamera(*previewCamera);
    // Last in both callbacks, because it lets go of the loader that is calling.
    EndLoading(kind);
  };
  kind.loader->setComplete(loaded).setError([this, &kind](ThemeLoader&) {
    kind.shown = nullptr;  // it may be tried again
    EndLoading(kind);
  });
  // Started once both callbacks are in place, so that even a load that ends at once is noticed.
  kind.loader->StartLoad();
}

void UGUI_Shop::EndLoading(Kind& kind) {
  // Released before the check, so this kind no longer counts as loading. If the other one still
  // is, the loading sign stays.
  kind.loader.reset();
  loadingObj->SetActive(tiles.loader || backgrounds.loader);
}

// ---- Videos and gifts

void UGUI_Shop::ButtonAd_OnClick() {
  // A copy, so the video is credited to this item even if another is chosen before it ends.
  const Row row = currentSelectedItem();
  if (!row) return;
  const auto watched = [self = Ref(this), row](RewardVideoResult result) {
    // A video that was broken off or failed adds nothing.
    if (result != RewardVideoResult::FINISH_REWARD_ADS) return;
    Owned().UpdateProgressAd(row->id);  // also when the player has left meanwhile
    if (self) self->ShowProgress(row);
  };
  const bool isTheme = row->type == ConfigCosmeticsShopModel::kTheme;
  AdHelper::Instance()->Ask({.type = isTheme ? TypeReward::ShopItem_Background : TypeReward::ShopItem_Tile,
                             .placementId = "shop",
                             .cosmetic = row,
                             .answer = watched});
}

void UGUI_Shop::ShowProgress(const Row& row) {
  // The button follows the current choice, which may no longer be `row`. If this video completed
  // the count of the chosen item, the item is also worn from here on.
  DisplayMainButton(currentSelectedItem());
  for (const Ref<ShopItem>& item : KindOf(row).items)
    if (item->model->id == row->id) item->SetStatus();
}

void UGUI_Shop::OnUnlockReward(Message& message) {
  const Row row = message.data.Or(Row());
  if (!row) return;
  Kind& kind = KindOf(row);
  // Only the gift that was remembered for its kind can be unlocked this way; other rows are
  // ignored.
  if (!kind.hidden || kind.hidden->model->id != row->id) return;
  // Comes before SetStatus, which reads the progress to decide whether the item still looks
  // locked.
  Owned().ForceFullUnlock(row->id);
  kind.hidden->SetStatus();
  kind.hidden->object().SetActive(true);
  // Has to precede the tab's toggle: its event selects kind.selected, which would otherwise still
  // be the old choice and would be worn.
  kind.selected = row;
  kind.tab->toggle().SetOn(true);
  // Called directly as well, so that the gift is chosen even if the tab was already on and sends
  // no event.
  Select(row);
  // Select may have started a load, during which OnShopItemSelected restores the marks to
  // kind.selected. That is the gift by now, so it stays marked.
  kind.hidden->toggle->SetOn(true);
  // Sent after the unlocking, so that the button at home finds the new progress when it asks
  // Waiting.
  MessageBus::Announce(Message(MessageBusType::EquipRewardCosmetic));
  // Comes last, so the save takes in both the unlocking and the worn item.
  PlayerDataService::Instance()->ForceSave(true);
}

// ---- Samples

void UGUI_Shop::ShowSample() {
  ShopData::ShopItemProgress begun{102, 1};
  // Replaces all progress, leaving item 102 with one video as the only one begun.
  Owned().shopItemProgress = {begun};
  for (const Ref<ShopItem>& item : tiles.items) item->SetStatus();
  // Goes through the toggle, and so takes the path of a player's tap.
  tiles.items[1]->toggle->SetOn(true);
}

void UGUI_Shop::ShowSampleLong() {
  const auto table = std::make_shared<ConfigCosmeticsShop>();
  table->records = ConfigManager::Instance()->CosmeticsShop->records;
  for (int id = 107; id < 120; ++id) {
    // Copies of records 1 to 5 in turn, so the real rows stay unchanged: id 107 is made from
    // record 3, as 107 % 5 is 2.
    const auto row = std::make_shared<ConfigCosmeticsShopModel>(*table->records[size_t(1 + id % 5)]);
    row->id = id, row->amount = 125, row->tag = "A FEW DAYS";
    table->records.push_back(row);
    // Gives 107 for id 107 up to 119 for id 119, all short of 125, so each shows as locked with
    // long numbers.
    Owned().shopItemProgress.push_back({id, 100 + id % 20});
  }
  // Called once the rows are in and before MakeAnew reads the table.
  table->OnDataLoaded();
  ConfigManager::Instance()->CosmeticsShop = table;
  MakeAnew();
  Select(tiles.items.back()->model);
}

void UGUI_Shop::ShowSampleEmpty() {
  ConfigManager::Instance()->CosmeticsShop = std::make_shared<ConfigCosmeticsShop>();
  MakeAnew();
}
