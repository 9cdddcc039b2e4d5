/*
 * Draws a song as a row of bars around a middle line, with lights on top. Listen puts it into
 * waiting, where a single light runs along a flat line; Open hands over the heights and sparks.
 * OnFrame moves the two progress values on, and Draw only reads them.
 */
#include "imports/song_outline.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"

DESCRIBE(SongOutline) {
  base<Graphic>();
  field("light", &SongOutline::light).Required();
  field("sparkColour", &SongOutline::sparkColour);
}

namespace {

constexpr float kRun = 1.2f, kOpening = 0.25f;  // seconds for the way along the line, and to open
constexpr float kLine = 4, kRunningLight = 72, kSpark = 22;

void AddLight(Geometry& lights, const Sprite& light, Vec2 middle, float size, Colour32 colour) {
  lights.AddQuad({middle.x - size / 2, middle.y - size / 2, size, size}, light.Uv(), colour);
}

}  // namespace

void SongOutline::Listen() {
  outline_.clear();
  sparks_.clear();
  run_ = open_ = 0;
  isOpening_ = false;
}

void SongOutline::Open(std::vector<float> outline, std::vector<float> sparks) {
  outline_ = std::move(outline);
  sparks_ = std::move(sparks);
  // open_ isn't reset here. Listen has to come before the next song, or its outline appears
  // already opened.
  isOpening_ = true;
}

void SongOutline::OnFrame() {
  const float step = Time().DeltaTime();
  // The remainder is kept at the end of the line, so the light runs evenly: at 0.9, a frame of
  // 0.24 s adds 0.2 and leads to 0.1.
  run_ = std::fmod(run_ + step / kRun, 1.0f);
  if (isOpening_) open_ = std::min(open_ + step / kOpening, 1.0f);
}

void SongOutline::Draw(Painter& painter, const Affine& place, float alpha) {
  const Rect rect = RectOf(object()).Local();
  const float middle = rect.y + rect.height / 2;
  const auto heightAt = [&](float share) {
    // A share of 1 would point just past the last part, hence the limit. With no outline the index
    // is meaningless and isn't used.
    const size_t part = std::min(size_t(share * float(outline_.size())), outline_.size() - 1);
    // In a rect 104 high, a part of 0.6 that is half open is 4 + 0.5 * 0.6 * 100 = 34 high.
    return outline_.empty() ? kLine : kLine + open_ * outline_[part] * (rect.height - kLine);
  };

  Geometry shape, lights;
  // At least one part, so that the waiting line is drawn whole and without gaps.
  const size_t parts = std::max<size_t>(outline_.size(), 1);
  const float width = rect.width / float(parts), gap = parts > 1 ? width * 0.25f * open_ : 0;
  for (size_t i = 0; i < parts; ++i) {
    const float height = heightAt((float(i) + 0.5f) / float(parts));
    shape.AddQuad({rect.x + width * float(i), middle - height / 2, width - gap, height}, {0, 0, 1, 1},
                  colour);
  }
  if (!isOpening_) AddLight(lights, *light, {rect.x + run_ * rect.width, middle}, kRunningLight, sparkColour);
  for (const float spark : sparks_) {
    const float top = middle + heightAt(spark) / 2;
    AddLight(lights, *light, {rect.x + spark * rect.width, top}, kSpark * open_, sparkColour);
  }
  // Two calls, because the bars have no texture and the lights use that of their sprite.
  painter.Draw(shape, place, nullptr, material.Get(), Colour(1, 1, 1, alpha));
  painter.Draw(lights, place, light->texture.Get(), material.Get(), Colour(1, 1, 1, alpha));
}
