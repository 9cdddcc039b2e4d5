#pragma once

#include "engine/time/tween.h"
#include "engine/ui/graphic.h"
#include "gameplay/scene/new_tile_cards.h"
#include "onboarding/cards/closable_card.h"
#include "ui/text/text_orv.h"

class SlideTile;
class TileBase;

// Explains a kind of tile: a card before the first song that has one, and a hand that shows it when one was
// missed.
class MusicalizationTut : public ClosableCard<NewTileCards> {
 public:
  void ShowTut(int kind, std::function<void()> closed) override;
  void ShowActionTut(int kind, std::function<void()> closed) override;
  void OnCloseClick();

  void ShowSample() { ShowTut(1, {}); }
  void ShowSampleLong() { ShowTut(2, {}); }

  Ref<Image> bg;                                     // takes all touches
  std::vector<Ref<SceneObject>> allTut, tutActions;  // by kind: cards, and hands on the field
  Ref<SceneObject> textObj, gotObj;
  Ref<TextOrv> instructionTxt;

 private:
  void ShowBoard(float dimness);
  void PointAtSlide(const SlideTile& tile);
  void PointAtPair(const TileBase& tile);
  void PointAtBigTile(const TileBase& tile);

  Tween moveSlide;
};
