/*
 * Writes pixels as a PNG into a string, by way of cairo. For a Picture, its pivot, border and
 * perUnit then go in as JSON, in a text chunk of the PNG, so the file stays an ordinary image.
 */
#include "kit/content/picture.h"

#include <cairo.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/data/json.h"

namespace kit {

std::string ToPng(const Pixels& pixels) {
  // cairo only reads the pixels here.
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(const_cast<uint8_t*>(pixels.bytes.data()), CAIRO_FORMAT_ARGB32,
                                          pixels.width, pixels.height, pixels.width * 4);
  std::string png;
  // cairo hands the file over in pieces, in order, so appending them is enough.
  const auto append = [](void* to, const unsigned char* bytes, unsigned int size) {
    static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), size);
    return CAIRO_STATUS_SUCCESS;
  };
  const cairo_status_t status = cairo_surface_write_to_png_stream(surface, append, &png);
  cairo_surface_destroy(surface);
  if (status != CAIRO_STATUS_SUCCESS) throw std::runtime_error(cairo_status_to_string(status));
  return png;
}

std::string ToPng(const Picture& picture) {
  using engine::Json;
  std::string png = ToPng(picture.pixels);
  const auto& [left, bottom, right, top] = picture.border;
  const Json description = Json::Object({{"pivot", Json::Array({picture.pivot[0], picture.pivot[1]})},
                                         {"border", Json::Array({left, bottom, right, top})},
                                         {"perUnit", picture.perUnit}});
  // A text chunk behind the file's head: its length, then kind and bytes, then their check sum.
  constexpr size_t kHead = 33;
  // The length 11 keeps the zero that ends the keyword; without it the string would stop there.
  const std::string text = std::string("tEXtsprite\0", 11) + description.Dump();
  // PNG wants the highest byte first: 258 becomes 0, 0, 1, 2.
  const auto number = [](uint32_t value) {
    return std::string({char(value >> 24), char(value >> 16), char(value >> 8), char(value)});
  };
  // The sum covers kind and data, but not the length.
  const uLong sum = crc32(0, reinterpret_cast<const Bytef*>(text.data()), uInt(text.size()));
  // The length counts the data alone, hence without the 4 bytes of the kind.
  return png.insert(kHead, number(uint32_t(text.size() - 4)) + text + number(uint32_t(sum)));
}

}  // namespace kit
