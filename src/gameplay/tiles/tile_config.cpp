/*
 * Holds the tile settings that can be changed remotely and turns their colour texts into colours.
 * The texts are loaded as they are and parsed at the first request for a colour, after which the
 * parsed values are reused. A lookup by type gives a pointer into the list of items, so it is good
 * only while that list stays unchanged.
 */
#include "gameplay/tiles/tile_config.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"

// The parsed colours and their flag aren't described, as they are derived from these texts.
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

namespace {

// The game has names of its own; on web pages some of them are other colours.
std::optional<engine::Colour> WebColour(std::string_view text) {
  constexpr std::pair<const char*, const char*> kNames[] = {
      {"aqua", "#0FF"},      {"black", "#000"},     {"blue", "#00F"},     {"brown", "#A52A2A"},
      {"cyan", "#0FF"},      {"fuchsia", "#F0F"},   {"gold", "#FFD700"},  {"gray", "#808080"},
      {"green", "#008000"},  {"grey", "#808080"},   {"lime", "#0F0"},     {"magenta", "#F0F"},
      {"maroon", "#800000"}, {"navy", "#000080"},   {"olive", "#808000"}, {"orange", "#FFA500"},
      {"pink", "#FFC0CB"},   {"purple", "#800080"}, {"red", "#F00"},      {"silver", "#C0C0C0"},
      {"teal", "#008080"},   {"violet", "#EE82EE"}, {"white", "#FFF"},    {"yellow", "#FF0"}};
  // The names go first so that the web meaning wins: "Green" gives #008000 whatever the engine
  // calls green. Other texts, such as hexadecimal ones, fall through to the engine's parser.
  for (const auto& [name, colour] : kNames) {
    if (EqualsIgnoreCase(text, name)) return engine::ParseColour(colour);
  }
  return engine::ParseColour(text);
}

}  // namespace

void TileConfigItem::Init() {
  // The flag is set by the same step that tests it, so the list is filled once. Texts changed
  // after the first request have no effect.
  if (std::exchange(inited_, true)) return;
  for (const std::string& text : colors) {
    // Skipping a text moves the later ones up: of three texts with an unreadable second, the third
    // becomes colour 1.
    if (const auto colour = WebColour(text)) colors_.push_back(*colour);
  }
  if (const auto colour = WebColour(holdColor)) holdColor_ = *colour;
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
  // The comparison is exact, capitals included. With two items of one type, the later is never
  // reached.
  const auto found = std::find_if(tiles.begin(), tiles.end(),
                                  [type](const TileConfigItem& item) { return item.type == type; });
  return found == tiles.end() ? nullptr : &*found;
}

TileConfig& TileConfig::Current() {
  // The remote configuration must be in place before this is called, since each step of the path
  // is followed directly.
  return ConfigManager::Instance()->configsFrb->defaultConfig.tileConfig.As<TileConfig>();
}
