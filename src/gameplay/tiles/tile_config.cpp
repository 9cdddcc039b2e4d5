#include "gameplay/tiles/tile_config.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"

DESCRIBE(TileConfigItem) {
  field("type", &TileConfigItem::type);
  field("colors", &TileConfigItem::colors);
  field("repeat", &TileConfigItem::repeat);
  field("holdColor", &TileConfigItem::holdColor);
}
DESCRIBE(TileConfig) {
  field("enable", &TileConfig::enable);
  field("showLine", &TileConfig::showLine);
  field("tileSlideWidth", &TileConfig::tileSlideWidth);
  field("sliderOffsetX", &TileConfig::sliderOffsetX);
  field("sliderOffsetY", &TileConfig::sliderOffsetY);
  field("sliderPercentY", &TileConfig::sliderPercentY);
  field("sliderFill", &TileConfig::sliderFill);
  field("currentSlider", &TileConfig::currentSlider);
  field("currentHolder", &TileConfig::currentHolder);
  field("tiles", &TileConfig::tiles);
}

void TileConfigItem::Init() {
  if (std::exchange(inited_, true)) return;
  for (const std::string& text : colors) {
    if (const auto colour = engine::ParseColour(text)) colors_.push_back(*colour);
  }
  if (const auto colour = engine::ParseColour(holdColor)) holdColor_ = *colour;
}

const std::vector<engine::Colour>& TileConfigItem::Colors() {
  Init();
  return colors_;
}

engine::Colour TileConfigItem::HoldColor() {
  Init();
  return holdColor_;
}

TileConfigItem* TileConfig::GetConfigItem(std::string_view type) {
  const auto found = std::find_if(tiles.begin(), tiles.end(),
                                  [type](const TileConfigItem& item) { return item.type == type; });
  return found == tiles.end() ? nullptr : &*found;
}

TileConfig& TileConfig::Current() {
  return ConfigManager::Instance()->configsFrb->defaultConfig.tileConfig.As<TileConfig>();
}
