/*
 * Marks with particles where the player should touch, above all when a lost game goes on. On a
 * wrong touch the lowest tiles are noted, and on continuing they are looked up again and their
 * places get the hints. A slide that was being held gets one hint on the perfect line instead.
 * ShowOn marks a single tile on request. Places and hints are matched by index, and places are
 * local unless SetPos is told otherwise.
 */
#include "presentation/effects/effect_touch_start.h"

#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/tiles/slide/slide_tile.h"
#include "playerdata/player_data_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(EffectTouchStart) {
  field("listEffectTouch", &EffectTouchStart::listEffectTouch);
}

namespace {

// One unit up its path.
Vec2 StartOf(const SlideTile& slide) {
  // The path is asked in world coordinates, then brought into the parent's, because PlaceOf
  // promises local places for slides as for other tiles.
  const float y = slide.Bottom() + 1;
  const Vec3 place(slide.GetPosXByY(y), y);
  const SceneObject* const parent = slide.object().parent();
  return (parent ? parent->ToLocal(place) : place).XY();
}

Vec2 PlaceOf(const TileBase& tile) {
  if (const auto* const slide = dynamic_cast<const SlideTile*>(&tile)) return StartOf(*slide);
  if (!tile.sprite) return {};
  // Half the picture's height above the tile's own position: at y 2 with a height of 3 this is
  // 3.5. A tile without a sprite gives (0, 0).
  return tile.object().LocalPosition().XY() + Vec2{0, tile.sprite->Bounds().height / 2};
}

}  // namespace

void EffectTouchStart::OnEnabled() {
  Stop();
  MessageBus::Hear(MessageBusType::RewardForContinueGame, this, &EffectTouchStart::ShowVideoRewardSuccess);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameEndClickWrong.Add(this, &EffectTouchStart::GameEndClickWrong);
  field->OnGameEndTileGoOutOfScreen.Add(this, &EffectTouchStart::GameEndTileGoOutOfScreen);
  field->OnTileHit_PointerDown.Add(this, &EffectTouchStart::OnTileHit_PointerDown);
  field->OnGameStart.Add(this, &EffectTouchStart::GameStarted);
  field->OnContinueGame.Add(this, &EffectTouchStart::OnGameContinue);
}

void EffectTouchStart::OnDisabled() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameEndClickWrong.Remove(this, &EffectTouchStart::GameEndClickWrong);
  field->OnGameEndTileGoOutOfScreen.Remove(this, &EffectTouchStart::GameEndTileGoOutOfScreen);
  field->OnTileHit_PointerDown.Remove(this, &EffectTouchStart::OnTileHit_PointerDown);
  field->OnGameStart.Remove(this, &EffectTouchStart::GameStarted);
  field->OnContinueGame.Remove(this, &EffectTouchStart::OnGameContinue);
}

// Uses the first hint and leaves the others as they are.
void EffectTouchStart::ShowOn(const TileBase& tile) {
  SetPos({PlaceOf(tile)}, false);
  Play(1);
}

void EffectTouchStart::Stop() {
  for (const Ref<ParticleSystem>& hint : listEffectTouch) {
    if (!hint) continue;
    hint->Stop();
    hint->object().SetActive(false);
  }
}

// The number of hints in the list limits how many tiles can be marked; a greater count is cut. An
// empty entry is skipped but keeps its index, so its place goes unmarked and the rest still match.
void EffectTouchStart::Play(size_t count) {
  for (size_t i = 0; i < std::min(count, listEffectTouch.size()); ++i) {
    if (!listEffectTouch[i]) continue;
    listEffectTouch[i]->object().SetActive(true);
    listEffectTouch[i]->Play();
  }
}

// World places keep the hint's own depth. Local ones are taken relative to the hint's parent, so
// they fit the tiles only where both parents share the same space.
void EffectTouchStart::SetPos(const std::vector<Vec2>& places, bool world) {
  for (size_t i = 0; i < std::min(places.size(), listEffectTouch.size()); ++i) {
    if (!listEffectTouch[i]) continue;
    SceneObject& hint = listEffectTouch[i]->object();
    if (world) {
      hint.SetPosition({places[i], hint.Position().z});
    } else {
      OrvHelpers::SetLocalPosition(hint, places[i].x, places[i].y);
    }
  }
}

// If there is no lose logic or it finds no tile, the former places are kept. That is why
// GameEndClickWrong calls this at the moment of loss: a later continue can fall back on them.
void EffectTouchStart::GetTileLowest() {
  const Ref<GamePlayLoseLogic> loseLogic = GamePlayLoseLogic::GetInstance(false);
  if (!loseLogic) return;
  std::vector<Ref<TileBase>> lowest = loseLogic->GetDualLowestTile();
  if (lowest.empty()) return;
  listTileLose = std::move(lowest);
  listPos.clear();
  for (const Ref<TileBase>& tile : listTileLose) listPos.push_back(PlaceOf(*tile));
}

void EffectTouchStart::GameEndClickWrong(TileBase&, Vec3) {
  GetTileLowest();
  Stop();
}

void EffectTouchStart::ShowEffectTouch(bool play) {
  Stop();
  if (!play) return;
  GetTileLowest();
  // Placed before they play, so no particles start at the old spot. If no tile was ever found,
  // listPos is empty and nothing is shown.
  SetPos(listPos, false);
  Play(listPos.size());
}

void EffectTouchStart::OnGameContinue() {
  // An option of 0 or more means the player is in the test; there, hints after a continue wait
  // until the tutorial is done.
  const bool isInTest = AbtestController::Instance()->GetOptionAb(ABName::AB_TUT_IMPROVEMENT) >= 0;
  if (!isInTest || PlayerDataService::Instance()->isTutorialDone()) {
    ShowEffectTouchOnContinue();
  } else {
    Stop();
  }
}

void EffectTouchStart::ShowEffectTouchOnContinue() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  const auto isNext = [](const Ref<TileBase>& tile) {
    // A tile already hit is normally done with, but a slide may still have some of its path ahead,
    // so it still counts as next.
    return tile && !tile->IsRed() && (!tile->isHit || tile->noteData->type == Cantrel::NoteDataType::Slide);
  };
  const auto next = std::ranges::find_if(field->activeTiles, isNext);
  const float line = field->perfectLine->Position().y;
  auto* const slide = next == field->activeTiles.end() ? nullptr : dynamic_cast<SlideTile*>(next->Get());
  // Falls back to the lowest tiles unless the next tile is a slide already begun whose top is
  // still above the line. With the line at 2, a top at 6 gets the hint where the path crosses y 2;
  // a top at 2 has nothing left to hold.
  if (!slide || !slide->isHit || line >= slide->GetYTop()) return ShowEffectTouch(true);
  Stop();
  SetPos({{slide->GetPosXByY(line), line}}, true);
  Play(1);
}
