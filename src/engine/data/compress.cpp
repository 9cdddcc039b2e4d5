/*
 * Packs and unpacks bytes with zlib and liblzma, and zip archives with libzip. Pack and Unpack
 * each set up a coder and leave the loop to Run. PackZip and UnpackZip work in memory, WriteZip on
 * the disk. Unpacking answers none for damaged input; packing in memory throws when it fails.
 */
#include "engine/data/compress.h"

#include <lzma.h>
#include <zip.h>
#include <zlib.h>

namespace engine {
namespace {

constexpr size_t kPiece = 64 << 10;
// For the dictionary of an LZMA file, which says itself how large that is: the largest that packers make is
// 64 MB.
constexpr uint64_t kLzmaMemory = uint64_t(65) << 20;

// zlib takes the container from the number: -15 for bare deflate, 15 for zlib, 31 for gzip. Lzma
// has no number here, and the callers branch off before.
int WindowBits(Packing packing) {
  return packing == Packing::Deflate ? -MAX_WBITS : packing == Packing::Zlib ? MAX_WBITS : MAX_WBITS + 16;
}

// Feeds a coder the bytes and takes what it gives, up to its end or just over the limit. Both libraries say 0
// while there is more to come and 1 at the end.
static_assert(LZMA_OK == 0 && LZMA_STREAM_END == 1 && Z_OK == 0 && Z_STREAM_END == 1);
// Unfinished input doesn't loop for ever: a coder that gets no further reports an error, which is
// neither 0 nor 1. The limit is tested after each piece, so out can grow past it by up to 64 KiB
// before the answer is false. Bytes after the coder's end stay unread and don't count as damage.
template <class Stream, class Code>
bool Run(Stream& stream, std::string_view bytes, size_t limit, std::string& out, Code code) {
  stream.next_in = const_cast<uint8_t*>(reinterpret_cast<const uint8_t*>(bytes.data()));
  stream.avail_in = decltype(stream.avail_in)(bytes.size());
  uint8_t piece[kPiece];
  int result = 0;
  // Goes on at exactly the limit, as the coder may need one more call to report its end.
  while (result == 0 && out.size() <= limit) {
    stream.next_out = piece;
    stream.avail_out = sizeof piece;
    result = code(&stream);
    out.append(reinterpret_cast<const char*>(piece), sizeof piece - stream.avail_out);
  }
  return result == 1 && out.size() <= limit;
}

}  // namespace

std::string Pack(std::string_view bytes, Packing packing) {
  std::string out;
  bool done;
  if (packing == Packing::Lzma) {
    lzma_options_lzma options;
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_alone_encoder(&stream, &options) != LZMA_OK) throw std::bad_alloc();
    done = Run(stream, bytes, SIZE_MAX, out, [](lzma_stream* s) { return int(lzma_code(s, LZMA_FINISH)); });
    lzma_end(&stream);
  } else {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, WindowBits(packing), 8,
                     Z_DEFAULT_STRATEGY)) {
      throw std::bad_alloc();
    }
    done = Run(stream, bytes, SIZE_MAX, out, [](z_stream* s) { return deflate(s, Z_FINISH); });
    deflateEnd(&stream);
  }
  if (!done) throw std::bad_alloc();
  return out;
}

std::optional<std::string> Unpack(std::string_view bytes, Packing packing, size_t limit) {
  std::string out;
  bool done = false;
  if (packing == Packing::Lzma) {
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_alone_decoder(&stream, kLzmaMemory) != LZMA_OK) return std::nullopt;
    done = Run(stream, bytes, limit, out, [](lzma_stream* s) { return int(lzma_code(s, LZMA_FINISH)); });
    lzma_end(&stream);
  } else {
    z_stream stream{};
    if (inflateInit2(&stream, WindowBits(packing)) != Z_OK) return std::nullopt;
    done = Run(stream, bytes, limit, out, [](z_stream* s) { return inflate(s, Z_NO_FLUSH); });
    inflateEnd(&stream);
  }
  return done ? std::optional(std::move(out)) : std::nullopt;
}

std::optional<std::vector<ZipEntry>> UnpackZip(std::string_view bytes, size_t limit,
                                               const std::string& password, size_t most) {
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
  if (!source) return std::nullopt;
  // Until this succeeds the source is still ours to free; afterwards it belongs to the archive.
  zip_t* opened = zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, nullptr);
  if (!opened) {
    zip_source_free(source);
    return std::nullopt;
  }
  const std::unique_ptr<zip_t, void (*)(zip_t*)> archive(opened, zip_discard);
  if (!password.empty()) zip_set_default_password(opened, password.c_str());
  std::vector<ZipEntry> files;
  const zip_int64_t count = zip_get_num_entries(opened, 0);
  for (zip_int64_t i = 0; i < count && files.size() < most; ++i) {
    const std::string name = zip_get_name(opened, zip_uint64_t(i), 0);
    if (name.ends_with('/')) continue;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(opened, zip_uint64_t(i), 0),
                                                                 zip_fclose);
    if (!file) return std::nullopt;
    std::string& content = files.emplace_back(ZipEntry{name, {}}).bytes;
    char piece[kPiece];
    zip_int64_t read;
    while ((read = zip_fread(file.get(), piece, sizeof piece)) > 0) {
      // The limit counts down over all files, by the bytes really unpacked. With 100, a file of 60
      // leaves 40, and one of 50 after it gives none. Testing first keeps the unsigned difference
      // from wrapping.
      if (size_t(read) > limit) return std::nullopt;
      limit -= size_t(read);
      content.append(piece, size_t(read));
    }
    if (read < 0) return std::nullopt;
  }
  return files;
}

std::string PackZip(const std::vector<ZipEntry>& files, int level) {
  zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  if (!target) throw std::bad_alloc();
  zip_source_keep(target);  // it outlives the archive
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> kept(target, zip_source_free);
  zip_t* const archive = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
  if (!archive) throw std::bad_alloc();
  // The month stands in the bits from 5 up and the day below: 1 << 5 | 1 is 33, the first of
  // January. A fixed date with time 0 keeps the clock out of the output.
  constexpr zip_uint16_t kFirstDay = 1 << 5 | 1;  // of 1980
  for (const ZipEntry& file : files) {
    // Only points at the bytes; they are read in zip_close, so files must stay unchanged until
    // then.
    zip_source_t* const source = zip_source_buffer(archive, file.bytes.data(), file.bytes.size(), 0);
    const zip_int64_t index = zip_file_add(archive, file.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // Without ZIP_FL_OVERWRITE libzip refuses a name that is already there. A source that wasn't
    // taken over is still ours to free.
    if (index < 0) {
      zip_source_free(source);
      zip_discard(archive);
      throw std::invalid_argument("twice in one archive: " + file.name);
    }
    zip_set_file_compression(archive, zip_uint64_t(index), level ? ZIP_CM_DEFLATE : ZIP_CM_STORE,
                             zip_uint32_t(level));
    zip_file_set_dostime(archive, zip_uint64_t(index), 0, kFirstDay, 0);
  }
  if (zip_close(archive)) {
    zip_discard(archive);
    throw std::bad_alloc();
  }
  std::string bytes;
  zip_stat_t stat;
  // zip_close has written the archive into target, which is still here through the hold taken
  // above.
  if (zip_source_open(target) || zip_source_stat(target, &stat)) throw std::bad_alloc();
  bytes.resize(stat.size);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  return bytes;
}

bool WriteZip(const std::string& path, const std::vector<ZipFile>& files, const std::string& password) {
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (!archive) return false;
  bool isWhole = true;
  for (const ZipFile& file : files) {
    zip_source_t* source = zip_source_file(archive, file.path.c_str(), 0, -1);
    // Here a later file replaces an earlier one of the same name, where PackZip throws.
    const zip_int64_t index =
        source ? zip_file_add(archive, file.name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE) : -1;
    if (index < 0) {
      zip_source_free(source);
      isWhole = false;
    } else if (!password.empty()) {
      isWhole &= !zip_file_set_encryption(archive, zip_uint64_t(index), ZIP_EM_AES_256, password.c_str());
    }
  }
  // The files are read and the archive is written only in zip_close. After a failure above it is
  // discarded unwritten; a zip_close that fails leaves it open, so it is discarded as well.
  if (isWhole && !zip_close(archive)) return true;
  zip_discard(archive);
  return false;
}

}  // namespace engine
