#pragma once

#include <string>
#include <string_view>

#include "engine/data/math.h"

namespace engine {

// The portrait view that the game draws, in rendered pixels from the lower left. Its shape is fixed at the
// start; a window of any other shape shows it between bars.
Vec2 ScreenSize();
Vec2 FullScreenSize();  // the same before SetRenderSize changed it
Rect SafeArea();        // without notches and rounded corners
float DotsPerInch();    // of rendered pixels
float DisplayRefreshRate();

// Draws with fewer pixels, or more, and scales the picture to the window's view.
void SetRenderSize(int width, int height);
// What a run without a window says of itself. Without a safe area all of it is safe; without a window size
// the window is as large as the screen.
void SetFakeScreen(Vec2 size, Rect safeArea = {}, float dotsPerInch = 320, Vec2 window = {});
void SetWindowTitle(std::string_view title);

// A point of the window, from its upper left and in its own units, as a screen point.
Vec2 WindowToScreen(Vec2 point);

// Draws all cameras as a frame would and writes the picture as a PNG file; works without a window too.
bool SaveScreenshot(const std::string& path);

}  // namespace engine
