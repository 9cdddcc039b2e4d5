#pragma once

#include "engine/time/tween.h"
#include "engine/ui/graphic.h"
#include "gameplay/scene/new_tile_cards.h"
#include "ui/text/text_orv.h"

class SlideTile;
class TileBase;

// Explains a kind of tile: a card before the first song that has one, and a hand that shows it when one was
// missed.
class MusicalizationTut : public NewTileCards {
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
  void Open(std::function<void()> closed, float dimness);
  Routine CanCloseAfter(double seconds, bool showsPrompt);
  void PointAtSlide(const SlideTile& tile);
  void PointAtPair(const TileBase& tile);
  void PointAtBigTile(const TileBase& tile);

  Tween moveSlide;
  RoutineHandle autoCloseCor;
  std::function<void()> cbAfterClose;
  bool okToClose = false;
};
