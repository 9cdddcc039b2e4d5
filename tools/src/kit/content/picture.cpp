#include "kit/content/picture.h"

#include <cairo.h>

#include <stdexcept>

namespace kit {

std::string ToPng(const Pixels& pixels) {
  // cairo only reads the pixels here.
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(const_cast<uint8_t*>(pixels.bytes.data()), CAIRO_FORMAT_ARGB32,
                                          pixels.width, pixels.height, pixels.width * 4);
  std::string png;
  const auto append = [](void* to, const unsigned char* bytes, unsigned int size) {
    static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), size);
    return CAIRO_STATUS_SUCCESS;
  };
  const cairo_status_t status = cairo_surface_write_to_png_stream(surface, append, &png);
  cairo_surface_destroy(surface);
  if (status != CAIRO_STATUS_SUCCESS) throw std::runtime_error(cairo_status_to_string(status));
  return png;
}

}  // namespace kit
