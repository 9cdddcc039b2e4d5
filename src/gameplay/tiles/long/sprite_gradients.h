#pragma once

#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"
#include "game.h"

// Tints a picture with two colours, from its lower to its upper edge.
class SpriteGradient : public Component {
  DESCRIBED;

 public:
  struct ColorInfo {
    std::string name;
    std::vector<Colour> colors;  // the lower one first
    Colour holdColor;
  };
  static constexpr std::string_view DEFAULT = "default";

  const ColorInfo* GeInfoColorByName(std::string_view name) const;
  void Refresh(std::string_view name);  // the colours of that name; an unknown one changes nothing
  void SetColor(Colour top, Colour bottom);

  void OnCreated() override { Refresh(DEFAULT); }

 private:
  std::vector<ColorInfo> colorInfos;
  Ref<Material> material_;
};

// Fades a picture out above a height.
class AlphaGradient : public Component {
 public:
  void SetupMaterial();
  void SetAlpha(float alpha);            // at the upper edge
  void SetPercentage(float percentage);  // up to where nothing fades, from 0 to 1

 private:
  Ref<Material> material_;
};
