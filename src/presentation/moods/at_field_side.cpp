/*
 * Puts its object at a horizontal place between the field's two borders, at the first frame and
 * again after each calculation of the lane size.
 */
#include "presentation/moods/at_field_side.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(AtFieldSide) {
  field("side", &AtFieldSide::side);
}

void AtFieldSide::OnFirstFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnLaneSizeCalculated.Add(this, &AtFieldSide::Place);
  Place();
}

void AtFieldSide::Place() {
  const GamePlayCore& field = *GamePlayCore::GetInstance(false);
  // Lerp needs a share from 0 to 1: side -1 gives 0, side 0 gives 0.5, the middle.
  OrvHelpers::SetX(object(), Lerp(field.left->Position().x, field.right->Position().x, (side + 1) / 2));
}
