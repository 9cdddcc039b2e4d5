/*
 * Decodes picture files to RGBA pixels, keeps them in textures and writes them as PNG. The size is
 * read from the header alone, so a texture can exist before its picture is decoded; the pixels
 * then wait in Coming, read by a background task or by whoever needs them first, and TakeComing
 * moves them into the texture. Pixels may be held premultiplied, so that flag has to travel with
 * them, and Pixels undoes it for its callers.
 */
#include "engine/draw/texture.h"

#include <SDL_image.h>

#include "engine/draw/device.h"
#include "engine/draw/texture_data.h"
#include "engine/files/files.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

constexpr int kLongestSide = 8192;
// However small its file is, a picture never takes more than this to decode.
constexpr int kMostPicturePixels = 4096 * 4096;
constexpr int kMostJpegScans = 100;  // of a JPEG, each over the whole picture; usual are ten

constexpr std::string_view kPngFileMark = "\x89PNG\r\n\x1a\n";

// Four bytes for each pixel, row after row. A light below 0 means that it wasn't measured yet.
struct Picture {
  int width = 0, height = 0;
  std::string bytes;
  bool isPremultiplied = false;
  float light = -1;
};

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// A PNG with nothing but its picture: texts and profiles can unpack to gigabytes. It always has an end, as
// the decoder goes on beyond the data until it finds one.
std::string BarePng(std::string_view file) {
  // The length is given because the literal begins with zero bytes, where it would otherwise end.
  constexpr std::string_view kEnd("\0\0\0\0IEND\xae\x42\x60\x82", 12);
  std::string png(file.substr(0, 8));
  file.remove_prefix(png.size());
  while (file.size() >= kEnd.size()) {
    // A chunk is its data and 12 bytes more, for length, kind and checksum: the header's 13 bytes
    // make 25. The length is stored with its highest byte first.
    size_t length = kEnd.size();
    for (int i = 0; i < 4; ++i) length += size_t(uint8_t(file[i])) << (24 - 8 * i);
    // A chunk that claims more than is left ends the copy, and the end mark is still added.
    if (length > file.size()) break;
    const std::string_view kind = file.substr(4, 4);
    if (kind == "IHDR" || kind == "PLTE" || kind == "tRNS" || kind == "IDAT") png += file.substr(0, length);
    file.remove_prefix(length);
  }
  return png += kEnd;
}

std::optional<Picture> DecodePicture(std::string_view file) {
  Picture pixels;
  // Comes before decoding, so that the limits hold before memory is taken for the pixels.
  if (!ReadPictureSize(file, pixels.width, pixels.height)) return {};
  // The view below points into this string, so it has to live until the picture is loaded.
  const std::string png = file.starts_with(kPngFileMark) ? BarePng(file) : "";
  if (!png.empty()) file = png;
  static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);
  (void)formats;
  const Surface loaded(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1));
  if (!loaded) return {};
  pixels.width = loaded->w;
  pixels.height = loaded->h;
  pixels.bytes.resize(size_t(loaded->w) * size_t(loaded->h) * 4);
  // This surface has no memory of its own: the blit writes straight into the picture's bytes,
  // which must not be resized while it lives.
  const Surface bytes(SDL_CreateRGBSurfaceWithFormatFrom(pixels.bytes.data(), loaded->w, loaded->h, 32,
                                                         loaded->w * 4, SDL_PIXELFORMAT_RGBA32));
  // Copies alpha as it is; blending would mix the picture with the empty pixels below.
  SDL_SetSurfaceBlendMode(loaded.get(), SDL_BLENDMODE_NONE);
  if (!bytes || SDL_BlitSurface(loaded.get(), nullptr, bytes.get(), nullptr)) return {};
  return pixels;
}

// The same for whoever will draw it: what the graphics card needs is done here, away from the main thread.
std::optional<Picture> DecodeForDrawing(std::string_view file) {
  std::optional<Picture> picture = DecodePicture(file);
  // Measured before the colours are multiplied, as that darkens whatever is partly transparent.
  if (picture) picture->light = MeasureLight(picture->bytes);
  if (picture && Device::IsOpen()) {
    Premultiply(picture->bytes);
    picture->isPremultiplied = true;
  }
  return picture;
}

}  // namespace

// Read once, by whoever comes first.
struct Texture::Coming {
  std::string file;  // its bytes
  std::once_flag once;
  std::optional<Picture> picture;
  // Lets IsComing ask from another thread without waiting. It is set only after the picture is in
  // place.
  std::atomic<bool> isRead = false;

  std::optional<Picture>& Read() {
    // Whoever comes second waits here until the first is done, so nobody sees half a picture. The
    // file's bytes are given up with the decoding.
    std::call_once(once, [this] {
      picture = DecodeForDrawing(std::exchange(file, {}));
      isRead = true;
    });
    return picture;
  }
};

void Premultiply(std::string& pixels) {
  auto* const bytes = reinterpret_cast<uint8_t*>(pixels.data());
  for (size_t i = 0; i + 3 < pixels.size(); i += 4) {
    const unsigned alpha = bytes[i + 3];
    if (alpha == 255) continue;
    // Adding 127 rounds to the nearest: 200 at an alpha of 128 becomes 100.
    for (size_t c = i; c < i + 3; ++c) bytes[c] = uint8_t((bytes[c] * alpha + 127) / 255);
  }
}

void Unpremultiply(std::string& pixels) {
  auto* const bytes = reinterpret_cast<uint8_t*>(pixels.data());
  for (size_t i = 0; i + 3 < pixels.size(); i += 4) {
    const unsigned alpha = bytes[i + 3];
    // At an alpha of 0 the colour is lost and there is nothing to divide by. Elsewhere some
    // exactness is lost: the 100 above comes back as 199, not 200.
    if (alpha == 0 || alpha == 255) continue;
    for (size_t c = i; c < i + 3; ++c)
      bytes[c] = uint8_t(std::min(255u, (bytes[c] * 255 + alpha / 2) / alpha));
  }
}

bool ReadPictureSize(std::string_view file, int& width, int& height) {
  // Reads 0 beyond the end, so a file that is cut short needs no tests of its own.
  const auto byte = [&file](size_t at) { return at < file.size() ? int(uint8_t(file[at])) : 0; };
  const auto big = [&byte](size_t at) { return byte(at) << 8 | byte(at + 1); };
  const auto little = [&byte](size_t at) { return byte(at) | byte(at + 1) << 8; };
  width = height = 0;
  if (file.starts_with(kPngFileMark)) {
    // The sides have four bytes each, highest first. The upper two must be 0, as no size within
    // the limit needs them, and the lower two are the value.
    if (file.substr(8).substr(0, 8).ends_with("IHDR") && big(16) == 0 && big(20) == 0) {
      width = big(18);
      height = big(22);
    }
  } else if (file.starts_with("\xff\xd8")) {
    // As the decoder reads it: it leaps over what stands between the marks, and the first scan ends the
    // header.
    int mark = 0;
    for (size_t at = 2; at + 1 < file.size() && mark != 0xda;) {
      mark = byte(at) == 0xff ? byte(at + 1) : -1;
      // The frame header, in any coding but those marks that mean something else.
      if (mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc) {
        if (width > 0) return false;  // a second one
        // The height stands before the width, after the mark, the length and one more byte.
        height = big(at + 5);
        width = big(at + 7);
      }
      const bool hasLength = mark > 1 && mark < 0xff && !(mark >= 0xd0 && mark <= 0xd7);
      // A length counts its own two bytes but not the mark: 17 means going on by 19. Between marks
      // and over fill bytes it goes one byte at a time.
      at += mark == -1 || mark == 0xff ? 1 : hasLength ? 2 + size_t(big(at + 2)) : 2;
    }
    int scans = 0;
    // Counts over the whole file, beyond the first scan at which the walk above ended.
    for (size_t at = 0; (at = file.find("\xff\xda", at)) != file.npos; at += 2) ++scans;
    if (scans > kMostJpegScans) return false;
  } else if (file.starts_with("RIFF") && file.substr(0, 12).ends_with("WEBP")) {
    const std::string_view kind = file.size() > 30 ? file.substr(12, 4) : "";
    if (kind == "VP8 ") {
      width = little(26) & 0x3fff;
      height = little(28) & 0x3fff;
    } else if (kind == "VP8L") {
      // Both sides share these bits, 14 for each and stored less one: 799 stands for 800.
      const int bits = little(21) | little(23) << 16;
      width = (bits & 0x3fff) + 1;
      height = (bits >> 14 & 0x3fff) + 1;
    } else if (kind == "VP8X") {
      width = (little(24) | byte(26) << 16) + 1;
      height = (little(27) | byte(29) << 16) + 1;
    }
  }
  // The sides are tested first, which keeps their product within an int.
  return width > 0 && height > 0 && width <= kLongestSide && height <= kLongestSide &&
         width * height <= kMostPicturePixels;
}

// The pixels must be width * height * 4 bytes. Gives an empty string if it fails.
std::string EncodePng(int width, int height, std::string_view pixels) {
  const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<char*>(pixels.data()), width, height,
                                                           32, width * 4, SDL_PIXELFORMAT_RGBA32));
  // PNG never takes more than the pixels themselves, a little for each row and its fixed parts.
  std::string png(pixels.size() + pixels.size() / 100 + size_t(height) * 16 + 4096, '\0');
  SDL_RWops* const out = SDL_RWFromMem(png.data(), int(png.size()));
  // The 0 keeps the stream open, as its position afterwards is the length of the PNG.
  const bool written = surface && out && IMG_SavePNG_RW(surface.get(), out, 0) == 0;
  png.resize(written ? size_t(SDL_RWtell(out)) : 0);
  if (out) SDL_RWclose(out);
  return png;
}

Texture::Texture(int width, int height)
    : width_(std::clamp(width, 1, kLongestSide)),
      height_(std::clamp(height, 1, kLongestSide)),
      data_(std::make_unique<Data>()) {}

Texture::~Texture() {
  EmptyRefs();
  Device::Forget(*data_);
}

Texture& Texture::Make(int width, int height, std::string pixels) {
  Texture& texture = KeepAsset(std::make_unique<Texture>(width, height));
  texture.SetPixels(std::move(pixels));
  return texture;
}

Texture* Texture::Decode(std::string_view file) {
  std::optional<Picture> pixels = DecodePicture(file);
  return pixels ? &Make(pixels->width, pixels->height, std::move(pixels->bytes)) : nullptr;
}

// The shared picture carries the result from the background to the second function. The callback
// runs for a failure as well, with an empty reference.
void Texture::DecodeLater(std::string file, std::function<void(Ref<Texture>)> done, Ref<Tracked> owner) {
  const auto picture = std::make_shared<std::optional<Picture>>();
  RunInBackground([file = std::move(file), picture] { *picture = DecodeForDrawing(file); },
                  [picture, done = std::move(done)] {
                    Ref<Texture> texture;
                    if (*picture) {
                      texture = Make((*picture)->width, (*picture)->height, std::move((*picture)->bytes));
                      // Set after Make, which resets both by way of SetPixels.
                      texture->data_->isPremultiplied = (*picture)->isPremultiplied;
                      texture->data_->light = (*picture)->light;
                    }
                    done(texture);
                  },
                  std::move(owner));
}

// Also false when the picture is read but not yet taken: then TakeComing has nothing to wait for.
bool Texture::IsComing() const {
  return data_->coming && !data_->coming->isRead;
}

void Texture::TakeComing() const {
  // Taken out first, so this happens once. If the background task hasn't begun, the picture is
  // decoded right here; if it is at work, this waits.
  const std::shared_ptr<Coming> coming = std::exchange(data_->coming, nullptr);
  if (!coming) return;
  std::optional<Picture>& picture = coming->Read();
  // The texture already has the size from the header, so a picture of another size is refused.
  // Empty pixels of the promised size take its place, with a light of 0 so that it isn't measured
  // again.
  const bool isWhole = picture && picture->width == width_ && picture->height == height_;
  if (!isWhole) LogError("Can't read " + data_->file);
  data_->pixels =
      isWhole ? std::move(picture->bytes) : std::string(size_t(width_) * size_t(height_) * 4, '\0');
  data_->isPremultiplied = isWhole && picture->isPremultiplied;
  data_->light = isWhole ? picture->light : 0;
}

void Texture::SetPixels(std::string pixels) {
  // Too few bytes are filled up with zeros and too many are cut off.
  pixels.resize(size_t(width_) * size_t(height_) * 4);
  // Drops a picture still on its way, which would otherwise replace these pixels later. The file
  // is forgotten for the same reason: it no longer shows what the texture holds.
  data_->coming.reset();
  data_->pixels = std::move(pixels);
  data_->isPremultiplied = false;
  data_->light = -1;
  data_->file.clear();
  data_->changedFrom = 0;
  data_->changedTo = height_;
}

// Asks memory first, then the graphics card, then the file; if none has them, the pixels are all
// zero.
std::string Texture::Pixels() const {
  TakeComing();
  if (!data_->pixels.empty()) {
    std::string pixels = data_->pixels;
    if (data_->isPremultiplied) Unpremultiply(pixels);
    return pixels;
  }
  if (data_->handle) return Device::Read(*this);
  std::string pixels;
  if (!data_->file.empty()) {
    const std::optional<std::string> file = ReadFile(data_->file);
    std::optional<Picture> read = file ? DecodePicture(*file) : std::nullopt;
    if (read && read->width == width_ && read->height == height_) pixels = std::move(read->bytes);
  }
  pixels.resize(size_t(width_) * size_t(height_) * 4);
  return pixels;
}

std::string Texture::ToPng() const {
  return EncodePng(width_, height_, Pixels());
}

RenderTexture& RenderTexture::Make(int width, int height) {
  std::unique_ptr<RenderTexture> made(new RenderTexture(width, height));
  made->data_->isTarget = true;
  return KeepAsset(std::move(made));
}

namespace {
// Holds either finished bytes or just the size, with or without a picture that is still coming.
struct DecodedPicture {
  std::string file;
  Picture picture;
  std::shared_ptr<void> coming;
};
}  // namespace

// From any thread.
std::shared_ptr<void> TextureLoader::Decode(const std::string& path) {
  std::optional<std::string> file = ReadFile(path);
  if (!file) return nullptr;
  auto decoded = std::make_shared<DecodedPicture>();
  decoded->file = path;
  // Away from the main thread waiting does no harm, so the picture is decoded at once.
  if (Device::IsOpen() && !IsMainThread()) {
    std::optional<Picture> picture = DecodeForDrawing(*file);
    if (!picture) return nullptr;
    decoded->picture = std::move(*picture);
    return decoded;
  }
  if (!ReadPictureSize(*file, decoded->picture.width, decoded->picture.height)) return nullptr;
  // With no device open the size is enough; Pixels reads the file if anyone asks.
  if (!Device::IsOpen()) return decoded;
  const auto coming = std::make_shared<Texture::Coming>();
  coming->file = std::move(*file);
  // The task shares ownership, so the texture may go before it is done.
  RunInBackground([coming] { coming->Read(); });
  decoded->coming = coming;
  return decoded;
}

std::unique_ptr<Texture> TextureLoader::Finish(std::shared_ptr<void> from) {
  DecodedPicture& decoded = *std::static_pointer_cast<DecodedPicture>(from);
  auto texture = std::make_unique<Texture>(decoded.picture.width, decoded.picture.height);
  // SetPixels clears the flag, the light, the file and the coming picture, so it has to run before
  // they are set.
  if (!decoded.picture.bytes.empty()) texture->SetPixels(std::move(decoded.picture.bytes));
  texture->data_->isPremultiplied = decoded.picture.isPremultiplied;
  texture->data_->light = decoded.picture.light;
  texture->data_->file = decoded.file;
  texture->data_->coming = std::static_pointer_cast<Texture::Coming>(decoded.coming);
  return texture;
}

float TextureLoader::Light(const Texture& texture) {
  // First, as the coming picture may bring its light along. Otherwise it is measured once, from
  // pixels that are not premultiplied, and kept.
  texture.TakeComing();
  float& light = texture.data_->light;
  if (light < 0) light = MeasureLight(texture.Pixels());
  return light;
}

namespace {
[[maybe_unused]] const bool texturesLoad = RegisterAssetLoader(
    typeid(Texture), {{".png", ".jpg", ".jpeg", ".webp"}, TextureLoader::Decode, TextureLoader::Finish});
}

}  // namespace engine
