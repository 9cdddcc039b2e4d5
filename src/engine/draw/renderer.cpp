/*
 * Keeps the list of all living renderers, the sorting layers of the run and each renderer's
 * material. Constructor and destructor enter and remove the renderer in Frame's list. A renderer
 * stores its layer as an index into the names, so the names should be set before the layers are
 * chosen.
 */
#include "engine/draw/renderer.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/draw/frame.h"

namespace engine {
namespace {

uint64_t renderersMade = 0;

struct Layers {
  std::vector<std::string> names{"Default"};
  int standard = 0;
};

}  // namespace

void SetSortingLayers(std::vector<std::string> names) {
  if (std::find(names.begin(), names.end(), "Default") == names.end()) names.insert(names.begin(), "Default");
  Layers& layers = PerRun<Layers>();
  // Must be found before the names are moved away.
  layers.standard = int(std::find(names.begin(), names.end(), "Default") - names.begin());
  layers.names = std::move(names);
}
const std::vector<std::string>& SortingLayers() {
  return PerRun<Layers>().names;
}

Renderer::Renderer() : serial_(++renderersMade), slot_(Frame::Renderers().size()) {
  Frame::Renderers().push_back(this);
}

Renderer::~Renderer() {
  std::vector<Renderer*>& all = Frame::Renderers();
  // The last renderer takes the freed place and learns its new slot, so removal needs no search.
  // The list's order changes thereby; serial_ still tells the age.
  all[slot_] = all.back();
  all[slot_]->slot_ = slot_;
  all.pop_back();
}

int Renderer::SortingLayerIndex() const {
  const Layers& layers = PerRun<Layers>();
  return layer_ >= 0 && layer_ < int(layers.names.size()) ? layer_ : layers.standard;
}
const std::string& Renderer::SortingLayer() const {
  return SortingLayers()[size_t(SortingLayerIndex())];
}
void Renderer::SetSortingLayer(std::string_view name) {
  const std::vector<std::string>& names = SortingLayers();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) LogWarning("There is no sorting layer " + std::string(name));
  layer_ = found == names.end() ? -1 : int(found - names.begin());
}

Material& Renderer::OwnMaterial() {
  // If `material` was replaced since the last call, the new one is copied and the old copy
  // dropped.
  if (!own_ || material != own_) {
    own_ = material ? Material::Copy(*material) : Material::Make(Shader::Plain);
    material = own_;
  }
  return *own_;
}

bool Renderer::WasSeen() const {
  return seenFrame_ == Frame::Number();
}

}  // namespace engine

DESCRIBE(engine::Renderer) {
  using engine::Renderer;
  property("sortingLayer", &Renderer::SortingLayer, &Renderer::SetSortingLayer).Alias("sortingLayerName");
  field("sortingOrder", &Renderer::sortingOrder);
  field("material", &Renderer::material);
}
