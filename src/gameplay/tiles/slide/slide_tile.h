#pragma once

#include "engine/draw/line_renderer.h"
#include "engine/draw/particles.h"
#include "gameplay/tiles/long/bonus_score_in_long_tile.h"
#include "gameplay/tiles/slide/slide_tile_renderer.h"

// A path over several lanes. The player presses its lower end and stays on it while the field climbs; what
// lies below the finger fills. A finger that leaves it ends the fill, and nothing worse. The tile's object
// stands in the middle of lane 0, and everything on it is placed from there.
class SlideTile : public TileBase {
  DESCRIBED;

 public:
  TileKind Kind() const override { return TileKind::Slide; }
  std::vector<int>* SegmentLanes() override { return &intSegLane; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetBoxSize(float, float, float) override {}  // it follows the path
  void SetLane(int newLane) override;
  void SetNewLength(float length) override;
  void UpdateLanePos(int newLane, float newX) override;
  int GetCorrectEndLane() const override { return endSliderLane; }
  void UpdatePosition(float deltaTime, float currentCameraSpeed) override;
  void OnPointerDown(const Touch& touch) override;
  void OnPointerUp(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnHit(const Touch& touch) override;
  void Hit(Vec3 worldPosition) override;
  void DoHitEffect(Vec3 worldPosition) override;
  bool IsTotallyOutOfScreen(float bottomY) const override { return GetYTop() < bottomY; }
  bool IsTouchableAreaOutOfScreen(float bottomY) const override { return Bottom() + tileSizeY < bottomY; }
  bool IsYInsideTouchableRange(Vec3 point) const override {
    return Bottom() <= point.y && point.y <= GetYTop();
  }
  float GetYTop() const override { return Bottom() + contentSize.y; }
  float GetPosXofTail() const override { return tileRenderer ? tileRenderer->EndPosition().x : 0; }
  void LoseEffect() override {}
  Vec2 GetSizeRender() const override { return contentSize; }
  float GetCompletePercent() const override { return isHit ? progress : 0; }
  void OnUnused() override;
  void OnCreated() override;

  // For hints: where the path is at a height of the world, and the arrow nearest to the end of its first
  // piece.
  float GetPosXByY(float y) const;
  int GetLastArrowOfFirstSegIdx() const;
  const std::vector<Ref<SceneObject>>& Arrows() const { return arrows; }

 private:
  bool IsComplete() const { return progress >= 1; }
  float LaneX(int lane) const { return contentSize.x * float(lane); }  // in its own units
  void BuildMesh();
  void UpdateCollider();
  void PlaceArrows(const LineMesh& strip);
  void PlaceArrow(size_t index, Vec2 place, float rotation);
  void OutlinePath(const LineMesh& strip);
  void AddTurn(size_t vertex, Vec2 before, Vec2 margin);
  void UpdateProgress();
  void EndHitEffect();
  void CompleteTile();

  Ref<BonusScoreInLongTile> scoreBonus;
  Ref<HitArea> polygonCollider2D;  // the whole path; it lies behind the heads of all tiles
  Ref<SlideTileRenderer> tileRenderer, holdRenderer;
  Ref<LineRenderer> lineRenderer;  // along the path
  Ref<LineRenderer> line;          // around the touch area, to look at it
  Ref<ParticleSystem> holdEffect;  // at the end of the fill
  Ref<SceneObject> firstArrow;     // the mark of the place that is judged, until the tile is pressed
  Vec2 offsetFirstArrow;
  std::vector<Ref<SceneObject>> arrows;        // one at least; more are made as they are needed
  std::vector<Ref<ParticleSystem>> particles;  // of each arrow, or none

  // Set from afar: in lanes, and the share of a piece.
  float scaleWidth = 1, modOffsetX = 0.6f, modOffsetY = 0.2f, modPercentY = 0.125f;
  float distanFillNoteWithTouch = 1.25f;  // the fill goes that far above the finger, in world units

  std::vector<int> intSegLane;  // the lane of each of its notes
  std::vector<Vec2> linePoints;
  bool shouldUpdateEffect = false;  // the fill follows the finger
  bool hasExited = false;           // the finger has left, or all is filled
  float progress = 0;               // the filled share, in steps of 0.001
  size_t idxParticle = 0;           // the arrow that the fill reaches next
  std::optional<int> finger;
  Vec2 posScreen;  // where it is
};
