#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/draw/texture.h"

namespace engine {

// Loads the pictures that a scene's or template's file names, and those of the templates it names, and sends
// them to the graphics card, without holding up a frame. `done` gets them all in a later frame; they stay as
// long as somebody holds them.
void LoadPicturesOf(const std::string& file, std::function<void(std::vector<Ref<Texture>>)> done);

}  // namespace engine
