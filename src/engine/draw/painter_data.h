#pragma once

#include <vector>

#include "engine/draw/device.h"
#include "engine/draw/painter.h"

namespace engine {

// Upright, from -1 to 1 on both axes of the view.
struct Box {
  float left = 1e30f, bottom = 1e30f, right = -1e30f, top = -1e30f;

  void Add(Vec2 p) {
    left = std::min(left, p.x);
    bottom = std::min(bottom, p.y);
    right = std::max(right, p.x);
    top = std::max(top, p.y);
  }
  void Add(const Box& b) {
    Add(Vec2{b.left, b.bottom});
    Add(Vec2{b.right, b.top});
  }
  // Boxes that only share an edge don't.
  bool Overlaps(const Box& b) const {
    return left < b.right && b.left < right && bottom < b.top && b.bottom < top;
  }
  bool Holds(const Box& b) const {
    return b.left >= left && b.right <= right && b.bottom >= bottom && b.top <= top;
  }
};

// What is beyond it isn't seen. What lies less than so far from a soft side fades towards it.
struct SoftBox : Box {
  float softLeft = 0, fadeLeft = 0, softRight = 0, fadeRight = 0;

  bool IsSoft() const { return fadeLeft > 0 || fadeRight > 0; }
  float ShareAt(float x) const {
    const float left = fadeLeft > 0 ? (x - softLeft) / fadeLeft : 1,
                right = fadeRight > 0 ? (softRight - x) / fadeRight : 1;
    return std::clamp(std::min(left, right), 0.0f, 1.0f);
  }
};

// Everything that is painted in one picture. It keeps its memory from one to the next.
struct Painter::Data {
  // Triangles that were painted together.
  struct Item {
    Box box;
    uint32_t firstIndex, indexCount;
    int next = -1;  // within the same call
  };
  struct Call {
    DeviceCall state;
    Box box;
    int firstItem, lastItem;
  };

  std::vector<DeviceVertex> vertices;
  std::vector<uint32_t> indices;  // as painted
  std::vector<Item> items;
  std::vector<Call> calls;
  std::vector<DevicePass> passes;

  // What the device gets.
  std::vector<uint32_t> sortedIndices;
  std::vector<DeviceCall> deviceCalls;

  // Of the camera that is being painted.
  Affine view;
  Vec2 eye;
  std::vector<SoftBox> clips;
  size_t masks = 0;  // how many are open
  uint8_t stencilTest = 0, stencilValue = 0;
  Geometry scratch, scratch2;

  void Clear();
  void BeginPass(const Camera& camera, const Rect& viewport);
  void EndPass();
  // Puts the indices of each call side by side.
  void Finish();

  Affine ToView(const Affine& world) const;
  void Add(const Geometry& geometry, const Affine& world, const Texture* texture, Colour32 tint,
           DeviceCall state, bool additive = false, float white = 0);
  bool AddInBands(const Geometry& geometry, const Affine& world, const Texture* texture, Colour32 tint,
                  const DeviceCall& state, bool additive, float white, const Box& box);
  // Finds the call for the triangles from this index on.
  void Place(uint32_t firstIndex, const Box& box, const DeviceCall& state);
};

}  // namespace engine
