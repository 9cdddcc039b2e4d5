#pragma once

#include "gameplay/tiles/tile_base.h"
#include "presentation/effects/effect_content.h"

// Keeps pictures before the tiles that were played, and behind one that is still to be played.
class OverPlayedTiles : public Component {
 public:
  std::vector<Ref<SpriteRenderer>> pictures;  // stand together
  void OnLateFrame() override;
};

// How a touch was, right above its tile. It rises a little and goes by itself.
class GradeWord : public Component {
 public:
  Ref<SpriteRenderer> picture;
  void Say(const Ref<Sprite>& word, const TileBase& tile);
};

// One for each lane: none ends another before it is read.
class TileWords : public Component {
 public:
  std::vector<Ref<GradeWord>> lanes;
  Ref<TileBase> tile;  // the last that was touched
  void Say(const Ref<Sprite>& word);
};

// The word for one grade.
class EffectWord : public EffectContent {
 public:
  Ref<TileWords> words;
  Ref<Sprite> picture;
  void OnShowEffect(int) override {
    if (words) words->Say(picture);
  }
  void OnHideEffect() override {}  // it does no harm beside the next
};
