#pragma once

#include "config/tables/data_table.h"

// Names of a table from afar become paths.
bool IsPlainPath(std::string_view text);

// Something to wear while playing.
struct ConfigCosmeticsShopModel {
  static constexpr int kTiles = 0, kTheme = 1;                    // types
  static constexpr int kDefaultTiles = 101, kDefaultTheme = 201;  // ids

  int id = 0, type = 0;
  std::string name;
  int position = 0;
  std::string urlIcon, urlPreview;
  std::string urlData;       // the id of the theme or the tile set
  std::string currencyType;  // "ad", "free" (a gift) or "default"
  int amount = 0;            // of videos
  std::string tag;           // the key of a word on it

  static ConfigCosmeticsShopModel Default(int type);
  bool IsTileSet() const { return type == kTiles; }
  // Without one of its own it looks like the usual one.
  std::string Icon() const;
  std::string Preview() const { return urlPreview.empty() ? "default" : urlPreview; }
  bool IsGift() const;  // by the table, or as the experiment has it
};

class ConfigCosmeticsShop : public GConfigDataTable<ConfigCosmeticsShopModel> {
 public:
  ConfigCosmeticsShop();
  void OnDataLoaded() override;

  const std::vector<Row>& TileSets() const { return tileSets_; }
  const std::vector<Row>& Themes() const { return themes_; }
  Row GetCosmeticById(int id) const;  // or none
  // One that the table doesn't know counts as the usual one.
  Row GetTileById(int id) const { return Find(tileSets_, id, ConfigCosmeticsShopModel::kDefaultTiles); }
  Row GetThemeById(int id) const { return Find(themes_, id, ConfigCosmeticsShopModel::kDefaultTheme); }

 private:
  static Row Find(const std::vector<Row>& rows, int id, int otherwise);
  std::vector<Row> tileSets_, themes_;
};

// The templates of what a player has equipped under that number; "" for who isn't in the experiment.
std::string ThemeToWear(int id);
std::string TilesToWear(int id);
