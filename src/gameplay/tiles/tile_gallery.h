#pragma once

#include "engine/scene/scenes.h"
#include "gameplay/tiles/tile_base.h"

// Tiles side by side, to be looked at: untouched, or with a finger on them.
class TileGallery : public Component {
  DESCRIBED;

 public:
  struct Shown {
    Ref<Template> tile;
    float lane = 0, row = 0;
    Cantrel::NoteDataType type = Cantrel::NoteDataType::Single;
    float length = 0;        // rows
    std::vector<int> lanes;  // of a slide
    int number = 0;          // the taps of a big tile, the direction of a flick
    float finger = 0;        // how high it is on the tile, in rows; 0: there is none
  };

  void OnFirstFrame() override;

 private:
  void Show(const Shown& shown, int order) const;

  float laneWidth = 2.7f;
  std::vector<Shown> tiles;
};
