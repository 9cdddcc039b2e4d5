/*
 * Puts pictures together into larger ones. Grid copies rows of bytes; ThemeIcon and Sheet paint
 * with cairo, through Draw, onto a surface that uses the bytes of the Pixels they return. Those
 * bytes must therefore stay in place while the surface lives, and it is finished before they are
 * handed back.
 */
#include "kit/content/sheet.h"

#include <cairo.h>

#include "kit/content/fault.h"

namespace kit {
namespace {

constexpr int kSheetGap = 12, kLabel = 18;

// `x` and `y` are the upper left corner of the scaled picture. The state is saved and restored, so
// that neither shift nor scale reaches the next call.
void Draw(cairo_t* context, const Pixels& pixels, double x, double y, double scale) {
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(const_cast<uint8_t*>(pixels.bytes.data()), CAIRO_FORMAT_ARGB32,
                                          pixels.width, pixels.height, pixels.width * 4);
  cairo_save(context);
  // The shift comes before the scale; the other way round, x and y would be scaled too.
  cairo_translate(context, x, y);
  cairo_scale(context, scale, scale);
  cairo_set_source_surface(context, surface, 0, 0);
  cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_GOOD);
  cairo_paint(context);
  cairo_restore(context);
  cairo_surface_destroy(surface);
}

}  // namespace

// Needs at least one picture and one column. The first picture sets the size that the others must
// have.
Pixels Grid(const std::vector<Picture>& pictures, int columns) {
  const int width = pictures.front().pixels.width, height = pictures.front().pixels.height;
  // Rounds the rows up: 7 pictures in 3 columns take (7 + 2) / 3 = 3 rows. Cells left over stay
  // transparent, as the bytes begin as zeros.
  Pixels grid(columns * width, int((pictures.size() + size_t(columns) - 1) / size_t(columns)) * height);
  for (size_t i = 0; i < pictures.size(); ++i) {
    const Pixels& pixels = pictures[i].pixels;
    if (pixels.width != width || pixels.height != height)
      throw Fault(pictures[i].name, "it differs in size from the others of its sheet");
    // Picture 4 of 3 columns goes to row 4 / 3 = 1 and column 4 % 3 = 1, both counted from 0.
    for (int y = 0; y < height; ++y)
      std::memcpy(grid.Row(int(i) / columns * height + y) + size_t(int(i) % columns * width) * 4,
                  pixels.Row(y), size_t(width) * 4);
  }
  return grid;
}

Pixels ThemeIcon(const Pixels* room, const Pixels* tile) {
  constexpr int kWidth = 168, kHeight = 208;
  constexpr double kRadius = 32, kAboveRoom = 0.75;  // the share of what is cut off
  constexpr double kTileHeight = 92, kAloneHeight = 148;
  constexpr double kTileX = 124, kTileY = 52;  // its middle, where both are there
  Pixels icon(kWidth, kHeight);
  cairo_surface_t* surface = cairo_image_surface_create_for_data(icon.bytes.data(), CAIRO_FORMAT_ARGB32,
                                                                 kWidth, kHeight, kWidth * 4);
  cairo_t* context = cairo_create(surface);
  // y grows downwards, so the arcs run lower right, lower left, upper left, upper right. cairo
  // joins them by straight lines, which makes a rounded rectangle.
  for (int corner = 0; corner < 4; ++corner) {
    const double x = corner == 0 || corner == 3 ? kWidth - kRadius : kRadius;
    const double y = corner < 2 ? kHeight - kRadius : kRadius;
    cairo_arc(context, x, y, kRadius, corner * M_PI / 2, (corner + 1) * M_PI / 2);
  }
  cairo_clip(context);
  if (room) {
    // The room fills the width, and what is too high is cut off, three quarters of it above: at
    // 168 x 288 there are 80 pixels too many, so it starts at -60 and loses 20 below.
    const double scale = double(kWidth) / room->width;
    Draw(context, *room, 0, (kHeight - room->height * scale) * kAboveRoom, scale);
  }
  if (tile) {
    // With a room the tile is smaller and sits to the upper right; alone it is larger and in the
    // middle. A tile 46 high over a room is doubled to 92, its top at 52 - 46 = 6.
    const double height = room ? kTileHeight : kAloneHeight, scale = height / tile->height;
    const double x = room ? kTileX : kWidth / 2, y = room ? kTileY : kHeight / 2;
    Draw(context, *tile, x - tile->width * scale / 2, y - height / 2, scale);
  }
  cairo_destroy(context);
  // Finishing makes cairo write what is still pending into the bytes of `icon`.
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);
  return icon;
}

Pixels Sheet(const std::vector<Picture>& pictures, int columns, int cellWidth, int cellHeight,
             const Picture* back) {
  const int rows = int((pictures.size() + size_t(columns) - 1) / size_t(columns));
  // A gap stands before the first cell and behind each one: 3 columns of 100 are 12 + 3 * 112 =
  // 348 wide.
  Pixels sheet(kSheetGap + columns * (cellWidth + kSheetGap),
               kSheetGap + rows * (cellHeight + kLabel + kSheetGap));
  cairo_surface_t* surface = cairo_image_surface_create_for_data(sheet.bytes.data(), CAIRO_FORMAT_ARGB32,
                                                                 sheet.width, sheet.height, sheet.width * 4);
  cairo_t* context = cairo_create(surface);
  cairo_set_source_rgb(context, 0.106, 0.086, 0.22);
  cairo_paint(context);
  if (back) {
    const Pixels& pixels = back->pixels;
    // The larger factor covers the sheet both ways; what sticks out is cut off equally on opposite
    // sides.
    const double scale = std::max(double(sheet.width) / pixels.width, double(sheet.height) / pixels.height);
    Draw(context, pixels, (sheet.width - pixels.width * scale) / 2,
         (sheet.height - pixels.height * scale) / 2, scale);
  }
  cairo_select_font_face(context, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
  cairo_set_font_size(context, 12);
  for (size_t i = 0; i < pictures.size(); ++i) {
    const Pixels& pixels = pictures[i].pixels;
    const double x = kSheetGap + double(i % size_t(columns)) * (cellWidth + kSheetGap);
    const double y = kSheetGap + double(i / size_t(columns)) * (cellHeight + kLabel + kSheetGap);
    // The 1.0 keeps small pictures from growing. One of 200 x 100 in a cell of 100 x 100 is halved
    // and gets 25 pixels above and below.
    const double scale =
        std::min({1.0, double(cellWidth) / pixels.width, double(cellHeight) / pixels.height});
    Draw(context, pixels, x + (cellWidth - pixels.width * scale) / 2,
         y + (cellHeight - pixels.height * scale) / 2, scale);
    cairo_text_extents_t extents;
    cairo_text_extents(context, pictures[i].name.c_str(), &extents);
    // A name wider than its cell starts at the cell's left edge and runs on to the right.
    cairo_move_to(context, x + std::max(0.0, (cellWidth - extents.width) / 2), y + cellHeight + kLabel - 5);
    cairo_set_source_rgb(context, 0.65, 0.62, 0.79);
    cairo_show_text(context, pictures[i].name.c_str());
  }
  cairo_destroy(context);
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);
  return sheet;
}

}  // namespace kit
