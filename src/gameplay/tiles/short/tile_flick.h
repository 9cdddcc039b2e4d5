#pragma once

#include "engine/draw/animator.h"
#include "gameplay/tiles/short/tile_short.h"

// A tile with an arrow. It is played by a stroke that way; a tap does nothing. A key, which can't stroke,
// plays it as it goes down.
class TileFlick : public TileShort {
  DESCRIBED;

 public:
  enum class Direction : int32_t { LEFT, RIGHT, UP, DOWN };

  TileKind Kind() const override { return TileKind::Flick; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void OnHit(const Touch& touch) override;
  void OnPointerDown(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnPointerUp(const Touch& touch) override;
  void DoHitEffect(Vec3 worldPosition) override;
  void OnUnused() override;
  void OnCreated() override;

  static Direction GetNoteDirection(const Cantrel::NoteData& note);
  static const char* ToAnimationName(Direction direction);
  // Of a way on the screen.
  static Direction CalculateSwipeDirection(Vec2 way);

 private:
  // The finger that was put on the tile, and from where on it was seen to move.
  struct Stroke {
    int finger;
    std::optional<Vec2> start;
    bool isOver;  // it went wrong
  };

  Ref<Animator> flickAnim;     // the arrow; it has a state for each direction
  float minSwipeDistance = 1;  // screen pixels
  std::optional<Stroke> stroke;
};
