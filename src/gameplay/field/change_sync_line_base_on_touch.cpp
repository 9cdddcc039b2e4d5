#include "gameplay/field/change_sync_line_base_on_touch.h"

#include "base/preference_keys.h"
#include "charts/midi_generator_new.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "gameplay/field/game_play_core.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(ChangeSyncLineBaseOnTouch) {
  field("gamePlay", &ChangeSyncLineBaseOnTouch::gamePlay).Required();
}

namespace {

constexpr const char* kFixedShare = "PREF_PERFECT_LINE_POSITION";
constexpr float kOwnShare = 0.25f;  // of the screen's height
constexpr float kLowest = 2.4f;     // above the lower edge
constexpr float kNear = 0.1f;       // beyond half a tile, where a touch leaves the line alone
constexpr float kTouching = 0.01f;  // tiles that follow each other closely may overlap by that

bool IsSupport(const TileBase& tile) {
  return tile.noteData->inCompanionPhase && tile.noteData->nodeID < MidiGeneratorNew::NOTE_MAIN;
}

// In some songs each tile has a sound of its own, and keeps the lane of the chart.
bool KeepsLanes() {
  constexpr float kLeastUnit = 0.1f;
  const std::shared_ptr<ConfigSongDataItem> song = GlobalService::Instance()->CurrentSongPlay();
  return song && song->noteTimeUnit > kLeastUnit;
}

bool IsOnSameLane(const TileBase& previous, const TileBase& tile) {
  const int lanes = GamePlayCore::isDualNote(&previous) ? 2 : GamePlayCore::MAX_LANE;
  return previous.GetCorrectEndLane() % lanes == tile.lane % lanes;
}

}  // namespace

bool ChangeSyncLineBaseOnTouch::IsActiveABMovingPerfectLine() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_MOVING_PERFECT_LINE) >= 0;
}

bool ChangeSyncLineBaseOnTouch::IsFixedPerfectLine() {
  const ABTestManager& tests = *ABTestManager::Instance();
  if (tests.ABPerfectLineOptimization3() == 0) return true;
  return preferences().GetInt(PreferenceKey::kIsPerfectLineFixed) >= 1 && tests.IsABPerfectLineOptimization();
}

float ChangeSyncLineBaseOnTouch::ShareOfFixedLine() {
  const float share = preferences().GetFloat(kFixedShare, kOwnShare);
  return share >= 0 && share <= 1 ? share : kOwnShare;
}
void ChangeSyncLineBaseOnTouch::FixLineAt(float share) {
  preferences().SetFloat(kFixedShare, share);
}

void ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  const bool isFixed = preferences().GetInt(PreferenceKey::kIsPerfectLineFixed) == 1;
  const float share = isFixed ? ShareOfFixedLine() : kOwnShare;
  const float height = Lerp(field->bottom->Position().y, field->top->Position().y, share);
  for (const Ref<SceneObject>& line : {field->syncLine, field->perfectLine}) OrvHelpers::SetY(*line, height);
  MessageBus::Announce(Message(MessageBusType::SyncLineChanged));
}

void ChangeSyncLineBaseOnTouch::OnCreated() {
  if (!gamePlay) return;
  gamePlay->OnGameSetUp.Add(this, &ChangeSyncLineBaseOnTouch::ResetPerfectLine);
  gamePlay->OnEndGame.Add(this, &ChangeSyncLineBaseOnTouch::ResetPerfectLine);
}

// By then everybody else listens: a touch is judged by the line that the player saw.
void ChangeSyncLineBaseOnTouch::OnFirstFrame() {
  gamePlay->OnTileHit_PointerDown.Add(this, &ChangeSyncLineBaseOnTouch::OnTileHit);
}

void ChangeSyncLineBaseOnTouch::OnTileHit(TileBase& tile, Vec3 place) {
  if (!IsActiveABMovingPerfectLine() || IsFixedPerfectLine() ||
      ConfigManager::Instance()->configsFrb->isStaticPerfectLine || gamePlay->isInSpectatorMode() ||
      gamePlay->IsInTutorial() || !MidiGeneratorNew::canMovePerfectLine())
    return;
  const float distance = std::abs(place.y - gamePlay->syncLine->Position().y);
  if (distance <= gamePlay->tileSizeY / 2 + kNear) return;
  if (tile.noteData->noteOrder > 0) return ChangeSyncLine(place.y);
  // The song begins with this touch: no tile has to make way.
  MoveLine(place.y);
  ChangeSyncLineFirstTileOrDeadAtTile(tile);
}

float ChangeSyncLineBaseOnTouch::ClampMoveSyncLine(float height) const {
  const float bottom = gamePlay->bottom->Position().y, top = gamePlay->top->Position().y;
  return std::clamp(height, bottom + kLowest, top - (top - bottom) / 3);
}

float ChangeSyncLineBaseOnTouch::MoveLine(float height) {
  height = ClampMoveSyncLine(height);
  const float up = height - gamePlay->syncLine->Position().y;
  if (std::abs(up) < kTouching) return 0;
  for (const Ref<SceneObject>& line : {gamePlay->syncLine, gamePlay->perfectLine})
    OrvHelpers::SetY(*line, height);
  MessageBus::Announce(Message(MessageBusType::SyncLineChanged));
  return up;
}

void ChangeSyncLineBaseOnTouch::ChangeSyncLine(float height) {
  const float up = MoveLine(height);
  if (up != 0) MoveTilesAbove([up](const TileBase& tile) { return tile.Bottom() + up; });
}

// Those in view have stayed where they were when the line last moved, so those above may be off.
void ChangeSyncLineBaseOnTouch::ChangeSyncLineFirstTileOrDeadAtTile(TileBase& lost) {
  gamePlay->ReCaculateSync(lost);
  MoveTilesAbove([this](const TileBase& tile) -> std::optional<float> {
    if (tile.isHit || tile.IsRed()) return std::nullopt;
    // A big tile is higher: its middle is on the line at its time.
    return gamePlay->HeightOf(tile.noteData->timeAppearScaleApplied) -
           (tile.tileSizeY - gamePlay->tileSizeY) / 2;
  });
}

void ChangeSyncLineBaseOnTouch::MoveTilesAbove(const PlaceOf& placeOf) {
  const float top = gamePlay->top->Position().y;
  const std::vector<Ref<TileBase>> tiles = gamePlay->activeTiles;  // some may go
  std::vector<TileBase*> supports;                                 // in view
  TileBase* previous = nullptr;
  float free = top;  // no tile in view reaches higher
  for (const Ref<TileBase>& tile : tiles) {
    if (!tile || tile->Bottom() > top) continue;
    if (IsSupport(*tile)) {
      supports.push_back(tile.Get());
    } else {
      previous = tile.Get();
      free = std::max(free, tile->GetYTop());
    }
  }

  const bool keepsLanes = KeepsLanes();
  const bool removesSameLane = keepsLanes && ABTestManager::Instance()->ABTestKVB().removeTile;
  bool hasGap = false;
  float up = 0;
  for (const Ref<TileBase>& tile : tiles) {
    if (!tile || tile->Bottom() <= top) continue;
    const std::optional<float> place = placeOf(*tile);
    if (!place) continue;
    up = *place - tile->Bottom();
    if (!MoveTile(*tile, *place, free) ||
        (hasGap && removesSameLane && previous && IsOnSameLane(*previous, *tile))) {
      gamePlay->RemoveTileForSync(*tile);
      hasGap = true;
      continue;
    }
    if (hasGap && !keepsLanes) gamePlay->SetNewLaneForTile(*tile, previous);
    previous = tile.Get();
  }
  // A held support note ends in time all the same.
  for (TileBase* const tile : supports) {
    if (tile->GetYTop() > top) tile->SetNewLength(std::max(tile->contentSize.y + up, top - tile->Bottom()));
  }
}

// False when it would lie on the tiles in view. Of a long one that part is left out which does.
bool ChangeSyncLineBaseOnTouch::MoveTile(TileBase& tile, float place, float free) const {
  const bool comesCloser = place < tile.Bottom() - kTouching;
  if (comesCloser && place < free - kTouching) {
    const float rest = place + tile.contentSize.y - free;
    if (tile.contentSize.y <= tile.tileSizeY || rest < tile.tileSizeY) return false;
    place = free;
    tile.SetNewLength(rest);
  }
  gamePlay->OnSetNewPosForSync(tile, place);
  return true;
}
