#pragma once

#include "engine/data/math.h"

namespace engine {

// The portrait view that the game draws, in rendered pixels from the lower left. Its shape is fixed at the
// start; a window of any other shape shows it between bars.
Vec2 ScreenSize();
Rect SafeArea();      // without notches and rounded corners
float DotsPerInch();  // of rendered pixels
Vec2 DisplaySize();   // of the display or window itself
float DisplayRefreshRate();

// Draws with fewer pixels (or more) and scales the picture to the window. The shape stays that of the
// window's view unless the size has another one.
void SetRenderSize(int width, int height);
// Sets what a run without a window says of itself; without a safe area all of it is safe.
void SetFakeScreen(Vec2 size, Rect safeArea = {}, float dotsPerInch = 320);

// A point of the window (from its upper left, in the window's own units) as a screen point.
Vec2 WindowToScreen(Vec2 point);

// Draws all cameras as a frame would and writes the picture as a PNG file; works without a window too.
bool SaveScreenshot(const std::string& path);

}  // namespace engine
