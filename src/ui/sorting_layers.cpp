#include "engine/draw/renderer.h"
#include "game.h"

// What scene files may name as a layer, the lowest first.
[[maybe_unused]] static const bool layersAreSet = AddStartStep(StartStage::ProgramEntered, [] {
  SetSortingLayers({"Default", "TopLayer"});
});
