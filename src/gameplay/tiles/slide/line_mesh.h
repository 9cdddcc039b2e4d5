#pragma once

#include "engine/draw/geometry.h"
#include "engine/draw/sprite.h"
#include "game.h"

// Turns a path into a flat strip of even width, cut off at a height. Each point of the path becomes a
// cross-section of two vertices, the left one first. Along the strip the picture has three parts: its first
// rows lie on the first piece, one row in the middle on all that follows, and its last rows close the end.
class LineMesh {
 public:
  // ---- How it looks

  std::vector<Vec2> points;  // the path, from the bottom up
  std::vector<Colour> pointColors;
  bool repeat = false;  // the colours begin anew where there are more points; else the last one goes on
  float width = 10, scaleWidth = 1;
  float limitY = 0;  // where it is cut off; 0: not at all
  Ref<Sprite> sprite;
  float alpha = 1;
  float uvOffsetY =
      0;  // the middle row of the picture, from 0 at the bottom to 1; 0: all rows run along the path
  float offsetY = 0;                      // how much of the strip the closing rows take; 0: the last piece
  float limitTopY = 0, limitBottomY = 0;  // what `limitedPoints` leaves out at both ends

  // ---- What came of it

  Geometry mesh;
  std::vector<Vec2> meshPoints;     // the path as it is drawn
  std::vector<Vec2> limitedPoints;  // the same without its ends
  Vec2 endPosition;

  void Reserve(size_t pointCount);  // memory for such a path
  // All of it is made anew, in the same memory.
  void Build();
  void Build2();  // for a path that is filled to its end: it isn't closed by the last rows
  void SetAlpha(float alpha);
  Colour GetColorByIndex(size_t index) const;

 private:
  void Clear();
  bool IsCut(size_t point) const;
  void AddEndCap(size_t point);
  void AddVertex(Vec2 place, Colour colour, float row);
  void UpdateLast(Vec2 place, Colour colour, float row);
  void SetSection(size_t first, Vec2 place, Colour colour, float row);
  void AddTriangles();
  void CalcLimitedPoints();
};
