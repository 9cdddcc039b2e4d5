/*
 * Sizes the backdrop sprites on the first frame and again whenever the field reports its lane
 * size.
 */
#include "gameplay/field_backdrop.h"

#include "core/ui/fitting/orv_helpers.h"
#include "engine/data/describe.h"
#include "gameplay/game_play_core.h"

DESCRIBE(FieldBackdrop) {
  field("room", &FieldBackdrop::room);
  field("line", &FieldBackdrop::line);
  field("laneLines", &FieldBackdrop::laneLines);
}

void FieldBackdrop::OnFirstFrame() {
  GamePlayCore::Instance()->OnLaneSizeCalculated.Add(this, &FieldBackdrop::LayOut);
  LayOut();
}

void FieldBackdrop::LayOut() {
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  const float width = 4 * field->tileSizeX, height = 2 * field->cam->size;
  if (room && room->sprite) {
    const Vec2 size = room->sprite->Size();
    // The larger ratio wins, so the room covers the view undistorted and may stick out on one
    // axis.
    room->object().SetLocalScale(std::max(width / size.x, height / size.y));
  }
  if (line) OrvHelpers::SetSizeX(line.Get(), width);
  for (size_t i = 0; i < laneLines.size(); ++i) {
    if (!laneLines[i]) continue;
    laneLines[i]->size = {laneLines[i]->LocalBounds().width, height};
    // Indexes 0, 1 and 2 give -1, 0 and 1 tile widths: the borders between four lanes.
    laneLines[i]->object().SetLocalPosition({(float(i + 1) - 2) * field->tileSizeX, 0});
  }
}
