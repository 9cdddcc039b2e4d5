#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"

// Colours for one kind of tile, by the names or hexadecimal texts that colours have on web pages.
struct TileConfigItem {
  std::string type = "slider";
  std::vector<std::string> colors;
  bool repeat = false;    // they begin anew along a slide; else the last one goes on
  std::string holdColor;  // of the part that was held

  // What can't be read is left out.
  const std::vector<engine::Colour>& Colors();
  engine::Colour HoldColor();

 private:
  void Init();
  bool inited_ = false;
  std::vector<engine::Colour> colors_;
  engine::Colour holdColor_;
};

// How tiles look and how forgiving slides are, as far as it can be changed from afar. Widths are in lanes.
struct TileConfig {
  bool enable = false;    // the colours count
  bool showLine = false;  // slides show where they can be touched
  float tileSlideWidth = 1;
  float sliderOffsetX = 0.6f,
        sliderOffsetY = 0.2f;     // how far beside a slide, and beyond its ends, it can be touched
  float sliderPercentY = 0.125f;  // at a turn: the share of the next piece that also has the width before
  float sliderFill = 1.25f;       // how far above the finger a slide is filled, in world units
  std::string currentSlider = "slider2", currentHolder = "holder";
  std::vector<TileConfigItem> tiles;

  // That of this run.
  static TileConfig& Current();

  // The first of that type, or none.
  TileConfigItem* GetConfigItem(std::string_view type);
  TileConfigItem* GetSliderConfig() { return GetConfigItem(currentSlider); }
  TileConfigItem* GetHolderConfig() { return GetConfigItem(currentHolder); }
};
