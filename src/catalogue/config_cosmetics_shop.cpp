/*
 * Keeps the table of themes and tile sets and turns an equipped id into the template to load. A
 * start step registers two makers of the table: one reads the shipped text, the other replaces the
 * current table with a newly received one. Each load splits the rows into two groups and makes
 * sure that both hold their default row, on which the lookups by id rely.
 */
#include "catalogue/config_cosmetics_shop.h"

#include "catalogue/lazy_config_loader.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/holder/song_table_work.h"
#include "engine/files/resources.h"

DESCRIBE(ConfigCosmeticsShopModel) {
  field("id", &ConfigCosmeticsShopModel::id);
  field("type", &ConfigCosmeticsShopModel::type);
  field("name", &ConfigCosmeticsShopModel::name);
  field("position", &ConfigCosmeticsShopModel::position);
  field("urlIcon", &ConfigCosmeticsShopModel::urlIcon);
  field("urlPreview", &ConfigCosmeticsShopModel::urlPreview);
  field("urlData", &ConfigCosmeticsShopModel::urlData);
  field("currencyType", &ConfigCosmeticsShopModel::currencyType);
  field("amount", &ConfigCosmeticsShopModel::amount);
  field("tag", &ConfigCosmeticsShopModel::tag).MayEnd();
}

namespace {

using Cosmetic = ConfigCosmeticsShop::Row;

std::shared_ptr<ConfigCosmeticsShop> ShippedCosmetics() {
  const auto table = std::make_shared<ConfigCosmeticsShop>();
  if (const auto text = LoadResource<TextAsset>("ConfigCosmeticsShop"))
    table->AppendConfigFromData(text->text);
  return table;
}

bool TakeCosmetics(const std::string& text) {
  const auto table = std::make_shared<ConfigCosmeticsShop>();
  // The new table is built apart and put in place only when it could be read and has rows, so a
  // bad text leaves the current one in use.
  if (!table->AppendConfigFromData(text) || table->isEmpty()) return false;
  ConfigManager::Instance()->CosmeticsShop = table;
  return true;
}

// Who isn't in the experiment has equipped nothing.
std::string Worn(const Cosmetic& cosmetic) {
  // An id that the table doesn't know arrives here as the default row, so it gives "default" and
  // not "".
  if (!ABTestManager::Instance()->EnableCosmeticShop() || !cosmetic || !IsPlainPath(cosmetic->urlData))
    return "";
  return cosmetic->urlData;
}

// The variable is there for its initialiser, which adds the step before the program's start steps
// run.
[[maybe_unused]] const bool answersForCosmetics = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByConfigManager().newCosmeticsShop = ShippedCosmetics;
  AskedByLazyConfig().cosmeticShop = TakeCosmetics;
});

}  // namespace

std::string ThemeToWear(int id) {
  return Worn(ConfigManager::Instance()->CosmeticsShop->GetThemeById(id));
}
std::string TilesToWear(int id) {
  return Worn(ConfigManager::Instance()->CosmeticsShop->GetTileById(id));
}

// Dots and colons fail, so "a/b-1" passes but "../a" and "a.png" don't. An empty text passes. The
// cast is needed because isalnum is undefined for negative char values.
bool IsPlainPath(std::string_view text) {
  return std::ranges::all_of(text, [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-' || c == '/';
  });
}

std::string ConfigCosmeticsShopModel::Icon() const {
  if (!urlIcon.empty()) return urlIcon;
  return IsTileSet() ? "jar:tile_icons/DEFAULT.png" : "jar:room_icons/DEFAULT.png";
}

bool ConfigCosmeticsShopModel::IsGift() const {
  const ABCosmeticShop& shop = ABTestManager::Instance()->CosmeticShop();
  return currencyType == "free" || id == shop.idRewardTile || id == shop.idRewardTheme;
}

// Any type other than kTiles gets the id and name of the default theme, while the type itself is
// kept as given.
ConfigCosmeticsShopModel ConfigCosmeticsShopModel::Default(int type) {
  ConfigCosmeticsShopModel row;
  row.id = type == kTiles ? kDefaultTiles : kDefaultTheme;
  row.type = type;
  row.name = type == kTiles ? "tileDefault" : "themeDefault";
  row.urlData = row.currencyType = "default";
  return row;
}

ConfigCosmeticsShop::ConfigCosmeticsShop() : GConfigDataTable("ConfigCosmeticsShop") {
  // A table that has loaded nothing yet gets its two default rows here, so GetTileById and
  // GetThemeById work on it at once.
  OnDataLoaded();
}

void ConfigCosmeticsShop::OnDataLoaded() {
  RebuildIndexField<int>("id");
  // Both groups are built anew from records, or a second load would list the earlier rows twice.
  tileSets_.clear();
  themes_.clear();
  for (const Row& row : records) (row->IsTileSet() ? tileSets_ : themes_).push_back(row);
  for (const int type : {ConfigCosmeticsShopModel::kTiles, ConfigCosmeticsShopModel::kTheme}) {
    std::vector<Row>& rows = type == ConfigCosmeticsShopModel::kTiles ? tileSets_ : themes_;
    const auto usual = std::make_shared<ConfigCosmeticsShopModel>(ConfigCosmeticsShopModel::Default(type));
    // The default row is added at the front of its group and not to records. A table that has its
    // own row 101 or 201 of the right type keeps that one.
    if (std::ranges::none_of(rows, [&](const Row& row) { return row->id == usual->id; }))
      rows.insert(rows.begin(), usual);
  }
}

ConfigCosmeticsShop::Row ConfigCosmeticsShop::GetCosmeticById(int id) const {
  return records.empty() ? nullptr : FindRecordByIndex("id", id);
}

ConfigCosmeticsShop::Row ConfigCosmeticsShop::Find(const std::vector<Row>& rows, int id, int otherwise) {
  const auto find = [&](int wanted) {
    return std::ranges::find_if(rows, [wanted](const Row& row) { return row->id == wanted; });
  };
  const auto found = find(id);
  // The second search is dereferenced unchecked: it relies on OnDataLoaded having put the default
  // row into both groups.
  return found == rows.end() ? *find(otherwise) : *found;
}
