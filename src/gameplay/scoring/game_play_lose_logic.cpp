/*
 * Reacts to the two ways of losing, a tile that left the screen and a wrong touch. Each marks the
 * place with a red sprite and then calls MoveCameraToPerfectLine, which moves the camera to the
 * lowest playable tile and raises OnGameLose at the end. A start, a continue or the end of the
 * game hides the sprites, and the end also stops the camera.
 */
#include "gameplay/scoring/game_play_lose_logic.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "gameplay/field/change_sync_line_base_on_touch.h"
#include "gameplay/field/game_play_core.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(GamePlayLoseLogic) {
  field("gamePlay", &GamePlayLoseLogic::gamePlay).Required();
  field("changeSyncLine", &GamePlayLoseLogic::changeSyncLine).Required();
  field("spriteLose", &GamePlayLoseLogic::spriteLose);
}

Event<>& GamePlayLoseLogic::OnGameLose() {
  struct News {
    Event<> lost;
  };
  return PerRun<News>().lost;
}

void GamePlayLoseLogic::OnCreated() {
  Instance();
  gamePlay->OnGameEndTileGoOutOfScreen.Add(this, &GamePlayLoseLogic::GameEndTileGoOutOfScreen);
  gamePlay->OnGameEndClickWrong.Add(this, &GamePlayLoseLogic::GameEndClickWrong);
  gamePlay->OnGameStart.Add(this, [this](int) { HideSpriteLose(); });
  gamePlay->OnContinueGame.Add(this, &GamePlayLoseLogic::HideSpriteLose);  // they are to be played now
  gamePlay->OnEndGame.Add(this, [this] {                                   // the player has left
    wayBack_.Kill();
    HideSpriteLose();
  });
}

TileBase* GamePlayLoseLogic::GetLowestTile() const {
  if (!gamePlay) return nullptr;
  // The first playable tile counts as the lowest, which relies on activeTiles being ordered from
  // the bottom up.
  const auto lowest = std::ranges::find_if(gamePlay->activeTiles, IsPlayable);
  return lowest == gamePlay->activeTiles.end() ? nullptr : lowest->Get();
}

std::vector<Ref<TileBase>> GamePlayLoseLogic::GetDualLowestTile() const {
  std::vector<Ref<TileBase>> row;
  const TileBase* const lowest = GetLowestTile();
  if (!lowest) return row;
  const float height = lowest->object().LocalPosition().y;
  const auto isInRow = [height](const Ref<TileBase>& tile) {
    // Heights are compared exactly, so tiles belong to one row only if they were placed at the
    // very same height.
    return IsPlayable(tile) && tile->object().LocalPosition().y == height;
  };
  std::ranges::copy_if(gamePlay->activeTiles, std::back_inserter(row), isInRow);
  return row;
}

void GamePlayLoseLogic::SetSpriteLose(SpriteRenderer& sprite) {
  spriteLose = sprite;
  sprite.object().SetParent(&object());
  // A lost row can hold two tiles, and each needs a mark of its own.
  spriteLoseOfPair_ = Instantiate(sprite, &object());
  HideSpriteLose();
}

void GamePlayLoseLogic::ShowSpriteLose(const Ref<SpriteRenderer>& sprite, Vec3 place, Vec2 size) {
  constexpr double kShownInAll = 3;  // seconds
  if (!sprite) return;
  OrvHelpers::SetSize(sprite.Get(), size);
  sprite->object().SetPosition(place);
  sprite->object().SetActive(true);
  CallLater(kShownInAll, [this] { HideSpriteLose(); }, {.owner = this, .id = "tile_lose"});
}

void GamePlayLoseLogic::HideSpriteLose() {
  for (const Ref<SpriteRenderer>& sprite : {spriteLose, spriteLoseOfPair_}) {
    if (sprite) sprite->object().SetActive(false);
  }
}

// The field comes back to them at once, so that they are seen.
void GamePlayLoseLogic::GameEndTileGoOutOfScreen(TileBase&) {
  Ref<SpriteRenderer> sprite = spriteLose;
  for (const Ref<TileBase>& tile : GetDualLowestTile()) {
    // A tile with segment lanes is marked at its lane's centre and with the plain tile height;
    // others are marked where they stand, at their drawn height.
    const bool isPath = tile->SegmentLanes();
    const Vec3 place = tile->object().Position();
    ShowSpriteLose(sprite, {isPath ? gamePlay->LaneCentre(tile->lane) : place.x, place.y, place.z},
                   {tile->tileSizeX, isPath ? tile->tileSizeY : tile->GetSizeRender().y});
    sprite = spriteLoseOfPair_;
  }
  MoveCameraToPerfectLine(0);
}

void GamePlayLoseLogic::GameEndClickWrong(TileBase& tile, Vec3 place) {
  constexpr float kShown = 0.5f;
  // Counts tile widths from the left edge. With the edge at -2 and a width of 1, a touch at 0.3
  // gives 2.3 and so lane 2. One at -2.4 gives -1, which the clamp below turns into lane 0.
  const float lane = std::floor((place.x - gamePlay->left->Position().x) / gamePlay->tileSizeX);
  const float middle = gamePlay->LaneCentre(std::clamp(int(lane), 0, GamePlayCore::MAX_LANE - 1));
  ShowSpriteLose(spriteLose, {middle, tile.Bottom(), tile.object().Position().z},
                 {gamePlay->tileSizeX, tile.GetSizeRender().y});
  // The field waits half a second here, so that the mark is seen where the touch was.
  MoveCameraToPerfectLine(kShown);
}

void GamePlayLoseLogic::MoveCameraToPerfectLine(float delay) {
  constexpr float kWayBack = 0.5f;
  if (gamePlay->reasonGameLose != "red_tile_note") AudioEffectManager::Instance()->PlayMissNote();
  const Ref<TileBase> tile = GetLowestTile();
  // With no tile left to go back to, the loss is told at once and the camera stays.
  if (!tile) return OnGameLose()();
  SceneObject& camera = gamePlay->cam->object();
  // The way from the line to half a tile height above the tile's bottom. With the bottom at -6, a
  // height of 4 and the line at 1 it is -5, so the camera goes down by 5.
  const float up = tile->Bottom() + tile->tileSizeY / 2 - gamePlay->perfectLine->Position().y;
  wayBack_ = TweenPosition(camera, camera.Position() + Vec3(0, up), kWayBack)
                 .SetDelay(delay)
                 .OnComplete([self = Ref(this), tile] {
                   // Either may be destroyed during the move, and then OnGameLose is not raised.
                   // Otherwise it comes last, after the sync line and the tile's effect are set,
                   // so listeners find the field ready.
                   if (!self || !tile) return;
                   self->changeSyncLine->ChangeSyncLineFirstTileOrDeadAtTile(*tile);
                   tile->LoseEffect();
                   const bool isMatch = GlobalService::Instance()->Rules().isMatch;
                   if (isMatch && self->gamePlay->spectator) self->gamePlay->spectator->StartSpectatorMode();
                   OnGameLose()();
                 });
}
