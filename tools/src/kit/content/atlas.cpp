/*
 * Packs pictures onto pages of limited size and describes in JSON where each one lies. PackAtlas
 * first finds a spot for each picture, from the tallest to the lowest, with one Skyline for each
 * page. Only when all have a spot are the page sizes known, and then the pixels are copied.
 */
#include "kit/content/atlas.h"

#include <numeric>

#include "engine/data/json.h"
#include "kit/content/fault.h"

namespace kit {
namespace {

// Each picture's outermost pixels are repeated once around it, so that a stretched one doesn't mix with its
// neighbours.
constexpr int kFrame = 1;
// Room for the frame on both sides, so 2 pixels more in width and in height.
constexpr int kGap = 2 * kFrame;

// The free space of a page seen from above: for each column, how deep it is filled.
class Skyline {
 public:
  // The place where the picture lies highest; none when the page is full.
  std::optional<std::array<int, 2>> Place(int width, int height) {
    int bestX = -1, bestY = kPageHeight;
    for (size_t i = 0; i < steps_.size(); ++i) {
      const int x = steps_[i].x;
      // The steps are sorted by x, so those after this one would reach over the edge as well.
      if (x + width > kPageWidth) break;
      int y = 0;
      // The picture lies below the deepest step that it covers. With steps (0, 10) and (50, 4), a
      // width of 60 at x = 0 lies at 10, and a width of 30 at x = 50 lies at 4 and wins.
      for (size_t j = i; j < steps_.size() && steps_[j].x < x + width; ++j) y = std::max(y, steps_[j].y);
      if (y + height <= kPageHeight && y < bestY) bestX = x, bestY = y;
    }
    if (bestX < 0) return std::nullopt;
    Fill(bestX, width, bestY + height);
    return std::array{bestX, bestY};
  }
  int Depth() const {
    return std::max_element(steps_.begin(), steps_.end(), [](Step a, Step b) { return a.y < b.y; })->y;
  }

 private:
  struct Step {
    int x, y;
  };
  // Replaces the steps under the picture with its lower edge. The first picture, 30 wide and 20
  // high, turns (0, 0) into (0, 20) and (30, 0).
  void Fill(int x, int width, int y) {
    std::vector<Step> steps;
    int after = 0;  // the depth that goes on right of the picture
    for (const Step& step : steps_) {
      if (step.x <= x + width) after = step.y;
      if (step.x < x || step.x > x + width) steps.push_back(step);
    }
    steps.push_back({x, y});
    // A step at the page's edge would begin a column of no width.
    if (x + width < kPageWidth) steps.push_back({x + width, after});
    std::sort(steps.begin(), steps.end(), [](Step a, Step b) { return a.x < b.x; });
    steps_ = std::move(steps);
  }
  std::vector<Step> steps_{{0, 0}};
};

void Copy(const Pixels& from, Pixels& to, int x, int y) {
  for (int row = -kFrame; row < from.height + kFrame; ++row) {
    // The rows above and below the picture repeat its first and last one, which fills the corners
    // too.
    const uint8_t* source = from.Row(std::clamp(row, 0, from.height - 1));
    uint8_t* target = to.Row(y + row) + size_t(x) * 4;
    std::memcpy(target, source, size_t(from.width) * 4);
    // These two copies fill one pixel on each side, so they fit a kFrame of 1 only. The spot must
    // lie at least that far from the edge.
    std::memcpy(target - 4, source, 4);
    std::memcpy(target + size_t(from.width) * 4, source + size_t(from.width - 1) * 4, 4);
  }
}

}  // namespace

std::vector<AtlasPage> PackAtlas(const std::string& name, const std::vector<Picture>& pictures) {
  std::vector<size_t> order(pictures.size());
  std::iota(order.begin(), order.end(), size_t(0));
  std::stable_sort(order.begin(), order.end(),
                   [&](size_t a, size_t b) { return pictures[a].pixels.height > pictures[b].pixels.height; });

  struct Spot {
    size_t page;
    int x, y;
  };
  std::vector<Skyline> skylines;
  std::vector<Spot> spots(pictures.size());
  for (const size_t i : order) {
    const int width = pictures[i].pixels.width + kGap, height = pictures[i].pixels.height + kGap;
    // Must come before the search: a picture too big for an empty page would open new pages
    // without end.
    if (width > kPageWidth || height > kPageHeight)
      throw Fault(pictures[i].name, "with " + std::to_string(width - kGap) + " x " +
                                        std::to_string(height - kGap) +
                                        " pixels it fits no page of the atlas \"" + name + "\"");
    for (size_t page = 0;; ++page) {
      if (page == skylines.size()) skylines.emplace_back();
      const auto place = skylines[page].Place(width, height);
      if (!place) continue;
      // The spot is that of the picture itself, inside its frame.
      spots[i] = {page, (*place)[0] + kFrame, (*place)[1] + kFrame};
      break;
    }
  }

  std::vector<AtlasPage> pages;
  for (size_t page = 0; page < skylines.size(); ++page) {
    int width = 0;
    for (size_t i = 0; i < spots.size(); ++i)
      if (spots[i].page == page) width = std::max(width, spots[i].x + pictures[i].pixels.width + kFrame);
    const std::string file = name + (page ? "_" + std::to_string(page) : "");
    // Both sides are rounded up to a multiple of 4: 130 becomes 132.
    Pixels pixels((width + 3) / 4 * 4, (skylines[page].Depth() + 3) / 4 * 4);
    engine::Json sprites = engine::Json::Object();
    for (size_t i = 0; i < spots.size(); ++i) {
      if (spots[i].page != page) continue;
      const Picture& picture = pictures[i];
      Copy(picture.pixels, pixels, spots[i].x, spots[i].y);
      engine::Json sprite = engine::Json::Object();
      sprite.Set("rect",
                 engine::Json::Array({spots[i].x, spots[i].y, picture.pixels.width, picture.pixels.height}));
      sprite.Set("pivot", engine::Json::Array({picture.pivot[0], picture.pivot[1]}));
      sprite.Set("border", engine::Json::Array(
                               {picture.border[0], picture.border[1], picture.border[2], picture.border[3]}));
      sprite.Set("perUnit", picture.perUnit);
      sprites.Set(picture.name, std::move(sprite));
    }
    engine::Json list = engine::Json::Object();
    list.Set("page", "atlas/" + file + ".png");
    list.Set("sprites", std::move(sprites));
    pages.push_back({file, std::move(pixels), list.Dump()});
  }
  return pages;
}

}  // namespace kit
