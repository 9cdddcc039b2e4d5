/*
 * Plays a short tile by a stroke in the direction that the note's velocity holds. OnPointerDown
 * remembers the finger, OnDrag measures its way and either hits the tile or reports a wrong
 * stroke, and OnPointerUp forgets the finger. Lane keys go around all this through OnHit.
 */
#include "gameplay/tiles/short/tile_flick.h"

#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/tiles/start/tile_start.h"
#include "ui/fitting/orv_helpers.h"

using Norq::GameConfig::GameConfigManager;

DESCRIBE(TileFlick) {
  base<TileShort>();
  field("flickAnim", &TileFlick::flickAnim).Required();
}

// Any velocity but the three listed means up, 98 included.
TileFlick::Direction TileFlick::GetNoteDirection(const Cantrel::NoteData& note) {
  switch (note.velocity) {
    case 96: return Direction::DOWN;
    case 97: return Direction::LEFT;
    case 99: return Direction::RIGHT;
    default: return Direction::UP;
  }
}

const char* TileFlick::ToAnimationName(Direction direction) {
  switch (direction) {
    case Direction::LEFT: return "arrow_left";
    case Direction::RIGHT: return "arrow_right";
    case Direction::UP: return "arrow_top";
    case Direction::DOWN: return "arrow_bot";
  }
  return "none";
}

// On a diagonal the one that comes next against the clock counts.
TileFlick::Direction TileFlick::CalculateSwipeDirection(Vec2 way) {
  // The factor turns radians into degrees. A way of (3, 4) is at about 53 and counts as up; (-3,
  // -1) is at about -162 and counts as left. Left comes last because its range lies on both sides
  // of 180.
  const float angle = std::atan2(way.y, way.x) * 57.29578f;
  if (angle >= -45 && angle < 45) return Direction::RIGHT;
  if (angle >= 45 && angle < 135) return Direction::UP;
  return angle >= -135 && angle < -45 ? Direction::DOWN : Direction::LEFT;
}

void TileFlick::OnCreated() {
  TileShort::OnCreated();
  const auto& feature = GameConfigManager::Shared().FeatureConfig->WavyAndFlickNote;
  if (flickAnim) flickAnim->Play(ToAnimationName(Direction::UP));
  // With 0, any movement at all is long enough.
  minSwipeDistance = feature.IsEnabled() ? feature.Config()->FlickNoteDistance : 0;
}

void TileFlick::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  // The look is copied before the base's Setup, so that the size and alpha set there have the last
  // word.
  if (sprite && TileStart::Picture()) {
    SpriteRendereExtensions::CopyProperties(*sprite, *TileStart::Picture());
    sprite->object().SetLocalPosition({});
  }
  TileShort::Setup(std::move(note), setup);
  // A stroke from the tile's last use must not play the new note.
  stroke.reset();
  if (!flickAnim) return;
  flickAnim->object().SetActive(true);
  flickAnim->Play(ToAnimationName(GetNoteDirection(*noteData)));
}

void TileFlick::OnHit(const Touch& touch) {
  if (IsLaneKey(touch.finger)) TileShort::OnHit(touch);
}

void TileFlick::OnPointerDown(const Touch& touch) {
  TileShort::OnPointerDown(touch);
  // Another finger can take over only until the first one has been seen to move. After that the
  // stroke belongs to its finger until that is lifted.
  if (!stroke || !stroke->start) stroke = {touch.finger, {}, false};
}

// A finger that has stayed since the last note doesn't play this one.
void TileFlick::OnDrag(const Touch& touch) {
  if (isHit || !stroke || stroke->isOver || stroke->finger != touch.finger) return;
  // The way is measured from the first drag, not from the press, so that first call always ends at
  // the check below.
  if (!stroke->start) stroke->start = touch.position;
  const Vec2 way = touch.position - *stroke->start;
  // The test for no way at all is needed when minSwipeDistance is 0: a zero vector has the angle 0
  // and would pass for a stroke to the right.
  if (way == Vec2() || way.Length() < minSwipeDistance) return;
  if (CalculateSwipeDirection(way) == GetNoteDirection(*noteData)) {
    // The hit counts where the stroke began, not where it was recognised.
    Hit(touch.camera ? touch.camera->ToWorld(*stroke->start) : touch.World());
  } else {
    // One wrong stroke settles it: the finger has to be lifted before the tile can be tried again.
    stroke->isOver = true;
    if (OnTileHit_Wrong) OnTileHit_Wrong(*this, touch.World());
  }
}

void TileFlick::OnPointerUp(const Touch& touch) {
  TileShort::OnPointerUp(touch);
  if (stroke && stroke->finger == touch.finger) stroke.reset();
}

void TileFlick::DoHitEffect(Vec3 worldPosition) {
  TileShort::DoHitEffect(worldPosition);
  if (flickAnim) flickAnim->object().SetActive(false);
}

void TileFlick::OnUnused() {
  if (flickAnim) flickAnim->object().SetActive(false);
}
