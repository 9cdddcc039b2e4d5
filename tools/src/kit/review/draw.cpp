/*
 * Paints a song as one SVG string in rows of 15 seconds, with the lanes and their tiles above and
 * the loudness of the mixed sound below. The song is played once, then shapes are appended to
 * `out_` in painting order: what comes later covers what came before, so the tiles end up on top.
 * Places given in ticks go through `At`, which finds the row and the spot in it, while the waves
 * count samples instead.
 */
#include <algorithm>
#include <cmath>

#include "engine/data/text.h"
#include "kit/review/check.h"
#include "kit/songs/mix.h"

namespace songs {
namespace {

// A second is 1500 / 15 = 100 units wide. The four lanes take 4 * 18 = 72 of a row's 150 units,
// and the waves stand below them.
constexpr double kRowSeconds = 15, kWidth = 1500, kRowHeight = 150, kLaneHeight = 18, kTop = 30;

class Drawing {
 public:
  explicit Drawing(const Song& song) : song_(song) {}

  std::string Draw() {
    Mix mix = Play(song_);
    int rows = int(std::ceil(song_.Length() / kRowSeconds));
    double height = kTop + rows * kRowHeight;
    out_ = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + Text(kWidth) + "\" height=\"" +
           Text(height) + "\" viewBox=\"0 0 " + Text(kWidth) + " " + Text(height) +
           "\"><rect width=\"100%\" height=\"100%\" fill=\"#0E0B1F\"/>";
    Word(8, 20, song_.file, "#F6F1E7", 16);
    for (int row = 0; row < rows; ++row) {
      for (int lane = 0; lane < 5; ++lane) {
        Box(0, Y(row) + lane * kLaneHeight, kWidth, 1, "#2C2459");
      }
    }
    // The tiny start value keeps `Wave` from dividing by zero when the melody is silent. Both
    // waves are scaled by the melody's peak, so their heights can be compared.
    float highest = 1e-6f;
    for (float value : mix.melody.left) highest = std::max(highest, std::abs(value));
    Wave(mix.melody, highest, "#FFC857");
    Wave(mix.rest, highest, "#9B6BFF");
    for (uint32_t beat : song_.strongBeats)
      At(beat, [&](double x, double y) { Box(x, y, 1, kLaneHeight * 4, "#2C2459"); });
    for (const Section& section : song_.sections) {
      At(section.tick, [&](double x, double y) { Box(x - 2, y - 14, 3, kRowHeight - 20, "#FF6B6B"); });
    }
    for (const Chord& chord : song_.harmony) {
      At(chord.from, [&](double x, double y) { Word(x + 2, y - 3, chord.name, "#A79FC9", 10); });
    }
    for (const Tile& tile : song_.tiles) Draw(tile);
    return out_ + "</svg>";
  }

 private:
  static std::string Text(double value) { return engine::ToText(value, 1); }
  static double Y(int row) { return kTop + 16 + row * kRowHeight; }

  void Box(double x, double y, double width, double height, const std::string& colour) {
    out_ += "<rect x=\"" + Text(x) + "\" y=\"" + Text(y) + "\" width=\"" + Text(width) + "\" height=\"" +
            Text(height) + "\" fill=\"" + colour + "\"/>";
  }
  void Word(double x, double y, const std::string& text, const std::string& colour, int size) {
    out_ += "<text x=\"" + Text(x) + "\" y=\"" + Text(y) + "\" fill=\"" + colour + "\" font-size=\"" +
            std::to_string(size) + "\" font-family=\"Quicksand\">" + text + "</text>";
  }
  template <class Do>
  void At(uint32_t tick, Do&& draw) {
    // A tick at 20 s falls in row int(20 / 15) = 1, at x = (20 - 15) * 100 = 500 and y = 30 + 16 +
    // 150 = 196.
    double seconds = song_.PlaceOf(tick);
    int row = int(seconds / kRowSeconds);
    draw((seconds - row * kRowSeconds) * kWidth / kRowSeconds, Y(row));
  }

  void Draw(const Tile& tile) {
    // The first match wins, so a supporting tile keeps its colour whatever its kind, and a flick
    // hides the kind too.
    const char* colour = tile.support                   ? "#9B6BFF"
                         : tile.flick                   ? "#FF6B6B"
                         : tile.kind == TileKind::Slide ? "#FFC857"
                         : tile.kind == TileKind::Run   ? "#FF4D7E"
                         : tile.kind == TileKind::Big   ? "#FFFFFF"
                         : tile.covered                 ? "#FF4D7E"
                                                        : "#3DE0D0";
    double length = (song_.PlaceOf(tile.off) - song_.PlaceOf(tile.on)) * kWidth / kRowSeconds;
    At(tile.on, [&](double x, double y) {
      // Lane 0 is the lowest of the four, hence 3 - lane.
      Box(x, y + (3 - tile.lane) * kLaneHeight + 2, length, kLaneHeight - 3, colour);
      // The partner lies two lanes on, wrapping round: lane 3 goes with (3 + 2) % 4 = 1.
      if (tile.pair) Box(x, y + (3 - (tile.lane + 2) % 4) * kLaneHeight + 2, length, kLaneHeight - 3, colour);
    });
    for (const Tile::Point& point : tile.path) {
      At(point.tick,
         [&](double x, double y) { Box(x - 3, y + (3 - point.lane) * kLaneHeight + 5, 7, 7, "#FFC857"); });
    }
  }

  // The strongest sample of each pixel.
  void Wave(const sound::Stereo& sound, float highest, const char* colour) {
    // The samples in 15 / 1500 s, so each bar stands for 10 ms.
    size_t step = size_t(kRowSeconds * sound::kRate / kWidth);
    for (size_t i = 0; (i + 1) * step < sound.size(); ++i) {
      float peak = 0;
      for (size_t k = i * step; k < (i + 1) * step; ++k) peak = std::max(peak, std::abs(sound.left[k]));
      int row = int(double(i) / kWidth);
      double height = peak / highest * 44;
      Box(double(i) - row * kWidth, Y(row) + 4 * kLaneHeight + 54 - height, 1, height, colour);
    }
  }

  const Song& song_;
  std::string out_;
};

}  // namespace

std::string Draw(const Song& song) {
  return Drawing(song).Draw();
}

}  // namespace songs
