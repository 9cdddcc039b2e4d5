#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/geometry.h"
#include "engine/draw/material.h"
#include "engine/object/object.h"

namespace engine {

class Painter;

// The names of the sorting layers of this run, the lowest first. "Default" is always there.
void SetSortingLayers(std::vector<std::string> names);
const std::vector<std::string>& SortingLayers();

enum class MaskRule : uint8_t { None, Inside, Outside };  // of sprite masks

// Something that cameras draw. What lies in front: the higher sorting layer, then the higher order, then
// the smaller world z, then the newer one. A canvas is one renderer, so it takes its place as a whole.
class Renderer : public Component {
 public:
  Renderer();
  ~Renderer() override;

  int sortingOrder = 0;
  const std::string& SortingLayer() const;
  void SetSortingLayer(std::string_view name);  // an unknown one is logged and "Default"
  int SortingLayerIndex() const;

  Ref<Material> material;  // shared; none is plain
  // A material that only this renderer has: a copy of the shared one, made on the first call.
  Material& OwnMaterial();

  // What it covers in the world now.
  Rect Bounds() const { return BoundsAt(WorldAffine(object())); }
  // The same for a given place of its object. Cameras leave out what lies outside their view.
  virtual Rect BoundsAt(const Affine& world) const = 0;
  // Called for each camera that sees it; `world` is where its object stands.
  virtual void Draw(Painter& painter, const Affine& world) = 0;

  // Whether a camera drew it in the last frame.
  bool WasSeen() const;

 private:
  friend class Frame;
  int layer_ = -1;   // none: "Default"
  uint64_t serial_;  // in the order of creation
  size_t slot_;      // in the list of all
  int64_t seenFrame_ = -1;
  Ref<Material> own_;
};

}  // namespace engine
