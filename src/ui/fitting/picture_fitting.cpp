/*
 * Sizes pictures and sprites by the room they are given. VImage works on the four corners that the
 * Image beside it hands over, and asks that Image to refresh when it is switched on or off. The
 * two Fit components size one rectangle by another, and SpriteAspect sets a local scale from the
 * scales and bounds it finds. Work that has to wait for a layout goes through Later, which calls
 * the same method again or for the first time after a short delay.
 */
#include "ui/fitting/picture_fitting.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"

using Orvane::SpriteAspect;
using Orvane::SpriteAspectType;

DESCRIBE_ENUM(VImage::FillType) {
  value("Strecth", VImage::FillType::Strecth);
  value("Fill", VImage::FillType::Fill);
  value("Fit", VImage::FillType::Fit);
}
DESCRIBE(VImage) {
  field("fillType", &VImage::fillType);
  field("alignX", &VImage::alignX);
  field("alignY", &VImage::alignY);
}
DESCRIBE(FitWidthAspect) {
  field("target", &FitWidthAspect::target);
  field("me", &FitWidthAspect::me);
  field("meGroup", &FitWidthAspect::meGroup);
  field("nativeSizeTarget", &FitWidthAspect::nativeSizeTarget);
}
DESCRIBE(FitPosPreserveAspect) {
  field("myRect", &FitPosPreserveAspect::myRect).Required();
  field("targetRect", &FitPosPreserveAspect::targetRect).Required();
  method("Fit", &FitPosPreserveAspect::Fit);
  method("DelayToFit", &FitPosPreserveAspect::DelayToFit);
}
DESCRIBE_ENUM(SpriteAspectType) {
  value("WidthControlHeight", SpriteAspectType::WidthControlHeight);
  value("HeightControlWidth", SpriteAspectType::HeightControlWidth);
  value("FitParent", SpriteAspectType::FitParent);
  value("EnvelopParent", SpriteAspectType::EnvelopParent);
}
DESCRIBE(SpriteAspect) {
  field("_aspectType", &SpriteAspect::_aspectType);
  field("_offset", &SpriteAspect::_offset);
}
DESCRIBE(CutoffMaskImage) {
  base<Image>();
}

namespace {
constexpr float kRetry = 0.1f, kFitLater = 0.25f;  // seconds

// Each action passed here captures its component as a bare pointer, so it must not outlive the
// owner named with it.
void Later(Component& owner, float seconds, std::function<void()> action) {
  CallLater(seconds, std::move(action), {.owner = owner, .id = {}, .gameTime = true});
}
}  // namespace

void VImage::Redraw() {
  if (Image* image = object().Get<Image>()) image->Refresh();
}

void VImage::Rewrite(Geometry& geometry) {
  const Image* image = object().Get<Image>();
  // Corners 0 and 2 are read below as opposite ones, which holds only for a simple picture of four
  // vertices; other geometry stays as it came, and so does that of Strecth.
  if (!image || !image->sprite || image->style.mode != SpriteMode::Simple || geometry.vertices.size() != 4)
    return;
  const Rect whole = RectOf(object()).Local(), picture = image->sprite->rect;
  if (whole.width <= 0 || whole.height <= 0 || picture.width <= 0 || picture.height <= 0) return;
  const Vec2 room{whole.width, whole.height}, align{alignX, alignY}, own{picture.width, picture.height};
  const float across = room.x / own.x, up = room.y / own.y;
  if (fillType == FillType::Fit) {
    // The smaller factor keeps both sides inside. A picture of 100 by 100 in a room of 200 by 100
    // has factors 2 and 1, is drawn at 100 by 100, and with alignX 0.5 starts 50 from the left.
    const Vec2 drawn = own * std::min(across, up);
    const Vec2 corner = Vec2{whole.x, whole.y} + (room - drawn) * align;
    for (Geometry::Vertex& v : geometry.vertices) v.position = corner + drawn * v.place;
  } else if (fillType == FillType::Fill) {
    const float scale = std::max(across, up);
    // The share of the picture that shows on each axis; the larger factor gives 1 on its own axis.
    // With factors 2 and 1 it is 1 across and 0.5 up, so alignY 0.5 shows the heights from 0.25 to
    // 0.75.
    const Vec2 share{across / scale, up / scale};
    const Vec2 from = geometry.vertices[0].uv, to = geometry.vertices[2].uv;  // opposite corners
    for (Geometry::Vertex& v : geometry.vertices) {
      const Vec2 seen = share * v.place + (Vec2{1, 1} - share) * align;
      // Going between the corners' own uv keeps a picture that fills just a part of its texture
      // within that part.
      v.uv = from + (to - from) * seen;
    }
  }
}

void FitWidthAspect::OnChange() {
  if (!target || !me) return;
  const Vec2 room = target->Size();
  const bool isKnown = room.x > 0 && room.y > 0;
  if (meGroup) meGroup->alpha = isKnown ? 1 : 0;
  // Without a size yet, it tries again every kRetry seconds until target has one.
  if (!isKnown) return Later(*this, kRetry, [this] { OnChange(); });
  if (room.x <= room.y) {
    me->SetWidth(room.x);
  } else if (nativeSizeTarget.y > 0) {
    // The native shape at the height of the room: 400 by 200 in a room 100 high gives a width of
    // 200.
    me->SetWidth(nativeSizeTarget.x * room.y / nativeSizeTarget.y);
  }
}

void FitPosPreserveAspect::Fit() {
  if (!myRect || !targetRect) return;
  const Vec2 room = targetRect->Size();
  const float side = std::min(room.x, room.y);
  myRect->SetSize({side, side});
  myRect->object().SetLocalPosition({});
}

// The size of targetRect is read when the delay is over, not at the call.
void FitPosPreserveAspect::DelayToFit() {
  Later(*this, kFitLater, [this] { Fit(); });
}

void SpriteAspect::OnEnabled() {
  Later(*this, kRetry, [this] { UpdateTransform(); });
}

void SpriteAspect::UpdateTransform() {
  const Vec2 local = object().LocalScale(), world = object().Scale();
  // All four are divisors in the two helpers below.
  if (local.x == 0 || local.y == 0 || world.x == 0 || world.y == 0) return;
  // Gives the local height at which both world scales are equal for this width. With local 2, 3
  // and world 4, 3 the scale above is 2, 1; width 2 gives 3 * 1 * 4/3 = 4, and the world scale
  // becomes 4, 4.
  const auto heightFor = [&](float width) { return local.y * (width / local.x) * (world.x / world.y); };
  const auto widthFor = [&](float height) { return local.x * (height / local.y) * (world.y / world.x); };
  if (_aspectType == SpriteAspectType::WidthControlHeight) {
    LogInfo("LocalScale: " + ToText(local.x) + ", " + ToText(local.y));
    LogInfo("LossyScale: " + ToText(world.x) + ", " + ToText(world.y));
    return object().SetLocalScale({local.x, heightFor(local.x)});
  }
  if (_aspectType == SpriteAspectType::HeightControlWidth) {
    return object().SetLocalScale({widthFor(local.y), local.y});
  }
  const SpriteRenderer* own = object().Get<SpriteRenderer>();
  const SpriteRenderer* above = object().parent() ? object().parent()->Get<SpriteRenderer>() : nullptr;
  if (!own || !above) return;
  const Rect size = own->Bounds(), room = above->Bounds();
  if (size.width <= 0 || size.height <= 0) return;
  const bool isWide = size.width > size.height, isTall = size.height > size.width;
  Vec2 scale;
  // Its own shape alone picks the side to measure by. A square is neither wide nor tall and goes
  // by height in both types.
  if (_aspectType == SpriteAspectType::FitParent ? isWide : isTall) {
    scale.x = room.width / size.width * local.x;
    scale.y = heightFor(scale.x);
  } else {
    scale.y = room.height / size.height * local.y;
    scale.x = widthFor(scale.y);
  }
  // The two types that go by a single side have returned before this, so _offset doesn't touch
  // them.
  object().SetLocalScale(scale - _offset);
}

void CutoffMaskImage::Draw(Painter& painter, const Affine& place, float alpha) {
  // The mask is turned for this image alone; the second call turns it back for whatever is drawn
  // next.
  painter.TurnMask();
  Image::Draw(painter, place, alpha);
  painter.TurnMask();
}
