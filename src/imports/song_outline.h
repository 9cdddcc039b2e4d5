#pragma once

#include "engine/ui/graphic.h"
#include "game.h"

// A song while it is listened to: a line along which a light runs. Then it opens into the song's outline,
// with a spark for each tile.
class SongOutline : public Graphic {
 public:
  Ref<Sprite> light;
  Colour sparkColour;

  void Listen();
  // `sparks` from 0, the song's begin, to 1.
  void Open(std::vector<float> outline, std::vector<float> sparks);

  void OnFrame() override;
  void Draw(Painter& painter, const Affine& place, float alpha) override;
  Vec2 PreferredSize() override { return {}; }

 private:
  std::vector<float> outline_, sparks_;
  float run_ = 0;   // where the light is, from 0 to 1
  float open_ = 0;  // how far the outline has opened
  bool isOpening_ = false;
};
