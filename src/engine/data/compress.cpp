#include "engine/data/compress.h"

#include <lzma.h>
#include <zip.h>
#include <zlib.h>

namespace engine {
namespace {

constexpr size_t kPiece = 64 << 10;

int WindowBits(Packing packing) {
  return packing == Packing::Deflate ? -MAX_WBITS : packing == Packing::Zlib ? MAX_WBITS : MAX_WBITS + 16;
}

std::string PackLzma(std::string_view bytes) {
  lzma_options_lzma options;
  lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
  lzma_stream stream = LZMA_STREAM_INIT;
  if (lzma_alone_encoder(&stream, &options) != LZMA_OK) throw std::bad_alloc();
  stream.next_in = reinterpret_cast<const uint8_t*>(bytes.data());
  stream.avail_in = bytes.size();
  std::string out;
  char piece[kPiece];
  lzma_ret result = LZMA_OK;
  while (result == LZMA_OK) {
    stream.next_out = reinterpret_cast<uint8_t*>(piece);
    stream.avail_out = sizeof piece;
    result = lzma_code(&stream, LZMA_FINISH);
    out.append(piece, sizeof piece - stream.avail_out);
  }
  lzma_end(&stream);
  return out;
}

std::optional<std::string> UnpackLzma(std::string_view bytes, size_t limit) {
  lzma_stream stream = LZMA_STREAM_INIT;
  if (lzma_alone_decoder(&stream, UINT64_MAX) != LZMA_OK) return std::nullopt;
  stream.next_in = reinterpret_cast<const uint8_t*>(bytes.data());
  stream.avail_in = bytes.size();
  std::string out;
  char piece[kPiece];
  lzma_ret result = LZMA_OK;
  while (result == LZMA_OK && out.size() <= limit) {
    stream.next_out = reinterpret_cast<uint8_t*>(piece);
    stream.avail_out = sizeof piece;
    result = lzma_code(&stream, LZMA_FINISH);
    out.append(piece, sizeof piece - stream.avail_out);
  }
  lzma_end(&stream);
  if (result != LZMA_STREAM_END || out.size() > limit) return std::nullopt;
  return out;
}

}  // namespace

std::string Pack(std::string_view bytes, Packing packing) {
  if (packing == Packing::Lzma) return PackLzma(bytes);
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, WindowBits(packing), 8, Z_DEFAULT_STRATEGY) !=
      Z_OK) {
    throw std::bad_alloc();
  }
  std::string out(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(out.data());
  stream.avail_out = uInt(out.size());
  deflate(&stream, Z_FINISH);
  out.resize(stream.total_out);
  deflateEnd(&stream);
  return out;
}

std::optional<std::string> Unpack(std::string_view bytes, Packing packing, size_t limit) {
  if (packing == Packing::Lzma) return UnpackLzma(bytes, limit);
  z_stream stream{};
  if (inflateInit2(&stream, WindowBits(packing)) != Z_OK) return std::nullopt;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  std::string out;
  char piece[kPiece];
  int result = Z_OK;
  while (result == Z_OK && out.size() <= limit) {
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    result = inflate(&stream, Z_NO_FLUSH);
    out.append(piece, sizeof piece - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || out.size() > limit) return std::nullopt;
  return out;
}

std::optional<std::map<std::string, std::string>> UnpackZip(std::string_view bytes, size_t limit) {
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
  if (!source) return std::nullopt;
  zip_t* opened = zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, nullptr);
  if (!opened) {
    zip_source_free(source);
    return std::nullopt;
  }
  const std::unique_ptr<zip_t, void (*)(zip_t*)> archive(opened, [](zip_t* a) { zip_discard(a); });
  std::map<std::string, std::string> files;
  const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    const std::string name = zip_get_name(archive.get(), i, 0);
    if (name.ends_with('/')) continue;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive.get(), i, 0),
                                                                 zip_fclose);
    if (!file) return std::nullopt;
    std::string& content = files[name];
    char piece[kPiece];
    zip_int64_t read;
    while ((read = zip_fread(file.get(), piece, sizeof piece)) > 0) {
      if (size_t(read) > limit) return std::nullopt;
      limit -= size_t(read);
      content.append(piece, size_t(read));
    }
    if (read < 0) return std::nullopt;
  }
  return files;
}

}  // namespace engine
